/*
 * Builds the triggers that pull down the point of an AI action, and picks each by the type in its
 * settings. Some are polled: IsTrigger tells whether the condition holds now, and OnTrigger then
 * lowers the point. Others subscribe to events in their constructor and deduct from the callback,
 * outside the steps. HpLostInTimeTrigger and OnAttachModifierTrigger mix both: events only add to
 * a tally, which the next step judges. Listeners on the damage system and on the entity manager
 * are taken off again in OnRemove.
 */
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/triggers/skill_range.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/modifiers/modifier.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"

namespace battle {

namespace {

using Action = const Ref<AbsAction>&;
using Config = const Ref<ActionTriggerConfig>&;

// ---- While something holds

struct DeductOverTimeTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    // The rate is multiplied by the length of the step, so the loss per second is the same at each
    // frame rate: 10 points per second over a step of 0.02 s take 0.2. It writes to the point
    // handed in and not through ReducePoint.
    void OnTrigger(float deltaTime, float& point) override { point -= config->pointPerSeconds * deltaTime; }
};

// These two look at all targets, not only the best.
struct TargetListTrigger : DeductOverTimeTrigger {
    using DeductOverTimeTrigger::DeductOverTimeTrigger;
    // One target on the asked side is enough, so both ranges can hold at once: with a range of 5
    // and targets at 3 and 8, HasAny(true) and HasAny(false) are both true. An empty list gives
    // false for either.
    bool HasAny(bool inRange) const {
        for (const Ref<Entity>& target : action->GetTargetList()) {
            bool isNear = config->ignoreY ? own.IsWithinX(target, config->range) : own.IsWithin(target, config->range);
            if (isNear == inRange) return true;
        }
        return false;
    }
};
struct CloserThanRangeTrigger : TargetListTrigger {
    using TargetListTrigger::TargetListTrigger;
    bool IsTrigger() override { return HasAny(true); }
};
struct FurtherThanRangeTrigger : TargetListTrigger {
    using TargetListTrigger::TargetListTrigger;
    // A listed target beyond the range isn't enough here: the action must also have a current
    // target.
    bool IsTrigger() override { return action->GetCurrentTarget() && HasAny(false); }
};

struct CloserThanRangeXTrigger : DeductOverTimeTrigger {
    using DeductOverTimeTrigger::DeductOverTimeTrigger;
    bool IsTrigger() override { return own.IsWithinX(action->Target(), config->rangeX); }
};
struct FurtherThanRangeXTrigger : DeductOverTimeTrigger {
    using DeductOverTimeTrigger::DeductOverTimeTrigger;
    bool IsTrigger() override { return !own.IsWithinX(action->Target(), config->rangeX); }
};
struct CloserThanRangeXButOutOfRangeTrigger : DeductOverTimeTrigger {
    using DeductOverTimeTrigger::DeductOverTimeTrigger;
    // Holds for a target that is near along X but still out of reach because of its height. With
    // rangeX 2 and range 3, a target 1 across and 4 up counts, while one 1 across and 1 up
    // doesn't.
    bool IsTrigger() override {
        AIBody target = action->Target();
        return own.IsWithinX(target, config->rangeX) && !own.IsWithin(target, config->range);
    }
};
struct TargetOnAirTrigger : DeductOverTimeTrigger {
    using DeductOverTimeTrigger::DeductOverTimeTrigger;
    // The target must stand at least as high as the own head, so a small hop beside the fighter
    // doesn't count. The null test comes first because the height is read from the target's body.
    bool IsTrigger() override {
        AIBody target = action->Target();
        return target && target.Position().y >= own.Head().y && own.IsWithinX(target, config->rangeX);
    }
};

struct TargetHoldAttackTrigger : DeductOverTimeTrigger {
    using DeductOverTimeTrigger::DeductOverTimeTrigger;
    bool IsTrigger() override {
        AIBody target = action->Target();
        // Not each target needs to have an input component, so this is asked before Input() is
        // used.
        if (!target || !target.entity->HasComponent<CharacterInputComponent>()) return false;
        if (!target.Input().IsInputAttack()) return false;
        // Not by his clips: they move with the pictures, and a replay has others.
        using namespace StateName;
        // The first combo attack is left out: the button must be held and the chain must have
        // reached its second attack.
        return target.IsIn(COMBO_ATTACK_2) || target.IsIn(COMBO_ATTACK_3) || target.IsIn(COMBO_ATTACK_4);
    }
};

struct TargetApproachedTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    bool IsTrigger() override { return own.IsWithin(action->Target(), config->range); }
    // Takes the full pointDeduct in each step that reaches it, not scaled by time: 5 points over
    // 10 steps in range make 50.
    void OnTrigger(float, float&) override { Deduct(); }
};

