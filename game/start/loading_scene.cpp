/*
 * Runs the screen that covers a change of scene: a background or a posed hero, a tip, a progress
 * bar and, where it was asked for, an advertisement with a countdown. Active picks the picture and
 * may start the countdown, during which IsFinishAds answers false; FinishAds turns it true again,
 * whether the advertisement was shown or failed. ForceDestroy ends the screen and lets its visible
 * parts fade out on their own.
 */
#include "game/start/loading_scene.h"
#include "engine/render/afterimage.h"
#include "engine/scene/tween.h"
#include "game/analytics/shop_events.h"
#include "game/app/game_static_data.h"
#include "game/app/localization.h"
#include "game/config/loading_tips.h"
#include "game/config/shop/interstitial_ads_config.h"
#include "game/player_data/current_hero.h"
#include "game/shop/ads/interstitials.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace start {

using namespace ui_services;

static Registered<LoadingSceneView> registered;
static constexpr float fadeTime = 0.25f;
static constexpr int heroCount = 4;

void LoadingSceneView::OnCreate() {
    gameObject->KeepThroughScenes();
    Afterimage::Fade();  // a tween would begin in the dark, where a busy machine may stay for seconds
    UpdateProgressBar(0);
    lb_tip->SetEnabled(false);
}

void LoadingSceneView::Active(LoadingSceneType type) {
    ShowBackground(type);
    // EnableInterstitialAds has to come before Active, since the flag is read only here.
    if (interstitialAdsEnable) AnnounceAds();
}

void LoadingSceneView::ShowBackground(LoadingSceneType type) {
    const bool showsHero = type == LoadingSceneType::Model;
    container->SetActive(type != LoadingSceneType::NoneDisplay);
    staticContainer->SetActive(type == LoadingSceneType::Static);
    container3d->SetActive(showsHero);
    titleContainer->SetActive(showsHero);
    if (!showsHero) return;
    // Range leaves out its upper bound, so this gives 1 to 4. The hero and the background below
    // share the number.
    if (enableRandom) groupId = LoadingSceneDraws().Range(1, heroCount + 1);
    loadingSceneCharacter->Active(groupId);
    bg->texture = Assets::Load<Texture>(fmt::format("GUITextures/Loading/bg_loading_{}", groupId));
}

// ---- An advertisement. Whatever fails with it, the load goes on.

void LoadingSceneView::AnnounceAds() {
    try {
        auto ads = shop::InterstitialAds::Instance();
        ads->Prepare();
        ads->RequestNewAds();
        if (ads->IsAvailable()) {
            // Cleared only once an advertisement is available. If reading the countdown then
            // throws, the handler's FinishAds sets it again, so nobody waits for a countdown that
            // never began.
            isFinishAds = false;
            StartTask(CountDownToAds(config::GetConfig<config::InterstitialAdsConfig>()->config.countdown));
        }
        interstitialAdsEnable = false;
    } catch (const std::exception& error) {
        LogException(error, "advertisement");
        FinishAds(false);
    }
}

Routine LoadingSceneView::CountDownToAds(int seconds) {
    ShowAdsCountdown(true);
    const std::string prefix = interstitialCountdownLabel->text;
    // With 4 seconds in all and 2.5 left, the label shows int(3.4) = 3, and passed is 0.375, shown
    // as 37%. Zero or fewer seconds skip the loop, and with it the division, and the advertisement
    // is shown at once.
    for (float left = float(seconds); left > 0; left -= Time::Delta()) {
        const float passed = 1 - left / float(seconds);
        interstitialCountdownLabel->text = prefix + " " + ToText(int(left + 0.9f));
        adsCountdownProgresssBar->SetValue(passed);
        lb_adsCountdownProgress->text = ToText(int(passed * 100)) + "%";
        co_yield NextFrame{};
    }
    ShowAds();
}

void LoadingSceneView::ShowAds() {
    try {
        shop::InterstitialAds::Instance()->Show({this, &LoadingSceneView::FinishAds});
    } catch (const std::exception& error) {
        LogException(error, "advertisement");
        FinishAds(false);
    }
}

void LoadingSceneView::FinishAds(bool shown) {
    isFinishAds = true;
    ShowAdsCountdown(false);
    if (shown) services::SendShopAndIapIntersAdsShow(services::ShopAndIapData(player_data::CurrentHero()));
}

void LoadingSceneView::ShowAdsCountdown(bool on) {
    adsContainer->SetActive(on);
    for (auto& part : {ProgressBar->gameObject, text->gameObject}) part->SetActive(!on);
}

// ---- The load

void LoadingSceneView::UpdateProgressBar(float progress) {
    ProgressBar->SetValue(progress);
    // The text is cut down, not rounded: 0.999 gives 99%. Only the text is clamped, so 1.5 reads
    // 100% while the bar gets the raw value.
    text->text = std::to_string(int(std::clamp(progress, 0.0f, 1.0f) * 100)) + "%";
}

void LoadingSceneView::EnableTip() {
    static std::string latest;
    lb_tip->SetEnabled(true);
    lb_tip->text.clear();
    auto tips = config::GetConfig<config::LoadingTipConfig>()->GetTipInfos();
    // The latest tip is remembered across screens and left out of the draw, so that two screens in
    // a row differ. A single tip stays in, or there would be nothing to show.
    if (tips.size() > 1) std::erase_if(tips, [](const config::TipInfo& tip) { return tip.localize == latest; });
    if (tips.empty()) return;
    latest = tips[std::size_t(LoadingSceneDraws().Range(0, int(tips.size())))].localize;
    lb_tip->text = LocalizationText::GetString(latest);
}

void LoadingSceneView::ForceDestroy() {
    if (auto picture = container; picture->Active()) {
        if (auto stage = container3d; stage->Active()) {
            // The hero's stage leaves its parent so that the destruction of this object below
            // doesn't cut its fade short. The picture is moved to the popups' root for the same
            // reason, and both callbacks hold their own reference.
            stage->SetParent({});
            FadeHero(stage, 1, 0, fadeTime, [stage] { stage->Destroy(); });
        }
        GetBelow<Camera>()->SetEnabled(false);
        // The picture stays for another quarter of a second; its touch areas are switched off so
        // that it takes no taps meant for the new scene.
        for (auto& area : picture->AllBelow<TouchArea>(true)) area->SetEnabled(false);
        fading = picture;
        picture->SetParent(Utils::PopupsRoot(Utils::GetCamera(PopupCamera::UI_4)));
        TweenAlpha::Begin(picture, fadeTime, 0)->onFinished.Add([picture] { picture->Destroy(); });
    }
    gameObject->Destroy();
}

void LoadingSceneView::OnDestroy() {
    if (auto session = app::Session()) session->SetInLoadingScene(false);
}

}
