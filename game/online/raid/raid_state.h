#pragma once
#include "game/records/character_data.h"
#include "game/records/raid_data.h"
#include <map>
#include <set>

// What the game knows of the raid while it runs; only the hero's record is saved.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

namespace raid {
class GetSeasonDataResult;
}

// The server's clock and its season, in milliseconds.
class RaidCurrentSeasonDataManager : public Object {
public:
    void SetServerTime(std::int64_t now);
    bool HasLoadServerTime() const { return hasLoadServerTime; }
    std::int64_t GetCurrentTime() const;  // runs on with the device's; 0 until it is known

    void SetSeasonInfo(const raid::GetSeasonDataResult& season);
    bool HasLoadSeasonInfo() const { return hasLoadSeasonInfo; }
    std::int64_t GetServerStartTime() const { return seasonStartTime; }
    std::int64_t GetSeasonEndTime() const { return seasonEndTime; }
    int GetSeasonalCode() const { return seasonalCode; }  // the season's number, from 1
    int GetSeasonId() const { return seasonId; }          // by which the server keeps it
    bool IsUnderProcess() const;                          // between two seasons
    bool IsOutdatedSeason() const;

    bool anotherSeasonStart = false;
    std::set<std::string> heroesAskedFor;  // in this season; what others have saved may be of an older one

private:
    std::int64_t currentTimeInMilisecond = 0, timeStartCheck = 0, seasonEndTime = 0, seasonStartTime = 0;
    int seasonalCode = 1, seasonId = 0, previousSeasonalId = 0;
    bool hasLoadSeasonInfo = false, hasLoadServerTime = false;
    bool isCurrentSeasonUnderTransition = false, isFirstSeason = false;
};

class RaidUserInfo : public Object {
public:
    explicit RaidUserInfo(Ref<MainCharacterData> hero) : mainCharacterData(std::move(hero)) {}
    Ref<MainCharacterData> mainCharacterData;
};

// The next battle's companions, and the heroes of other players that were looked at.
class RaidDataManager : public Object {
public:
    using Companions = std::vector<Ref<RaidUserInfo>>;
    const Companions& GetCompanions() const { return companions; }
    void CacheCompanions(Companions found) { companions = std::move(found); }
    void ResetCompanions() { companions.clear(); }

    Ref<RaidUserInfo> GetCharacterData(const std::string& userId) const;  // or none
    void CacheCharacterData(const std::string& userId, const Ref<RaidUserInfo>& info) {
        userInfos.emplace(userId, info);
    }

    void SetStartBattleInfo(bool isOnline) { isOnlineMode = isOnline; }
    bool IsOnlineMode() const { return isOnlineMode; }

private:
    Companions companions;
    std::map<std::string, Ref<RaidUserInfo>> userInfos;
    bool isOnlineMode = false;
};

// Who fights in one battle.
class RaidTeamData : public Object {
public:
    struct Companion {
        Ref<MainCharacterData> mainCharacterData;
        int companionIndex = 0;
    };
    explicit RaidTeamData(Ref<player_data::MainCharacterData> hero, const RaidDataManager::Companions& party = {});

    Ref<player_data::MainCharacterData> MainCharacterData;
    std::vector<Companion> Companions;
};

}
