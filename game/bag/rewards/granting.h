#pragma once
#include "engine/core/signal.h"
#include "game/records/item_info.h"

// Rewards are granted by player_data::AddRewardFromItemInfoSignal, whose command stands here, as do these.
namespace items {

// Rolls the equipment of a ticket and stores it. The ticket is not taken, and nothing is saved.
struct OpenRandomEquipmentTicketParameter {
    Ref<player_data::ItemInfo> ItemInfo;  // its value is a row of the random-equipment table
    Callback<Ref<EquipmentCollectData>> result;
    Callback<> finishFx;
    bool showPopup = true;
    bool disableWhenFinish = true;
};
class OpenRandomEquipmentTicketSignal : public Signal<OpenRandomEquipmentTicketParameter> {};

// Puts a piece into the current hero's bag, as a new one that counts for the day's quests.
Ref<EquipmentCollectData> Store(const Ref<EquipmentConfigId>& equipment);

// Whether a potion or ticket is taken into the next battles. Only one that the hero owns can be switched on.
class UseBoostItemSignal : public Signal<BoostItemType> {};
class UnUseBoostItemSignal : public Signal<BoostItemType> {};

// Pays for what was sold. The souls are announced last, since a sale leads back to a screen that hides what is shown.
void PayForSale(int price, player_data::RewardReason reason, Signal<>& onSold);

}
