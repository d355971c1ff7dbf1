/*
 * Provides a skill whose overrides do nothing, so that factory tests can look at what a skill was
 * built with. The base class receives the same dependencies as a real skill would and keeps the
 * event frames, which are made public here.
 */
#pragma once
#include "game/battle/skills/factory/dependencies.h"
#include "game/battle/skills/fighter/skill_timers.h"

namespace battle {

// A skill that does nothing but show what the factory gave it.
class NotedSkill : public Skill {
public:
    struct Extras {
        RECORD(Extras)
        FIELD(float, reach) = 1;
        FIELD(SkillAnimationConfig, loop);
        FIELD(std::vector<WeaponVfxInfo2>, looks);
    };
    // Copies the skill data, so a test can still read it when the dependencies are gone.
    explicit NotedSkill(const Dependencies& given)
        : Skill(given.buffFactory, given.environment, given.monsterSpawner, given.Durations()), data(given.skillData) {}

    using Skill::PendingEventFrames;
    SkillData data;

    void OnFinish(const Ref<Character>&) override {}
    std::array<float, 2> InputIgnoreWindow() const override { return {}; }
    void OnProjectileHitTargets(const Ref<Projectile>&, const Characters&) override {}
    void OnProjectileHitObstacles(const Ref<Projectile>&, const Obstacles&) override {}
    Projectiles LaunchProjectiles(const Ref<EventFrame>&) override { return {}; }
    void PlayVfx(const Ref<EventFrame>&) override {}
};

}
