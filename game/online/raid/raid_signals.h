#pragma once
#include "engine/core/signal.h"
#include "game/config/dungeons/raid_config.h"
#include "game/records/raid_data.h"

namespace player_data {
class MainCharacterData;
}

// The raid outside its battles. All of these run in any scene.
namespace online {
using namespace engine;
using player_data::MainCharacterData;
using RaidRoom = config::RaidBossConfig::Room;

class RaidTeamData;

// ---- The way in. It asks for clock, season and progress, joins a new season, and ends in the raid's screen, in an
// error or on the challenge map.

class CheckShowRaidPopupSignal : public Signal<> {};
class ShowRaidPreparationPopupSignal : public Signal<> {};
class UpdateRaidSeasonEndTimeSignal : public Signal<> {};  // sets the clock by the server's
class OnUpdateRaidSeasonEndTimeSuccessSignal : public Signal<> {};

// ---- Into a battle: a party is asked for, also for a hero alone; the party is shown; the battle is paid and begins

struct FindPartyParameter {
    Ref<RaidRoom> room;
    bool isSingleMode = false;
};
class FindRaidPartySignal : public Signal<FindPartyParameter> {};

struct ShowRaidFindPartyPopupParameter {
    Ref<player_data::MainCharacterData> MainCharacterData;  // the companion
    Ref<RaidRoom> Room;
    bool isSingleMode = false;
};
class ShowRaidFindPartyPopupSignal : public Signal<ShowRaidFindPartyPopupParameter> {};
class CheckEnterRaidOnlineSignal : public Signal<Ref<RaidRoom>> {};   // with the companions that were found
class CheckEnterRaidOfflineSignal : public Signal<Ref<RaidRoom>> {};  // alone
class EnterRaidBossSignal : public Signal<Ref<RaidRoom>, Ref<RaidTeamData>> {};

// ---- Ranks

class GetRaidLeaderboardDataSignal : public Signal<RaidDifficulty> {};
class OnUpdateRaidLeaderboardSignal : public Signal<> {};
struct LoadRaidRankDataParameter {
    Callback<> callback;  // may be none, as in those below
};
class LoadRaidRankDataSignal : public Signal<LoadRaidRankDataParameter> {};
class UpdateRaidPersonalInfoViewSignal : public Signal<> {};
class UpdateRaidTimeLeftViewSignal : public Signal<> {};

struct ShowRaidUserInfoParameter {
    std::string userId;
    int battleCount = 0;
    int bossKill = 0;
    std::int64_t totalPlayTime = 0;  // milliseconds
};
class ShowRaidUserInfoSignal : public Signal<ShowRaidUserInfoParameter> {};
class ShowRaidUserInfoPopupSignal : public Signal<Ref<MainCharacterData>, RaidProgress> {};
class ReshowRaidUserInfoPopupSignal : public Signal<> {};

// ---- Rewards of a season

struct ShowRaidStartNewSeasonParameter {
    Ref<RaidSeasonRankData> currentRank, previousRank;  // the second is none if no past season is told of
};
class ShowRaidStartNewSeasonPopupSignal : public Signal<ShowRaidStartNewSeasonParameter> {};
class ShowRaidSeasonalRewardPopupSignal : public Signal<int> {};  // of a season, by its count

struct LoadSeasonalRewardsStatusParameter {
    std::vector<RaidDifficulty> difficulties;
    Callback<> callback;
    Callback<> failCallback;
};
class LoadSeasonalRewardsStatusSignal : public Signal<LoadSeasonalRewardsStatusParameter> {};
class ClaimRaidEndSeasonRewardSignal : public Signal<RaidLeagueRankData> {};  // by the rank in a past season
class OnClaimRaidEndSeasonRewardSuccessSignal : public Signal<> {};
struct AddRewardFromClaimRaidEndSeasonParameter {
    RaidLeagueRankData RankData;
    int globalKill = 0;
    std::vector<int> milestones;  // that the hero had reached and not claimed
};
class AddRewardFromClaimRaidEndSeasonSignal : public Signal<AddRewardFromClaimRaidEndSeasonParameter> {};

// ---- The milestones of all players

class ShowRaidGlobalRewardPopupSignal : public Signal<int> {};  // of a season, by its count
struct LoadRaidGlobalProgressParameter {
    RaidDifficulty difficulty = RaidDifficulty::Normal;
    Callback<> callback;
    Callback<std::string> failCallback;
};
class LoadRaidGlobalProgressSignal : public Signal<LoadRaidGlobalProgressParameter> {};
class OnLoadRaidGlobalProgressSuccessSignal : public Signal<> {};
struct LoadRaidGlobalRewardStatusParameter {
    RaidDifficulty difficulty = RaidDifficulty::Normal;
    Callback<> callback;
};
class LoadRaidGlobalRewardStatusSignal : public Signal<LoadRaidGlobalRewardStatusParameter> {};
class OnLoadRaidGlobalRewardStatusSuccessSignal : public Signal<> {};
struct ClaimRaidGlobalRewardParameter {
    RaidDifficulty difficulty = RaidDifficulty::Normal;
    int rewardId = 0;
    Callback<> callback;
};
class ClaimRaidGlobalRewardSignal : public Signal<ClaimRaidGlobalRewardParameter> {};
class OnClaimGlobalRewardSuccessSignal : public Signal<> {};
struct AddRewardFromClaimRaidGlobalParameter {
    RaidDifficulty difficulty = RaidDifficulty::Normal;
    int rewardId = 0;
};
class AddRewardFromClaimRaidGlobalSignal : public Signal<AddRewardFromClaimRaidGlobalParameter> {};

}
