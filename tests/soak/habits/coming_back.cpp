// The login calendar, the seven-day campaign and the star chests.
#include "game/app/signals.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/feature_unlock.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/live/login/daily_login.h"
#include "game/live/login/daily_login_popup.h"
#include "game/lobby/world_map/star_chests.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "tests/runner/game.h"
#include "tests/soak/days.h"

namespace soak {
namespace {

using namespace live;
using app::SignalManager;
using player_data::CurrentHero;

// In seconds; the wait for a bonus ends then even if it hasn't been granted.
constexpr double longestVideo = 20;

// Claims the calendar's extra gift for today, where a day past the last counts as the last. The
// second request goes out only when the first has been granted or the wait has run out, so it
// normally meets a bonus already claimed.
void ClaimBonus(Day& day, const Ref<DailyLoginData>& calendar) {
    const int today = std::min(DailyLoginUtils::GetCurrentDay(*calendar), DailyLoginUtils::lastDay);
    if (calendar->IsClaimedBonusReward(today)) return;
    day.Claim(fmt::format("gift {}/{} again", calendar->eventId, today), [&] {
        SignalManager::Get<ClaimDailyLoginBonusRewardSignal>()->Dispatch(calendar, today);
        runner::WaitUntil([&] { return calendar->IsClaimedBonusReward(today); }, longestVideo);
        SignalManager::Get<ClaimDailyLoginBonusRewardSignal>()->Dispatch(calendar, today);
    });
}

const DailyHabit calendar("calendar", [](Day& day) {
    if (!lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::DailyLogin)) return;
    SignalManager::Get<ShowDailyLoginPopupSignal>()->Dispatch({});
    auto record = CurrentHero()->GetDailyLoginData();
    // The popup is looked up after the signal that shows it, since its tiles are what the loop
    // reads.
    auto popup = app::Service::Get<ui_services::PopupManager>()->Cached<DailyLoginPopup>();
    // An active mark is what tells a gift that can be claimed. Both clicks fall within one claim,
    // so the day's books see them as a single gift.
    for (auto& tile : popup->gameObject->AllBelow<DailyLoginDayView>())
        if (auto& mark = tile->wg_canClaim; mark->Active())
            day.Claim(fmt::format("gift {}/{}", record->eventId, tile->gameObject->name), [&] {
                Touches::Click(mark);
                Touches::Click(mark);
            });
    // With a chance of 0.2, so that on most days the bonus is left unclaimed.
    if (day.random.Hit(0.2f)) ClaimBonus(day, record);
});

// Counts the days on which the campaign was running, one for each call of the habit below, and is
// read by the check on the last day.
int& daysOfCampaign = runner::Shared<int>();  // that the player hasn't missed
constexpr int daysToTheRaid = 5;

const DailyHabit campaign("campaign", [](Day& day) {
    if (!CampaignUtils::IsRunning()) return;
    ++daysOfCampaign;
    SignalManager::Get<ShowCampaignPopupSignal>()->Dispatch({});
    // Takes each quest that is claimable and not yet claimed, and sends its signal twice within
    // one claim. The master quest gets a fixed name there, the others their own.
    for (auto& quest : CampaignUtils::GetConfig()->GetAllQuests()) {
        if (!CampaignUtils::IsQuestClaimable(*quest)) continue;
        const bool isFinal = CampaignUtils::IsMasterQuest(*quest);
        if (CampaignUtils::IsQuestClaimed(*quest)) continue;
        day.Claim(isFinal ? "final reward" : "campaign " + quest->name, [&] {
            SignalManager::Get<ClaimCampaignQuestSignal>()->Dispatch(quest);
            SignalManager::Get<ClaimCampaignQuestSignal>()->Dispatch(quest);
        });
    }
});

const LastDayCheck everyQuest("campaign", [] {
    if (daysOfCampaign < daysToTheRaid) return;  // the hero has reached arena or raid only after the campaign
    // A quest counts as advanced once its progress is above the initial value of its first
    // property: starting from 0, a progress of 0 fails and 1 passes. Whether it was finished or
    // claimed doesn't matter.
    for (auto& quest : CampaignUtils::GetConfig()->GetAllQuests())
        if (CampaignUtils::GetQuestProgress(*quest) <= quest->PropertyItems.at(0).initValue)
            runner::Fail("nothing has advanced the quest " + quest->name);
});

const DailyHabit chests("star chests", [](Day& day) {
    auto& map = *CurrentHero()->worldMapData;
    // The status is worked out anew for each chest from the hero's map, so chests still locked or
    // already opened are passed over. The key of the table names the claim, which keeps the chests
    // apart.
    for (auto& [key, chest] : config::GetConfig<config::ScenarioStarChestConfig>()->chests) {
        if (lobby::WorldMapUtils::GetStarChestStatus(map, *config::Dungeons(), *chest) !=
            lobby::StarChestStatus::Available)
            continue;
        day.Claim("star chest " + key, [&] {
            SignalManager::Get<lobby::OpenStarChestSignal>()->Dispatch(chest);
            SignalManager::Get<lobby::OpenStarChestSignal>()->Dispatch(chest);
        });
    }
});

}
}
