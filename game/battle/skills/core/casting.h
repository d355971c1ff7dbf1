/*
 * Declares the gate that a skill passes before a cast: an abstract condition, a requirement that
 * holds conditions next to a cooldown, and the concrete conditions. The requirement only answers
 * and keeps time; its caller has to ask IsCastable first and then start the cooldown itself.
 */
#pragma once
#include "game/battle/skills/core/cooldowns.h"

namespace battle {

class Character;
class CharacterJump;
class HealthComponent;

// Something that must hold before a skill is cast.
class Condition : public RegionObject {
public:
    virtual bool IsMeet() const = 0;
    // Does nothing by default, which suits conditions that only read current state. One that
    // measures time overrides this; the requirement steps it before the cooldown, with a dt of 0
    // while the fighter waits.
    virtual void Update(float /*dt*/) {}
    virtual std::string Reason() const = 0;  // why it isn't met
};

// The cooldown and the conditions of one skill of one fighter.
class SkillCastingRequirement : public RegionObject {
public:
    explicit SkillCastingRequirement(Ref<Cooldown> cooldown, std::vector<Ref<Condition>> conditions = {});

    void Update(float dt);
    bool IsEnabled() const { return enabled; }
    // Leaves the cooldown alone: Update ignores the flag, so time goes on counting while the
    // requirement is disabled.
    void SetEnable(bool isEnabled) { enabled = isEnabled; }
    bool IsCastable() const;
    std::string Reasons() const;

    // Starts without asking IsCastable. Character::CastSkill asks beforehand, while
    // CoolAllSkillDown starts every cooldown regardless.
    void StartCooldown() { cooldown->Start(); }
    void ResetCooldown() { cooldown->Reset(); }
    void ConsumeAllCharges() { cooldown->ConsumeAllCharges(); }
    const Ref<Cooldown>& GetCooldown() const { return cooldown; }

    // A cooldown that is not adjustable is left alone, and reads 0.
    void AdjustRemainingOfTimeCooldownByRatio(float value);
    void AdjustRemainingOfTimeCooldownByRawValue(float value);
    void AdjustDurationOfTimeCooldownByRatio(float newValue);
    // A 0 doesn't prove that the skill is ready, since it is also the answer for a cooldown of
    // another kind. Ask IsCastable for that.
    float GetRemaining() const { return adjustable ? adjustable->Remaining() : 0; }
    float GetDuration() const { return adjustable ? adjustable->Duration() : 0; }

private:
    Ref<Condition> FirstUnmetCondition() const;

    Ref<Cooldown> cooldown;
    // The same object as cooldown, seen as its adjustable kind, or null if it is of another kind.
    // Both are set together in the constructor and must stay in step.
    Ref<AdjustableCooldown> adjustable;
    std::vector<Ref<Condition>> conditions;
    bool enabled = true;
};

class CharacterOnGround : public Condition {
public:
    explicit CharacterOnGround(Ref<Character> character);
    bool IsMeet() const override;
    std::string Reason() const override { return "Char is not on ground"; }

private:
    Ref<Character> character;
};

class CharacterInTheAir : public Condition {
public:
    explicit CharacterInTheAir(Ref<Character> character);
    bool IsMeet() const override;
    std::string Reason() const override { return "Char is not in the air"; }

private:
    Ref<Character> character;
};

class HeroHasEnoughJumpChargeCondition : public Condition {
public:
    explicit HeroHasEnoughJumpChargeCondition(Ref<CharacterJump> hero) : hero(std::move(hero)) {}
    bool IsMeet() const override;
    std::string Reason() const override { return "Hero does not have enough jump charge"; }

private:
    Ref<CharacterJump> hero;
};

// Finds its charge by entity and skill id together, so it keeps these two and not the charge
// itself.
class AncientHasEnoughChargeCondition : public Condition {
public:
    AncientHasEnoughChargeCondition(std::string skillId, Ref<Entity> entity)
        : skillId(std::move(skillId)), entity(std::move(entity)) {}
    bool IsMeet() const override;
    std::string Reason() const override { return "Ancient item does not have enough jump charge"; }

private:
    std::string skillId;
    Ref<Entity> entity;
};

// Looks for the hero once: made before he stands on the blackboard, it is never met.
class MainCharacterIsAliveCondition : public Condition {
public:
    MainCharacterIsAliveCondition();
    bool IsMeet() const override;
    std::string Reason() const override { return "Main char is not alive"; }

private:
    // Null if no hero or no health component was found, which IsMeet answers with false.
    Ref<HealthComponent> health;
};

}
