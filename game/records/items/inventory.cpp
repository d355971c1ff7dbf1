#include "game/records/items/inventory.h"
#include "game/records/saturated.h"

namespace items {

InventoryData::InventoryData() {
    for (auto type : {BoostItemType::HpPotion, BoostItemType::BonusExpGainTicket, BoostItemType::BonusSoulGainTicket})
        GetBoostItemCollectData(type);
}
BoostItemCollectData& InventoryData::GetBoostItemCollectData(BoostItemType type) {
    auto& item = boostItemCollectDatas[ToText(type)];
    item.BoostItemType = type;
    return item;
}
void InventoryData::AddQuantityOfBoostItem(BoostItemType type, int quantity) {
    auto& held = GetBoostItemCollectData(type).quantity;
    if (quantity > 0) held = player_data::Saturated(std::int64_t(held) + quantity);
}

}
