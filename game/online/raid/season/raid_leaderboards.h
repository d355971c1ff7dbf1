#pragma once
#include "game/app/service.h"
#include "game/online/leaderboard_cache.h"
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

// One leaderboard for each difficulty, with a clock of its own. The chosen one is renewed.
class RaidLeaderboardCacheData : public LeaderboardCache {
public:
    RaidRows GetRowDatas(RaidDifficulty difficulty) const;
    void Choose(RaidDifficulty difficulty);  // and forgets an empty board: somebody may stand there by now
    void UpdateLeaderboard(RaidDifficulty difficulty, const std::vector<Ref<raid::UserInfo>>& users);
    void ResetLeaderboard();

    bool HasGetLeaderboardDataFromServer(RaidDifficulty difficulty) const { return leagueData.Contains(difficulty); }
    bool IsAwaited(RaidDifficulty difficulty) const { return awaited.contains(difficulty); }
    bool HasRequestedLeaderboard(RaidDifficulty difficulty) const {  // and it has come, or still may
        return HasGetLeaderboardDataFromServer(difficulty) || IsAwaited(difficulty);
    }
    void SetHasRequestedLeaderboard(RaidDifficulty difficulty) { awaited.insert(difficulty); }
    void GiveUpLeaderboard(RaidDifficulty difficulty) {
        awaited.erase(difficulty);
        Fail(int(difficulty));
    }
    void ForgetDownloads() override;  // and empty boards: the hero may just have come to stand there

private:
    void Download() override;
    int ChosenBoard() const override { return int(chosen); }

    ByDifficulty<RaidRows> leagueData;
    ByDifficulty<float> dues;  // of those that aren't chosen
    std::set<RaidDifficulty> awaited;
    RaidDifficulty chosen = RaidDifficulty::Normal;
};

inline const Ref<RaidLeaderboardCacheData>& RaidLeaderboards() { return app::Service::Get<RaidLeaderboardCacheData>(); }

}
