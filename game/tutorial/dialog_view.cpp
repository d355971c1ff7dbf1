/*
 * Plays dialog one line at a time: it fills in the name and text, runs the typewriter, and places,
 * moves and dims the figures behind the box. OnEnable and OnDisable frame the whole showing with
 * the mask and the hidden fighters, while OnShow handles a single line. Figures stay in
 * npcControllers from line to line until the view closes. When the text has run out the speaker
 * goes to its end position, and the next touch completes the stage.
 */
#include "game/tutorial/dialog_view.h"
#include "engine/render/camera.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/scene/scenes.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/hud/hud_pool.h"
#include "game/battle/models/dressed_models.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/model_loading.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/tutorial_config.h"
#include "game/player_data/current_hero.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace tutorial {

using namespace ui_services;
using app::Service;
using app::SignalManager;

namespace {

const Registered<TutorialDialogView> registered;

constexpr float dimmed = 120 / 255.0f;
constexpr double firstLook = 1;  // seconds: a player who is still fighting hasn't seen that they talk

// Both Minas share one key, so she keeps her figure when her name becomes known. FillText reads
// the unmapped value, and so still tells the two names apart.
TutorialNpc FigureOf(TutorialNpc npc) { return npc == TutorialNpc::Mina_Unk ? TutorialNpc::Mina : npc; }

// As he is seen behind the dialog, but without wings, which would hide the others.
void DressAsTheHero(const Ref<GameObject>& model) {
    auto hero = app::Session()->GetCurrentScene() == "Dungeon" ? battle::RunningMode()->MainCharacterData()
                                                               : player_data::CurrentHero();
    const auto look = battle::DisplayCharacterInfo::Of(*hero);
    const battle::Wearer wearer{hero->groupId, hero->subId, model};
    auto& visuals = *config::GetConfig<config::EquipmentVisualConfig>();
    battle::ReplaceCharacterChestArmor(wearer, look.chestArmor, look.cosmeticChestArmor, visuals);
    battle::ReplaceCharacterHelmet(wearer, look.helmet, look.cosmeticHelmet, visuals);
    battle::ReplaceCharacterWeapon(wearer, look.weapon, look.cosmeticWeapon, visuals);
}

void FadeMask(bool lift) {
    const float dark = Assets::Settings<config::TutorialConfig>()->blaskMaskAlpha;
    SignalManager::Get<ShowBlackMaskPopupSignal>()->Dispatch({0.2f, dark, lift ? 0 : dark, lift});
}

// Those who speak also stand in the battle, or on display; there they would be seen twice.
void ShowFighters(bool shown) {
    // Without a battle HUD the displayed models are switched off by their roots. In battle the
    // fighters stay active, and only the main camera stops drawing their layer.
    auto hud = battle::HUDConfigInScene::OfBattle();
    if (!hud) {
        battle::GetCharacterModelRoot()->SetActive(shown);
        battle::GetCharacterModelRoot2()->SetActive(shown);
        return;
    }
    hud->HUDRoot->SetActive(shown);
    auto camera = Camera::Main();
    if (!camera) return;
    constexpr int fighters = int(Mask(Layer::NormalEntity));
    // Just this layer's bit changes, so whatever else the camera draws or leaves out stays as it
    // was.
    camera->layers = shown ? camera->layers | fighters : camera->layers & ~fighters;
}

void StopTextSound() {
    if (auto sounds = Service::Get<SoundManager>()) sounds->StopSfx(UISfx::TEXT_RUN);
}

}

void ShowNpcController::LoadNpc(const NpcFigure& figure, const NpcRequest& request) {
    npcRequest = request;
    model = Utils::AddChild(figure.model, gameObject);
    // A figure without a model keeps its empty holder: Wear and UpdateAlpha then do nothing, and
    // moves shift only the holder.
    if (!model) return;
    if (figure.npc == TutorialNpc::Max) DressAsTheHero(model);
    model->SetLocalPosition({figure.offset.x, figure.offset.y, 0});
    model->SetLocalScale({figure.scale, figure.scale, 1});
    model->Add<ParticleRenderquere>();
    if (auto player = model->Get<SkeletalPlayer>()) player->startAnimation = figure.animationName;
    if (auto player = model->Get<ClipPlayer>()) player->defaultClip = figure.animationName;

    // With an initPosition the figure starts there and walks in: LeftScreen starts at -40 percent
    // and walks to 20. Without one it stands at startPosition from the beginning.
    const bool walksIn = request.initPosition != Position::None;
    const Position first = walksIn ? request.initPosition : request.startPosition;
    gameObject->SetLocalPosition({XOf(first), 0, 0});
    // Figures look towards the middle: one at 20 faces right, one at 80 faces left.
    const NpcFace inwards = int(request.startPosition) > 50 ? NpcFace::Left : NpcFace::Right;
    if (walksIn) Move(request.startPosition, inwards);
    else Face(inwards);
}

