#pragma once
#include "game/config/config_manager.h"
#include "game/records/scenario_difficulty.h"
#include "game/records/item_info.h"

namespace config {

// A reward as table texts write it; a kind that doesn't exist is logged and becomes Invalid.
Ref<player_data::ItemInfo> ParseItemInfo(std::string_view itemType, int value, int quantity);

// What reaching a level grants.
class LevelUpReward : public Object {
    RECORD(LevelUpReward)
    FIELD(int, level) = 0;
    FIELD(int, crystal) = 0;
    FIELD(int, stamina) = 0;
    FIELD(int, soul) = 0;
    player_data::ItemList Generate() const;
};

class LevelUpRewardConfig : public IConfig {
    RECORD(LevelUpRewardConfig)
    FIELD(OrderedMap<Ref<LevelUpReward>>, rewards);
    Ref<LevelUpReward> GetLevelUpReward(int level) const;  // an empty one where there is none
};

class CharacterLevelUpConfig : public IConfig {
    RECORD(CharacterLevelUpConfig)
};

// A chest that opens once the player has enough stars on a map and difficulty. Its id is kept in saves.
class ScenarioStarChestRewardInfo : public Object {
    RECORD(ScenarioStarChestRewardInfo)
    FIELD(int, id) = 0;
    FIELD(int, mapId) = 0;
    FIELD(std::string, difficulty);
    FIELD(int, requireStar) = 0;
    FIELD(std::string, rewardType);
    FIELD(int, value) = 0;
    FIELD(int, quantity) = 0;

    ScenarioDifficulty GetDifficulty() const { return ToEnum(difficulty, ScenarioDifficulty::NORMAL); }
    player_data::ItemType GetItemType() const { return ToEnum(rewardType, player_data::ItemType::Soul); }
    Ref<player_data::ItemInfo> GetItemInfo() const { return ParseItemInfo(rewardType, value, quantity); }
};

class ScenarioStarChestConfig : public IConfig {
    RECORD(ScenarioStarChestConfig)
    FIELD(OrderedMap<Ref<ScenarioStarChestRewardInfo>>, chests);
    void OnMapValue(std::string_view content) override;
    // By stars.
    const std::vector<Ref<ScenarioStarChestRewardInfo>>& GetChestRewardInfos(int mapId,
                                                                             ScenarioDifficulty difficulty) const;

private:
    OrderedMap<std::vector<Ref<ScenarioStarChestRewardInfo>>> cache;
};

// What the rows of the social network's rewards begin with.
struct AbsFacebookRewardInfo {
    RECORD(AbsFacebookRewardInfo)
    FIELD(std::string, rewardType);
    FIELD(int, value) = 0;
    player_data::ItemType GetItemType() const { return ToEnum(rewardType, player_data::ItemType::Invalid); }
    Ref<player_data::ItemInfo> GetItemInfo() const { return Make<player_data::ItemInfo>(GetItemType(), value, 1); }
};

// A row of the gift codes' rewards.
class Reward : public Object {
    RECORD(Reward)
    FIELD(int, rewardId) = 0;  // shared by all rows of one reward
    FIELD(std::string, itemType);
    FIELD(int, itemId) = 0;
    FIELD(int, quantity) = 0;
    player_data::ItemType ItemTypeValue() const { return ToEnum<player_data::ItemType>(itemType); }
};

}
