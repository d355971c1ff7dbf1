/*
 * Declares the rows behind enhancing, selling and reforging, and the two configs that hold them.
 * Tables that depend on the exact item are keyed by type, tier and rarity, the others by a single
 * enum's text. The getters of EquipmentConfig hand out rows by reference or pointer, not as
 * copies.
 */
#pragma once
#include "game/config/config_manager.h"
#include "game/config/items/equipment_visuals.h"

// The constants of enhancing, selling and of the bag's size.
namespace config {

// Tables name each pair of tier and rarity by one number, 1 to 18.
inline int TierAndRarityKey(items::EquipmentTier tier, items::Rarity rarity) { return 3 * int(rarity) + int(tier); }

struct EquipmentEnhanceStatConstant {
    RECORD(EquipmentEnhanceStatConstant)
    FIELD(double, constantA) = 0;
    // Counts less 1 in GetEquipmentEnhanceStatConstantB, so a scale of 1 means no growth.
    FIELD(double, enhancedScale) = 0;
    // Divides the level in the main stat's formula, so a usable row needs more than the default 0.
    FIELD(int, maxLevel) = 0;
};
struct EquipmentEnhanceStatToSoulConstant {
    RECORD(EquipmentEnhanceStatToSoulConstant)
    FIELD(double, perStatToSoulConstant) = 0;  // the worth of one point of main stat
};
struct EquipmentSellPriceBase {
    RECORD(EquipmentSellPriceBase)
    FIELD(double, priceBase) = 0;
};
struct EquipmentSellPriceConstant {
    RECORD(EquipmentSellPriceConstant)
    FIELD(double, sellPriceConstant) = 0;  // a sale pays the item's worth divided by it
};
struct EquipmentStatPropertyName {
    RECORD(EquipmentStatPropertyName)
    FIELD(std::string, propertyName);  // a member of EquipmentStatData
};
struct EquipmentReforgeConstant {
    RECORD(EquipmentReforgeConstant)
    FIELD(int, maxReforge) = 0;
};

class EquipmentConfig : public IConfig {
    RECORD(EquipmentConfig)
    FIELD(OrderedMap<EquipmentEnhanceStatConstant>, statEnhanceConstants);  // HELMET_11
    // By type alone, such as HELMET: tier and rarity don't change what a stat point is worth.
    FIELD(OrderedMap<EquipmentEnhanceStatToSoulConstant>, mainStatToSoulConstants);
    // Keyed like statEnhanceConstants, by type and the number of tier and rarity.
    FIELD(OrderedMap<EquipmentSellPriceBase>, priceBases);
    // By type alone.
    FIELD(OrderedMap<EquipmentSellPriceConstant>, sellPriceConstants);
    // By the text of the stat type.
    FIELD(OrderedMap<EquipmentStatPropertyName>, propertyNames);
    // By the text of the rarity.
    FIELD(OrderedMap<EquipmentReforgeConstant>, reforge);
    FIELD(OrderedMap<Ref<EquipmentVisualAvailableInfo>>, visualAvailable);

    // A missing row raises.
    const EquipmentEnhanceStatConstant& GetEquipmentEnhanceStatConstant(items::EquipmentType type,
                                                                        items::EquipmentTier tier,
                                                                        items::Rarity rarity) const;
    const EquipmentSellPriceBase& GetEquipmentSellPriceBase(items::EquipmentType type, items::EquipmentTier tier,
                                                            items::Rarity rarity) const;
    const EquipmentEnhanceStatToSoulConstant& GetEquipmentEnhanceStatToSoulConstant(items::EquipmentType type) const;
    const EquipmentSellPriceConstant& GetEquipmentSellPriceConstant(items::EquipmentType type) const;
    const EquipmentReforgeConstant& GetEquipmentReforgeConstant(items::Rarity rarity) const;

    // Gives a pointer so that a stat without a row can be left out of a sum, as
    // GenerateEquipmentStatData does.
    const EquipmentStatPropertyName* GetEquipmentStatPropertyName(items::StatType type) const;  // a miss is logged
};

// With these defaults, 20 levels of 10 slots add 200 to the first 30, which makes 230.
struct InventoryExpandInfo {
    RECORD(InventoryExpandInfo)
    FIELD(int, defaultNumOfSlot) = 30;
    FIELD(int, slotIncreasePerLevel) = 10;
    FIELD(int, maxExpandLevel) = 20;
    FIELD(int, crystalPerLevel) = 100;
};

// Holds one record instead of a map of rows, so there is no key to look up.
class InventoryExpandConfig : public IConfig {
    RECORD(InventoryExpandConfig)
    FIELD(InventoryExpandInfo, constant);
};

}
