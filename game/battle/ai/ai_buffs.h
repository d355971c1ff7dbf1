#pragma once
#include "game/battle/ai/action_effects.h"

namespace battle {

class NewMonsterAIComponent;

// What an action does besides: it strengthens its fighter or changes another action. A PER_ACTION buff comes with each
// run and ends with it; a ONE_TIME buff comes once and lasts for its duration.
class AbsAIBuff : public RegionObject {
public:
    // Makes one of the kind that the settings name; none for an unknown one.
    static Ref<AbsAIBuff> Create(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<AIBuffConfig>& config);
    AbsAIBuff(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<AIBuffConfig>& config);

    std::string GetName() const;
    AIBuffType GetBuffType() const { return config->buffType; }
    ActionStateExecuteBuff GetStateExecuteBuff() const { return config->excuteState; }
    bool IsPassive() const { return GetBuffType() == AIBuffType::PER_ACTION || config->duration == 0; }

    void Enter();  // one that is running begins anew
    bool HasExecuted() const { return hasExecuted; }
    void Update(float deltaTime);
    void SetExitByAction() { isExitByAction = true; }
    bool IsExit() const;
    void Exit();
    virtual void Return() {}  // of what another modifier of its kind has replaced, once that has ended

protected:
    virtual void OnEnter() = 0;
    virtual void OnExit() {}

    const Ref<NewMonsterAIComponent> aiComponent;
    const Ref<AIBuffConfig> config;
    const AIBody self;

private:
    void Log(const char* opening) const;
    float time = 0;
    bool hasExecuted = false, isExitByAction = false;
    FollowingEffect effect;
};

// The buffs that a fighter's actions have given and that are still running, the oldest first.
class AIBuffComponent : public IComponent {
public:
    void AddBuff(const Ref<AbsAIBuff>& buff);
    void RemoveBuff(const Ref<AbsAIBuff>& buff);
    void Update(float deltaTime);
    void EndThoseOfExitedActions();  // in place of Update while the mind is off
    void ClearAllBuff();

private:
    std::vector<Ref<AbsAIBuff>> buffs;
};

}
