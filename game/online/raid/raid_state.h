#pragma once
#include "game/app/service.h"
#include "game/online/backend/server_season.h"
#include "game/records/character_data.h"
#include "game/records/raid_data.h"
#include <map>

// What the game knows of the raid while it runs; only the hero's record is saved.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

namespace raid {
class GetSeasonDataResult;
}

class RaidCurrentSeasonDataManager : public ServerSeason {
public:
    void SetSeasonInfo(const raid::GetSeasonDataResult& season);
    int GetSeasonId() const { return seasonId; }  // by which the server keeps it
    bool IsUnderProcess() const;                  // between two seasons
    bool IsOutdatedSeason() const;

private:
    int seasonId = 0;
};

inline const Ref<RaidCurrentSeasonDataManager>& SeasonOfRaid() {
    return app::Service::Get<RaidCurrentSeasonDataManager>();
}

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
    void ForgetCharacterData() { userInfos.clear(); }  // new leaderboards may show others by now

    // A battle that begins at the raid's screen, alone or not, is online: it counts. One from a developers' scene
    // isn't.
    void SetStartBattleInfo(bool isOnline) { isOnlineMode = isOnline; }
    bool IsOnlineMode() const { return isOnlineMode; }

private:
    Companions companions;
    std::map<std::string, Ref<RaidUserInfo>> userInfos;
    bool isOnlineMode = false;
};

inline const Ref<RaidDataManager>& RaidState() { return app::Service::Get<RaidDataManager>(); }

// The party of one battle.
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
