#include "game/app/service.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "tests/runner/account.h"

namespace runner {

// The hero knows his quests, and has begun none of today's.
static const AccountStep quests("quests", AccountStep::Loadout, [](const AccountPlan& plan) {
    if (plan.IsNew()) return;
    player_data::CurrentHero()->dailyQuestData->isNewDailyQuest = false;
    app::Service::Get<player_data::DailyQuestLogic>()->ManualResetQuest();
});

}
