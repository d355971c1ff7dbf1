/*
 * Drives the whole game from its start through the title to the main screen and checks what a
 * player would meet there. A test begins with a game that is already running, so one that needs
 * other files or settings calls End, changes them and calls Start. Control goes in through taps,
 * signals dispatched by hand and Run, which lets time pass; results are read from scenes, popups,
 * services and the hero's data. What is prepared before TapToPlay goes through the checks on the
 * way in, so the place of that call matters. Settings and asset files outlive a single start and
 * are put back by the tests that replace them.
 */
#include "engine/core/posted.h"
#include "engine/render/camera_blur.h"
#include "game/analytics/metric.h"
#include "game/app/build_config.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/tower_config.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/hero_commands.h"
#include "game/doors/last_places.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/tower_signals.h"
#include "game/doors/tower_utils.h"
#include "game/heroes/roster/name_popup.h"
#include "game/heroes/roster/roster.h"
#include "game/items/display/place_texts.h"
#include "game/lobby/main_scene_popup.h"
#include "game/lobby/setting_popup.h"
#include "game/lobby/world_map/death_penalty.h"
#include "game/outside/notification.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/player_data/day_change.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/records/preference_store.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"
#include "game/start/loading_scene.h"
#include "game/start/title_scene.h"
#include "game/tutorial/camera_blur.h"
#include "game/ui_services/change_language_popup.h"
#include "game/ui_services/diagnostics.h"
#include "game/ui_services/scene_loader.h"
#include "tests/unit/start/game_test.h"

using Saves = player_data::SaveAndLoadDataController;

TEST_F(GameTest, TheLoadingScreenIsWholeInItsFirstPicture) {
    Scenes::Load("LoadingScene");
    Run(0.02);
    // Only 0.02 seconds have passed, so a picture that faded in would still be below 1 here.
    EXPECT_EQ(Scenes::Find("LoadingScene/Container/Picture")->Get<Widget>()->FinalAlpha(), 1);
}

TEST_F(GameTest, AnErrorOnTheWayInLeavesTheTitleAlive) {
    auto hero = Service::Get<UserData>()->GetCurrentCharacterData();
    SkipFirstDungeon();
    // Without its map the hero can't enter the game, which brings up the error. The map is kept in
    // a local so that the same object can be put back for the second try.
    auto map = std::exchange(hero->worldMapData, nullptr);
    Touches::Click(Scenes::Find("Picture"));
    ASSERT_TRUE(Error());
    Touches::Click(Error()->btn_click);
    hero->worldMapData = map;
    // Locked on purpose: the way in has to open node 0 again, or the hero would have nowhere to
    // go.
    map->AddNode(0)->status = lobby::NodeStatus::LOCKED;
    // The second tap follows with no Run between, while the first may still be at work. Both
    // together must end on the main screen with no load left open.
    for (int taps = 0; taps < 2; ++taps) Touches::Click(Scenes::Find("Picture"));
    Run(3);
    EXPECT_TRUE(Service::Get<PopupManager>()->IsShowPopup<lobby::MainScenePopup>());
    EXPECT_EQ(map->AddNode(0)->status, lobby::NodeStatus::UNLOCKED);  // there is always a road to begin with
    EXPECT_FALSE(app::Session()->IsInLoadingScene());
}

TEST_F(GameTest, TheLevelOfItsFirstFloorOpensTheTowerOnce) {
    using player_data::PreferenceStore;
    TapToPlay();
    // The tower depends on a dungeon as well as on a level. The dungeon gets its star first, so
    // that the level alone decides below.
    Hero()->worldMapData->UpdateNodeProgress(lobby::FeatureUtils::GetMapUnlock(FeatureName::Tower).dungeonId,
                                             lobby::NodeStatus::ONE_STAR);
    auto isAnnouncedAt = [](int level) {
        // The flag is cleared before the signal, so a true can only come from this level up. For
        // level 5 the signal carries {4, 5}.
        PreferenceStore::SetBool(PreferenceStore::MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY, false);
        SignalManager::Get<player_data::CharacterLevelUpSignal>()->Dispatch({level - 1, level});
        return PreferenceStore::GetBool(PreferenceStore::MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY, false);
    };
    const int first = lobby::BloodyTowerUtils::GetLevelRequiredToUnlockFloor(1);
    EXPECT_FALSE(isAnnouncedAt(first - 1));
    EXPECT_TRUE(isAnnouncedAt(first));
    // By now the tower is open, and a further level must not announce it again. The three calls
    // build on each other and need this order.
    EXPECT_FALSE(isAnnouncedAt(first + 1));
    EXPECT_TRUE(Hero()->bloodyTowerProgressData->hasUnlock);
}

