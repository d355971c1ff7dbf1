#include "engine/render/smooth_motion.h"
#include "engine/render/camera.h"
#include "engine/scene/loop.h"
#include "engine/scene/stillness.h"

namespace engine {

static Registered<SmoothMotion> registered;
static constexpr float farthest = 1.5f;  // in one step; an object that goes farther was put there

struct Smoothing {
    static inline std::vector<SmoothMotion*> all;
    static inline double end = 0;
    static inline float seconds = Time::step;

    static void Show() {
        if (!isMotionSeen) return;
        float late = float((end - Time::NowExact()) / seconds) + 1;  // steps between what is real and what is shown
        for (auto* m : all)
            if (!m->moved) m->real = m->Now();
        for (auto* m : all) {
            if (m->moved) continue;
            auto place = m->Seen(late);
            if (place == m->real) continue;
            m->Put(place);
            m->shown = m->Now();
            m->moved = true;
        }
    }
    static void Hide() {
        for (auto* m : all)
            if (std::exchange(m->moved, false) && m->Now() == m->shown) m->Put(m->real);  // else someone has moved it
    }
};
static Loop::Part show(Loop::Animations, -10, Smoothing::Show);
static Loop::Part hide(Loop::Draw, 10, Smoothing::Hide);

SmoothMotion::AsSeen::AsSeen() { Smoothing::Show(); }
SmoothMotion::AsSeen::~AsSeen() { Smoothing::Hide(); }

void SmoothMotion::BeforeStep(double end, float seconds) {
    Smoothing::end = end;
    Smoothing::seconds = seconds;
    for (auto* m : Smoothing::all) {
        m->older = std::exchange(m->before, m->Now());
        if (std::exchange(m->isNew, false)) m->older = m->before;
    }
}

SmoothMotion::Place SmoothMotion::At(float late) const {
    if (late <= 0 || isNew) return real;
    return late < 1 ? Between(before, real, 1 - late) : Between(older, before, 2 - late);
}

SmoothMotion::Place SmoothMotion::Seen(float late) const {
    auto place = bearer ? real : At(late);
    place.position += bearer ? Vector3(Vector2(bearer->Seen(late).position - bearer->real.position)) : aside;
    return place;
}

SmoothMotion::Place SmoothMotion::Between(const Place& from, const Place& to, float part) {
    if (Distance(from.position, to.position) > farthest) return to;
    return {Lerp(from.position, to.position, part), Lerp(from.zoom, to.zoom, part),
            Lerp(from.leastWidth, to.leastWidth, part)};
}

void SmoothMotion::OnEnable() {
    camera = Get<Camera>();
    isNew = true;
    Smoothing::all.push_back(this);
}
void SmoothMotion::OnDisable() {
    if (std::exchange(moved, false) && Now() == shown) Put(real);
    std::erase(Smoothing::all, this);
}

SmoothMotion::Place SmoothMotion::Now() const {
    if (!camera) return {gameObject->LocalPosition()};
    return {gameObject->LocalPosition(), camera->size, camera->leastWidth};
}
void SmoothMotion::Put(const Place& place) {
    gameObject->SetLocalPosition(place.position);
    if (!camera) return;
    camera->size = place.zoom;
    camera->leastWidth = place.leastWidth;
}

}
