#pragma once
#include "game/records/item_info.h"

namespace player_data {

// Grants the current hero a list of rewards and shows them to the player. Where something has to follow the show, send
// AddRewardFromItemInfoSignal instead.
void GiveRewards(const ItemList& rewards, RewardReason reason);
void GiveRewardsUnseen(const ItemList& rewards, RewardReason reason);  // without the show

}
