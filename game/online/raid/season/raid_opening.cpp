// The way into the raid: clock, season and progress, and in a new season the ranks and rewards of the last.
#include "engine/core/log.h"
#include "game/analytics/raid_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_results.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/online/raid/season/raid_records.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace online {
namespace {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;

// Ends the wait, then hands the error notice a callback that starts the opening again from its
// first step.
void Fail(StatusCode status) {
    EndWaitForServer();
    ShowRequestError(status, [] { SignalManager::Get<CheckShowRaidPopupSignal>()->Dispatch(); });
}

void TellOfBrokenRaid() {
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {LocalizationText::GetString("RAID_CUT_SHORT"), LocalizationText::BTN_OK});
    CurrentHero()->raidData->isInBattle = false;
    player_data::SaveNow();  // the player is told only once
}

// Both the short way and the full one come through here. The wait is ended before the popup is
// asked for.
void ShowScreen() {
    EndWaitForServer();
    RenewCopiesOf(CurrentHero());
    SignalManager::Get<ShowRaidPreparationPopupSignal>()->Dispatch();
    // If the flag is still set when the raid is opened, the last battle didn't reach its end. The
    // message follows the screen after a pause and clears the flag.
    if (CurrentHero()->raidData->isInBattle) ui_services::PauseInput(0.5f, TellOfBrokenRaid);
}

// The screen first, then the new season over it.
void GreetNewSeason(const ShowRaidStartNewSeasonParameter& ranks) {
    ShowScreen();
    // The ranks are captured by value, since the referenced parameter may be gone when the pause
    // is over.
    ui_services::PauseInput(0.5f, [=] { SignalManager::Get<ShowRaidStartNewSeasonPopupSignal>()->Dispatch(ranks); });
}

// With the server's time, for without it the season's window means nothing: either clock may have been changed.
void AskSeason(Callback<bool, StatusCode> then) {
    // Asks for the time first and for the season inside its answer. Both lambdas hold their own
    // copy of the callback, because they outlive this function. If the time fails, the season
    // isn't asked for and the callback gets that status.
    auto onTime = [then](bool success, StatusCode status, const std::string& message, std::int64_t now) {
        Log("Raid time: {} {} {}", int(status), message, now);
        if (!success) return then(false, status);
        SeasonOfRaid()->SetServerTime(now);
        auto onSeason = [then](bool isKnown, StatusCode seasonStatus, const std::string&,
                               const Ref<raid::GetSeasonDataResult>& season) {
            // An unanswered request leaves the season info that was there before.
            if (isKnown) SeasonOfRaid()->SetSeasonInfo(*season);
            then(isKnown, seasonStatus);
        };
        Make<raid::GetSeasonData>(RaidUtils::GetHttpEndPoints())->Get(onSeason);
    };
    Make<raid::ServerCurrentTimeInMillis>(RaidUtils::GetHttpEndPoints())->Request(onTime);
}

// Opens the raid. If the data is loaded it shows the screen at once; otherwise it asks for time
// and season, tells the last raid and reads the hero's progress. A hero who has joined then gets
// the screen. Another one joins first, and his ranks and reward status are loaded before the new
// season is announced.
class CheckShowRaidPopupCmd : public Command {
    void Execute() override {
        Log("Current time: {}", SeasonOfRaid()->GetCurrentTime());
        if (IsProgressKnown()) return ShowScreen();
        WaitForServer();
        auto onSeason = [this](bool success, StatusCode status) {
            if (!success) return Fail(status);
            // Can be judged only now, with both the time and the season stored.
            if (SeasonOfRaid()->IsUnderProcess()) return Fail(StatusCode::ERROR_SEASON_UNDER_TRANSITION);
            // The last battle is told before the progress is asked for, so that the answer can
            // already count it.
            TellLastRaid({this, &CheckShowRaidPopupCmd::AskProgress}, Fail);
        };
        AskSeason({this, onSeason});
    }

    bool IsProgressKnown() const {
        // One missing piece is enough for the full way. A hero whose progress hasn't been asked
        // for yet takes it even if time and season are known, and so does one with a battle the
        // server hasn't been told of.
        return SeasonOfRaid()->HasLoadServerTime() && SeasonOfRaid()->HasLoadSeasonInfo() &&
               !SeasonOfRaid()->IsUnderProcess() && data->hasLoadSeasonProgress && data->hasJoinedSeason &&
               SeasonOfRaid()->HeroesAskedFor().contains(userId) && !ArenaCache()->GetUntoldRaid();
    }

