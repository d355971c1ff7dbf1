#include "engine/scene/tween.h"
#include "engine/scene/loop.h"
#include "engine/scene/stillness.h"

namespace engine {

static Registered<TweenPosition> position;
static Registered<TweenRotation> rotation;
static Registered<TweenScale> scale;
static Registered<PlayTween> playTween;

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    float slope = toTime > fromTime ? (toValue - fromValue) / (toTime - fromTime) : 0;
    Curve line;
    line.Add(fromTime, fromValue, slope, slope);
    line.Add(toTime, toValue, slope, slope);
    return line;
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    Curve curve;
    curve.Add(fromTime, fromValue);
    curve.Add(toTime, toValue);
    return curve;
}

void Curve::Add(float time, float value, float inTangent, float outTangent) {
    auto after =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    keys.insert(after, CurveKey{time, value, inTangent, outTangent});
}

static float Folded(float time, float first, float last, CurveEnd end) {
    float length = last - first;
    if (end == CurveEnd::Hold || length <= 0) return std::clamp(time, first, last);
    float rounds = (time - first) / length, whole = std::floor(rounds), part = (rounds - whole) * length;
    bool back = end == CurveEnd::PingPong && std::fmod(whole, 2.0f) != 0;
    return back ? last - part : first + part;
}

float Curve::At(float time) const {
    if (keys.empty()) return std::clamp(time, 0.0f, 1.0f);
    float first = keys.front().time, last = keys.back().time;
    if (time < first) time = Folded(time, first, last, before);
    else if (time > last) time = Folded(time, first, last, after);
    auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const CurveKey& a = next[-1];
    const CurveKey& b = *next;
    float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;  // a step
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.inTangent;
}

Color Gradient::At(float time) const {
    if (keys.empty()) return {};
    auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const GradientKey& key) { return t < key.time; });
    if (next == keys.begin()) return keys.front().color;
    if (next == keys.end()) return keys.back().color;
    return Lerp(next[-1].color, next->color, (time - next[-1].time) / (next->time - next[-1].time));
}

