#pragma once
#include "game/ui_services/badge.h"

// A reward of the current hero's quests or achievements waits where he can take it.
namespace live {
using namespace engine;

struct DailyQuestNotify {
    static bool IsNotify();
};
struct AchievementNotify {
    static bool IsNotify();
};

class MainSceneDailyQuestButtonNotify : public ui_services::AbsButtonNotify {
    RECORD(MainSceneDailyQuestButtonNotify, ui_services::AbsButtonNotify)
    bool IsNotify() override { return DailyQuestNotify::IsNotify(); }
};
class MainSceneButtonAchievementNotify : public ui_services::AbsButtonNotify {
    RECORD(MainSceneButtonAchievementNotify, ui_services::AbsButtonNotify)
    bool IsNotify() override { return AchievementNotify::IsNotify(); }
};

}
