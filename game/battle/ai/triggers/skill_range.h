#pragma once
#include "game/battle/ai/triggers/trigger.h"

// How a mind foresees that a hero's skill will hit it.
namespace battle {

class DashLeftTargetAction;
class Projectile;
class Skill;

struct SkillHitBoxInfo {
    Vector2 OffsetPos, Size;  // for a caster who faces right
};

class TargetSkillRangeLogic {
public:
    TargetSkillRangeLogic(AIBody self, AIBody target) : self(std::move(self)), target(std::move(target)) {}
    static const SkillHitBoxInfo* GetSkillHitBoxInfo(std::string_view skillId);  // may be none
    bool IsInRangeSkill(const SkillHitBoxInfo* info) const;                      // heights don't count

private:
    AIBody self, target;
};

// Deducts when the target casts a skill whose box covers the own fighter.
class InTargetSkillRangeTrigger : public AbsTrigger {
public:
    InTargetSkillRangeTrigger(const Ref<AbsAction>& action, const Ref<ActionTriggerConfig>& config);

private:
    void OnCastSkill(int casterId, const std::string& skillId);
};

// Follows the shots of one skill, by any caster, and deducts in each step for each whose path covers the own fighter.
// A dash is also told the side to which to dodge.
class InTargetSkillProjectileRangeTrigger : public AbsTrigger {
public:
    InTargetSkillProjectileRangeTrigger(const Ref<AbsAction>& action, const Ref<ActionTriggerConfig>& config);
    void OnTrigger(float deltaTime, float& point) override;

private:
    class SimulateProjectile : public RegionObject {
    public:
        struct Info {  // a box between the last two samples, turned along the flight
            Vector3 pos;
            Quaternion rotation;
            Vector2 hitBox;
            Vector3 direction;
        };
        SimulateProjectile(Ref<Skill> skill, Ref<Projectile> projectile, Ref<Entity> entity, Vector2 hitBoxSize);
        void Update(float deltaTime);
        bool IsCollision() const;
        bool IsOrphan() const;                                       // a skill that ends reports no removals
        const std::optional<Info>& GetInfo() const { return info; }  // none until it has moved
        const Ref<Projectile> projectile;

    private:
        void GenerateNextPoint();
        Ref<Skill> skill;
        Ref<Entity> entity;
        Vector2 hitBoxSize;
        Vector3 currentPos;
        TimerAction timerAction;
        std::optional<Info> info;
    };

    void OnCastSkill(int casterId, const std::string& skillId, const Ref<Skill>& skill);
    void OnCreateProjectile(const Ref<Skill>& skill, const Ref<Projectile>& projectile);
    void OnRemoveProjectile(const Ref<Skill>& skill, const Ref<Projectile>& projectile);
    void AllowDirection() { enableSetDirection = bool(dash); }
    std::optional<Direction> PickDirection() const;
    void DropRemoved();

    Ref<DashLeftTargetAction> dash;  // the action, if it is one
    bool enableSetDirection = false;
    std::vector<Ref<SimulateProjectile>> projectiles;
    std::vector<Ref<Projectile>> removedProjectiles;
};

}
