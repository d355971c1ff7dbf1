#pragma once
#include "game/battle/skills/modifiers/cooldown_modifiers.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"

// What the runes of a duel give. They have kinds of their own, so that the buffs of skills don't replace them.

namespace battle {

template <class Base, ModifierType type>
class OfAnotherType : public Base {
public:
    using Base::Base;
    ModifierType Type() const override { return type; }
};
using ArenaRuneArcaneModifier = OfAnotherType<ActiveSkillCooldownModifier, ModifierType::ArenaRuneArcane>;
using ArenaRuneAttackModifier = OfAnotherType<AttackModifier, ModifierType::ArenaRuneAttack>;
using ArenaRuneHasteModifier = OfAnotherType<MovementSpeedModifier, ModifierType::ArenaRuneHaste>;

struct DefaultRuneHealthInfo {
    float duration = 0;
    float percent = 0;
};

// Raises the maximum health by a share and fills the health. Its end brings back the maximum it found.
class ArenaRuneHealthModifier : public TimedModifier {
public:
    using Info = DefaultRuneHealthInfo;
    ArenaRuneHealthModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    float originalMaxHealth = 0;
};

}