    void AskProgress() {
        Make<raid::GetUserProgress>(endPoints, std::vector{raid::Season::Current, raid::Season::Previous}, userId)
            ->Get({this, &CheckShowRaidPopupCmd::OnProgress});
    }

    void OnProgress(bool success, StatusCode status, const std::string&,
                    const Ref<raid::GetUserProgressResult>& result) {
        if (!success) return Fail(status);
        // The second member of insert's result is true only if the id was new, so the boards are
        // cleared on a hero's first visit and kept on later ones.
        const bool isFirstVisit = SeasonOfRaid()->HeroesAskedFor().insert(userId).second;
        if (isFirstVisit) RaidLeaderboards()->ResetLeaderboard();  // other heroes may stand there by now
        // Done on this way even if the season was joined long ago, so ranks, claims and kill
        // counts are loaded afresh after it.
        ForgetLastSeason();
        const auto& seasons = result->seasonProgressBySeason;
        // The answer may lack either season, for instance for a hero who took no part. That part
        // is then skipped.
        if (auto* current = seasons.Find(raid::Season::Current)) data->LoadCurrentSeasonProgress(*current);
        if (auto* previous = seasons.Find(raid::Season::Previous)) data->LoadPreviousSeasonProgress(*previous);
        if (!data->hasJoinedSeason) return Join();
        Service::Get<AutoSaveRaidCharacterData>()->Enable(hero);
        ShowScreen();
    }

    // ---- A new season

    void Join() {
        WaitForServer();
        Make<raid::JoinSeason>(endPoints, userId, config::GetConfigManager()->Version())
            ->Join({this, &CheckShowRaidPopupCmd::OnJoined});
    }

    void OnJoined(bool success, StatusCode status, const std::string&) {
        if (success) return StartSeason();
        // Without a server time IsProgressKnown is false, so the retry offered by Fail asks for
        // time and season again instead of trusting the old ones.
        SeasonOfRaid()->ForgetServerTime();  // the season may have ended just now
        Fail(status);
    }

    void StartSeason() {
        data->JoinSeason();
        RaidUtils::ValidateRaidEntry(*hero);
        Service::Get<AutoSaveRaidCharacterData>()->Enable(hero);
        RaidLeaderboards()->ResetLeaderboard();
        ForgetLastSeason();
        // Relies on ForgetLastSeason just above: with both rank flags cleared, both seasons are
        // asked for and OnRanks runs when the second answer is in. Having a callback also sends a
        // failure to Fail, which ends the wait.
        SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({{this, &CheckShowRaidPopupCmd::OnRanks}});
        services::SendCoreLoopJoinRaid(services::CoreloopData(hero), SeasonOfRaid()->GetSeasonalCode());
    }

    // What has been claimed and counted so far belongs to the season before.
    void ForgetLastSeason() {
        // The loaded flags are cleared together with the values. The loading commands skip what is
        // flagged as loaded, so a flag left standing would keep the old season's data from being
        // replaced.
        data->loadedCurrentRankData = false;
        data->loadedPreviousRankData = false;
        data->loadedRewardStatus.clear();
        data->claimedEndSeasonReward = {};
        data->loadedGlobalRewardStatus.clear();
        data->globalRewardStatus = {};
        data->globalKillCount = {};
    }

    void OnRanks() {
        // Comes after the ranks, because the status is read only for difficulties in which the
        // hero was ranked.
        SignalManager::Get<LoadSeasonalRewardsStatusSignal>()->Dispatch({RaidUtils::GetAvailableDifficulties(),
                                                                         {this, &CheckShowRaidPopupCmd::OnRewards},
                                                                         [] { Fail(StatusCode::ERROR); }});
    }
    void OnRewards() { GreetNewSeason({data->GetCurrentSeasonRankData(), data->previousRankData}); }

