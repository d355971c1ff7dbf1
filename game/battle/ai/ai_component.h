#pragma once
#include "game/battle/ai/ai_config.h"
#include "game/battle/world/entity_system.h"
#include <array>

namespace battle {

class AbsAction;

// The mind of a fighter whom the player doesn't steer: its actions, its phase, its target and its clocks.
class NewMonsterAIComponent : public IComponent {
public:
    using Actions = std::vector<Ref<AbsAction>>;

    // An action that can't be built is logged and left out.
    NewMonsterAIComponent(Ref<Entity> self, const ActionConfigs& actionConfigs, Ref<NewAIAdvanceConfig> advanceConfig,
                          std::string mobType, std::vector<int> skillEquipped = {});

    const Ref<Entity> self;
    const std::string mobType;
    const std::vector<int> skillEquipped;
    const Ref<NewAIAdvanceConfig>& GetNewAiAdvanceConfig() const { return newAiAdvanceConfig; }
    bool HasItsFighter() const;  // false once he has left the world

    // ---- On and off
    void SetEnable(bool on) { enable = on; }  // the current action stays as it is
    void Stop();                              // off, and the action lets go of the stick and the buttons
    bool IsSwitchedOn() const { return enable; }
    void Suspend(bool on) { suspended = on; }  // while his player steers him, however it is switched
    bool Enable() const { return enable && !suspended && timeEnable <= 0; }
    void ManualExitAction();
    void Remove();  // at death

    // ---- Actions
    Ref<AbsAction> currentAction;                             // the one begun last, also after its exit
    const Actions& GetActions() const { return candidates; }  // of the phase, then of ALL; each by score
    Actions GetActionsWithType(ActionName name) const;
    Ref<AbsAction> GetAction(int actionId) const;  // may be none

    bool IsInterrupted() const { return false; }
    void SetupInterrupt(std::string_view className, std::string_view replacementClassName);
    void ChangeToInterrupt();  // raises unless the current action has a replacement

    CallbackList<float> On_Move;
    CallbackList<Ref<AbsAction>> On_ExecuteAction, On_RunAction, On_ExitAction;
    void Moving(float deltaTime) { On_Move(deltaTime); }
    void InvokeExecuteAction(const Ref<AbsAction>& action) { On_ExecuteAction(action); }
    void InvokeRunAction(const Ref<AbsAction>& action) { On_RunAction(action); }
    void InvokeExit(const Ref<AbsAction>& action) { On_ExitAction(action); }

    // ---- Phases
    void AddFlag(AIFlag flag);  // in place of the one before
    bool HasFlag(AIFlag flag) const { return flag == phase || flag == AIFlag::ALL; }
    bool HasExecuteFlag(AIFlag flag) const { return flag == phase; }

    // ---- Targets. A list has the best first, and holds until the next search.
    Ref<Entity> currentTarget;
    Ref<Entity> GetDefaultTarget(bool bypassDelay);
    Ref<Entity> GetTarget(const TargetScores& group, const TargetScores& tag, bool bypassDelay);
    const EntityBag& GetTargetList();
    const EntityBag& GetTargetList(const TargetScores& group, const TargetScores& tag);
    static constexpr float GetDelayUpdateTarget() { return 2; }

    // ---- Clocks. Life goes on while the mind is off; the countdowns don't.
    void UpdateByPassCondition(float deltaTime);
    void Update(float deltaTime);
    float GetLifeTime() const { return lifeTime; }

    void SetNewTimeToResetCooldown(float newTime) { timeToResetCooldown = newTime; }
    float GetTimeToResetCooldown() const { return timeToResetCooldown - lifeTime; }
    bool IsFinishCooldown() const { return GetTimeToResetCooldown() <= 0; }
    void SetCooldownAllSkill(float seconds) { cooldownUseSkill = seconds; }
    bool IsFinishCooldownSkill() const { return cooldownUseSkill <= 0; }

    // Fighters who strike in turn (ConditionType::IN_TURN) announce their blow, and wait while another's would land
    // within `shortTime` of theirs, which is `seconds` away. A blow that has been struck or prevented counts no more.
    void AnnounceBlow(const AbsAction& strike);
    bool StrikesNear(float seconds, float shortTime) const;

    static constexpr float GetDelayUpdateAction() { return 0; }
    bool EnableUpdateAction() const { return timeToUpdateAction <= 0; }
    void UpdateActionSuccess();
    float GetLastUpdateTime() const { return lastUpdateTime; }

private:
    struct EntityScore {
        int score;
        Ref<Entity> entity;
        float distance;  // squared
    };
    void BuildActions(const ActionConfigs& actionConfigs);
    void ListCandidates();
    Ref<Entity> FindTarget(const TargetScores& group, const TargetScores& tag);
    void Consider(const Ref<Entity>& entity, const TargetScores& list, bool isGroup);
    void LogCooldowns() const;

    Ref<NewAIAdvanceConfig> newAiAdvanceConfig;
    Actions actions, candidates;
    OrderedMap<Ref<AbsAction>> firstByClass, interruptTransition;
    AIFlag phase = AIFlag::NORMAL;
    std::vector<EntityScore> scores;
    EntityBag targets;
    bool enable = true, suspended = false;
    float lifeTime = 0, timeToResetCooldown = 0, lastUpdateTime = 0;
    const AbsAction* announced = nullptr;
    float timeOfBlow = 0;
    float timeEnable = 0, timeUpdateTarget = 0, timeToUpdateAction = 0, cooldownUseSkill = 0;
};

// Lets each mind decide: the triggers lower the points, and the first action that is down and admitted begins.
class NewMonsterAISystem : public EntityProcessingSystemWithTime {
public:
    explicit NewMonsterAISystem(bool subscribeSimTime = true);
    bool enable = true;                        // else all minds stand still
    CallbackList<std::string> onDroppedError;  // what ended a mind's step; the log is not told

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

}
