/*
 * Resizes the screen and checks that a camera and a panel both react to a notch.
 */
#include "game/ui_services/safe_area.h"
#include "tests/unit/stage.h"

using ui_services::SafeAreaController;
using ui_services::SafeAreaMode;

struct SafeArea : Stage {};

TEST_F(SafeArea, OnlyScreensWithANotchLoseTheirSides) {
    auto onCamera = camera->gameObject->Add<SafeAreaController>();
    onCamera->mode = SafeAreaMode::Camera;
    auto onPanel = panel->Add<SafeAreaController>();
    // One row less changes the shape from 2.165 to just 2.167, yet the second size must count as
    // having no notch.
    for (int height : {1125, 1124}) {
        engine::Screen::Resize(2436, height);
        onCamera->ExecuteScale();
        onPanel->ExecuteScale();
        const bool hasNotch = height == 1125;
        EXPECT_EQ(camera->viewport.x, hasNotch ? 0.05f : 0);
        EXPECT_EQ(panel->Get<engine::Panel>()->clipping,
                  hasNotch ? engine::Clipping::KeepInside : engine::Clipping::None);
    }
}
