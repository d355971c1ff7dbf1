/*
 * Scans the whole reward table, since several rows may share an id; an unknown id gives an empty
 * list.
 */
#include "game/config/account/gift_code_config.h"

namespace config {

std::vector<Ref<Reward>> GiftCodeRewardConfig::FindRewardsById(int rewardId) const {
    std::vector<Ref<Reward>> found;
    for (auto& [key, row] : rewards)
        if (row->rewardId == rewardId) found.push_back(row);
    return found;
}

}
