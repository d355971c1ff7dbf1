#pragma once
#include "game/battle/animation/timer_action.h"
#include "game/battle/input/input_parameters.h"

namespace battle {
class Entity;
class InputMappingDataManager;
class NewMonsterAIComponent;
class UniversalInputSystem;
}

namespace dungeon {
using namespace engine;

// Turns what the player does with stick and buttons into requests for his hero, and sends the releases that no finger
// does. Without a hero all is dropped.
class HeroInput : public RegionObject {
public:
    void Connect();  // to the steps of the battle on the blackboard
    Ref<battle::Entity> target;

    // ---- Steering, which takes the hero from auto-play for as long as it lasts. He turns even if the stick is let go
    // at once, or while he is struck: then as soon as he can, and before he does what is pressed meanwhile.
    void OnJoyStickDrag(Vector2 position);
    void Run(Vector2 direction, bool changeFace);
    void RunInputRelease();

    // ---- Buttons. Jumps, dashes and skills may be pressed a little early: while he is struck or still at something
    // else, the last of them is pressed again for him until he does it.
    void Attack();
    void AttackRelease();
    void Jump();
    void JumpRelease();
    void JumpAndAutoRelease();
    void Dash(int bufferCount);
    void DashRelease();
    void DashAndAutoRelease();
    void CastSkillOfButton(int index);  // four skills, then two ancients
    void CastSkill(battle::ActionType press, battle::ActionType release);
    void HoldFirstSkill(bool pressed);

    // ---- For test scenes: the hero's companions, and all monsters
    void TestPetSkill(battle::ActionType action);
    void TestPetMove(Vector2 direction, bool changeFace);
    void TestPetEndMove();
    void TestMonsterSkill(battle::ActionType action);
    void TestMonsterMove(Vector2 direction, bool changeFace);
    void TestMonsterEndMove();
    void TestDevour();

private:
    template <class Parameter = battle::EmptyParameter, class... A>
    void Send(battle::ActionType action, A... arguments);
    template <class Parameter, class... A>
    void SendToAll(const std::vector<Ref<battle::Entity>>& fighters, battle::ActionType action, A... arguments);
    void After(int steps, Callback<> action);
    void OnUpdateSync();
    void BeginAttack();
    bool HasLostAttack() const;
    bool MayPress(battle::ActionType press) const;
    void Insist(battle::ActionType press, int heldSteps);
    void PressAgain();
    void OnCastSkill(int entityId, const std::string& skillId);
    void RunInHeldDirection();
    void FinishTurn();
    bool Looks(float direction) const;
    void LetGoFor(battle::NewMonsterAIComponent& mind);

    Ref<battle::UniversalInputSystem> input;
    Ref<battle::InputMappingDataManager> mapping;
    std::vector<battle::TimerAction> timerActions;

    struct Wish {
        battle::ActionType press = battle::ActionType::NONE;
        int heldSteps = 0, stepsLeft = 0;
    };
    Wish wish;

    Vector2 joyStickPrepos;     // where the stick was at the last change of direction
    float heldDirection = 0;    // -1, 0 or 1
    float tappedDirection = 0;  // where he has yet to turn although the stick is let go
    int stepsOfTurn = 0;        // that he needs for it
    int patienceForTurn = 0;    // steps in which he may still begin it
    bool hasRunInStep = false, hasAttackedInStep = false, isAttackHeld = false;
    bool isAttackDue = false;  // as soon as he has turned
    bool released = true;      // the held first skill
};

}
