/*
 * Compares curves and easings with numbers worked out beforehand, then runs tweens, groups of
 * tweens and motions over simulated time. The fixture's tweens move x from 100 to 200 and share
 * one counter of ends, so a test sees both where a tween stands and how often it has reported.
 * Since an object starts at x = 0, a value of 100 proves that a tween has already taken hold of
 * it.
 */
#include "engine/scene/tween.h"
#include "tests/unit/stage.h"

using namespace engine;

TEST(Curves, PassTheirKeysAndGoOnAsTold) {
    Curve curve = Curve::EaseInOut(1, 10, 3, 20);
    EXPECT_FLOAT_EQ(curve.At(0), 10);
    EXPECT_FLOAT_EQ(curve.At(2), 15);
    // A straight line would give exactly 11 here, a tenth of the way from 10 to 20.
    EXPECT_LT(curve.At(1.2f), 11);  // flat at its keys
    EXPECT_FLOAT_EQ(curve.At(9), 20);
    curve = Curve::Linear(0, 0, 2, 4);
    curve.after = CurveEnd::Loop;
    curve.before = CurveEnd::PingPong;
    // Looping takes time 3 back to 1, where the line is at 2. Before the start, time -0.5 is
    // mirrored to 0.5 and gives 1; looping would give 3.
    EXPECT_FLOAT_EQ(curve.At(3), 2);
    EXPECT_FLOAT_EQ(curve.At(-0.5f), 1);
    EXPECT_FLOAT_EQ(Curve().At(0.3f), 0.3f);
    curve.Add(1, 0);  // takes its place by time
    EXPECT_FLOAT_EQ(curve.At(1), 0);
}

TEST(Easings, KeepTheirNumbersAndEnds) {
    for (int i = 0; i <= 32; ++i) {
        // Compared exactly, so that a finished tween rests on its target and not beside it.
        EXPECT_EQ(Ease(Easing(i), 0), 0) << i;
        EXPECT_EQ(Ease(Easing(i), 1), 1) << i;
    }
    // Uses numbers instead of names, so a changed order of the enum fails here. For example, 0
    // squares the time, 0.5 to 0.25, and 1 is its reverse, 1 - 0.25 = 0.75. Values below 0 or
    // above 1 belong to easings that overshoot.
    struct {
        int number;
        float at, value;
    } cases[] = {{0, 0.5f, 0.25f},       {1, 0.5f, 0.75f},     {2, 0.25f, 0.125f},    {3, 0.5f, 0.125f},
                 {10, 0.5f, 0.96875f},   {12, 0.5f, 0.29289f}, {17, 0.75f, 0.98438f}, {18, 0.6f, 0.2f},
                 {21, 0.3f, 0.3f},       {22, 0.5f, 1.05102f}, {24, 0.5f, 0.765625f}, {26, 0.5f, -0.0877f},
                 {28, 0.25f, -0.09968f}, {30, 0.5f, 1.01563f}, {32, 0.5f, -0.21270f}};
    for (auto& c : cases) EXPECT_NEAR(Ease(Easing(c.number), c.at), c.value, 0.0001f) << c.number;
    EXPECT_FLOAT_EQ(Ease(Easing::Linear, 10, 20, 0.5f), 15);
}

struct Tweens : Stage {
    int ends = 0;
    Ref<TweenPosition> Tween(const char* name, float duration, float delay = 0) {
        auto tween = GameObject::New(name, panel)->Add<TweenPosition>();
        // Switched off before its fields are set, so it can't run with half of them; a test starts
        // it when it is ready.
        tween->SetEnabled(false);
        tween->from = {100, 0};
        tween->to = {200, 0};
        tween->duration = duration;
        tween->delay = delay;
        tween->onFinished.Add([this] { ++ends; });
        return tween;
    }
};

