#pragma once
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/terms/state_name.h"

namespace battle {
class Cooldown;
}

namespace dungeon {
using namespace engine;
using namespace battle;

constexpr float lastMomentOfCooldown = 0.8f;  // in seconds: a press then waits for its end

// What the hero is at, and what he can do now: HeroInput decides by it. A button is the action that he is told, so that
// of his dash or attack may be a skill.
class HeroFacts {
public:
    using Button = ActionType;
    explicit HeroFacts(const Ref<Entity>& hero) : hero(hero) {}

    bool IsHere() const;  // else there is nothing to ask but where he looks
    float Looks() const;  // -1 or 1; 0 if he isn't here

    bool IsFree() const { return IsAvailableInputMove(hero); }
    bool IsGrounded() const;
    bool IsDashing() const { return Movement().isDash; }
    bool IsUntouchable() const;   // nothing can hit him
    bool CanDash() const;         // in the air only once
    bool CanJump() const;         // in the air only a hero who has another
    bool TurnsOutOfDash() const;  // by running the other way

    const std::string& State() const;
    bool IsAt(const std::string& state) const { return State() == state; }
    bool StandsOrRuns() const { return IsAt(StateName::IDLE) || IsAt(StateName::RUN); }
    bool IsAtBlow() const { return State().find("Attack") != std::string::npos; }
    bool IsAtCombo() const { return State().starts_with("ComboAttack"); }

    bool IsReady(Button skill) const;
    bool HasCooledDown(Button skill) const;  // else it isn't ready, whatever the hero is at
    bool CoolsDownSoon(Button skill) const;  // so that a press may wait for it
    bool IsCasting(Button skill) const;
    bool HasForgotten(Button button) const;                         // that he was told to hold
    bool Answers(const std::string& skillId, Button button) const;  // by casting that skill
    const EquippedSkill* BlowOf(const std::string& skillId) const;  // none for other skills

private:
    const MovementComponent& Movement() const { return *hero->GetComponent<MovementComponent>(); }
    const EquippedSkills& Skills() const;
    const EquippedSkill* SkillOf(Button button) const;  // none for a plain blow, jump or dash
    Ref<Cooldown> CooldownOf(Button button) const;      // none without a skill
    const Ref<Entity>& hero;
};

inline bool IsSkill(ActionType button) { return EquippedSkills::OrderOf(button) > 0; }

// In steps, from the begin of a blow until it hurts whom it meets, and until the hero is to be asked for the next: what
// is given up earlier doesn't come.
int StepsToHit(const EquippedSkill& blow);
int StepsToNext(const EquippedSkill& blow);

}
