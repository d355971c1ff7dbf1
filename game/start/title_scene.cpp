/*
 * Runs the first screen from the setup of the game to the tap that starts play. On the first visit
 * the view starts the setup and then creates the progress bar, whose mediator asks for the check
 * of the tables; signals report tables and assets to the bar, and a last one makes the view ready.
 * The session remembers that the setup was done, so later visits become ready after a short pause.
 * Taps and successful logins share one way into the game, which opens once the view is ready.
 */
#include "game/start/title_scene.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/io/device.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/doors/main_scene_entry.h"
#include "game/heroes/roster/roster.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/records/preference_store.h"
#include "game/start/entry_context.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/video.h"

namespace start {

using namespace player_data;
using namespace ui_services;

namespace {

Registered<TitleSceneView, TitleSceneProgressbarView> views;

class TitleSceneProgressbarMediator : public MediatorOf<TitleSceneProgressbarView> {
    RECORD(TitleSceneProgressbarMediator, Mediator)
    Inject<CheckRemoteConfigVersionSignal> checkConfig;
    // True from the first progress of the assets to their end, so the video is opened once and
    // closed only if it was opened.
    bool showVideo = false;

    void OnRegister() override {
        Listen<FinishCheckConfigSignal>(this, &TitleSceneProgressbarMediator::Hide);
        Listen<FinishDownloadDynamicAssetSignal>(this, &TitleSceneProgressbarMediator::FinishAssets);
        Listen<ShowConfigDownloadingProgressSignal>(this, &TitleSceneProgressbarMediator::ShowConfig);
        Listen<DownloadDynamicAssetProgressSignal>(this, &TitleSceneProgressbarMediator::ShowAssets);
        // The listeners above are in place before the check is asked for, so a check that ends at
        // once is still heard. If this session has done the check, the bar has nothing to wait
        // for.
        if (app::Session()->hasCheckConfig) Hide();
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
        // The old value decides: a first progress of 0.1 finds false and opens the video, the next
        // of 0.2 finds true and only updates the text.
        if (!std::exchange(showVideo, true)) {
            SignalManager::Get<ShowStreamVideoPopupSignal>()->Dispatch({.filePathInStreamingAssets = "VideoClip/Story1",
                                                                        .onFinish = {},
                                                                        .loop = true,
                                                                        .autoHideOnFinish = false});
        }
        SignalManager::Get<ShowStreamVideoProgressTextSignal>()->Dispatch(progress);
    }
};

void BindTitleScene(Context& context) {
    context.mediationBinder->Bind<TitleSceneProgressbarView>().To<TitleSceneProgressbarMediator>();
}
const Feature feature("title", BindTitleScene);

}

// ---- The title

void TitleSceneView::OnCreate() {
    // Without a session this is the first start, and no saved settings have been applied yet. On a
    // return from the game, auto-save stops here until TapToPlayCmd has validated the account
    // again.
    if (auto session = app::Session()) session->enableAutoSave = false;
    else SpeakThePlayersLanguage();
    for (auto& area : {clickArea, lb_text->gameObject}) OnClick(area).Add(this, &TitleSceneView::TapToPlay);
    OnClick(btn_setting).Add(this, [] { SignalManager::Get<lobby::ShowSettingPopupSignal>()->Dispatch({}); });
    OfferLogins();
    textLoadingControl = TextLoading(lb_text, LocalizationText::GetString("INIT_GAME_TEXT"));
}
// For the first words only. Once the account is known, the rules of the start choose the language.
void TitleSceneView::SpeakThePlayersLanguage() {
    // Must be read before the change below, because Ready puts this language back.
    languageBefore = Localization::CurrentLanguage();
    Localization::ApplyChangeLanguage(
        Preferences::GetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, device::Language()));
}
void TitleSceneView::OnEnable() {
    View::OnEnable();
    StartTask(Begin());
}
Routine TitleSceneView::Begin() {
    co_yield Seconds{0.1f};  // the picture shows first
    // The session is tested first because there is none before the first setup.
    if (app::Session() && app::Session()->hasStartInit) Ready();
    else GameInitController::Init({this, &TitleSceneView::FinishSetup});
}
void TitleSceneView::FinishSetup() {
    // The listeners are added before the bar exists, since the bar's mediator starts the check
    // that leads to Ready.
    SignalManager::Get<FinishPrepareToLoginSignal>()->Add(this, &TitleSceneView::Ready);
    SignalManager::Get<LoginGameSuccessSignal>()->Add(this, &TitleSceneView::FinishLogin);
    SignalManager::Get<LoginGameErrorSignal>()->Add(this, &TitleSceneView::TellLoginError);
    app::Session()->hasStartInit = true;
    auto bar = Utils::AddChild("GUIPrefabsLocal/TitleSceneProgressbarView", gameObject);
    auto progress = bar->Get<TitleSceneProgressbarView>();
    progress->onFinish = {this, [this] { lb_text->gameObject->SetActive(true); }};
    progress->onDownloadConfig = {this, [this] { lb_text->gameObject->SetActive(false); }};
}

