/*
 * Plays the reflexes of a dodging player on top of the hero's own AI. Look is polled during a
 * battle and remembers since when each foe has been casting. Once a cast is old enough, near
 * enough and aimed at the hero, DashPast takes the controls, lets the game run through the dash
 * and hands them back.
 */
#include "tests/soak/road/dodging.h"
#include "game/battle/ai/ai_body.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/world/entity_world.h"
#include "tests/runner/game.h"

namespace soak {

using namespace battle;

constexpr double reaction = 0.25;             // seconds until he has understood what he sees
constexpr double pause = 1;                   // between two dashes he strikes
constexpr float danger = 3;                   // how near a foe must be
constexpr double dash = 0.3, turning = 0.05;  // seconds

// Past him, to where his blow doesn't reach and his back is open.
static void DashPast(const AIBody& hero, const AIBody& foe) {
    const Direction direction = hero.Toward(foe);
    auto& hisMind = *DungeonService::Signals()->Get<SetEnableAISignal>();
    // His AI is switched off while stick and button are worked by hand, so that it doesn't steer
    // against them.
    hisMind.Dispatch(false);
    hero.Face(direction);
    hero.PushStick(IntValue(direction));
    runner::Pass(turning);
    hero.Press<DashParameter>(ActionType::DASH);
    runner::Pass(dash);
    if (!hero) return;
    hero.Press(ActionType::DASH_RELEASE);
    hero.ReleaseStick();
    hisMind.Dispatch(true);
}

void Dodging::Look() {
    const AIBody hero = DungeonService::MainCharacter();
    if (!hero || hero.HealthShare() <= 0) return;
    const double now = runner::SecondsPlayed();
    if (now < ready) return;
    for (Ref<Entity> enemy : DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP)) {
        const AIBody foe = enemy;
        if (!foe || !foe.IsCasting()) {
            seen.erase(enemy->Id);
            continue;
        }
        // try_emplace keeps the first time noted. A cast first seen at 12.0 is 0.2 old at 12.2 and
        // passed over, and at 12.3 it is past the reaction time.
        const bool isNew = seen.try_emplace(enemy->Id, now).second;
        if (isNew || now - seen[enemy->Id] < reaction || !foe.IsWithinX(hero, danger) || !foe.HasInFront(hero))
            continue;
        seen.clear();
        // Counted from before the dash, whose 0.35 seconds are part of the pause. The game runs on
        // during DashPast, so the loop over the foes is left afterwards.
        ready = now + pause;
        DashPast(hero, foe);
        return;
    }
}

}
