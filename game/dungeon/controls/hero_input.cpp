#include "game/dungeon/controls/hero_input.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/input/character_input.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/world/entity_world.h"

namespace dungeon {

using namespace battle;

namespace {

constexpr float changeDirectionThreshold = 0.1f;
constexpr int jumpSteps = 1, skillSteps = 2, dashSteps = 10;  // from press to release
constexpr int dashBufferCount = 9;
constexpr int turnSteps = 3;
constexpr int stepsOfPatience = 15, stepsOfLongPatience = 25;  // the latter for skills and turns
constexpr int stepsBetweenPresses = 3;

std::vector<Ref<Entity>> Group(const char* name) {
    std::vector<Ref<Entity>> all;
    for (const auto& entity : DungeonService::World()->groupManager->GetEntities(name)) all.push_back(entity);
    return all;
}

// Whether he does what this press asks for when he casts that skill.
bool Answers(const skills::EquippedSkills& skills, const std::string& skillId, ActionType press) {
    if (press == ActionType::DASH) return skillId == skills.GetDash().skillId;
    if (press == ActionType::JUMP)
        return skillId == skills.GetJump().skillId || (skills.Has2ndJump() && skillId == skills.Get2ndJump().skillId);
    auto* skill = skills.FindByOrder(skills::EquippedSkills::OrderOf(press));
    return skill && skillId == skill->skillId;
}

std::vector<Ref<Entity>> Monsters() { return Group(BattleUtils::ENEMY_GROUP); }

std::vector<Ref<Entity>> Companions() {
    auto all = Group(BattleUtils::ALLIANCE_GROUP);
    std::erase_if(all, [](const Ref<Entity>& entity) { return !entity->Tag().empty(); });
    return all;
}

}

void HeroInput::Connect() {
    input = DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>();
    mapping = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
    input->ListenOnUpdate({this, &HeroInput::OnUpdateSync});
    DungeonService::Observer()->ListenOnCastSkill({this, &HeroInput::OnCastSkill});
}

template <class Parameter, class... A>
void HeroInput::Send(ActionType action, A... arguments) {
    if (target) input->CallBack(action, Make<Parameter>(target->Id, arguments...));
}

void HeroInput::After(int steps, Callback<> action) {
    timerActions.emplace_back().TimerFrame(steps, std::move(action));
}

void HeroInput::OnUpdateSync() {
    for (auto& timer : timerActions) timer.Update(Time::step);
    std::erase_if(timerActions, [](const TimerAction& timer) { return timer.IsDone(); });

    // The stick reports once a picture, and a slow picture outlasts a request to run.
    if (!hasRunInStep) RunInHeldDirection();
    hasRunInStep = hasAttackedInStep = false;
    if (stepsOfTurn > 0) --stepsOfTurn;
    if (tappedDirection != 0) FinishTurn();
    if (isAttackDue) BeginAttack();
    if (isAttackHeld && HasLostAttack()) Send(ActionType::ATTACK);
    if (wish.stepsLeft > 0 && --wish.stepsLeft % stepsBetweenPresses == 0) PressAgain();
}

// ---- Steering

void HeroInput::OnJoyStickDrag(Vector2 position) {
    float moved = position.x - joyStickPrepos.x;
    if (std::abs(moved) > changeDirectionThreshold) {
        heldDirection = moved > 0 ? 1 : -1;
        tappedDirection = 0;
        stepsOfTurn = turnSteps;
        joyStickPrepos = position;
    }
    RunInHeldDirection();
}

void HeroInput::RunInHeldDirection() {
    if (heldDirection != 0) Run({heldDirection, 0}, true);
}

void HeroInput::Run(Vector2 direction, bool changeFace) {
    if (!target) return;
    auto mind = target->GetComponent<NewMonsterAIComponent>();
    if (mind && mind->Enable()) LetGoFor(*mind);
    if (mind) mind->Suspend(true);
    hasRunInStep = true;
    Send<JoyStickMoveParameter>(ActionType::JOYSTICK_MOVE, direction, changeFace);
}

// A mind that stops in mid-action would hold its buttons down.
void HeroInput::LetGoFor(NewMonsterAIComponent& mind) {
    mind.ManualExitAction();
    if (isAttackHeld) Send(mapping->GetInputAttack());
}

void HeroInput::RunInputRelease() {
    auto mind = target ? target->GetComponent<NewMonsterAIComponent>() : nullptr;
    if (mind) mind->Suspend(false);
    if (heldDirection != 0) tappedDirection = std::exchange(heldDirection, 0.0f);
    joyStickPrepos = {};
    const bool turnsByItself = mind && mind->Enable();
    patienceForTurn = turnsByItself ? 0 : stepsOfLongPatience;
    if (stepsOfTurn == 0) FinishTurn();
}

// A short tap at the stick still turns him, if he is struck or still at something else as soon as he can.
void HeroInput::FinishTurn() {
    if (stepsOfTurn > 0) return;
    if (patienceForTurn-- > 0 && !Looks(tappedDirection))
        return Send<JoyStickMoveParameter>(ActionType::JOYSTICK_MOVE, Vector2{tappedDirection, 0}, true);
    tappedDirection = 0;
    Send<JoyStickMoveEndParameter>(ActionType::JOYSTICK_END);
}

bool HeroInput::Looks(float direction) const {
    if (!target || direction == 0) return true;
    auto body = target->GetComponent<CharacterMediatorComponent>();
    return !body || int(body->GetDirection()) == int(direction);
}

// ---- Buttons

void HeroInput::Insist(ActionType press, int heldSteps) {
    const bool isSkill = skills::EquippedSkills::OrderOf(press) > 0;
    wish = {press, heldSteps, isSkill ? stepsOfLongPatience : stepsOfPatience};
    if (tappedDirection != 0) patienceForTurn = std::max(patienceForTurn, wish.stepsLeft);
}

// Whoever is told to turn does so first, or he would dash and strike the other way. Blows turn him with what follows.
bool HeroInput::MayPress(ActionType press) const {
    if (press == ActionType::JUMP || (Looks(heldDirection) && Looks(tappedDirection))) return true;
    const auto& state = target->GetComponent<CharacterStateMachineComponent>()->GetCurrentStateName();
    const bool isBlow = state.find("Attack") != std::string::npos;
    return isBlow && (press == ActionType::DASH || press == ActionType::ATTACK);
}

void HeroInput::PressAgain() {
    const bool isLastTry = wish.stepsLeft < stepsBetweenPresses;  // who can't turn at all may still cast
    if (!isLastTry && !MayPress(wish.press)) return;
    if (wish.press == ActionType::JUMP) Send<JumpParameter>(wish.press);
    else if (wish.press == ActionType::DASH) Send<DashParameter>(wish.press);
    else Send(wish.press);
    After(wish.heldSteps, [this, release = ReleaseOf(wish.press)] { Send(release); });
}

void HeroInput::OnCastSkill(int entityId, const std::string& skillId) {
    if (wish.stepsLeft == 0 || !target || target->Id != entityId) return;
    if (Answers(*target->GetComponent<skills::SkillComponent>()->equippedSkills, skillId, wish.press)) wish = {};
}

void HeroInput::Attack() {
    isAttackHeld = isAttackDue = true;
    BeginAttack();
}

void HeroInput::BeginAttack() {
    const ActionType attack = mapping->GetInputAttack();
    isAttackDue = !MayPress(attack) && (isAttackHeld || stepsOfTurn > 0);
    if (!MayPress(attack)) return;
    hasAttackedInStep = true;
    Send(attack);
    if (!isAttackHeld) AttackRelease();
}

// A tap that is over within one step is held for that step, or the hero would never see it.
void HeroInput::AttackRelease() {
    isAttackHeld = false;
    if (isAttackDue) return;
    auto release = [this] {
        if (!isAttackHeld) Send(ReleaseOf(mapping->GetInputAttack()));
    };
    if (hasAttackedInStep) After(1, release);
    else release();
}

// What takes the controls for a while, such as a boss's entrance, lets go of all he holds.
bool HeroInput::HasLostAttack() const {
    if (!target || isAttackDue || mapping->GetInputAttack() != ActionType::ATTACK) return false;
    auto mind = target->GetComponent<NewMonsterAIComponent>();
    if (mind && mind->Enable()) return false;
    auto held = target->GetComponent<CharacterInputComponent>();
    return held && !held->characterInput->IsInputAttack();
}

void HeroInput::Jump() { Send<JumpParameter>(ActionType::JUMP); }

void HeroInput::JumpRelease() { Send(ActionType::JUMP_RELEASE); }

void HeroInput::JumpAndAutoRelease() {
    Jump();
    After(jumpSteps, {this, &HeroInput::JumpRelease});
    Insist(ActionType::JUMP, jumpSteps);
}

void HeroInput::Dash(int bufferCount) { Send<DashParameter>(mapping->GetInputDash(), bufferCount); }

void HeroInput::DashRelease() { Send(ReleaseOf(mapping->GetInputDash())); }

void HeroInput::DashAndAutoRelease() {
    const ActionType dash = mapping->GetInputDash();
    if (MayPress(dash)) {
        Dash(dashBufferCount);
        After(dashSteps, {this, &HeroInput::DashRelease});
    }
    Insist(dash, skillSteps);
}

void HeroInput::CastSkillOfButton(int index) {
    ActionType press = mapping->GetInputSkill(index);
    CastSkill(press, ReleaseOf(press));
}

void HeroInput::CastSkill(ActionType press, ActionType release) {
    if (!target) return;
    if (MayPress(press)) {
        Send(press);
        After(skillSteps, [this, release] { Send(release); });
    }
    Insist(press, skillSteps);
    RunSignal<ClickButtonSkillSignal>()->Dispatch();
}

void HeroInput::HoldFirstSkill(bool pressed) {
    if (pressed && !released) return;
    released = !pressed;
    Send(pressed ? ActionType::CAST_SKILL1 : ActionType::CAST_SKILL1_RELEASE);
}

// ---- For test scenes

template <class Parameter, class... A>
void HeroInput::SendToAll(const std::vector<Ref<Entity>>& fighters, ActionType action, A... arguments) {
    for (auto& fighter : fighters) input->CallBack(action, Make<Parameter>(fighter->Id, arguments...));
}

void HeroInput::TestPetSkill(ActionType action) { SendToAll<EmptyParameter>(Companions(), action); }

void HeroInput::TestPetMove(Vector2 direction, bool changeFace) {
    SendToAll<JoyStickMoveParameter>(Companions(), ActionType::JOYSTICK_MOVE, direction, changeFace);
}

void HeroInput::TestPetEndMove() { SendToAll<JoyStickMoveEndParameter>(Companions(), ActionType::JOYSTICK_END); }

void HeroInput::TestMonsterSkill(ActionType action) { SendToAll<EmptyParameter>(Monsters(), action); }

void HeroInput::TestMonsterMove(Vector2 direction, bool changeFace) {
    SendToAll<JoyStickMoveParameter>(Monsters(), ActionType::JOYSTICK_MOVE, direction, changeFace);
}

void HeroInput::TestMonsterEndMove() { SendToAll<JoyStickMoveEndParameter>(Monsters(), ActionType::JOYSTICK_END); }

void HeroInput::TestDevour() {
    if (!target) return;
    auto movement = target->GetComponent<MovementComponent>();
    movement->AddMovingRequest(Make<RunRequest>(AccessLevel::AIAccess, RunData{0.001f}, movement->direction));
}

}