struct AlwaysTrueTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    // Sets the point to 0 whatever it was, instead of subtracting. NoTargetTrigger inherits this
    // and narrows only the condition.
    void OnTrigger(float, float& point) override { point = 0; }
};
struct NoTargetTrigger : AlwaysTrueTrigger {
    using AlwaysTrueTrigger::AlwaysTrueTrigger;
    bool IsTrigger() override { return !action->GetCurrentTarget(); }
};

// ---- Once in a life

struct OneTimeTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    bool IsTrigger() override { return !hasExecuted; }
    // Nothing sets hasExecuted back, so the deduction happens once for each trigger object. The
    // log shows the point after the loss.
    void OnTrigger(float, float& point) override {
        point -= config->pointDeduct;
        Log("{} {}", ToText(action->GetConfigName()), ToText(point));
        hasExecuted = true;
    }
    bool hasExecuted = false;
};

// Fires once, when the share of health left is at or below hpDrop percent: 30 of 120 health is 25
// percent and meets an hpDrop of 25. The count then falls to 0, so healing above the threshold and
// dropping again does nothing. Subclasses change only whose health is read.
struct HpThresholdTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    virtual Ref<Entity> Watched() const { return own.entity; }
    bool IsTrigger() override {
        Ref<Entity> watched = count > 0 ? Watched() : nullptr;
        return watched && watched->HasComponent<HealthComponent>() &&
               AIBody(watched).HealthShare() * 100 <= config->hpDrop;
    }
    void OnTrigger(float, float&) override {
        --count;
        Deduct();
    }
    int count = 1;
};
struct BossHpThresholdTrigger : HpThresholdTrigger {
    using HpThresholdTrigger::HpThresholdTrigger;
    // Looked up by tag on each check, so a boss that appears later is still found. While there is
    // none, the null result keeps the trigger quiet without using up its count.
    Ref<Entity> Watched() const override {
        return own.entity->entityWorld->tagManager->GetEntity(BattleUtils::BOSS_TAG);
    }
};

// ---- What the other actions of the mind do

struct AfterActionTrigger : AbsTrigger {
    AfterActionTrigger(Action action, Config config) : AbsTrigger(action, config) {
        action->aiComponent->On_ExitAction.Add(this, &AfterActionTrigger::OnExitAction);
    }
    // An interrupted action doesn't count as done. The points are deducted even when the cooldown
    // below stays as it is.
    void OnExitAction(const Ref<AbsAction>& exited) {
        if (exited->id != config->actionId || exited->isInterrupted || !action->Enable()) return;
        Deduct();
        // The new cooldown may prolong the running one but not cut it short. At life time 10 a
        // newCooldown of 3 ends at 13: it replaces a recovery that ends at 12, but not one that
        // ends at 15.
        bool lengthens = config->newCooldown + action->aiComponent->GetLifeTime() >= action->timeToFinishRecovery;
        if (config->resetCooldown && lengthens) action->SetNewTimeToFinishLocalCooldown(config->newCooldown);
    }
};

struct OnExecuteActionTrigger : AbsTrigger {
    OnExecuteActionTrigger(Action action, Config config) : AbsTrigger(action, config) {
        action->aiComponent->On_ExecuteAction.Add(this, &OnExecuteActionTrigger::OnExecuteAction);
    }
    void OnExecuteAction(const Ref<AbsAction>& begun) {
        if (begun->id == config->actionId && action->Enable()) DeductByChance();
    }
};

struct OnRunActionTrigger : AbsTrigger {
    OnRunActionTrigger(Action action, Config config) : AbsTrigger(action, config) {
        action->aiComponent->On_RunAction.Add(this, &OnRunActionTrigger::OnRunAction);
    }
    // The rate goes through RealChance here, but through WholeChance in OnExecuteActionTrigger, so
    // don't copy a rate from one kind of setting to the other without checking its scale.
    void OnRunAction(const Ref<AbsAction>& running) {
        if (running->id == config->actionId && action->Enable() && AITools::RealChance(config->rate)) Deduct();
    }
};

