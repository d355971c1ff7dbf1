#pragma once
#include "game/battle/skills/core/event_trigger.h"
#include "game/battle/skills/factory/dependencies.h"
#include "game/battle/skills/modifiers/modifier_effects.h"

namespace battle {

class AttackComponent;
class DamageCalculationSystem;
class DamageInfo;
class HealthComponent;
class SpecialModifierVisualInfo;
enum class ModifierVisualType : int;

struct EventTriggerUtilities {
    // The fighter's status icon of that type, or none.
    static Ref<SpecialModifierVisualInfo> GetModifierVisualInfo(const Ref<Entity>& entity,
                                                                ModifierVisualType visualType);
};

// What the passives of weapons share: their numbers, a cooldown, an active time with its icon, a bonus, effects.
// One is armed from its first step until its skill is interrupted or ends; then it takes back all that it gave.
class PassiveTrigger : public EventTrigger {
public:
    void OnEventFrameAdd(const Ref<EventFrame>& ef) override;
    void OnUpdate(float dt) override;
    void OnInterrupt() override { Disarm(); }
    void OnSkillEnd() override { Disarm(); }

protected:
    PassiveTrigger(Ref<Skill> skill, const Dependencies& dependencies, authored::TriggerType triggerType,
                   authored::ModifierType modifierType);

    // ---- Hooks, called only while it is armed
    virtual void OnArmed() {}
    virtual void Step(float dt);  // Watch, CountDown, the effects
    virtual void Watch(float /*dt*/) {}
    virtual void OnDamaged(const DamageInfo& /*hit*/) {}  // after ListenToDamage
    virtual void OnExpire() { TakeBack(); }
    virtual void OnDisarm() {}

    void SetUp();  // once; without an entry in the skill's data it stays unarmed
    bool IsArmed() const { return bool(config); }
    void ShowTimeOn(ModifierVisualType icon);
    void ListenToDamage();

    // ---- Conditions
    float HealthRatio() const;
    bool IsBelowThreshold() const { return config->hpThreshold > HealthRatio(); }
    bool Roll() const;
    bool IsCoolingDown() const;
    void StartCooldown();
    void Spend();  // it works once in a run: a hero who falls and rises again is without it

    // ---- What it does
    void StayActiveFor(float seconds) { duration = seconds; }
    void CountDown(float dt);
    void Grant(float attack, float def, float skillDamage = 0);  // each stack must be of the same size
    void GrantShares(float ofAttack, float ofDef);
    void GrantStack(float ofAttack, float ofDef, EffectPathIndex effect);  // up to the limit; renews the time
    void TakeBackBonus();                                                  // all stacks
    void TakeBack();                                                       // the effects too
    Ref<EventFrame> NewBuffFrame() const;  // due at once; shares its values with the pattern
    Ref<DamageInfo> NewHitOn(const Ref<Character>& target, DamageType type, float damage) const;
    void PlaySound(const std::string& path) const;

    const Ref<Skill> skill;
    const Dependencies dependencies;
    Ref<Character> caster;
    Ref<Entity> entity;
    Ref<AttackComponent> attackComponent;
    Ref<HealthComponent> healthComponent;
    Ref<WeaponPassiveSkillConfig> config;
    Ref<EventFrame> buffEventFrame;  // the pattern: the latest Buff frame of its skill, or the first
    bool keepsFirstBuffFrame = false;
    ModifierVfxManager vfxManager;

private:
    void Disarm();
    void OnEntityTakeHpChange(const Ref<DamageInfo>& hit);
    void AddToStats(float stacks);

    authored::TriggerType triggerType;
    authored::ModifierType modifierType;
    bool isSetUp = false;
    Ref<DamageCalculationSystem> damageSystem;
    Ref<SpecialModifierVisualInfo> modifierVisualInfo;
    float cooledDownAt = 0;
    float duration = 0;  // left
    float attackBonus = 0, defBonus = 0, skillDamageBonus = 0;
    int stack = 0;
};

// The trigger for one kind of entry in a skill's data.
template <authored::TriggerType On, authored::ModifierType Kind>
class TriggerFor : public PassiveTrigger {
public:
    static constexpr authored::TriggerType on = On;
    static constexpr authored::ModifierType kind = Kind;
    TriggerFor(const Ref<Skill>& skill, const Dependencies& dependencies)
        : PassiveTrigger(skill, dependencies, On, Kind) {}
};

template <class... T>
struct PassiveTriggers {
    PassiveTriggers() { (EventTriggerClass<T>(T::on, T::kind), ...); }
};

}
