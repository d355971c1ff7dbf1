/*
 * Builds the notice for an achievement or a daily quest. Both short constructors hand icon, text
 * key and translated name to the general one, which translates the key and fills the name into it.
 */
#include "game/doors/goal_notice.h"
#include "engine/render/texture.h"
#include "game/app/localization.h"

namespace live {
using app::LocalizationText;

// Only the key is translated here, so values that need it must arrive translated.
QuestUnlockNotifyParameter::QuestUnlockNotifyParameter(std::string icon, std::string_view key,
                                                       const std::vector<FormatValue>& values, Ref<Atlas> atlas)
    : icon(std::move(icon)), text(Format(LocalizationText::GetString(key), values)), atlas(std::move(atlas)) {}

QuestUnlockNotifyParameter::QuestUnlockNotifyParameter(const config::JsonAchievementConfig::AchievementItem& goal)
    : QuestUnlockNotifyParameter(goal.icon, "UNLOCK_ACHIEVEMENT_NOTIFY",
                                 {LocalizationText::GetString(goal.localizationName)}) {}

QuestUnlockNotifyParameter::QuestUnlockNotifyParameter(const config::DailyQuestConfig::QuestItem& quest)
    : QuestUnlockNotifyParameter(quest.icon, "UNLOCK_DAILYQUEST_NOTIFY",
                                 {LocalizationText::GetString(quest.localizationName)}) {}

}
