// The live events, and the seasons that no button leads to.
#include "engine/io/preferences.h"
#include "game/app/signals.h"
#include "game/doors/deeds.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/live/war/event_login.h"
#include "game/live/war/event_war.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/resource_commands.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace live;
using app::SignalManager;
using player_data::CurrentHero;

const ScriptCommand tokens("war_tokens COUNT", "wins them, as from the daily challenge", [](const Words& words) {
    using namespace player_data;
    // Hands the tokens over as a reward for a challenge, through the same signal as other rewards,
    // instead of changing the account directly.
    SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(Make<AddRewardParameter>(
        ItemList{Make<ItemInfo>(ItemType::WarToken, words.Whole(0), 1)}, Callback<>(), false, RewardReason::Challenge));
    Frame();
});

const ScriptCommand window("event_window START END", "in place of the table's", [](const Words& words) {
    // Both times go into one preference, joined by a bar: START and END become "START|END". They
    // are stored as typed, with no check here.
    Preferences::SetString("dc_time", words[0] + "|" + words[1]);
    Frame();
});

// Begins the season as the start of the game would, were it switched on.
void ShowSeason(const Words& words) {
    // Each winter popup has its own data, which is renewed before the popup is asked for, so that
    // it opens on a season that has begun. The closing picture is run for each known name.
    auto hero = CurrentHero();
    auto& screen = words[0];
    if (screen == "winter_login") {
        XmasEventUtilities::RenewLogin(*hero);
        SignalManager::Get<ShowXmasLoginPopupSignal>()->Dispatch();
    } else if (screen == "winter_online") {
        XmasEventUtilities::RenewOnline(hero);
        SignalManager::Get<ShowXmasOnlinePopupSignal>()->Dispatch();
    } else if (screen == "winter_war") {
        XmasEventUtilities::RenewWar(*hero);
        SignalManager::Get<ShowXmasWarPopupSignal>()->Dispatch();
    } else if (screen == "incursion") {
        SignalManager::Get<ShowEventInvasionSignal>()->Dispatch({});
    } else if (screen == "winter_banner") {
        // The banner isn't opened by a signal; its notifier is run directly.
        XmasEventBannerNotify().Process({}, {});
    } else if (screen == "anniversary_login") {
        SignalManager::Get<ShowFirstAnniversaryLoginPopupSignal>()->Dispatch();
    } else if (screen == "anniversary_quest") {
        // A chain is begun only if there is none, so showing the popup again keeps the progress
        // made so far.
        if (hero->firstAnniversaryQuestData->questInfos.empty()) FirstAnniversaryEventUtilities::StartNewChain(*hero);
        SignalManager::Get<ShowFirstAnniversaryQuestPopupSignal>()->Dispatch();
    } else {
        Fail("there is no such season");
    }
    Frame();
}
const ScriptCommand season("season SCREEN",
                           "incursion, winter_banner, …_login, …_online, …_war, anniversary_login or …_quest",
                           ShowSeason);

const ScriptCommand winterPoints("winter_battles COUNT", "beats so many bosses of Normal", [](const Words& words) {
    // The war is renewed first, so that there are quests for the progress to count towards.
    XmasEventUtilities::RenewWar(*CurrentHero());
    // One signal carries the whole COUNT; no battle is fought.
    SignalManager::Get<UpdateXmasWarQuestProgressSignal>()->Dispatch(
        {XmasWarQuestType::KILL_BOSS, battle::BattleMode::Adventure, {}, words.Whole(0), 0});
});

// The same DAY is claimed in both calendars, but only the winter one is renewed first.
const ScriptCommand claimSeasonDay("claim_season_day DAY", "of both calendars", [](const Words& words) {
    XmasEventUtilities::RenewLogin(*CurrentHero());
    SignalManager::Get<ClaimXmasLoginRewardSignal>()->Dispatch(words.Whole(0));
    SignalManager::Get<ClaimFirstAnniversaryLoginRewardSignal>()->Dispatch(words.Whole(0));
    Frame();
});

// Completes quests in order, and claims each one but the last. With COUNT 3 it completes three and
// claims two, so the third is left with its reward still to be claimed.
const ScriptCommand quests("anniversary_quests COUNT", "does so many of the chain", [](const Words& words) {
    auto quests = CurrentHero()->firstAnniversaryQuestData;
    for (int i = 0; i < words.Whole(0); ++i) {
        // A copy, because the claim below still needs this quest after its progress has changed.
        // It is looked up again in each round, since the claim is what brings up the next one.
        const QuestInfo quest = *quests->GetQuestInfo(quests->GetQuestProgress()->id);
        // Reports the whole requirement at once, so a single signal is enough for a quest.
        SignalManager::Get<UpdateFirstAnniversaryQuestProgressSignal>()->Dispatch(quest.GetQuestType(), quest.require);
        if (i + 1 < words.Whole(0)) SignalManager::Get<ClaimFirstAnniversaryQuestRewardSignal>()->Dispatch(quest);
    }
    Frame();
});

}
}
