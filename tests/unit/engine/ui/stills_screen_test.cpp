#include "engine/scene/assets.h"
#include "engine/scene/tween.h"
#include "tests/unit/stage.h"

using namespace engine;

// What moves without end on a screen stands still below a dark popup, and then goes on from there.
TEST_F(Stage, DarknessStillsWhatLiesBelowIt) {
    camera->layers = int(Mask(Layer::UI));
    auto sway = [](const Ref<GameObject>& on, TweenStyle style) {
        auto tween = GameObject::New("Swaying", on)->Add<TweenPosition>();
        tween->to = {100, 0};
        tween->duration = 10;
        tween->style = style;
        return tween;
    };
    auto popup = NewPanel("Popup", 2);
    auto below = sway(panel, TweenStyle::PingPong), once = sway(panel, TweenStyle::Once),
         above = sway(popup, TweenStyle::PingPong);
    auto veil = Copy(Assets::Load<GameObject>("Theme/Cover"), popup)->Get<Sprite>();
    root->SetLayer(Layer::UI);
    auto moves = [&](const Ref<TweenPosition>& tween) {
        const float before = tween->Factor();
        Run(0.1);
        return tween->Factor() > before;
    };
    Run(0.3);  // it has become dark
    EXPECT_FALSE(moves(below));
    EXPECT_TRUE(moves(once));
    EXPECT_TRUE(moves(above));

    const float still = below->Factor();
    popup->SetActive(false);
    Frame();
    EXPECT_NEAR(below->Factor(), still, 0.003f);
    EXPECT_TRUE(moves(below));

    popup->SetActive(true);
    Run(0.3);
    EXPECT_FALSE(moves(below));
    veil->left.relative = 0.5f;  // beside it all lies in the light
    Run(0.1);
    EXPECT_TRUE(moves(below));
    veil->left.relative = 0;
    veil->color.a = 0.2f;
    Run(0.1);
    EXPECT_TRUE(moves(below));
}