void TitleSceneView::OnFrame() {
    const auto& drawn = *picture->texture;
    // The larger ratio makes the drawn image cover the whole picture. For a picture of 2400 by
    // 1080 and a texture of 1920 by 1080 the ratios are 1.25 and 1, so what lies on it is scaled
    // by 1.25. Worked out each frame, it follows a change of the screen's size.
    const float size =
        std::max(float(picture->Width()) / float(drawn.width), float(picture->Height()) / float(drawn.height));
    moving->SetLocalScale({size, size, 1});
    if (!finishInit) textLoadingControl.Update(Time::Delta());
}

void TitleSceneView::Ready() {
    finishInit = true;
    // Ends the language borrowed for the first words. This has to happen before
    // FinishLoadTitleSceneSignal, whose command applies the saved language.
    Localization::SetCurrentLanguage(languageBefore);
    auto session = app::Session();
    session->SetCurrentScene("TitleScene");
    session->hasEnterMainScene = false;
    auto sound = Service::Get<SoundManager>();
    sound->ClearCacheBgmAndAmbience();
    // The saved mute settings are applied before the music starts, so it begins under the player's
    // own choice.
    SignalManager::Get<FinishLoadTitleSceneSignal>()->Dispatch();
    sound->playMusic(MusicScene::MAIN);
    Localization::onChanged.Add(this, &TitleSceneView::ShowTapToPlay);
    TweenAlpha->SetEnabled(true);
    lb_text->Get<engine::TouchArea>()->SetEnabled(true);  // by keys one comes back to it from the buttons
    btn_setting->SetActive(true);
    ShowTapToPlay();
    // Comes last because it may change the language; ShowTapToPlay already listens for that and
    // writes the line anew.
    SignalManager::Get<CheckAndInitLanguageSignal>()->Dispatch();
}
void TitleSceneView::ShowTapToPlay() { lb_text->text = LocalizationText::GetString("TAP_TO_PLAY"); }

void TitleSceneView::TapToPlay() {
    Preferences::SetString("challenge_map_lock_type", "1,1,1,1");
    Preferences::SetString("mmp", "434,126,25");
    Preferences::SetString("daily_claim_mode", "1,1,1,1");
    Preferences::SetInt("dc_max_entry", 2);
    // The order of the two tests counts: a tap before the setup has ended returns at the first one
    // and does not set the flag. Afterwards the first tap sets it, and a second tap, or one that
    // reaches both touch areas, is dropped.
    if (!finishInit || std::exchange(hasStartTapToPlay, true)) return;
    Service::Get<SoundManager>()->PlaySfx(ui_services::UISfx::BTN_TOUCH);
    try {
        // Validation works on the current hero, so an account without one goes to the choice of a
        // character instead.
        if (Service::Get<UserData>()->GetCurrentCharacterData()) SignalManager::Get<TapToPlaySignal>()->Dispatch();
        else SignalManager::Get<lobby::LoadCharacterSelectionScreenSignal>()->Dispatch();
    } catch (const std::exception& error) {
        LogException(error, "the start of play");
        // Cleared so that the player can tap again after closing the popup.
        hasStartTapToPlay = false;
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
    // The login signal goes out only after the network has accepted the player; a failure ends
    // with a tooltip.
    Cloud()->LoginFacebook([] { LoginAs(LoginMethod::Facebook); }, [](const std::string& text) { ShowTooltip(text); });
}

void TitleSceneView::OfferLogins() {
    wg_loginMethod->SetActive(false);
    OnClick(btn_loginGuest).Add(WarnGuest);
    OnClick(btn_loginGoogle).Add([] { LoginAs(LoginMethod::Google); });
    OnClick(btn_loginFacebook).Add(LoginByNetwork);
}
void TitleSceneView::FinishLogin() {
    wg_loginMethod->SetActive(false);
    // Counts as a tap under the same conditions, so a login that finishes before the setup does
    // not start play.
    TapToPlay();
}
void TitleSceneView::TellLoginError(std::string text) {
    SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_CLOSE});
}

void TitleSceneProgressbarView::OnCreate() {
    textDownloadConfig = TextLoading(lb_downloadConfig, LocalizationText::GetString("DOWNLOAD_CONFIG_TEXT"));
}
void TitleSceneProgressbarView::OnEnable() {
    View::OnEnable();
    // The earlier state is read before it is overwritten, and OnDisable restores it.
    wasKeptAwake = device::IsKeptAwake();
    device::KeepAwake(true);
}
void TitleSceneProgressbarView::OnDisable() { device::KeepAwake(wasKeptAwake); }
void TitleSceneProgressbarView::OnFrame() {
    if (container->Active()) textDownloadConfig.Update(Time::Delta());
}
void TitleSceneProgressbarView::Show(int percent, const std::string& text) {
    gameObject->SetActive(true);
    container->SetActive(true);
    // The cast keeps the fraction: 45 gives 0.45, where whole numbers would give 0.
    progressBar->SetValue(float(percent) / 100);
    lb_progress->text = std::to_string(percent) + "%";
    textDownloadConfig.UpdateText(text);
}

}
