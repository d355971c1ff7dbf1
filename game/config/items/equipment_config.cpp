/*
 * Builds a row's text key from enum values and looks it up in the table that the getter stands
 * for. The constants that the price and stat formulas can't do without go through RowAt; a stat's
 * property name is looked up with Find, so the caller gets null and decides how to go on.
 */
#include "game/config/items/equipment_config.h"
#include "engine/core/log.h"
#include "game/config/reading/rows.h"

namespace config {
using items::EquipmentTier;
using items::EquipmentType;
using items::Rarity;

static const Tables<EquipmentConfig, InventoryExpandConfig> tables;

// HELMET of tier 2 and rarity 3 gives 3 * 3 + 2 = 11, hence HELMET_11. The enhancement constants
// and the price bases share this key, so a change here has to go with the keys of both tables.
static std::string KeyOf(EquipmentType type, EquipmentTier tier, Rarity rarity) {
    return ToText(type) + "_" + std::to_string(TierAndRarityKey(tier, rarity));
}

const EquipmentEnhanceStatConstant& EquipmentConfig::GetEquipmentEnhanceStatConstant(EquipmentType type,
                                                                                     EquipmentTier tier,
                                                                                     Rarity rarity) const {
    return RowAt(statEnhanceConstants, KeyOf(type, tier, rarity));
}

const EquipmentSellPriceBase& EquipmentConfig::GetEquipmentSellPriceBase(EquipmentType type, EquipmentTier tier,
                                                                         Rarity rarity) const {
    return RowAt(priceBases, KeyOf(type, tier, rarity));
}

const EquipmentEnhanceStatToSoulConstant& EquipmentConfig::GetEquipmentEnhanceStatToSoulConstant(
    EquipmentType type) const {
    return RowAt(mainStatToSoulConstants, ToText(type));
}

const EquipmentSellPriceConstant& EquipmentConfig::GetEquipmentSellPriceConstant(EquipmentType type) const {
    return RowAt(sellPriceConstants, ToText(type));
}

const EquipmentReforgeConstant& EquipmentConfig::GetEquipmentReforgeConstant(Rarity rarity) const {
    return RowAt(reforge, ToText(rarity));
}

const EquipmentStatPropertyName* EquipmentConfig::GetEquipmentStatPropertyName(items::StatType type) const {
    auto* row = propertyNames.Find(ToText(type));
    if (!row) LogError("Not found equipment property Name with stat type: {}", ToText(type));
    return row;
}

}
