/*
 * Drives the hints at the edges of the screen. Two systems run in the world's Update loop: one
 * goes through the entities with a navigator and shows or hides their arrows, the other owns the
 * sign for a cleared stage and an arrow of its own towards the place where the hero is awaited.
 * Both listen to the dungeon's signals for entering and clearing a stage. The red rim has no
 * system: a mediator hands it the hero's health, and it advances its own flash and pulse frame by
 * frame.
 */
#include "game/dungeon/hud/markers.h"
#include "engine/render/model.h"
#include "engine/scene/mediator_of.h"
#include "game/battle/battle_field.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/environment.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace dungeon {

namespace Utils = ui_services::Utils;

namespace {

Registered<DungeonEffectGoNextStageView> dungeonEffectGoNextStageView;
Registered<RimSprite> rimSprite;
Registered<WarningMaskView> warningMaskView;

// Being hurt to below this share starts the pulse; healing to exactly this share already ends it.
constexpr float lowHealth = 0.3f;

// A surface is tested by its still bounds against the given camera, another renderer by its own
// Seen(). An entity without a cached renderer counts as unseen, so its position alone then decides
// about the arrow.
bool IsSeen(const Ref<Entity>& entity, const Camera& camera) {
    auto caching = entity->GetComponent<CachingComponent>();
    auto renderer = caching ? caching->GetRenderer() : nullptr;
    if (!renderer) return false;
    auto figure = Cast<Surface>(renderer);
    return figure ? camera.Sees(figure->StillBounds()) : renderer->Seen();
}

class DungeonEffectGoNextStageMediator : public MediatorOf<DungeonEffectGoNextStageView> {
    RECORD(DungeonEffectGoNextStageMediator, Mediator)
    void OnRegister() override { Listen<ShowDungeonEffectGoNextStageSignal>(&DungeonEffectGoNextStageView::SetActive); }
};

class WarningMaskMediator : public MediatorOf<WarningMaskView> {
    RECORD(WarningMaskMediator, Mediator)
    void OnRegister() override {
        // Comes before the listeners, so that the first health signal is compared with full health
        // and the rim starts out invisible.
        view->Init();
        Listen<UpdateMainCharacterHealthSignal>(&WarningMaskView::Play);
        Listen<SetEnableWarningMaskSignal>(&WarningMaskView::SetEnable);
    }
};

void BindMarkers(Context& context) {
    context.mediationBinder->Bind<WarningMaskView>().To<WarningMaskMediator>();
    context.mediationBinder->Bind<DungeonEffectGoNextStageView>().To<DungeonEffectGoNextStageMediator>();
}
const Bindings bindings("markers", BindMarkers);

}

void AddMarkerSystems(const Ref<EntityWorld>& world) {
    auto& systems = *world->systemManager;
    systems.SetSystem(Make<DungeonEffectGoNextStageSystem>(), GameLoopType::Update, BattleLayer::stageEffects);
    systems.SetSystem(Make<DungeonNavigationSystem>(), GameLoopType::Update, BattleLayer::navigation);
}

// ---- Arrows

DungeonNavigationSystem::DungeonNavigationSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(battle::Aspect::All<MonsterNavigatorComponent>(), subscribeSimTime) {
    auto signals = DungeonService::Signals();
    signals->Get<OnEnterDungeonStageSignal>()->Add(this, &DungeonNavigationSystem::OnEnterStage);
    signals->Get<OnDungeonStageClearSignal>()->Add(this, &DungeonNavigationSystem::OnClearStage);
}

// Viewport x runs from 0 to 1 across the screen. The arrow gets the signed distance past the
// nearer edge: x = -0.2 gives -0.2, to the left, and x = 1.3 gives 0.3, to the right.
void DungeonNavigationSystem::Process(const Ref<Entity>& entity, float) {
    auto camera = CameraComponent::OfBattle();
    if (!camera) return;
    auto arrow = entity->GetComponent<MonsterNavigatorComponent>();
    float x = camera->camera->WorldToViewport(entity->GetComponent<CharacterMediatorComponent>()->Position()).x;
    // A wide figure can still reach into the screen when its position has left it, hence the
    // second test.
    bool isBeyond = (x < 0 || x > 1) && !IsSeen(entity, *camera->camera);
    if (isBeyond && !(isClearStage && arrow->disableWhenClearStage)) arrow->Show(x < 0 ? x : x - 1);
    else arrow->Hide();
}

// ---- Onward

void DungeonEffectGoNextStageView::Show() {
    gameObject->SetActive(true);
    playTween->Play();
}

