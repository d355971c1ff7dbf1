#include "game/tutorial/overlay.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"
#include "game/app/application_handler.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/battle/models/dressed_models.h"
#include "game/battle/models/dressing.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/tutorial_config.h"
#include "game/dungeon/battle_mode_logic.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/highlights.h"
#include "game/ui_services/sound_manager.h"

namespace tutorial {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using Condition = TutPointerCompleteCondition;

namespace {

const Registered<TutorialDialogView, TutorialPointerView, TutorialContainer> registered;

constexpr float dimmed = 120 / 255.0f;
constexpr float patience = 1.5f;  // seconds that a pointer waits for its target
constexpr int unknownTargetSize = 120;
constexpr float holeMargin = 8;
constexpr float handRoom = 104;  // between the target's middle and the words
constexpr float screenMargin = 34;

// What the object's camera shows, in its space.
Rect ScreenIn(const Ref<GameObject>& object) {
    const Bounds view = Camera::For(object->layer)->View();
    const Matrix into = object->World().Inverse();
    const Vector3 least = into.Point(view.least), most = into.Point(view.most);
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

TutorialNpc FigureOf(TutorialNpc npc) { return npc == TutorialNpc::Mina_Unk ? TutorialNpc::Mina : npc; }

// As he is seen behind the dialog, but without wings, which would hide the others.
void DressAsTheHero(const Ref<GameObject>& model) {
    auto game = Service::Get<app::GameStaticData>();
    auto hero = game->GetCurrentScene() == "Dungeon" ? game->GetBattleModeLogic()->MainCharacterData()
                                                     : player_data::UserDataUtils::GetMainCharacterData();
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

void LogMissingTarget(const PointerTutParameter& pointer) {
    LogRoutineError("null tutorial anchor: {}", ToText(pointer.anchorObject));
}

void StopTextSound() {
    if (auto sounds = Service::Get<SoundManager>()) sounds->StopSfx(UISfx::TEXT_RUN);
}

}

// ---- Both views

void TutorialPopup::OnCreate() {
    Touches::onClick.Add(this, [this](Ref<GameObject> object) {
        if (IsListening()) OnClick(object);
    });
    Touches::onDrag.Add(this, [this](Ref<GameObject> object, Vector2) {
        if (IsListening()) OnDrag(object);
    });
    Touches::onPress.Add(this, [this](Ref<GameObject> object, bool pressed) {
        if (IsListening()) OnPress(object, pressed);
    });
    app::ApplicationHandler::onBack.Add(this, [this] {
        if (IsListening()) OnBack();
    });
}

void TutorialPopup::Show(const Ref<TutorialStage>& shown) {
    stage = shown;
    const std::string& title = stage->Parameter().tittle;
    label_tittle->gameObject->Parent()->SetActive(!title.empty());
    if (!title.empty()) label_tittle->text = "[i]" + LocalizationText::GetString(title) + "[/i]";
    gameObject->SetActive(true);
    OnShow();
}

// ---- A figure

void ShowNpcController::LoadNpc(const NpcFigure& figure, const NpcRequest& request) {
    npcRequest = request;
    model = Utils::AddChild(figure.model, gameObject);
    if (!model) return;
    if (figure.npc == TutorialNpc::Max) DressAsTheHero(model);
    model->SetLocalPosition({figure.offset.x, figure.offset.y, 0});
    model->SetLocalScale({figure.scale, figure.scale, 1});
    model->Add<ParticleRenderquere>();
    if (auto player = model->Get<SkeletalPlayer>()) player->startAnimation = figure.animationName;
    if (auto player = model->Get<ClipPlayer>()) player->defaultClip = figure.animationName;

    const bool walksIn = request.initPosition != Position::None;
    const Position first = walksIn ? request.initPosition : request.startPosition;
    gameObject->SetLocalPosition({XOf(first), 0, 0});
    const NpcFace inwards = int(request.startPosition) > 50 ? NpcFace::Left : NpcFace::Right;
    if (walksIn) Move(request.startPosition, inwards);
    else Face(inwards);
}

void ShowNpcController::UpdateRequest(const NpcRequest& request) {
    npcRequest = request;
    npcRequest.initPosition = Position::None;
}

void ShowNpcController::Active() {
    if (!enableMoveWhenStart) return;
    Face(npcRequest.startFace);
    Move(npcRequest.startPosition, npcRequest.faceAfterFinishMoveWhenStart);
}

void ShowNpcController::CompleteDialog() { Move(npcRequest.endPosition); }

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

float ShowNpcController::XOf(Position position) const {
    const Rect screen = ScreenIn(gameObject->Parent());
    return screen.x + screen.width * float(position) / 100;
}

void ShowNpcController::Move(Position to, NpcFace faceThere) {
    if (to == Position::None) return;
    const float x = XOf(to);
    Face(gameObject->LocalPosition().x < x ? NpcFace::Right : NpcFace::Left);
    auto walk = TweenPosition::Begin(gameObject, TWEEN_POSITION_DURATION, {x, 0, 0});
    walk->onFinished.Clear();
    walk->onFinished.Add(this, [this, faceThere] { Face(faceThere); });
}

void ShowNpcController::Face(NpcFace face) {
    if (face != NpcFace::None) gameObject->SetLocalScale({face == NpcFace::Right ? 1.0f : -1.0f, 1, 1});
}

// ---- The dialog

void TutorialDialogView::OnCreate() {
    TutorialPopup::OnCreate();
    typewriterEffect->onFinished.Add(this, &TutorialDialogView::OnTextFinished);
}

void TutorialDialogView::OnEnable() { FadeMask(false); }

void TutorialDialogView::OnDisable() {
    StopTextSound();
    if (Scenes::Changing() || !Service::Get<PopupManager>()) return;
    for (auto& [npc, figure] : std::exchange(npcControllers, {})) figure->gameObject->Destroy();
    FadeMask(true);
}

void TutorialDialogView::OnShow() {
    const DialogTutParameter& line = *stage->Dialog();
    finishTextEffect = false;
    line.onStart();
    FillText(line);
    ActiveNpc(line);
}

void TutorialDialogView::FillText(const DialogTutParameter& line) {
    name->text = LocalizationText::GetString("TUT_NPC_" + ToUpper(ToText(line.npcRequests.front().npc)) + "_NAME");
    text->text = "[D8D2C1FF]" + LocalizationText::GetString(line.TextKey());
    for (auto& ornament : dot) ornament->SetActive(!name->text.empty());
    typewriterEffect->Restart();
    Service::Get<SoundManager>()->PlaySfx(UISfx::TEXT_RUN, true);
}

void TutorialDialogView::ActiveNpc(const DialogTutParameter& line) {
    mainNpc = FigureOf(line.npcRequests.front().npc);
    for (auto& request : line.npcRequests) Place(request);
    for (auto& [npc, figure] : npcControllers) {
        if (npc == mainNpc) figure->Active();
        figure->UpdateAlpha(npc == mainNpc);
        figure->enableMoveWhenStart = true;
    }
}

void TutorialDialogView::Place(const NpcRequest& request) {
    const TutorialNpc npc = FigureOf(request.npc);
    if (npcControllers.contains(npc)) return npcControllers[npc]->UpdateRequest(request);
    auto figure = std::ranges::find(figures, npc, &NpcFigure::npc);
    if (!request.enableInit || figure == figures.end()) return;
    auto holder = GameObject::New(ToText(npc));
    leftPivot->AddChild(holder);
    npcControllers[npc] = holder->Add<ShowNpcController>();
    npcControllers[npc]->LoadNpc(*figure, request);
}

void TutorialDialogView::OnTextFinished() {
    finishTextEffect = true;
    StopTextSound();
    if (npcControllers.contains(mainNpc)) npcControllers[mainNpc]->CompleteDialog();
}

void TutorialDialogView::OnFrame() {
    if (stage && Input::Pressed("J")) OnClick(btn_next);
}

void TutorialDialogView::OnClick(Ref<GameObject> object) {
    if (!object) return;
    if (object == btn_skip) {
        StopTextSound();
        Service::Get<TutorialManager>()->SkipDialog(std::exchange(stage, {})->key);
    } else if (object == btn_next || object->tag == TutorialManager::MASK) {
        StopTextSound();
        if (finishTextEffect) std::exchange(stage, {})->OnComplete();
        else typewriterEffect->Finish();
    }
}

// ---- The pointer

void TutorialPointerView::OnCreate() {
    TutorialPopup::OnCreate();
    shade->material = Material::New("Mask");
    shade->material->SetFloat("_HoleSoft", holeMargin);
    particleRunAroundFx = Utils::SpawnParticleRunAroundFx(marks);
    Utils::SpawnParticleRunCircleFx(circle_particle);
}

Ref<GameObject> TutorialPointerView::Target() const {
    if (!stage || !ActiveAndEnabled()) return {};
    auto target = TutorialTools::GetAnchorObj(Parameter().anchorObject);
    return target && target->Active() ? target : Ref<GameObject>();
}

bool TutorialPointerView::Darkens() const { return Parameter().RequireTouchToTarget() && !Parameter().DisableMask(); }

void TutorialPointerView::OnShow() {
    const Condition condition = Parameter().condition;
    outOfReach = 0;
    btn_touch->SetActive(condition == Condition::CLICK_ANY_WHERE);
    anchor->Get<TouchArea>()->SetEnabled(condition == Condition::CLICK_ANY_WHERE ||
                                         condition == Condition::DISABLE_TARGET_COLLIDE);
    anchor->SetSize(unknownTargetSize, unknownTargetSize);
    shade->gameObject->SetActive(Darkens());
    shade->material->SetColor("_HoleSize", {0, 0, 0, 0});
    lb_tap->text = LocalizationText::GetString(Parameter().text_tapHere);
    ShowShape();

    auto target = Target();
    if (!target) {
        if (!Parameter().RequireTouchToTarget()) LogMissingTarget(Parameter());  // any other waits for it first
        return marks->SetActive(false);
    }
    if ((heldScroll = target->Get<DragScroll>())) heldScroll->SetEnabled(false);
    Follow(target);
}

void TutorialPointerView::ShowShape() {
    using enum PointerShapeTye;
    const PointerShapeTye shape = Parameter().shape;
    marks->SetActive(true);
    icon_hand->SetActive(shape == HAND || shape == CIRCLE);
    icon_handReverse->SetActive(shape == HAND_REVERSE);
    circle->gameObject->SetActive(shape == CIRCLE);
    circle_particle->SetActive(shape == CIRCLE_PARTICLE);
    particleRunAroundFx->Stop();
    particleRunAroundFx->gameObject->SetActive(shape == SQUARE);
    if (shape != SQUARE) return;
    particleRunAroundFx->Setup(anchor->gameObject, 1, 2, true);
    particleRunAroundFx->Play();
}

void TutorialPointerView::OnDisable() {
    if (auto scroll = std::exchange(heldScroll, {})) scroll->SetEnabled(true);
    if (auto copy = std::exchange(clone, {})) copy->Destroy();
}

void TutorialPointerView::OnLateFrame() {
    if (!stage) return;
    auto target = Target();
    marks->SetActive(bool(target));
    if (target) Follow(target);
    if (!Parameter().RequireTouchToTarget()) {
        if (!target) stage->HideTutorial();
        return;
    }
    // The keys that move the stick touch nothing.
    auto stick = target ? target->Get<Joystick>() : nullptr;
    if (stick && stick->Pressed() && stick->Value() != Vector2()) return Answer();

    outOfReach = CanBeTouched(target) ? 0 : outOfReach + Time::RealDelta();
    if (outOfReach < patience) return;
    LogMissingTarget(Parameter());
    Answer();
}

bool TutorialPointerView::CanBeTouched(const Ref<GameObject>& target) const {
    if (Parameter().condition == Condition::CLICK_ANY_WHERE) return true;
    if (!target || !Darkens()) return bool(target);
    auto under = Touches::At(Camera::For(gameObject->layer)->WorldToScreen(anchor->gameObject->Position()));
    return under && Answers(under->gameObject);
}

void TutorialPointerView::Follow(const Ref<GameObject>& target) {
    Rect area = Widget::BoundsOf(target, gameObject, !target->Get<Widget>());
    const Vector2 middle = area.Center();
    anchor->gameObject->SetLocalPosition({middle.x, middle.y, 0});
    anchor->SetSize(int(area.width), int(area.height));
    circle->SetSize(int(area.width), int(area.width));
    marks->SetLocalPosition({middle.x, middle.y, 0});
    PlaceWords(area);
    if (!Darkens()) return;
    if (Parameter().clone) PlaceClone(target);
    else PlaceHole(area);
}

void TutorialPointerView::PlaceClone(const Ref<GameObject>& target) {
    if (!clone) {
        clone = Utils::CloneObjectClearComponent(cloneRoot, target);
        clone->name = "Clone";
    }
    if (auto face = clone->Get<Sprite>()) {
        face->ClearAnchors();
        face->SetSize(target->Get<Sprite>()->Width(), target->Get<Sprite>()->Height());
    } else if (auto frame = target->Get<Widget>()) {
        auto own = clone->GetOrAdd<Widget>();  // its parts may be anchored to it
        own->pivot = frame->pivot;
        own->SetSize(frame->Width(), frame->Height());
    }
    clone->SetLocalScale(target->WorldScale());
    Utils::SetPosition(clone, target);
}

bool TutorialPointerView::IsRound(PointerShapeTye shape, Vector2 size) {
    if (shape == PointerShapeTye::SQUARE) return false;
    if (shape == PointerShapeTye::CIRCLE || shape == PointerShapeTye::CIRCLE_PARTICLE) return true;
    return 5 * std::min(size.x, size.y) >= 4 * std::max(size.x, size.y);
}

void TutorialPointerView::PlaceHole(const Rect& area) {
    const Vector3 middle = anchor->gameObject->Position();
    const float halfWidth = area.width / 2 + holeMargin, halfHeight = area.height / 2 + holeMargin;
    const bool isRound = IsRound(Parameter().shape, {area.width, area.height});
    const float radius = std::max(halfWidth, halfHeight);
    shade->material->SetColor("_HoleCenter", {middle.x, middle.y, 0, 0});
    shade->material->SetColor("_HoleSize", {isRound ? radius : halfWidth, isRound ? radius : halfHeight, 0, 0});
    shade->material->SetFloat("_HoleRound", isRound ? radius : 2 * holeMargin);
}

// Hand and words lie on the side where there is more room, and within the screen.
void TutorialPointerView::PlaceWords(const Rect& area) {
    const Rect screen = ScreenIn(gameObject);
    const Vector2 middle = area.Center();
    const float side = middle.y < screen.Center().y ? 1 : -1;
    const float edge = area.height * 0.35f;
    for (auto& hand : {icon_hand, icon_handReverse}) {
        hand->SetLocalPosition({0, side * edge, 0});
        hand->SetLocalScale({hand == icon_hand ? 1.0f : -1.0f, side, 1});
    }
    const float half = float(lb_tap->Width()) / 2 + screenMargin;
    const float x = std::max(screen.x + half, std::min(middle.x, screen.x + screen.width - half));
    lb_tap->gameObject->SetLocalPosition({x - middle.x, side * (edge + handRoom + screenMargin), 0});
}

bool TutorialPointerView::Answers(const Ref<GameObject>& touched) const {
    const Condition condition = Parameter().condition;
    if (condition == Condition::DISABLE_TARGET_COLLIDE) return touched == anchor->gameObject;
    auto target = Target();
    if (!target || touched == target) return bool(target);
    return condition == Condition::PARENT && (target->Inside(touched) || touched->Inside(target));
}

void TutorialPointerView::OnClick(Ref<GameObject> object) {
    if (Parameter().condition == Condition::CLICK_ANY_WHERE) return Answer();
    auto area = object ? object->Get<TouchArea>() : nullptr;
    if (!area || !area->Enabled() || object->tag == TutorialManager::MASK) return;
    if (Answers(object)) Answer();
    else if (!Parameter().RequireTouchToTarget() && area->answersClicks && area->trigger) stage->HideTutorial();
}

void TutorialPointerView::OnDrag(Ref<GameObject> object) {
    if (Parameter().canDrag) OnClick(object);
}

void TutorialPointerView::OnPress(Ref<GameObject> object, bool pressed) {
    if (pressed && Parameter().canPress) OnClick(object);
}

void TutorialPointerView::Answer() {
    gameObject->SetActive(false);
    std::exchange(stage, {})->OnComplete();
}

// ---- The overlay

void TutorialContainer::Show(const Ref<TutorialStage>& stage) {
    const ITutParameter& parameter = stage->Parameter();
    for (auto& blocker : blockers)
        blocker->Get<TouchArea>()->SetEnabled(parameter.RequireTouchToTarget() && !parameter.DisableMask());
    if (parameter.delayEnable > 0) PauseInput(parameter.delayEnable, {this, [=, this] { ShowView(stage); }});
    else ShowView(stage);
}

void TutorialContainer::ShowView(const Ref<TutorialStage>& stage) {
    try {
        gameObject->SetActive(true);
        const Ref<TutorialPopup> view = stage->Dialog() ? Ref<TutorialPopup>(dialog) : Ref<TutorialPopup>(pointer);
        view->Show(stage);
        AnchorBlockers(view->anchor->gameObject);
    } catch (const std::exception& error) {
        LogException(error, "showing a lesson");
        Hide();
        stage->OnComplete();
    }
}

void TutorialContainer::AnchorBlockers(const Ref<GameObject>& open) {
    const Anchor least{.target = open, .relative = 0}, most{.target = open, .relative = 1};
    blockers[0]->right = least;
    blockers[1]->left = most;
    blockers[2]->top = least;
    blockers[3]->bottom = most;
    blockers[2]->left = blockers[3]->left = least;
    blockers[2]->right = blockers[3]->right = most;
}

// The blockers bridge the frames between two stages. When none follows, they must not stay.
void TutorialContainer::OnLateFrame() {
    if (!TutorialStage::IsRunning()) Hide();
}

void TutorialContainer::Hide(const TutorialStage& stage) {
    if (stage.Dialog()) dialog->gameObject->SetActive(false);
    if (stage.Pointer()) pointer->gameObject->SetActive(false);
}

void TutorialContainer::Hide() {
    dialog->gameObject->SetActive(false);
    pointer->gameObject->SetActive(false);
    gameObject->SetActive(false);
}

}
