// The ways on the challenge map.
#include "game/app/time_utils.h"
#include "game/doors/tower_utils.h"
#include "game/player_data/current_hero.h"
#include "game/records/arena_data.h"
#include "game/records/items/crafting_data.h"
#include "game/records/progress_data.h"
#include "game/records/raid_data.h"
#include "tests/soak/player/first_time.h"

namespace soak {
namespace {

using app::FeatureName;
using player_data::CurrentHero;

// What he has fought in then is over.
bool IsNextSeason() {
    constexpr int season = 14 * 24 * 3600;
    const int begun = CurrentHero()->GetRandomSeedData()->craftRandomSeedData.timeCreateCharacter;
    // A hero without a duel gets false however old he is, since there is no season to be over. The
    // comparison is strict: one created at second 1000 gets true from second 1210601 on, as the
    // season's 14 * 24 * 3600 seconds make 1209600.
    return CurrentHero()->duelArenaData->totalBattle > 0 && app::TimeUtils::CurrentTimeInSecond() > begun + season;
}

// Each locked_until compares the text on a way's lock with the dungeon named behind it, so these
// steps suit a hero who has cleared node 3 but not yet the dungeons of those locks.
const FirstTime closed(
    "Closed challenges", [] { return CurrentHero()->worldMapData->HasCleared(3); }, R"(
    tap Challenge
    until ChallengeMapPopup
    locked_until ChallengeMapPopup/Tower 2_7
    locked_until ChallengeMapPopup/Arena 3_2
    locked_until ChallengeMapPopup/Raid 4_6
    gone ChallengeMapPopup/Daily
    gone ChallengeMapPopup/Belongings/Storage
    gone ChallengeMapPopup/Belongings/Mastery)");

// The steps end as the climb begins. Do then fights it out through ClearTheWay and asks the
// question at the end: as long as no floor is cleared, all steps run again from the main screen.
// The two locks named here must still be closed at each of these tries.
const FirstTime tower(FeatureName::Tower, R"(
    tap Challenge
    until ChallengeMapPopup
    locked_until ChallengeMapPopup/Arena 3_2
    locked_until ChallengeMapPopup/Raid 4_6
    tap ChallengeMapPopup/Tower
    until BloodyTowerPopup
    tap Climb
    until DungeonInterfaceView 20)",
                      [] { return lobby::BloodyTowerUtils::Progress()->GetHighestClearedFloor() > 0; });

// A duel, its reward of the day, and its replay.
const FirstTime arena(FeatureName::Arena, R"(
    tap Challenge
    tap ChallengeMapPopup/Arena
    clear_way ArenaPreparationPopup
    tap ArenaPreparationPopup/Start
    until ArenaInterfaceView 20
    clear_way ArenaPreparationPopup
    tap Tabs/Record
    tap Today/Claim
    clear_way ArenaPreparationPopup
    tap Ranks/List/Cells/Cell0
    tap ConfirmPopup/Buttons/Right
    until ArenaInterfaceView 20)",
                      [] { return !CurrentHero()->duelArenaData->todayData.participateRewardClaimed.empty(); });

// Without a question about success the steps run once, and a lost fight counts as done as well.
const FirstTime dailyChallenge(FeatureName::DailyChallenge, R"(
    tap Challenge
    tap ChallengeMapPopup/Daily
    until DailyChallengePopup
    tap DailyChallengePopup/Start
    until DungeonInterfaceView 20)");

// The last argument asks for a killed boss, so a lost raid is begun anew from the main screen,
// with a new search for a party.
const FirstTime raid(FeatureName::Raid, R"(
    tap Challenge
    tap ChallengeMapPopup/Raid
    clear_way RaidPreparationPopup
    tap RaidPreparationPopup/Together
    until RaidFindPartyPopup 20
    tap RaidFindPartyPopup/Buttons/Start
    until DungeonInterfaceView 30)",
                     [] {
                         // Kills of the Normal difficulty count here, and one is enough to end the
                         // tries.
                         return CurrentHero()->raidData->GetProgress(online::RaidDifficulty::Normal).bossKilled > 0;
                     });

// This has no gate of its own, so a question and a name stand in place of a feature. The reward
// popup must open before its right button leads to what has been won.
const FirstTime arenaReward("The arena's season", IsNextSeason, R"(
    tap Challenge
    tap ChallengeMapPopup/Arena
    clear_way ArenaPreparationPopup
    tap Season/Reward
    until ArenaRankRewardPopup
    tap Buttons/Right
    until DrawShopBoughtPopup)");

// It shares the question of the arena's season, so it waits for the same fourteen days and for a
// first duel.
const FirstTime raidReward("The raid's season", IsNextSeason, R"(
    tap Challenge
    tap ChallengeMapPopup/Raid
    clear_way RaidPreparationPopup
    tap RaidPreparationPopup/Season/Reward
    until DrawShopBoughtPopup)");

// The player falls in its first dungeon, if need be twice (some weapons drink for him), and wins back what he has lost.
const FirstTime hell(
    "Hell mode", [] { return CurrentHero()->worldMapData->GetTotalStarCollected() >= 225; }, R"(
    counter soul 54321
    tap Adventure
    clear_way WorldmapPopup
    tap Difficulties/Hell
    tap DeathPenaltyWarningPopup/Buttons/Confirm
    tap WorldmapPopup/Left
    tap WorldmapPopup/Left
    tap WorldmapPopup/Left
    tap WorldmapPopup/Left
    tap Node1
    until NodeInfoPopup
    tap NodeInfoPopup/Enter
    until JoyStick 20
    wait 3
    keydown D
    wait 1
    keyup D
    hero_health 0
    wait 1
    hero_health 0
    until DungeonResurrectionPopup
    clear_way MainScenePopup
    owns tombstones 1 1
    tap Adventure
    clear_way WorldmapPopup
    tap Node1
    until NodeInfoPopup
    tap NodeInfoPopup/Enter
    until JoyStick 20
    clear_way MainScenePopup
    owns tombstones 0 0)");

}
}
