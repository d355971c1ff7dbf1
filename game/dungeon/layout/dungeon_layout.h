#pragma once
#include "engine/core/math.h"
#include "engine/core/ref.h"
#include <string>

namespace config {
class Dungeon;
struct MonsterId;
}

namespace dungeon {
using namespace engine;

// Whether a dungeon of the campaign has been laid out. One that hasn't cannot be entered.
bool HasLayout(const config::Dungeon& info);

// The settings of a part, which it reads by position.
using Cookies = std::vector<std::string>;

// What a run is built from: its stages, gates and activators in the order of play, each part named by its class.
namespace Configs {

class Part : public Object {
public:
    virtual std::string ClassName() const = 0;
    virtual Cookies CookiesList() const = 0;
};

class Goal : public Part {};
class Trigger : public Part {};

class LosingCondition : public Part {
public:
    virtual std::string Name() const = 0;
};

class Gate : public Part {
public:
    virtual int Id() const = 0;
};

class StageActivator : public Part {
public:
    virtual int Id() const = 0;
};

class Challenge : public Object {
public:
    virtual int WaveOrder() const = 0;  // below 0: beside the waves
    virtual Ref<Trigger> StartTrigger() const = 0;
    virtual Ref<Trigger> MainTrigger() const = 0;
};

class Stage : public Object {
public:
    virtual int Id() const = 0;
    virtual std::vector<Ref<Goal>> GoalList() const = 0;
    virtual std::vector<Ref<LosingCondition>> LosingConditionList() const = 0;
    virtual std::vector<Ref<Challenge>> ChallengeList() const = 0;
    virtual int WaveCount() const = 0;
};

class Dungeon : public Object {
public:
    virtual int Id() const = 0;
    virtual Vector3 HeroSpawnLocation() const = 0;
    virtual std::vector<Ref<Stage>> StageList() const = 0;
    virtual std::vector<int> GateIdList() const = 0;
    virtual std::vector<int> StageActivatorList() const = 0;
};

// Its lookups raise for an unknown id.
class DungeonConfig : public Object {
public:
    virtual std::vector<Ref<Dungeon>> DungeonsList() const = 0;
    virtual Ref<Dungeon> GetDungeonById(int dungeonId) const = 0;
    virtual std::vector<Ref<Stage>> StagesList() const = 0;
    virtual Ref<Stage> GetStageById(int stageId) const = 0;
    virtual std::vector<Ref<Gate>> GatesList() const = 0;
    virtual Ref<Gate> GetGateById(int gateId) const = 0;
    virtual std::vector<Ref<StageActivator>> StageActivatorsList() const = 0;
    virtual Ref<StageActivator> GetStageActivatorById(int stageActivatorId) const = 0;
    virtual std::vector<config::MonsterId> FindMonsterIdsSpawnInDungeon(int dungeonId) const = 0;  // each once
};

// The full class names for the short ones of tables and layouts. They raise for an unknown one.
std::string GoalClass(std::string_view name);
std::string LosingConditionClass(std::string_view name);
std::string TriggerClass(std::string_view name);
std::string GateClass(std::string_view name);
std::string StageActivatorClass(std::string_view name);

[[noreturn]] void CannotFind(std::string_view what, int id);

}
}
