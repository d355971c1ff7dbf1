#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/render/battle_camera.h"
#include "engine/render/camera.h"
#include "engine/scene/tween.h"

namespace engine {

static Registered<BattleCamera> registered;

static float Eased(CameraEase ease, float time, float duration) {
    static constexpr std::array easings{Easing::SineInOut, Easing::SineOut, Easing::SineIn, Easing::Linear,
                                        Easing::CircOut};
    float progress = duration > 0 ? std::clamp(time / duration, 0.0f, 1.0f) : 1;
    return Ease(easings[std::size_t(std::clamp(int(ease), 0, int(easings.size()) - 1))], progress);
}
static float Share(float seconds, float lag) { return lag > 0 ? 1 - std::exp(-seconds / lag) : 1; }
static Vector2 Between(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }

float BattleCamera::Half() const {
    auto camera = Get<Camera>();
    return camera->orthographic ? camera->size
                                : std::tan(camera->fieldOfView / 2 * toRadians) * std::abs(gameObject->Position().z);
}
void BattleCamera::SetHalf(float half) {
    auto camera = Get<Camera>();
    if (!camera->orthographic) {
        float distance = std::max(std::abs(gameObject->Position().z), 0.001f);
        camera->fieldOfView = 2 * std::atan(half / distance) * toDegrees;
        return;
    }
    if (camera->size != 0) camera->leastWidth *= half / camera->size;
    camera->size = half;
}

// ---- Following

static void FollowAxis(const std::vector<BattleCamera::Target>& targets, float Vector2::*axis, Vector2 offset,
                       Vector2 window, float share, Vector2& place) {
    float sum = 0, weight = 0;
    for (auto& t : targets)
        if (t.object) {
            sum += (Vector2(t.object->Position()).*axis + t.offset.*axis) * (t.influence.*axis);
            weight += t.influence.*axis;
        }
    if (weight <= 0) return;
    float way = sum / weight + offset.*axis - place.*axis, free = window.*axis / 2;
    if (std::abs(way) > free) place.*axis += (way - std::copysign(free, way)) * share;
}

Vector2 BattleCamera::Wanted(Vector2 place, float seconds) const {
    bool atOnce = std::isinf(seconds);
    Vector2 free = atOnce ? Vector2{} : window, shift = offset + Vector2{atOnce ? 0 : ahead, 0};
    if (followX) FollowAxis(targets, &Vector2::x, shift, free, atOnce ? 1 : Share(seconds, smoothness.x), place);
    if (followY) FollowAxis(targets, &Vector2::y, offset, free, atOnce ? 1 : Share(seconds, smoothness.y), place);
    return place;
}

Bounds BattleCamera::Seen() const { return Get<Camera>()->View(std::abs(gameObject->Position().z)); }

void BattleCamera::LookAfterRunner(float seconds) {
    constexpr float fullPace = 4;                      // units a second
    constexpr float leadLag = 0.35f, calmLag = 1;      // seconds
    constexpr float headroom = 2.6f, riseLag = 0.05f;  // from the feet to above hat and blade
    Ref<GameObject> before = std::exchange(runner, targets.size() == 1 && !riding ? targets.front().object : nullptr);
    const float top = Seen().most.y;
    float pace = 0, above = 0;
    if (runner) {
        Vector3 at = runner->Position();
        if (runner == before && seconds > 0) pace = (at.x - runnerX) / seconds;
        if (pace * runner->Right().x < 0) pace = 0;  // the runner is thrown back
        runnerX = at.x;
        above = at.y + headroom - top;
    }
    ahead += (lead * std::clamp(pace / fullPace, -1.0f, 1.0f) - ahead) * Share(seconds, isCalm ? calmLag : leadLag);
    risen += (std::clamp(above, 0.0f, rise) - risen) * Share(seconds, riseLag);
}

void BattleCamera::StepBack(float seconds) {
    constexpr float widest = 1.3f, lag = 0.12f, arrived = 0.001f;
    const float usualTop = gameObject->Position().y + Seen().Size().y / 2 / wider;
    const float wanted = riding ? 1 : std::clamp(summit / usualTop, 1.0f, widest);
    wider = std::abs(wanted - wider) < arrived ? wanted : wider + (wanted - wider) * Share(seconds, lag);
}

Vector2 BattleCamera::Bounded(Vector2 place) const {
    if (!bounded) return place;
    Vector2 half = Vector2(Seen().Size()) / 2;
    auto within = [](float at, float half, const CameraEdge& low, const CameraEdge& high) {
        float least = low.isUse ? low.position + half : -FLT_MAX, most = high.isUse ? high.position - half : FLT_MAX;
        return least > most ? (low.position + high.position) / 2 : std::clamp(at, least, most);
    };
    return {within(place.x, half.x, left, right), within(place.y, half.y, bottom, top)};
}

void BattleCamera::MoveToTargets() {
    Steady();
    ahead = risen = 0;
    Place(Bounded(Wanted(gameObject->Position(), INFINITY)));
}

void BattleCamera::Place(Vector2 to) { gameObject->SetPosition({to.x, to.y, gameObject->Position().z}); }

void BattleCamera::Advance(float seconds) {
    Steady();
    float half = Half() * closer / wider;
    Callback<> zoomed;
    if (zooming) {
        zoomTime += seconds;
        float by = zoomBy * Eased(zoomEase, zoomTime, zoomSeconds);
        half = std::max(half + by - zoomDone, 0.01f);
        zoomDone = by;
        if (zoomTime >= zoomSeconds) {
            zooming = false;
            zoomed = std::exchange(zoomEnd, {});
        }
    }
    std::vector<Callback<>> ended{zoomed};
    LookAfterRunner(seconds);
    StepBack(seconds);
    Vector2 place = gameObject->Position();
    if (riding) place = RideOn(place, seconds, ended);
    else place = Wanted(place, seconds);
    SetHalf(half / closer * wider);
    raised = risen + place.y * (wider - 1);
    Place(Bounded(place) + Vector2{0, raised});
    if (shaking) ShakeOn(seconds, ended);
    for (auto& end : ended) Guard([&] { end(); });
}

// ---- Zoom, shakes, rides

void BattleCamera::Zoom(float amount, float seconds, CameraEase ease, Callback<> end) {
    zoomBy = amount;
    zoomSeconds = seconds;
    zoomEase = ease;
    zoomEnd = std::move(end);
    zoomTime = zoomDone = 0;
    zooming = true;
}

void BattleCamera::Shake(const CameraShake& how, Callback<> end) {
    StopShake();
    shake = how;
    shakeEnd = std::move(end);
    shake.vibrato = std::max(shake.vibrato, 1);
    shakeAngle = how.useRandomInitialAngle ? random.Range(0.0f, 360.0f) : 45;
    shakeTime = 0;
    shakePoint = -1;
    shakeFrom = shakeTo = shakeOffset = {};
    shaking = true;
}
void BattleCamera::StopShake() {
    Steady();
    shaking = false;
    shakeEnd = {};
}

// Takes shake and rise off, so that all else reckons with a quiet camera.
void BattleCamera::Steady() {
    Vector2 off = shaken + Vector2{0, raised};
    if (off != Vector2{}) Place(Vector2(gameObject->Position()) - off);
    if (turned != 0) gameObject->Rotate({0, 0, 1}, -turned);
    shaken = {};
    raised = 0;
    turned = 0;
}

void BattleCamera::ShakeOn(float seconds, std::vector<Callback<>>& ended) {
    shakeTime += seconds;
    if (shakeTime >= shake.duration) {
        shaking = false;
        ended.push_back(std::exchange(shakeEnd, {}));
        return;
    }
    float points = shakeTime / shake.duration * float(shake.vibrato);
    while (shakePoint < int(points)) {  // the way to the next turning point; the last one is rest
        ++shakePoint;
        float left = 1 - float(shakePoint + 1) / float(shake.vibrato), x = std::cos(shakeAngle * toRadians),
              y = std::sin(shakeAngle * toRadians);
        shakeFrom = shakeTo;
        shakeTo = Vector2{x * shake.strength.x, y * shake.strength.y} * (left / std::max(std::abs(x), std::abs(y)));
        shakeAngle += 180 + shake.randomness * random.Range(-90.0f, 90.0f);
    }
    float part = points - float(shakePoint), smooth = part * part * (3 - 2 * part);
    shakeOffset = Between(shakeOffset, Between(shakeFrom, shakeTo, smooth), Share(seconds, shake.smoothness));
    shaken = shakeOffset;
    Place(Vector2(gameObject->Position()) + shaken);
    turned = shake.rotation.z * std::sin(points * pi) * (1 - shakeTime / shake.duration);
    if (turned != 0) gameObject->Rotate({0, 0, 1}, turned);
}

void BattleCamera::Ride(std::vector<CinematicTarget> to, float seconds, CameraEase ease, Callback<> seen,
                        bool byGameClock) {
    Steady();
    if (!riding) home = gameObject->Position();
    stops = std::move(to);
    returnSeconds = seconds;
    returnEase = ease;
    onSeen = std::move(seen);
    byClock = byGameClock;
    riding = true;
    stop = 0;
    BeginWay();
}

void BattleCamera::BeginWay() {
    rideFrom = gameObject->Position();
    closerFrom = closer;
    rideTime = 0;
    rideBegan = Time::NowExact();
    reached = false;
}

Vector2 BattleCamera::RideOn(Vector2 place, float seconds, std::vector<Callback<>>& ended) {
    rideTime = byClock ? float(Time::NowExact() - rideBegan) : rideTime + seconds;
    if (stop >= stops.size()) {
        if (onSeen) ended.push_back(std::exchange(onSeen, {}));
        float t = Eased(returnEase, rideTime, returnSeconds);
        closer = Lerp(closerFrom, 1, t);
        if (rideTime >= returnSeconds) riding = false, closer = 1;
        return Between(rideFrom, Bounded(Wanted(home, INFINITY)), t);
    }
    auto& now = stops[stop];
    if (now.object) stopPlace = now.object->Position();
    float t = Eased(now.ease, rideTime, now.easeInDuration);
    closer = Lerp(closerFrom, now.zoom > 0 ? now.zoom : 1, t);
    if (rideTime >= now.easeInDuration && !std::exchange(reached, true)) ended.push_back(now.onReached);
    if (rideTime >= now.easeInDuration + now.holdDuration) {
        ended.push_back(now.onLeft);
        if (++stop == stops.size()) ended.push_back(std::exchange(onSeen, {}));
        place = Between(rideFrom, stopPlace, t);
        BeginWay();
        return rideFrom = place;
    }
    return Between(rideFrom, stopPlace, t);
}

}
