/*
 * Turns the configuration of one dungeon into live stages, gates and activators. Constant tables
 * map class names to maker functions; the factory looks a part up there, constructs it, gives it
 * its cookies, and only then adds it to its stage or dungeon. All parts are handed the same
 * defaultEnvironment, so those that ask for time, hero or kills get answers from one source.
 */
#include "game/dungeon/stages/dungeon_factory.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/dungeon/stages/gates.h"
#include "game/dungeon/stages/goals.h"
#include "game/dungeon/stages/triggers.h"
#include <map>

namespace dungeon {

namespace {

// The classes of one kind of part, by their full names, and what they are constructed from.
template <class Kind, class... Arguments>
class Classes {
public:
    // The naming function is applied when a class is registered, so the tables can use short names
    // while Construct looks up config.ClassName() unchanged.
    explicit Classes(std::string (*fullName)(std::string_view)) : fullName(fullName) {}

    template <class Part>
    Classes& With(std::string_view name) {
        // The lambda captures nothing, which is what lets it be stored as a plain function
        // pointer. Registering a name twice keeps the later maker.
        makers[fullName(name)] = [](Arguments... arguments) -> Ref<Kind> { return Make<Part>(arguments...); };
        return *this;
    }

    // Leaves the cookies unset, for callers that have something to do before SetCookies.
    Ref<Kind> Construct(const Configs::Part& config, Arguments... arguments) const {
        auto maker = makers.find(config.ClassName());
        if (maker == makers.end())
            Raise(ErrorKind::MissingKey, "Cannot build a part of class '" + config.ClassName() + "'");
        return maker->second(arguments...);
    }

    Ref<Kind> Create(const Configs::Part& config, Arguments... arguments) const {
        auto part = Construct(config, arguments...);
        // A part holds only its constructor's defaults until this call. A KillAllEnemyGoal without
        // cookies would want 0 kills and count as achieved at once.
        part->SetCookies(config.CookiesList());
        return part;
    }

private:
    std::string (*fullName)(std::string_view);
    std::map<std::string, Ref<Kind> (*)(Arguments...)> makers;
};

// These tables are filled during static initialization, before any factory can use them. A new
// part class has to be listed in its table, or Construct raises for it.
const auto goals = Classes<Goal, Ref<Environment>>(Configs::GoalClass)
                       .With<KillAllEnemyGoal>("KillAllEnemy")
                       .With<KillAllEnemyGoal2>("KillAllEnemy2")
                       .With<KillSpecificTypeOfEnemyGoal>("KillSpecificTypeOfEnemy")
                       .With<KillEnemyOfSpecificIdGoal>("KillEnemyOfSpecificId");
const auto losingConditions = Classes<LosingCondition, Ref<Environment>>(Configs::LosingConditionClass)
                                  .With<CountdownTimerLosingCondition>("CountdownTimer")
                                  .With<HeroDeadLosingCondition>("HeroDead");
const auto triggers = Classes<Trigger>(Configs::TriggerClass)
                          .With<WaitForSecondsTrigger>("WaitForSeconds")
                          .With<SpawnOverTimeTrigger>("SpawnOverTime")
                          .With<WaitForDistanceTrigger>("WaitForDistance");
// Gates also take their id, ahead of the environment, because DefaultGate finds its scene object
// by it.
const auto gates = Classes<Gate, int, Ref<Environment>>(Configs::GateClass).With<DefaultGate>("Default");
const auto activators = Classes<StageActivator, Ref<Environment>>(Configs::StageActivatorClass)
                            .With<HeroPositionStageActivator>("HeroPosition")
                            .With<ChallengeTimerStageActivator>("ChallengeTimer")
                            .With<ChallengeLevelUpStageActivator>("ChallengeLevelUp");

}

DungeonFactory::DungeonFactory(const Ref<Configs::DungeonConfig>& dungeonConfig,
                               const Ref<DefaultEnvironment>& defaultEnvironment)
    : dungeonConfig(Required(dungeonConfig, "dungeonConfig")),
      defaultEnvironment(Required(defaultEnvironment, "defaultEnvironment")) {}

Ref<Dungeon> DungeonFactory::CreateDungeon(int dungeonId) const {
    auto config = dungeonConfig->GetDungeonById(dungeonId);
    auto dungeon = Make<Dungeon>();
    dungeon->AddComponent(Make<EnvironmentComponent>(defaultEnvironment));
    for (auto& stage : config->StageList()) dungeon->AddStage(CreateStage(*stage));
    // The id serves twice: it finds the gate's config, and it names the object in the scene, so id
    // 3 needs an object "Gate3". DefaultGate looks for it in its constructor, so a missing object
    // already raises here.
    for (int id : config->GateIdList())
        dungeon->AddGate(gates.Create(*dungeonConfig->GetGateById(id), id, defaultEnvironment));
    for (int id : config->StageActivatorList())
        dungeon->AddStageActivator(activators.Create(*dungeonConfig->GetStageActivatorById(id), defaultEnvironment));
    return dungeon;
}

Ref<DefaultStage> DungeonFactory::CreateStage(const Configs::Stage& config) const {
    auto stage = Make<DefaultStage>(defaultEnvironment);
    for (auto& goal : config.GoalList()) stage->AddGoal(goals.Create(*goal, defaultEnvironment));
    for (auto& condition : config.LosingConditionList())
        stage->AddLosingCondition(losingConditions.Create(*condition, defaultEnvironment));
    for (auto& challenge : config.ChallengeList()) {
        auto start = CreateTrigger(*challenge->StartTrigger());
        auto main = CreateTrigger(*challenge->MainTrigger());
        stage->AddChallenge(challenge->WaveOrder(), Make<DefaultChallenge>(start, main));
    }
    return stage;
}

// Uses Construct instead of Create because a trigger gets its environment through SetEnv, and this
// way it has it by the time SetCookies runs.
Ref<Trigger> DungeonFactory::CreateTrigger(const Configs::Trigger& config) const {
    auto trigger = triggers.Construct(config);
    trigger->SetEnv(defaultEnvironment);
    trigger->SetCookies(config.CookiesList());
    return trigger;
}

}
