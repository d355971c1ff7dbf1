/*
 * Moves one piece of loot by a single clock and a single state. Begin sets both and notes the
 * starting position; Step advances the clock and hands over to the leap, the hover or the flight.
 * LeapOut must come first, since it collects the renderers that Lie changes.
 */
#include "game/dungeon/drops/loot_view.h"
#include "engine/render/smooth_motion.h"
#include "engine/render/world_renderers.h"
#include "game/battle/effects/soul_view.h"
#include "game/battle/models/draw_order.h"

namespace dungeon {
using namespace battle;

static Registered<LootView> lootView;

constexpr float iconHeight = 0.57f;

// Zero at both ends and outside them, 1 in the middle: Arc(0.25) is 0.75.
static float Arc(float part) { return part > 0 && part < 1 ? 4 * part * (1 - part) : 0; }

void LootView::Begin(Way next, float delay) {
    way = next;
    time = -delay;
    start = gameObject->Position();
}

// Like its light on the ground it then lies behind the living, whose faces it would hide, but before the fallen.
void LootView::Lie(bool on) {
    for (auto& light : lights) light->gameObject->SetActive(on);
    // The shift is relative, so calls with true and false must alternate, or the draw order
    // drifts.
    for (auto& part : parts) part->drawOrder += on ? draw_order::stepOfLyingLoot : -draw_order::stepOfLyingLoot;
}

void LootView::LeapOut(const Vector3& body, const Vector3& to, Callback<> landed) {
    if (auto sprite = gameObject->GetBelow<SpriteRenderer>()) icon = sprite->gameObject;
    for (auto& part : gameObject->AllBelow<Renderer>(true)) (part->drawOrder < 0 ? lights : parts).push_back(part);
    Lie(true);
    // Float holds the icon this far above the object. Begin takes the position as its start, so it
    // has to be set before.
    gameObject->SetPosition(body - Vector3(0, iconHeight, 0));
    gameObject->Add<SmoothMotion>();
    place = to;
    onLanded = landed;
    Begin(Way::Out);
}

void LootView::Call(float delay) { Begin(Way::ToHero, delay); }

void LootView::BringTo(const Vector3& hero) {
    gameObject->SetPosition(hero);
    way = Way::None;
}

void LootView::Step(float seconds, const Vector3& hero) {
    // A delay is negative time. This is still true in the step that crosses zero, so Lie(false)
    // runs once, just as the loot sets out.
    const bool setsOut = time <= 0;
    time += seconds;
    if (way == Way::None) return Float();
    if (time <= 0) return;
    if (setsOut) Lie(false);
    way == Way::Out ? Leap() : Fly(hero);
}

void LootView::Leap() {
    constexpr float duration = 0.5f, height = 1.3f, grown = 0.4f;
    const float part = time / duration;
    gameObject->SetPosition(Lerp(start, place, part) + Vector3(0, height * Arc(part), 0));
    if (icon) {
        const float size = Lerp(0.3f, 1, part / grown);
        icon->SetLocalScale({size, size, 1});
        icon->SetLocalEulerAngles({0, 0, Lerp(place.x < start.x ? -360.0f : 360.0f, 0, part)});
    }
    if (part < 1) return;
    Begin(Way::None);
    Lie(true);
    // Emptied before it runs, so one landing is reported once, and by then the loot already counts
    // as lying.
    std::exchange(onLanded, {})();
}

// It bounces once, and then hovers over its light.
void LootView::Float() {
    constexpr float bounceSeconds = 0.25f, bounceHeight = 0.2f, hoverSeconds = 1.8f, hoverHeight = 0.07f;
    const float hovering = std::max(time - bounceSeconds, 0.0f) / hoverSeconds;
    const float up = bounceHeight * Arc(time / bounceSeconds) + hoverHeight * std::sin(2 * pi * hovering);
    if (icon) icon->SetLocalPosition({0, iconHeight + up, 0});
}

void LootView::Fly(const Vector3& hero) {
    constexpr float duration = 0.6f, height = 1.5f, lean = 0.25f;
    const float part = std::min(time / duration, 1.0f);
    const Vector3 bend = Lerp(start, hero, lean) + Vector3(0, height, 0);
    // The square makes a slow start: after 0.3 s, half the time, it is a quarter along. The end is
    // the hero's present position, so the curve follows him.
    gameObject->SetPosition(SoulView::GetPoint(start, bend, hero, part * part));
}

}
