/*
 * Declares the base for skills that hit at close range, with hooks for subclasses to alter
 * hitboxes, animation and effects. A cast plays the animation, frames then launch hitboxes or play
 * effects, and finishing or interrupting clears what was played. The effects are shared state:
 * PlaceVfx fills the lists, OnUpdate moves the followers, and CleanVfxs empties both.
 */
#pragma once
#include "game/battle/skills/core/default_skill.h"
#include "game/battle/skills/core/skill_effects.h"
#include "game/battle/skills/projectiles/trajectories.h"

namespace battle {

// A skill whose Damage frames hold hitboxes beside the caster. Its effects end with it.
class DefaultMeleeSkill : public DefaultSkill {
public:
    // The id is handed to OnVfxPlayed, so a subclass that lists several effects can tell them
    // apart.
    struct VfxToPlay {
        int id = 0;
        Ref<GameObject> go{};
    };

    // Keeps a hitbox where it was first placed, whatever its caster does.
    class StandStillTrajectory : public StandstillTrajectory {
    public:
        // Both overrides ignore the current value and return the first one, so a caster who turns
        // or walks doesn't drag the hitbox along.
        Direction AdjustCharacterFacingDirectionParam(Direction, Direction first) override { return first; }
        Vector3 AdjustCharacterPositionParam(Vector3, Vector3 first) override { return first; }
    };

    explicit DefaultMeleeSkill(const Dependencies& dependencies);

    void OnCast(const Ref<Character>& caster) override;
    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override;
    void Interrupt() override;
    void OnFinish(const Ref<Character>& caster) override;
    void ClearGizmosDrawRequests() { gizmosDrawRequestByProjectiles.Clear(); }

protected:
    // ---- Hooks of its own
    virtual void PlayAnimation(const Ref<Character>& caster);
    // Runs before the hitbox is announced or stored.
    virtual void OnProjectileCreated(const Ref<Projectile>& /*projectile*/) {}
    virtual bool ShouldPlayBeHitVfx(const Ref<EventFrame>& /*eventFrame*/, const Ref<Projectile>& /*projectile*/) {
        return true;
    }
    virtual std::vector<VfxToPlay> ListAllVfxToPlay(const Ref<EventFrame>& ef);
    virtual void OnVfxPlayed(const Ref<EventFrame>& /*fromEventFrame*/, int /*vfxId*/, const Ref<GameObject>& /*vfx*/) {
    }
    virtual void OnUpdateGizmoDrawRequest(const Ref<Projectile>& /*projectile*/,
                                          const Ref<GizmoDrawRequest>& /*drawRequest*/) {}

    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override;
    Ref<DamageInfo> ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                        const Ref<Projectile>& projectile) override;
    void PlayVfx(const Ref<EventFrame>& ef) override;
    void OnUpdate(float dt) override;
    void CleanVfxs();
    // Returns the newest entry, so the list must not be empty.
    const Ref<LentEffect>& PlayedVfx() const { return vfxs.back(); }  // within OnVfxPlayed

    const Ref<CharacterEvent> characterEvent;
    HitboxGizmos gizmosDrawRequestByProjectiles;

private:
    void PlaceVfx(const Ref<EventFrame>& ef, const VfxToPlay& toPlay);
    void OnFallEnd();
    void PlayLandingVfx(const PlayVfxConfig& config);

    // The second list is a subset of the first. Its effects are moved to the caster's position on
    // each update while they show.
    std::vector<Ref<LentEffect>> vfxs, vfxsFollowCasterPosition;
};

}
