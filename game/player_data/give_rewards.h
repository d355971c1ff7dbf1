#pragma once
#include "game/records/item_info.h"

namespace player_data {

// Grants the current hero a list of rewards and shows them to the player. The source is for analytics. Where something
// has to follow the show, send AddRewardFromItemInfoSignal instead.
void GiveRewards(const ItemList& rewards, const std::string& source, RewardReason reason);
void GiveRewardsUnseen(const ItemList& rewards, const std::string& source, RewardReason reason);  // without the show

}
