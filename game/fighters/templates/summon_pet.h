#pragma once
#include "game/battle/world/entity.h"

namespace config {
class AbsHeroData;
struct PetVisualAvailableInfo;
}
namespace items {
class PetCollectData;
}
namespace player_data {
class MainCharacterData;
}

namespace battle {

// Brings a hero's pet into the battle, once he stands there himself. Without a pet, or its figure, nothing happens.
//     SummonPet(items::PetUtilities::GetCurrentPetEquipped(*record), record, group, hero).Execute();
class SummonPet {
public:
    SummonPet(Ref<items::PetCollectData> petData, Ref<player_data::MainCharacterData> mainCharacterData,
              std::string group, Ref<Entity> main);
    ~SummonPet();

    void Execute();
    const config::PetVisualAvailableInfo* GetPetInfo() const;  // or none
    void Summon(const config::PetVisualAvailableInfo& petInfo);

private:
    Ref<Entity> CreateEntity(const Ref<GameObject>& modelTemplate) const;
    Vector3 Pos(config::AbsHeroData& pet) const;

    Ref<items::PetCollectData> petData;
    Ref<player_data::MainCharacterData> mainCharacterData;
    std::string group;  // the hero's side
    Ref<Entity> main;
};

}
