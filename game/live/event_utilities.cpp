/*
 * Answers for each live event whether it runs, by asking that event's own rules, and hands out
 * event rewards. It stores nothing, so an answer holds just for the moment of the call.
 */
#include "game/live/event_utilities.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/war/event_login.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/sales/flash_sale.h"

namespace live {

using player_data::ItemType;

bool EventUtilities::IsUnlocked() {
    // Flash sale and campaign are left out because the event button doesn't lead to them.
    return AnniversaryLogin() || AnniversaryQuest() || DoublePackageValueEvent() || EventWar() || EventLogin();
}
bool EventUtilities::AnniversaryLogin() { return FirstAnniversaryEventUtilities::IsEnableLoginEvent(); }
bool EventUtilities::AnniversaryQuest() { return FirstAnniversaryEventUtilities::IsEnableQuestEvent(); }
bool EventUtilities::DoublePackageValueEvent() { return shop::DoublePackageValueEventUtilities::IsAnnounced(); }
bool EventUtilities::EventWar() { return EventWarUtils::IsEventAvailable(); }
bool EventUtilities::EventLogin() { return EventLoginUtils::IsEventAvailable(); }
bool EventUtilities::FlashSaleEvent() {
    // Needs a current hero, since the reference is taken without a check.
    return shop::FlashSaleEventUtilities::IsEnableEvent(*player_data::CurrentHero());
}
// Turns false at the end even if a reward still waits; CampaignUtils::IsOpen covers that time.
bool EventUtilities::CampaignEvent() { return CampaignUtils::IsRunning(); }

void GrantEventReward(const Ref<player_data::ItemInfo>& item, player_data::RewardReason reason) {
    // Changes the caller's item, not a copy: afterwards it reads RandomEquipment.
    if (item->type == ItemType::Equipment) item->type = ItemType::RandomEquipment;
    player_data::GiveRewards({item}, reason);
}

}
