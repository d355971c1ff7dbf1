#pragma once
#include "engine/scene/context.h"
#include "engine/scene/tween.h"
#include "engine/ui/controls.h"
#include "game/app/signals.h"
#include "game/doors/main_scene_entry.h"
#include "game/records/user_data.h"
#include "game/ui_services/text_loading.h"

namespace start {
using namespace app;

// The road to the title, in this order.
class CheckRemoteConfigVersionSignal : public Signal<> {};  // the tables are checked
class FinishCheckConfigSignal : public Signal<> {};
class OnFinishCheckConfigSignal : public Signal<> {};  // the assets are made ready
class FinishDownloadDynamicAssetSignal : public Signal<> {};
class FinishPrepareToLoginSignal : public Signal<> {};  // the title may show "tap to play"
class FinishLoadTitleSceneSignal : public Signal<> {};  // the saved settings take effect
class CheckAndInitLanguageSignal : public Signal<> {};  // a new player gets the device's language
using lobby::TapToPlaySignal;
class LoadStartSceneSignal : public Signal<> {};  // leads to the title

class ShowConfigDownloadingProgressSignal : public Signal<std::string, std::string, int> {};  // version, table, percent
class DownloadDynamicAssetProgressSignal : public Signal<float> {};                           // 0 to 1

// The first screen. It has the game set up behind a few moving dots, then waits for the tap.
class TitleSceneView : public View {
    RECORD(TitleSceneView, View)
    FIELD(Ref<GameObject>, clickArea);  // the whole screen
    FIELD(Ref<engine::Picture>, picture);
    FIELD(Ref<GameObject>, moving);  // what lies on the picture and grows with it
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<engine::TweenAlpha>, TweenAlpha);  // plays once the tap counts
    FIELD(Ref<GameObject>, btn_setting);
    FIELD(Ref<GameObject>, wg_loginMethod);  // stays hidden: players sign in from the settings
    FIELD(Ref<GameObject>, btn_loginGuest);
    FIELD(Ref<GameObject>, btn_loginGoogle);
    FIELD(Ref<GameObject>, btn_loginFacebook);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void SpeakThePlayersLanguage();
    Routine Begin();
    void FinishSetup();
    void Ready();
    void ShowTapToPlay();
    void TapToPlay();
    void OfferLogins();
    void FinishLogin();
    void TellLoginError(std::string text);
    ui_services::TextLoading textLoadingControl;
    std::string languageBefore;  // empty on later visits
    bool finishInit = false, hasStartTapToPlay = false;
};

// How far the check of tables and assets has come. It shows itself only when there is something to wait for.
class TitleSceneProgressbarView : public View {
    RECORD(TitleSceneProgressbarView, View)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<Label>, lb_downloadConfig);
    FIELD(Ref<engine::ProgressBar>, progressBar);
    Callback<> onFinish;                              // the assets are there
    Callback<> onDownloadConfig;                      // at each step of the tables
    void Show(int percent, const std::string& text);  // 0 to 100
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    ui_services::TextLoading textDownloadConfig;
    bool wasKeptAwake = false;
};

}
