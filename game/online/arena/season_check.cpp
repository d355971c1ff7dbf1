// The way into the arena: clock, season, progress, and what a season's change or a lost connection have left behind.
#include "game/online/arena/season_check.h"
#include "game/analytics/arena_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/main_scene_entry.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/backend/character_storage.h"
#include "game/online/duel/duel_report.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/request_notices.h"
#include "game/player_data/user_data_utils.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/common_popups.h"

namespace online {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::UserDataUtils;

// Decides whether the hero can enter the arena and brings his local state in line with the server
// before the screen opens. The check fetches the clock, then the season, then the hero's progress,
// joins the season if he hasn't yet, and finally reports a duel whose end was left open. Each step
// starts from the answer of the one before, and a failure ends the chain with a notice that can
// start it anew. If all is known already, just the open duel is looked at. Smaller commands
// refresh the clock or look for an unclaimed reward on their own.
void NoteRefusal(StatusCode status) {
    // With the flag cleared IsProgressKnown is false, so the next visit asks the server again
    // instead of relying on progress it has just refused.
    if (status == StatusCode::ERROR_NOT_JOIN_CURRENT_SEASON || IsReplaced(status))
        ArenaUtilities::GetDuelArenaData()->hasLoadSeasonProgress = false;
}

namespace {

constexpr int arenaLessons = 5;

void SetSeason(const GetCurrentSeasonInfoResult& info) {
    SeasonOfArena()->SetSeasonInfo(info.currentSeasonStartTime, info.currentSeasonEndTime, info.seasonCount);
}

// With the server's time, for without it the season's window means nothing: either clock may have been changed.
void AskSeason(Callback<bool, StatusCode> then) {
    // The clock is fetched before the season, and a failure in either step ends the chain, so the
    // caller hears back once, with the status of the step that failed.
    auto onTime = [then](bool success, StatusCode status, const std::string&, std::int64_t now) {
        if (!success) return then(false, status);
        SeasonOfArena()->SetServerTime(now);
        auto onInfo = [then](bool isKnown, StatusCode infoStatus, const std::string&,
                             const Ref<GetCurrentSeasonInfoResult>& info) {
            // The season is stored before the caller is told, because the caller reads its code
            // and state from SeasonOfArena right away.
            if (isKnown) SetSeason(*info);
            then(isKnown, infoStatus);
        };
        Make<GetCurrentSeasonInfo>(ConstantConfigHttpEndPoints())->Get(onInfo);
    };
    Make<ServerCurrentTimeInMillis>(ConstantConfigHttpEndPoints())->Request(onTime);
}

// ---- The reward of a past season

using Progresses = GetUserSeasonProgressesAndRewardStatusResult;

void AskProgress(const std::string& userId, ArenaAnswer<Progresses> callback) {
    // One request brings the present season, the one before and the state of the reward, so the
    // three belong to the same moment.
    const std::vector all = {SeasonsAndReward::current, SeasonsAndReward::previous, SeasonsAndReward::reward};
    Make<GetUserSeasonProgressesAndRewardStatus>(ConstantConfigHttpEndPoints(), all, userId)->Get(callback);
}

Ref<RankData> PreviousRank(const Progresses& progresses) {  // or none
    const auto& previous = progresses.previousSeason;
    // There is no previous rank if the season is absent, if the hero didn't join it, or if it
    // holds no data. Callers must expect null.
    if (!previous || !previous->joined || !previous->data) return nullptr;
    auto rank = RankData::ParseToRankData(*previous->data, progresses.mmrRankOfPreviousSeason.rank);
    // The season's number is copied over separately; the popup for a new season hands it to its
    // pages.
    rank->season = previous->season;
    return rank;
}

void NotePreviousReward(DuelArenaData& arena, const Progresses& progresses) {
    auto rank = progresses.rewardClaimStatus ? nullptr : PreviousRank(progresses);
    // The flag is also true when there is nothing to claim, as for a hero who skipped the last
    // season. previousRankdata then keeps its old value, so ask the flag, not the pointer, whether
    // a reward is waiting.
    arena.hasClaimEndSeasonReward = !rank;
    if (rank) arena.previousRankdata = rank;
}

// Several seasons may have ended unclaimed: as soon as one has paid, the next waits behind the same button.
class CheckEndSeasonRewardCmd : public Command {
    void Execute() override {
        // The arena data is fetched when the question is asked, so a late answer is written to the
        // object it was meant for.
        auto note = [arena = ArenaUtilities::GetDuelArenaData()](bool success, StatusCode, const std::string&,
                                                                 const Ref<Progresses>& progresses) {
            if (!success) return;  // the next start of the game asks again
            NotePreviousReward(*arena, *progresses);
            // The view of the time left listens for this and updates itself, so the reward shows
            // up without reopening the screen.
            SignalManager::Get<UpdateArenaTimeLeftViewSignal>()->Dispatch();
        };
        AskProgress(ArenaLeaderBoardCacheData::UserId(), note);
    }
};

// ---- The way in

bool IsSeasonOver() { return SeasonOfArena()->GetCurrentTime() >= SeasonOfArena()->GetSeasonEndTime(); }

// The ways in that succeed end here, either directly or from ShowScreenAndThen once the main scene
// is ready.
void ShowScreen() {
    EndWaitForServer();
    RenewCopiesOf(CurrentHero());
    SignalManager::Get<ShowArenaPreparationPopupSignal>()->Dispatch();
}

// After a duel the main scene comes first, whose loading would end the wait.
void ShowScreenAndThen(Callback<> notice) {
    EndWaitForServer();
    auto show = [notice] {
        ShowScreen();
        // The notice comes after the screen has been shown, with input paused in between, so that
        // a tap meant for the screen doesn't hit it.
        PauseInput(0.5f, notice);
    };
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(true, show, false);
}

// Execute, OnProgress, then GoOn or Join form the main path. The answers come later, so what a
// following step needs is kept in the fields below.
class CheckShowArenaPopupCmd : public Command {
    void Execute() override {
        Log("Current time: {}", SeasonOfArena()->GetCurrentTime());
        // Nothing has to be fetched within a running season the hero has already entered, but an
        // open duel must still be reported.
        if (IsProgressKnown()) return CheckUnfinishedDuel();
        WaitForServer();
        const bool wasKnown = SeasonOfArena()->HasLoadSeasonInfo();
        // The old season code is captured before the request, because AskSeason overwrites it. If
        // 7 was known and 8 comes back, it is another season; if none was known, as after a start
        // of the game, the codes are not compared.
        auto onSeason = [this, wasKnown, before = SeasonOfArena()->GetSeasonalCode()](bool success, StatusCode status) {
            if (!success) return Fail(status);
            // The request itself succeeded, but between two seasons there is nothing to enter, so
            // this is handled as a failure with its own status.
            if (SeasonOfArena()->IsUnderProcess()) return Fail(StatusCode::ERROR_SEASON_UNDER_TRANSITION);
            isAnotherSeason = wasKnown && SeasonOfArena()->GetSeasonalCode() != before;
            AskProgress(userId, {this, &CheckShowArenaPopupCmd::OnProgress});
        };
        AskSeason({this, onSeason});
    }

