#pragma once
#include "game/battle/skills/factory/dependencies.h"

namespace battle {

// Summons the minions of its SpawnMonster frames one by one, each announced by an effect. One that is announced comes
// even if the skill ends first.
class DefaultSpawnerSkill : public Skill {
public:
    explicit DefaultSpawnerSkill(const Dependencies& dependencies);

    void OnCast(const Ref<Character>& caster) override;
    void OnFinish(const Ref<Character>&) override {}
    std::array<float, 2> InputIgnoreWindow() const override { return {0, 0}; }
    void OnProjectileHitTargets(const Ref<Projectile>&, const Characters&) override {}
    void OnProjectileHitObstacles(const Ref<Projectile>&, const Obstacles&) override {}

protected:
    // ---- Hooks of its own
    virtual void UpdateSpawn(float dt);
    virtual void OnSpawn(const Ref<EventFrame>& /*ef*/, const Ref<GameObject>& /*obj*/) {}
    virtual void OnVfxPlayed(const Ref<EventFrame>& /*ef*/, const Ref<GameObject>& /*obj*/) {}

    void SpawnMonster(const Ref<EventFrame>& ef) override;
    void Spawn(const Ref<EventFrame>& ef);  // one minion
    void PlayVfx(const Ref<EventFrame>& ef) override;
    Projectiles LaunchProjectiles(const Ref<EventFrame>&) override { return {}; }
    void OnUpdate(float dt) override { UpdateSpawn(dt); }

    struct Brood {
        Ref<EventFrame> ef;
        float spawnTime = 0;  // when its frame fired
        int spawnCount = 0;   // started so far
    };
    const Dependencies dependencies;
    std::vector<Brood> broods;
};

}