void ShowNpcController::Wear(const std::string& clip) {
    if (!model) return;
    if (auto player = model->Get<ClipPlayer>()) {
        player->defaultClip = clip;
        player->Play(clip);
    }
    if (auto player = model->Get<SkeletalPlayer>()) {
        player->startAnimation = clip;
        player->Set(clip, true);
    }
}

// For a figure that is already on stage, which walks on from where it stands instead of entering
// again. The walk itself waits for Active, so only a speaker takes up its new startPosition.
void ShowNpcController::UpdateRequest(const NpcRequest& request) {
    npcRequest = request;
    npcRequest.initPosition = Position::None;
}

void ShowNpcController::Active() {
    // Still false during a figure's first line, because LoadNpc has already placed it or sent it
    // walking. ActiveNpc sets it afterwards.
    if (!enableMoveWhenStart) return;
    // Move turns a figure the way it walks, so startFace lasts only when startPosition is None and
    // Move returns at once.
    Face(npcRequest.startFace);
    Move(npcRequest.startPosition, npcRequest.faceAfterFinishMoveWhenStart);
}

void ShowNpcController::CompleteDialog() { Move(npcRequest.endPosition); }

// Darkens the colour of those who listen to 120/255, about 0.47, and freezes their animation; the
// alpha stays 1.
void ShowNpcController::UpdateAlpha(bool isMain) {
    if (!model) return;
    const float light = isMain ? 1 : dimmed;
    const float speed = isMain ? 1 : 0;
    for (auto& renderer : model->AllBelow<Surface>())
        renderer->OwnMaterial()->SetColor("_Color", {light, light, light, 1});
    if (auto player = model->Get<SkeletalPlayer>()) player->timeScale = speed;
    if (auto player = model->Get<ClipPlayer>())
        for (auto& state : player->States()) state->speed = speed;
}

// On a screen that begins at -640 and is 1280 wide, OneFifth gives -640 + 1280 * 20 / 100 = -384,
// and LeftOutOfScreen gives -1152, well past the edge.
float ShowNpcController::XOf(Position position) const {
    const Rect screen = ScreenIn(gameObject->Parent());
    return screen.x + screen.width * float(position) / 100;
}

void ShowNpcController::Move(Position to, NpcFace faceThere) {
    if (to == Position::None) return;
    const float x = XOf(to);
    Face(gameObject->LocalPosition().x < x ? NpcFace::Right : NpcFace::Left);
    auto walk = TweenPosition::Begin(gameObject, TWEEN_POSITION_DURATION, {x, 0, 0});
    // Cleared first, so that a tween used for an earlier walk can't also apply that walk's final
    // face.
    walk->onFinished.Clear();
    walk->onFinished.Add(this, [this, faceThere] { Face(faceThere); });
}

void ShowNpcController::Face(NpcFace face) {
    // The holder is mirrored, not the model, so the figure's offset flips along with it: 30 to the
    // right becomes 30 to the left.
    if (face != NpcFace::None) gameObject->SetLocalScale({face == NpcFace::Right ? 1.0f : -1.0f, 1, 1});
}

void TutorialDialogView::OnCreate() {
    TutorialPopup::OnCreate();
    typewriterEffect->onFinished.Add(this, &TutorialDialogView::OnTextFinished);
}

void TutorialDialogView::OnEnable() {
    // Taken once per opening, not per line, so firstLook holds back touches only in the dialog's
    // first second.
    opened = Time::Real();
    FadeMask(false);
    ShowFighters(false);
}

