/*
 * Checks how a picture with transparency is won back from two shots of it, one on black and one on
 * white.
 */
#include "game/devtools/screen_shot_capture.h"
#include <gtest/gtest.h>

using devtools::ScreenShotCapture;

TEST(ScreenShot, SolidHalfSeenAndEmptyPixelsAreCutOut) {
    const ScreenShotCapture::Pixels onBlack{200, 10, 20, 255, 51, 0, 17, 255, 0, 0, 0, 255};
    const ScreenShotCapture::Pixels onWhite{200, 10, 20, 255, 255, 204, 221, 255, 255, 255, 255, 255};
    // The second pixel differs by 204 between the shots in each colour, which leaves an alpha of
    // 255 - 204 = 51. Its colours on black are then divided by 51/255, so 17 becomes 85.
    EXPECT_EQ(ScreenShotCapture::CutOut(onBlack, onWhite),
              (ScreenShotCapture::Pixels{200, 10, 20, 255, 255, 0, 85, 51, 0, 0, 0, 0}));
}
