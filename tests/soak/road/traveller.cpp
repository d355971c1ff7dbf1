/*
 * Gets a hero into a dungeon, lets him fight there and brings him out again, measuring the run on
 * the way. The Play functions differ in how they enter, by a signal or by taps on popups, and meet
 * in PlayRun, which waits for the scene, samples the battle through a Watch, answers the closing
 * popups and leaves. Watch turns repeated looks at the hero's health, the monsters' health and the
 * clock into a RunReport. The waits written out here end in Fail when they run out.
 */
#include "tests/soak/road/traveller.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/game_constants.h"
#include "game/doors/boost_items.h"
#include "game/doors/hero_commands.h"
#include "game/doors/tower_signals.h"
#include "game/doors/world_map_signals.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/layout/dungeon_layout.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/lobby/world_map/death_penalty.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/items/inventory.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/soak/road/dodging.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include <numeric>

namespace soak {
namespace {

using namespace runner;
using app::SignalManager;
using battle::DungeonService;
using dungeon::DungeonResult;
using lobby::WorldMapUtils;
using player_data::CurrentHero;

constexpr float thirst = 1.0f / 3;        // the share of his health below which he drinks ..
constexpr float waryThirst = 0.6f;        // .. and who has learnt that two blows fell him
constexpr double glance = 0.1;            // seconds between two looks at the battle
constexpr double longestStandstill = 40;  // seconds in which no monster comes, falls or is hurt

float HealthShare() { return Battle::HealthOf(DungeonService::MainCharacter()); }

// What the hero's own mind leaves to the player.
void MindHealth(bool isWary) {
    // A share of 0 is a fallen hero, who drinks nothing. At half his health a wary one drinks,
    // since 0.5 is below 0.6, while another waits until he is under a third.
    if (const float share = HealthShare(); share > 0 && share < (isWary ? waryThirst : thirst))
        DungeonService::Signals()->Get<battle::UseHpPotionSignal>()->Dispatch(1);
    Pass(glance);
}

// Gathers one run into one report. The report and the values last seen live in the object, so
// following the same Watch twice, before and after a rise, adds the second part to the first.
class Watch {
public:
    RunReport Follow(FunctionRef<void()> act) {
        auto stages = DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
        while (stages->Result() == DungeonResult::Undefined) {
            // The time is measured around act, because act comes from the caller and may take as
            // long as it likes.
            const double before = SecondsPlayed();
            act();
            // CountTime has to come before CountHealth: it makes sure that the list of stages has
            // a last entry, to which CountHealth adds the wounds.
            CountTime(SecondsPlayed() - before);
            CountHealth(HealthShare());
        }
        report.won = stages->Result() == DungeonResult::Completed;
        // A lost run in which no look found the hero without health counts as out of time.
        report.outOfTime = !report.won && report.leastHealth > 0;
        report.potions = dungeon::RunData()->GetNumOfHpPotionUsed();
        report.bursts = bursts.Found();
        return report;
    }

private:
    void CountTime(double seconds) {
        // The list follows the stage number, and 0 still gives one entry. When the number goes
        // from 1 to 3 within one act, stage 2 stands in the list with no time, and the seconds of
        // that act go to stage 3.
        report.stages.resize(std::max(1, dungeon::RunData()->GetCurrentStage()));
        report.stages.back().seconds += seconds;
        WatchProgress(seconds);
    }

    void CountHealth(float share) {
        report.leastHealth = std::min(report.leastHealth, share);
        // Only a loss counts: from 0.8 to 0.5 adds 0.3, while a potion that lifts him from 0.5 to
        // 0.9 gives a negative difference and adds 0. The sum can therefore pass 1 in a long run.
        report.stages.back().wounds += std::max(0.0f, std::exchange(lastShare, share) - share);
    }

    // Adds up the health of the living enemy group and takes a sum that differs from the last one
    // as progress, whether a monster was hurt, fell or came. An empty stage sums to 0 each time,
    // so walking about without monsters counts as standing still too.
    void WatchProgress(double seconds) {
        double enemyHealth = 0;
        for (Ref<battle::Entity> enemy :
             DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP))
            enemyHealth += enemy->GetComponent<battle::HealthComponent>()->CurHealth();
        // With looks 0.1 s apart it takes about 400 equal sums in a row to pass the limit, and one
        // different sum starts again from 0.
        standstill = std::exchange(lastEnemyHealth, enemyHealth) == enemyHealth ? standstill + seconds : 0;
        if (standstill > longestStandstill)
            Fail(fmt::format("stage {} stands still: {}", report.stages.size(), Snapshot()));
    }

