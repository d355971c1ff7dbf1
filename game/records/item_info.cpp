/*
 * Works out the amount an item stands for, and unpacks reward lists into fresh items that can be
 * granted one by one.
 */
#include "game/records/item_info.h"
#include "game/records/soul_change_sources.h"
#include "game/records/saturated.h"

namespace player_data {

int ItemInfo::GetTrueQuantity() const {
    switch (type) {
        case ItemType::Character:
        case ItemType::CraftingMaterial:
        case ItemType::Equipment:
        case ItemType::Pet:
        case ItemType::RandomEquipment:
        case ItemType::RandomPet:
        case ItemType::RandomRune:
        case ItemType::Rune: return quantity;
        // For these types value is the amount in one copy, so 3 copies of 100 give 300. The
        // product is taken in 64 bits before it is narrowed.
        default: return Saturated(std::int64_t(quantity) * value);
    }
}

AddRewardParameter::AddRewardParameter(const ItemList& list, Callback<> finish, bool showPopup, RewardReason reason)
    : finish(std::move(finish)), showPopup(showPopup), source(SourceText(reason)), rewardReason(reason) {
    for (auto& item : list) {
        const bool whole = item->type == ItemType::CraftingMaterial;
        // A material passes once if its quantity is positive and keeps it whole; 5 equipments
        // become five items of quantity 1. Zero or less adds nothing.
        for (int i = 0; i < (whole ? item->quantity > 0 : item->quantity); ++i) {
            auto copy = Make<ItemInfo>(item->type, item->value, whole ? item->quantity : 1);
            copy->EquipmentConfigId = item->EquipmentConfigId;
            copy->PetConfigId = item->PetConfigId;
            copy->Rune = item->Rune;
            copy->Material = item->Material;
            copy->petVisualIdPrefer = item->petVisualIdPrefer;
            copy->preferredLooks = item->preferredLooks;
            ItemInfos.push_back(std::move(copy));
        }
    }
}

}
