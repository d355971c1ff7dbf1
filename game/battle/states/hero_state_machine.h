#pragma once
#include "engine/core/callback.h"
#include "game/battle/states/fighter_parts.h"
#include <string>

namespace app {
class State;
class StateMachine;
}

namespace battle {

class EquippedSkills;
struct JumpStyle;
class WhiteList;

// Turns what a fighter holds down into action states (terms/state_name.h). It casts, times, chains and ends his moves;
// the moves themselves are skills. This is the machine of hero group 1 and the base of all others.
class HeroStateMachine : public RegionObject {
public:
    // The state left, the next, whether it resumes.
    using TransitionListener = Callback<std::string, std::string, bool>;

    // Starts to spawn at once. Raises when a move is missing among the equipped skills.
    HeroStateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills);

    void ListenToStateTransition(TransitionListener listener);     // after the next state was entered
    void ListenToPreStateTransition(TransitionListener listener);  // before

    void Update(float dt);  // raises when a state asks for a change that the machine lacks
    const std::string& GetCurrentStateName() const;
    const std::vector<std::string>& History() const;  // the states to go back to, then the current one
    void ChangeToIdleState();
    virtual bool TurnsOutOfDash() const { return true; }  // a run the other way ends the dash
    void CutSpawnShort();  // after another clip was put in place of the one for whose end the spawn waits

protected:
    using State = Ref<app::State>;
    struct Unbuilt {};
    HeroStateMachine(Unbuilt, const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills);

    void BuildWithBaseMoves(const JumpStyle& jump, const WhiteList& underControlEffects);
    void StartIn(const State& state);
    void StartInSpawn(bool seesDeath);
    void Define(const std::string& name, const State& state);
    void DefineAction(const std::string& name, const State& state);  // gives way to death, skills and control effects
    void DefineIdleAndRun();
    void DefineFirstAttacks();  // out of a dash and in the air
    void DefineCombo();
    void DefineEnds(const State& skill, const State& modifier);  // those two and death
    void DefineHeroTransitions();
    State Castable(const State& state, const WhiteList& whiteList) const;

    FighterParts fighter;
    Ref<EquippedSkills> equippedSkills;
    Ref<app::StateMachine> stateMachine;
    bool advancesAnimation = true;  // without it the animation's timed moments never come
};

// Jumps out of a dash without winding up; its second air attack can be left by a dash. A failed build is only logged.
class Character2StateMachine : public HeroStateMachine {
public:
    Character2StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills);

private:
    void Build();
};

// Has a dash of its own, a second jump and the rules of the arcane form.
class Character3StateMachine : public HeroStateMachine {
public:
    Character3StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills);
    bool TurnsOutOfDash() const override { return false; }
};

// The arcane form by itself: stands there at once, runs, dashes and casts.
class Character3Sub2StateMachine : public HeroStateMachine {
public:
    Character3Sub2StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills);
    bool TurnsOutOfDash() const override { return false; }

private:
    void Build();
};

// Turns early from rising to falling, and has one skill that breaks out of control effects.
class Character4StateMachine : public HeroStateMachine {
public:
    Character4StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills);
};

// Stands, runs, casts, suffers and dies. A control effect wins over a skill that is asked for in the same step.
class MonsterStateMachine : public HeroStateMachine {
public:
    explicit MonsterStateMachine(const FighterParts& fighter);
};

// The machine of a hero's class; raises for one that has none.
Ref<HeroStateMachine> CreateHeroStateMachine(int groupId, int subId, const FighterParts& fighter,
                                             const Ref<EquippedSkills>& equippedSkills);

}