    // Each condition covers one way for local state to go stale: no clock, no season, a season in
    // transition or past its end, refused progress, or another hero. The last is why the hero must
    // be among those asked for.
    bool IsProgressKnown() const {
        return SeasonOfArena()->HasLoadServerTime() && SeasonOfArena()->HasLoadSeasonInfo() &&
               !SeasonOfArena()->IsUnderProcess() && !IsSeasonOver() && arena->hasLoadSeasonProgress &&
               SeasonOfArena()->HeroesAskedFor().contains(userId);
    }

    void OnProgress(bool success, StatusCode status, const std::string&, const Ref<Progresses>& result) {
        if (!success) return Fail(status);
        // Kept because Enter changes its present season and TellOfNewSeason later reads both
        // seasons from it.
        getProgressResult = result;
        // Noted before the branch, so that a reward of the last season is known whether the hero
        // has joined already or is about to.
        NotePreviousReward(*arena, *result);
        if (result->currentSeason->joined) GoOn();
        else Join();
    }

    void GoOn() {
        if (isAnotherSeason) ForgetLastSeason();  // the hero joined this one on another device
        NoteThatAsked();
        const MmrRank& rank = getProgressResult->mmrRankOfCurrentSeason;
        // A hero without an entry in the ranking gets rank 0, whatever number the entry carries.
        arena->LoadSeasonProgress(getProgressResult->currentSeason->data, rank.existed ? rank.rank : 0);
        Service::Get<AutoSaveArenaCharacterData>()->Enable(CurrentHero());
        // Comes after the progress is loaded: a counted duel loads newer progress, which the older
        // answer must not overwrite.
        CheckUnfinishedDuel();
        SignalManager::Get<live::UpdateCampaignArenaQuestSignal>()->Dispatch();
    }

