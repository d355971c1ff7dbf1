#pragma once
#include "engine/core/signal.h"
#include "engine/core/text.h"
#include "game/config/quests/achievement_config.h"
#include "game/config/quests/daily_quest_config.h"

namespace engine {
class Atlas;
}

namespace live {
using namespace engine;

// A short notice that slides in when a goal is reached.
struct QuestUnlockNotifyParameter {
    QuestUnlockNotifyParameter() = default;
    explicit QuestUnlockNotifyParameter(const config::JsonAchievementConfig::AchievementItem& achievement);
    explicit QuestUnlockNotifyParameter(const config::DailyQuestConfig::QuestItem& quest);
    // The text of `key` is filled with the values. Without an atlas, the icon is found by its name.
    QuestUnlockNotifyParameter(std::string icon, std::string_view key, const std::vector<FormatValue>& values,
                               Ref<Atlas> atlas = {});

    std::string icon;
    std::string text;
    Ref<Atlas> atlas;
};

class TellOfGoalSignal : public Signal<QuestUnlockNotifyParameter> {};  // after those that wait already

}