TEST_F(GameTest, TheLoadingScreenNeverStays) {
    std::string log;
    // The second callback is the one for failure and notes the path. An asset that can't be found
    // must not hold up the load it belongs to.
    auto missing = Make<LoadAssetRequest>(
        "No/Such", [](const Ref<Object>&) {}, [&](const std::string& path) { log += path; });
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Main"),
                                   .preloadSceneAssets = {missing},
                                   .onFinish = [&] { log += " done"; }});
    // Asked for while the first load is still under way, so it is turned down and its onFinish
    // isn't called. Otherwise the log would also hold "refused".
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Main"), .onFinish = [&] { log += " refused"; }});
    Run(1);
    // The order counts too: the missing asset is reported before the load says that it is done.
    EXPECT_EQ(log, "No/Such done");
    EXPECT_FALSE(app::Session()->IsInLoadingScene());

    // A lone brace is no complete JSON, so this scene fails while it is being loaded.
    Assets::Put("Scenes/Broken", ".template.json", "{");
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Broken")});
    Run(1);
    // Mended before the checks, because a failed ASSERT leaves the test at once and would leave
    // the broken template behind.
    Assets::Put("Scenes/Broken", ".template.json", "{}");
    ASSERT_TRUE(Error());
    // Closing the error has to lead back to a title that can be tapped, which IsReady confirms
    // half a second later.
    Touches::Click(Error()->btn_click);
    Run(0.5);
    EXPECT_TRUE(IsReady());

    // There is no template at all for this scene. The error is expected straight away, without a
    // Run.
    SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Nowhere")});
    EXPECT_TRUE(Error());
}

TEST_F(GameTest, NoTipIsReadTwiceInARow) {
    Scenes::Load("LoadingScene");
    Run(Time::step);
    auto screen = Scenes::First<start::LoadingSceneView>(true);
    // Tips that were drawn freely could differ by luck once or twice; sixty rounds make a repeat
    // very likely to show.
    for (int i = 0; i < 60; ++i) {
        // A copy, as EnableTip puts the next tip into the same label.
        const std::string before = screen->lb_tip->text;
        screen->EnableTip();
        ASSERT_NE(screen->lb_tip->text, before);
    }
}

// As when the account was loaded from the cloud, whose answer comes at any time.
TEST_F(GameTest, TheWayBackToTheTitleEndsALoad) {
    const auto leadBack = [] { SignalManager::Get<LoadTitleSceneSignal>()->Dispatch(); };
    // The way back is tried after 0 to 11 frames of the load, once called directly and once
    // through Post, which makes 24 loads cut off at different points.
    for (bool isAnswer : {false, true})
        for (int frames = 0; frames < 12; ++frames) {
            // This load doesn't take its loading screen away by itself, so it is the way back that
            // has to remove it.
            SceneLoader::Get()->LoadScene({.SceneLogic = Make<NormalScene>("Main"), .autoDestroyLoadingScene = false});
            for (int i = 0; i < frames; ++i) Run(Time::step);
            isAnswer ? Post(leadBack) : leadBack();
            Run(1);
            EXPECT_TRUE(IsReady()) << frames;
            EXPECT_FALSE(Scenes::First<LoadingScreen>(true)) << frames;
            // An ASSERT, since a load that is still open would turn down the one of the next round
            // and make its result worthless.
            ASSERT_FALSE(app::Session()->IsInLoadingScene()) << frames;
        }
}

