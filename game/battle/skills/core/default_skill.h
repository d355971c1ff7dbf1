#pragma once
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/factory/dependencies.h"
#include "game/battle/skills/fighter/skill_triggers.h"

namespace battle {

class DamageInfo;
class Entity;

// The base of all skills that hit. A projectile's first contact with a target fixes the damage of that pair; each step
// of contact then delivers a copy, with the authored on-hit effects, sounds and reactions.
class DefaultSkill : public Skill {
public:
    static inline const Vector3 DEFAULT_VECTOR_3{FLT_MAX, FLT_MAX, FLT_MAX};  // a position that is not yet set

    explicit DefaultSkill(const Dependencies& dependencies);

    void AddEventFrame(const Ref<EventFrame>& eventFrame) override;
    void OnCast(const Ref<Character>& caster) override;
    std::array<float, 2> InputIgnoreWindow() const override;
    Projectiles LaunchProjectiles(const Ref<EventFrame>& ef) override;

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override;
    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override;
    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override;

    virtual DamageSource GetDamageSource() const { return damageSource; }
    bool DealsDamage() const { return skillConfig->DealsDamage(); }
    Vector3 CharacterPositionAtTheTimeOfFirstProjectileCreation() const { return firstPosition; }
    Direction CharacterFacingDirectionAtTheTimeOfFirstProjectileCreation() const {
        return firstFacing.value_or(Direction::Left);
    }

    static std::vector<ImmuneType> ShowImmuneTypes(const Ref<Character>& target);
    static bool IsCharacterCcImmune(const Ref<Character>& target);
    static bool IsCharacterDamageImmune(const Ref<Character>& target);

protected:
    // ---- Hooks of a launch
    virtual Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) = 0;
    virtual void SetProjectileCustomTrajectory(const Ref<Projectile>& projectile,
                                               const ProjectileTrajectoryParams& trajectoryParams, Direction direction);

    // ---- Hooks of a hit, in the order in which they are asked
    virtual Ref<DamageInfo> ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                                const Ref<Projectile>& projectile) = 0;  // at first contact
    virtual std::string GetShackleVfxPath() { return {}; }
    virtual std::vector<Vector3> GetProjectilePath() { return {}; }         // the line of a blood bond
    virtual std::vector<Ref<Object>> GetProjectileCookies() { return {}; }  // first: the projectile that holds it
    virtual void PostModifierInfoAddition(const Ref<EventFrame>& /*ef*/, const Ref<DamageInfo>& /*damageInfo*/) {}
    virtual bool ShouldIgnoreThisHit(const Ref<EventFrame>& /*ef*/, const Ref<Projectile>& /*projectile*/,
                                     const Characters& /*hitCharacters*/) {
        return false;
    }
    virtual float AdjustDamageEachTarget(float currentDamage, const Ref<Projectile>& /*projectile*/,
                                         const Ref<Character>& /*hitTarget*/) {
        return currentDamage;
    }
    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override;
    void Suicide(const Ref<EventFrame>& eventFrame) override;

    // ---- Aiming. Without an enemy the aim is the caster's own position.
    Ref<Character> FindNearestTarget() const;
    Vector3 TargetPosition(Ref<Character>& target, bool ignoreTargetY) const;
    Vector3 TargetPosition(bool ignoreTargetY) override;
    virtual Vector2 DirectionTowardNearestTarget(Vector3 pivotPosition, bool ignoreTargetY);
    Vector3 DirectionTowardTarget(bool ignoreTargetY) override;

    // ---- Aids for the kinds of skill
    Ref<Entity> EntityOf(const Ref<Character>& fighter) const;
    void PlayCastAnimation(const Ref<Character>& caster) const;  // if the skill names one
    void PlaySound(const std::string& path) const;
    // It has the caster's place and facing at the first launch. A hitbox has neither entity nor velocity.
    Ref<Projectile> NewProjectile(const Ref<EventFrame>& ef, const Ref<Entity>& entity = {}, Vector2 velocity = {});
    // A hit by the damage formula, at the projectile's place and velocity, without a size.
    Ref<DamageInfo> NewDamageInfo(const Ref<EventFrame>& ef, int hitTargetId, const Ref<Projectile>& projectile) const;
    Ref<DamageInfo> NewDamageInfo(const Ref<EventFrame>& ef, int hitTargetId) const;  // without a place
    void AddModifierInfo(const Ref<DamageInfo>& damageInfo);  // the on-hit effects of the whole skill

    const SkillData skillData;
    const Ref<SkillConfig> skillConfig;
    const Ref<ProjectileFactory> projectileFactory;
    const Ref<EntityWorld> entityWorld;
    const Ref<ModifierStatsAdjustment> modifierStatsAdjustment;
    Ref<Character> character;  // the caster

private:
    bool MayHit(const Projectile& projectile, const Character& target) const;
    void MakeFirstContact(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile, const Ref<Character>& target);
    void ArmFirstHit(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile, const Ref<DamageInfo>& hit);
    void Deliver(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile, const Ref<Character>& target);
    void AddOnHitEffects(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit);
    void AddModifierInfo(const std::vector<Ref<ModifierConfig>>& configs, DamageInfo& hit);
    void PlayHitCameraFx(const EventFrame& ef) const;
    void PlayImpactSounds() const;

    void OnTriggerEvents(const SkillTriggerController::Batch& triggerDatas);
    void CastOtherSkill(int skillOrder);
    void CastProjectile(const CastProjectileConfig& config, const Ref<Projectile>& source);
    void CastSpawnMonster(const CastSpawnMonsterConfig& config, const Ref<Projectile>& source);
    void AdjustTimeFrame(const AdjustTimeFrameConfig& config);
    Ref<EventFrameConfig> AuthoredFrame(EventType type, int order) const;  // from 1; none beyond

    Ref<OnHitTargetListener> onHitTargetListener;
    DamageSource damageSource;
    SkillTriggerController triggerController;
    Vector3 firstPosition = DEFAULT_VECTOR_3;
    std::optional<Direction> firstFacing;
    std::vector<int> impactSfxDue;  // ids of targets
};

}
