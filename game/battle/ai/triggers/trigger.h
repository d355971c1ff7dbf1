#pragma once
#include "game/battle/ai/action.h"

namespace battle {

// Lowers the point of an action: a little in each step while something holds, or at once when something happens.
// Steps reach it only as far as its level allows; events always do.
class AbsTrigger : public RegionObject {
public:
    // Makes one of the type that the settings name; none for an unknown one.
    static Ref<AbsTrigger> Create(const Ref<AbsAction>& action, const Ref<ActionTriggerConfig>& config);
    AbsTrigger(const Ref<AbsAction>& action, const Ref<ActionTriggerConfig>& config)
        : triggerLevel(config->triggerLevel), action(action), config(config), own(action->body) {}

    const AITriggerLevel triggerLevel;
    virtual bool IsTrigger() { return true; }
    virtual void OnTrigger(float /*deltaTime*/, float& /*point*/) {}
    virtual void OnRemove() {}  // at death, in each step

protected:
    void Deduct() const { action->ReducePoint(config->pointDeduct); }
    void DeductByChance() const {
        if (AITools::WholeChance(config->rate)) Deduct();
    }

    const Ref<AbsAction> action;
    const Ref<ActionTriggerConfig> config;
    const AIBody own;
};

}