    void NoteThatAsked() {
        // The insertion tells whether this hero is new to the set: his first visit clears the
        // lists, and a second one finds him there and keeps them.
        const bool isFirstVisit = SeasonOfArena()->HeroesAskedFor().insert(userId).second;
        if (isFirstVisit) ArenaCache()->ClearLeaderBoard();  // it may be another hero's
    }

    // ---- A new season

    void Join() {
        WaitForServer();
        SignalManager::Get<ArenaJoinNewSeasonSignal>()->Dispatch({this, &CheckShowArenaPopupCmd::OnJoined});
    }

    void OnJoined(const Ref<ArenaJoinNewSeasonCallBack>& join) {
        if (join->Success) return Enter(*join->JoinSeasonResult);
        // Without the server's time IsProgressKnown is false, so trying again goes through the
        // whole chain and learns of the new season.
        SeasonOfArena()->ForgetServerTime();  // the season may have ended just now
        Fail(join->StatusCode);
    }

    void Enter(const JoinSeasonResult& join) {
        // The join's answer is put into the progress fetched earlier, so that TellOfNewSeason
        // finds the new season beside the untouched previous one.
        getProgressResult->currentSeason = Joined(join.newSeasonProgress);
        // The ranking fetched before the join no longer applies, so it is emptied; the progress
        // below is loaded with rank 0 to match.
        getProgressResult->mmrRankOfCurrentSeason = {};
        Log("Joint success: season {}", SeasonOfArena()->GetSeasonalCode());
        Service::Get<AutoSaveArenaCharacterData>()->Enable(CurrentHero());
        // This also drops the last opponent, which is why a fresh join goes straight to the screen
        // without looking for an unfinished duel.
        ForgetLastSeason();
        NoteThatAsked();
        arena->LoadSeasonProgress(join.newSeasonProgress, 0);
        TellOfNewSeason();
        SignalManager::Get<live::UpdateCampaignArenaQuestSignal>()->Dispatch();
    }

    // Also a duel whose end is unconfirmed: the server's answer would bring the old progress back.
    void ForgetLastSeason() {
        ArenaCache()->ResetLeaderBoard();
        ArenaCache()->ResetRecord(userId);
        ArenaCache()->RemoveLastOpponent();
    }

    // Gives the join's answer the same shape as the server's progress answer, so later steps
    // needn't know which of the two they read.
    static Ref<GetUserSeasonProgressResult> Joined(const Ref<UserSeasonProgress>& progress) {
        auto joined = Make<GetUserSeasonProgressResult>();
        joined->joined = true;
        joined->data = progress;
        return joined;
    }

    void TellOfNewSeason() {
        // The ranks are built now and copied into the lambda, which runs after the main scene and
        // the arena screen have been shown.
        ShowStartNewSeasonParameter ranks{RankData::ParseToRankData(*getProgressResult->currentSeason->data,
                                                                    getProgressResult->mmrRankOfCurrentSeason.rank),
                                          PreviousRank(*getProgressResult)};
        ShowScreenAndThen([ranks] { SignalManager::Get<ShowStartNewSeasonPopupSignal>()->Dispatch(ranks); });
    }

