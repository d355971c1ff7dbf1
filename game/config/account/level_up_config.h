#pragma once
#include "game/config/config_manager.h"
#include "game/records/item_info.h"

namespace config {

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

}
