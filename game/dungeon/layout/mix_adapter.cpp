/*
 * Joins the text configuration of a dungeon with its scene layout and serves both through the
 * Configs interfaces. Stage ids, goals and losing conditions come from the text; challenges,
 * gates, activators and positions come from the inspectors. The constructor builds the adapters
 * and files them under their ids, and the lookups and lists then read those maps. Trigger, gate
 * and activator adapters hold on to their inspectors and work out class names and cookies when
 * asked, so a later change to an inspector shows.
 */
#include "game/dungeon/layout/mix_adapter.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/config/monster_config.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/stages/stage.h"
#include "game/ui_services/utils.h"
#include <set>

namespace dungeon {

namespace {

// Cookies are read by position, so the order of the arguments is part of the format.
template <class... Numbers>
Cookies Texts(Numbers... numbers) {
    return {ToText(numbers)...};
}

[[noreturn]] void NoCookiesFor(std::string_view what, const std::string& name) {
    Raise(ErrorKind::BadData, fmt::format("Cannot construct cookies for {} '{}'", what, name));
}

struct TriggerInspectorToTriggerAdapter : Configs::Trigger {
    explicit TriggerInspectorToTriggerAdapter(Ref<TriggerInspector> trigger) : trigger(std::move(trigger)) {}
    std::string ClassName() const override { return Configs::TriggerClass(ToText(trigger->triggerName)); }

    // SpawnOverTime and WaitForDistance need a spawnLocation, WaitForSeconds doesn't. Undefined,
    // the default of a new inspector, has no cookies and raises.
    Cookies CookiesList() const override {
        switch (trigger->triggerName) {
            case TriggerName::WaitForSeconds:
                return Texts(trigger->waitTime, trigger->waitTimeAmplitude, trigger->waitTimeDensity);
            case TriggerName::SpawnOverTime: return SpawnCookies(trigger->spawnLocation->Position());
            case TriggerName::WaitForDistance: return DistanceCookies(trigger->spawnLocation->Position());
            default: NoCookiesFor("trigger name of", ToText(trigger->triggerName));
        }
    }

    // Gives eight cookies. Interval 2, count 5, place (3, 1), width 4 and density 3 make the
    // monster id followed by 1, 2, 5, 3, 1, 4, 3, where the leading 1 is monstersPerSpawn. The id
    // must stay in front, where FindMonsterIdsSpawnInDungeon reads it.
    Cookies SpawnCookies(const Vector3& at) const {
        constexpr int monstersPerSpawn = 1;
        auto cookies = Texts(monstersPerSpawn, trigger->spawnInterval, trigger->spawnCount, at.x, at.y,
                             trigger->xAxisAmplitude, trigger->xAxisDensity);
        cookies.insert(cookies.begin(), trigger->monsterId);
        return cookies;
    }

    Cookies DistanceCookies(const Vector3& at) const { return Texts(trigger->radius, at.x, at.y, at.z); }

    const Ref<TriggerInspector> trigger;
};

struct ChallengeInspectorToChallengeAdapter : Configs::Challenge {
    explicit ChallengeInspectorToChallengeAdapter(const Ref<ChallengeInspector>& challenge)
        : challenge(challenge),
          start(Make<TriggerInspectorToTriggerAdapter>(challenge->startTrigger)),
          main(Make<TriggerInspectorToTriggerAdapter>(challenge->mainTrigger)) {}
    int WaveOrder() const override { return challenge->wave; }
    Ref<Configs::Trigger> StartTrigger() const override { return start; }
    Ref<Configs::Trigger> MainTrigger() const override { return main; }

    const Ref<ChallengeInspector> challenge;
    const Ref<Configs::Trigger> start, main;
};

struct GateInspectorToGateAdapter : Configs::Gate {
    explicit GateInspectorToGateAdapter(Ref<GateInspector> gate) : gate(std::move(gate)) {}
    int Id() const override { return gate->gateId; }
    std::string ClassName() const override { return Configs::GateClass(ToText(gate->gateName)); }

    // The name is checked before the location is touched, so a kind without cookies raises even if
    // no location is set. Of the position only x and y are passed on.
    Cookies CookiesList() const override {
        if (gate->gateName != GateName::Default) NoCookiesFor("gate name of", ToText(gate->gateName));
        Vector3 at = gate->location->Position();
        return Texts(at.x, at.y);
    }

