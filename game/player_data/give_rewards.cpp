/*
 * Both grants go out as one dispatched signal with an empty callback and differ only in the flag
 * for the show, so a change in Give reaches seen and unseen rewards alike.
 */
#include "game/player_data/give_rewards.h"
#include "game/app/signals.h"
#include "game/player_data/resource_commands.h"

namespace player_data {

static void Give(const ItemList& rewards, bool show, RewardReason reason) {
    app::SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(
        Make<AddRewardParameter>(rewards, Callback<>(), show, reason));
}

void GiveRewards(const ItemList& rewards, RewardReason reason) { Give(rewards, true, reason); }
void GiveRewardsUnseen(const ItemList& rewards, RewardReason reason) { Give(rewards, false, reason); }

}
