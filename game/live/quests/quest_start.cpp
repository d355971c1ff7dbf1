#include "game/live/quests/quest_start.h"
#include "game/app/service.h"
#include "game/doors/feature_unlock.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/live/quests/quest_notices.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/user_data_utils.h"

namespace live {

using app::Service;
using player_data::AchievementLogic;
using player_data::DailyQuestLogic;
using player_data::UserDataUtils;

void InitAchievementLogicCmd::Execute() {
    auto table = config::GetConfig<config::JsonAchievementConfig>();
    auto data = UserDataUtils::GetMainCharacterData()->achievementData;
    auto logic = Make<AchievementLogic>(table, data);
    auto notices = Make<AchievementUnlockNotifyManager>(data, table);
    logic->actionUpdateMetric.Add(notices, &AchievementUnlockNotifyManager::OnUpdateMetricProgress);
    Service::CheckAndSetNewService<AchievementLogic>(logic);
    Service::CheckAndSetNewService<AchievementUnlockNotifyManager>(notices);
}

static void TellOfQuest(int questId) {
    Log("unlocked daily quest id {}", questId);
    if (!lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Mission)) return;
    auto quest = config::GetConfig<config::DailyQuestConfig>()->GetDailyQuest(questId);
    Service::Get<QuestUnlockNotifyManager>()->AddToQueue(QuestUnlockNotifyParameter(*quest));
}

static bool IsPossible(const config::DailyQuestConfig::QuestItem& quest) {
    if (quest.feature.empty()) return true;
    const auto feature = ToEnum<app::FeatureName>(quest.feature);
    if (feature == app::FeatureName::Mastery &&
        lobby::MasteryUtils::IsFullyTrained(*UserDataUtils::GetMainCharacterData()))
        return false;
    return lobby::FeatureUtils::IsUnlockFeature(feature);
}

void InitDailyQuestLogicCommand::Execute() {
    auto logic = Make<DailyQuestLogic>(UserDataUtils::GetMainCharacterData()->dailyQuestData,
                                       config::GetConfig<config::DailyQuestConfig>(), IsPossible);
    logic->onQuestUnlockedEvent.Add(TellOfQuest);
    logic->onMasterQuestUnlockedEvent.Add([] { Log("unlocked master quest"); });
    Service::CheckAndSetNewService<DailyQuestLogic>(logic);
}

}
