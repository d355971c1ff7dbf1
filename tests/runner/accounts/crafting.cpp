/*
 * Gives the hero crafting material of each rarity whose first level he has passed.
 */
#include "game/player_data/user_data_utils.h"
#include "game/records/items/inventory.h"
#include "tests/runner/account.h"

namespace runner {
namespace {

using items::Rarity;
using player_data::CurrentHero;
using player_data::UserDataUtils;

const AccountStep powder("powder", AccountStep::Belongings, [](const AccountPlan& plan) {
    if (plan.IsNew()) return;
    const std::pair<Rarity, int> firstLevels[] = {
        {Rarity::MAGIC, 18}, {Rarity::RARE, 24}, {Rarity::LEGENDARY, 45}, {Rarity::ULTIMATE, 90}};
    for (auto [rarity, firstLevel] : firstLevels) {
        // At level 30 this gives 2 * 12 = 24 of MAGIC and 2 * 6 = 12 of RARE; LEGENDARY starts at
        // 45 and gives none.
        const int levelsAbove = UserDataUtils::GetCurrentCharacterLevel() - firstLevel;
        if (levelsAbove > 0) CurrentHero()->inventoryData->AddMaterial(rarity, 2 * levelsAbove);
    }
});

}
}
