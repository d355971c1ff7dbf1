#pragma once
#include "engine/core/signal.h"
#include "game/config/quests/achievement_config.h"
#include "game/config/quests/daily_quest_config.h"

namespace live {
using namespace engine;

struct QuestUnlockNotifyParameter;

// ---- Daily quests. The screen's signal carries what follows when it closes.
class ShowDailyQuestPopupSignal : public Signal<Callback<>> {};
class ShowNewDailyQuestNotifyPopupSignal : public Signal<> {};
class ClaimDailyQuestSignal : public Signal<Ref<config::DailyQuestConfig::QuestItem>> {};
class ClaimMasterQuestSignal : public Signal<Ref<config::DailyQuestConfig::MasterQuestItem>> {};
class UpdateDailyQuestUISignal : public Signal<> {};  // something was claimed
bool IsDailyQuestPopupOpen();

// ---- Achievements
class ShowAchievementPopupSignal : public Signal<> {};
class ClaimAchievementSignal : public Signal<Ref<config::JsonAchievementConfig::AchievementItem>> {};
class UpdateAchievementPopupSignal : public Signal<> {};

// ---- The notice of a goal that was reached, and what follows it. QuestUnlockNotifyManager shows them in turn.
class ShowAchievementUnlockNotifyPopupSignal : public Signal<QuestUnlockNotifyParameter, Callback<>> {};

}
