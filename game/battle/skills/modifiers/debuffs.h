#pragma once
#include "game/battle/skills/modifiers/material_config.h"
#include "game/battle/skills/modifiers/timed_modifier.h"

// Debuffs that leave a fighter's control state as it is.

namespace battle {

class SkillCastingRequirement;

// Slows, weakens and gives the cursed look.
class CurseModifier : public TimedModifier {
public:
    using Info = CursedBuff;
    CurseModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    LentLook look;
};

// Slows; frost upon frost counts up, and freezes from the info's stack on.
class FrostModifier : public TimedModifier {
public:
    using Info = FrostBuff;
    FrostModifier(const Info& info, const Ref<Entity>& target);
    void OnReplaceOtherModifiers(const Ref<Character>& character, const std::vector<Ref<Modifier>>& others) override;
    void OnAttach(const Ref<Character>& character) override;
    int Stack() const { return stack; }
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    int stack = 1;
    bool freezes = false;
    Ref<Modifier> companion;  // the curse or freeze it has added
};

// Scream upon scream curses, then freezes and hurts by turns.
class ScreamModifier : public TimedModifier {
public:
    using Info = ScreamBuff;
    ScreamModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnReplaceOtherModifiers(const Ref<Character>& character, const std::vector<Ref<Modifier>>& others) override;
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    int ScreamLevel() const { return stage == Stage::Freeze ? 2 : 1; }
    const Info info;

private:
    enum class Stage { Curse, Freeze, Damage };
    void End(const Ref<Character>& character) override;
    Ref<Entity> caster;
    Stage stage = Stage::Curse;
    Ref<Modifier> curse;  // driven by the scream; the fighter doesn't know of it
    Ref<Modifier> freeze;
};

// Slows, and adds pure damage to every skill hit its carrier takes.
class ShockModifier : public TimedModifier {
public:
    using Info = ShockBuff;
    ShockModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    void OnTargetTakingDamage(float damage) override;
    const Info info;

private:
    Ref<Entity> caster;
};

// Forbids active, ancient and monster skills. A hero still runs, jumps, dashes and strikes.
class SilentModifier : public TimedModifier {
public:
    using Info = SilentBuff;
    SilentModifier(const Info& info, const Ref<Entity>& target);
    void OnReplaceOtherModifiers(const Ref<Character>& character, const std::vector<Ref<Modifier>>& others) override;
    void OnAttach(const Ref<Character>& character) override;
    void OnDetach(const Ref<Character>& character) override;
    void OnBeReplaced(const Ref<Character>& character) override;
    const Info info;

private:
    void AllowSkills();
    std::vector<Ref<SkillCastingRequirement>> disabled;
    bool initedFx = false;
};

// Drags its carrier along, unless he is casting an active skill or held by a control state.
class DevourModifier : public TimedModifier {
public:
    using Info = DevourBuff;
    DevourModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                   const ProjectileContact& contact);
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    bool CanDevour() const;
    bool AwayIsRight() const;
    Ref<Entity> caster;
    Ref<Character> targetCharacter;
    ProjectileContact contact;
    std::vector<int> velocityModifiers;
};

// Kills one whose share of health is below the threshold.
class InstantDeathModifier : public TimedModifier {
public:
    using Info = InstantDeathModifierInfo;
    InstantDeathModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

}