    const Ref<raid::HttpEndPoints> endPoints = RaidUtils::GetHttpEndPoints();
    // The hero is fixed when the command is made, so late answers go to the one who asked, even if
    // another was chosen meanwhile. The two members below are initialised from this one and must
    // stay after it.
    const Ref<MainCharacterData> hero = CurrentHero();
    const Ref<RaidData> data = hero->raidData;
    const std::string userId = RaidUtils::GetUserId(*hero);
};

class UpdateRaidSeasonEndTimeCmd : public Command {
    // Renews the clock alone and leaves the season info as it is. A failure is logged and the old
    // time stays.
    void Execute() override {
        auto onTime = [](bool success, StatusCode status, const std::string& message, std::int64_t now) {
            Log("Raid time: {} {} {}", int(status), message, now);
            if (!success) return;
            SeasonOfRaid()->SetServerTime(now);
            SignalManager::Get<OnUpdateRaidSeasonEndTimeSuccessSignal>()->Dispatch();
        };
        Make<raid::ServerCurrentTimeInMillis>(RaidUtils::GetHttpEndPoints())->Request(onTime);
    }
};

// ---- The hero's ranks in this season and in the one that still has to pay him

class LoadRaidRankDataCmd : public Command {
    Inject<LoadRaidRankDataParameter> parameter;

    // Asks only for what is flagged as missing. If both are missing, the requests run side by side
    // and may be answered in either order. With both flags set nothing is asked and no callback
    // runs, so callers clear a flag first.
    void Execute() override {
        if (!data->loadedCurrentRankData) Ask(raid::Season::Current, &LoadRaidRankDataCmd::KeepCurrent);
        if (!data->loadedPreviousRankData) Ask(raid::Season::Previous, &LoadRaidRankDataCmd::KeepPrevious);
    }

    // The member pointer says which method stores the answer, so both seasons share the request
    // and its error handling.
    void Ask(raid::Season season, void (LoadRaidRankDataCmd::*keep)(const raid::GetRankingResponse&)) {
        auto onAnswer = [=, this](bool success, StatusCode status, const std::string&,
                                  const Ref<raid::GetRankingResponse>& ranking) {
            if (!success) return TellOfMissingRanks(status);
            (this->*keep)(*ranking);
        };
        Make<raid::GetRanking>(RaidUtils::GetHttpEndPoints(), season, RaidUtils::GetDefaultUserId())
            ->Get({this, onAnswer});
    }

    // Without a callback the raid's screen is open already, and of use without them.
    void TellOfMissingRanks(StatusCode status) {
        // exchange returns the old value: false for the first failure, which is shown, and true
        // for the second, which is dropped. Two failed requests thus give one message.
        if (std::exchange(hasFailed, true)) return;
        if (parameter->callback) return Fail(status);
        // The repeated load finds the flag of a request that did succeed and asks only for the
        // other.
        ShowRequestError(status, [] { SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({}); }, {});
    }

    void KeepCurrent(const raid::GetRankingResponse& ranking) {
        // A difficulty without a rank is stored as -1, the same mark that KeepPrevious uses.
        for (auto& [difficulty, rank] : ranking.rankByDifficulty)
            data->LoadCurrentRankData(difficulty, rank.isAvailable ? rank.rank : -1);
        data->loadedCurrentRankData = true;
        TellIfComplete();
        SignalManager::Get<UpdateRaidPersonalInfoViewSignal>()->Dispatch();
    }

    void KeepPrevious(const raid::GetRankingResponse& ranking) {
        auto ranks = Make<RaidSeasonRankData>();
        // A season of 0 in the answer stands for none given, and the one before the current is
        // taken: in season 8 that is 7. A given season is kept, as it may lie further back if its
        // reward is still unclaimed.
        const int season = ranking.season ? ranking.season : RaidUtils::CurrentSeason() - 1;
        bool isRanked = false;
        for (auto& [difficulty, rank] : ranking.rankByDifficulty) {
            RaidLeagueRankData& league = ranks->ranks[difficulty];
            league.difficulty = difficulty;
            league.rank = rank.isAvailable ? rank.rank : -1;
            league.season = season;
            // Kept for the claim, which compares the hero's own kills with the milestones of that
            // season.
            league.kills = rank.kills;
            isRanked = isRanked || rank.isAvailable;
        }
        // One ranked difficulty is enough to keep the set. If there is none, null is stored, and
        // the code that reads these ranks has to allow for it.
        data->SetPreviousSeasonRank(isRanked ? ranks : nullptr);
        // With a callback the opening loads the status itself in OnRanks. Without one it is
        // started here, after the ranks are stored, because IsToRead looks at them.
        if (!parameter->callback)
            SignalManager::Get<LoadSeasonalRewardsStatusSignal>()->Dispatch(
                {RaidUtils::GetAvailableDifficulties(), {}, {}});
        TellIfComplete();
        SignalManager::Get<UpdateRaidTimeLeftViewSignal>()->Dispatch();
    }

