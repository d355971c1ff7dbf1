/*
 * Shows the goals of a stage and its countdown, two displays that don't depend on each other.
 * Mediators turn dungeon signals into calls on the views. On entering a stage the list deals the
 * goals out to rows it made beforehand; from then on each row listens for itself and picks out the
 * updates of its own goal. The countdown reads its limit from the stage's losing conditions, then
 * runs down with the updates of the run data, which also decide when the large number returns.
 */
#include "game/dungeon/hud/objective_views.h"
#include "engine/scene/mediator_of.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/hud/hud_container.h"
#include "game/config/dungeon_config.h"
#include "game/config/monster_config.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/layout/dungeon_layout.h"
#include "game/dungeon/results/run_trackers.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/place_texts.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace dungeon {

using app::LocalizationText;
using ui_services::UISfx;

namespace {

Registered<DungeonObjectiveItemView> dungeonObjectiveItemView;
Registered<DungeonObjectiveView> dungeonObjectiveView;
Registered<DungeonStageLosingConditionView> dungeonStageLosingConditionView;

// The rows are made once and reused for each stage; goals beyond this number aren't shown.
constexpr int goalRows = 7;
constexpr float lastSeconds = 10;

void Play(UISfx sound) {
    // Without a sound manager the views work on in silence.
    if (auto sounds = app::Service::Get<ui_services::SoundManager>()) sounds->PlaySfx(sound);
}

std::string MonsterName(const std::string& monsterId) {
    config::MonsterId id(monsterId);
    auto monsters = config::GetConfig<config::MonsterConfig>();
    return items::Utils::GetCharacterName(*monsters->FindHeroAdvanceStats(id.GroupId, id.SubId));
}

std::string Describe(const StageGoal& goal) {
    int required = goal.GetRequire();
    // The count is kept between 0 and the requirement, so 12 kills of 10 read as 10. The two goals
    // for particular enemies also need a first cookie, which names the enemy.
    int count = std::max(0, std::min(goal.count, required));
    switch (goal.type) {
        case GoalType::KillAllEnemy: return LocalizationText::Format("OBJECTIVE_KILL_ALL_ENEMY", count, required);
        case GoalType::KillAllEnemy2: return LocalizationText::Format("OBJECTIVE_KILL_ALL_ENEMY2", count, required);
        case GoalType::KillSpecificTypeOfEnemy:
            return LocalizationText::Format("OBJECTIVE_KILL_SPECIFIC_TYPE_OF_ENMY", goal.cookies.at(0), count,
                                            required);
        case GoalType::KillEnemyOfSpecificId:
            return LocalizationText::Format("OBJECTIVE_KILL_SPECIFIC_ID", MonsterName(goal.cookies.at(0)), count,
                                            required);
    }
    return "";
}

// Gives 0 if the stage has no countdown. Only the first cookie of a condition is read, and the
// last readable countdown wins: "180" followed by "abc" logs an error and stays 180.
int CountdownOf(const Configs::Stage& stage) {
    int seconds = 0;
    for (auto& condition : stage.LosingConditionList()) {
        if (condition->Name() != "CountdownTimer") continue;
        Cookies cookies = condition->CookiesList();
        std::string written = cookies.empty() ? "" : cookies.front();
        if (auto read = FindNumber<int>(written)) seconds = *read;
        else LogError("Config losing error: '{}' is no whole number", written);
    }
    return seconds;
}

class DungeonObjectiveMediator : public MediatorOf<DungeonObjectiveView> {
    RECORD(DungeonObjectiveMediator, Mediator)
    void OnRegister() override {
        Listen<UpdateDungeonObjectiveListStageSignal>(&DungeonObjectiveView::EnterStage);
        Listen<DungeonWinSignal, LoseBattleSignal>(&DungeonObjectiveView::Hide);
    }
};

class DungeonObjectiveItemMediator : public MediatorOf<DungeonObjectiveItemView> {
    RECORD(DungeonObjectiveItemMediator, Mediator)
    void OnRegister() override {
        // Each row has its own mediator, so a change to one goal reaches them all; UpdateData does
        // the sorting out.
        Listen<UpdateDungeonObjectiveStageItemViewSignal>(&DungeonObjectiveItemView::UpdateData);
        Listen<OnDungeonStageClearSignal>(&DungeonObjectiveItemView::OnClearStage);
    }
};

class DungeonStageLosingConditionMediator : public MediatorOf<DungeonStageLosingConditionView> {
    RECORD(DungeonStageLosingConditionMediator, Mediator)
    void OnRegister() override {
        Listen<OnEnterDungeonStageSignal>(&DungeonStageLosingConditionView::OnEnterStage);
        Listen<OnDungeonStageClearSignal>(&DungeonStageLosingConditionView::OnClearStage);
    }
};

void BindObjectiveViews(Context& context) {
    context.mediationBinder->Bind<DungeonObjectiveView>().To<DungeonObjectiveMediator>();
    context.mediationBinder->Bind<DungeonObjectiveItemView>().To<DungeonObjectiveItemMediator>();
    context.mediationBinder->Bind<DungeonStageLosingConditionView>().To<DungeonStageLosingConditionMediator>();
}
const Bindings bindings("objective views", BindObjectiveViews);

}

