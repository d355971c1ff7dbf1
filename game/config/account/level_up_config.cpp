/*
 * Turns a level's reward row into a list of items. A level without a row yields an empty reward
 * rather than null, so Generate can be called on the result at once and returns no items.
 */
#include "game/config/account/level_up_config.h"
#include "game/config/reading/rows.h"

namespace config {

using player_data::ItemInfo, player_data::ItemType;

static const Tables<LevelUpRewardConfig, CharacterLevelUpConfig> tables;

player_data::ItemList LevelUpReward::Generate() const {
    player_data::ItemList items;
    auto add = [&](ItemType type, int amount) {
        // Zero and negative amounts leave no entry in the list.
        if (amount > 0) items.push_back(Make<ItemInfo>(type, amount, 1));
    };
    add(ItemType::Crystal, crystal);
    add(ItemType::Stamina, stamina);
    add(ItemType::Soul, soul);
    return items;
}
Ref<LevelUpReward> LevelUpRewardConfig::GetLevelUpReward(int level) const {
    auto reward = RowOf(rewards, level);
    return reward ? reward : Make<LevelUpReward>();
}

}
