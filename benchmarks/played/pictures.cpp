#include "benchmarks/played.h"
#include "game/config/dungeon_config.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"

using namespace runner;

namespace {

double PictureOfScreen(const std::string& button) {
    EnterMainScreen();
    if (!button.empty()) Tap(Touchable(button));
    Pass(2);
    return ProcessorSecondsForAPicture();
}

double PictureOfPause() {
    EnterMainScreen();
    LoadDungeon(*config::Dungeons()->ParseNodeId("1_5_NORMAL"));
    WaitUntilLoaded();
    Pass(3);
    PressKey("Escape");
    Pass(1);
    return ProcessorSecondsForAPicture();
}

bool MeasurePictures() {
    for (std::string button : {"", "Setting", "Belongings/Bag", "Adventure"})
        RegisterPlayed("picture_of_main_screen/" + button, "level30", [button] { return PictureOfScreen(button); });
    RegisterPlayed("picture_of_pause", "level30", PictureOfPause);
    return true;
}
const bool pictures = MeasurePictures();

}
