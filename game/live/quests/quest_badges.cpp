/*
 * Answers whether the main screen's quest and achievement buttons should carry a badge, from the
 * current hero's data and the features he has unlocked.
 */
#include "game/live/quests/quest_badges.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/achievement_logic.h"

namespace live {

using lobby::FeatureName;
using lobby::FeatureUtils;
using player_data::CurrentHero;

static const Registered<MainSceneDailyQuestButtonNotify, MainSceneButtonAchievementNotify> registered;

bool DailyQuestNotify::IsNotify() {
    // The feature is asked first: a reward behind a locked screen gives no badge.
    return FeatureUtils::IsUnlockFeature(FeatureName::Mission) &&
           CurrentHero()->dailyQuestData->AnyUnlockedQuestNotClaimed();
}

bool AchievementNotify::IsNotify() {
    auto& all = config::GetConfig<config::JsonAchievementConfig>()->GetListAllAchievementItems();
    return FeatureUtils::IsUnlockFeature(FeatureName::Achivement) &&
           player_data::AchievementTools::HasAchievementCanClaim(*CurrentHero()->achievementData, all);
}

}