TEST_F(GameTest, ANewDayReachesEveryHeroInSpiteOfAnError) {
    auto account = Service::Get<UserData>();
    player_data::UserDataUtils::CreateCharacter(account, 2, 1, player_data::CharacterCreationContext::Free);
    // The counters get values other than 0, so that a reset which didn't happen can be seen.
    for (auto& hero : account->MainCharacterCollectDatas) {
        hero->GetShopVendorData()->refreshCount = 3;
        hero->bloodyTowerProgressData->entryCount = 2;
        hero->videoTicket.SetupConfig(2, INT32_MAX);  // of a subscription that ended with the day
    }
    // The first hero now lacks a part that the new day works on. The error from it must stop
    // neither his other resets nor those of the second hero.
    account->MainCharacterCollectDatas[0]->duelArenaData = nullptr;
    SignalManager::Get<player_data::OnThroughNewDaySignal>()->Dispatch(account);
    // Makes sure that the loop below really looks at both heroes.
    ASSERT_EQ(account->MainCharacterCollectDatas.size(), 2u);
    for (auto& hero : account->MainCharacterCollectDatas) {
        EXPECT_EQ(hero->GetShopVendorData()->refreshCount, 0);
        EXPECT_EQ(hero->bloodyTowerProgressData->entryCount, 0);
        EXPECT_EQ(player_data::UserResourcesUtils::GetCurrentVideoTicket(*hero), 0);
    }
}

TEST_F(GameTest, AFullCalendarGivesWayToTheNextThoughTheGameIsNeverClosed) {
    TapToPlay();
    auto full = Hero()->GetDailyLoginData();
    // All 28 gifts are taken, so this calendar has nothing left to give.
    for (int gift = 1; gift <= 28; ++gift) full->ClaimReward(gift);
    full->lastTimeClaim = 0;  // on an earlier day
    full->datesOfGifts.clear();
    // The signal stands for midnight passing during play; there is no restart between the full
    // calendar and the next one.
    SignalManager::Get<player_data::OnThroughNewDaySignal>()->Dispatch(Service::Get<UserData>());
    // The hero now returns another calendar, while the full one is still held here for comparison:
    // after event 4 comes event 5.
    EXPECT_EQ(Hero()->GetDailyLoginData()->eventId, full->eventId + 1);
}

TEST_F(GameTest, AnotherHeroGoesOnWhereHeWasAndIsWarnedOfHell) {
    TapToPlay();
    auto other = player_data::UserDataUtils::CreateCharacter(Service::Get<UserData>(), 2, 1,
                                                             player_data::CharacterCreationContext::Free);
    // Both places are set to 3 for the hero played so far. They are kept outside the hero, so the
    // change of hero has to clear them.
    lobby::Places()->lastAdventureDungeonId = lobby::Places()->lastBloodyDungeonId = 3;
    app::OfPlay<lobby::HellWarning>()->isAccepted = true;
    SignalManager::Get<lobby::SelectCharacterSignal>()->Dispatch(other);
    EXPECT_EQ(Hero(), other);
    // The new hero has been nowhere yet, hence -1 and not the 3 of the other one.
    EXPECT_EQ(lobby::Places()->lastAdventureDungeonId, -1);
    EXPECT_EQ(lobby::Places()->lastBloodyDungeonId, -1);
    EXPECT_FALSE(app::OfPlay<lobby::HellWarning>()->isAccepted);
}

TEST_F(GameTest, TheValidationKeepsTheFirstDeviceAndOpensTheRoadBehindAVictory) {
    using lobby::NodeStatus;
    auto dungeons = config::Dungeons();
    // The last dungeon of map 1 and the first of map 2 are neighbours on the road, though they
    // belong to different maps.
    const int endOfMap = dungeons->GetDungeonIdOfLastDungeonOfMap(1, config::ScenarioDifficulty::NORMAL);
    const int nextMap = dungeons->GetDungeonIdOfFirstDungeonOfMap(2, config::ScenarioDifficulty::NORMAL);
    auto map = Hero()->worldMapData;
    map->AddNode(endOfMap)->status = NodeStatus::TWO_STAR;
    // The validation also has to get past a node with so odd an id without failing the way in.
    map->AddNode(987654)->status = NodeStatus::THREE_STAR;
    // Set before the way in, so the validation meets a device that is already named and must leave
    // it.
    Hero()->deviceId = "first";
    TapToPlay();
    EXPECT_EQ(Hero()->deviceId, "first");
    EXPECT_EQ(map->GetNodeProgress(nextMap)->status, NodeStatus::UNLOCKED);
    // Two stars at the end of map 1 open one step and no more: the dungeon after the next stays
    // locked.
    EXPECT_EQ(map->GetNodeProgress(nextMap + 1)->status, NodeStatus::LOCKED);
}

