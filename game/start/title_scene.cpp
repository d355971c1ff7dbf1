#include "game/start/title_scene.h"
#include "engine/scene/assets.h"
#include "engine/io/device.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/mediator_of.h"
#include "engine/scene/scenes.h"
#include "game/config/dungeon_config.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/lobby/heroes/roster.h"
#include "game/shop/ads/ad_controller.h"
#include "game/app/coroutiner.h"
#include "game/ui_services/diagnostics.h"
#include "game/start/entry_context.h"
#include "game/app/game_static_data.h"
#include "game/ui_services/scene_loader.h"
#include "game/app/service.h"
#include "game/player_data/validation.h"
#include "game/services/promotion_commands.h"
#include "game/config/game_constants.h"
#include "game/config/remote/config_files.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/start/config_check.h"
#include "game/items/rewards/popup_notify.h"
#include "game/live/event_utilities.h"
#include "game/lobby/main_scene_entry.h"
#include "game/lobby/main_scene_popup.h"
#include "game/lobby/setting_popup.h"
#include "game/config/dungeons/arena_config.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/records/preference_store.h"
#include "game/player_data/user_data_utils.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/common_popups.h"
#include "game/app/localization.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/video.h"
#include "game/app/feature.h"
#include "game/player_data/save_controller.h"
#include "game/start/start_up.h"

namespace start {

using namespace player_data;
using namespace ui_services;

namespace {

Registered<TitleSceneView, TitleSceneProgressbarView> views;

class TitleSceneProgressbarMediator : public MediatorOf<TitleSceneProgressbarView> {
    RECORD(TitleSceneProgressbarMediator, Mediator)
    Inject<CheckRemoteConfigVersionSignal> checkConfig;
    bool showVideo = false;