struct ResetPointTrigger : AbsTrigger {
    ResetPointTrigger(Action action, Config config) : AbsTrigger(action, config) {
        action->aiComponent->On_ExecuteAction.Add(this, &ResetPointTrigger::OnExecuteAction);
    }
    void OnExecuteAction(const Ref<AbsAction>& begun) {
        // The action's own start is passed over, so only the start of another one resets its
        // point, whichever id that has.
        if (begun != action) action->ResetPoint();
    }
};

// ---- Wounds

struct WoundTrigger : AbsTrigger {
    // The damage system is shared by the whole battle, so wounds of all fighters arrive here and
    // BeDealDamage sorts out the own ones.
    WoundTrigger(Action action, Config config) : AbsTrigger(action, config) {
        DamageCalculationSystem::ListenOnBeDealDamage({this, &WoundTrigger::BeDealDamage});
    }
    // The pair of object and method must match the one given in the constructor. OnRemove comes in
    // each step of death, so the call is repeated after the listener is already gone.
    void OnRemove() override { DamageCalculationSystem::UnListenOnBeDealDamage({this, &WoundTrigger::BeDealDamage}); }
    void BeDealDamage(int entityId, int, float damage, DamageSource) {
        // Wounds taken while the action is disabled are dropped, not saved up for later.
        if (action->IsSelf(entityId) && action->Enable()) OnWound(damage, own.Health().MaxHealth());
    }
    virtual void OnWound(float damage, float maxHealth) = 0;
};

// Deducts for each `hpLost` percent.
struct HpLostTrigger : WoundTrigger {
    using WoundTrigger::WoundTrigger;
    // Keeps the steps out: all the work is done when a wound arrives.
    bool IsTrigger() override { return false; }
    // Cuts the loss into whole portions of hpLost percent and keeps the rest. With 200 max health,
    // hpLost 10 and 50 health lost, steps is 2.5: two portions are deducted, and hp becomes 200 *
    // 0.5 * 10 / 100 = 10, the half portion that the next wound builds on.
    void OnWound(float damage, float maxHealth) override {
        // A portion of 0 percent would divide by zero below.
        if (config->hpLost <= 0) return;
        hp += damage;
        float steps = hp / maxHealth * 100 / config->hpLost;
        float whole = std::trunc(steps);
        if (whole < 1) return;
        hp = maxHealth * (steps - whole) * config->hpLost / 100;
        action->ReducePoint(config->pointDeduct * whole);
    }
    float hp = 0;  // lost, and not yet counted
};

// Each wound opens a window of `timeThreshold` seconds, within which `hpLost` percent must be lost.
class HpLostInTimeTrigger : public WoundTrigger {
public:
    using WoundTrigger::WoundTrigger;
    // Only adds up the loss, in percent of max health, until the next step uses it. Negative
    // damage counts as 0, so it can't make up for a wound.
    void OnWound(float damage, float maxHealth) override { newDmgReceive += std::max(0.0f, damage / maxHealth * 100); }

    // The new window opens before the count, so a wound also counts towards its own window. With
    // hpLost 20, a wound of 12 percent leaves 8; another of 9 percent within the time brings that
    // to -1 and fires. All windows then close, the newest too, even if the action is disabled and
    // nothing is deducted. Wounds between two steps share one window.
    void OnTrigger(float deltaTime, float&) override {
        if (newDmgReceive != 0) windows.push_back({config->timeThreshold, config->hpLost});
        if (CountDown(deltaTime)) {
            if (action->Enable()) Deduct();
            windows.clear();
        }
        std::erase_if(windows, [](const Data& window) { return window.time <= 0; });
        newDmgReceive = 0;
    }

private:
    struct Data {
        float time, hpPercent;  // left
    };
    // Health is taken off before time, so a wound in the last step of a window still counts. The
    // early return leaves later windows untouched, which doesn't matter because the caller then
    // clears them all.
    bool CountDown(float deltaTime) {
        for (Data& window : windows) {
            window.hpPercent -= newDmgReceive;
            if (newDmgReceive > 0 && window.hpPercent <= 0) return true;
            window.time -= deltaTime;
        }
        return false;
    }
    std::vector<Data> windows;
    float newDmgReceive = 0;
};

// ---- Modifiers