TEST_F(GameTest, TheValidationTakesOverWhatOlderSavesOnlyCounted) {
    auto bank = Hero()->GetPiggyBankData(shop::PiggyBankType::SOUL);
    bank->hasInit = true;
    // The older field. Its 300 must turn up in GetSavedValue, and the field must drop to 0 so that
    // the sum can't be taken over twice.
    bank->soulSaved = 300;
    auto calendar = Make<live::DailyLoginData>();
    // A mere count doesn't say which days were claimed; 2 is taken to mean days 1 and 2.
    calendar->receivedGiftCount = 2;
    Hero()->AddNewDailyLoginData(calendar);
    TapToPlay();
    EXPECT_EQ(std::pair(bank->soulSaved, bank->GetSavedValue()), std::pair(0, 300));
    EXPECT_EQ(calendar->GetListDayClaimedReward(), (std::vector{1, 2}));
}

TEST_F(GameTest, ASaveThatFailsTheValidationGivesWayToItsBackup) {
    auto account = Service::Get<UserData>();
    SkipFirstDungeon();
    Hero()->displayName = "Sound";
    // Two texts are made of the same account. They differ only in what is changed between them:
    // the name, by which they are told apart later, and the group.
    const std::string sound = Saves::ToText(account);
    Hero()->displayName = "Strange";
    Hero()->groupId = 9;
    const std::string strange = Saves::ToText(account);
    // The game has to be down while its files are exchanged, and Start then reads the new ones.
    End();
    files::Write(Saves::FilePath2(), strange);
    // The first backup is as bad as the save itself, so the search has to go on to the second.
    files::Write(Saves::BackupPath(0), strange);
    files::Write(Saves::BackupPath(1), sound);
    Start();
    // Starting alone must not push out or overwrite the sound backup, as it is needed only when
    // the validation fails on the way in.
    EXPECT_EQ(files::Read(Saves::BackupPath(1)), sound);
    TapToPlay();
    EXPECT_EQ(Scenes::Active(), "Main");
    EXPECT_EQ(Hero()->displayName, "Sound");
    // The refused save is set aside under another name with its content unchanged, so nothing of
    // it is lost.
    EXPECT_EQ(files::Read(Saves::FilePath2() + ".unreadable1"), strange);
    // A fresh controller reads from the disk, which shows that the sound hero was stored there and
    // not merely put into memory.
    EXPECT_EQ(Make<Saves>()->LoadUserData()->GetCurrentCharacterData()->displayName, "Sound");
}

TEST_F(GameTest, AFolderOutOfReachStopsTheStartAndAFailedSaveIsShown) {
    // A plain file takes the name "data", so what has to be saved in a folder of that name can't
    // be written.
    files::Write(folder.path + "/data", "in the way");
    TapToPlay();
    ASSERT_TRUE(Error());
    EXPECT_EQ(Error()->lb_content->text, LocalizationText::GetString("ERROR_WHEN_SAVE"));
    End();
    // The obstacle is still there. This time the start itself has to stop, with a popup and
    // without any UserData that play could go on with.
    Start();
    EXPECT_TRUE(Service::Get<PopupManager>()->IsShowPopup<ConfirmPopup>());
    EXPECT_FALSE(Service::IsSet<UserData>());
}

TEST_F(GameTest, WithoutItsTablesTheGameTellsThePlayerToInstallItAgain) {
    for (std::string table : {"Config/GameConfigConstant", "Config/VersionConstant", "Config/DungeonConfig"}) {
        const std::string shipped = Assets::Load<TextAsset>(table)->text;
        GameTest::End();
        // Half of the text is left, so the table is there but can't be read as JSON.
        Assets::Put(table, ".json", shipped.substr(0, shipped.size() / 2));
        Start();
        // Put back before the checks for the same reason as above: a failed ASSERT would leave the
        // cut table to the tests that follow.
        Assets::Put(table, ".json", shipped);
        EXPECT_FALSE(IsReady());
        ASSERT_TRUE(Error()) << table;
        EXPECT_EQ(Error()->lb_content->text, LocalizationText::GetString("GAME_FILES_MISSING"));
    }
}

