#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

// Modifiers that change one number of a fighter for a while. Unless said otherwise, one that lowers it is a debuff.

namespace battle {

class AttackModifier : public TimedModifier {
public:
    using Info = DefaultAttackInfo;
    AttackModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// The attack bonus of a hero's passive, which lasts beside an ordinary one. It shows nothing.
class AttackOverrideModifier : public AttackModifier {
public:
    using AttackModifier::AttackModifier;
    ModifierType Type() const override { return ModifierType::AttackOverride; }
    void OnAttach(const Ref<Character>& character) override;
};

class DefModifier : public TimedModifier {
public:
    using Info = DefaultDefInfo;
    DefModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

protected:
    virtual bool ShouldPlayVfx() const { return true; }
};

class MovementSpeedModifier : public TimedModifier {
public:
    using Info = DefaultMovementSpeedInfo;
    MovementSpeedModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// The bonus is a share of the base reduction.
class DamageReductionModifier : public TimedModifier {
public:
    using Info = DefaultDamageReductionInfo;
    DamageReductionModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// The bonus is a share of the base attack damage.
class SkillDamageModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        float bonus = 0;
        bool shouldPlayVfx = false;
    };
    SkillDamageModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

struct StatChangeInfo {
    float duration = 0;
    float value = 0;
};

// Adds its value to a stat.
template <ModifierType type, Stat stat>
class FlatStatModifier : public TimedModifier {
public:
    using Info = StatChangeInfo;
    FlatStatModifier(const Info& info, const Ref<Entity>& target)
        : TimedModifier({type, info.duration, info.value >= 0}, target), info(info) {}
    void OnAttach(const Ref<Character>&) override { Lend(stat, info.value); }
    const Info info;
};
using CritDamageModifier = FlatStatModifier<ModifierType::CritDamageOverride, Stat::CritDamage>;
using CritRateOverrideModifier = FlatStatModifier<ModifierType::CritRateOverride, Stat::CritChance>;
using SkillCritRateModifier = FlatStatModifier<ModifierType::SkillCritRate, Stat::SkillCritChance>;
using KnockbackWeightModifier = FlatStatModifier<ModifierType::KnockbackWeight, Stat::KnockbackWeight>;
using KnockdownWeightModifier = FlatStatModifier<ModifierType::KnockdownWeight, Stat::KnockdownWeight>;

// Adds a share of a stat to it, as the passives of heroes do.
template <ModifierType type, Stat stat>
class StatOverrideModifier : public TimedModifier {
public:
    using Info = StatChangeInfo;
    StatOverrideModifier(const Info& info, const Ref<Entity>& target)
        : TimedModifier({type, info.duration, info.value >= 0}, target), info(info) {}
    void OnAttach(const Ref<Character>&) override { LendShare(stat, info.value); }
    const Info info;
};
using DefOverrideModifier = StatOverrideModifier<ModifierType::DefOverride, Stat::Def>;
using MagicResistOverrideModifier = StatOverrideModifier<ModifierType::MagicResistOverride, Stat::MagicResist>;

class MaxHpOverrideModifier : public StatOverrideModifier<ModifierType::MaxHpOverride, Stat::MaxHealth> {
public:
    MaxHpOverrideModifier(const Info& info, const Ref<Entity>& target, bool autoRecoveryFullHp);
    void OnAttach(const Ref<Character>& character) override;
    void OnBeReplaced(const Ref<Character>& character) override;

private:
    void RecordForTheRun() const;
    bool autoRecoveryFullHp;
};

}
