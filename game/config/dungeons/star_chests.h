#pragma once
#include "game/config/reward_rows.h"
#include "game/records/scenario_difficulty.h"

namespace config {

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
    // The chests of a map, by the stars that they ask for.
    const std::vector<Ref<ScenarioStarChestRewardInfo>>& GetChestRewardInfos(int mapId,
                                                                             ScenarioDifficulty difficulty) const;

private:
    OrderedMap<std::vector<Ref<ScenarioStarChestRewardInfo>>> cache;
};

}
