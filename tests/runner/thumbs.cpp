/*
 * Plays the hero by touches or keys, in steps of about a tenth of a second. Each Act finds the
 * nearest living foe, steers with the left thumb, and gives the right thumb the first thing that
 * applies: drink, cast, jump or strike. A thumb holds one control or one key at a time and
 * remembers it between calls, so LetGo is needed to end the last hold.
 */
#include "tests/runner/thumbs.h"
#include "engine/io/input.h"
#include "engine/scene/scenes.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/controls/skill_buttons.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using battle::DungeonService;
using dungeon::ButtonSkillView;

constexpr float reach = 1.8f, castingReach = 4;
constexpr float highUp = 1;  // a foe there is struck in a jump
constexpr float thirst = 1.0f / 3;
// Also the limit of sight: a foe 100 or more away along x is passed over, and the hero walks
// right.
const Vector3 openRoad{100, 0, 0};

bool Faces(float way) {
    auto body = DungeonService::MainCharacter()->GetComponent<battle::CharacterMediatorComponent>();
    return (body->GetDirection() == battle::Direction::Right) == (way >= 0);
}

bool IsReady(const Ref<ButtonSkillView>& button) {
    return button->ActiveAndEnabled() && !button->isLock && button->GetCooldown() <= 0;
}

}

// Lifts first even from the same control, so each call is a new tap. If PixelOn finds no spot, the
// thumb stays up.
void Thumbs::Thumb::Press(const Ref<TouchArea>& control) {
    Lift();
    const auto at = PixelOn(control);
    if (!at) return;
    Input::Press(finger, *at);
    Frame();
    on = control;
}

void Thumbs::Thumb::Hold(const Ref<TouchArea>& control) {
    if (on != control) Press(control);
}

void Thumbs::Thumb::PressKey(const std::string& name) {
    if (key == name) return;
    Lift();
    Input::KeyDown(name);
    Frame();
    key = name;
}

void Thumbs::Thumb::Lift() {
    if (const auto held = std::exchange(key, ""); !held.empty()) {
        Input::KeyUp(held);
        Frame();
    }
    if (!std::exchange(on, {})) return;
    Input::Release(finger);
    Frame();
}

void Thumbs::Press(const Ref<TouchArea>& control) {
    if (!useKeys) return right.Press(control);
    // PressKey leaves a key alone that is already down, so without this lift a second tap on it
    // would be lost.
    right.Lift();
    right.PressKey(control->key);
}

void Thumbs::Act() {
    const auto controls = Scenes::First<dungeon::UserButtonInputLayout>();
    if (!controls || !DungeonService::MainCharacter()) return Pass(0.1);
    const Vector3 way = WayToGo();
    const float distance = std::abs(way.x);
    const bool hasTurned = Faces(way.x);
    // A foe behind the hero must be turned to even within reach: at x -1 while he faces right,
    // distance 1 is under 1.8, yet he steers left.
    if (distance > reach || !hasTurned) Steer(way.x);
    else left.Lift();
    // Each of the two has used the right thumb if it returns true, so the choices below are for
    // when both decline.
    if (!DrinkIfHurt() && !(hasTurned && CastAt(distance))) {
        if (distance > reach) right.Lift();
        else if (way.y > highUp) Press(TouchArea::Of(controls->btn_jump));
        else if (useKeys) right.PressKey(TouchArea::Of(controls->btn_attack)->key);
        else right.Hold(TouchArea::Of(controls->btn_attack));
    }
    Pass(0.1);
}

void Thumbs::LetGo() {
    left.Lift();
    right.Lift();
}

Vector3 Thumbs::WayToGo() {
    const Vector3 here = Battle::PlaceOf(DungeonService::MainCharacter());
    Vector3 way = openRoad;
    for (Ref<battle::Entity> enemy :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP)) {
        const Vector3 to = Battle::PlaceOf(enemy) - here;
        if (Battle::HealthOf(enemy) > 0 && std::abs(to.x) < std::abs(way.x)) way = to;
    }
    return way;
}

bool Thumbs::IsAtFoe() { return DungeonService::MainCharacter() && std::abs(WayToGo().x) < reach; }

void Thumbs::Steer(float way) {
    if (useKeys) return left.PressKey(way < 0 ? "A" : "D");
    const auto stick = TouchArea::Of(Scenes::First<battle::JoyStick>()->gameObject);
    left.Hold(stick);
    // The finger slides 60 pixels to one side of the middle, so a turn needs no new touch; with
    // keys, A is let go before D goes down.
    if (const auto middle = PixelOn(stick)) Input::Move(left.finger, *middle + Vector2(std::copysign(60.0f, way), 4));
}

bool Thumbs::DrinkIfHurt() {
    const auto potion = Scenes::First<dungeon::HpPotionView>();
    const float health = Battle::HealthOf(DungeonService::MainCharacter());
    if (!drink || health <= 0 || health > thirst || !potion || !IsReady(potion)) return false;
    Press(TouchArea::Of(potion->gameObject));
    return true;
}

bool Thumbs::CastAt(float distance) {
    if (distance > castingReach) return false;
    for (auto& button : Scenes::First<dungeon::UserButtonInputLayout>()->skillButtons) {
        if (!IsReady(button)) continue;
        Press(TouchArea::Of(button->gameObject));
        return true;
    }
    return false;
}

}