struct WhileEnabledTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    // For steps this is the usual condition, but ModifierTrigger also asks it in its callback,
    // where no step has checked it.
    bool IsTrigger() override { return action->Enable(); }
};

struct ModifierTrigger : WhileEnabledTrigger {
    ModifierTrigger(Action action, Config config) : WhileEnabledTrigger(action, config) {
        DungeonService::Observer()->ListenOnAttachModifier({this, &ModifierTrigger::OnAttachModifier});
    }
    void OnAttachModifier(int entityId, const Ref<Modifier>& modifier) {
        // The observer reports modifiers on all entities. Those that come while the action is
        // disabled are not passed on to OnAttach.
        if (IsWatched(entityId) && IsTrigger() && modifier->Type() == config->modifier) OnAttach();
    }
    virtual bool IsWatched(int entityId) const = 0;
    virtual void OnAttach() = 0;
};

// The count outlasts a window that runs out.
struct OnAttachModifierTrigger : ModifierTrigger {
    using ModifierTrigger::ModifierTrigger;
    bool IsWatched(int entityId) const override { return action->IsSelf(entityId); }
    // The first modifier starts the clock, and further ones don't prolong it. timeThreshold must
    // be above 0, or OnTrigger returns early each time and the count is never looked at.
    void OnAttach() override {
        ++count;
        if (t <= 0) t = config->timeThreshold;
    }
    // With 2 attachments required, one whose window runs out still counts: the next opens a new
    // window, finds the count at 2 and fires in the following step. Clock and count are cleared
    // before the chance is rolled, so a failed roll uses them up as well.
    void OnTrigger(float deltaTime, float&) override {
        if (t <= 0) return;
        t -= deltaTime;
        if (count < config->attachTimesRequireInTime) return;
        t = 0;
        count = 0;
        DeductByChance();
    }
    float t = 0;
    int count = 0;
};

struct OnTargetBeAttachModifierTrigger : ModifierTrigger {
    using ModifierTrigger::ModifierTrigger;
    // Judged by who is the target when the modifier is attached.
    bool IsWatched(int entityId) const override { return action->IsTarget(entityId); }
    void OnAttach() override { DeductByChance(); }
};

// ---- What the target does

struct AfterTargetCastSkillTrigger : AbsTrigger {
    AfterTargetCastSkillTrigger(Action action, Config config) : AbsTrigger(action, config) {
        DungeonService::Observer()->ListenOnCastSkill({this, &AfterTargetCastSkillTrigger::OnCastSkill});
    }
    void OnCastSkill(int casterId, const std::string& skillId) {
        // The chance is rolled once for each matching cast.
        if (action->IsTarget(casterId) && skillId == config->skillId) DeductByChance();
    }
};

// It goes on listening to each target that it has once listened to.
struct AfterPlayerActionTrigger : AbsTrigger {
    using AbsTrigger::AbsTrigger;
    // There may be no target yet when the trigger is made, so a step registers the listener.
    // hasRegister keeps later steps from adding it again, and drops once there is no target, so
    // that the next one is registered.
    void OnTrigger(float, float&) override {
        Ref<Entity> target = action->GetCurrentTarget();
        if (!target) hasRegister = false;
        if (!target || hasRegister || !action->Enable()) return;
        hasRegister = true;
        if (auto listeners = target->GetComponent<EntityActionListenerComponent>())
            listeners->Add({this, &AfterPlayerActionTrigger::OnTargetAction});
    }
    void OnTargetAction(EntityAction done) {
        if (done == config->entityAction) DeductByChance();
    }
    bool hasRegister = false;
};

// ---- Others come and go

struct GroupTrigger : WhileEnabledTrigger {
    using WhileEnabledTrigger::WhileEnabledTrigger;
    // Both callers may pass null: an added component of another type fails the cast, and a dead
    // entity may lack the component.
    void DeductFor(const Ref<CacheTemplateArgsComponent>& fighter) const {
        if (fighter && fighter->args->heroData->groupId == config->entityGroupId) Deduct();
    }
};

