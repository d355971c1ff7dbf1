/*
 * Builds the unlockable properties of goals from table conditions and saved progresses, and reads
 * the same progresses back for screens. A property shares its Progress with the record, so what
 * the system counts is saved without a copying step.
 */
#include "game/player_data/goals/goal_setup.h"

namespace player_data {

// A condition with another rule than gt stops the setup with an error instead of never being met.
static Ref<unlockable::Cookies::ActivationRule> InitRule(const config::PropertyItem& condition) {
    if (condition.ActivationRule() == config::ActRule::gt)
        return Make<unlockable::Cookies::ActiveIfGreaterThanOrEqual>();
    Raise(ErrorKind::NotSupported, fmt::format("Cannot init rule for property item of id {}", condition.id));
}

void AddMissingProgresses(const OrderedMap<config::PropertyItem>& conditions, Progresses& progresses) {
    for (auto& [key, condition] : conditions)
        if (!FindProgress(progresses, condition.id)) progresses.push_back(Progress::NotReadyProgress(condition.id));
}

void DefineProperties(unlockable::UnlockableSystem& system, const std::vector<config::PropertyItem>& conditions,
                      const Progresses& progresses) {
    for (auto& condition : conditions) {
        auto rule = InitRule(condition);
        auto progress = FindProgress(progresses, condition.id);
        if (!progress) Raise(ErrorKind::InvalidOperation, fmt::format("Cannot find progress of id {}", condition.id));
        // Writes the start value into the hero's record itself; a progress already begun keeps its
        // number.
        if (!progress->IsReadyToUse()) progress->SetProgressValue(condition.initValue);
        system.defineSyncedValueProperty(condition.id, Make<DefaultValue>(progress), rule, condition.activationValue,
                                         condition.initValue, {}, condition.cookies);
    }
}

int GoalRequirement(const config::GoalItem& goal) {
    // Never below 1: a goal without conditions, or with an activation value of 0, requires 1.
    return goal.PropertyItems.empty() ? 1 : std::max(goal.PropertyItems.front().activationValue, 1);
}

int GoalProgress(const config::GoalItem& goal, const Progresses& progresses) {
    if (goal.PropertyItems.empty()) return 0;
    auto progress = FindProgress(progresses, goal.PropertyItems.front().id);
    // A missing progress or one not begun shows as 0, even where the condition has a higher start
    // value.
    return progress && progress->IsReadyToUse() ? progress->GetProgressValue() : 0;
}

}
