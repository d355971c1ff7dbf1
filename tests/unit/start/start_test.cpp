#include "engine/scene/loop.h"
#include "engine/ui/touch.h"
#include "game/app/application_handler.h"
#include "game/app/signals.h"
#include "game/app/game_static_data.h"
#include "game/ui_services/scene_loader.h"
#include "game/lobby/main_scene_popup.h"
#include "game/player_data/day_change.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "tests/unit/temporary_folder.h"
#include "game/records/progress_data.h"
#include "game/records/bought_data.h"
#include <gtest/gtest.h>

using namespace app;
using namespace ui_services;
using player_data::UserData;

// The whole game without a window, from its first scene to the title that waits for a tap.
struct GameTest : testing::Test {
    GameTest() {
        SetClock(1'768'503'600);
        Screen::Resize(1280, 720);
        Scenes::Load(0);
        Run(1);
        EXPECT_TRUE(IsReady());
    }
    ~GameTest() override {
        for (auto& root : std::vector(Scenes::Roots()))
            if (root) root->Destroy();
        Scenes::Close();
        tasks.Clear();
        ApplicationHandler::onQuit.Clear();
        ApplicationHandler::onPause.Clear();
    }
    static void Run(double seconds) {
        for (; seconds > 0; seconds -= 0.02) {
            Time::Advance(0.02);
            Loop::Frame();
        }
    }
    static bool IsReady() { return Scenes::Active() == "TitleScene" && Scenes::Find("Settings"); }
    static Ref<ErrorPopup> Error() {
        auto popups = Service::Get<PopupManager>();
        return popups->IsShowPopup<ErrorPopup>() ? popups->Cached<ErrorPopup>() : Ref<ErrorPopup>();
    }

    TemporaryFolder folder;
};

TEST_F(GameTest, AnErrorOnTheWayInLeavesTheTitleAlive) {
    auto hero = Service::Get<UserData>()->GetCurrentCharacterData();
    auto map = std::exchange(hero->worldMapData, nullptr);
    Touches::Click(Scenes::Find("Picture"));
    ASSERT_TRUE(Error());
    Touches::Click(Error()->btn_click);
    hero->worldMapData = map;
    map->AddNode(0)->status = lobby::NodeStatus::LOCKED;
    for (int taps = 0; taps < 2; ++taps) Touches::Click(Scenes::Find("Picture"));
    Run(3);
    EXPECT_TRUE(Service::Get<PopupManager>()->IsShowPopup<lobby::MainScenePopup>());
    EXPECT_EQ(map->AddNode(0)->status, lobby::NodeStatus::UNLOCKED);  // there is always a road to begin with
    EXPECT_FALSE(Service::Get<GameStaticData>()->IsInLoadingScene());
}

TEST_F(GameTest, TheLoadingScreenNeverStays) {
    std::string log;
    auto missing = Make<LoadAssetRequest>(
        "No/Such", [](const Ref<Object>&) {}, [&](const std::string& path) { log += path; });
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Main"),
                                   .preloadSceneAssets = {missing},
                                   .onFinish = [&] { log += " done"; }});
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Main"), .onFinish = [&] { log += " refused"; }});
    Run(1);
    EXPECT_EQ(log, "No/Such done");
    EXPECT_FALSE(Service::Get<GameStaticData>()->IsInLoadingScene());

    Assets::Put("Scenes/Broken", ".template.json", "{");
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Broken")});
    Run(1);
    Assets::Put("Scenes/Broken", ".template.json", "{}");
    ASSERT_TRUE(Error());
    Touches::Click(Error()->btn_click);
    Run(0.5);
    EXPECT_TRUE(IsReady());
}

TEST_F(GameTest, ANewDayReachesEveryHeroInSpiteOfAnError) {
    auto account = Service::Get<UserData>();
    player_data::UserDataUtils::CreateCharacter(account, 2, 1, player_data::CharacterCreationContext::Free);
    for (auto& hero : account->MainCharacterCollectDatas) {
        hero->GetShopVendorData()->refreshCount = 3;
        hero->bloodyTowerProgressData->entryCount = 2;
    }
    account->MainCharacterCollectDatas[0]->duelArenaData = nullptr;
    SignalManager::Get<player_data::OnThroughNewDaySignal>()->Dispatch(account);
    ASSERT_EQ(account->MainCharacterCollectDatas.size(), 2u);
    for (auto& hero : account->MainCharacterCollectDatas) {
        EXPECT_EQ(hero->GetShopVendorData()->refreshCount, 0);
        EXPECT_EQ(hero->bloodyTowerProgressData->entryCount, 0);
    }
}
