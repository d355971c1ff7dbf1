#pragma once
#include "engine/core/signal.h"
#include "game/app/of_hero.h"
#include "game/records/items/item.h"

// Awakening: a fully enhanced piece or pet grows on by taking in others of its kind.
namespace items {

class EquipmentCollectData;
class ItemCell;
class ItemLockData;
enum class InventoryType : int;

// The item that is being awakened and what has been chosen for it (app::OfHero).
class AwakenEquipmentMaterialData : public Object {
public:
    static constexpr int maxMaterials = 20;

    void SetMainEquipment(Ref<IItem> item) { equipmentCollectData = std::move(item); }
    const char* FindRefusal() const;           // the key of the reason why no more may be chosen, or none
    void AddMaterial(const Ref<IItem>& item);  // each once
    void RemoveMaterial(const Ref<IItem>& item) { std::erase(listMaterial, item); }
    void Clear() { listMaterial.clear(); }
    bool IsMaterial(const Ref<IItem>& item) const;
    int MaterialCount() const { return int(listMaterial.size()); }

    int GetRawMaterialsExp() const;
    int GetMaterialsExpWithSoulLink() const;
    float GetLevelProgress(int bonusExp) const;  // 3.25: level 3, and a quarter of the way on

    std::vector<Ref<IItem>> listMaterial;
    Ref<IItem> equipmentCollectData;
};

inline const Ref<AwakenEquipmentMaterialData>& AwakenChoice() { return app::OfHero<AwakenEquipmentMaterialData>(); }

bool CanBeAwakened(const IItem& item);                          // so far enhanced, and not at the top
int GetAwakenPrice(const Ref<IItem>& main, int materialCount);  // soul

// The current hero's equipment on this tab that `main` can take in: of its kind, and neither worn nor locked.
IGetCollectDataRule GetAwakenEquipmentWithTypeRule(Ref<EquipmentCollectData> main, InventoryType tab,
                                                   Ref<ItemLockData> locks);

class AddAwakenEquipmentMaterialSignal : public Signal<Ref<IItem>> {};
class OnAddAwakenEquipmentMaterialSignal : public Signal<Ref<IItem>> {};
class RemoveAwakenEquipmentMaterialSignal : public Signal<Ref<IItem>> {};
class OnRemoveAwakenEquipmentMaterialSignal : public Signal<Ref<IItem>> {};

// The item and its materials. The screen sees to it that they may be used.
class AwakenEquipmentSignal : public Signal<Ref<IItem>, std::vector<Ref<IItem>>> {};
class OnAwakenEquipmentSuccessSignal : public Signal<Ref<IItem>> {};

class ShowAwakenEquipmentPopupSignal : public Signal<Ref<IItem>> {};
class UpdateAwakenEquipmentPopupSignal : public Signal<> {};
class HideAwakenEquipmentPopupSignal : public Signal<> {};
// The cell in which the screen shows the item, and the awakened item.
class ShowAwakenEquipmentSuccessPopupSignal : public Signal<Ref<ItemCell>, Ref<IItem>> {};

}
