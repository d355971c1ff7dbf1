#pragma once
#include "game/battle/skills/core/environment.h"
#include "game/battle/skills/core/event_frame.h"
#include "game/battle/terms/damage_terms.h"
#include <array>

namespace battle {

namespace actions {
class Action;
class FlyUpward;
class MoveTowardDirection;
}
class EventFrameConfig;
class EventTrigger;
class Obstacle;
class Projectile;
class ProjectilePart;

using Projectiles = std::vector<Ref<Projectile>>;
using Obstacles = std::vector<Ref<Obstacle>>;

// One cast of a skill: a clock, the event frames that fire as it passes them, and all that they have set going.
// A kind of skill overrides the hooks it needs. Most reshape their timeline in AddEventFrame and act in OnUpdate.
class Skill : public RegionObject {
public:
    struct Config {
        float duration = 0;
        float channelingDuration = 0;  // for so long it keeps its caster busy
    };
    using ProjectileListener = Callback<Ref<Skill>, Ref<Projectile>>;

    Skill(Ref<BuffFactory> buffFactory, Ref<Environment> environment, Ref<MonsterSpawner> monsterSpawner,
          Config config);

    // ---- Its life, as the factory and then the caster lead it
    virtual void AddEventTrigger(const Ref<EventTrigger>& et);
    // At any time; of the frames due in a step, the last added fires first.
    virtual void AddEventFrame(const Ref<EventFrame>& eventFrame);
    virtual void OnCast(const Ref<Character>& character);
    virtual void Update(float dt);
    void FixedUpdate(float dt) { OnFixedUpdate(dt); }
    virtual bool IsChannelingFinish() const { return elapsed >= channelingDuration || isInterrupted; }
    virtual bool IsFinish() const { return elapsed >= duration; }
    virtual void Interrupt();
    void InterruptDashes();
    void ExposeCaster();                           // ends what has kept blows from him
    bool RemoveBoundBuffs();                       // false when it has given none
    void Finish(const Ref<Character>& character);  // OnPreFinish, then OnFinish
    void OnPreFinish(const Ref<Character>& character);
    virtual void OnFinish(const Ref<Character>& character) = 0;

    const Ref<Character>& Caster() const { return caster; }
    bool IsInterrupted() const { return isInterrupted; }
    bool HasEnded() const { return hasEnded; }
    bool IsAtWork() const { return !pendingEventFrames.empty() || !projectiles.empty(); }  // else it only lasts

    // ---- Its clock, in seconds
    float Elapsed() const { return elapsed; }
    float Duration() const { return duration; }
    float ChannelingDuration() const { return channelingDuration; }
    // Frames passed over fire in the next step; none fires twice.
    void AdjustElapsedTo(float newValue) { elapsed = newValue; }
    void ReduceDurationBy(float value);
    void IncreaseDurationBy(float value);

    // ---- What its caster may do while he channels it
    virtual bool IsMoveable() const { return false; }
    virtual bool IsJumpable() const { return false; }
    virtual bool IsInterruptibleWhileChanneling() const { return false; }
    virtual std::array<float, 2> InputIgnoreWindow() const = 0;  // from, to
    virtual void OnJumpBegin() {}
    virtual void OnJumpEnd() {}

    // ---- News from its caster
    void OnBeHit(const Ref<Character>& byCaster, bool byWindbox);
    void OnHitTarget(const Ref<Character>& target, DamageSource damageSource);
    void OnProjectileLaunched(const Ref<Skill>& bySkill);
    virtual void OnSkillCast(const Ref<Skill>& skill);  // of its own cast too
    virtual void OnCasterTakingDamage(float /*damage*/) {}

    // ---- Its projectiles, and news from them
    void AddProjectile(const Ref<Projectile>& projectile);  // one made outside a Damage frame
    void AnnounceProjectile(const Ref<Projectile>& projectile) { onCreateProjectile(this, projectile); }
    void RemoveProjectile(const Ref<Projectile>& projectile) { onRemoveProjectile(this, projectile); }
    virtual void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& /*projectile*/,
                                                    const Characters& /*hitTargets*/) {}
    virtual void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) = 0;
    virtual void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) = 0;
    void OnProjectileFinish(const Ref<Projectile>& projectile);  // it is taken away at the next clean-up
    const Projectiles& LiveProjectiles() const { return projectiles; }
    void ListenOnCreateProjectile(ProjectileListener listener) { onCreateProjectile.Add(std::move(listener)); }
    void UnlistenOnCreateProjectile(const ProjectileListener& listener) { onCreateProjectile.Remove(listener); }
    void ListenOnRemoveProjectile(ProjectileListener listener) { onRemoveProjectile.Add(std::move(listener)); }
    void UnlistenOnRemoveProjectile(const ProjectileListener& listener) { onRemoveProjectile.Remove(listener); }

