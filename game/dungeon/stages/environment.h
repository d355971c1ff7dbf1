#pragma once
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/battle/board/game_object_spawner.h"
#include "game/dungeon/layout/dungeon_layout.h"

namespace dungeon {
using namespace battle;

class SpawnedMonsterList;

template <class T>
const Ref<T>& Required(const Ref<T>& reference, const char* name) {
    app::NotNullReference::Check(reference, name);
    return reference;
}

// Both raise for a cookie that is missing or no such number.
const std::string& CookieAt(const Cookies& cookies, std::size_t index);
template <class Number>
Number NumberAt(const Cookies& cookies, std::size_t index) {
    return ToNumber<Number>(CookieAt(cookies, index));
}

// A goal, losing condition, trigger, gate or activator: what a layout names by its class and sets by its cookies.
class StagePart : public RegionObject {
public:
    virtual void SetCookies(const Cookies&) {}
    virtual std::string ToString() const { return ClassName(); }

protected:
    std::string ClassName() const { return TypeName(typeid(*this)); }
};

// For the log: each with its indent, a comma and a line break.
template <class Part>
std::string ListOf(const std::vector<Ref<Part>>& parts, const char* indent) {
    std::string text;
    for (auto& part : parts) text += indent + part->ToString() + ", \n";
    return text;
}

// The hero, as far as stages care.
class Character : public RegionObject {
public:
    virtual Vector3 Position() const = 0;
    virtual bool IsDead() const = 0;
};

// A character for test scenes, who is dead while his object is off.
class GameObjectCharacter : public Character {
public:
    explicit GameObjectCharacter(Ref<GameObject> gameObject);
    Vector3 Position() const override { return gameObject->Position(); }
    bool IsDead() const override { return !gameObject->Active(); }

private:
    Ref<GameObject> gameObject;
};

ENUM(MonsterType, Undefined = 0, Normal, Champion, MiniBoss, Boss)

// A monster that has died.
struct Monster {
    float deadTime = 0;  // on the environment's clock
    MonsterType type = MonsterType::Normal;
    std::string configId = {};
    int spawnId = 0;  // its ticket
};

// What the parts of a stage may ask of the battle.
class Environment : public RegionObject {
public:
    virtual bool IsIdle() const = 0;
    virtual Ref<dungeon::Character> Character() const = 0;
    // Both lists are in order of death, and only grow.
    virtual const std::vector<Monster>& DeadMonstersSoFar() const = 0;
    virtual const std::vector<Monster>& DeadMonstersSoFarIncludingOnesSpawnedByOthers() const = 0;
    virtual float ElapsedTime() const = 0;
    virtual Ref<battle::GameObjectSpawner> GameObjectSpawner() const = 0;
    virtual Ref<GameObject> GetGateById(int gateId) const = 0;  // raises for an unknown one
    virtual bool AreAllBeatableMonstersFromCurrentStageDead() const = 0;
    virtual void AwaitHeroAt(float) {}  // told for as long as a wave waits for the hero to come there
};

class DefaultEnvironment : public Environment {
public:
    DefaultEnvironment(Ref<dungeon::Character> character, Ref<battle::GameObjectSpawner> spawner,
                       std::vector<Ref<GameObject>> gates = {});
    static std::string GateObjectName(int gateId) { return "Gate" + std::to_string(gateId); }

    void SetSpawnMonsterList(const Ref<SpawnedMonsterList>& sml) { spawnedMonsterList = sml; }
    void OnStageStart(int stageOrder) { currentStageOrder = stageOrder; }
    void Elapse(float dt) { elapsedTime += dt; }
    void AddDeadMonster(const Monster& monster, bool isSpawnedByOthers);
    // For a mode that knows better when all are dead.
    void DisableDefaultLogicCheckMonsterDeath() { areAllBeatableMonstersFromCurrentStageDead = false; }
    void ManualSetAllMonstersDead() { areAllBeatableMonstersFromCurrentStageDead = true; }

    bool IsIdle() const override { return true; }
    Ref<dungeon::Character> Character() const override { return character; }
    const std::vector<Monster>& DeadMonstersSoFar() const override { return deadMonstersSoFar; }
    const std::vector<Monster>& DeadMonstersSoFarIncludingOnesSpawnedByOthers() const override {
        return allDeadMonsters;
    }
    float ElapsedTime() const override { return elapsedTime; }
    Ref<battle::GameObjectSpawner> GameObjectSpawner() const override { return spawner; }
    Ref<GameObject> GetGateById(int gateId) const override;
    bool AreAllBeatableMonstersFromCurrentStageDead() const override;
    void AwaitHeroAt(float x) override;
    std::optional<float> WhereHeroIsAwaited() const;  // by the next wave, once the one before is dead

private:
    Ref<dungeon::Character> character;
    Ref<battle::GameObjectSpawner> spawner;
    std::vector<Ref<GameObject>> gates;
    Ref<SpawnedMonsterList> spawnedMonsterList;
    std::vector<Monster> deadMonstersSoFar, allDeadMonsters;
    float elapsedTime = 0, awaitedX = 0, awaitedAt = -1;
    int currentStageOrder = 0;
    bool areAllBeatableMonstersFromCurrentStageDead = true;
};

}
