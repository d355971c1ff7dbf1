#pragma once
#include "game/battle/skills/modifiers/material_config.h"
#include "game/battle/skills/modifiers/timed_modifier.h"

// Modifiers that take a fighter's body from him. He bears one at a time; the rank of the type decides which.

namespace battle {

class DashRequest;
class PoisonModifier;
class Projectile;

class ControlState : public TimedModifier {
protected:
    using TimedModifier::TimedModifier;
    void Seize(const Ref<Character>& character);  // stops him in the air and breaks off his skill
    void Slide(const Ref<Character>& character, const DefaultDashInfo& dash, float blendTime);
    Ref<DashRequest> SlideThroughAir(const DefaultDashInfo& dash);
};

class StunModifier : public ControlState {
public:
    using Info = DefaultStunInfo;
    StunModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    const Info info;

private:
    Ref<Character> targetCharacter;
    float animTransitionDuration = 0;
};

class ShackleModifier : public ControlState {
public:
    using Info = DefaultShackleInfo;
    ShackleModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

class FreezeModifier : public ControlState {
public:
    using Info = FreezeBuff;
    FreezeModifier(const Info& info, const Ref<Entity>& target);
    void OnReplaceOtherModifiers(const Ref<Character>& character, const std::vector<Ref<Modifier>>& others) override;
    void OnAttach(const Ref<Character>& character) override;
    void OnDetach(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    std::string brokenOff;  // the clip of the skill in which it caught him
    HeldEffect lock;
    LentLook look;
};

// Pushes its carrier away. A fighter who belongs on the ground isn't free before he has landed.
class KnockbackModifier : public ControlState {
public:
    using Info = DefaultKnockBackInfo;
    KnockbackModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                      const ProjectileContact& contact);
    float Duration() const override;  // raises, as does TimeRemaining: it ends on its own condition
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    void OnDetach(const Ref<Character>& character) override;
    const Info info;

private:
    bool IsModifierFinish() const override;
    void End(const Ref<Character>& character) override;
    bool GoesLeft() const;
    void RaiseDust();
    ProjectileContact contact;
    Ref<Entity> caster;
    bool belongsOnGround;
    HeldEffect dust;
};

// Throws its carrier up and away, and may let him bounce twice.
class KnockdownModifier : public ControlState {
public:
    using Info = DefaultKnockdownInfo;
    KnockdownModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                      const ProjectileContact& contact);
    float Duration() const override;  // raises, as does TimeRemaining
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    void OnDetach(const Ref<Character>& character) override;
    const Info info;

private:
    bool GoesLeft() const;
    void Throw();
    ProjectileContact contact;
    Ref<Entity> caster;
    Ref<Character> targetCharacter;
    int count = 0;  // of the throws begun
};

// Its carrier drifts off, shackled and poisoned.
class BubbleModifier : public ControlState {
public:
    using Info = BubbleBuff;
    BubbleModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                   const ProjectileContact& contact);
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    void OnDetach(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    std::optional<bool> GoesLeft() const;  // none: the way he was going
    void Drift(const Ref<Character>& character);
    ProjectileContact contact;
    Ref<Entity> caster;
    Ref<PoisonModifier> poison;  // driven by the bubble; the fighter doesn't know of it
};

// Ties its carrier to the spot with a line and drains a share of his health at an interval. A second bond takes over
// the first one's lines and timer, and drains once more.
class BloodBondModifier : public ControlState {
public:
    using Info = BloodBoundBuff;
    BloodBondModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnReplaceOtherModifiers(const Ref<Character>& character, const std::vector<Ref<Modifier>>& others) override;
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    bool IsCastByProjectile(const Ref<Projectile>& projectile) const;
    void OnBeReplaced(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    std::vector<Vector3> LinePoints() const;
    void OnSuccessorAttached();
    Ref<Entity> caster;
    Ref<Character> targetCharacter;
    Vector3 hookPos;
    float elapsedSinceLastDamage = 0;
    int stackCount = 1;
    HeldEffect coreFx;
    std::vector<HeldEffect> linkFXs;
    std::vector<Ref<Projectile>> casterProjectiles;
};

}
