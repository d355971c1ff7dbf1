/*
 * Decides which equipment a grid lists and how it is sorted. A piece's type leads through its
 * category to a tab, and the rule built for a tab keeps the unworn pieces that belong there. One
 * comparer orders by computed strength, the other by plain item properties.
 */
#include "game/bag/equipment/equipment_lists.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include <unordered_map>

namespace items {

InventoryType InventoryTypeOf(EquipmentType type) {
    switch (EquipmentTools::GetEquipmentCategory(type)) {
        case EquipmentCategory::WEAPON: return InventoryType::WEAPON;
        case EquipmentCategory::ARMOR: return InventoryType::ARMOR;
        case EquipmentCategory::ACCESSORY: return InventoryType::ACCESSORIES;
        case EquipmentCategory::COSMETIC: return InventoryType::COSMETIC;
        case EquipmentCategory::ANCIENT: return InventoryType::ANCIENT;
        default: return InventoryType::CONSUME;
    }
}

IGetCollectDataRule GetEquipmentWithTypeRule(InventoryType type) {
    // The hero is fetched once, when the rule is made, so a new current hero needs a new rule.
    return [type, hero = player_data::CurrentHero()](const Ref<ICollectData>& listed) {
        auto item = Cast<EquipmentCollectData>(listed);
        if (!item || type == InventoryType::CONSUME) return false;
        return InventoryTypeOf(item->configId->EquipmentType) == type &&
               !EquipmentTools::IsEquippedEquipment(*hero, item->collectID);
    };
}

CollectDataComparer EquipmentPowerComparer() {
    using EquipmentTools::Strength;
    // Held by pointer, so copies of the comparer share one cache. Its keys are addresses: an item
    // changed later would keep its old weight.
    auto known = std::make_shared<std::unordered_map<const ICollectData*, Strength>>();
    return [known](const Ref<ICollectData>& x, const Ref<ICollectData>& y) {
        auto weigh = [&](const ICollectData& item) -> const Strength& {
            // References into an unordered_map survive rehashing, so the first weight stays valid
            // while the second is added.
            return known->try_emplace(&item, static_cast<const EquipmentCollectData&>(item)).first->second;
        };
        return weigh(*x).IsBeatenBy(weigh(*y)) ? 1 : -1;
    };
}

int EquipmentCollectDataComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y) {
    auto rank = [](const Ref<ICollectData>& listed) {
        auto item = Cast<EquipmentCollectData>(listed);
        return std::tuple(item->Tier(), item->Rarity(), item->enhanceLevel(), item->configId->EquipmentType);
    };
    if (rank(x) != rank(y)) return rank(x) > rank(y) ? -1 : 1;
    // Ids 5 and 9 give -4, so the lower id comes first.
    return x->GetCollectID() - y->GetCollectID();
}

}
