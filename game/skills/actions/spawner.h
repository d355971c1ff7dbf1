/*
 * Keeps what a spawning action needs between updates: the caster, the place, the minions and the
 * frames still pending. Interrupt empties that last list, so no further call is left waiting.
 */
#pragma once
#include "game/skills/actions/action.h"

namespace skills {
// Named only, because this header holds no more than a Ref to it.
class MonsterSpawner;
}

namespace skills::actions {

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
