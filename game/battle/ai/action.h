#pragma once
#include "game/battle/ai/action_effects.h"
#include "game/battle/ai/action_states.h"
#include "game/battle/ai/ai_classes.h"
#include "game/battle/ai/ai_tools.h"

namespace battle {

class AbsAIBuff;
class AbsCondition;
class AbsTrigger;
class NewMonsterAIComponent;

// One thing that a mind can decide to do. Its triggers drive its point down; at 0, and if its conditions agree, it may
// be woken. It then prepares, executes until it is done or interrupted, and exits with a fresh point.
class AbsAction : public RegionObject {
public:
    // Makes one of the class that the settings name for its kind; raises.
    static Ref<AbsAction> Create(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<ActionConfig>& config);
    AbsAction(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<ActionConfig>& config);

    const Ref<NewMonsterAIComponent> aiComponent;
    const Ref<ActionConfig> config;
    const AIBody body;
    AIExecuteLevel actionLevel;
    AIFlag flagEnable;
    int id;
    float score;
    bool manualDisable = false;  // its triggers rest
    bool forceDisable = false;   // it can't begin, unless its kind has an IsEnable of its own
    ActionName GetConfigName() const { return config->actionName; }
    const std::string& ToString() const { return fullName; }
    static constexpr std::string_view classSpace = "VORN.BattleSystem.AI.";

    // ---- Its target
    virtual bool IsRequireTarget() const { return true; }
    Ref<Entity> GetCurrentTarget(bool isForceUpdate = false) const;  // may be none
    AIBody Target() const { return GetCurrentTarget(); }
    virtual float SecondsToBlow() const { return 0; }  // from its beginning
    virtual bool MayStillStrike() const { return !HasExited(); }
    const EntityBag& GetTargetList() const;  // the best first; it holds until the next search
    // Whether an event's id means the own fighter or his target. Both are false once the own fighter has gone, since
    // his id may then be another's.
    bool IsSelf(int entityId) const;
    bool IsTarget(int entityId, bool isForceUpdate = false) const;

    // ---- Its point and its cooldown
    float point = 0;
    float randomBasicPoint = 0;  // as it was drawn last
    void ResetPoint();
    void ReducePoint(float value);  // unless it is down already
    const std::vector<Ref<AbsTrigger>>& GetListTriggers() const { return triggerList; }
    void RemoveAllTriggers();

    float timeToFinishRecovery = 0;  // on the mind's clock
    float GetTimeToFinishRecovery() const;
    bool IsFinishLocalCooldown() const { return GetTimeToFinishRecovery() <= 0; }
    void IncreaseLocalCooldown(float value) { timeToFinishRecovery += value; }
    void SetNewTimeToFinishLocalCooldown() { SetNewTimeToFinishLocalCooldown(config->originalLocalCooldown); }
    void SetNewTimeToFinishLocalCooldown(float newCooldown);
    void SetNewTimeToFinishCooldown();  // of the whole mind

    // ---- Whether it may begin
    bool Enable() const;
    bool IsOn() const;              // whatever its target
    virtual bool AwakeCondition();  // may draw, and reset the point
    const std::vector<Ref<AbsCondition>>& GetAwakeConditions() const { return awakeConditions; }

    // ---- Its run
    void ListenOnAwake(Callback<> listener) { onAwake.Add(std::move(listener)); }
    void SetAwakeState(bool cancelAnimation);
    void Process(float deltaTime);
    void SetPrepareState();
    void ReducePrepareTime(float value);
    void SetExecuteState();
    bool CheckExit();
    void SetExitState();  // also when it has exited: all is done again
    void SetInterruptState();
    void TakenDamage(float damage) { OnTakenDamage(damage); }
    const ai::IState* GetCurrentState() const { return stateMachine.CurrentState(); }
    bool HasExited() const { return GetCurrentState() == &exitState; }
    float startupTime = 0;       // left to prepare
    bool isInterrupted = false;  // while listeners are told of an exit that was forced

protected:
    virtual void MapValue() { ResetPoint(); }  // once, before buffs, triggers and conditions are built
    virtual bool IsEnable() const { return !forceDisable; }
    virtual void OnChangeToAwake(bool /*cancelAnimation*/) {}
    virtual void OnChangeToPrepare() {}
    virtual void OnPrepare(float deltaTime) { ReducePrepareTime(deltaTime); }
    virtual void OnExecute() {}
    virtual void OnExecute(float /*deltaTime*/) {}
    virtual void OnProcess(float /*deltaTime*/) {}
    virtual void OnTakenDamage(float /*damage*/) {}
    virtual bool IsInterrupted() const;
    virtual bool IsExit() const { return exitConditions.empty(); }  // asked unless its exit conditions end it
    virtual void OnExit();                                          // tells the conditions

    bool bypassCheckState;  // it runs while the fighter is stunned
    bool bypassSkillState;  // it begins while he casts

private:
    void SetUpStates();
    void Build();
    bool ConditionsAdmit();
    bool Admits(AbsCondition& condition);
    void StepPrepare(float deltaTime);
    void StepExecute(float deltaTime);
    void OnChangeToExit();
    void ActiveBuff(ActionStateExecuteBuff state);
    void ResetStartupTime();

    std::string GetAITag() const;
    void LogChange(const char* opening, const char* closing) const;
    void LogTime(const char* what, float seconds) const;
    const char* StateName() const;

    std::string fullName;
    ai::StateMachine stateMachine;
    ai::AwakeState awakeState;
    ai::PrepareState prepareState;
    ai::ExecuteState executeState;
    ai::ExitState exitState;
    float randomStartupTime = 0;
    std::vector<Ref<AbsAIBuff>> buffList;
    std::vector<Ref<AbsTrigger>> triggerList;
    std::vector<Ref<AbsCondition>> awakeConditions, exitConditions;
    ActionWarningEffectController actionWarningEffectController;
    RimLight rimLight;
    CallbackList<> onAwake;
};

using ActionClasses = AIClasses<ActionName, AbsAction, const Ref<NewMonsterAIComponent>&, const Ref<ActionConfig>&>;

}
