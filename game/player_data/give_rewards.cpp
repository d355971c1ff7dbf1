#include "game/player_data/give_rewards.h"
#include "game/app/signals.h"
#include "game/player_data/resource_commands.h"

namespace player_data {

static void Give(const ItemList& rewards, bool show, const std::string& source, RewardReason reason) {
    app::SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(
        Make<AddRewardParameter>(rewards, Callback<>(), show, source, reason));
}

void GiveRewards(const ItemList& rewards, const std::string& source, RewardReason reason) {
    Give(rewards, true, source, reason);
}
void GiveRewardsUnseen(const ItemList& rewards, const std::string& source, RewardReason reason) {
    Give(rewards, false, source, reason);
}

}
