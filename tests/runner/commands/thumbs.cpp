// Fights as a beginner does, with one thumb on the stick and the other on the attack button.
#include "engine/io/input.h"
#include "game/battle/battle_utils.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/dungeon_service.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using dungeon::DungeonService;

constexpr float reach = 1.8f;
constexpr float openRoad = 100;

// From the hero to the nearest monster that lives, or on along the road.
float WayToGo() {
    const float here = Battle::PlaceOf(DungeonService::MainCharacter()).x;
    float way = openRoad;
    for (Ref<battle::Entity> enemy :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP)) {
        float to = Battle::PlaceOf(enemy).x - here;
        if (Battle::HealthOf(enemy) > 0 && std::abs(to) < std::abs(way)) way = to;
    }
    return way;
}

bool Faces(float way) {
    auto body = DungeonService::MainCharacter()->GetComponent<battle::CharacterMediatorComponent>();
    return (body->GetDirection() == battle::Direction::Right) == (way >= 0);
}

class Thumbs {
public:
    void Act() {
        const float way = WayToGo();
        if (std::abs(way) > reach || !Faces(way)) Steer(way);
        else Strike();
        Pass(0.1);
    }

    void LetGo() {
        if (!std::exchange(isSteering, false)) return;
        Input::Release(0);
        Frame();
    }

private:
    void Steer(float way) {
        if (!std::exchange(isSteering, true)) Input::Press(0, stick);
        Frame();
        Input::Move(0, stick + Vector2(std::copysign(60.0f, way), 4));
    }

    void Strike() {
        LetGo();
        Tap(attack);
    }

    const Vector2 stick = Touchable("JoyStick");
    const Vector2 attack = Touchable("Attack/Button");
    bool isSteering = false;
};

void FightUntil(const Words& words) {
    const double end = SecondsPlayed() + words.Number(1);
    auto run = DungeonService::Data();
    auto isThere = [&] {
        if (words[0] == "end") return run->IsDungeonEnd();
        return words[0] == "gate" ? run->GetCurrentStage() > 1 : bool(Look(words[0]));
    };
    Thumbs thumbs;
    while (!isThere()) {
        if (SecondsPlayed() > end) Fail("it hasn't come");
        thumbs.Act();
    }
    thumbs.LetGo();
}

const ScriptCommand fight(
    "fight_until OBJECT|gate|end SECONDS",
    "by stick and attack button, until that is shown, the first gate is passed or the run is over", FightUntil);

}
}
