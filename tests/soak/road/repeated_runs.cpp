/*
 * Plays one dungeon over and over in a process of its own to find leaks. The early runs may still
 * grow; after them a first footprint is taken, and a second one after the last run. The two must
 * agree exactly in scene components and nearly in memory. Repeat writes both into the shared
 * Footprints, from which RepeatOneDungeon builds its result text.
 */
#include "tests/soak/road/repeated_runs.h"
#include "engine/scene/scenes.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/records/user_data.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/growth.h"
#include "tests/soak/road/traveller.h"
#include <fmt/format.h>
#include <malloc.h>

// The address sanitizer has a heap of its own.
extern "C" __attribute__((weak)) std::size_t __sanitizer_get_current_allocated_bytes();

namespace soak {
namespace {

using namespace runner;

constexpr int runs = 50;
constexpr int runsToSettle = 20;  // they fill the caches
constexpr double mostGrowth = 0.05;

struct Footprint {
    std::size_t components = 0;
    double megabytes = 0;  // without the pictures
};
struct Footprints {
    Footprint settled, last;
};

std::size_t BytesInUse() {
    // The symbol is weak, so its address is null unless the sanitizer is linked in. Then the C
    // library is asked instead.
    if (__sanitizer_get_current_allocated_bytes) return __sanitizer_get_current_allocated_bytes();
    auto heap = mallinfo2();
    // Large blocks are mapped outside the arena and counted apart, so both numbers are needed.
    return heap.uordblks + heap.hblkhd;
}

Footprint Measure() {
    Pass(5);  // what a sale has shown is gone by then
    return {Scenes::All<Component>(true).size(), double(BytesInUse() - Texture::BytesInMemory()) / 1e6};
}

std::map<std::string, int> CountObjects() {
    std::map<std::string, int> count;
    for (auto& component : Scenes::All<Component>(true)) ++count[PathOf(component->gameObject)];
    return count;
}

std::string Difference(const std::map<std::string, int>& before, std::map<std::string, int> after) {
    // A path found only before starts at zero here and turns negative. From three A and one B to
    // five A, the text shows +2 A and -1 B. The second map is a copy because it is changed.
    for (auto& [path, count] : before) after[path] -= count;
    std::string all;
    for (auto& [path, more] : after)
        if (more != 0) all += fmt::format("\n    {:+} {}", more, path);
    return all;
}

// So no new day, with all that greets him then, begins in the midst of the runs.
void SleepUntilMorning() {
    // At 15:00 UTC the clock moves on by 15 hours, at 02:00 by 28: it goes to six o'clock of the
    // next day even if today's six is still ahead.
    const Date now(Time::Utc());
    const Date morning = now.Midnight().AddDays(1).AddSeconds(6 * 3600);
    MoveClock(double((morning - now).ticks) / double(TimeSpan::second));
}

void Repeat(Footprints& seen) {
    SleepUntilMorning();
    EnterMainScreen();
    // The player has been asked today; else that popup would come, and stay, in the midst of the runs.
    app::Service::Get<player_data::UserData>()->lastTimeShowAskForSave = app::TimeUtils::CurrentTimeInSecond();
    const int node = PlayableNodes().front();
    std::map<std::string, int> settledObjects;
    for (int run = 1; run <= runs; ++run) {
        SetPlace(fmt::format("run {} of {}", run, NameOf(node)));
        if (!PlayNode(node).won) Fail("it is lost");
        // Otherwise the loot of each run would pile up in the bag and count as growth.
        SellSpareGear();
        if (run != runsToSettle) continue;
        seen.settled = Measure();
        settledObjects = CountObjects();
    }
    seen.last = Measure();
    // Scene objects get no tolerance. The path counts serve only to name in the message what has
    // come or gone.
    if (seen.last.components != seen.settled.components)
        Fail("the count of scene objects has changed:" + Difference(settledObjects, CountObjects()));
    // With 200 MB after the settling runs, anything below 210 passes.
    if (seen.last.megabytes >= seen.settled.megabytes * (1 + mostGrowth)) Fail("memory piles up");
}

}

Result RepeatOneDungeon() {
    auto& seen = Shared<Footprints>();
    SetPlace("preparing the account for repeated runs");
    // If the account can't be prepared, the runs are not started.
    bool held = PrepareAccount("top") && PlayInOwnProcess([&] { Repeat(seen); });
    return {held,
            fmt::format("from run {} to run {}, {} components became {} and {:.1f} MB {:.1f}", runsToSettle, runs,
                        seen.settled.components, seen.last.components, seen.settled.megabytes, seen.last.megabytes)};
}

}
