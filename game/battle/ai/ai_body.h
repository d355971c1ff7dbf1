#pragma once
#include "game/battle/animation/timer_action.h"
#include "game/battle/input/input_parameters.h"
#include "game/battle/terms/movement_terms.h"
#include "game/battle/world/entity.h"

namespace config {
class AbsHeroData;
}

namespace battle {

class Character;
class CharacterInput;
class CharacterMediatorComponent;
class Cooldown;
class EquippedSkills;
class HealthComponent;
class MovementComponent;

// A fighter as a mind sees him, its own or its target; and the buttons by which it steers its own.
class AIBody {
public:
    AIBody(Ref<Entity> entity) : entity(std::move(entity)) {}
    explicit operator bool() const;  // he is there
    Ref<Entity> entity;

    // Where he is.
    Vector3 Position() const;
    Vector3 Head() const;
    Direction Facing() const;
    bool IsGrounded() const;
    int SideOf(const AIBody& other) const;          // 1 to the right, -1 to the left, 0 level
    Direction Toward(const AIBody& other) const;    // his facing when they are level or there is no other
    Direction AwayFrom(const AIBody& other) const;  // his facing when they are level or there is no other
    Direction AvoidEdges(Direction wanted, float distance) const;  // away from a nearer boundary of the camera
    bool HasInFront(const AIBody& other) const;                    // level is in front for one who faces right
    bool IsWithinX(const AIBody& other, float range) const;        // false when there is no other
    bool IsWithin(const AIBody& other, float range) const;
    bool IsInRangeX(const AIBody& other, float squareRange) const;
    bool FacesEdge() const;  // a boundary of the camera, and is near it

    // What he is and does.
    Ref<config::AbsHeroData> HeroData() const;  // may be none
    bool IsRanger() const;
    float HealthShare() const;
    bool IsIn(const std::string& stateName) const;
    bool IsCasting() const;
    Ref<Cooldown> CooldownOf(std::string_view skillId) const;  // none for a skill that he lacks
    bool IsReady(std::string_view skillId) const;
    static bool HasCharge(const Ref<Cooldown>& cooldown);

    CharacterMediatorComponent& Mediator() const;
    MovementComponent& Movement() const;
    HealthComponent& Health() const;
    CharacterInput& Input() const;
    battle::Character& Character() const;
    EquippedSkills& Skills() const;

    // Steering. What is pressed reaches his state machine in the next step.
    void Face(Direction direction) const;
    void PushStick(int x, bool changeFaceDirection = true) const;
    void ReleaseStick() const { Press<JoyStickMoveEndParameter>(ActionType::JOYSTICK_END); }
    template <class Parameter = EmptyParameter>
    void Press(ActionType button) const {
        Send(button, Make<Parameter>(entity->Id));
    }
    template <class Parameter = EmptyParameter>
    TimerAction PressAfter(float seconds, ActionType button) const {
        return TimerAction(seconds, [body = *this, button] { body.template Press<Parameter>(button); });
    }

private:
    void Send(ActionType button, const Ref<AbsInputParameter>& parameter) const;
};

}
