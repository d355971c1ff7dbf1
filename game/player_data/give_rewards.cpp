#include "game/player_data/give_rewards.h"
#include "game/app/signals.h"
#include "game/player_data/resource_commands.h"

namespace player_data {

void GiveRewards(const ItemList& rewards, const std::string& source, RewardReason reason) {
    app::SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(
        Make<AddRewardParameter>(rewards, Callback<>(), true, source, reason));
}

}
