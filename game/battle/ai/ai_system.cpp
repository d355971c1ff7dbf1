/*
 * Runs one step of each mind that the system is given. A step renews the target, updates the mind
 * and its buffs, lets triggers work on the points of the actions, picks the next action and then
 * advances the one that was running. A fallen fighter loses his buffs and his mind instead. The
 * level of an action or trigger decides which cooldowns it must wait for and whether it may cut in
 * on a running action.
 */
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_buffs.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/conditions/condition.h"
#include "game/battle/ai/triggers/trigger.h"
#include "game/battle/models/fighter_model.h"

namespace battle {

namespace {

using Mind = NewMonsterAIComponent;

// A running sub-action yields to anything of a higher level without having exited. Two sub-actions
// do not displace each other this way.
bool GivesWay(const AbsAction& current, const AbsAction& next) {
    return current.actionLevel == AIExecuteLevel::SUB_ACTION && next.actionLevel > AIExecuteLevel::SUB_ACTION;
}

bool IsCandidate(const AbsAction& action) {
    const bool hasTarget = bool(action.GetCurrentTarget());
    return (hasTarget || !action.IsRequireTarget()) && action.IsOn();
}

bool CanTrigger(const Mind& mind, const AbsAction& next, AbsTrigger& trigger) {
    if (!trigger.IsTrigger()) return false;
    // With no current action, or one that gives way, neither cooldowns nor the trigger's level
    // matter. Otherwise the level decides: while a DEFAULT action is still running, only a SUPER
    // trigger gets through.
    if (!mind.currentAction || GivesWay(*mind.currentAction, next)) return true;
    bool free = mind.currentAction->HasExited();
    switch (trigger.triggerLevel) {
        case AITriggerLevel::DEFAULT: return free && mind.IsFinishCooldown() && next.IsFinishLocalCooldown();
        case AITriggerLevel::BYPASS_LOCAL_COOLDOWN: return free && mind.IsFinishCooldown();
        case AITriggerLevel::BYPASS_GLOBAL_COOLDOWN: return free;
        case AITriggerLevel::SUPER: return true;
    }
    return false;
}

void LowerPoints(const Mind& mind, float deltaTime) {
    for (const Ref<AbsAction>& action : mind.GetActions()) {
        if (action->manualDisable || !IsCandidate(*action)) continue;
        for (const Ref<AbsTrigger>& trigger : action->GetListTriggers())
            if (CanTrigger(mind, *action, *trigger)) trigger->OnTrigger(deltaTime, action->point);
        // These run for each candidate, whether or not one of its triggers fired.
        for (const Ref<AbsCondition>& condition : action->GetAwakeConditions())
            condition->OnExecuteOutOfAction(deltaTime);
    }
}

// The awake test comes first: its draws and resets happen whatever the cooldowns say.
bool CanExecute(const Mind& mind, AbsAction& next) {
    if (!next.AwakeCondition()) return false;
    // The first action of a mind waits for no cooldown, not even its own local one.
    if (!mind.currentAction) return true;
    if (!next.IsFinishLocalCooldown()) return false;
    const AbsAction& current = *mind.currentAction;
    bool free = current.HasExited() || GivesWay(current, next);
    switch (next.actionLevel) {
        case AIExecuteLevel::SUB_ACTION:
        case AIExecuteLevel::DEFAULT: return free && mind.IsFinishCooldown();
        case AIExecuteLevel::BYPASS_GLOBAL_COOLDOWN: return free;
        // SUPER skips the global cooldown and interrupts a running action of any lower level, but
        // a running SUPER must exit first. The local cooldown tested above still holds.
        case AIExecuteLevel::SUPER: return free || current.actionLevel != AIExecuteLevel::SUPER;
    }
    return false;
}

// The first action that passes wins, so the order of GetActions is the order of preference.
// Actions after it do not get their awake test in this step.
Ref<AbsAction> GetNextAction(const Mind& mind) {
    for (const Ref<AbsAction>& action : mind.GetActions())
        if (IsCandidate(*action) && CanExecute(mind, *action)) return action;
    return {};
}

void SetNextAction(Mind& mind, const Ref<AbsAction>& next) {
    // Held in a local because mind.currentAction is overwritten below while the old level is still
    // needed. The old action leaves before the new one awakes, and one that has already exited is
    // not made to exit again.
    Ref<AbsAction> current = mind.currentAction;
    if (current && !current->HasExited()) current->SetExitState();
    mind.currentAction = next;
    next->SetAwakeState(current && AITools::ExecuteLevelIsBigger(current->actionLevel, next->actionLevel));
}

void Think(Mind& mind, AIBuffComponent& buffs, float deltaTime) {
    if (HasFallen(mind.self)) {
        buffs.ClearAllBuff();
        mind.Remove();
        return;
    }
    mind.currentTarget = mind.GetDefaultTarget(false);
    mind.UpdateByPassCondition(deltaTime);
    // A mind that is switched off still has the buffs of its exited actions ended, but nothing
    // else moves on.
    if (!mind.Enable()) return buffs.EndThoseOfExitedActions();

    mind.Update(deltaTime);
    buffs.Update(deltaTime);
    if (!mind.EnableUpdateAction()) return;
    Ref<AbsAction> previous = mind.currentAction;  // one that begins now takes its first step in the next
    LowerPoints(mind, deltaTime);
    if (Ref<AbsAction> next = GetNextAction(mind)) SetNextAction(mind, next);
    // After a switch this is the replaced action, which has already exited.
    if (previous) previous->Process(deltaTime);
    mind.UpdateActionSuccess();
}

}

NewMonsterAISystem::NewMonsterAISystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<NewMonsterAIComponent, AIBuffComponent>(), subscribeSimTime) {
    AITools::spawnCount = 0;
}

void NewMonsterAISystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto mind = entity->GetComponent<Mind>();
    if (!mind) return;
    try {
        AIBuffComponent& buffs = *entity->GetComponent<AIBuffComponent>();
        if (enable) Think(*mind, buffs, deltaTime);
        else if (HasFallen(mind->self)) buffs.ClearAllBuff();  // or he would burn on beside the victor
    } catch (const std::exception& error) {
        onDroppedError(error.what());  // this mind loses the rest of its step; the others go on
    }
}

}
