#pragma once
#include "game/dungeon/stages/environment.h"

namespace dungeon {

// One half of a challenge: something to wait for, or something to do.
class Trigger : public StagePart {
public:
    virtual void SetEnv(const Ref<Environment>&) {}  // before its cookies
    virtual void Update(float dt, int waveOrder) = 0;
    virtual bool IsFinished() = 0;
    virtual std::string UnfinishedReason() = 0;
};

// Cookies: seconds, their spread, how many waits lie in it. The wait is drawn when they are set.
class WaitForSecondsTrigger : public Trigger {
public:
    explicit WaitForSecondsTrigger(float waitTimeInSeconds = 0) : waitTimeInSeconds(waitTimeInSeconds) {}
    explicit WaitForSecondsTrigger(const Ref<GameObjectSpawner>&) {}
    void SetCookies(const Cookies& cookies) override;
    void Update(float dt, int waveOrder) override;
    bool IsFinished() override { return waitTimeInSeconds < 0; }
    std::string UnfinishedReason() override;
    std::string ToString() const override;

private:
    float waitTimeInSeconds = 0;
};

// Finished once the hero has come within a radius of a point, or beyond it. Cookies: radius, x, y, z.
class WaitForDistanceTrigger : public Trigger {
public:
    explicit WaitForDistanceTrigger(float radius = 0) : radius(radius) {}
    void SetEnv(const Ref<Environment>& env) override;
    void SetCookies(const Cookies& cookies) override;
    void Update(float dt, int waveOrder) override;
    bool IsFinished() override;
    std::string UnfinishedReason() override { return "Hero is too far"; }
    std::string ToString() const override;

private:
    static constexpr float COOLDOWN = 0.1f;
    float radius, cooldownCount = COOLDOWN;
    Vector3 spawnerPos;
    Ref<Environment> environment;
    Ref<Character> hero;
    bool isFinished = false;
};

// Spawns monsters, the first at once, and is finished when all have come and died. Cookies: its first eight members.
class SpawnOverTimeTrigger : public Trigger {
public:
    explicit SpawnOverTimeTrigger(Ref<GameObjectSpawner> spawner = {}) : gameObjectSpawner(std::move(spawner)) {}
    void SetEnv(const Ref<Environment>& env) override;
    void SetCookies(const Cookies& cookies) override;
    void Update(float dt, int waveOrder) override;
    bool IsSpawnCompleted() const { return spawnCountSoFar >= spawnCount; }
    bool IsFinished() override;
    std::string UnfinishedReason() override;
    std::string ToString() const override;

private:
    void Spawn();
    float DrawSpawnX() const;
    void OnSpawned(const Ref<GameObject>&, int spawnId) { monsterSpawnIds.push_back(spawnId); }
    void CountTheDead();
    int Expected() const { return monsterCount * spawnCount; }

    std::string monsterId;
    int monsterCount = 0;  // of each spawn
    float spawnInterval = 0;
    int spawnCount = 0;
    float spawnX = 0, spawnY = 0, xAxisAmplitude = 0;
    int xAxisDensity = 0;

    Ref<GameObjectSpawner> gameObjectSpawner;
    Ref<Environment> environment;
    int spawnCountSoFar = 0, deadCount = 0;
    float elapsedTimeSinceLastSpawn = 0;
    std::vector<int> monsterSpawnIds;
};

class Challenge : public RegionObject {
public:
    virtual void Update(float dt, int waveOrder) = 0;
    virtual bool IsFinished() = 0;
    virtual std::string UnfinishedReason() = 0;
    virtual std::string ToString() const { return TypeName(typeid(*this)); }
};

// One trigger after the other.
class DefaultChallenge : public Challenge {
public:
    DefaultChallenge(const Ref<Trigger>& startTrigger, const Ref<Trigger>& mainTrigger);
    void Update(float dt, int waveOrder) override;
    bool IsFinished() override { return startTrigger->IsFinished() && mainTrigger->IsFinished(); }
    std::string UnfinishedReason() override;
    std::string ToString() const override;

private:
    Ref<Trigger> startTrigger, mainTrigger;
};

}
