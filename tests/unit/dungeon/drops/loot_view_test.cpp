/*
 * Checks that loot is drawn above order zero while it leaps out and again once called, but below
 * zero while it lies still.
 */
#include "game/dungeon/drops/loot_view.h"
#include "engine/render/world_renderers.h"
#include "tests/unit/stage.h"

namespace dungeon {
namespace {

struct Loot : Stage {};

TEST_F(Loot, LiesBehindTheLivingAndFliesBeforeThem) {
    const auto loot = GameObject::New("loot");
    const auto icon = GameObject::New("icon", loot)->Add<SpriteRenderer>();
    // Starts above zero, so a negative order later can only come from the view.
    icon->drawOrder = 6;
    const auto view = loot->Add<LootView>();
    const auto pass = [&](float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) view->Step(0.1f, {5, 0, 0});
    };
    view->LeapOut({0, 1, 0}, {1, 0, 0}, [] {});
    pass(0.2f);
    EXPECT_GT(icon->drawOrder, 0);
    pass(1);
    EXPECT_LT(icon->drawOrder, 0);
    view->Call(0);
    pass(0.2f);
    EXPECT_GT(icon->drawOrder, 0);
}

}
}
