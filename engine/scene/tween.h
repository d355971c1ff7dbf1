#pragma once
#include "engine/core/callback.h"
#include "engine/scene/scene.h"

namespace engine {

struct CurveKey {
    RECORD(CurveKey)
    FIELD(float, time) = 0;
    FIELD(float, value) = 0;
    FIELD(float, inTangent) = 0;
    FIELD(float, outTangent) = 0;
};
ENUM(CurveEnd, Hold = 0, Loop, PingPong)

// A value over time, smooth between its keys. Without keys it is the straight line from 0 to 1.
struct Curve {
    RECORD(Curve)
    FIELD(std::vector<CurveKey>, keys);  // in order of time
    FIELD(CurveEnd, before) = CurveEnd::Hold;
    FIELD(CurveEnd, after) = CurveEnd::Hold;

    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    void Add(float time, float value, float inTangent = 0, float outTangent = 0);
    float At(float time) const;
    float Length() const { return keys.empty() ? 1 : keys.back().time; }
};

struct GradientKey {
    RECORD(GradientKey)
    FIELD(float, time) = 0;
    FIELD(Color, color);
};

// A colour over 0 to 1. Without keys it is white.
struct Gradient {
    RECORD(Gradient)
    FIELD(std::vector<GradientKey>, keys);  // in order of time
    Color At(float time) const;
};

// Ways to get from 0 to 1. Data chooses them by number or name.
ENUM(Easing, QuadIn = 0, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn, QuartOut, QuartInOut, QuintIn,
     QuintOut, QuintInOut, SineIn, SineOut, SineInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut, Linear,
     Spring, BounceIn, BounceOut, BounceInOut, BackIn, BackOut, BackInOut, ElasticIn, ElasticOut, ElasticInOut,
     BackInFar)
float Ease(Easing easing, float progress);
inline float Ease(Easing easing, float from, float to, float progress) {
    return from + (to - from) * Ease(easing, progress);
}

ENUM(TweenStyle, Once = 0, Loop, PingPong)

// Moves something of its object between two values while it is enabled, in real time, and switches itself off at the
// end. Subclasses say what: they are given the factor from 0 to 1.
class Tweener : public Component {
    RECORD(Tweener, Component)
    FIELD(float, duration) = 1;  // 0 or less: jumps to the end
    FIELD(float, delay) = 0;
    FIELD(Curve, curve);
    FIELD(TweenStyle, style) = TweenStyle::Once;
    FIELD(int, group) = 0;
    CallbackList<> onFinished;  // may play, hide or destroy the same object

    void Play(bool forward = true);  // goes on from where it stands
    void ResetToBeginning();         // applies the start value at once; the delay counts anew
    void Restart(bool forward = true) {
        this->forward = forward;
        ResetToBeginning();
        Play(forward);
    }
    float Factor() const { return factor; }
    bool Forward() const { return forward; }

protected:
    virtual void OnTween(float factor, bool finished) = 0;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PlayTween;
    friend class Tweens;
    void Advance(float seconds);
    void Sample(bool finished);
    float factor = 0, waited = 0;
    bool forward = true, begun = false;
    int place = -1;
    Callback<> groupEnd;
};

class TweenPosition : public Tweener {
    RECORD(TweenPosition, Tweener)
    FIELD(Vector3, from);
    FIELD(Vector3, to);
    FIELD(bool, inWorld) = false;  // else both are local places
    // Moves an object from where it is.
    static Ref<TweenPosition> Begin(const Ref<GameObject>& object, float duration, const Vector3& to);

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenRotation : public Tweener {
    RECORD(TweenRotation, Tweener)
    FIELD(Vector3, from);  // degrees
    FIELD(Vector3, to);

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenScale : public Tweener {
    RECORD(TweenScale, Tweener)
    FIELD(Vector3, from) = Vector3(1, 1, 1);
    FIELD(Vector3, to) = Vector3(1, 1, 1);
    static Ref<TweenScale> Begin(const Ref<GameObject>& object, float duration, const Vector3& to);

protected:
    void OnTween(float factor, bool finished) override;
};

// Fades the widget or panel on the same object.
class TweenAlpha : public Tweener {
    RECORD(TweenAlpha, Tweener)
    FIELD(float, from) = 1;
    FIELD(float, to) = 1;
    static Ref<TweenAlpha> Begin(const Ref<GameObject>& object, float duration, float to);

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenColor : public Tweener {
    RECORD(TweenColor, Tweener)
    FIELD(Color, from);
    FIELD(Color, to);

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenWidth : public Tweener {
    RECORD(TweenWidth, Tweener)
    FIELD(int, from) = 100;
    FIELD(int, to) = 100;

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenHeight : public Tweener {
    RECORD(TweenHeight, Tweener)
    FIELD(int, from) = 100;
    FIELD(int, to) = 100;

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenFill : public Tweener {
    RECORD(TweenFill, Tweener)  // of a sprite
    FIELD(float, from) = 1;
    FIELD(float, to) = 1;

protected:
    void OnTween(float factor, bool finished) override;
};
class TweenSlider : public Tweener {
    RECORD(TweenSlider, Tweener)  // the value of a slider or bar
    FIELD(float, from) = 0;
    FIELD(float, to) = 1;

protected:
    void OnTween(float factor, bool finished) override;
};

// Plays all tweens of one group below a target and tells once when the last has ended.
class PlayTween : public Component {
    RECORD(PlayTween, Component)
    FIELD(Ref<GameObject>, tweenTarget);  // none: its own object
    FIELD(int, tweenGroup) = 0;
    FIELD(bool, includeChildren) = true;
    FIELD(bool, playWhenShown) = false;  // starts over whenever its object is activated
    FIELD(bool, hideWhenFinished) = false;
    CallbackList<> onFinished;

    void Play(bool forward = true);  // tweens that stand at that end start over, others go on

protected:
    void OnEnable() override;

private:
    friend class Tweens;
    void OneEnded(int ofRun);
    void Ended();
    int run = 0, waiting = 0;
};

// A value on its way that belongs to no component: a sound's volume, an object that flies off.
// The handle can be asked after the end too. It ends without a word when its target is destroyed.
class Motion : public Object {
public:
    static Ref<Motion> Start(const Ref<Object>& target, float from, float to, float seconds, Easing easing,
                             Callback<float> set, Callback<> end = {});
    // Moves an object to a place in the world.
    static Ref<Motion> MoveTo(const Ref<GameObject>& object, const Vector3& place, float seconds, Easing easing,
                              Callback<> end = {});

    bool Running() const { return running; }
    const Ref<Object>& Target() const { return target; }
    void Kill() { running = false; }  // stays where it is, calls nothing

private:
    friend class Tweens;
    void Advance(float seconds);
    Ref<Object> target;
    float from = 0, to = 0, seconds = 0, passed = 0;
    Easing easing = Easing::Linear;
    bool running = true, begun = false;
    Callback<float> set;
    Callback<> end;
};

}
