#pragma once
#include "game/battle/states/action_state.h"
#include "game/battle/terms/action_timing.h"
#include "game/battle/terms/character_state.h"
#include "game/config/hero_config.h"

// Casting, suffering a control effect, and the decorators that lead there and to death from any other state.
namespace battle {

class EquippedSkills;

// Puts a rule of its own in front of another state, whose name it bears.
class StateDecorator : public app::State, protected FighterParts {
public:
    const std::string& Name() const override { return origin->Name(); }
    void Enter(bool resume, const std::string& fromStateName) override { origin->Enter(resume, fromStateName); }
    void Exit() override { origin->Exit(); }

protected:
    StateDecorator(Ref<app::State> origin, const FighterParts& fighter);
    Ref<app::State> origin;
};

class DieDecorator : public StateDecorator {
public:
    DieDecorator(Ref<app::State> origin, const FighterParts& fighter) : StateDecorator(std::move(origin), fighter) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void OnDie() { isDie = true; }
    bool isDie = false;
};

// The skills that may be cast in a state.
class WhiteList {
public:
    static WhiteList Any() { return {true, {}}; }
    static WhiteList One(std::string skillId) { return {false, {std::move(skillId)}}; }
    static WhiteList None() { return {false, {}}; }
    bool Contains(const std::string& skillId) const;

private:
    WhiteList(bool any, std::vector<std::string> skillIds) : any(any), skillIds(std::move(skillIds)) {}
    bool any;
    std::vector<std::string> skillIds;
};

// Leads to "Skill" when one is asked for that can be cast. With equipped skills, it cuts the hero's moves short first.
class SkillDecorator : public StateDecorator {
public:
    SkillDecorator(Ref<app::State> origin, const FighterParts& fighter, WhiteList whiteList,
                   Ref<EquippedSkills> equippedSkills);
    void Execute(float dt, app::StateMachine& machine) override;

private:
    bool IsCastRequested() const;
    bool InterruptMoves() const;  // whether none goes on any more

    WhiteList whiteList;
    Ref<EquippedSkills> equippedSkills;
};

// Leads to "Modifier" when a control effect begins while its state is the current one.
class SkillModifierDecorator : public StateDecorator {
public:
    SkillModifierDecorator(Ref<app::State> origin, const FighterParts& fighter, bool isReplaceCurrentState);
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void OnModifierState(CharacterState newState);

    bool isReplaceCurrentState, isModifierTriggered = false;
    CharacterState characterState;
};

// The arcane form of hero group 3: its dash can be broken off, and the ray follows the blast while either is held.
class Character3SkillDecorator : public StateDecorator {
public:
    static inline const std::string ARCANE_DASH_SKILL_ID = config::arcaneDash;
    static inline const std::string ARCANE_RAY_SKILL_ID = config::arcaneRay;
    static inline const std::string ARCANE_BLAST_SKILL_ID = config::arcaneBlast;

    Character3SkillDecorator(Ref<app::State> origin, const FighterParts& fighter)
        : StateDecorator(std::move(origin), fighter) {}
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    bool BreakOffDash(app::StateMachine& machine);
    bool FollowBlastWithRay();
    bool isArcaneBlastSkillOngoing = false;
};

// For a fighter whose attack button casts a skill.
class ComboAttackDecorator : public StateDecorator {
public:
    ComboAttackDecorator(Ref<app::State> origin, const FighterParts& fighter)
        : StateDecorator(std::move(origin), fighter) {}
    void Execute(float dt, app::StateMachine& machine) override;
};

// Casts the skill that is asked for and stays while it is channelled.
class SkillState : public ActionState {
public:
    explicit SkillState(const FighterParts& fighter) : ActionState(StateName::SKILL, fighter) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void Cast(const std::string& id);
    bool BreakOff(app::StateMachine& machine);
    bool SwitchSkill();
    void MoveWhileChanneling() const;
    void OnModifierState(CharacterState newState);
    void OnFallEnd();

    std::string skillId;  // with which it was entered
    IgnoreInputWindow ignoreInputWindow;
    float elapsed = 0;
    bool isStateChangedToModifier = false;
};

// Waits until the last control effect has ended.
class SkillModifierState : public ActionState {
public:
    explicit SkillModifierState(const FighterParts& fighter) : ActionState(StateName::MODIFIER, fighter) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void OnModifierState(CharacterState newState);
    void OnFallEnd() { isFallEnd = true; }

    CharacterState currentState = CharacterState::Default, previousState = CharacterState::Default;
    bool isListening = false;  // for good, so that it learns of an end while a skill lies over it
    bool isReturnToDefaultState = false, isBeHitInTheAir = false, isFallEnd = false;
};

}
