/*
 * Measures the real game on its drawn battle screen: the processor time of a picture, the slow
 * frames of a busy fight, the usual frame in a harder dungeon and the time to enter one. The
 * fights share one preparation, which enters a dungeon, makes hero and monsters undying and turns
 * drawing on last. The constants at the end register each measurement when the program starts,
 * most with a time that it may take.
 */
#include "benchmarks/played.h"
#include "engine/render/screen.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/monster_config.h"
#include "game/doors/world_map_signals.h"
#include "game/dungeon/layout/dungeon_layout.h"
#include "tests/runner/battle.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include <GLES3/gl3.h>
#include <chrono>
#include <thread>

using namespace runner;
using battle::DungeonService;

namespace {

using Clock = std::chrono::steady_clock;

constexpr int crowd = 20, measuredFrames = 1200;
constexpr const char *busiestDungeon = "1_9_NORMAL", *busiestInHell = "1_9_HELL";

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }
// The name has to be one that the configuration can parse, since the result is used without a
// check.
int Node(const char* dungeon = busiestDungeon) { return *config::Dungeons()->ParseNodeId(dungeon); }

double DrawnFrame() {
    const auto start = Clock::now();
    Frame();
    glFinish();
    return SecondsSince(start);
}

// Needs a loaded dungeon that has at least one kind of monster. The twenty are spawned at offsets
// from 1 to 10.5, and only those in the enemy group after half a second become undying.
void SurroundHero(int node) {
    auto spawner =
        DungeonService::GetEntry<battle::MonsterSpawner>(battle::DungeonBlackBoardName::SKILL_MONSTER_SPAWNER);
    auto kinds = DungeonService::Binder()->Get<dungeon::Configs::DungeonConfig>()->FindMonsterIdsSpawnInDungeon(node);
    for (int i = 0; i < crowd; ++i)
        spawner->Spawn(kinds[i % kinds.size()].RawValue, 1 + 0.5f * float(i), 0, [](auto...) {});
    Pass(0.5);
    for (Ref<battle::Entity> monster :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP))
        Battle::MakeUndying(monster);
}

// The hero plays by himself, with his skills, among monsters who all keep fighting.
void BeginBusyFight(const char* dungeon = busiestDungeon) {
    EnterMainScreen();
    const int node = Node(dungeon);
    LoadDungeon(node);
    WaitUntilLoaded();
    Pass(3);
    Battle::MakeUndying(DungeonService::MainCharacter());
    DungeonService::Signals()->Get<battle::SetEnableAISignal>()->Dispatch(true);
    SurroundHero(node);
    // Loading and spawning go undrawn. The second that follows lets the first drawn pictures pass
    // before anything is measured.
    Screen::drawFrames = true;
    Pass(1);
}

double SlowestOfHundredFrames() {
    BeginBusyFight();
    std::vector<double> times(measuredFrames);
    std::ranges::generate(times, DrawnFrame);
    std::ranges::sort(times);
    // Of 1200 sorted times this is number 1188 counted from zero, so the eleven slowest are left
    // out as chance.
    return times[measuredFrames * 99 / 100];
}

// Frames come no faster than on a screen of sixty pictures a second.
double TimeToEnter() {
    EnterMainScreen();
    Screen::drawFrames = true;
    Pass(1);
    const auto start = Clock::now();
    app::SignalManager::Get<lobby::CheckEnterNodeSignal>()->Dispatch(Node());
    while (!IsInDungeon() || IsLoading()) {
        if (SecondsSince(start) > sceneChangeSeconds) Fail("he isn't let in");
        // The frame is drawn first, and then the rest of its time is slept away. If it took longer
        // than that, the wait is negative and ends at once.
        std::this_thread::sleep_for(std::chrono::duration<double>(frameTime - DrawnFrame()));
    }
    return SecondsSince(start);
}

// A mean over all frames, unlike the near-worst frame above, so single slow ones weigh little.
double UsualFrameInHell() {
    constexpr int frames = 300;
    BeginBusyFight(busiestInHell);
    const auto start = Clock::now();
    for (int i = 0; i < frames; ++i) DrawnFrame();
    return SecondsSince(start) / frames;
}

constexpr double leastLoadingTime = 30 * frameTime;

double PictureOfBusyFight() {
    BeginBusyFight();
    return ProcessorSecondsForAPicture();
}

// This one has no peer, so it is reported without a ratio.
const bool fight = RegisterPlayed("picture_of_busy_fight", "level30", PictureOfBusyFight);
const bool sixty = ComparePlayed("busy_battle_at_sixty", "level30", SlowestOfHundredFrames, frameTime);
const bool hell = ComparePlayed("hell_at_thirty", "level30", UsualFrameInHell, 2 * frameTime);
const bool entry = ComparePlayed("entering_a_dungeon", "level30", TimeToEnter, leastLoadingTime + 1);

}
