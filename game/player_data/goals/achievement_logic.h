#pragma once
#include "game/config/quests/achievement_config.h"
#include "game/player_data/goals/goal_setup.h"

namespace player_data {

namespace Achievement {

// What achievements count, and the cookies that tell cases apart.
ENUM(MetricsList, DEFEAT_BOSS = 0,                           // monster id, difficulty
     UPGRADE_ANY_RUNE_OF_ANY_ACTIVE_SKILL_TO_HIGHEST_LEVEL,  // power, arcane or tactic
     DIE, DISCOVER_A_MAP,                                    // map id, difficulty
     KILL_A_MIMIC, UPGRADE_AN_EQUIPMENT_TO_HIGHEST_LEVEL,    // rarity in small letters, group of equipment
     KILL_A_MONSTER, COMPLETE_A_MAP_WITH_ALL_3_STAR,         // map id, difficulty
     REACH_AN_ATTACK_POWER_LEVEL, REACH_AN_ARMOR_LEVEL, REACH_A_HP_LEVEL, REACH_A_NUMBER_OF_SOUL,
     WIN_ANY_TOWER_FLOOR,  // floor
     REACH_A_MASTERY_LEVEL, REFORGE_AN_EQUIPMENT,
     CRAFT_AN_EQUIPMENT,  // rarity
     OBTAIN_AN_ITEM)      // kind of item, rarity
using enum MetricsList;

}

// The current hero's lifetime goals. A failed update is logged and lost; the event behind it goes on.
class AchievementLogic : public Object {
public:
    using Entities = unlockable::UnlockableSystem::Entities;
    using Metric = Achievement::MetricsList;
    using Cookies = std::vector<std::string>;

    AchievementLogic(Ref<config::JsonAchievementConfig> config, Ref<AchievementData> data);

    Entities UpdateMetric(Metric metric, int value, const Cookies& cookies = {});
    int GetValueByMetricId(Metric metric, const Cookies& cookies = {}) const;  // of the first goal that it feeds

    CallbackList<Metric> actionUpdateMetric;        // after each update
    CallbackList<Entities> actionUnlockedEntities;  // after actionUpdateMetric, also without any

private:
    Ref<config::JsonAchievementConfig> achievementConfig;
    Ref<AchievementData> achievementData;
    Ref<unlockable::UnlockableSystem> unlockableSystem = Make<unlockable::UnlockableSystem>(Make<DefaultLog>());
};

// How screens see an achievement.
namespace AchievementTools {
using AchievementItem = config::JsonAchievementConfig::AchievementItem;
using Achievements = config::JsonAchievementConfig::Achievements;

inline int GetAchievementRequire(const AchievementItem& goal) { return GoalRequirement(goal); }
inline int GetAchievementProgress(const AchievementItem& goal, const AchievementData& data) {
    return GoalProgress(goal, data.progresses);
}
inline bool IsUnlockAchievement(const AchievementItem& goal, const AchievementData& data) {
    return GetAchievementProgress(goal, data) >= GetAchievementRequire(goal);
}
inline bool IsClaimedAchievement(const AchievementItem& goal, AchievementData& data) {
    return data.GetAchievementItemData(goal.id).isClaimed;
}
bool HasAchievementCanClaim(AchievementData& data, const Achievements& achievements);
// Those with a reward to take, then those under way, then the claimed ones.
Achievements& SortAchievement(Achievements& achievements, AchievementData& data);
}

}