TEST_F(GameTest, TheLanguageStaysUnlessOneWasSaved) {
    // Saves a language, goes back to the title, where the saved one is applied, and returns what
    // is then in use.
    auto visitTitleWith = [](const char* saved) {
        Preferences::SetString(player_data::PreferenceStore::CACHE_CHANGE_LANGUAGE, saved);
        SignalManager::Get<LoadTitleSceneSignal>()->Dispatch();
        Run(0.5);
        return Localization::CurrentLanguage();
    };
    EXPECT_EQ(visitTitleWith("Vietnamese (Vietnam)"), "Vietnamese");
    // A name that isn't offered changes nothing. The result is the language of the call before, so
    // these calls depend on their order.
    EXPECT_EQ(visitTitleWith("Elvish"), "Vietnamese");
    EXPECT_EQ(visitTitleWith(""), "Vietnamese");

    TapToPlay();
    SignalManager::Get<ShowChangeLanguagePopupSignal>()->Dispatch();
    // The saved choice now differs from the language in use. Leaving the popup must therefore ask
    // the player first.
    Preferences::SetString(player_data::PreferenceStore::CACHE_CHANGE_LANGUAGE, "English");
    auto popups = Service::Get<PopupManager>();
    popups->Cached<ChangeLanguagePopup>()->ExecuteBack();
    EXPECT_TRUE(popups->IsShowPopup<ConfirmPopup>());
}

TEST_F(GameTest, TheLogSwitchesAct) {
    DebugLogOptions::instance->enableAllForDevelopmentBuild = false;
    // DoApply carries the switches over to the log. Information goes quiet, while errors must
    // still get through.
    DebugLogOptions::instance->DoApply();
    EXPECT_FALSE(LogStream::Enabled(LogLevel::Information));
    EXPECT_TRUE(LogStream::Enabled(LogLevel::Error));
}

TEST_F(GameTest, ADevelopersBuildIsSetUpInItsFirstScene) {
    End();
    Assets::Put("Scenes/DevScene", ".template.json", "{}");
    // The build setting is shared by the whole process, so it is set for this one Start and taken
    // back before anything is checked.
    Assets::Settings<BuildConfig>()->isBuildDev = true;
    Start();
    Assets::Settings<BuildConfig>()->isBuildDev = false;
    EXPECT_EQ(Scenes::Active(), "DevScene");
    EXPECT_TRUE(Service::IsSet<UserData>());
}

TEST_F(GameTest, TheStartOfPlayIsReported) {
    End();
    std::vector<std::string> events;
    // Added between End and Start, or the events sent during the start would be missed.
    services::Sender::onSend.Add([&](const std::string& name, const services::CustomEventData& data) {
        // Only the start of play is compared with its data; for the others the name is enough.
        events.push_back(name + (name == "General.StartGame" ? data.Json() : ""));
    });
    Start();
    TapToPlay();
    SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch();
    // The handler holds a reference to the local list, so it has to go before the test returns.
    services::Sender::onSend.Clear();
    EXPECT_EQ(events, (std::vector<std::string>{
                          "General.InitData", "PlayerProgression.LevelUp", "PlayerProgression.UnlockDungeonNode",
                          R"(General.StartGame{"heroName":"Max","level":"Level_1","playingTime":0.0,"source":"Icon"})",
                          "General.EnterMainScene"}));
}

TEST_F(GameTest, TheMainScreenNamesNoPlaceThatOnlyAnotherHeroHasReached) {
    TapToPlay();
    auto dungeons = config::Dungeons();
    // Map 2 is noted as the last place, but this hero hasn't got beyond map 1. The label has to go
    // by the hero's own progress.
    lobby::Places()->lastAdventureDungeonId = dungeons->GetDungeonInfo(2, 1, config::ScenarioDifficulty::NORMAL)->id;
    SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch();
    EXPECT_EQ(Service::Get<PopupManager>()->Cached<lobby::MainScenePopup>()->lb_place->text,
              items::Utils::GetMapName(*dungeons->GetMapInfo(1)));
}

