/*
 * Sorts the share rewards when the table is read and finds the one that a given share earns.
 */
#include "game/outside/social/social_reward_table.h"
#include "engine/core/lists.h"

namespace services {

static const config::Tables<FacebookRewardConfig> tables;

void FacebookRewardConfig::OnMapValue(std::string_view) {
    shares = ValuesOf(share);
    std::ranges::stable_sort(shares, {}, &FacebookShareRewardInfo::times);
}

const FacebookShareRewardInfo* FacebookRewardConfig::GetShareRewardInfo(int shareCount) const {
    if (shares.empty() || shares.back().times < shareCount) return nullptr;
    // With rows from 1, 3 and 7, share 4 stops at 7 and takes the row before it, 3. A share below
    // the first row earns nothing.
    auto next = std::ranges::upper_bound(shares, shareCount, {}, &FacebookShareRewardInfo::times);
    return next == shares.begin() ? nullptr : &next[-1];
}

}
