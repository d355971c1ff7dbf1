#pragma once
#include "game/config/config_manager.h"
#include "game/records/item_info.h"

namespace config {

// A row of the gift codes' rewards.
class Reward : public Object {
    RECORD(Reward)
    FIELD(int, rewardId) = 0;  // shared by all rows of one reward
    FIELD(std::string, itemType);
    FIELD(int, itemId) = 0;
    FIELD(int, quantity) = 0;
    player_data::ItemType ItemTypeValue() const { return ToEnum<player_data::ItemType>(itemType); }
};

// Nothing asks for it yet: what a code gives comes with the code (game/lobby/account/gift_codes.h).
class GiftCodeRewardConfig : public IConfig {
    RECORD(GiftCodeRewardConfig)
    FIELD(OrderedMap<Ref<Reward>>, rewards);
    std::vector<Ref<Reward>> FindRewardsById(int rewardId) const;
};

}
