#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

// Immunities, shields and what a skill binds to its caster. Most do nothing about hits themselves: the fighter, the
// skills and the damage system look for them by type and read their info.

namespace battle {

class CharacterEvent;
class DodgeShadow;
class EntityWorld;
struct ImmuneBuff;

// While it ranks highest, debuffs and control states are refused. Hits of the marked types count as immune.
class ImmuneModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        bool shouldPlayLoopVfx = false;
        bool shouldPlayFlashVfx = false;
        bool physical = false;
        bool magical = false;
        bool pure = false;
        bool isLifeCycleDependOnParentSkill = false;
    };
    static Info InfoOf(const ImmuneBuff& buff);
    ImmuneModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    float immuneFlashElapsed = 0;
    float immuneFlashPeriod = 0;  // 0: it doesn't flash
};

struct SkillBoundInfo {
    float duration = 0;
    bool isLifeCycleDependOnParentSkill = false;
};

// A buff that works by being there.
template <ModifierType type>
class MarkModifier : public TimedModifier {
public:
    using Info = SkillBoundInfo;
    explicit MarkModifier(const Info& info)
        : TimedModifier({type, info.duration, true, info.isLifeCycleDependOnParentSkill}), info(info) {}
    const Info info;
};
using HardCcImmuneModifier = MarkModifier<ModifierType::HardCcImmune>;  // control states are refused
using DamageImmuneModifier = MarkModifier<ModifierType::DamageImmune>;  // skill hits deal nothing

class DisableJumpModifier : public MarkModifier<ModifierType::DisableJump> {
public:
    using MarkModifier::MarkModifier;
    void OnAttach(const Ref<Character>& character) override;

private:
    void End(const Ref<Character>& character) override;
};

// Hits still hurt, but bring no modifiers.
class CcImmuneModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        bool isLifeCycleDependOnParentSkill = false;
        bool isPurification = false;  // it ends every debuff first
        bool enableVfx = false;
    };
    CcImmuneModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// Each death in the battle lengthens the skill that gave it.
class DarkArcaneModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        bool isLifeCycleDependOnParentSkill = false;
        float skillDurationExtensionPerKill = 0;
    };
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
    struct Info {
        float duration = 0;
    };
    explicit VanishModifier(const Info& info);
    void OnAttach(const Ref<Character>& character) override;
    void OnDetach(const Ref<Character>& character) override;
    const Info info;
};

// The next few hits lose a share of their damage.
class DamageBlockModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        int blockCount = 0;
        float reductionByPercentage = 0;
    };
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
    struct Info {
        float duration = 0;
        float bonus = 0;
    };
    MagicDamageBlockModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// A better chance to dodge, shown by afterimages.
class DodgeModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        float bonus = 0;
        float rawBonus = 0;
        bool shouldPlayVfx = false;
    };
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
    struct Info {
        float duration = 0;
        float distance = 0;
        float from = 0;
        float to = 0;
    };
    explicit ReduceDamageByDistanceModifier(const Info& info);
    const Info info;
};

// Hits lose a share of their damage until its time is up or its carrier's dash ends.
class ReduceDamagePercentageModifier : public TimedModifier {
public:
    struct Info {
        float duration = 0;
        float reduction = 0;
    };
    ReduceDamagePercentageModifier(const Info& info, const Ref<EntityWorld>& entityWorld);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    bool IsModifierFinish() const override;
    void End(const Ref<Character>& character) override;
    void OnDashEnd() { dashEnded = true; }
    Ref<EntityWorld> entityWorld;
    Ref<CharacterEvent> events;
    bool dashEnded = false;
};

}
