/*
 * Fades a widget while a fighter stands behind it and brings it back afterwards. On each late
 * frame HidesSomebody lays the widget's bounds onto the field and tests them against the colliders
 * of both groups of fighters; OnLateFrame then moves alpha one step down or up.
 */
#include "game/dungeon/hud/faint_before_fighters.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/scene/physics.h"
#include "engine/ui/widgets.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/hud/health_bars.h"

namespace dungeon {

static Registered<FaintBeforeFighters> registered;

// On the field, where a part of the interface is seen.
static Rect FieldBehind(const Rect& part, const Camera& interface, const Camera& field) {
    // The viewport is what the two cameras share, so each corner goes through it.
    const auto place = [&](Vector2 corner) { return field.ViewportToWorld(interface.WorldToViewport(corner)); };
    const Vector3 low = place({part.x, part.y}), high = place({part.Right(), part.Top()});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

static bool IsIn(const Rect& area, const Collider& body) {
    constexpr float bar = 0.6f;  // over his head
    const Bounds bounds = body.WorldBounds();
    // A plain overlap in x and y. With the 0.6, a body whose top is at 1 counts for an area that
    // begins at 1.5.
    return bounds.least.x < area.Right() && bounds.most.x > area.x && bounds.least.y < area.Top() &&
           bounds.most.y + bar > area.y;
}

bool FaintBeforeFighters::HidesSomebody() const {
    const auto& world = DungeonService::World();
    const auto field = Camera::Main(), interface = Camera::For(gameObject->layer);
    // Without a world or a camera nobody counts as hidden, so the widget returns to full.
    if (!world || !field || !interface) return false;
    const Rect hidden = FieldBehind(Widget::BoundsOf(part ? part : Ref(gameObject)), *interface, *field);
    for (auto* group : {BattleUtils::ALLIANCE_GROUP, BattleUtils::ENEMY_GROUP})
        for (const auto& fighter : world->groupManager->GetEntities(group)) {
            const auto& model = ModelOf(fighter);
            const auto body = model ? model->Get<Collider>() : nullptr;
            if (body && IsIn(hidden, *body)) return true;
        }
    return false;
}

void FaintBeforeFighters::OnLateFrame() {
    constexpr float seconds = 0.15f;
    // With faintest at 0.25, a frame of 0.03 seconds gives 0.75 * 0.03 / 0.15 = 0.15, so the whole
    // way takes five.
    const float step = (1 - faintest) * Time::RealDelta() / seconds;
    auto& alpha = Get<Widget>()->alpha;
    const float before = alpha;
    alpha = std::clamp(alpha + (HidesSomebody() ? -step : step), faintest, 1.0f);
    if (alpha == before) return;
    // Undoes the fading for the bars: 0.25 of the widget times 4 of the bar is 1. This needs
    // faintest above 0.
    for (const auto& view : gameObject->AllBelow<HealthBarView>())
        if (auto bar = view->slider ? view->slider->Get<Widget>() : nullptr) bar->alpha = 1 / alpha;
}

}
