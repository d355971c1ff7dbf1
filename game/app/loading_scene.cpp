/*
 * Runs the screen that covers a change of scene: it survives the change, shows progress and a
 * random tip, and fades out at the end. The component goes before its picture does, and its
 * OnDestroy() clears the session's loading flag.
 */
#include "game/app/loading_scene.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/config/small_tables.h"
#include "game/ui_services/localization.h"

namespace app {

static Registered<LoadingSceneView> registered;
static constexpr float fadeTime = 0.25f;

void LoadingSceneView::OnCreate() {
    gameObject->KeepThroughScenes();
    UpdateProgressBar(0);
    lb_tip->SetEnabled(false);
}

void LoadingSceneView::UpdateProgressBar(float progress) {
    ProgressBar->SetValue(progress);
    // Cut off, not rounded: 0.996 shows 99%, so 100% appears only with a full bar.
    text->text = std::to_string(int(std::clamp(progress, 0.0f, 1.0f) * 100)) + "%";
}

void LoadingSceneView::EnableTip() {
    lb_tip->SetEnabled(true);
    lb_tip->text.clear();
    auto tips = GameStaticData::GetConfig<config::LoadingTipConfig>()->GetTipInfos();
    if (!tips.empty()) lb_tip->text = ui_services::LocalizationText::GetString(tips[std::size_t(Random().Range(0, int(tips.size())))].localize);
}

void LoadingSceneView::ForceDestroy() {
    // A hidden container leaves nothing to fade, so the whole object goes at once.
    if (!container->Active()) return gameObject->Destroy();
    // While it fades, the picture must neither catch touches meant for the new scene nor let its
    // camera clear what that scene has drawn.
    for (auto& area : container->AllBelow<TouchArea>(true)) area->SetEnabled(false);
    GetBelow<Camera>()->clear = ClearMode::Nothing;
    TweenAlpha::Begin(container, fadeTime, 0)->onFinished.Add([picture = gameObject] { picture->Destroy(); });
    Remove();
}

void LoadingSceneView::OnDestroy() { if (auto state = Service::Get<GameStaticData>()) state->SetInLoadingScene(false); }

}