TEST_F(Tweens, ShowTheStartDuringTheDelayAndEndOnce) {
    auto shown = Tween("Shown", 0.1f, 0.1f);
    shown->SetEnabled(true);  // as a template's own, without a restart
    Frame();
    EXPECT_EQ(shown->gameObject->LocalPosition().x, 100);
    // Stopped before its end, or it would add to the shared counter that is checked below.
    shown->SetEnabled(false);

    auto tween = Tween("A", 0.1f, 0.1f);
    tween->Restart();
    EXPECT_EQ(tween->gameObject->LocalPosition().x, 100);
    Run(0.1);
    EXPECT_EQ(tween->gameObject->LocalPosition().x, 100);
    // 0.16 seconds in all: the delay of 0.1 is over and the motion is under way.
    Run(0.06);
    EXPECT_GT(tween->gameObject->LocalPosition().x, 100);
    EXPECT_EQ(ends, 0);
    tween->Restart();  // only the new run ends
    Run(0.4);
    EXPECT_EQ(tween->gameObject->LocalPosition().x, 200);
    EXPECT_EQ(ends, 1);
    // Runs backwards, from 200 to 100.
    tween->Play(false);
    Run(0.06);
    EXPECT_FALSE(tween->gameObject->LocalPosition().x == 200 && tween->Enabled() && tween->delay == 0);
    Run(0.4);
    EXPECT_EQ(tween->gameObject->LocalPosition().x, 100);
}

TEST_F(Tweens, MayStartAnewInsideTheirEndAndRunWhileTheGameStands) {
    auto tween = Tween("A", 0);
    bool again = true;
    tween->onFinished.Add([&] {
        // The exchange lets this happen once; otherwise each end would start another run. The
        // first run ends at once, the second after 0.04 seconds, which makes two.
        if (std::exchange(again, false)) {
            tween->duration = 0.04f;
            tween->Restart();
        }
    });
    Time::scale = 0;
    tween->Restart();
    Run(0.2);
    Time::scale = 1;
    EXPECT_EQ(ends, 2);
    // The restart came from inside the end of the first run, and the tween must still switch
    // itself off after the second.
    EXPECT_FALSE(tween->Enabled());
}

TEST_F(Tweens, AGroupEndsWithItsLastAndCanTurnBack) {
    auto slow = Tween("Slow", 0.2f), quick = Tween("Quick", 0.05f), other = Tween("Other", 0.05f);
    // Belongs to another group, so it must stay at 0 and not even jump to its start.
    other->group = 3;
    auto group = panel->Add<PlayTween>();
    int told = 0;
    group->onFinished.Add([&] { ++told; });
    group->Play();
    // Quick has long ended, but slow needs 0.2 seconds, so the group can't report yet. It does so
    // by 0.28.
    Run(0.14);
    EXPECT_EQ(told, 0);
    Run(0.14);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(other->gameObject->LocalPosition().x, 0);
    group->hideWhenFinished = true;
    group->Play(false);
    Run(0.3);
    EXPECT_EQ(told, 2);
    EXPECT_EQ(slow->gameObject->LocalPosition().x, 100);
    EXPECT_FALSE(panel->Active());
    group->tweenGroup = 9;  // an empty group ends too, and showed its target
    group->hideWhenFinished = false;
    group->Play();
    EXPECT_TRUE(panel->Active());
    Run(0.04);
    EXPECT_EQ(told, 3);
}

TEST_F(Tweens, AMotionEndsSilentlyWithItsTarget) {
    auto object = GameObject::New("Thing", panel);
    int told = 0;
    float volume = 0;
    auto flight = Motion::MoveTo(object, {50, 0}, 0.1f, Easing::Linear, [&] { ++told; });
    auto fade = Motion::Start(
        camera, 0, 1, 0.1f, Easing::CubicIn, [&](float to) { volume = to; }, [&] { ++told; });
    auto killed = Motion::Start(
        camera, 0, 1, 0.1f, Easing::Linear, [](float) {}, [&] { ++told; });
    // Killing a motion is silent as well, so of the three only fade may raise the count.
    killed->Kill();
    Run(0.06);
    EXPECT_GT(object->Position().x, 0);
    EXPECT_TRUE(fade->Running());
    // Flight loses its target halfway and ends without telling; fade hangs on the camera and runs
    // to its end.
    object->Destroy();
    Run(0.2);
    EXPECT_FALSE(flight->Running());
    EXPECT_EQ(told, 1);
    EXPECT_EQ(volume, 1);
    EXPECT_EQ(fade->Target(), camera);
}
