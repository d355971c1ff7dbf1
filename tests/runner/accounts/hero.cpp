/*
 * Raises the hero to the plan's level and fills his purse to match, through the game's own
 * signals.
 */
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace player_data;
using app::SignalManager;

constexpr int soulPerLevel = 2000;
constexpr int crystalPerLevel = 50;

const AccountStep level("level", AccountStep::Level, [](const AccountPlan& plan) {
    if (plan.IsNew()) return;
    auto hero = CurrentHero();
    // The top plan asks for level 1000000, which is cut down here to the highest that this hero
    // can reach.
    int wanted = std::min(plan.level, UserDataUtils::GetMaxLevel(hero->groupId, hero->subId));
    int exp = UserDataUtils::GetExpNeedToUpToLevel(hero->groupId, hero->subId, wanted);
    // The signal adds experience, so only the missing part is sent.
    SignalManager::Get<AddCharacterExpSignal>()->Dispatch(exp - hero->GetExp());
    if (UserDataUtils::GetCurrentCharacterLevel() != wanted) Fail("the hero has not reached his level");
});

const AccountStep purse("purse", AccountStep::Belongings, [](const AccountPlan& plan) {
    if (plan.IsNew()) return;
    // The level really reached, not the plan's: level 30 gives 60000 soul and 1500 crystal.
    int level = UserDataUtils::GetCurrentCharacterLevel();
    SignalManager::Get<AddCharacterSoulSignal>()->Dispatch(level * soulPerLevel, "Playtest");
    SignalManager::Get<AddCharacterCrystalSignal>()->Dispatch(level * crystalPerLevel, "Playtest");
});

}
}