    const Ref<GateInspector> gate;
};

struct StageActivatorInspectorToStageActivatorAdapter : Configs::StageActivator {
    explicit StageActivatorInspectorToStageActivatorAdapter(Ref<StageActivatorInspector> activator)
        : activator(std::move(activator)) {}
    int Id() const override { return activator->stageActivatorId; }
    std::string ClassName() const override {
        return Configs::StageActivatorClass(ToText(activator->stageActivatorName));
    }

    // Each kind has a single cookie: the x of its location, the length of its pause or its own id.
    // Only HeroPosition needs a location.
    Cookies CookiesList() const override {
        switch (activator->stageActivatorName) {
            case StageActivatorName::HeroPosition: return Texts(activator->location->Position().x);
            case StageActivatorName::ChallengeTimer: return Texts(activator->seconds);
            case StageActivatorName::ChallengeLevelUp: return Texts(activator->stageActivatorId);
        }
        // Reached only by a value outside the enum. As the switch has no default, a compiler can
        // warn when a new enumerator lacks a case.
        NoCookiesFor("stage activator of name", ToText(activator->stageActivatorName));
    }

    const Ref<StageActivatorInspector> activator;
};

// The stage inspector itself isn't kept, only its challenges, so challenges added to it later
// don't show up here.
struct MixStageAdapter : Configs::Stage {
    MixStageAdapter(const RawStage& raw, const StageInspector& stage) : id(raw.id) {
        for (auto& goal : raw.Goals()) goals.push_back(Make<GoalAdapter>(goal));
        for (auto& condition : raw.LosingConditions())
            losingConditions.push_back(Make<LosingConditionAdapter>(condition));
        for (auto& challenge : stage.challenges) {
            challenges.push_back(Make<ChallengeInspectorToChallengeAdapter>(challenge));
            // The set counts a wave once and ignores gaps: challenges of waves 1, 1 and 3 make a
            // WaveCount of 2.
            if (!DefaultStage::IsWaveOrderUnaffectedByWaveLogic(challenge->wave)) waveOrders.insert(challenge->wave);
        }
    }
    int Id() const override { return id; }
    std::vector<Ref<Configs::Goal>> GoalList() const override { return goals; }
    std::vector<Ref<Configs::LosingCondition>> LosingConditionList() const override { return losingConditions; }
    std::vector<Ref<Configs::Challenge>> ChallengeList() const override { return challenges; }
    int WaveCount() const override { return int(waveOrders.size()); }

    const int id;
    std::vector<Ref<Configs::Goal>> goals;
    std::vector<Ref<Configs::LosingCondition>> losingConditions;
    std::vector<Ref<Configs::Challenge>> challenges;
    std::set<int> waveOrders;
};

// The stages are fixed when this is made, while the hero's place and the gate and activator ids
// are read from the inspector at each call.
struct MixDungeonAdapter : Configs::Dungeon {
    MixDungeonAdapter(Ref<RawDungeon> raw, Ref<DungeonConfigInspector> inspector,
                      std::vector<Ref<Configs::Stage>> stages)
        : raw(std::move(raw)), inspector(std::move(inspector)), stages(std::move(stages)) {}
    int Id() const override { return raw->id; }
    Vector3 HeroSpawnLocation() const override { return inspector->heroPosition->Position(); }
    std::vector<Ref<Configs::Stage>> StageList() const override { return stages; }
    std::vector<int> GateIdList() const override { return inspector->GateIdList(); }
    std::vector<int> StageActivatorList() const override { return inspector->StageActivatorIdList(); }