    void OnRegister() override {
        Listen<FinishCheckConfigSignal>(this, &TitleSceneProgressbarMediator::Hide);
        Listen<FinishDownloadDynamicAssetSignal>(this, &TitleSceneProgressbarMediator::FinishAssets);
        Listen<ShowConfigDownloadingProgressSignal>(this, &TitleSceneProgressbarMediator::ShowConfig);
        Listen<DownloadDynamicAssetProgressSignal>(this, &TitleSceneProgressbarMediator::ShowAssets);
        if (Service::Get<GameStaticData>()->hasCheckConfig) Hide();
        else checkConfig->Dispatch();
    }
    void Hide() { view->Hide(); }
    void ShowConfig(const std::string& version, const std::string& name, int percent) {
        view->onDownloadConfig();
        view->Show(percent, LocalizationText::GetString("DOWNLOAD_CONFIG_TEXT") + ": " + version + ": " + name);
    }
    void FinishAssets() {
        if (std::exchange(showVideo, false)) {
            SignalManager::Get<HideStreamVideoProgressTextSignal>()->Dispatch();
            SignalManager::Get<HideStreamVideoPopupSignal>()->Dispatch();
        }
        Hide();
        view->onFinish();
    }
    // The story passes the time.
    void ShowAssets(float progress) {
        if (!std::exchange(showVideo, true)) {
            SignalManager::Get<ShowStreamVideoPopupSignal>()->Dispatch({.filePathInStreamingAssets = "VideoClip/Story1",
                                                                        .onFinish = {},
                                                                        .loop = true,
                                                                        .autoHideOnfinish = false});
        }
        SignalManager::Get<ShowStreamVideoProgressTextSignal>()->Dispatch(progress);
    }
};

// ---- From the check of the tables to the tap

class FinishCheckConfigCmd : public Command {
    Inject<OnFinishCheckConfigSignal> next;
    void Execute() override {
        Service::Get<GameStaticData>()->hasCheckConfig = true;
        next->Dispatch();
        if (auto ads = shop::AdController::Instantiate())
            ads->AdjustMediationVideoRewardHitRate(
                float(config::GetConfig<config::GameConfigConstant>()->config.videoAdRewardHitRate));
        auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
        Service::Get<AutoSaveCloudManager>()->UpdateTimeDelaySave(float(constants.intervalAutoSaveToCloud),
                                                                  float(constants.intervalSaveToCloud));
        const auto& arena = online::ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig();
        Service::Get<online::AutoSaveArenaCharacterData>()->UpdateCooldown(arena.cooldownSaveData);
        Service::Get<online::ArenaLeaderBoardCacheData>()->UpdateCooldown(arena.cooldownRefreshLeaderboard);
        Service::Get<online::AutoSaveRaidCharacterData>()->UpdateCooldown(
            online::RaidUtils::GetConstants().cooldownSaveData);
        Service::Get<online::RaidLeaderboardCacheData>()->UpdateCooldown(
            online::RaidUtils::GetConstants().cooldownRefreshLeaderboard);
    }
};

class InitDynamicAssetsCmd : public Command {
    Inject<FinishDownloadDynamicAssetSignal> finish;
    void Execute() override {
        Retain();
        Service::Get<GameStaticData>()->loadAssetControlLogic->LoadAssets({this, &InitDynamicAssetsCmd::Finish});
    }
    void Finish() {
        finish->Dispatch();
        Release();
    }
};

class LoadCachedFirebaseGameConfigCmd : public Command {
    void Execute() override { config::LoadCachedCloudTables(); }
};

class FinishInitGameSystemCmd : public Command {
    Inject<FinishPrepareToLoginSignal> finish;
    void Execute() override {
        finish->Dispatch();
        LogRoutineError("finish");
    }
};

class InitSettingCmd : public Command {
    void Execute() override {
        auto sound = Service::Get<SoundManager>();
        sound->MuteMusic(Preferences::GetBool(PreferenceStore::MUTE_MUSIC));
        sound->MuteSound(Preferences::GetBool(PreferenceStore::MUTE_SOUND));
        if (HUDFPS::instance) HUDFPS::instance->Enable = Preferences::GetBool(PreferenceStore::FPS);
        Localization::ApplyChangeLanguage(Preferences::GetString(PreferenceStore::CACHE_CHANGE_LANGUAGE));
    }
};

class CheckAndInitLanguageCmd : public Command {
    void Execute() override {
        auto& heroes = Service::Get<UserData>()->MainCharacterCollectDatas;
        bool isGuest = heroes.empty() || heroes[0]->displayName == "Guest";
        if (!isGuest || Preferences::GetBool(PreferenceStore::HAS_INIT_LANGUAGE) ||
            !config::GetConfig<config::GameConfigConstant>()->config.enableSelectLanguageWhenInit)
            return;
        Localization::ApplyChangeLanguage(device::Language());
        Preferences::SetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, Localization::CurrentLanguage());
        Preferences::SetBool(PreferenceStore::HAS_INIT_LANGUAGE, true);
    }
};

// ---- Into the game, and back to the title

class TapToPlayCmd : public Command {
    Inject<ValidateUserDataSignal> validate;
    Inject<lobby::CheckAndLoadMainSceneSignal> loadMainScene;
    Inject<lobby::ShowMainScenePopupSignal> showMainScene;
    void Execute() override {
        ValidateOrFallBack();
        Service::Get<items::PopupNotifyManager>()->Setup();
        Service::Get<live::LoginTriggerEventManager>()->ClearCache();
        Service::Get<GameStaticData>()->enableAutoSave = true;
        if (!Service::Get<tutorial::TutorialManager>()->IsCompleteFirstDungeon()) return EnterFirstDungeon();
        loadMainScene->Dispatch(
            false, [show = showMainScene.Get()] { show->Dispatch(); }, 0);
    }

    static void EnterFirstDungeon() {
        auto first = config::GetConfig<config::DungeonConfig>()->GetTutorialDungeon();
        auto standIn = player_data::UserDataUtils::GetTutorialMainCharacterData();
        app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(
            Make<dungeon::AdventureModeLogic>(first, standIn));
    }

    void ValidateOrFallBack() {
        const auto account = Service::Get<UserData>();
        try {
            validate->Dispatch(account);
        } catch (const std::exception& error) {
            if (!TakeABackup(account)) throw;
            LogException(error, "the newest save failed its validation");
        }
    }

