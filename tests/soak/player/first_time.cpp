/*
 * Keeps each FirstTime in a registry under its name and plays it when it becomes possible. The
 * constructors do the entering; TakeAll then walks the registry, and Do runs the steps, checks the
 * screen and clears the way back. Marks belong to the caller and fit the entries by position, so
 * the same registry order must hold for all calls that share them.
 */
#include "tests/soak/player/first_time.h"
#include "game/doors/feature_unlock.h"
#include "tests/runner/game.h"
#include "tests/runner/registry.h"
#include "tests/runner/screen_faults.h"
#include "tests/runner/script.h"
#include "tests/soak/player/way.h"
#include <fmt/format.h>
#include <fmt/ranges.h>

namespace soak {

using Things = runner::Registry<const FirstTime*>;

static constexpr int mostTries = 5;  // of a fight

FirstTime::FirstTime(app::FeatureName feature, std::string steps, Question hasSucceeded)
    : steps(std::move(steps)), feature(feature), hasSucceeded(hasSucceeded) {
    Things::Add(engine::ToText(feature), this);
}

FirstTime::FirstTime(const std::string& what, Question isPossible, std::string steps)
    : steps(std::move(steps)), isPossible(isPossible) {
    Things::Add(what, this);
}

// The first constructor sets the feature and leaves isPossible null, the second does the reverse.
bool FirstTime::IsPossible() const { return feature ? lobby::FeatureUtils::IsUnlockFeature(*feature) : isPossible(); }

void FirstTime::Do(const std::string& name) const {
    // The first try needs no question. Tries 0 to 4 may fail; at 5 it gives up before playing
    // again.
    for (int attempt = 0; attempt == 0 || (hasSucceeded && !hasSucceeded()); ++attempt) {
        if (attempt == mostTries) runner::Fail("it is too hard");
        runner::RunLines(steps);
        runner::Pass(1.5);  // until what has opened is at rest
        runner::SavePicture(name);
        if (const auto faults = runner::ScreenFaults(); !faults.empty())
            runner::Fail(fmt::format("{}", fmt::join(faults, "\n    ")));
        // The steps may end in a battle, which must be over before the loop asks about success.
        ClearTheWay();
    }
}

void FirstTime::TakeAll(Marks& done, const std::string& moment) {
    for (int index = 0; auto& [name, thing] : Things::All()) {
        // at() throws if there are more entries than marks.
        bool& mark = done.at(index++);
        if (mark || !thing->IsPossible()) continue;
        runner::SetPlace(fmt::format("{}, {}", moment, name));
        fmt::print("{}: {}\n", moment, name);
        std::fflush(stdout);
        thing->Do(name);
        mark = true;
    }
}

void FirstTime::PassOver(Marks& done) {
    for (int index = 0; auto& [name, thing] : Things::All()) done.at(index++) = thing->IsPossible();
}

std::string FirstTime::Missing(const Marks& done) {
    std::string missing;
    for (int index = 0; auto& [name, thing] : Things::All())
        if (!done.at(index++)) missing += " " + name;
    return missing;
}

}
