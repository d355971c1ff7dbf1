#pragma once
#include "game/battle/ai/action.h"

namespace battle {

// A gate of an action. Among its awake conditions it lets it begin; among its exit conditions it ends it.
class AbsCondition : public RegionObject {
public:
    // Makes one of the class that the settings name for its type; raises.
    static Ref<AbsCondition> Create(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config);
    AbsCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config)
        : require(config->require),
          resetPoint(config->resetPoint),
          absAction(action),
          config(config),
          own(action->body) {}

    const bool require, resetPoint;
    virtual bool IsMeetCondition() = 0;

    // Conditions of both lists are told these.
    virtual void OnChangeToAwake() {}
    virtual void OnExitAction() {}
    // Only those of the awake list are told this, in each step of the mind, whatever the action does.
    virtual void OnExecuteOutOfAction(float /*deltaTime*/) {}
    // Only those of the exit list are told these: the action begins to execute, and each of its steps.
    virtual void OnExecute() {}
    virtual void OnExecuteAction(float /*deltaTime*/) {}

protected:
    bool Reversible(bool holds) const { return holds != config->reverse; }

    const Ref<AbsAction> absAction;
    const Ref<ConditionConfig> config;
    const AIBody own;
};

using ConditionClasses = AIClasses<ConditionType, AbsCondition, const Ref<AbsAction>&, const Ref<ConditionConfig>&>;

inline Ref<AbsCondition> AbsCondition::Create(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config) {
    return ConditionClasses::Find(AIEditorTools::Get()->GetConditionTypeToClassConfig(config->type))
        .make(action, config);
}

}