// The first half of each family; the others mirror it.
static float EaseIn(int family, float t) {
    switch (family) {
        case 0: return t * t;
        case 1: return t * t * t;
        case 2: return t * t * t * t;
        case 3: return t * t * t * t * t;
        case 4: return 1 - std::cos(t * pi / 2);
        case 5: return std::exp2(10 * (t - 1));
        default: return 1 - std::sqrt(1 - t * t);
    }
}
static float BounceOut(float t) {
    if (t < 1 / 2.75f) return 7.5625f * t * t;
    if (t < 2 / 2.75f) {
        t -= 1.5f / 2.75f;
        return 7.5625f * t * t + 0.75f;
    }
    if (t < 2.5f / 2.75f) {
        t -= 2.25f / 2.75f;
        return 7.5625f * t * t + 0.9375f;
    }
    t -= 2.625f / 2.75f;
    return 7.5625f * t * t + 0.984375f;
}
static float BackIn(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }
static float ElasticIn(float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * pi / 0.3f); }
static float SpringAt(float t) {
    return (std::sin(t * pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
}

float Ease(Easing easing, float t) {
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    auto way = [t](int kind, auto&& in) {  // in, out, in and out
        if (kind == 0) return in(t);
        if (kind == 1) return 1 - in(1 - t);
        return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    };
    int number = int(easing), kind = number % 3;
    if (number < int(Easing::Linear)) return way(kind, [&](float x) { return EaseIn(number / 3, x); });
    switch (easing) {
        case Easing::Spring: return SpringAt(t);
        case Easing::BounceIn:
        case Easing::BounceOut:
        case Easing::BounceInOut:
            return way(number - int(Easing::BounceIn), [](float x) { return 1 - BounceOut(1 - x); });
        case Easing::BackIn:
        case Easing::BackOut: return way(number - int(Easing::BackIn), [](float x) { return BackIn(x, 1.70158f); });
        case Easing::BackInOut: return way(2, [](float x) { return BackIn(x, 1.70158f * 1.525f); });
        case Easing::ElasticIn:
        case Easing::ElasticOut:
        case Easing::ElasticInOut: return way(number - int(Easing::ElasticIn), ElasticIn);
        case Easing::BackInFar: return BackIn(t, 2.70158f);
        default: return t;
    }
}

// Everything that moves by itself in the present frame.
class Tweens {
public:
    static void Enter(Tweener& tween) {
        tween.place = int(playing.size());
        playing.emplace_back(&tween);
    }
    static void Leave(Tweener& tween) {
        if (tween.place >= 0) playing[std::size_t(tween.place)] = nullptr;
        tween.place = -1;
    }
    static void Run() {
        float seconds = Time::RealDelta();
        for (std::size_t i = 0, count = playing.size(); i < count; ++i)
            if (auto tween = playing[i]) Guard([&] { tween->Advance(seconds); });
        for (std::size_t i = 0, count = motions.size(); i < count; ++i)
            if (auto motion = motions[i]; motion->running) Guard([&] { motion->Advance(seconds); });
        for (auto& group : std::exchange(emptyGroups, {}))
            if (group) Guard([&] { group->Ended(); });
        std::erase_if(motions, [](auto& motion) { return !motion->running; });
        std::size_t kept = 0;
        for (auto& tween : playing)
            if (tween) {
                tween->place = int(kept);
                std::swap(playing[kept++], tween);
            }
        playing.resize(kept);
    }
    static inline std::vector<Ref<Tweener>> playing;
    static inline std::vector<Ref<Motion>> motions;
    static inline std::vector<Ref<PlayTween>> emptyGroups;
};
static Loop::Part part(Loop::Animations, 0, &Tweens::Run);

void Tweener::OnEnable() {
    begun = false;
    waited = 0;
    Tweens::Enter(*this);
}
void Tweener::OnDisable() { Tweens::Leave(*this); }

void Tweener::Play(bool forward) {
    this->forward = forward;
    SetEnabled(true);
}

void Tweener::ResetToBeginning() {
    begun = false;
    waited = 0;
    factor = forward ? 0 : 1;
    Sample(false);
}

void Tweener::Sample(bool finished) { OnTween(curve.keys.empty() ? factor : curve.At(factor), finished); }

void Tweener::Advance(float seconds) {
    if (style != TweenStyle::Once && IsStill(*gameObject)) seconds = 0;
    const bool begins = !std::exchange(begun, true);
    if (begins) seconds = 0;  // the frame that began it shows the start
    if (waited < delay) {
        waited += seconds;
        if (begins) Sample(false);
        if (waited < delay) return;
        seconds = waited - delay;
    }
    bool jump = duration <= 0;
    factor = jump ? float(forward) : factor + (forward ? seconds : -seconds) / duration;
    bool over = forward ? factor >= 1 : factor <= 0;
    if (over && !jump && style == TweenStyle::Loop) {
        factor -= std::floor(factor);
        over = false;
    }
    if (over && !jump && style == TweenStyle::PingPong) {
        factor = std::fmod(std::abs(factor), 2.0f);
        if (factor > 1) factor = 2 - factor;
        forward = !forward;
        over = false;
    }
    if (!over) {
        Sample(false);
        return;
    }
    factor = forward;
    Sample(true);
    SetEnabled(false);
    Ref<Tweener> keep(this);
    auto ended = std::exchange(groupEnd, {});
    Guard([&] { onFinished(); });
    ended();
}

void TweenPosition::OnTween(float factor, bool) {
    Vector3 place = from + (to - from) * factor;
    inWorld ? gameObject->SetPosition(place) : gameObject->SetLocalPosition(place);
}
void TweenRotation::OnTween(float factor, bool) { gameObject->SetLocalEulerAngles(from + (to - from) * factor); }
void TweenScale::OnTween(float factor, bool) { gameObject->SetLocalScale(from + (to - from) * factor); }

template <class T, class V>
static Ref<T> BeginTween(const Ref<GameObject>& object, float duration, const V& from, const V& to) {
    auto tween = object->GetOrAdd<T>();
    tween->from = from;
    tween->to = to;
    tween->duration = duration;
    tween->Restart();
    return tween;
}
Ref<TweenPosition> TweenPosition::Begin(const Ref<GameObject>& object, float duration, const Vector3& to) {
    return BeginTween<TweenPosition>(object, duration, object->LocalPosition(), to);
}
Ref<TweenScale> TweenScale::Begin(const Ref<GameObject>& object, float duration, const Vector3& to) {
    return BeginTween<TweenScale>(object, duration, object->LocalScale(), to);
}

void PlayTween::OnEnable() {
    if (!playWhenShown) return;
    for (auto& tween : (tweenTarget ? tweenTarget : gameObject)->AllBelow<Tweener>(true))
        if (tween->group == tweenGroup) {
            tween->forward = true;
            tween->ResetToBeginning();
        }
    Play();
}

void PlayTween::Play(bool forward) {
    auto target = tweenTarget ? tweenTarget : gameObject;
    target->SetActive(true);
    ++run;
    waiting = 0;
    for (auto& tween : includeChildren ? target->AllBelow<Tweener>() : target->All<Tweener>()) {
        if (tween->group != tweenGroup) continue;
        bool atThatEnd = tween->factor == float(forward);
        ++waiting;
        tween->groupEnd = Callback<>(this, [this, run = run] { OneEnded(run); });
        atThatEnd ? tween->Restart(forward) : tween->Play(forward);
    }
    if (waiting == 0) Tweens::emptyGroups.emplace_back(this);
}

void PlayTween::OneEnded(int ofRun) {
    if (ofRun == run && --waiting == 0) Ended();
}

void PlayTween::Ended() {
    if (hideWhenFinished) (tweenTarget ? tweenTarget : gameObject)->SetActive(false);
    onFinished();
}

Ref<Motion> Motion::Start(const Ref<Object>& target, float from, float to, float seconds, Easing easing,
                          Callback<float> set, Callback<> end) {
    auto motion = Make<Motion>();
    motion->target = target;
    motion->from = from;
    motion->to = to;
    motion->seconds = seconds;
    motion->easing = easing;
    motion->set = std::move(set);
    motion->end = std::move(end);
    Tweens::motions.push_back(motion);
    return motion;
}

Ref<Motion> Motion::MoveTo(const Ref<GameObject>& object, const Vector3& place, float seconds, Easing easing,
                           Callback<> end) {
    Vector3 start = object->Position();
    return Start(
        object, 0, 1, seconds, easing,
        [object, start, place](float way) { object->SetPosition(start + (place - start) * way); }, std::move(end));
}

void Motion::Advance(float delta) {
    if (!target) {
        running = false;
        return;
    }
    if (std::exchange(begun, true)) passed += delta;
    bool over = passed >= seconds;
    set(over ? to : Ease(easing, from, to, passed / seconds));
    if (over && std::exchange(running, false)) end();
}

}
