/*
 * Answers whether a season is running by the server's clock, looks up cached heroes and numbers a
 * battle's companions.
 */
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_functions.h"

namespace online {

void RaidCurrentSeasonDataManager::SetSeasonInfo(const raid::GetSeasonDataResult& season) {
    SetWindow(season.currentSeasonStartTime, season.currentSeasonEndTime, season.seasonCount);
    seasonId = season.seasonId;
}

// False until the server's time is known. With a season from 100 to 200, it holds at 99 and 201
// but not at 100 or 200.
bool RaidCurrentSeasonDataManager::IsUnderProcess() const {
    return HasLoadServerTime() && (GetCurrentTime() < GetServerStartTime() || IsOutdatedSeason());
}

bool RaidCurrentSeasonDataManager::IsOutdatedSeason() const {
    return HasLoadServerTime() && GetSeasonEndTime() < GetCurrentTime();
}

Ref<RaidUserInfo> RaidDataManager::GetCharacterData(const std::string& userId) const {
    auto found = userInfos.find(userId);
    return found == userInfos.end() ? nullptr : found->second;
}

RaidTeamData::RaidTeamData(Ref<player_data::MainCharacterData> hero, const RaidDataManager::Companions& party)
    : MainCharacterData(std::move(hero)) {
    // The index is the size before the push, so companions count from 0.
    for (auto& companion : party) Companions.push_back({companion->mainCharacterData, int(Companions.size())});
}

}
