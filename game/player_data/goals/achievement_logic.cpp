/*
 * Ties the achievement table to the hero's saved progress through an UnlockableSystem and passes
 * on which goals an update has newly reached. The constructor defines everything; after that
 * UpdateMetric is the way in. The tools at the end work on the saved data alone and need no
 * system.
 */
#include "game/player_data/goals/achievement_logic.h"
#include "engine/core/guard.h"

namespace player_data {

using config::JsonAchievementConfig;

AchievementLogic::AchievementLogic(Ref<JsonAchievementConfig> config, Ref<AchievementData> data)
    : achievementConfig(std::move(config)), achievementData(std::move(data)) {
    // Has to come first, since DefineProperties raises an error for a condition without a saved
    // progress.
    AddMissingProgresses(achievementConfig->properties, achievementData->progresses);
    DefineProperties(*unlockableSystem, ValuesOf(achievementConfig->properties), achievementData->progresses);
    DefineMetrics(*unlockableSystem, achievementConfig->metrics);
    DefineEntities(*unlockableSystem, ValuesOf(achievementConfig->achievements));
    unlockableSystem->checkEntities();
}

AchievementLogic::Entities AchievementLogic::UpdateMetric(Metric metric, int value, const Cookies& cookies) {
    Entities told;
    Guard(LogLevel::Error, "achievement metric " + ToText(metric), [&] {
        unlockableSystem->updateMetric(int(metric), value, cookies);
        const Entities reached = unlockableSystem->checkEntities();
        actionUpdateMetric(metric);
        actionUnlockedEntities(reached);
        // Set last, so a listener that throws leaves the result empty although the value has been
        // counted.
        told = reached;
    });
    return told;
}

int AchievementLogic::GetValueByMetricId(Metric metric, const Cookies& cookies) const {
    const auto fed = unlockableSystem->findPropertiesByMetricId(int(metric), cookies);
    return fed.empty() ? 0 : fed.front()->getValue();
}

bool AchievementTools::HasAchievementCanClaim(AchievementData& data, const Achievements& achievements) {
    return std::ranges::any_of(achievements, [&](auto& goal) {
        // Goes by the saved isUnlock flag, while IsUnlockAchievement compares the progress with
        // the requirement.
        auto& item = data.GetAchievementItemData(goal->id);
        return item.isUnlock && !item.isClaimed;
    });
}

AchievementTools::Achievements& AchievementTools::SortAchievement(Achievements& achievements, AchievementData& data) {
    const auto GetOrder = [&](const Ref<AchievementItem>& goal) {
        // Asked first because a claimed goal still meets its requirement and would otherwise sort
        // to the front with -1.
        if (IsClaimedAchievement(*goal, data)) return 1;
        return IsUnlockAchievement(*goal, data) ? -1 : 0;
    };
    std::ranges::stable_sort(achievements, {}, [&](auto& goal) { return std::pair(GetOrder(goal), goal->order); });
    return achievements;
}

}