struct OnEntitySpawnTrigger : GroupTrigger {
    OnEntitySpawnTrigger(Action action, Config config) : GroupTrigger(action, config) {
        Entities().AddedComponentEvent.Add(this, &OnEntitySpawnTrigger::OnAdded);
    }
    void OnRemove() override { Entities().AddedComponentEvent.Remove(this, &OnEntitySpawnTrigger::OnAdded); }
    // The event reports each added component of each entity. The one with the template arguments
    // stands for the spawn, because the group id is read from it.
    void OnAdded(const Ref<Entity>&, const Ref<IComponent>& added) {
        DeductFor(Cast<CacheTemplateArgsComponent>(added));
    }
    // Used by the constructor as well as by OnRemove, so both reach the same event. The base class
    // has already set own when the constructor body runs.
    EntityManager& Entities() const { return *own.entity->entityWorld->entityManager; }
};

struct OnEntityDeathTrigger : GroupTrigger {
    OnEntityDeathTrigger(Action action, Config config) : GroupTrigger(action, config) {
        DamageCalculationSystem::ListenToEntityDeath({this, &OnEntityDeathTrigger::OnDeath});
    }
    void OnRemove() override { DamageCalculationSystem::UnListenToEntityDeath({this, &OnEntityDeathTrigger::OnDeath}); }
    void OnDeath(const Ref<Entity>& dead) { DeductFor(dead->GetComponent<CacheTemplateArgsComponent>()); }
};

}

Ref<AbsTrigger> AbsTrigger::Create(Action action, Config config) {
    // There is no default case, so compilers can warn when a new type is not handled here. A value
    // outside the list falls through to the empty reference, which callers must expect.
    switch (config->type) {
        using enum ActionTriggerType;
        case FUTHER_THAN_RANGE: return Make<FurtherThanRangeTrigger>(action, config);
        case CLOSER_THAN_RANGE: return Make<CloserThanRangeTrigger>(action, config);
        case DEDUCT_OVER_TIME: return Make<DeductOverTimeTrigger>(action, config);
        case CLOSER_THAN_RANGE_X: return Make<CloserThanRangeXTrigger>(action, config);
        case AFTER_ACTION: return Make<AfterActionTrigger>(action, config);
        case CLOSER_THAN_RANGE_X_BUT_OUT_OF_RANGE: return Make<CloserThanRangeXButOutOfRangeTrigger>(action, config);
        case HP_THRESHOLD: return Make<HpThresholdTrigger>(action, config);
        case HP_LOST: return Make<HpLostTrigger>(action, config);
        case FUTHER_THAN_RANGE_X: return Make<FurtherThanRangeXTrigger>(action, config);
        case AFTER_TARGET_ACTION: return Make<AfterPlayerActionTrigger>(action, config);
        case NO_TARGET: return Make<NoTargetTrigger>(action, config);
        case TARGET_ON_AIR: return Make<TargetOnAirTrigger>(action, config);
        case ON_EXCUTE_ACTION: return Make<OnExecuteActionTrigger>(action, config);
        case ON_RUN_ACTION: return Make<OnRunActionTrigger>(action, config);
        case ON_ATTACH_MODIFIER: return Make<OnAttachModifierTrigger>(action, config);
        case ON_TARGET_BEATTACH_MODIFIER: return Make<OnTargetBeAttachModifierTrigger>(action, config);
        case TARGET_HOLD_ATTACK: return Make<TargetHoldAttackTrigger>(action, config);
        case ALWAYS_TRUE: return Make<AlwaysTrueTrigger>(action, config);
        case AFTER_TARGET_CAST_SKILL: return Make<AfterTargetCastSkillTrigger>(action, config);
        case IN_TARGET_SKILL_RANGE: return Make<InTargetSkillRangeTrigger>(action, config);
        case RESET_POINT_WHEN_ANOTHER_ACTION_AWAKE: return Make<ResetPointTrigger>(action, config);
        case HP_LOST_IN_TIME: return Make<HpLostInTimeTrigger>(action, config);
        case ONE_TIME_TRIGGER: return Make<OneTimeTrigger>(action, config);
        case IN_TARGET_SKILL_PROJECTILE_RANGE: return Make<InTargetSkillProjectileRangeTrigger>(action, config);
        case TARGET_APPROACHED: return Make<TargetApproachedTrigger>(action, config);
        case ON_ENTITY_SPAWN: return Make<OnEntitySpawnTrigger>(action, config);
        case ON_ENTITY_DEATH: return Make<OnEntityDeathTrigger>(action, config);
        case BOSS_HP_THRESHOLD: return Make<BossHpThresholdTrigger>(action, config);
    }
    return {};
}

}
