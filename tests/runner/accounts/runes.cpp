/*
 * Fills the bag of an account that isn't new with runes, in amounts that grow with the hero's
 * current level. Reforge runes and socket runes are counted by separate rules, and a type that
 * fits neither is left out.
 */
#include "game/bag/runes/rune_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"

namespace runner {
namespace {

using namespace items;
using player_data::CurrentHero;
using player_data::UserDataUtils;

constexpr int levelsPerRarity = 20;
constexpr int levelsPerOre = 15;

const AccountStep runes("runes", AccountStep::Belongings, [](const AccountPlan& plan) {
    if (plan.IsNew()) return;
    auto inventory = CurrentHero()->inventoryData;
    int level = UserDataUtils::GetCurrentCharacterLevel();
    for (RuneType type : EnumMembers<RuneType>()) {
        if (RuneTypeExtends::IsReforgeRune(type)) inventory->AddRune(type, RuneRarity::LEGENDARY, level / levelsPerOre);
        if (!RuneTypeExtends::FitsSocket(type)) continue;
        for (RuneRarity rarity : EnumMembers<RuneRarity>()) {
            // At level 50, position 2 leaves 50 - 20 = 30 levels and so 15 runes; position 4
            // leaves -10 and gives none.
            int levelsAbove = level - levelsPerRarity * (RuneRarityMethods::Position(rarity) - 1);
            if (levelsAbove > 0) inventory->AddRune(type, rarity, levelsAbove / 2);
        }
    }
});

}
}
