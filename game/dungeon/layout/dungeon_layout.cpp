/*
 * Tells whether a dungeon's layout asset exists, and turns the short part names into full class
 * names. Each of the class functions keeps a list of accepted names with their namespace part and
 * ending, and hands the given name to ClassOf, which refuses one outside the list. Lookups by id
 * that come up empty end in CannotFind.
 */
#include "game/dungeon/layout/dungeon_layout.h"
#include "engine/scene/assets.h"
#include "game/config/dungeon_config.h"

namespace dungeon {

bool HasLayout(const config::Dungeon& info) { return Assets::Exists(info.nodeSpawner); }

namespace Configs {

namespace {

// The class of "Default" among the gates is Gates.DefaultGate.
struct Family {
    std::string_view room, ending, refusal;
    std::vector<std::string_view> names;

    // The whole name is checked before its final 2 is split off, so KillAllEnemy2 needs an entry
    // of its own beside KillAllEnemy. The 2 then moves behind the ending: KillAllEnemy2 becomes
    // Assets.Scripts.Vorn.Dungeon.Stages.Goals.KillAllEnemyGoal2.
    std::string ClassOf(std::string_view name) const {
        if (std::ranges::count(names, name) == 0)
            Raise(ErrorKind::BadData, fmt::format("Not recognized {} '{}'", refusal, name));
        std::string_view version = name.ends_with('2') ? "2" : "";
        name.remove_suffix(version.size());
        return fmt::format("Assets.Scripts.Vorn.Dungeon.{}.{}{}{}", room, name, ending, version);
    }
};

}

std::string GoalClass(std::string_view name) {
    static const Family goals{"Stages.Goals",
                              "Goal",
                              "goal of name",
                              {"KillAllEnemy", "KillAllEnemy2", "KillSpecificTypeOfEnemy", "KillEnemyOfSpecificId"}};
    return goals.ClassOf(name);
}

std::string LosingConditionClass(std::string_view name) {
    static const Family conditions{
        "Stages.LosingConditions", "LosingCondition", "losing condition of name", {"CountdownTimer", "HeroDead"}};
    return conditions.ClassOf(name);
}

std::string TriggerClass(std::string_view name) {
    static const Family triggers{"Stages.Challenges.Triggers",
                                 "Trigger",
                                 "trigger name of",
                                 {"WaitForSeconds", "SpawnOverTime", "WaitForDistance"}};
    return triggers.ClassOf(name);
}

std::string GateClass(std::string_view name) {
    static const Family gates{"Gates", "Gate", "gate name of", {"Default"}};
    return gates.ClassOf(name);
}

std::string StageActivatorClass(std::string_view name) {
    static const Family activators{"StageActivators",
                                   "StageActivator",
                                   "stage activator of name",
                                   {"HeroPosition", "ChallengeTimer", "ChallengeLevelUp"}};
    return activators.ClassOf(name);
}

// Declared [[noreturn]], which lets a lookup end with this call and no return value, so it must go
// on raising.
void CannotFind(std::string_view what, int id) {
    Raise(ErrorKind::MissingKey, fmt::format("Cannot find {} of id '{}'", what, id));
}

}
}
