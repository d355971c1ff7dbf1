#pragma once
#include "engine/core/signal.h"

namespace live {
using namespace engine;

// Give the account's current hero his achievements and daily quests, once he has been validated.
struct InitAchievementLogicCmd : Command {
    void Execute() override;
};
struct InitDailyQuestLogicCommand : Command {
    void Execute() override;
};

// From now on all that the player does counts for the new day's quests. What is unclaimed is paid, unless he is just
// looking at it.
void BeginDayOfQuests();

}
