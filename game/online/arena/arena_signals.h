#pragma once
#include "engine/core/signal.h"
#include "game/records/arena_data.h"

namespace player_data {
class MainCharacterData;
}

// The arena outside its duels: all of these run in any scene.
namespace online {
using player_data::MainCharacterData;

class ArenaJoinNewSeasonCallBack;

// ---- The way in. It asks for clock, season and progress, joins a new season, and ends in the arena's screen, in an
// error or on the challenge map.

class CheckShowArenaPopupSignal : public Signal<> {};
class ShowArenaPreparationPopupSignal : public Signal<> {};
class ArenaJoinNewSeasonSignal : public Signal<Callback<Ref<ArenaJoinNewSeasonCallBack>>> {};
class UpdateSeasonEndTimeSignal : public Signal<> {};  // sets the clock by the server's
class OnUpdateSeasonEndTimeSuccessSignal : public Signal<> {};
class CheckEnterDuelArenaSignal : public Signal<> {};  // the search for an opponent

// ---- Ranks

class GetArenaLeaderBoardDataSignal : public Signal<> {};
class OnUpdateArenaLeaderBoardSignal : public Signal<> {};
class ViewArenaUserInfoSignal : public Signal<std::string> {};  // by his online id
class ShowUserInfoPopupSignal : public Signal<Ref<MainCharacterData>, Ref<UserSeasonProgress>> {};
class ShowUserMasteryInfoPopupSignal : public Signal<Ref<MainCharacterData>, bool> {};  // whether he may be changed
class ReshowArenaUserInfoSignal : public Signal<> {};

// ---- Rewards

class ClaimDuelArenaParticipateRewardSignal : public Signal<int> {};  // for so many duels in a day
class OnClaimDuelArenaParticipateRewardSignal : public Signal<> {};
class AddRewardFromArenaPromotionRewardSignal : public Signal<int> {};  // for all ranks up to this id
class OnClaimPromotionArenaRankRewardSuccessSignal : public Signal<> {};
class ClaimEndSeasonRewardSignal : public Signal<Ref<RankData>> {};
class OnClaimEndSeasonRewardSuccessSignal : public Signal<> {};
class OnClaimEndSeasonRewardFailedSignal : public Signal<> {};
class AddRewardFromClaimArenaEndSeasonSignal : public Signal<Ref<RankData>> {};
class UpdateArenaTimeLeftViewSignal : public Signal<> {};
class CheckEndSeasonRewardSignal : public Signal<> {};  // whether an older season still has to pay
class OnCheckEndSeasonRewardSuccessSignal : public Signal<> {};

// ---- Popups of seasons and rewards

struct ShowStartNewSeasonParameter {
    Ref<RankData> CurrentRank, PreviousRank;  // the second is none if no past season is told of
};
class ShowStartNewSeasonPopupSignal : public Signal<ShowStartNewSeasonParameter> {};

struct ShowConfirmWithArenaRankRewardsParameter {
    std::string content, btnLeftText, btnRightText;
};
class ShowArenaRankRewardConfirmPopupSignal : public Signal<ShowConfirmWithArenaRankRewardsParameter> {};
class ShowArenaPromotionRankRewardListPopupSignal : public Signal<> {};
class ShowArenaRewardListPopupSignal : public Signal<int> {};  // of a season
class ShowArenaDailyRewardPopupSignal : public Signal<> {};

}