    RunReport report;
    Bursts bursts;
    // He is taken to enter with full health, so whatever is missing at the first look is a wound
    // of the first stage.
    float lastShare = 1;
    double lastEnemyHealth = 0;
    double standstill = 0;
};

// Brings the run to its last popup. A new shard may lie over the verdict and is tapped away first;
// an offer to rise is turned down here, since PlayRun has already taken it where it wanted to.
void AwaitVerdict(const std::string& verdict) {
    auto isOffered = [] { return bool(Look("DungeonResurrectionPopup")); };
    auto hasShard = [] { return bool(Look("CollectNewShardPopup/Words")); };
    if (!WaitUntil([&] { return Look(verdict) || isOffered() || hasShard(); }, 30)) Fail("no popup ends the run");
    if (hasShard()) {
        Tap(Touchable("CollectNewShardPopup/Mask"));
        WaitFor(verdict);
    }
    if (!isOffered()) return;
    // Giving up asks for a confirmation, and the verdict is awaited only after that.
    Tap(Touchable("GiveUp"));
    Tap(Touchable("ConfirmPopup/Buttons/Right"));
    WaitFor(verdict);
}

}

void ChooseHero(int group) {
    using lobby::CharacterSelectionUtils;
    if (group == CurrentHero()->groupId) return;
    SignalManager::Get<lobby::CreateCharacterSignal>()->Dispatch(CharacterSelectionUtils::GetCharacterCode(group),
                                                                 "Wayfarer", lobby::CharacterCreationSource::Free);
}

std::vector<int> PlayableNodes(config::ScenarioDifficulty difficulty) {
    std::vector<int> nodes;
    for (int map = 1; config::Dungeons()->GetMapInfo(map); ++map)
        for (auto& node : config::Dungeons()->GetListDungeons(map, difficulty)) {
            // The first node without a layout ends the whole list, not just its map. If the fourth
            // node of map 2 has none, the list holds map 1 and three nodes of map 2, even if later
            // ones are laid out.
            if (!dungeon::HasLayout(*node)) return nodes;
            nodes.push_back(node->id);
        }
    return nodes;
}

std::string NameOf(int nodeId) { return WorldMapUtils::ParseNodeIdToString(nodeId, *config::Dungeons()); }

double RunReport::Seconds() const {
    return std::accumulate(stages.begin(), stages.end(), 0.0,
                           [](double sum, auto& stage) { return sum + stage.seconds; });
}

float RunReport::Wounds() const {
    return std::accumulate(stages.begin(), stages.end(), 0.0f,
                           [](float sum, auto& stage) { return sum + stage.wounds; });
}

// Luck with it decides more than any other piece.
static std::string WeaponInHand() {
    using namespace items;
    const auto weapon = EquipmentTools::GetEquipmentEquippedInSlot(*CurrentHero(), EquipmentType::WEAPON);
    return weapon ? fmt::format("{} {}, +{}", engine::ToText(weapon->Rarity()), int(weapon->Tier()),
                                weapon->enhanceLevel())
                  : "no weapon";
}

void PrintRun(const std::string& place, int level, int attempt, const RunReport& run) {
    // The order of the tests matters: a hero who rose and then lost is not shown as risen but by
    // the way he lost.
    const char* end = run.won && run.hasRisen ? "rose" : run.won ? "won" : run.outOfTime ? "late" : "fell";
    fmt::print("{:12} level {:2}  try {}  {:4} {:4.0f} s  {} potions  least health {:3.0f} %  wounds {:3.0f} %  stages",
               place, level, attempt, end, run.Seconds(), run.potions, 100 * run.leastHealth, 100 * run.Wounds());
    for (auto& stage : run.stages) fmt::print(" {:.0f} s {:.0f} %", stage.seconds, 100 * stage.wounds);
    fmt::print("  {}  {}\n", WeaponInHand(), run.bursts.Text());
    // Output that goes to a file or a pipe is held back by stdio, so without this a long soak
    // would show its runs late.
    std::fflush(stdout);
}

void WaitForHours(const char* what, FunctionRef<bool()> isBack) {
    // The test comes before the clock moves, so nothing is skipped when the thing is there
    // already. After 24 moves of an hour it is tested once more, and then the wait fails.
    for (int hours = 0; !isBack(); ++hours) {
        if (hours == 24) Fail(fmt::format("his {} doesn't come back", what));
        MoveClock(3600);
    }
}

RunReport WatchRun(FunctionRef<void()> act) { return Watch().Follow(act); }

void RiseAgain() {
    Tap(Touchable("DungeonResurrectionPopup/Rise"));
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
    // Follow ends as soon as the result is not Undefined. Without this wait it would still read
    // the fall and return at once.
    if (!WaitUntil([&] { return stages->Result() == DungeonResult::Undefined; }, 30)) Fail("the run doesn't go on");
}

bool CanPayToRise() {
    return int(CurrentHero()->videoPoint.CurrentKeyNow()) >=
           config::GetConfig<config::GameConfigConstant>()->config.resurrectionCost;
}

// What differs between kinds of run: the popups that end them and whether a rise may be tried. A
// caller names just what deviates; the tower, for one, keeps both dungeon popups.
struct Rules {
    const char* victory = "DungeonWinPopup";
    const char* defeat = "DungeonLosePopup";
    bool mayRise = true;
};