    const Ref<RawDungeon> raw;
    const Ref<DungeonConfigInspector> inspector;
    const std::vector<Ref<Configs::Stage>> stages;
};

// Keys are ids in decimal text, so 12 is sought under "12"; the maps must be filled with
// std::to_string too.
template <class Part>
Ref<Part> GetById(const OrderedMap<Ref<Part>>& parts, std::string_view what, int id) {
    auto* found = parts.Find(std::to_string(id));
    if (!found) Configs::CannotFind(what, id);
    return *found;
}

}

// Stages of the text and the layout are paired by position, so their counts must match. If they
// don't, the maps stay empty: the lists are empty, the lookups raise, and only a tester gets an
// error in the log.
MixDungeonConfigAdapter::MixDungeonConfigAdapter(Ref<RawDungeonConfig> raw, Ref<DungeonConfigInspector> layout,
                                                 const GetStageIds& getStageIds)
    : rawDungeonConfig(std::move(raw)), inspector(std::move(layout)) {
    // The checks use the members, as the parameters have been moved from, and come before the
    // first use of either.
    app::NotNullReference::Check(rawDungeonConfig, "rawDungeonConfig");
    app::NotNullReference::Check(inspector, "dungeonConfigInspector");
    auto rawDungeon = rawDungeonConfig->GetDungeonInfo(inspector->dungeonId);
    auto stageIds = getStageIds ? getStageIds(*rawDungeon) : rawDungeon->stageIds;
    if (stageIds.size() == inspector->stages.size()) {
        auto stageList = BuildStageList(stageIds);
        dungeons[std::to_string(inspector->dungeonId)] = Make<MixDungeonAdapter>(rawDungeon, inspector, stageList);
        BuildGates();
        BuildStageActivators();
    } else if (ui_services::Utils::IsTester()) {
        LogError("Stage counts do not match: {} in the text configuration, {} in the layout", stageIds.size(),
                 inspector->stages.size());
    }
}

std::vector<Ref<Configs::Stage>> MixDungeonConfigAdapter::BuildStageList(const std::vector<int>& stageIds) {
    std::vector<Ref<Configs::Stage>> list;
    for (int id : stageIds) {
        auto raw = rawDungeonConfig->Stage(id);
        // The size of `list` before the push is the layout index: ids 11 and 12 get the layout's
        // stages 0 and 1. If an id came twice, `list` would hold both stages and the map only the
        // later one.
        list.push_back(Make<MixStageAdapter>(*raw, *inspector->FindStageInspectorByIndex(int(list.size()))));
        stages[std::to_string(id)] = list.back();
    }
    return list;
}

// Gates are fetched by id, and the search stops at the first match, so of two gates with the same
// id the first is used both times.
void MixDungeonConfigAdapter::BuildGates() {
    for (int id : inspector->GateIdList())
        gates[std::to_string(id)] = Make<GateInspectorToGateAdapter>(inspector->FindGateInspectorById(id));
}

void MixDungeonConfigAdapter::BuildStageActivators() {
    for (int id : inspector->StageActivatorIdList())
        stageActivators[std::to_string(id)] =
            Make<StageActivatorInspectorToStageActivatorAdapter>(inspector->FindStageActivatorInspectorById(id));
}

// The id asked for is only compared and logged. With a layout for dungeon 105, a request for 205
// still returns the one filed under 105.
Ref<Configs::Dungeon> MixDungeonConfigAdapter::GetDungeonById(int dungeonId) const {
    Log("dungeonId {}", dungeonId);
    // All difficulties share the layout of Normal.
    if (dungeonId != inspector->dungeonId) Log("This config contains only dungeon of id '{}'", inspector->dungeonId);
    return GetById(dungeons, "dungeon", inspector->dungeonId);
}

Ref<Configs::Stage> MixDungeonConfigAdapter::GetStageById(int stageId) const {
    return GetById(stages, "stage", stageId);
}

Ref<Configs::Gate> MixDungeonConfigAdapter::GetGateById(int gateId) const { return GetById(gates, "gate", gateId); }

Ref<Configs::StageActivator> MixDungeonConfigAdapter::GetStageActivatorById(int stageActivatorId) const {
    return GetById(stageActivators, "stage activator", stageActivatorId);
}

std::vector<Ref<Configs::Dungeon>> MixDungeonConfigAdapter::DungeonsList() const { return ValuesOf(dungeons); }

std::vector<Ref<Configs::Stage>> MixDungeonConfigAdapter::StagesList() const { return ValuesOf(stages); }

std::vector<Ref<Configs::Gate>> MixDungeonConfigAdapter::GatesList() const { return ValuesOf(gates); }

std::vector<Ref<Configs::StageActivator>> MixDungeonConfigAdapter::StageActivatorsList() const {
    return ValuesOf(stageActivators);
}

// The id doesn't narrow the search, as GetDungeonById gives the same dungeon whatever it is asked
// for. Start triggers are not looked at.
std::vector<config::MonsterId> MixDungeonConfigAdapter::FindMonsterIdsSpawnInDungeon(int dungeonId) const {
    const std::string spawning = Configs::TriggerClass("SpawnOverTime");
    std::vector<config::MonsterId> ids;
    for (auto& stage : GetDungeonById(dungeonId)->StageList())
        for (auto& challenge : stage->ChallengeList()) {
            auto main = challenge->MainTrigger();
            // The interface doesn't expose the trigger's kind, so the class name has to tell it.
            // The test must come before front(): the first cookie is a monster id only for
            // SpawnOverTime, but a wait time or a radius for the others.
            if (main->ClassName() != spawning) continue;
            config::MonsterId id(main->CookiesList().front());
            AddOnce(ids, id);
        }
    return ids;
}

}