    bool TakeABackup(const Ref<UserData>& failed) {
        bool found = false;
        try {
            found = Service::Get<SaveAndLoadDataController>()->FallBack([&](const Ref<UserData>& older) {
                ReplaceAccount(older);
                validate->Dispatch(older);
            });
        } catch (const std::exception& error) {
            LogException(error, "reading a backup");
        }
        if (!found) ReplaceAccount(failed);
        return found;
    }
};

class LoadTitleSceneCmd : public Command {
    void Execute() override {
        VORNCoroutiner::StopAllCoroutine();
        SceneLoader::EndSoundAndPace();
        Scenes::Load("TitleScene");
    }
};

class LoadStartSceneCmd : public Command {
    Inject<LoadTitleSceneSignal> loadTitle;
    void Execute() override { loadTitle->Dispatch(); }
};

class ScaleGameTimeCmd : public Command {
    Inject<float> scale;
    void Execute() override { ui_services::GameTimeScale::Set(scale); }
};

}

// ---- The title

void TitleSceneView::OnCreate() {
    if (auto data = Service::Get<GameStaticData>()) data->enableAutoSave = false;
    else SpeakThePlayersLanguage();
    OnClick(clickArea).Add(this, &TitleSceneView::TapToPlay);
    OnClick(btn_setting).Add(this, [] { SignalManager::Get<lobby::ShowSettingPopupSignal>()->Dispatch({}); });
    OfferLogins();
    textLoadingControl = TextLoading(lb_text, LocalizationText::GetString("INIT_GAME_TEXT"));
}
// For the first words only. Once the account is known, the rules of the start choose the language.
void TitleSceneView::SpeakThePlayersLanguage() {
    languageBefore = Localization::CurrentLanguage();
    Localization::ApplyChangeLanguage(
        Preferences::GetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, device::Language()));
}
void TitleSceneView::OnEnable() {
    View::OnEnable();
    StartTask(Begin());
}
Routine TitleSceneView::Begin() {
    co_yield NextFrame{};  // the picture shows first
    if (Service::IsSet<GameStaticData>() && Service::Get<GameStaticData>()->hasStartInit) Ready();
    else GameInitController::Init({this, &TitleSceneView::FinishSetup});
}
void TitleSceneView::FinishSetup() {
    SignalManager::Get<FinishPrepareToLoginSignal>()->Add(this, &TitleSceneView::Ready);
    SignalManager::Get<LoginGameSuccessSignal>()->Add(this, &TitleSceneView::FinishLogin);
    SignalManager::Get<LoginGameErrorSignal>()->Add(this, &TitleSceneView::TellLoginError);
    Service::Get<GameStaticData>()->hasStartInit = true;
    auto bar = Utils::AddChild("GUIPrefabsLocal/TitleSceneProgressbarView", gameObject);
    auto progress = bar->Get<TitleSceneProgressbarView>();
    progress->onFinish = {this, [this] { lb_text->gameObject->SetActive(true); }};
    progress->onDownloadConfig = {this, [this] { lb_text->gameObject->SetActive(false); }};
}
void TitleSceneView::OnFrame() {
    if (!finishInit) textLoadingControl.Update(Time::Delta());
}

void TitleSceneView::Ready() {
    finishInit = true;
    Localization::SetCurrentLanguage(languageBefore);
    auto data = Service::Get<GameStaticData>();
    data->SetCurrentScene("TitleScene");
    data->hasEnterMainScene = false;
    auto sound = Service::Get<SoundManager>();
    sound->ClearCacheBgmAndAmbience();
    SignalManager::Get<FinishLoadTitleSceneSignal>()->Dispatch();
    sound->playMusic(MusicScene::MAIN);
    Localization::onChanged.Add(this, &TitleSceneView::ShowTapToPlay);
    TweenAlpha->SetEnabled(true);
    btn_setting->SetActive(true);
    ShowTapToPlay();
    SignalManager::Get<CheckAndInitLanguageSignal>()->Dispatch();
}
void TitleSceneView::ShowTapToPlay() { lb_text->text = LocalizationText::GetString("TAP_TO_PLAY"); }

