#include "game/records/event_data.h"
#include "game/records/saturated.h"

namespace live {

void WarTokenData::AddToken(int amount) {
    token = player_data::Saturated(token + std::abs(std::int64_t(amount)));
    tokenLogData.maxTokenAdded = std::max(tokenLogData.maxTokenAdded, amount);
    tokenLogData.minTokenAdded = std::min(tokenLogData.minTokenAdded, amount);
}

}