protected:
    // ---- Hooks that carry out a frame
    virtual Projectiles LaunchProjectiles(const Ref<EventFrame>& ef) = 0;
    virtual void PlayVfx(const Ref<EventFrame>& ef) = 0;
    virtual void PlaySfx(const Ref<EventFrame>& ef);  // fades out at an interrupt
    virtual void PlaySfxRandomly(const Ref<EventFrame>& ef);
    virtual void PlayMaterial(const Ref<EventFrame>& ef);
    virtual void SpawnMonster(const Ref<EventFrame>& ef);
    virtual void Move(float dt, float elapsed, const Ref<EventFrame>& ef);
    virtual void Jump(const Ref<EventFrame>& ef);
    virtual void Suicide(const Ref<EventFrame>& /*eventFrame*/) {}

    // ---- Hooks that are asked before
    virtual bool IgnoreMinSpeedOnAirForDashes() const { return false; }
    virtual Vector3 TargetPosition(bool /*ignoreTargetY*/) { return {}; }
    virtual Vector3 DirectionTowardTarget(bool /*ignoreTargetY*/) { return {}; }
    virtual Ref<EventFrame> AdjustCameraFxParams(const Ref<Character>& /*caster*/, const Ref<EventFrame>& ef) {
        return ef;
    }
    // For each frame that teleports him, at the cast.
    virtual void AdjustTeleportParams(const Ref<Character>& /*caster*/, const Ref<EventFrame>& /*ef*/) {}
    virtual float OnDurationIncreasedBy(float /*value*/, float newDuration) { return newDuration; }

    // ---- Hooks that are told afterwards
    virtual void OnUpdate(float /*dt*/) {}  // last in each step
    virtual void OnFixedUpdate(float /*dt*/) {}
    virtual void OnMoveTowardDirection(const Ref<EventFrame>& /*ef*/,
                                       const Ref<actions::MoveTowardDirection>& /*move*/) {}
    virtual void OnFlyUpward(const Ref<EventFrame>& /*ef*/, const Ref<actions::FlyUpward>& /*fu*/) {}
    virtual void OnPerformTeleport(const Ref<EventFrame>& /*ef*/) {}
    virtual void OnVfxFollowBonePlayed(const Ref<EventFrame>& /*ef*/, const std::vector<Ref<GameObject>>& /*vfxs*/) {}
    virtual void OnProjectileFinishEvent(const Ref<Projectile>& /*projectile*/) {}
    virtual void OnBeHitEvent(const Ref<Character>& /*byCaster*/, bool /*byWindbox*/) {}
    virtual void OnHitTargetEvent(const Ref<Character>& /*target*/, DamageSource /*damageSource*/) {}

    const std::vector<Ref<EventFrame>>& PendingEventFrames() const { return pendingEventFrames; }

    const Ref<Environment> environment;

private:
    // The running actions by kind, in the order in which a step advances them. The event triggers come before
    // ForceStopMoves.
    enum Lane {
        Teleports,
        Jumps,
        MoveTowardDirections,
        DisableColliders,
        CornerJumps,
        MoveUsingSpeeds,
        FlyUpwards,
        Drags,
        Dashes,
        VfxFollowBones,
        ForceStopMoves,
        Spawners,
        Materials,
        LaneCount
    };
    struct BoundBuff {
        Ref<Modifier> modifier;
        Ref<Character> character;
    };

    template <class Kind, class... Arguments>
    Ref<Kind> Start(Lane lane, Arguments&&... arguments);
    void UpdateLanes(Lane first, Lane last, float dt);
    void InterruptLane(Lane lane);
    void LetGo();
    void EachTrigger(FunctionRef<void(EventTrigger&)> tell);

    void FireDueFrames(float dt);
    void Fire(const Ref<EventFrame>& ef, float dt);
    void FireDamage(const Ref<EventFrame>& ef);
    void FireMoveTowardTarget(const Ref<EventFrame>& ef);
    void FireMoveUsingSpeed(const Ref<EventFrame>& ef);
    void FireTeleport(const Ref<EventFrame>& ef);
    void FireBuff(const Ref<EventFrame>& ef);
    Characters FindBuffTargets(const BuffTargetModeInfo& area);

    Ref<ProjectilePart> FindPart(int id) const;
    void UpdateProjectiles(float dt);
    void RemoveFinishedProjectiles();

    Ref<BuffFactory> buffFactory;
    Ref<MonsterSpawner> monsterSpawner;
    Ref<Character> caster;
    float elapsed = 0;
    float duration;
    float channelingDuration;
    bool isInterrupted = false;
    bool hasEnded = false;
    std::vector<Ref<EventFrame>> pendingEventFrames;
    std::vector<Ref<EventFrame>> processedEventFrames;  // kept, for skills know their frames by address
    std::array<std::vector<Ref<actions::Action>>, LaneCount> lanes;
    std::vector<Ref<EventTrigger>> eventTriggers;
    Projectiles projectiles;
    Projectiles finishedProjectiles;
    std::vector<Ref<ProjectilePart>> projectilesByPart;
    std::vector<std::string> pathsOfPlayedSfxs;
    std::vector<BoundBuff> characterAndBuff;
    CallbackList<Ref<Skill>, Ref<Projectile>> onCreateProjectile;
    CallbackList<Ref<Skill>, Ref<Projectile>> onRemoveProjectile;
};

// Makes a new skill for every cast, and further frames for skills that are running. Each operation raises unless it is
// overridden.
class SkillFactory : public RegionObject {
public:
    virtual Ref<Skill> Create(const std::string& skillId);
    virtual Ref<EventFrame> CreateDamageFrame(const EventFrameConfig& efc, float scaleTime, int waveOrder,
                                              float waveInterval);
    virtual Ref<EventFrame> CreateSpawnMonsterFrame(const EventFrameConfig& efc, float frame);
};

}
