/*
 * Reports what happens to equipment, pets and inventory space. The events start from the values of
 * CoreloopData::Common() and append their own fields in a chain. Two static helpers hold the
 * fields that related events share, so that a change to them reaches both events of a pair. The
 * building happens in a lambda that Metric::Send runs inside its guard, so a failure there loses
 * the event and nothing else.
 */
#include "game/analytics/item_events.h"
#include "engine/core/text.h"

namespace services {

// Spaces are taken out of the pet's name, so "Fire Fox" is sent as "FireFox", while the rarity
// goes as given. Upgrades and sales both pass through here, which keeps one spelling for a pet in
// both events.
static CustomEventData OfPet(const CoreloopData& data, const std::string& petName, const std::string& petRarity) {
    return data.Common().AddPetName(Replace(petName, " ", "")).AddPetRarity(petRarity);
}

void SendCoreloopUpgradeItem(const CoreloopData& data, const std::string& itemType, const std::string& rarity,
                             int currentEnhanceLevel, int visualId) {
    Metric::Send(MetricName::CoreloopUpgradeItem, [&] {
        // The visual name joins type and number: itemType "Sword" with visualId 12 gives
        // "Sword_12".
        return data.Common()
            .AddItemType(itemType)
            .AddRarity(rarity)
            .AddCurrentEnhanceLevel(currentEnhanceLevel)
            .AddVisualName(itemType + "_" + std::to_string(visualId), -1);
    });
}

void SendCoreLoopUpgradePet(const CoreloopData& data, const std::string& petName, const std::string& petRarity,
                            int currentEnhanceLevel) {
    Metric::Send(MetricName::CoreloopUpgradePet,
                 [&] { return OfPet(data, petName, petRarity).AddCurrentEnhanceLevel(currentEnhanceLevel); });
}

void SendCoreloopSellItem(const CoreloopData& data, const std::string& itemType, const std::string& rarity) {
    Metric::Send(MetricName::CoreloopSellItem, [&] { return data.Common().AddItemType(itemType).AddRarity(rarity); });
}

void SendCoreLoopSellPet(const CoreloopData& data, const std::string& petName, const std::string& petRarity) {
    Metric::Send(MetricName::CoreloopSellPet, [&] { return OfPet(data, petName, petRarity); });
}

void SendCoreloopExpandInventoryCapacity(const CoreloopData& data, int quantity, float cost,
                                         const std::string& currency) {
    // Quantity and cost go out as given; nothing here multiplies one by the other.
    Metric::Send(MetricName::CoreloopExpandInventoryCapacity,
                 [&] { return data.Common().AddQuantity(quantity).AddCost(cost).AddCurrency(currency); });
}

// The begin and the end of a reforge carry the same ore rune, type and rarity, so the two can be
// compared; only the end adds the action.
static CustomEventData OfReforge(const CoreloopData& data, const std::string& oreRuneName, const std::string& itemType,
                                 const std::string& itemRarity) {
    return data.Common().AddOreRuneName(oreRuneName).AddItemType(itemType).AddRarity(itemRarity);
}

void SendCoreLoopReforgeBegin(const CoreloopData& data, const std::string& oreRuneName, const std::string& itemType,
                              const std::string& itemRarity) {
    Metric::Send(MetricName::CoreloopReforgeBegin, [&] { return OfReforge(data, oreRuneName, itemType, itemRarity); });
}

void SendCoreLoopReforgeEnd(const CoreloopData& data, const std::string& oreRuneName, const std::string& itemType,
                            const std::string& itemRarity, const std::string& action) {
    Metric::Send(MetricName::CoreloopReforgeEnd,
                 [&] { return OfReforge(data, oreRuneName, itemType, itemRarity).AddAction(action); });
}

void SendCoreLoopCraft(const CoreloopData& data, const std::string& itemType, const std::string& itemRarity) {
    Metric::Send(MetricName::CoreloopCraft, [&] { return data.Common().AddItemType(itemType).AddRarity(itemRarity); });
}

// Only the quantity is told, without type or rarity, so one event can stand for several items of
// different kinds.
void SendCoreLoopSalvage(const CoreloopData& data, int quantity) {
    Metric::Send(MetricName::CoreloopSalvage, [&] { return data.Common().AddQuantity(quantity); });
}

}
