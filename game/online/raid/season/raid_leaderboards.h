#pragma once
#include "game/app/time_engines.h"
#include "game/online/leaderboard_timer.h"
#include "game/records/raid_data.h"
#include <set>

namespace online {
namespace raid {
class UserInfo;
}

class RaidLeaderboardRowData : public Object {
public:
    RaidLeaderboardRowData() = default;
    explicit RaidLeaderboardRowData(const raid::UserInfo& user);
    void ValidateData();  // an unknown class becomes the first

    std::string userId;
    int battleCount = 0, bossKill = 0;
    std::int64_t totalPlayTime = 0;  // milliseconds
    std::string displayName;
    int level = 0;
    std::int64_t power = 0;
    int groupId = 1;  // his class
    int rank = 0;
    std::string countryCode;
};
using RaidRows = std::vector<Ref<RaidLeaderboardRowData>>;

// The leaderboards of the last download, one for each difficulty. The one that came last is renewed after a while, as
// long as the screen is open.
class RaidLeaderboardCacheData : public Object, public app::SimTimeObserver {
public:
    RaidRows GetRowDatas(RaidDifficulty difficulty) const;
    void UpdateLeaderboard(RaidDifficulty difficulty, const std::vector<Ref<raid::UserInfo>>& users);
    void GiveUpLeaderboard(RaidDifficulty difficulty) { awaited.erase(difficulty); }
    void ResetLeaderboard();

    bool HasGetLeaderboardDataFromServer(RaidDifficulty difficulty) const { return hasGetData.Contains(difficulty); }
    bool HasRequestedLeaderboard(RaidDifficulty difficulty) const { return hasRequested.Contains(difficulty); }
    void SetHasRequestedLeaderboard(RaidDifficulty difficulty);
    bool IsAwaited(RaidDifficulty difficulty) const { return awaited.contains(difficulty); }

    void UpdateCooldown(float seconds) { refresh.SetInterval(seconds); }
    int GetTimeToRefreshLeaderboard() const { return refresh.SecondsLeft(); }
    void SetShown(bool shown) { refresh.isShown = shown; }  // by the screen that has them
    void OnSimTime(std::uint32_t milliseconds) override;

private:
    ByDifficulty<RaidRows> leagueData;
    ByDifficulty<bool> hasGetData, hasRequested;
    std::set<RaidDifficulty> awaited;
    LeaderboardTimer refresh;
    RaidDifficulty curDifficulty = RaidDifficulty::Normal;
};

}