    void TellIfComplete() {
        // Called after each answer. When two were asked for, the first finds the other flag still
        // false and does nothing; when one was asked for, it completes the load at once.
        if (data->loadedCurrentRankData && data->loadedPreviousRankData) parameter->callback();
    }

    const Ref<RaidData> data = CurrentHero()->raidData;
    bool hasFailed = false;
};

// ---- Whether that season's rewards are claimed

class LoadSeasonalRewardsStatusCmd : public Command {
    Inject<LoadSeasonalRewardsStatusParameter> parameter;

    void Execute() override {
        // The full list is set before the loop, because Finish may be called inside it and would
        // otherwise find the list empty too early. The loop walks the parameter's list, not this
        // one, from which Finish erases.
        loadingDifficulties = parameter->difficulties;
        // A difficulty with nothing to read counts as finished at once. If two of three are
        // skipped, the callback waits for the third alone.
        for (RaidDifficulty difficulty : parameter->difficulties)
            if (IsToRead(difficulty)) Read(difficulty);
            else Finish(difficulty);
    }

    bool IsToRead(RaidDifficulty difficulty) const {
        auto* rank = data->GetPreviousRankData(difficulty);
        // The pointer is tested before the rank is read through it. The test for a rank above 0
        // leaves out the -1 of an unranked difficulty.
        return data->loadedPreviousRankData && rank && rank->rank > 0 && !data->IsLoadedRewardStatus(difficulty);
    }

    void Read(RaidDifficulty difficulty) {
        using Status = EndSeasonReward::Status;
        auto onStatus = [=, this](bool success, const std::string& message, Status status) {
            Log("Raid reward: {} {} {}", ToText(difficulty), success, message);
            // The failed difficulty stays in the awaited list, so the list can't become empty and
            // the success callback can't follow a failure.
            if (!success) return Fail();
            // Whatever status isn't YetToBeClaimed counts as claimed, so a reward is offered only
            // if it is plainly open.
            data->SetClaimedEndSeasonReward(difficulty, status != Status::YetToBeClaimed);
            data->SetLoadedRewardStatus(difficulty);
            // Dispatched for each difficulty as it arrives, so the view needn't wait for the
            // slowest answer.
            SignalManager::Get<UpdateRaidTimeLeftViewSignal>()->Dispatch();
            Finish(difficulty);
        };
        Make<EndSeasonReward>(RealtimeDatabase::At())
            ->ReadStatus(data->GetPreviousRankData(difficulty)->season, difficulty, RaidUtils::GetDefaultUserId(),
                         {this, onStatus});
    }

    void Fail() {
        // Several reads may fail, but the caller hears of the first alone.
        if (!std::exchange(hasFailed, true)) parameter->failCallback();
    }
    void Finish(RaidDifficulty difficulty) {
        std::erase(loadingDifficulties, difficulty);
        if (loadingDifficulties.empty()) parameter->callback();
    }

    const Ref<RaidData> data = CurrentHero()->raidData;
    std::vector<RaidDifficulty> loadingDifficulties;  // still awaited
    bool hasFailed = false;
};

void BindOpening(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<CheckShowRaidPopupSignal>().To<CheckShowRaidPopupCmd>();
    commands.Bind<UpdateRaidSeasonEndTimeSignal>().To<UpdateRaidSeasonEndTimeCmd>();
    commands.Bind<LoadRaidRankDataSignal>().To<LoadRaidRankDataCmd>();
    commands.Bind<LoadSeasonalRewardsStatusSignal>().To<LoadSeasonalRewardsStatusCmd>();
}
const app::Feature feature("raid season", BindOpening);

}
}
