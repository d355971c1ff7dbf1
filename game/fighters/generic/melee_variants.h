#pragma once
#include "game/fighters/generic/melee_skill.h"

// Melee skills with one job each.
namespace battle {

class AttackComponent;
class HealthComponent;

// Holds its Buff frames back and applies them again and again while it is active.
class DefaultAuraSkill : public DefaultMeleeSkill {
public:
    struct SkillInfo {
        RECORD(SkillInfo)
        FIELD(float, auraInterval) = 0;
        FIELD(float, activeFrame) = 0;  // seconds after the cast, despite its name
        FIELD(float, duration) = 0;
    };
    using Extras = SkillInfo;

    explicit DefaultAuraSkill(const Dependencies& dependencies);
    void AddEventFrame(const Ref<EventFrame>& eventFrame) override;

protected:
    void OnUpdate(float dt) override;
    virtual void ActivateBuff(const Ref<EventFrame>& buffEventFrame);

    const SkillInfo info;
    const float activeTime, deactiveTime;
    std::vector<Ref<EventFrame>> buffEventFrames;
    bool isInitBuffDone = false;  // from then on Buff frames join the timeline

private:
    float interval = 0;  // until the next pulse
};

// Runs beside other skills, without a clip. If it begins with a hitbox, that may show an effect on the caster, and rest
// while he uses certain skills.
class DefaultPassiveSkill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
    void OnCast(const Ref<Character>& caster) override;
    void Interrupt() override;
    void OnFinish(const Ref<Character>& caster) override;

protected:
    void PlayAnimation(const Ref<Character>&) override {}
    void OnUpdate(float dt) override;
    bool ShouldIgnoreThisHit(const Ref<EventFrame>&, const Ref<Projectile>&, const Characters&) override {
        return IsCastingIgnoreSkills();
    }
    bool IsCastingIgnoreSkills() const;

private:
    Ref<EventFrame> notifyingFrame;
    Ref<LentEffect> damageVfxNotification;
};

// Sets out toward an enemy and turns round at every obstacle.
class DefaultPatrolSkill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
    void OnCast(const Ref<Character>& caster) override;
    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override;
};

// Its caster dies with it, also when it is cut short.
class FatalSkill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
    void OnCast(const Ref<Character>& caster) override;
    void OnFinish(const Ref<Character>& caster) override;

protected:
    Ref<Entity> entity;
};

// A hero's jump. The second one has a clip of its own and no run-up.
class DoubleJumpSkill : public DefaultMeleeSkill {
public:
    using Extras = DoubleJumpInfo;

    explicit DoubleJumpSkill(const Dependencies& dependencies);
    void OnCast(const Ref<Character>& caster) override;

private:
    Ref<CharacterJump> hero;
};

// Raises the caster's attack while his health is low. It never ends by itself. The trigger that goes with its entry
// does the same once more, so weapons make do with that and a DefaultPassiveSkill.
class LastStandSkill : public DefaultMeleeSkill {
public:
    explicit LastStandSkill(const Dependencies& dependencies);
    void OnCast(const Ref<Character>& caster) override;
    bool IsFinish() const override { return false; }
    void Interrupt() override;

protected:
    void OnUpdate(float dt) override;

private:
    void SetBelowLevel(bool isBelow);

    Ref<HpDropAttackBuffConfig> buff;
    Ref<AttackComponent> attackComponent;
    Ref<HealthComponent> healthComponent;
    bool justDropBelowLevel = false;
    float attackBonus = 0;
};

}
