#pragma once
#include "game/config/config_manager.h"
#include "game/records/items/item_types.h"

namespace config {

// Awakening for the items of one rarity and tier.
struct AwakenEquipmentExpInfo {
    RECORD(AwakenEquipmentExpInfo)
    FIELD(int, tier) = 0;
    FIELD(int, expRequire) = 0;           // for each level
    FIELD(int, materialExp) = 0;          // what such an item gives when it is used up
    FIELD(int, awakenPriceConstant) = 0;  // times the item's base price: the soul for each material
};

struct AwakenEquipmentConstant {
    RECORD(AwakenEquipmentConstant)
    FIELD(int, awakenMaxLevel) = 0;
    // What an item gains at the highest level; each level gives its share.
    FIELD(double, bonusMainStat) = 0;
    FIELD(double, bonusSubStat) = 0;

    FIELD(double, awakenExpConst) = 0;     // the part of its own experience that a material hands on
    FIELD(double, sellPriceConstant) = 0;  // divides what awakening adds to an item's price
};

class AwakenEquipmentConfig : public IConfig {
    RECORD(AwakenEquipmentConfig)
    FIELD(OrderedMap<AwakenEquipmentExpInfo>, equipmentInfos);  // by rarity × 3 + tier
    FIELD(OrderedMap<AwakenEquipmentConstant>, constant);

    // Both answer none for a missing row.
    const AwakenEquipmentExpInfo* GetAwakenEquipmentExpInfo(items::Rarity rarity, items::EquipmentTier tier) const;
    const AwakenEquipmentConstant* GetAwakenEquipmentConstant() const;
};

}
