#pragma once
#include "engine/core/signal.h"
#include "game/app/of_hero.h"
#include "game/records/items/equipment.h"

// Enhancing an ancient: it takes in others, for soul, and gains their experience.
namespace items {

// The ancient that is being enhanced and what has been chosen for it (app::OfHero).
class AncientEnhanceMaterialData : public Object {
public:
    using Ancient = Ref<EquipmentCollectData>;
    static constexpr int maxMaterials = 20;

    void SetMainAncient(Ancient item) { equipmentCollectData = std::move(item); }
    const char* FindRefusal() const;        // the key of the reason why no more may be chosen, or none
    void AddMaterial(const Ancient& item);  // each once
    void RemoveMaterial(const Ancient& item) { std::erase(materials, item); }
    void Clear() { materials.clear(); }

    bool IsMaterial(const Ancient& item) const;
    Equipments GetMaterials() const { return materials; }
    int MaterialCount() const { return int(materials.size()); }
    bool IsMaxMaterialCount() const { return MaterialCount() >= maxMaterials; }
    int GetTotalMaterialExp() const;
    float GetProgressWithMaterial() const;

private:
    Equipments materials;
    Ancient equipmentCollectData;
};

inline const Ref<AncientEnhanceMaterialData>& AncientChoice() { return app::OfHero<AncientEnhanceMaterialData>(); }

class AddEnhanceAncientMaterialSignal : public Signal<Ref<EquipmentCollectData>> {};
class OnAddEnhanceAncientMaterialSignal : public Signal<Ref<EquipmentCollectData>> {};
class RemoveEnhanceAncientMaterialSignal : public Signal<Ref<EquipmentCollectData>> {};
class OnRemoveEnhanceAncientMaterialSignal : public Signal<Ref<EquipmentCollectData>> {};

// The screen sees to it that the materials may be used.
struct EnhanceAncientParams {
    Ref<EquipmentCollectData> mainAncient;
    Equipments materials;
};
class EnhanceAncientSignal : public Signal<EnhanceAncientParams> {};
class OnEnhanceAncientSuccessSignal : public Signal<Ref<EquipmentCollectData>> {};

class ShowEnhanceAncientPopupSignal : public Signal<Ref<EquipmentCollectData>> {};
class UpdateEnhanceAncientPopupSignal : public Signal<> {};
class ShowEnhanceAncientSuccessPopupSignal : public Signal<Ref<EquipmentCollectData>> {};

}
