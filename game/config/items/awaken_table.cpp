/*
 * Finds awakening rows under the decimal text of one number, so rarity 2 with tier 1 is read at
 * "7", while the constants are their table's first row.
 */
#include "game/config/items/awaken_table.h"

namespace config {

static const Tables<AwakenEquipmentConfig> tables;

const AwakenEquipmentExpInfo* AwakenEquipmentConfig::GetAwakenEquipmentExpInfo(items::Rarity rarity,
                                                                               items::EquipmentTier tier) const {
    return equipmentInfos.Find(std::to_string(int(rarity) * 3 + int(tier)));
}

const AwakenEquipmentConstant* AwakenEquipmentConfig::GetAwakenEquipmentConstant() const {
    auto first = constant.begin();
    return first == constant.end() ? nullptr : &first->second;
}

}
