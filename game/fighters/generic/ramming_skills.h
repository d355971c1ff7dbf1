#pragma once
#include "game/battle/skills/core/default_skill.h"
#include "game/battle/skills/core/skill_effects.h"

namespace battle {

// A monster's skill in which its own body is the blow. Its hits always count as those of a skill, and never as wind.
class RammingSkill : public DefaultSkill {
public:
    using DefaultSkill::DefaultSkill;

protected:
    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override;
    Ref<DamageInfo> ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                        const Ref<Projectile>& projectile) override;
    void OnUpdate(float dt) override;
    virtual float GizmoDuration(const MeleeDamage& damage) const { return damage.timeToLive + 1; }
    void ClearGizmosDrawRequests() { gizmosDrawRequestByProjectiles.Clear(); }
    void StopHorizontally();

private:
    HitboxGizmos gizmosDrawRequestByProjectiles;
};

// Flies at the nearest enemy, and dies of its first hit, of an obstacle, or of the ground if it was cast in the air.
class SuicideMeleeSkill : public RammingSkill {
public:
    using RammingSkill::RammingSkill;
    void OnCast(const Ref<Character>& caster) override;
    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override;
    void OnProjectileHitObstacles(const Ref<Projectile>&, const Obstacles&) override { Suicide(); }
    void Interrupt() override;
    void OnFinish(const Ref<Character>&) override { ClearGizmosDrawRequests(); }

protected:
    Vector3 DirectionTowardTarget(bool ignoreTargetY) override;
    void PlayVfx(const Ref<EventFrame>&) override {}
    void OnUpdate(float dt) override;
    float GizmoDuration(const MeleeDamage& damage) const override;
    using RammingSkill::Suicide;
    void Suicide();

private:
    bool IsGrounded() const;
    bool isFlying = false;
};

// A smash: its first aimed move goes straight down to the ground, all later ones back to where that began.
class StoneFormSkill : public RammingSkill {
public:
    using RammingSkill::RammingSkill;
    void OnCast(const Ref<Character>& caster) override;
    void OnProjectileHitObstacles(const Ref<Projectile>&, const Obstacles&) override {}
    void OnFinish(const Ref<Character>&) override {}

protected:
    Vector3 DirectionTowardTarget(bool ignoreTargetY) override;
    void PlayVfx(const Ref<EventFrame>& ef) override;

private:
    std::optional<Vector3> positionAtStartOfSmashing;
};

}