void TutorialDialogView::OnDisable() {
    StopTextSound();
    // What follows reaches for scene objects and other popups, so it is left out while the scene
    // changes or when the popup manager is gone.
    if (Scenes::Changing() || !Service::Get<PopupManager>()) return;
    // The map is emptied before the figures go, so the next opening brings on new ones.
    for (auto& [npc, figure] : std::exchange(npcControllers, {})) figure->gameObject->Destroy();
    FadeMask(true);
    ShowFighters(true);
}

void TutorialDialogView::OnShow() {
    const DialogTutParameter& line = *stage->Dialog();
    // Reset before FillText restarts the typewriter, so that only the end of the new text can set
    // it.
    finishTextEffect = false;
    line.onStart();
    FillText(line);
    ActiveNpc(line);
}

void TutorialDialogView::FillText(const DialogTutParameter& line) {
    // Mina_Unk gives the key TUT_NPC_MINA_UNK_NAME, and Mina gives TUT_NPC_MINA_NAME.
    name->text = LocalizationText::GetString("TUT_NPC_" + ToUpper(ToText(line.npcRequests.front().npc)) + "_NAME");
    text->text = "[D8D2C1FF]" + LocalizationText::GetString(line.TextKey());
    for (auto& ornament : dot) ornament->SetActive(!name->text.empty());
    typewriterEffect->Restart();
    Service::Get<SoundManager>()->PlaySfx(UISfx::TEXT_RUN, {.loop = true});
}

void TutorialDialogView::ActiveNpc(const DialogTutParameter& line) {
    mainNpc = FigureOf(line.npcRequests.front().npc);
    for (auto& request : line.npcRequests) Place(request);
    // Goes over the figures of earlier lines too, so a former speaker who isn't named in this line
    // is dimmed.
    for (auto& [npc, figure] : npcControllers) {
        // Can't be none here, since Place adds a figure to the map only after Find has found it.
        auto look = Find(npc);
        auto* face = look->faces.Find(line.TextKey());
        if (npc == mainNpc) figure->Active();
        // A speaker without a face for this line goes back to its usual clip, while a listener
        // changes only if the line has a face for it.
        if (npc == mainNpc || face) figure->Wear(face ? *face : look->animationName);
        figure->UpdateAlpha(npc == mainNpc);
        figure->enableMoveWhenStart = true;
    }
}

const NpcFigure* TutorialDialogView::Find(TutorialNpc npc) const {
    auto found = std::ranges::find(figures, npc, &NpcFigure::npc);
    return found == figures.end() ? nullptr : &*found;
}

void TutorialDialogView::Place(const NpcRequest& request) {
    const TutorialNpc npc = FigureOf(request.npc);
    // Comes before the test of enableInit, which therefore keeps off only a figure that isn't on
    // stage yet.
    if (npcControllers.contains(npc)) return npcControllers[npc]->UpdateRequest(request);
    auto figure = Find(npc);
    if (!request.enableInit || !figure) return;
    auto holder = GameObject::New(ToText(npc));
    // Must come before LoadNpc, because XOf measures the screen in the holder's parent.
    leftPivot->AddChild(holder);
    npcControllers[npc] = holder->Add<ShowNpcController>();
    npcControllers[npc]->LoadNpc(*figure, request);
}

void TutorialDialogView::OnTextFinished() {
    finishTextEffect = true;
    StopTextSound();
    // The speaker may have no figure. Indexing without this test would add an empty entry, which
    // the loop in ActiveNpc would then use.
    if (npcControllers.contains(mainNpc)) npcControllers[mainNpc]->CompleteDialog();
}

void TutorialDialogView::OnClick(Ref<GameObject> object) {
    if (!object) return;
    if (object == btn_skip) {
        StopTextSound();
        // Skipping works at once, without the wait of firstLook.
        Service::Get<TutorialManager>()->SkipDialog(std::exchange(stage, {})->key);
    } else if (object == btn_next || object->tag == TutorialManager::MASK) {
        if (Time::Real() - opened < firstLook) return;
        StopTextSound();
        // The view lets go of its stage before completing it, so a following stage that is shown
        // here during OnComplete isn't wiped out.
        if (finishTextEffect) std::exchange(stage, {})->OnComplete();
        else typewriterEffect->Finish();
    }
}

}