static RunReport PlayRun(bool isWary = false, const Rules& rules = {}) {
    if (!WaitUntil(IsInDungeon, sceneChangeSeconds)) Fail("he isn't let in");
    WaitUntilLoaded();
    DungeonService::Signals()->Get<battle::SetEnableAISignal>()->Dispatch(true);
    Dodging eyes;
    auto act = [&] {
        if (dodges) eyes.Look();
        MindHealth(isWary);
    };
    // One Watch serves both parts of the run, so that time, wounds and least health cover the
    // whole of it.
    Watch watch;
    RunReport report = watch.Follow(act);
    // A run that ended by the clock is not taken up again, nor is the offer when he can't pay;
    // AwaitVerdict then gives up for him. This stands outside a loop, so a second fall is final.
    if (isWary && rules.mayRise && !report.won && !report.outOfTime && CanPayToRise()) {
        WaitFor("DungeonResurrectionPopup");
        RiseAgain();
        report = watch.Follow(act);
        // Set after the assignment, because Follow returns a copy of its own report, in which this
        // is still false.
        report.hasRisen = true;
    }
    AwaitVerdict(report.won ? rules.victory : rules.defeat);
    LeaveDungeon();
    WaitUntilLeft();
    Invariant::CheckAll();
    return report;
}

// Gifts bring some, and the shop has more for a little soul.
static void StockPotions() {
    constexpr int mostInARun = 5;
    auto& bag = *CurrentHero()->inventoryData;
    // Tops up to five and takes nothing away: with 2 in the bag 3 are added, with 7 none.
    const int missing = mostInARun - bag.GetQuantityOfBoostItem(items::BoostItemType::HpPotion);
    if (missing > 0) bag.AddQuantityOfBoostItem(items::BoostItemType::HpPotion, missing);
    dungeon::SetUseBoostItem(items::BoostItemType::HpPotion, true);
}

RunReport PlayNode(int nodeId, bool isWary) {
    const int price = WorldMapUtils::GetStaminaRequireToEnterNode(nodeId, *config::Dungeons());
    WaitForHours("stamina", [&] { return int(CurrentHero()->stamina.CurrentKeyNow()) >= price; });
    StockPotions();
    // Accepted before the signal goes out, since nothing further on would answer a warning.
    app::OfPlay<lobby::HellWarning>()->isAccepted = true;
    SignalManager::Get<lobby::CheckEnterNodeSignal>()->Dispatch(nodeId);
    return PlayRun(isWary);
}

RunReport PlayFloor(int floor, bool isWary) {
    WaitForHours("key", [] { return online::ArenaUtilities::IsValidArenaKey(); });
    StockPotions();
    SignalManager::Get<lobby::CheckEnterBloodyTowerFloorSignal>()->Dispatch(floor);
    return PlayRun(isWary, {.mayRise = false});
}

// A new season greets him half a second after the screen, and so does a new day.
static void OpenRaid() {
    constexpr int mostGreetings = 10;
    SignalManager::Get<online::CheckShowRaidPopupSignal>()->Dispatch();
    WaitFor("RaidPreparationPopup", 20);
    // Long enough for a greeting to appear. Looking at once would find the button free and the
    // greeting would come over the next tap.
    Pass(2);
    // Looks before it presses, so that Escape isn't sent to a screen that is already free. After
    // ten greetings it stops, and the tap in PlayRaid has to cope.
    for (int greeting = 0; greeting < mostGreetings && !FreeNow("RaidPreparationPopup/Together"); ++greeting) {
        PressKey("Escape");
        Pass(1.5);
    }
}

RunReport PlayRaid(online::RaidDifficulty difficulty, bool isAlone) {
    WaitForHours("key", [] { return online::ArenaUtilities::IsValidArenaKey(); });
    StockPotions();
    OpenRaid();
    Tap(Touchable("RaidPreparationPopup/Tabs/" + ToText(difficulty)));
    Tap(Touchable(isAlone ? "RaidPreparationPopup/Alone" : "RaidPreparationPopup/Together"));
    if (!isAlone) {
        WaitFor("RaidFindPartyPopup");
        Tap(Touchable("RaidFindPartyPopup/Buttons/Start"));
    }
    return PlayRun(false, {.victory = "RaidWinPopup"});
}

RunReport PlayChallenge(config::ScenarioDifficulty difficulty) {
    auto challenge = live::DailyChallengeUtils::GetConfig();
    std::vector<int> ways;
    // One sample is drawn from each round, so the list has as many entries as there are rounds.
    for (auto& round : challenge->GetRounds())
        ways.push_back(round.samples[std::size_t(gameRandom.Range(0, int(round.samples.size())))]);
    SignalManager::Get<live::EnterDailyChallengeSignal>()->Dispatch(
        {challenge->GetDungeonByDifficulty(difficulty), live::DailyChallengeUtils::GenerateCharacter(*CurrentHero()),
         ways});
    // Both ends show the same popup here, so the report's won rests on the dungeon's result and
    // not on which popup came.
    return PlayRun(false, {"ChallengeWinPopup", "ChallengeWinPopup"});
}

}
