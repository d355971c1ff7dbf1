/*
 * Flies souls to a target that may be moving, and ends each flight with a burst and a sound.
 * StartEffect sets the starting point and the delay; OnFrame then waits, follows the arc, closes
 * in and checks for arrival. SoulView2 puts a tween before this, holding OnFrame back through
 * finishDrop until the tween has ended.
 */
#include "game/battle/effects/soul_view.h"
#include "engine/render/particles.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/models/fighter_model.h"
#include "game/ui_services/sound_manager.h"

namespace battle {

static Registered<SoulView> soulView;
static Registered<SoulView2> soulView2;

// Separate from the random numbers of BattleUtils, so a soul's looks use up none of those draws.
static Random looks{1};
// As plain distances these are about 0.45 and 0.32.
constexpr float arcEndsWithin = 0.2f, arrivesWithin = 0.1f;  // squared distances
constexpr float closingSpeed = 10, burstRadius = 3;

Vector3 SoulView::GetMiddlePoint(const Vector3& start, const Vector3& end, float ex) {
    // The curve rises only half as far as this point: with ex = 2 between two points of equal
    // height, its top is 1 above them.
    return (start + end) / 2 + Vector3(0, ex, 0);
}

Vector3 SoulView::GetPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    auto between = [t](const Vector3& a, const Vector3& b) { return a + (b - a) * t; };
    return between(between(p0, p1), between(p1, p2));
}

void SoulView::StartEffect(const Ref<GameObject>& effect, const Vector3& offset, float delay) {
    fx = effect;
    fx->SetParent(gameObject);
    fx->SetLocalPosition({});
    if (auto particles = fx->GetBelow<ParticleSystem>()) {
        particles->startSize = {0.32f, 0.32f};
        particles->Play();
    }
    targetOffset = {0, offset.y, 0};
    start = gameObject->Position();
    delayMove = delay;
    ex = looks.Range(1.0f, 3.0f);
    finishDrop = true;
}

void SoulView::OnFrame() {
    if (!target || !finishDrop || app::Session()->isPaused) return;
    Vector3 goal = target->Position() + targetOffset;
    Vector3 place = gameObject->Position();
    float distance = BattleUtils::SquareDistance(goal, place);
    if (delayMove > 0) delayMove -= Time::Delta();
    else if (distance > arcEndsWithin) FlyTo(goal);
    else gameObject->SetPosition(MoveTowards(place, goal, closingSpeed * Time::Delta()));
    // MayArrive has to be asked first, because SoulView2 counts its time in it; behind the
    // distance check it would count only near the goal.
    if (MayArrive() && distance < arrivesWithin) Arrive(goal);
}

void SoulView::FlyTo(const Vector3& goal) {
    time += Time::Delta();
    Vector3 to = GetPoint(start, GetMiddlePoint(start, goal, ex), goal, time / curveDuration);
    Vector3 back = gameObject->Position() - to;
    gameObject->SetPosition(to);
    gameObject->SetUp({back.x, back.y, 0});  // its flame trails behind
}

void SoundArrival() {
    app::Service::Get<ui_services::SoundManager>()->PlayInRun(ui_services::UISfx::DUNGEON_SOUL_OBTAIN);
}

void SoulView::Arrive(const Vector3& goal) {
    auto& burst = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::SoulHit);
    // Without a target OnFrame returns at once, so a soul cannot arrive twice.
    GoAlong(std::exchange(target, nullptr), SpawnEffect(burst, goal - Vector3(0, 0, 1)));
    // The effect is a child of this object, so it is handed back before its parent is destroyed.
    if (fx) Recycle(fx);
    gameObject->Destroy();
    SoundArrival();
}

void SoulView2::StartEffect(const Ref<GameObject>& effect, const Vector3& offset, float delay) {
    SoulView::StartEffect(effect, offset, delay);
    // The base method has just set this to true, so it must be cleared after that call.
    finishDrop = false;
    Vector2 aside = looks.InsideUnitCircle() * burstRadius;
    TweenPosition->onFinished.Add(this, &SoulView2::OnBurstEnd);
    TweenPosition->from = start;
    TweenPosition->to = start + Vector3(aside.x, aside.y, 0);
    TweenPosition->Restart();
}

void SoulView2::OnBurstEnd() {
    finishDrop = true;
    // The arc begins where the burst has ended, not at the place where the soul appeared.
    start = gameObject->Position();
}

bool SoulView2::MayArrive() {
    // Counts only unpaused frames after the burst, the delay included. With no delay, 1.5 seconds
    // less an arc of 0.5 leave about one second at the target.
    elapsed += Time::Delta();
    return elapsed >= delayCollection;
}

}
