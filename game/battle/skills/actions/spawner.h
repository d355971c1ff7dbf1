#pragma once
#include "game/battle/skills/actions/action.h"

namespace battle {
class MonsterSpawner;
}

namespace battle::actions {

struct Arrival {
    float spawnX;
    float destinationX;
    float height;
};

// Makes a monster that has just been spawned the minion that a frame asked for.
void Welcome(const Ref<GameObject>& spawned, const SpawnMonster& record, const Arrival& arrival);

// Calls minions one after another, scattered around a point.
class Spawner : public Action {
public:
    Spawner(Ref<Character> caster, Ref<Environment> environment, Ref<MonsterSpawner> monsterSpawner,
            const Ref<EventFrame>& eventFrame);
    void Update(float dt) override;
    void Interrupt() override { pendingFrames.clear(); }  // those already there stay

private:
    void Spawn();
    Vector2 BasePosition() const;

    Ref<Character> caster;
    Ref<Environment> environment;
    Ref<MonsterSpawner> monsterSpawner;
    Payload<SpawnMonster> minions;
    float elapsed = 0;
    std::vector<float> pendingFrames;
};

}