DungeonEffectGoNextStageSystem::DungeonEffectGoNextStageSystem() {
    auto root = Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_1));
    view =
        Utils::InstantiatePrefab<DungeonEffectGoNextStageView>("GUIPrefabs/Dungeon/DungeonEffectGoNextStageView", root);
    view->Hide();
    auto signals = DungeonService::Signals();
    signals->Get<OnEnterDungeonStageSignal>()->Add(this, [this] { SetActive(false); });
    signals->Get<OnDungeonStageClearSignal>()->Add(this, [this] { SetActive(true); });
    signals->Get<DungeonWinSignal>()->Add(this, [this] { SetActive(false); });
}

// The next wave comes once the hero is near, and until then nobody is left to point at.
void DungeonEffectGoNextStageSystem::Process(float) {
    auto monitors = DungeonService::World()->systemManager->GetSystems<DungeonStateMonitor>();
    auto camera = CameraComponent::OfBattle();
    const auto awaited =
        monitors.empty() || !camera ? std::nullopt : monitors.front()->GetDefaultEnvironment()->WhereHeroIsAwaited();
    // The arrow is made on first need, so there may be none to hide yet.
    if (!awaited || !enabled) {
        if (arrow) arrow->Hide();
        return;
    }
    constexpr float least = 0.01f;
    if (!arrow) arrow = Make<MonsterNavigatorComponent>(true);
    // The distance is kept positive so that the arrow points right even when the awaited place is
    // on screen: x = 1.4 gives 0.4, while x = 0.6 would give -0.4 and is raised to 0.01.
    arrow->Show(std::max(camera->camera->WorldToViewport({*awaited, 0, 0}).x - 1, least));
}

void DungeonEffectGoNextStageSystem::SetActive(bool show) {
    if (enabled) view->SetActive(show);
}

// ---- The red rim

void RimSprite::Draw(Canvas& canvas, const Matrix& place, const Color& color) {
    // Four strips leave out the middle: for 400 by 200 they are two of 400 by 50 and two of 100 by
    // 100. They don't overlap, so a translucent picture isn't blended twice anywhere.
    const Rect all = Shown();
    const float width = all.width / 4, height = all.height / 4;
    const Rect below{all.x, all.y, all.width, height}, left{all.x, below.Top(), width, 2 * height},
        right{all.Right() - width, left.y, width, left.height}, above{all.x, left.Top(), all.width, height};
    for (const Rect& part : {below, left, right, above}) {
        canvas.PushClip(place, part);
        Sprite::Draw(canvas, place, color);
        canvas.PopClip();
    }
}

void WarningMaskView::Init() {
    prevPercent = 1;
    isPlaying = isLooping = false;
    rend->alpha = 0;
    rend->SetEnabled(false);
}

void WarningMaskView::Play(float percent) {
    // The exchange stores the new health and returns the old. From 1 to 0.25 starts both flash and
    // pulse; from 0.25 to 0.28 changes nothing; on to 0.35 ends the pulse. Flash must be asked
    // first, because a running pulse suppresses it.
    const bool isHurt = percent < std::exchange(prevPercent, percent);
    if (isHurt && !isPlaying && !isLooping) Flash();
    if (isHurt && percent > 0 && percent < lowHealth) ActivateLoop();
    if (!isHurt && percent >= lowHealth) DeactivateLoop();
}

void WarningMaskView::Flash() {
    isPlaying = true;
    curTime = 0;
    rend->SetEnabled(true);
}

void WarningMaskView::Stop() {
    isPlaying = false;
    curTime = 0;  // a pulse begins from its start
    // A pulse that waits behind the flash still needs the widget.
    if (!isLooping) rend->SetEnabled(false);
}

void WarningMaskView::ActivateLoop() {
    if (!std::exchange(isLooping, true)) rend->SetEnabled(true);
}

void WarningMaskView::DeactivateLoop() {
    // The exchange makes repeated calls harmless, which matters because OnFrame calls this in
    // every idle frame.
    if (std::exchange(isLooping, false)) rend->SetEnabled(false);
}

void WarningMaskView::OnFrame() {
    // A flash goes before a pulse and ignores enable. Without enable the pulse is ended, not
    // paused, so it needs a new ActivateLoop to return.
    if (isPlaying) {
        curTime += Time::Delta();
        rend->alpha = curve.At(curTime / duration) * (isLooping ? loopAlpha : flashAlpha);
        if (curTime >= duration) Stop();
    } else if (isLooping && enable) {
        curTime += Time::Delta();
        rend->alpha = curve.At(curTime / loopCircle) * loopAlpha;
        if (curTime >= loopCircle) curTime = 0;
    } else {
        DeactivateLoop();
    }
}

}
