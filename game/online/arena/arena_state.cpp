#include "game/online/arena/arena_state.h"
#include "engine/core/time.h"
#include "game/player_data/user_data_utils.h"

namespace online {

static float DeviceMilliseconds() { return float(Time::Real()) * 1000; }

void ArenaCurrentSeasonDataManager::SetServerTime(std::int64_t now) {
    currentTimeInMilisecond = now;
    hasLoadServerTime = true;
    timeStartCheck = std::int64_t(DeviceMilliseconds());
}

std::int64_t ArenaCurrentSeasonDataManager::GetCurrentTime() const {
    if (!hasLoadServerTime) return 0;
    return currentTimeInMilisecond + std::int64_t(DeviceMilliseconds() - float(timeStartCheck));
}

void ArenaCurrentSeasonDataManager::SetSeasonInfo(std::int64_t start, std::int64_t end, int seasonCount) {
    seasonStartTime = start;
    seasonEndTime = end;
    seasonalCode = seasonCount;
    hasLoadSeasonInfo = true;
}

bool ArenaCurrentSeasonDataManager::IsUnderProcess() const {
    return hasLoadServerTime && GetCurrentTime() < seasonStartTime;
}

void DuelArenaStaticData::SetOpponent(Ref<ArenaOpponentInfo> info) {
    opponentInfo = std::move(info);
    selectArenaRuneParameter = nullptr;
}

Ref<DuelArenaData> ArenaUtilities::GetDuelArenaData() {
    return player_data::UserDataUtils::GetMainCharacterData()->duelArenaData;
}

bool ArenaUtilities::IsValidArenaKey() { return GetDuelArenaData()->EntryRemaining() > 0; }

}
