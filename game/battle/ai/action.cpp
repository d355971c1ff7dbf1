/*
 * Runs one action of a monster's mind through its cycle of awake, prepare, execute and exit.
 * Create picks the class from the settings and builds its buffs, triggers and conditions. Waking
 * is the caller's part, through Enable, AwakeCondition and SetAwakeState; after that, repeated
 * calls of Process carry the action forward. Whether it finishes or is interrupted, it leaves
 * through SetExitState, which draws a new point, starts both cooldowns and tells the mind.
 */
#include "game/battle/ai/action.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/battle/ai/ai_buffs.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/ai_log.h"
#include "game/battle/ai/conditions/condition.h"
#include "game/battle/ai/triggers/trigger.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/terms/state_name.h"

namespace battle {

// ---- Building

Ref<AbsAction> AbsAction::Create(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<ActionConfig>& config) {
    // A flag value that has no name is refused here, before anything is built with it.
    if (!NamesOf(config->flagEnable).Name(int(config->flagEnable))) Raise(ErrorKind::BadData, "There is no such flag");
    const auto& actionClass = ActionClasses::Find(AIEditorTools::Get()->GetActionNameToClassConfig(config->actionName));
    Ref<AbsAction> action = actionClass.make(aiComponent, config);
    action->fullName = std::string(classSpace) + actionClass.name;
    // Not done in the constructor, because MapValue is virtual and a call from there would not
    // reach a derived class. Triggers and conditions also receive the action itself, which should
    // be whole by then.
    action->Build();
    return action;
}

AbsAction::AbsAction(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<ActionConfig>& config)
    : aiComponent(aiComponent),
      config(config),
      body(aiComponent->self),
      actionLevel(config->actionLevel),
      flagEnable(config->flagEnable),
      id(config->id),
      score(config->score),
      bypassCheckState(config->bypassCheckState),
      bypassSkillState(config->bypassSkillState),
      actionWarningEffectController(body, config->warningEffect),
      rimLight(body, *config) {
    SetUpStates();
}

// Lists the allowed steps. Awake and prepare may each go straight to exit, which is the way of an
// interruption. The machine starts in exit, so a new action counts as exited and can be woken.
void AbsAction::SetUpStates() {
    stateMachine.SetLegalTransition<ai::AwakeState, ai::PrepareState>();
    stateMachine.SetLegalTransition<ai::AwakeState, ai::ExitState>();
    stateMachine.SetLegalTransition<ai::PrepareState, ai::ExecuteState>();
    stateMachine.SetLegalTransition<ai::PrepareState, ai::ExitState>();
    stateMachine.SetLegalTransition<ai::ExecuteState, ai::ExitState>();
    stateMachine.SetLegalTransition<ai::ExitState, ai::AwakeState>();
    stateMachine.SetState(&exitState);
}

static std::vector<Ref<AbsCondition>> BuildConditions(const Ref<AbsAction>& action,
                                                      const std::vector<Ref<ConditionConfig>>& records) {
    // The result can be shorter than the settings, since disabled records are skipped. Each of the
    // others is built under a Guard of its own.
    std::vector<Ref<AbsCondition>> built;
    for (const Ref<ConditionConfig>& record : records) {
        if (!record->enable) continue;
        Guard(LogLevel::Error, "generate awakeCondition error",
              [&] { built.push_back(AbsCondition::Create(action, record)); });
    }
    return built;
}

void AbsAction::Build() {
    // Comes first, so that what is built below finds the point already drawn.
    MapValue();
    for (const Ref<AIBuffConfig>& record : config->buff)
        if (auto buff = AbsAIBuff::Create(aiComponent, record)) buffList.push_back(buff);
    for (const Ref<ActionTriggerConfig>& record : config->trigger)
        if (auto trigger = AbsTrigger::Create(this, record)) triggerList.push_back(trigger);
    awakeConditions = BuildConditions(this, config->awakeConditions);
    exitConditions = BuildConditions(this, config->exitConditionConfigs);
}

// ---- Its target

Ref<Entity> AbsAction::GetCurrentTarget(bool isForceUpdate) const {
    // With a target of its own, the action asks by group and tag, and isForceUpdate has no say; it
    // counts only for the default target.
    if (config->overrideTarget) return aiComponent->GetTarget(config->group, config->tag, true);
    return aiComponent->GetDefaultTarget(isForceUpdate);
}

const EntityBag& AbsAction::GetTargetList() const {
    if (config->overrideTarget) return aiComponent->GetTargetList(config->group, config->tag);
    return aiComponent->GetTargetList();
}

bool AbsAction::IsSelf(int entityId) const { return entityId == body.entity->Id && aiComponent->HasItsFighter(); }

bool AbsAction::IsTarget(int entityId, bool isForceUpdate) const {
    if (!aiComponent->HasItsFighter()) return false;
    Ref<Entity> target = GetCurrentTarget(isForceUpdate);
    return target && target->Id == entityId;
}

// ---- Its point and its cooldown

void AbsAction::ResetPoint() { point = randomBasicPoint = AITools::Pick(config->basicPoint); }

void AbsAction::ReducePoint(float value) {
    // The last step may go below zero: a point of 5 reduced by 8 becomes -3 and then stays there
    // until ResetPoint. AwakeCondition therefore tests for above zero, not for zero itself.
    if (point > 0) point -= value;
}

void AbsAction::RemoveAllTriggers() {
    for (const Ref<AbsTrigger>& trigger : triggerList) trigger->OnRemove();
}

float AbsAction::GetTimeToFinishRecovery() const { return timeToFinishRecovery - aiComponent->GetLifeTime(); }

void AbsAction::SetNewTimeToFinishLocalCooldown(float newCooldown) {
    // Stored as a moment on the mind's clock, not as a countdown. Set to 3 at a lifetime of 10, it
    // holds 13, and at 12 GetTimeToFinishRecovery gives 1.
    timeToFinishRecovery = aiComponent->GetLifeTime() + newCooldown;
    LogTime("RECOVERY", newCooldown);
}

void AbsAction::SetNewTimeToFinishCooldown() {
    // This one is kept by the mind and not by the action, so it bears on more than this action.
    aiComponent->SetNewTimeToResetCooldown(config->globalCooldown + aiComponent->GetLifeTime());
    LogTime("COOLDOWN", config->globalCooldown);
}

// ---- Whether it may begin

bool AbsAction::Enable() const {
    if (IsRequireTarget() && !GetCurrentTarget()) return false;
    return IsOn();
}

bool AbsAction::IsOn() const { return aiComponent->HasFlag(flagEnable) && IsEnable(); }

// The conditions are asked last, because a refusal there can draw the point anew; the cheaper
// tests before them leave everything as it was.
bool AbsAction::AwakeCondition() {
    if (point > 0) return false;
    if (!bypassCheckState && !IsAvailableInputMove(body.entity)) return false;
    if (body.IsIn(StateName::SPAWN)) return false;  // he would lose the cast and still wait for the next
    if (!bypassSkillState && body.IsCasting()) return false;
    return ConditionsAdmit();
}

// All that are required, and then one of the others if there are any.
bool AbsAction::ConditionsAdmit() {
    // With required A and optional B and C, A must hold and so must B or C. With no optional ones
    // the required are enough, and with no conditions at all the answer is yes.
    bool hasOptional = false;
    for (const Ref<AbsCondition>& condition : awakeConditions) {
        if (!condition->require) hasOptional = true;
        else if (!Admits(*condition)) return false;
    }
    for (const Ref<AbsCondition>& condition : awakeConditions)
        if (!condition->require && Admits(*condition)) return true;
    return !hasOptional;
}

bool AbsAction::Admits(AbsCondition& condition) {
    if (condition.IsMeetCondition()) return true;
    // Such a condition makes its refusal cost something: the triggers have to bring the point down
    // again before the next attempt.
    if (condition.resetPoint) ResetPoint();
    return false;
}

// ---- Its run

void AbsAction::SetAwakeState(bool cancelAnimation) {
    // The state changes before buffs, listeners and conditions are told, so they already find the
    // action awake.
    stateMachine.SetState(&awakeState);
    isInterrupted = false;
    LogChange("---------AWAKE action", " to Awake----------");
    rimLight.Prepare();
    actionWarningEffectController.Awake();
    ActiveBuff(ActionStateExecuteBuff::AWAKE);
    OnChangeToAwake(cancelAnimation);
    onAwake();
    for (const Ref<AbsCondition>& condition : awakeConditions) condition->OnChangeToAwake();
    for (const Ref<AbsCondition>& condition : exitConditions) condition->OnChangeToAwake();
}

// One call can pass through several states, since each test sees what the step before it left.
// With a startup time of 0, an awake action prepares, begins to execute and takes its first
// execute step in the same call. The warning effect and OnProcess get their turn in every state,
// exit included.
void AbsAction::Process(float deltaTime) {
    if (GameAILog::Tools().AI_logCurrentState)
        GameAILog::LogAIState(
            fmt::format("----- ACTION: {}{}  current {}{}", GetAITag(), fullName, classSpace, StateName()));
    if (GetCurrentState() == &awakeState) {
        if (IsInterrupted()) SetInterruptState();
        else SetPrepareState();
    }
    if (GetCurrentState() == &prepareState) StepPrepare(deltaTime);
    if (GetCurrentState() == &executeState) StepExecute(deltaTime);
    actionWarningEffectController.Update(deltaTime);
    OnProcess(deltaTime);
}

bool AbsAction::IsInterrupted() const {
    // The STUN action is exempt, as otherwise the very state it goes with would end it.
    return !bypassCheckState && !IsAvailableInputMove(body.entity) && GetConfigName() != ActionName::STUN;
}

void AbsAction::SetPrepareState() {
    stateMachine.SetState(&prepareState);
    LogChange("-------PREPARE action: ", " to Prepare---------");
    ResetStartupTime();
    OnChangeToPrepare();
}

void AbsAction::ResetStartupTime() {
    // startupTime runs down while randomStartupTime keeps the draw for the log.
    startupTime = randomStartupTime = AITools::Pick(config->originalStartupTime);
    if (!GameAILog::Tools().AI_logChangeState) return;
    GameAILog::LogAIChangeState(Format("---------RESET PREPARE TIME:{0}{1} {2} original {3} --------------", GetAITag(),
                                       fullName, startupTime, randomStartupTime));
}

// The time is tested again after OnPrepare, so no extra call is lost. With 0.5 to go and steps of
// 0.25, the second step reaches 0 and executes at once. A derived OnPrepare that never lowers
// startupTime keeps the action here.
void AbsAction::StepPrepare(float deltaTime) {
    if (IsInterrupted()) return SetInterruptState();
    if (startupTime > 0) OnPrepare(deltaTime);
    if (startupTime <= 0) SetExecuteState();
}

void AbsAction::ReducePrepareTime(float value) {
    if (startupTime <= 0) return;
    startupTime -= value;
    if (!GameAILog::Tools().AI_logPrepare) return;
    GameAILog::LogAIPrepare(Format("ONPREPARE : {0}{1} excute after: {2}original: {3}", GetAITag(), fullName,
                                   AITools::Round(startupTime), randomStartupTime));
}

void AbsAction::SetExecuteState() {
    stateMachine.SetState(&executeState);
    ActiveBuff(ActionStateExecuteBuff::EXCUTE);
    rimLight.Start();
    // The mind is told before the action's own OnExecute, and the exit conditions after it.
    aiComponent->InvokeExecuteAction(this);
    OnExecute();
    for (const Ref<AbsCondition>& condition : exitConditions) condition->OnExecute();
    LogChange("---------EXCUTE action: ", "");
}

void AbsAction::StepExecute(float deltaTime) {
    // The exit is tested before the interruption, so an action that is done in the same step as
    // its fighter is stopped leaves as finished, with isInterrupted still false.
    if (CheckExit()) return SetExitState();
    if (IsInterrupted()) return SetInterruptState();
    aiComponent->InvokeRunAction(this);
    OnExecute(deltaTime);
    for (const Ref<AbsCondition>& condition : exitConditions) condition->OnExecuteAction(deltaTime);
}

// A required condition that does not hold outweighs any that do, and leaves the decision to
// IsExit. Otherwise one that holds is enough. Without exit conditions IsExit decides alone, and by
// default it then ends the action at the first check.
bool AbsAction::CheckExit() {
    bool anyHolds = false;
    for (const Ref<AbsCondition>& condition : exitConditions) {
        if (condition->IsMeetCondition()) anyHolds = true;
        else if (condition->require) return IsExit();
    }
    return anyHolds || IsExit();
}

void AbsAction::SetInterruptState() {
    // Has to be set before the exit, whose listeners read it; OnChangeToExit clears it again.
    isInterrupted = true;
    SetExitState();
    LogChange("----------INTERUPT action:", "---------------");
}

void AbsAction::SetExitState() {
    stateMachine.SetState(&exitState);
    LogChange("----------EXIT action:", "[-]---------------");
    ActiveBuff(ActionStateExecuteBuff::EXIT);
    OnChangeToExit();
}

// Point and cooldowns are renewed before the mind is told, so its listeners see the values for the
// next run. isInterrupted is cleared only after they have been told.
void AbsAction::OnChangeToExit() {
    ResetPoint();
    SetNewTimeToFinishLocalCooldown();
    SetNewTimeToFinishCooldown();
    rimLight.Stop();
    for (const Ref<AbsAIBuff>& buff : buffList)
        if (buff->GetBuffType() == AIBuffType::PER_ACTION && buff->HasExecuted()) buff->SetExitByAction();
    actionWarningEffectController.Exit();
    aiComponent->InvokeExit(this);
    isInterrupted = false;
    OnExit();
}

// An override that does not call this one leaves the conditions unaware that the run is over.
void AbsAction::OnExit() {
    for (const Ref<AbsCondition>& condition : awakeConditions) condition->OnExitAction();
    for (const Ref<AbsCondition>& condition : exitConditions) condition->OnExitAction();
}

void AbsAction::ActiveBuff(ActionStateExecuteBuff state) {
    for (const Ref<AbsAIBuff>& buff : buffList)
        if (buff->GetStateExecuteBuff() == state) buff->Enter();
    // A one-time buff that has executed leaves the list for good, since only Build fills it; later
    // runs go without it.
    std::erase_if(buffList,
                  [](const auto& buff) { return buff->GetBuffType() == AIBuffType::ONE_TIME && buff->HasExecuted(); });
}

// ---- The trace

std::string AbsAction::GetAITag() const { return " ( " + aiComponent->mobType + " ) "; }

void AbsAction::LogChange(const char* opening, const char* closing) const {
    // The switch is tested first, so that no text is put together while the trace is off.
    if (GameAILog::Tools().AI_logChangeState)
        GameAILog::LogAIChangeState(fmt::format("{}{}({}){}{}", opening, GetAITag(), id, fullName, closing));
}

void AbsAction::LogTime(const char* what, float seconds) const {
    if (GameAILog::Tools().AI_logChangeState)
        GameAILog::LogAIChangeState(
            Format("-------SET {0} TIME:{1}{2} {3}--------", what, GetAITag(), fullName, seconds));
}

const char* AbsAction::StateName() const {
    if (GetCurrentState() == &awakeState) return "AwakeState";
    if (GetCurrentState() == &prepareState) return "PrepareState";
    return HasExited() ? "ExitState" : "ExcuteState";
}

}
