#pragma once
#include "engine/ui/controls.h"
#include "game/app/signals.h"
#include "game/start/loading_hero.h"
#include "game/ui_services/loading_screen.h"

namespace start {
using namespace app;
using namespace engine;

using ui_services::LoadingSceneType;

// The screen between two scenes. It lives on into the next one, until its bar is full and someone ends it.
class LoadingSceneView : public ui_services::LoadingScreen {
    RECORD(LoadingSceneView, ui_services::LoadingScreen)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<Label>, text);  // percent
    FIELD(Ref<Label>, lb_tip);
    FIELD(Ref<GameObject>, staticContainer);

    // The kind Model
    FIELD(Ref<GameObject>, container3d);
    FIELD(Ref<GameObject>, titleContainer);
    FIELD(Ref<Picture>, bg);
    FIELD(Ref<LoadingSceneCharacterControl>, loadingSceneCharacter);
    FIELD(int, groupId) = 1;
    FIELD(bool, enableRandom) = true;  // any of the four heroes in place of that one

    // An advertisement before the load
    FIELD(Ref<GameObject>, adsContainer);
    FIELD(Ref<Label>, interstitialCountdownLabel);
    FIELD(Ref<Label>, lb_adsCountdownProgress);
    FIELD(Ref<engine::ProgressBar>, adsCountdownProgresssBar);

    void EnableInterstitialAds() override { interstitialAdsEnable = true; }
    bool IsFinishAds() const override { return isFinishAds; }
    void Active(LoadingSceneType type) override;
    void EnableTip() override;
    void UpdateProgressBar(float progress) override;
    void ForceDestroy() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void ShowBackground(LoadingSceneType type);
    void AnnounceAds();
    Routine CountDownToAds(int seconds);
    void ShowAds();
    void FinishAds(bool shown);
    void ShowAdsCountdown(bool on);
    bool interstitialAdsEnable = false;
    bool isFinishAds = true;
};

}
