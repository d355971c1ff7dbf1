#include "game/ui_services/free_place.h"
#include "tests/unit/stage.h"

using namespace ui_services;

struct FreePlaces : Stage {};

TEST_F(FreePlaces, ANoticeKeepsOffTheBarsOfTheScreenButNotOffThoseOverFighters) {
    Box(panel, {}, 200, 20)->gameObject->Add<ProgressBar>();
    auto notice = GameObject::New("Notice", root);
    const Rect place{-100, -20, 200, 40};
    EXPECT_GE(std::abs(WayToFreePlace(place, notice)), 30);
    panel->tag = "Loose";
    EXPECT_EQ(WayToFreePlace(place, notice), 0);
}