void TitleSceneView::TapToPlay() {
    Preferences::SetString("challenge_map_lock_type", "1,1,1,1");
    Preferences::SetString("mmp", "434,126,25");
    Preferences::SetString("daily_claim_mode", "1,1,1,1");
    Preferences::SetInt("dc_max_entry", 2);
    if (!finishInit || std::exchange(hasStartTapToplay, true)) return;
    try {
        if (Service::Get<UserData>()->GetCurrentCharacterData()) SignalManager::Get<TapToPlaySignal>()->Dispatch();
        else SignalManager::Get<lobby::LoadCharacerSelectionScreenSignal>()->Dispatch();
    } catch (const std::exception& error) {
        LogException(error, "the start of play");
        hasStartTapToplay = false;
        SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
            {LocalizationText::GetString("ERROR_WHEN_INIT_GAME"), LocalizationText::BTN_CLOSE});
    }
}

// ---- Logins

static void LoginAs(LoginMethod method) { SignalManager::Get<LoginGameSignal>()->Dispatch(method); }

static void WarnGuest() {
    SignalManager::Get<ShowConfirmWithTitlePopupSignal>()->Dispatch({LocalizationText::GetString("WARNING"),
                                                                     LocalizationText::GetString("LOGIN_GUEST_WARNING"),
                                                                     LocalizationText::BTN_CANCEL,
                                                                     LocalizationText::BTN_OK,
                                                                     {},
                                                                     [] { LoginAs(LoginMethod::Guest); }});
}

static void LoginByNetwork() {
    Service::Get<FirebaseCloudDataController>()->LoginFacebook([] { LoginAs(LoginMethod::Facebook); },
                                                               [](const std::string& text) { ShowTooltip(text); });
}

void TitleSceneView::OfferLogins() {
    wg_loginMethod->SetActive(false);
    OnClick(btn_loginGuest).Add(WarnGuest);
    OnClick(btn_loginGoogle).Add([] { LoginAs(LoginMethod::Google); });
    OnClick(btn_loginFacebook).Add(LoginByNetwork);
}
void TitleSceneView::FinishLogin() {
    wg_loginMethod->SetActive(false);
    TapToPlay();
}
void TitleSceneView::TellLoginError(std::string text) {
    SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_CLOSE});
}

void TitleSceneProgressbarView::OnCreate() {
    textDownloadCOnfig = TextLoading(lb_downloadConfig, LocalizationText::GetString("DOWNLOAD_CONFIG_TEXT"));
}
void TitleSceneProgressbarView::OnEnable() {
    View::OnEnable();
    wasKeptAwake = device::IsKeptAwake();
    device::KeepAwake(true);
}
void TitleSceneProgressbarView::OnDisable() { device::KeepAwake(wasKeptAwake); }
void TitleSceneProgressbarView::OnFrame() {
    if (container->Active()) textDownloadCOnfig.Update(Time::Delta());
}
void TitleSceneProgressbarView::Show(int percent, const std::string& text) {
    gameObject->SetActive(true);
    container->SetActive(true);
    progressBar->SetValue(float(percent) / 100);
    lb_progress->text = std::to_string(percent) + "%";
    textDownloadCOnfig.UpdateText(text);
}

static void BindTitleScene(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<CheckRemoteConfigVersionSignal>().To<CheckRemoteConfigVersionCommand>();
    commands.Bind<FinishCheckConfigSignal>().To<FinishCheckConfigCmd>();
    commands.Bind<OnFinishCheckConfigSignal>()
        .To<InitDynamicAssetsCmd>()
        .To<services::InitCrossPromotionCmd>()
        .To<LoadCachedFirebaseGameConfigCmd>()
        .To<FinishInitGameSystemCmd>()
        .InSequence();
    commands.Bind<FinishLoadTitleSceneSignal>().To<InitSettingCmd>();
    commands.Bind<CheckAndInitLanguageSignal>().To<CheckAndInitLanguageCmd>();
    commands.Bind<TapToPlaySignal>().To<TapToPlayCmd>();
    commands.Bind<LoadTitleSceneSignal>().To<LoadTitleSceneCmd>();
    commands.Bind<LoadStartSceneSignal>().To<LoadStartSceneCmd>();
    commands.Bind<ScaleGameTimeSignal>().To<ScaleGameTimeCmd>();
    context.mediationBinder->Bind<TitleSceneProgressbarView>().To<TitleSceneProgressbarMediator>();
}
static const Feature feature("title", BindTitleScene);

}
