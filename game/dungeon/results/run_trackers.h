#pragma once
#include "engine/core/describe.h"
#include "engine/core/text.h"
#include <map>

namespace battle {
class Entity;
enum class SpawnSource : int;
}

// What the DungeonDataManager counts with.
namespace dungeon {
using namespace engine;
using namespace battle;

class DungeonPlayTime : public RegionObject {
public:
    void Update(float deltaTime) {
        if (enableUpdateTime) time += deltaTime;
    }
    int GetTimePlayed() const { return ToWhole(time); }
    void SetEnableUpdateTime(bool on) { enableUpdateTime = on; }

private:
    float time = 0;
    bool enableUpdateTime = true;
};

// What the hero has suffered.
class DungeonDamageTaken : public RegionObject {
public:
    void OnEntityBeDealDamage(int entityId, float damage);
    int GetDamageTaken() const { return ToWhole(damageTaken); }

private:
    float damageTaken = 0;
};

ENUM(GoalType, KillAllEnemy = 0, KillAllEnemy2, KillSpecificTypeOfEnemy, KillEnemyOfSpecificId)

// One line of the list of objectives.
class StageGoal : public Object {
public:
    StageGoal(int index, std::string_view text);    // KillEnemyOfSpecificId.1001_1_3.5
    bool IsValid(const Ref<Entity>& entity) const;  // whether the fighter's death counts
    int GetRequire() const;
    bool IsCompleted() const { return count >= GetRequire(); }

    GoalType type;
    std::vector<std::string> cookies;
    int count = 0;
    int index;
};

// Counts kills towards the goals of the stage being played, and tells the interface.
class DungeonObjectiveManager : public RegionObject {
public:
    using StageGoal = dungeon::StageGoal;
    using GoalType = dungeon::GoalType;

    void UpdateListGoal(const std::vector<std::string>& goals);
    void ReUpdateListGoal();
    void DamageCalculationSystemOnEntityDeathEvent(Ref<Entity> entity);
    int GetNumOfObjectiveCompleted() const { return completed; }  // in the whole run

private:
    std::vector<Ref<StageGoal>> currentStageGoals;
    int completed = 0;
};

class DungeonMonsterKilledManager : public RegionObject {
public:
    void DamageCalculationSystemOnEntityDeathEvent(Ref<Entity> entity);
    int GetListMonsterKilled() const;
    int GetListMonsterKilledExcludeSpawner() const;  // only those that the stages brought
    int GetBossKilled() const { return bossKilled; }
    int GetMonsterKilledExcludeBoss() const { return GetListMonsterKilled() - bossKilled; }

private:
    std::map<SpawnSource, int> dictionary;
    int bossKilled = 0;
};

struct DungeonResourceCollected {
    int nodeId = 0;
};

}
