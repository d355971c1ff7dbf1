#pragma once
#include "engine/core/ref.h"
#include "game/battle/terms/modifier_type.h"

namespace battle {
using namespace engine;

class Character;
class Skill;

// Something attached to a fighter for a while: a buff, a wound, a control state. It is offered to
// Character::AddModifier, which decides by IsBuff and the type's rank whether it is taken and what it replaces.
//
// A fighter carries one buff of each type: a new one ends the old. What is to last beside another of its kind has a
// type of its own (AttackOverride), is a part of another buff (HolyModifier's luck), or is none at all (Magic Art, in
// fighters/triggers).
class Modifier : public RegionObject {
public:
    virtual ModifierType Type() const = 0;
    const std::string& Name() const { return *NamesOf(Type()).Name(int(Type())); }
    virtual bool IsBuff() const = 0;
    virtual float Duration() const = 0;
    virtual float TimeRemaining() const = 0;

    // Its coming. The replaced ones have left by then.
    virtual void OnReplaceOtherModifiers(const Ref<Character>&, const std::vector<Ref<Modifier>>& /*others*/) {}
    virtual void OnAttach(const Ref<Character>& character) = 0;
    virtual void OnCreateAsBuffFromSkill(const Ref<Skill>& /*parentSkill*/) {}  // also when it was refused

    // Its life.
    virtual void Update(float dt) = 0;
    virtual void OnTargetTakingDamage(float /*damage*/) {}
    virtual void OnCharacterDeath(const Ref<Character>& /*deadCharacter*/) {}
    virtual bool IsFinish() const = 0;

    // Its end: one of the two, never both.
    virtual void OnDetach(const Ref<Character>& character) = 0;
    virtual void OnBeReplaced(const Ref<Character>& character) = 0;
};

// Seconds, or for ever.
class ModifierDuration {
public:
    static const ModifierDuration FOREVER;

    constexpr explicit ModifierDuration(float duration) : duration(duration) {}
    constexpr float Value() const { return duration; }
    constexpr bool IsForever() const { return duration < 0; }

private:
    float duration;
};
inline constexpr ModifierDuration ModifierDuration::FOREVER{-1};

}