    // ---- A duel whose end the server doesn't know: it was left, or the server couldn't be reached

    void CheckUnfinishedDuel() {
        auto last = ArenaCache()->GetLastOpponentInfo();
        // Most visits have no duel left open and go straight to the screen.
        if (!last || !last->ArenaOpponentInfo) return ShowScreen();
        Log("send battle result last opponent: {}", last->ArenaOpponentInfo->opponentId);
        // There are four outcomes: a counted duel is told, an uncounted one fails with a chance to
        // try again, a decided one refused as replaced is explained, and anything else opens the
        // screen without a word.
        auto onCounted = [this, last](bool success, StatusCode status, const Ref<UpdateDuelResultData>& progress) {
            if (success) TellOfDuel(*last, progress);
            else if (IsUncounted(status)) Fail(status);
            else if (last->isDecided && IsReplaced(status)) ShowScreenAndTell(WhyDuelIsRefused(status));
            else ShowScreen();
        };
        // The locally known result is sent. A duel that was left before its end goes out as lost
        // unless isWon was set.
        ReportDuel(last->duelId, last->ArenaOpponentInfo->opponentId, last->isWon ? DuelResult::Win : DuelResult::Lose,
                   {this, onCounted});
    }

    void TellOfDuel(const LastArenaOpponentInfo& duel, const Ref<UpdateDuelResultData>& progress) {
        const bool isWon = progress->ws > 0;  // as the server has counted it, perhaps before the game could hear of it
        // The record is made before the new progress is loaded, because WithResult compares
        // against the progress the arena still holds from before the duel.
        ArenaCache()->AddRecord(isWon, duel.ArenaOpponentInfo, WithResult(duel.replay, isWon, progress));
        KeepDuel(progress);
        arena->LoadSeasonProgress(progress, progress->rank);
        if (isWon) SignalManager::Get<live::UpdateCampaignArenaQuestSignal>()->Dispatch();
        // Three texts for two results: a loss is blamed on the connection if the game itself had
        // not seen the duel decided, for instance when it was closed halfway.
        const char* text = isWon            ? "DUEL_WON_COUNTED"
                           : duel.isDecided ? "DUEL_LOST_COUNTED"
                                            : "LOST_ARENA_DUE_DISCONECT";
        ShowScreenAndTell(LocalizationText::GetString(text));
    }

    Ref<ArenaReplayData> WithResult(const Ref<ArenaReplayData>& replay, bool isWon,
                                    const Ref<UpdateDuelResultData>& progress) const {
        // Without a replay, or without a result in it, the record is kept with an empty replay.
        if (!replay || !replay->arenaResultData) return {};
        // Compare makes a new result that replaces the old one, so the battle's length is saved
        // first and put back afterwards.
        const int battleTime = replay->arenaResultData->battleTime;
        const auto& before = arena->newSeasonProgress;
        // If no earlier progress is held, the new one is compared with itself, so the result shows
        // no change instead of reading a null.
        replay->arenaResultData = Compare(isWon, before ? *before : *progress, *progress);
        replay->arenaResultData->battleTime = battleTime;
        return replay;
    }

    static void ShowScreenAndTell(const std::string& text) {
        ShowScreenAndThen([text] {
            SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_OK});
        });
    }

    void Fail(StatusCode status) {
        // The refusal is noted first, so that the retry offered below doesn't take the short way
        // with refused progress.
        NoteRefusal(status);
        Service::Get<tutorial::TutorialManager>()->SetSuspendTutorial(arenaLessons);
        EndWaitForServer();
        // Trying again sends the signal that started this command, so the check begins from the
        // top and not from the step that failed.
        ShowRequestError(status, [] { SignalManager::Get<CheckShowArenaPopupSignal>()->Dispatch(); });
    }