TEST_F(GameTest, HeroesOfTheAccountPlayedBeforeGiveNoSoulLink) {
    constexpr int unowned = 4;
    // Made without an account, so this hero gives his power to the soul link but belongs to nobody
    // here.
    Service::Get<lobby::SoulLinkDataManager>()->UpdateCharacterStatus(
        player_data::UserDataUtils::CreateCharacter(unowned, 1, player_data::CharacterCreationContext::Demo));
    // Power is 0 or more at this point; only then does the -1 after the way in prove that the
    // entry was cleared.
    ASSERT_GE(Service::Get<lobby::SoulLinkDataManager>()->GetCharacterStatus(unowned).power, 0);
    TapToPlay();
    EXPECT_EQ(Service::Get<lobby::SoulLinkDataManager>()->GetCharacterStatus(unowned).power, -1);
}

TEST_F(GameTest, TheTowerOpensOnNoFloorThatOnlyAnotherHeroHasReached) {
    TapToPlay();
    auto tower = lobby::BloodyTowerUtils::GetBloodyTowerConfig();
    // A reference, so the correction made by the popup shows up in it: floor 5 goes in and floor 1
    // comes out.
    int& chosen = lobby::Places()->lastBloodyDungeonId;
    chosen = tower->GetBloodyTowerFloorInfo(5)->id;
    SignalManager::Get<lobby::ShowBloodyTowerPopupSignal>()->Dispatch();
    Run(0.1);
    EXPECT_EQ(chosen, tower->GetBloodyTowerFloorInfo(1)->id);
}

TEST_F(GameTest, TheDiceOffersOtherNamesWithinOneSecond) {
    TapToPlay();
    SignalManager::Get<lobby::ShowChangeDisplayNamePopupSignal>()->Dispatch({});
    auto popup = Service::Get<PopupManager>()->Cached<lobby::ChangeDisplayNamePopup>();
    std::set<std::string> names;
    // The five taps follow at once. Names drawn from a clock of whole seconds would all be the
    // same and leave one entry in the set.
    for (int tap = 0; tap < 5; ++tap) {
        Touches::Click(popup->btn_dice);
        names.insert(popup->input->text);
    }
    // Two different names are enough, as a fair draw may repeat some.
    EXPECT_GT(names.size(), 1u);
}

TEST_F(GameTest, TheSwitchForRemindersCountsAtOnce) {
    TapToPlay();
    SignalManager::Get<lobby::ShowSettingPopupSignal>()->Dispatch({});
    auto& posted = Service::Get<UserData>()->notificationData->idsOfNotificationInUsed;
    // Reminders are on at first, so the first click turns them off and the second turns them on
    // again.
    for (const bool isOn : {false, true}) {
        // Ids left from before would pass for newly posted reminders.
        posted.clear();
        Touches::Click(Service::Get<PopupManager>()->Cached<lobby::SettingPopup>()->btn_noti);
        Service::Get<services::Notification>()->End();
        EXPECT_EQ(!posted.empty(), isOn);
    }
}

TEST_F(GameTest, ALoginOnTheTitleLeadsIntoTheGameAndAFailedOneDoesNot) {
    using namespace player_data;
    auto title = Scenes::First<start::TitleSceneView>();
    Touches::Click(title->btn_loginGuest);
    EXPECT_TRUE(Service::Get<PopupManager>()->IsShowPopup<ConfirmWithTitlePopup>());  // a guest can lose his account
    // The answer of the login is given by hand. Its text must reach the player as it is, and no
    // load may begin.
    SignalManager::Get<LoginGameErrorSignal>()->Dispatch("no such account");
    ASSERT_TRUE(Error());
    EXPECT_EQ(Error()->lb_content->text, "no such account");
    EXPECT_FALSE(app::Session()->IsInLoadingScene());
    // With the first dungeon behind him the hero is led to "Main" after the login.
    SkipFirstDungeon();
    SignalManager::Get<LoginGameSuccessSignal>()->Dispatch();
    Run(3);
    EXPECT_EQ(Scenes::Active(), "Main");
}

TEST_F(GameTest, ThePlaceBehindTheScreensCanBeBlurred) {
    TapToPlay();
    const auto& cameras = app::Session()->GetCameras();
    ASSERT_EQ(cameras.size(), 1u);
    // Both directions are tried on the same camera: the blur is switched on and then off again.
    for (bool on : {true, false}) {
        SignalManager::Get<tutorial::TutorialCameraBlurSignal>()->Dispatch(on);
        EXPECT_EQ(cameras[0]->Get<CameraBlur>()->ActiveAndEnabled(), on);
    }
}
