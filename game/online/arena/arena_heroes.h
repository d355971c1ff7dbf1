#pragma once
#include "game/app/time_engines.h"
#include "game/records/arena_data.h"
#include <map>

namespace player_data {
class MainCharacterData;
}

namespace online {
using player_data::MainCharacterData;

// Keeps the copy of a hero fresh that other players fight.
class AutoSaveArenaCharacterData : public Object, public app::SimTimeObserver {
public:
    void Enable(const Ref<MainCharacterData>& hero);  // the first copy goes out after a second
    void UpdateCooldown(int seconds) { delay = float(seconds); }
    void OnSimTime(std::uint32_t milliseconds) override;

private:
    Ref<player_data::MainCharacterData> mainCharacterData;
    bool enble = false;
    float time = 1800, delay = 3600;
};

class ArenaUserInfo : public Object {
public:
    Ref<player_data::MainCharacterData> MainCharacterData;
    Ref<online::UserSeasonProgress> UserSeasonProgress;
};

// The heroes of other players that were looked at, as long as the game runs.
class CacheMainCharacterDataManager : public Object {
public:
    Ref<ArenaUserInfo> GetMainCharacterData(const std::string& userId) const;  // or none
    void CacheMaincharacterData(const std::string& userId, const Ref<ArenaUserInfo>& info) {
        dict.emplace(userId, info);
    }

private:
    std::map<std::string, Ref<ArenaUserInfo>> dict;
};

}
