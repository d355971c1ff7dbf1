/*
 * Shows the interface over a battle and turns clicks, the back key and the game's absence into
 * signals of the run. InitDungeonInterfaceCmd gets the view and hands it the interface logic; Init
 * has to come before the start and stage signals that the mediator passes on, since their handlers
 * use that logic untested. OnFrame drives what changes with time: the clock, the fading of the
 * title and, once the run is won or lost, the fading of the whole view.
 */
#include "game/dungeon/hud/dungeon_interface.h"
#include "engine/io/device.h"
#include "engine/scene/mediator_of.h"
#include "game/app/application_handler.h"
#include "game/app/game_static_data.h"
#include "game/app/time_utils.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/hud/hud_container.h"
#include "game/battle/movement/character_mediator.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/corpses/corpses.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/hud/objective_views.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/current_hero.h"
#include "game/records/character_data.h"
#include "game/ui_services/common_popups.h"

namespace dungeon {

using app::LocalizationText;
namespace Utils = items::Utils;

namespace {

Registered<DungeonStartWarningContainer> dungeonStartWarningContainer;
Registered<ButtonAutoPlayView> autoPlayView;
Registered<ButtonAutoSkillView> autoSkillView;
Registered<PickupItemView> pickupItemView;
Registered<DungeonInterfaceView> dungeonInterfaceView;

class DungeonInterfaceMediator : public MediatorOf<DungeonInterfaceView> {
    RECORD(DungeonInterfaceMediator, Mediator)
    void OnRegister() override {
        Listen<OnDungeonStartSignal>(&DungeonInterfaceView::OnStartDungeon);
        // Waves come here as well as stages, so OnEnterStage has to tell whether the title really
        // changed.
        Listen<OnEnterDungeonStageSuccessSignal, OnChangeDungeonWaveSignal>(&DungeonInterfaceView::OnEnterStage);
        Listen<HideMainCharacterHealthInfoSignal>(&DungeonInterfaceView::HideMainCharacterInfo);
        Listen<HideDungeonObjectiveSignal>(&DungeonInterfaceView::HideObjective);
        Listen<HideDungeonStageViewSignal>(&DungeonInterfaceView::HideStageInfo);
    }
};

class InitDungeonInterfaceCmd : public ui_services::BaseShowPopupCmd {
    Inject<IDungeonInterfaceLogic> interfaceLogic;
    void Execute() override {
        GetInstance<DungeonInterfaceView>("GUIPrefabs/Dungeon/DungeonInterfaceView")->Init(interfaceLogic);
    }
};

void BindInterface(Context& context) {
    context.commandBinder->Bind<InitDungeonInterfaceSignal>().To<InitDungeonInterfaceCmd>();
    context.mediationBinder->Bind<DungeonInterfaceView>().To<DungeonInterfaceMediator>();
}
const Bindings bindings("interface", BindInterface);

}

// ---- Any battle's

void BattleInterfaceView::OnCreate() {
    OnClick(btn_pause).Add(this, &BattleInterfaceView::Pause);
    app::ApplicationHandler::onPause.Add(this, &BattleInterfaceView::ListenPause);
    app::ApplicationHandler::onBack.Add(this, &BattleInterfaceView::ListenBack);
    // In a dungeon, OnStartDungeon brings it back if the run has an AutoTicket.
    buttonAutoPlayView->gameObject->SetActive(false);
    for (const Ref<Widget>& part : {btn_pause->Get<Widget>(), Ref<Widget>(lb_time)}) HUDContainerView::KeepBelow(part);
}

Ref<GameObject> BattleInterfaceView::AddControls(const char* path, const Ref<GameObject>& container) {
    auto controls = Utils::AddChild(path, container);
    controls->Get<Widget>()->SetAnchor(container);
    return controls;
}

void BattleInterfaceView::OnFrame() {
    // The flag goes up only together with a pause, so an absence that begins during loading is
    // answered on the first frame that allows it. If the battle goes on while the game is still
    // away, no second pause follows until it has been in front again.
    if (device::IsInFront()) {
        hasPausedForAbsence = false;
    } else if (!hasPausedForAbsence && CanBePaused()) {
        hasPausedForAbsence = true;
        Pause();
    }
}

void BattleInterfaceView::Pause() {
    auto run = RunData();
    if (run && !run->IsDungeonEnd()) RunSignal<ShowDungeonPausePopupSignal>()->Dispatch();
}

// A panel faded to 0 counts as unseen, so a view that StepAside has faded out no longer answers
// the back key or pauses for absence.
bool BattleInterfaceView::IsSeen() const {
    auto panel = Panel::Of(gameObject);
    return Camera::For(gameObject->layer) && !(panel && panel->alpha <= 0);
}

// A session already paused is not paused again. RunData() is tested before RunningMode() is asked,
// as there may be no run.
bool BattleInterfaceView::CanBePaused() const {
    if (app::Session()->IsInLoadingScene() || app::Session()->isPaused || !IsSeen()) return false;
    return RunData() && RunningMode()->GetDungeonInterfaceLogic()->CanBePaused();
}

void BattleInterfaceView::ListenPause() {
    if (CanBePaused()) Pause();
}

// A question asked while the scene was loading may still be open; the key takes it back.
static bool IsQuestionOpen() {
    return app::Service::Get<ui_services::PopupManager>()->IsShowPopup<ui_services::ConfirmPopup>();
}

void BattleInterfaceView::ListenBack() {
    if (!IsSeen() || IsQuestionOpen()) return;
    // In the loading scene CanBePaused is false, so this does nothing there and the question about
    // quitting follows instead.
    ListenPause();
    if (app::Session()->IsInLoadingScene())
        ui_services::AskYesOrNo(LocalizationText::GetString("CLOSE_APP_CONFIRM_TEXT"), &device::Quit);
}

// ---- A dungeon's

void DungeonInterfaceView::OnCreate() {
    BattleInterfaceView::OnCreate();
    buttonAutoSkillView->gameObject->SetActive(false);
    for (const auto& line : {lb_node, lb_stage}) HUDContainerView::KeepBelow(line);
}

void DungeonInterfaceView::Init(const Ref<IDungeonInterfaceLogic>& interfaceLogic) {
    dungeonInterfaceLogic = interfaceLogic;
    btn_pause->SetActive(interfaceLogic->CanBePaused());
    AddControls("GUIPrefabs/UserButtonInputController", inputContainer)->Get<UserButtonInputLayout>()->Init();
    Utils::AddChild("GUIPrefabs/Dungeon/MainCharacterInfoContainer", mainCharacterInfoContainer);
    Utils::AddChild("GUIPrefabs/Dungeon/BossInfoContainer", bossInfoContainer);
    dungeonObjectiveView =
        Utils::InstantiatePrefab<DungeonObjectiveView>("GUIPrefabs/Dungeon/DungeonObjectiveView", objectiveContainer);
    countdown = Utils::InstantiatePrefab<DungeonStageLosingConditionView>(
        "GUIPrefabs/Dungeon/DungeonStageLosingConditionView", gameObject);
    Utils::AddChild("GUIPrefabs/Dungeon/WarningMask", gameObject);
    startWarningContainer = Utils::InstantiatePrefab<DungeonStartWarningContainer>(
        "GUIPrefabs/Dungeon/DungeonStartWarningContainer", startContainer);
    startWarningContainer->Hide();
    // The signals just set a flag; OnFrame does the fading, a little on each frame.
    RunSignal<DungeonWinSignal>()->Add(this, [this] { isDecided = true; });
    RunSignal<LoseBattleSignal>()->Add(this, [this](DungeonLoseReason) { isDecided = true; });
}

void DungeonInterfaceView::AddPotionButton() { AddControls("GUIPrefabs/Dungeon/HpPotionView", inputContainer); }

void DungeonInterfaceView::OnStartDungeon() {
    auto& logic = *dungeonInterfaceLogic;
    if (logic.EnableStartWarning())
        startWarningContainer->Show(logic.StartWarningMainText(), logic.StartWarningSubText());
    // Activating the button runs its OnEnable, which shows it as playing before any click.
    buttonAutoPlayView->gameObject->SetActive(RunData()->IsUsedBoostItem(items::BoostItemType::AutoTicket));
}

void DungeonInterfaceView::OnEnterStage() {
    std::string node = Utils::MarkDifficulty(dungeonInterfaceLogic->GetDungeonName());
    std::string stage = dungeonInterfaceLogic->GetStageDesc();
    // Compared before the labels are overwritten. A new text sets the time back to 0 and so brings
    // a faded title back; a wave with the same texts leaves it faded.
    if (node != lb_node->text || stage != lb_stage->text) titleTime = 0;
    lb_node->text = node;
    lb_stage->text = stage;
}

void DungeonInterfaceView::OnFrame() {
    BattleInterfaceView::OnFrame();
    if (auto run = RunData()) lb_time->text = app::TimeUtils::TimeToString(run->GetTimePlayed(), false);
    MakeRoomForCountdown();
    FadeTitle();
    if (isDecided) StepAside();
}

// FadeTitle changes the alpha of wg_info and the activity of its two lines, not that of wg_info
// itself, so what is hidden here stays hidden until a call with false.
void DungeonInterfaceView::HideStageInfo(bool hide) {
    wg_info->gameObject->SetActive(!hide);
    lb_time->gameObject->SetActive(!hide);
}

// countdown is empty until Init has run, and the clock then keeps its lone height. A shown
// countdown lifts it by 20, from -56 to -36.
void DungeonInterfaceView::MakeRoomForCountdown() {
    constexpr float alone = -56, above = -36;
    auto place = lb_time->gameObject->LocalPosition();
    place.y = countdown && countdown->IsShown() ? above : alone;
    lb_time->gameObject->SetLocalPosition(place);
}

void DungeonInterfaceView::FadeTitle() {
    constexpr float toRead = 6, toFade = 1;
    titleTime += Time::Delta();
    // Full up to 6 seconds and gone from 7 on: at 6.5 it is (6 + 1 - 6.5) / 1 = 0.5. The clamp
    // holds both ends.
    wg_info->alpha = std::clamp((toRead + toFade - titleTime) / toFade, 0.0f, 1.0f);
    // Even unseen, they would make the corner grow faint before fighters.
    for (auto& line : {lb_node, lb_stage}) line->gameObject->SetActive(wg_info->alpha > 0);
}

void DungeonInterfaceView::StepAside() {
    constexpr float seconds = 0.3f;
    auto& alpha = Get<Panel>()->alpha;
    // A frame of 0.06 real seconds takes 0.2 off, so a full panel is gone after five; max stops it
    // at 0.
    alpha = std::max(alpha - Time::RealDelta() / seconds, 0.0f);
}

// ---- What hangs on it

void DungeonStartWarningContainer::OnCreate() {
    // Show starts tweenShow, its end starts tweenHide, and the end of that makes the banner
    // inactive.
    tweenShow->onFinished.Add(this, [this] { tweenHide->Restart(); });
    tweenHide->onFinished.Add(this, &DungeonStartWarningContainer::Hide);
}

void DungeonStartWarningContainer::Show(std::string mainText, std::string subText) {
    gameObject->SetActive(true);
    lb_mainText->text = std::move(mainText);
    lb_subText->text = std::move(subText);
    constexpr float toReadALetter = 0.05f, untilFoesAreNear = 2.4f;  // seconds
    // 20 letters ask for 1 second; 60 would ask for 3 and get 2.4.
    const float toRead = std::min(toReadALetter * float(lb_subText->text.size()), untilFoesAreNear);
    // Raises the delay but does not lower it: a longer one set before, by the prefab or for a
    // longer text, stays.
    tweenHide->delay = std::max(tweenHide->delay, toRead);
    tweenShow->Restart();
}

void ButtonAutoPlayView::OnCreate() {
    // Remembers what held before this button, for DisableSleep to fall back on.
    wasKeptAwake = device::IsKeptAwake();
    fx = InstantiateUIFx(EffectPathIndex::ButtonAuto, gameObject, 3, true);
    fx->SetActive(false);
    OnClick(gameObject).Add(this, &ButtonAutoPlayView::Click);
}

void ButtonAutoPlayView::Click() {
    auto hero = DungeonService::MainCharacter();
    if (!hero) return;
    // Asks the hero's AI for its state instead of keeping one here, so a click also reverses a
    // switch made elsewhere.
    bool on = !hero->GetComponent<NewMonsterAIComponent>()->IsSwitchedOn();
    RunSignal<SetEnableAISignal>()->Dispatch(on);
    ShowPlaying(on);
}

void ButtonAutoPlayView::ShowPlaying(bool on) {
    fx->SetActive(on);
    DisableSleep(on);
}

// If the screen was kept awake before, DisableSleep(false) still keeps it so: switching off or
// destroying the button restores what OnCreate found.
void ButtonAutoPlayView::DisableSleep(bool disable) { device::KeepAwake(disable || wasKeptAwake); }

void ButtonAutoSkillView::OnCreate() { OnClick(gameObject).Add(this, &ButtonAutoSkillView::Click); }

void ButtonAutoSkillView::Click() {
    auto corpses = PlayerCorpseSystem::OfRun();
    auto hero = DungeonService::MainCharacter();
    if (!corpses || !hero) return;
    Vector3 place = hero->GetComponent<CharacterMediatorComponent>()->Position();
    corpses->Spawn(Make<PlayerCorpseData>(player_data::CurrentHero(), place));
}

void PickupItemView::Show(const player_data::ItemInfo& itemInfo) {
    gameObject->SetActive(true);
    if (itemInfo.type != player_data::ItemType::Equipment) return;
    // The icon depends on the hero's group and sub id as well as on the item, the background on
    // the rarity alone.
    auto hero = RunningMode()->MainCharacterData();
    Utils::GetEquipmentBgRarity(itemInfo.EquipmentConfigId->Rarity, sp_bg);
    Utils::GetEquipmentIcon(hero->groupId, hero->subId, itemInfo.EquipmentConfigId, sp_icon);
}

}