// ---- A goal

void DungeonObjectiveItemView::OnCreate() {
    HUDContainerView::KeepBelow(lb_content);
    // The flying word puts itself away once it has faded; Animate switches it on again for the
    // next time.
    tweenAlpha->onFinished.Add(this, [this] { tweenAlpha->gameObject->SetActive(false); });
}

void DungeonObjectiveItemView::OnDisable() {
    // A row can be switched off in the middle of its animation. Without this the word would still
    // be there, half flown, when the row is used again.
    tweenAlpha->gameObject->SetActive(false);
    for (auto& tween : tweenAlpha->gameObject->All<Tweener>()) tween->SetEnabled(false);
}

void DungeonObjectiveItemView::Show(const Ref<StageGoal>& shown) {
    // The row must be active before Write, which starts no animation on an inactive one. The
    // cleared flag is reset because the row may have served an earlier stage.
    gameObject->SetActive(true);
    goal = shown;
    isStageClear = false;
    Write(false);
}

void DungeonObjectiveItemView::UpdateData(Ref<StageGoal> counted) {
    if (counted == goal) Write(true);
}

void DungeonObjectiveItemView::OnClearStage(int) {
    // Activity is tested first, since a row that was never shown has no goal to ask. A goal
    // already completed is left out, or its animation and sound would play a second time.
    if (!gameObject->Active() || goal->IsCompleted()) return;
    isStageClear = true;
    Write(true);
}

void DungeonObjectiveItemView::Write(bool update) {
    // Completion outranks the other two words, so a goal that is already complete when first shown
    // says COMPLETE, not NEW.
    bool complete = isStageClear || goal->IsCompleted();
    text->text = LocalizationText::GetString(complete ? "COMPLETE" : update ? "UPDATE" : "NEW");
    text->gradientBottom = complete ? colorCompleted : colorUpdate;
    lb_content->text = complete ? "[57B02CFF]" + Describe(*goal) + "[-]" : Describe(*goal);
    wgCompleted->SetActive(complete);
    // A mere change of count rewrites the text without animation. A new goal is animated after
    // half a second, and one completed by an update at once.
    if (gameObject->Active() && (complete || !update)) StartTask(Animate(update ? 0 : 0.5f, complete));
}

Routine DungeonObjectiveItemView::Animate(float delay, bool complete) {
    auto rowTweeners = gameObject->All<Tweener>();
    // A new row goes to its starting pose before the delay, so that it doesn't stand there
    // finished and then jump back.
    if (!complete)
        for (auto& tween : rowTweeners) tween->ResetToBeginning();
    if (delay > 0) co_yield Seconds{delay};

    tweenAlpha->gameObject->SetActive(true);
    tweenAlpha->Restart();
    tweenPosition->Restart();
    for (auto& tween : rowTweeners) tween->Play();
    if (complete) Play(UISfx::DUNGEON_COMPLETE_OBJECTIVE);
}

// ---- The list

void DungeonObjectiveView::OnCreate() {
    for (int i = 0; i < goalRows; ++i) {
        auto row = ui_services::Utils::AddChild("GUIPrefabs/Dungeon/DungeonObjectiveItemView", table);
        row->SetActive(false);
        objectiveItemViews.push_back(row->Get<DungeonObjectiveItemView>());
    }
}

void DungeonObjectiveView::EnterStage(std::vector<Ref<StageGoal>> goals) {
    Play(UISfx::DUNGEON_UPDATE_LIST_OBJECTIVE);
    // All rows are hidden first, so that a stage with two goals after one with five leaves no old
    // rows behind.
    for (auto& row : objectiveItemViews) row->gameObject->SetActive(false);
    for (int i = 0; i < std::min(int(goals.size()), goalRows); ++i) {
        objectiveItemViews[i]->Show(goals[i]);
        // Rows stand 16 units apart, going down: the first at -16, the third at -48.
        objectiveItemViews[i]->gameObject->SetLocalPosition({1.5f, -16.0f * float(i + 1), 0});
    }
}

