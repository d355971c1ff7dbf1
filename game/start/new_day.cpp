// What a new day renews for every hero of the account.
#include "engine/core/guard.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/account/key_config.h"
#include "game/config/dungeons/arena_config.h"
#include "game/items/equipment/seeded_roll.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/live/login/daily_login.h"
#include "game/live/quests/quest_start.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/day_change.h"
#include "game/player_data/save_controller.h"
#include "game/records/arena_data.h"
#include "game/records/bought_data.h"
#include "game/records/event_data.h"
#include "game/records/progress_data.h"
#include "game/shop/packages/bundles.h"

namespace start {
namespace {

using namespace app;
using namespace player_data;
using live::FirstAnniversaryEventUtilities;

// In this order. One that fails leaves the others to do their work.
constexpr struct {
    // Names the reset in the log when it fails, as in "new day, raid entries".
    const char* what;
    // Called once for each hero of the account, even where the work concerns only the selected
    // one. With three heroes the campaign row runs three times in one new day, so a row that
    // ignores its argument must bear being repeated.
    void (*run)(MainCharacterData& hero);
} dayResets[] = {
    {"shop vendor", [](MainCharacterData& hero) { hero.GetShopVendorData()->ResetRefreshCount(); }},
    {"dungeon videos", [](MainCharacterData& hero) { hero.dungeonWatchVodData = Make<lobby::DungeonWatchVodData>(); }},
    {"duel arena",
     [](MainCharacterData& hero) {
         const auto& rewards = config::GetConfig<config::ArenaConfig>()->GetArenaDailyRewardInfos();
         hero.duelArenaData->ThroughNewDay(int(rewards.size()));
     }},
    {"anniversary quests",
     [](MainCharacterData& hero) {
         // While the event's quests are off, the hero's chain is left as it is.
         if (FirstAnniversaryEventUtilities::IsEnableQuestEvent()) FirstAnniversaryEventUtilities::StartNewChain(hero);
     }},
    {"winter event",
     [](MainCharacterData& hero) {
         app::SignalManager::Get<live::ValidateXmasOnlineTimeSignal>()->Dispatch(Ref(&hero));
     }},
    {"raid entries",
     [](MainCharacterData& hero) {
         hero.raidData->ResetEntry();
         // Comes after the reset, so that it checks the renewed entries and not yesterday's.
         online::RaidUtils::ValidateRaidEntry(hero);
     }},
    {"video points",
     [](MainCharacterData& hero) {
         if (config::GetConfig<config::KeyConfig>()->GetVideoPointConfig().enableDailyMode)
             UserResourcesUtils::ResetVideoPoint(hero);
         // Tickets are renewed daily in either mode; only the points depend on enableDailyMode.
         UserResourcesUtils::ResetVideoTicket(hero);
     }},
    {"campaign", [](MainCharacterData&) { live::CheckInListener().OnUpdateCheckIn(); }},  // of the selected hero
    {"daily quests", [](MainCharacterData&) { live::BeginDayOfQuests(); }},               // of the selected hero
    {"login calendar",
     [](MainCharacterData& hero) {  // of the selected hero
         // Compares the objects themselves, so the other heroes pass through without effect and
         // the calendar is checked once a day, not once per hero.
         if (&hero == CurrentHero().Raw()) live::DailyLoginUtils::ValidateDailyLoginData(hero);
     }},
    {"packages", shop::CheckWeeklyReset},
    {"daily challenge", [](MainCharacterData& hero) { hero.GetDailyChallengeData()->ResetEntry(); }},
    {"tower", [](MainCharacterData& hero) { hero.bloodyTowerProgressData->ResetEntry(); }},
};

// Takes the heroes one by one through the whole table. Each pair of hero and reset has a guard of
// its own: with two heroes and the thirteen rows that makes 26 guarded calls, and a failure in one
// costs only that one.
class OnThroughNewDayCmd : public Command {
    Inject<UserData> account;

    // The seeded roll is a named local, so it lasts until the end of the function and spans every
    // reset; an unnamed one would be gone before the loop began.
    void Execute() override {
        // A duel that lasts over midnight must repeat in its replay.
        const items::SeededRoll luckOfTheDay(TimeUtils::CurrentTimeInSecond());
        for (auto& hero : account->MainCharacterCollectDatas)
            for (auto& reset : dayResets)
                Guard(LogLevel::Exception, std::string("new day, ") + reset.what, [&] { reset.run(*hero); });
        // One request after the loop covers the changes to all the heroes, also when some of the
        // resets failed.
        SaveSoon();
        Log("New day !!!!!!!!!!! ({})", TimeUtils::CurrentTime().Text());
    }
};

const Feature feature("new day", [](Context& context) {
    context.commandBinder->Bind<OnThroughNewDaySignal>().To<OnThroughNewDayCmd>();
});

}
}
