#include "game/config/reward_rows.h"
#include "engine/core/log.h"
#include "game/config/reading/rows.h"

namespace config {
using player_data::ItemInfo, player_data::ItemType;

static const Tables<LevelUpRewardConfig, CharacterLevelUpConfig> tables;
static const Tables<ScenarioStarChestConfig> cloudTables({.allowDownload = true});

Ref<ItemInfo> ParseItemInfo(std::string_view itemType, int value, int quantity) {
    auto type = FindEnum<ItemType>(itemType);
    if (!type) LogError("parse item type error: {}", itemType);
    return Make<ItemInfo>(type.value_or(ItemType::Invalid), value, quantity);
}

player_data::ItemList LevelUpReward::Generate() const {
    player_data::ItemList items;
    auto add = [&](ItemType type, int amount) {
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

static std::string KeyOf(int mapId, ScenarioDifficulty difficulty) {
    return std::to_string(mapId) + "_" + ToText(difficulty);
}
void ScenarioStarChestConfig::OnMapValue(std::string_view) {
    for (auto& [key, chest] : chests) cache[KeyOf(chest->mapId, chest->GetDifficulty())].push_back(chest);
    for (auto& [key, list] : cache) std::ranges::stable_sort(list, {}, &ScenarioStarChestRewardInfo::requireStar);
}
const std::vector<Ref<ScenarioStarChestRewardInfo>>& ScenarioStarChestConfig::GetChestRewardInfos(
    int mapId, ScenarioDifficulty difficulty) const {
    return ListOf(cache, KeyOf(mapId, difficulty));
}

}
