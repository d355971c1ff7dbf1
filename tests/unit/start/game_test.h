/*
 * A fixture that starts the game in a temporary folder, turns its frames by hand and clears it
 * away. Tests may call End and then Start to play a restart: the folder stays until the fixture
 * dies, so what was saved is still there.
 */
#pragma once
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include "engine/ui/touch.h"
#include "game/app/application_handler.h"
#include "game/player_data/current_hero.h"
#include "game/records/tutorial_data.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

using namespace app;
using namespace ui_services;
using player_data::UserData;

// The whole game without a window, from its first scene to the title that waits for a tap.
struct GameTest : testing::Test {
    GameTest() {
        SetClock(1'768'503'600);
        Screen::Resize(1280, 720);
        Start();
        EXPECT_TRUE(IsReady());
    }
    ~GameTest() override {
        End();
        Localization::SetCurrentLanguage("English");
    }
    static void Start() {
        Scenes::Load(0);
        Run(1);
    }
    static void SkipFirstDungeon() { Hero()->GetTutorialData()->AddTutorialComplete(0); }
    static void TapToPlay() {
        SkipFirstDungeon();
        Touches::Click(Scenes::Find("Picture"));
        Run(3);
    }
    static Ref<player_data::MainCharacterData> Hero() { return player_data::CurrentHero(); }
    static void End() {
        // A copy, as the list changes on the way; a root may also have gone with an earlier one.
        for (auto& root : std::vector(Scenes::Roots()))
            if (root) root->Destroy();
        Scenes::Close();
        // These outlive the scenes, and would carry tasks and listeners of the ended game into the
        // next.
        tasks.Clear();
        ApplicationHandler::onQuit.Clear();
        ApplicationHandler::onPause.Clear();
        ApplicationHandler::exception.Clear();
        Loop::Frame();  // what has ended is only dropped now
    }
    static void Run(double seconds) {
        // Whatever is left above zero gets a whole frame: Run(0.05) turns three.
        for (; seconds > 0; seconds -= 0.02) {
            Time::Advance(0.02);
            Loop::Frame();
        }
    }
    static bool IsReady() { return Scenes::Active() == "TitleScene" && Scenes::Find("Settings"); }
    // Null when no error is shown. The popup manager must already exist.
    static Ref<ErrorPopup> Error() {
        auto popups = Service::Get<PopupManager>();
        return popups->IsShowPopup<ErrorPopup>() ? popups->Cached<ErrorPopup>() : Ref<ErrorPopup>();
    }

    // Made before the constructor's body starts the game, and removed after the destructor's body
    // has ended it.
    TemporaryFolder folder;
};
