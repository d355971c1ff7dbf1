#pragma once
#include "game/app/of_hero.h"
#include "game/doors/goal_notice.h"
#include "game/live/quests/quest_signals.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/ui_services/notice_popup.h"
#include <deque>

// Short notices that slide in, and leave by themselves, when a goal is reached.
namespace live {

// Shows the notices of quests, achievements, the campaign and the piggy banks one after another:
//     app::OfHero<QuestUnlockNotifyManager>()->AddToQueue(QuestUnlockNotifyParameter(*quest));
// They leave the end of a won fight alone, and wait for its result, for the next scene while one loads, and until drawn
// cards are put away.
class QuestUnlockNotifyManager : public Object {
public:
    void AddToQueue(QuestUnlockNotifyParameter notice);

private:
    void GoOnInTime();  // the one that was shown is gone, as its scene may be just now
    static Routine ShowInTime(Ref<QuestUnlockNotifyManager> self);
    void ShowNext();
    std::deque<QuestUnlockNotifyParameter> queue;
    bool isStartQueue = false;
};

class AchievementUnlockNotifyPopup : public ui_services::NoticePopup {
    RECORD(AchievementUnlockNotifyPopup, ui_services::NoticePopup)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Widget>, wg);  // all of it

    void Show(const QuestUnlockNotifyParameter& notice, Callback<> whenDone);
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override;
    void OnDisable() override;
    const Letters& GetLetters() const override;

private:
    Callback<> onFinish;  // when it is gone: its time was over, or its scene has ended
};

// Decides when an achievement counts as reached, marks it and tells the player, once he can find its reward.
class AchievementUnlockNotifyManager : public Object {
public:
    AchievementUnlockNotifyManager(Ref<player_data::AchievementData> data, Ref<config::JsonAchievementConfig> config)
        : achievementData(std::move(data)), config(std::move(config)) {}
    void OnUpdateMetricProgress(player_data::Achievement::MetricsList metric);

private:
    Ref<player_data::AchievementData> achievementData;
    Ref<config::JsonAchievementConfig> config;
};

}
