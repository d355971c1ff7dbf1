#pragma once
#include "game/battle/world/entity.h"

namespace items {
class PetCollectData;
}

namespace battle {

// The pets that a fighter brings along, and those that stand beside him.
class PetListComponent : public IComponent {
public:
    std::vector<Ref<items::PetCollectData>> PetCollectDatas;
    void AddPetData(const Ref<items::PetCollectData>& data) { PetCollectDatas.push_back(data); }
    void AddPetEntity(const Ref<Entity>& pet) { petEntities.push_back(pet); }
    const std::vector<Ref<Entity>>& GetPets() const { return petEntities; }

private:
    std::vector<Ref<Entity>> petEntities;
};

}
