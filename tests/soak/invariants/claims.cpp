/*
 * Checks that rewards were claimed no more than once and not before they were earned, and that the
 * vendor offers real products. Two invariants go through all heroes: one reads the records of
 * calendars, quests and star chests, the other the vendor's offers.
 */
#include "game/app/service.h"
#include "game/records/bought_data.h"
#include "game/records/event_data.h"
#include "game/records/feature_records.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"
#include "game/records/user_data.h"
#include "game/shop/vendor/vendor_goods.h"
#include "tests/runner/game.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include <set>

namespace soak {
namespace {

using namespace player_data;
using runner::Fail;

// The second insert of an id is refused, which gives the repeat away: 3, 7, 3 fails at the last
// entry. An empty list passes.
void CheckOnce(const char* what, const std::vector<int>& claimed) {
    std::set<int> seen;
    for (int id : claimed)
        if (!seen.insert(id).second) Fail(fmt::format("{} {} was claimed twice", what, id));
}

void CheckCalendars(const MainCharacterData& hero) {
    for (auto& [id, calendar] : hero.dailyLoginDatas) {
        CheckOnce("the gift of day", calendar->dayClaimReward);
        CheckOnce("the second gift of day", calendar->dayClaimBonusReward);
    }
}

// Claimed requires unlocked, but not the other way round: a fulfilled quest may wait unclaimed.
void CheckQuests(const DailyQuestData& quests) {
    for (auto& [id, quest] : quests.questStatuses)
        if (quest.isClaimed && !quest.isUnlock) Fail("the unfulfilled quest " + id + " was claimed");
    if (quests.IsClaimedMasterQuest() && !quests.IsUnlockMasterQuest()) Fail("the master quest was claimed too early");
}

const Invariant claims("claims", [] {
    for (auto& hero : app::Service::Get<UserData>()->MainCharacterCollectDatas) {
        CheckCalendars(*hero);
        CheckQuests(*hero->dailyQuestData);
        CheckOnce("the star chest", hero->worldMapData->starChestOpened);
    }
});

const Invariant vendor("vendor", [] {
    // An offer without ItemInfo fails at once, so ProductOf is asked only about offers that have
    // it.
    for (auto& hero : app::Service::Get<UserData>()->MainCharacterCollectDatas)
        for (auto& offer : hero->GetShopVendorData()->ItemDatas)
            if (!offer->ItemInfo || !shop::VendorGoods::ProductOf(*offer, *hero))
                Fail(fmt::format("the vendor offers {}, which is no product", offer->productId));
});

}
}