    // Arena data and user id are taken once, when the command is made, so all the answers are
    // matched to the same hero.
    const Ref<DuelArenaData> arena = ArenaUtilities::GetDuelArenaData();
    const std::string userId = ArenaLeaderBoardCacheData::UserId();
    Ref<Progresses> getProgressResult;
    bool isAnotherSeason = false;  // than at the last visit
};

// Other players must be able to meet the hero, so his copy goes first.
class ArenaJoinNewSeasonCmd : public Command {
    Inject<Callback<Ref<ArenaJoinNewSeasonCallBack>>> callBack;

    void Execute() override {
        // Play time is counted per season, so it starts again before the new one is joined.
        ArenaUtilities::GetDuelArenaData()->ResetPlayTimeOfCurrentSeason();
        auto onSaved = [this](bool success, const std::string& message) {
            Log("Save data to arena: {}", success ? "done" : message);
            if (success) return Join();
            // Saving reports just a message, while the caller expects a status, so one is chosen
            // here: a hero that belongs to somebody else gives the first, any other trouble the
            // second.
            const StatusCode status = IsOthersHero(message) ? StatusCode::ERROR_INVALID_OR_MISSING_PARAM
                                                            : StatusCode::ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED;
            Finish(false, status, message, nullptr);
        };
        Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Save(hero, {this, onSaved});
    }

    void Join() {
        auto onJoined = [this](bool success, StatusCode status, const std::string& message,
                               const Ref<JoinSeasonResult>& result) {
            Log("Join season: {} {}", int(status), message);
            // A refused join hands on the server's status but no result, so the receiver must look
            // at Success before reading JoinSeasonResult.
            if (!success) return Finish(false, status, message, nullptr);
            Finish(true, status, message, result);
        };
        Make<JoinSeason>(endPoints, GetCharacterId(*hero).Obtain(), UserDataUtils::GetCharacterLevel(*hero),
                         UserDataUtils::GetCharacterTotalPower(*hero), config::GetConfigManager()->Version())
            ->Join({this, onJoined});
    }

    // The one way out for a failed save, a failed join and a success, so the caller gets its
    // answer in each case. Successful joins alone are reported to analytics, after the caller has
    // been served.
    void Finish(bool success, StatusCode status, const std::string& message, const Ref<JoinSeasonResult>& result) {
        (*callBack)(Make<ArenaJoinNewSeasonCallBack>(success, status, message, result));
        if (success)
            services::SendCoreLoopArena(services::MetricName::CoreloopJoinArena, services::CoreloopData(hero),
                                        SeasonOfArena()->GetSeasonalCode());
    }

    const Ref<HttpEndPoints> endPoints = ConstantConfigHttpEndPoints();
    // Held from the start, so that the hero whose copy is saved is the one who joins and is
    // reported, even if the current hero changes meanwhile.
    const Ref<MainCharacterData> hero = CurrentHero();
};

// Refreshes the clock alone and leaves the season's dates as they are. A failure is just logged,
// without a notice, since the player didn't ask for this.
class UpdateSeasonEndTimeCmd : public Command {
    void Execute() override {
        Make<ServerCurrentTimeInMillis>(ConstantConfigHttpEndPoints())
            ->Request([](bool success, StatusCode status, const std::string&, std::int64_t now) {
                Log("Server time: {} {}", int(status), now);
                if (!success) return;
                // The time is set before the signal goes out, because the view that hears it
                // computes its progress from this clock.
                SeasonOfArena()->SetServerTime(now);
                SignalManager::Get<OnUpdateSeasonEndTimeSuccessSignal>()->Dispatch();
            });
    }
};

void BindSeasonCheck(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<CheckShowArenaPopupSignal>().To<CheckShowArenaPopupCmd>();
    commands.Bind<ArenaJoinNewSeasonSignal>().To<ArenaJoinNewSeasonCmd>();
    commands.Bind<UpdateSeasonEndTimeSignal>().To<UpdateSeasonEndTimeCmd>();
    commands.Bind<CheckEndSeasonRewardSignal>().To<CheckEndSeasonRewardCmd>();
}
const app::Feature feature("arena season", BindSeasonCheck);

}
}
