#include "game/online/raid/raid_state.h"
#include "engine/core/time.h"
#include "game/online/raid/raid_functions.h"

namespace online {

static float DeviceMilliseconds() { return float(Time::Real()) * 1000; }

void RaidCurrentSeasonDataManager::SetServerTime(std::int64_t now) {
    currentTimeInMilisecond = now;
    hasLoadServerTime = true;
    timeStartCheck = std::int64_t(DeviceMilliseconds());
}

std::int64_t RaidCurrentSeasonDataManager::GetCurrentTime() const {
    if (!hasLoadServerTime) return 0;
    return currentTimeInMilisecond + std::int64_t(DeviceMilliseconds() - float(timeStartCheck));
}

void RaidCurrentSeasonDataManager::SetSeasonInfo(const raid::GetSeasonDataResult& season) {
    if (season.seasonId != seasonId) heroesAskedFor.clear();
    seasonEndTime = season.currentSeasonEndTime;
    seasonStartTime = season.currentSeasonStartTime;
    seasonalCode = season.seasonCount;
    seasonId = season.seasonId;
    previousSeasonalId = season.previousSeasonId;
    isCurrentSeasonUnderTransition = season.isCurrentSeasonUnderTransition;
    isFirstSeason = season.isFirstSeason;
    hasLoadSeasonInfo = true;
}

bool RaidCurrentSeasonDataManager::IsUnderProcess() const {
    return hasLoadServerTime && (GetCurrentTime() < seasonStartTime || IsOutdatedSeason());
}

bool RaidCurrentSeasonDataManager::IsOutdatedSeason() const {
    return hasLoadServerTime && seasonEndTime < GetCurrentTime();
}

Ref<RaidUserInfo> RaidDataManager::GetCharacterData(const std::string& userId) const {
    auto found = userInfos.find(userId);
    return found == userInfos.end() ? nullptr : found->second;
}

RaidTeamData::RaidTeamData(Ref<player_data::MainCharacterData> hero, const RaidDataManager::Companions& party)
    : MainCharacterData(std::move(hero)) {
    for (auto& companion : party) Companions.push_back({companion->mainCharacterData, int(Companions.size())});
}

}