// ---- The countdown

void DungeonStageLosingConditionView::OnCreate() {
    for (const Ref<Widget>& part : {plate, Ref<Widget>(lb_timeInTween)}) HUDContainerView::KeepBelow(part);
    lb_time->text.clear();
    container->SetActive(false);
    RunData()->ListenOnUpdate({this, &DungeonStageLosingConditionView::OnDungeonUpdate});
}

// In the adventure the limit is far away for most of a stage.
bool DungeonStageLosingConditionView::IsShown() const {
    // A limit of 180 seconds is shown from the start. One of 300 in the adventure appears when 60
    // seconds are left, in other modes at once. A container switched off overrides all of this.
    constexpr float lastMinute = 60;
    auto mode = battle::RunningMode()->BattleMode();
    return container->ActiveSelf() && (isShort || time <= lastMinute || mode != BattleMode::Adventure);
}

void DungeonStageLosingConditionView::OnEnterStage(int order) {
    auto info = battle::RunningMode()->CurrentlyEnterDungeonInfo();
    // Orders count from 1, so order 1 takes the stage id at index 0.
    EnterStage(*DungeonService::ConfigCache()->dungeonConfig->GetStageById(info->stageIds.at(order - 1)));
}

void DungeonStageLosingConditionView::EnterStage(const Configs::Stage& stage) {
    constexpr float shortStage = 200;
    // The time, the short flag and the container have to be set before the calls below, because
    // IsShown reads all three. A stage without a countdown has time 0 and switches the container
    // off.
    time = float(CountdownOf(stage));
    isShort = time <= shortStage;
    container->SetActive(time > 0);
    ShowTimeLeft();
    if (IsShown()) PlayEffectTime(int(time));
}

void DungeonStageLosingConditionView::ShowTimeLeft() {
    // Hidden by alpha and not by activity, because IsShown itself asks whether the container is
    // active.
    plate->alpha = lb_time->alpha = IsShown() ? 1 : 0;
    lb_time->text =
        LocalizationText::Format("DUNGEON_STAGE_LOSING_BY_TIME_FORMAT", app::TimeUtils::TimeToString(int(time), false));
}

void DungeonStageLosingConditionView::PlayEffectTime(int seconds) {
    lb_timeInTween->text = ToText(seconds);
    lb_timeInTween->gameObject->SetLocalPosition(start->LocalPosition() + Vector3(0, 80, 0));
    PlayTween->tweenGroup = 1;
    // The number must outlast the first group, since FlyToClock then moves it on from where it
    // stands.
    PlayTween->hideWhenFinished = false;
    // The player is reused for each stage, so callbacks would pile up if they weren't cleared.
    PlayTween->onFinished.Clear();
    PlayTween->onFinished.Add(this, &DungeonStageLosingConditionView::FlyToClock);
    PlayTween->Play();
}

void DungeonStageLosingConditionView::FlyToClock() {
    tweenPosition->from = lb_timeInTween->gameObject->LocalPosition();
    tweenPosition->to = end->LocalPosition();
    PlayTween->tweenGroup = 2;
    PlayTween->hideWhenFinished = true;
    // Takes this method off the list; otherwise the end of the second group would start the flight
    // again.
    PlayTween->onFinished.Clear();
    PlayTween->Play();
}

void DungeonStageLosingConditionView::OnDungeonUpdate(float deltaTime) {
    // Nothing is left to count, either because the time has run out or because the stage set none.
    if (time <= 0) return;
    // Kept to notice when a whole second passes: from 9.02 to 8.99 the integer falls from 9 to 8
    // and the clock ticks.
    int secondsBefore = int(time);
    time = std::max(time - deltaTime, 0.0f);
    ShowTimeLeft();
    if (time <= lastSeconds) lb_timeInTween->text = fmt::format("{:.2f}", time);

    auto& largeNumber = PlayTween->tweenTarget;
    // The test for activity lets the number be set up once, not in each of the last frames.
    if (time <= lastSeconds && !largeNumber->ActiveSelf()) ShowLargeNumber();
    if (int(time) != secondsBefore && largeNumber->Active()) Play(UISfx::CLOCK_TICK);
}

void DungeonStageLosingConditionView::ShowLargeNumber() {
    // The opening flight may have left the number elsewhere, scaled or faded, so position, scale
    // and alpha are all set anew before it is switched on.
    lb_timeInTween->gameObject->SetLocalPosition(finish->LocalPosition());
    lb_timeInTween->gameObject->SetLocalScale({1, 1, 1});
    lb_timeInTween->alpha = 1;
    PlayTween->tweenTarget->SetActive(true);
}

}
