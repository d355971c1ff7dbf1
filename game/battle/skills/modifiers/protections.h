#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

// Immunities, shields and what a skill binds to its caster. Most do nothing about hits themselves: the fighter, the
// skills and the damage system look for them by type and read their info.

namespace battle {

class CharacterEvent;
class DodgeShadow;

// While it ranks highest, debuffs and control states are refused. Hits of the marked types count as immune.
class ImmuneModifier : public TimedModifier {
public:
    using Info = ImmuneBuff;
    ImmuneModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    float immuneFlashElapsed = 0;
    float immuneFlashPeriod = 0;  // 0: it doesn't flash
};

// A buff that works by being there.
template <class Kind>
class MarkModifier : public TimedModifier {
public:
    using Info = Kind;
    explicit MarkModifier(const Info& info)
        : TimedModifier({Info::modifier, info.duration, true, info.isLifeCycleDependOnParentSkill}), info(info) {}
    const Info info;
};
using HardCcImmuneModifier = MarkModifier<HardCcImmuneBuff>;  // control states are refused
using DamageImmuneModifier = MarkModifier<DamageImmuneBuff>;  // skill hits deal nothing

class DisableJumpModifier : public MarkModifier<DisableJumpBuff> {
public:
    using MarkModifier::MarkModifier;
    void OnAttach(const Ref<Character>& character) override;

private:
    void End(const Ref<Character>& character) override;
};

// Hits still hurt, but bring no modifiers.
class CcImmuneModifier : public TimedModifier {
public:
    using Info = CcImmuneBuff;
    CcImmuneModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// Each death in the battle lengthens the skill that gave it.
class DarkArcaneModifier : public TimedModifier {
public:
    using Info = DarkArcaneBuff;
    explicit DarkArcaneModifier(const Info& info);
    void OnCreateAsBuffFromSkill(const Ref<Skill>& skill) override;
    void OnCharacterDeath(const Ref<Character>& deadCharacter) override;
    const Info info;

private:
    Ref<Skill> parentSkill;
};

// Unseen, and passed by projectiles. It counts as a debuff.
class VanishModifier : public TimedModifier {
public:
    using Info = VanishBuff;
    explicit VanishModifier(const Info& info);
    void OnAttach(const Ref<Character>& character) override;
    void OnDetach(const Ref<Character>& character) override;
    const Info info;
};

// The next few hits lose a share of their damage.
class DamageBlockModifier : public TimedModifier {
public:
    using Info = DamageBlockBuff;
    DamageBlockModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    int HitCount() const { return hitCount; }
    void OnBeHit() { ++hitCount; }
    const Info info;

private:
    bool IsModifierFinish() const override;
    int hitCount = 0;
};

// Takes a flat amount off every magical hit.
class MagicDamageBlockModifier : public TimedModifier {
public:
    using Info = MagicDamageBlockBuff;
    MagicDamageBlockModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// A better chance to dodge, shown by afterimages.
class DodgeModifier : public TimedModifier {
public:
    using Info = DodgeBuff;
    DodgeModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    Ref<DodgeShadow> dodgeShadow;
};

// A hit from beyond the distance deals a random amount between `from` and `to` instead of its own.
class ReduceDamageByDistanceModifier : public TimedModifier {
public:
    using Info = ReduceDamageByDistanceBuff;
    explicit ReduceDamageByDistanceModifier(const Info& info);
    const Info info;
};

// Hits lose a share of their damage until its time is up or its carrier's dash ends.
class ReduceDamagePercentageModifier : public TimedModifier {
public:
    using Info = ReduceDamagePercentageBuff;
    ReduceDamagePercentageModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    bool IsModifierFinish() const override;
    void End(const Ref<Character>& character) override;
    void OnDashEnd() { dashEnded = true; }
    Ref<CharacterEvent> events;
    bool dashEnded = false;
};

}
