/*
 * Derives a fighter's speed from the way his position moves between steps, and reads landings,
 * turns and stops from its changes. OnStep keeps place and speed up to date, then calls Land and
 * FollowRun, which both ask IsOnGround before raising dust.
 */
#include "game/battle/effects/foot_dust.h"
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/movement/character_mediator.h"

namespace battle {

static Registered<FootDust> registered;

void FootDust::OnEnable() {
    place = gameObject->Position();
    // Starts afresh, or the way covered while disabled would count as speed.
    speed = {};
}

void FootDust::OnStep() {
    constexpr float fall = 5, leap = 30;  // a faster fighter has been put elsewhere
    const Vector3 now = gameObject->Position(), before = speed;
    speed = (now - place) / Time::step;
    place = now;
    // The old speed counts too: the step after a leap would otherwise compare with a false one.
    if (before.Length() > leap || speed.Length() > leap) return;
    // The fall must lose over half its speed in one step: from -8 to -3 is a landing, to -5 is
    // not.
    if (before.y < -fall && speed.y > before.y / 2) Land();
    if (!isOneOfMany) FollowRun();
}

void FootDust::FollowRun() {
    constexpr float fast = 4;
    constexpr int gap = 3;  // steps; a mind's run has shorter ones
    const float now = std::abs(speed.x) > fast ? speed.x : 0;
    slowFor = now == 0 ? slowFor + 1 : 0;
    // A short slow spell leaves run as it was, so a quick turn is still measured against the old
    // direction.
    if (now == 0 && slowFor < gap) return;
    // The product is 0 at a stop and negative at a turn: 6 * -5 = -30.
    if (run != 0 && run * now <= 0 && speed.y == 0 && IsOnGround()) SpawnEffect("Effects/Scuff", place);
    run = speed.y == 0 ? now : 0;
}

// A fall may also end in the air, and some fly.
bool FootDust::IsOnGround() const {
    constexpr float above = 0.1f;
    return place.y <= BattleUtils::ClampPositionToGround(place).y + above;
}

void FootDust::Land() {
    if (!IsOnGround()) return;
    SpawnEffect("Effects/Landing", BattleUtils::ClampPositionToGround(place));
    const auto fighter = Get<EntityReference>();
    if (!isHeavy || (fighter && BattleUtils::IsHelper(fighter->entity))) return;
    const ShakeCameraData tremble{.strength = {0, 0.05f}, .duration = 0.07f, .vibrato = 2};
    if (auto camera = CameraComponent::OfBattle())
        camera->AddControl(Make<ShakeCameraControl>(CameraAccessLevel::Manual, tremble));
}

}
