// What a season and the kills of all players bring, once claimed. A claim is written first and granted when that has
// succeeded, so nothing is paid twice.
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "game/analytics/raid_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/season/raid_records.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace online {
namespace {

using app::LocalizationText;
using app::SignalManager;
using player_data::GiveRewards;
using player_data::RewardReason;
using player_data::SaveNow;

// Builds a new record for each call, bound to the database and the end points of that moment.
// EndSeasonReward needs no end points, so the season claim makes it directly.
template <class Record>
Ref<Record> RecordOf() {
    return Make<Record>(RealtimeDatabase::At(), RaidUtils::GetHttpEndPoints());
}

// Ends the wait before it shows the popup. Steps that began with WaitForServer leave through here
// or through Fail when they can't go on.
void Refuse(const std::string& reason) {
    EndWaitForServer();
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch({reason, LocalizationText::BTN_OK});
}
void Fail(const std::string& message) { Refuse(WordsFor(message)); }

// ---- The milestones of all players

class LoadRaidGlobalProgressCmd : public Command {
    Inject<LoadRaidGlobalProgressParameter> parameter;

    // Stores the count before the signal and the callback, so that whoever they wake finds it in
    // the raid data. The milestone claim depends on this order: its Check runs as the callback and
    // asks IsReached without handing over a count.
    void Execute() override {
        auto onKills = [this](bool success, const std::string& message, int kills) {
            Log("Raid kills: {} {} {}", success, message, kills);
            // A failure leaves the stored count as it was and reports nothing but the message,
            // through failCallback.
            if (!success) return parameter->failCallback(message);
            RaidUtils::GetRaidData()->SetGlobalKill(parameter->difficulty, kills);
            SignalManager::Get<OnLoadRaidGlobalProgressSuccessSignal>()->Dispatch();
            parameter->callback();
        };
        RecordOf<GlobalProgress>()->ReadCurrentSeasonKill(parameter->difficulty, {this, onKills});
    }
};

// Renews the hero's list of claimed milestones for one difficulty. A failed read is logged and
// ends there: the stored list stays, and neither the signal nor the callback follows.
class LoadRaidGlobalRewardStatusCmd : public Command {
    Inject<LoadRaidGlobalRewardStatusParameter> parameter;

    void Execute() override {
        auto onStatus = [this](bool success, const std::string& message, const GlobalRewardStatus& status) {
            Log("Raid milestones: {} {} {}", success, message, GlobalReward::ConvertToRawData(status.progress));
            if (!success) return;
            RaidUtils::GetRaidData()->SetGlobalRewardStatus(parameter->difficulty, status.progress);
            SignalManager::Get<OnLoadRaidGlobalRewardStatusSuccessSignal>()->Dispatch();
            parameter->callback();
        };
        RecordOf<GlobalReward>()->ReadStatus(parameter->difficulty, RaidUtils::GetDefaultUserId(), {this, onStatus});
    }
};

// Returns a reference into the config. An unknown id raises an error instead of giving null, so
// callers use the row without a test. The season claim catches that error before it writes
// anything.
const RaidUtils::GlobalReward& MilestoneOf(RaidDifficulty difficulty, int rewardId) {
    auto* row =
        RaidUtils::GetConfig()->GetGlobalReward(RaidTypeExtends::ConvertToScenarioDifficulty(difficulty), rewardId);
    if (!row) Raise(ErrorKind::MissingKey, fmt::format("RaidBossConfig: no milestone {}", rewardId));
    return *row;
}

// Claims one milestone in four steps: fresh kill count, check against the config, written claim,
// reward. The check needs the fresh count, as other players' kills raise it between visits.
class ClaimRaidGlobalRewardCmd : public Command {
    Inject<ClaimRaidGlobalRewardParameter> parameter;

    void Execute() override {
        WaitForServer();
        SignalManager::Get<LoadRaidGlobalProgressSignal>()->Dispatch(
            {parameter->difficulty, {this, &ClaimRaidGlobalRewardCmd::Check}, Fail});
    }

    // Runs as the callback of the kill count. A milestone that isn't reached is refused with both
    // of its limits in the text, before a claim is written.
    void Check() {
        const auto [difficulty, rewardId, callback] = parameter.Get();
        const auto& row = MilestoneOf(difficulty, rewardId);
        if (!RaidUtils::IsReached(row))
            return Refuse(
                LocalizationText::Format("RAID_CANNOT_CLAIM_GLOBAL_REWARD", row.killThreshold, row.minRequireKill));
        RecordOf<GlobalReward>()->Claim(difficulty, RaidUtils::GetDefaultUserId(), rewardId,
                                        {this, &ClaimRaidGlobalRewardCmd::OnClaimed});
    }

    void OnClaimed(bool success, const std::string& message, const GlobalRewardStatus& status) {
        const auto [difficulty, rewardId, callback] = parameter.Get();
        // After a failed claim the stored progress may be out of date, for instance when the
        // milestone was claimed on another device. So it is read again, and the caller's callback
        // is handed on to that read.
        if (!success) {
            Fail(message);
            return SignalManager::Get<LoadRaidGlobalRewardStatusSignal>()->Dispatch({difficulty, callback});
        }
        Log("Claim reward: {} - Reward ID: {}", ToText(difficulty), rewardId);
        EndWaitForServer();
        // The progress that came with the answer is stored before the reward and the success
        // signal, so that listeners already see this milestone as claimed.
        RaidUtils::GetRaidData()->SetGlobalRewardStatus(difficulty, status.progress);
        // Must come before SaveNow, or the save would lack the reward while the claim is already
        // written.
        SignalManager::Get<AddRewardFromClaimRaidGlobalSignal>()->Dispatch({difficulty, rewardId});
        SaveNow();  // the server pays only once
        SignalManager::Get<OnClaimGlobalRewardSuccessSignal>()->Dispatch();
        callback();
    }
};

// Works out the reward from the config by the milestone's id and gives it. It doesn't look whether
// a claim was made, so its signal belongs after a successful one.
class AddRewardFromClaimRaidGlobalCmd : public Command {
    Inject<AddRewardFromClaimRaidGlobalParameter> parameter;
    void Execute() override {
        const auto& row = MilestoneOf(parameter->difficulty, parameter->rewardId);
        GiveRewards(RaidUtils::GenerateGlobalRewards(row), RewardReason::RaidGlobalReward);
    }
};

// ---- A past season's reward

player_data::ItemList SeasonalRewards(const AddRewardFromClaimRaidEndSeasonParameter& season) {
    // Joins the reward for rank and kills with those of the milestones listed in the parameter. It
    // reads and gives nothing away, so it can be called once as a trial and once for the payment.
    const RaidLeagueRankData& rank = season.RankData;
    auto rewards = RaidUtils::GetPreviousSeasonalRewards(rank.difficulty, rank.season, rank.rank, season.globalKill);
    // Items are appended without merging: an item found both in the season's reward and in a
    // milestone stands in the list twice.
    for (int id : season.milestones)
        for (auto& item : RaidUtils::GenerateGlobalRewards(MilestoneOf(rank.difficulty, id))) rewards.push_back(item);
    return rewards;
}

// Claims the reward of one difficulty in a past season. The steps run one after another, each
// started by the answer to the last: season check, kills, milestones, claim, payment. They fill
// the two fields below, which the claim and the payment then read.
class ClaimRaidEndSeasonRewardCmd : public Command {
    Inject<RaidLeagueRankData> rank;
    AddRewardFromClaimRaidEndSeasonParameter ended;
    std::vector<int> claimedMilestones;  // with those that come now

    void Execute() override {
        WaitForServer();
        auto onSeason = [this](bool success, StatusCode status, const std::string&,
                               const Ref<raid::GetSeasonDataResult>& season) {
            if (!success) return Refuse(GetArenaErrorMessage(status));
            // Goes on only if the server is in the same season as the game. If the game counts 7
            // and the server 8, the server time is forgotten, so that the next opening asks for
            // time and season again, and the player is sent out of the raid.
            if (season->seasonCount == RaidUtils::CurrentSeason()) return AskKills();
            EndWaitForServer();
            SeasonOfRaid()->ForgetServerTime();
            RaidUtils::KickOut(StatusCode::ERROR_SEASON_UNDER_TRANSITION);
        };
        Make<raid::GetSeasonData>(RaidUtils::GetHttpEndPoints())->Get({this, onSeason});
    }

    // The reward grows with that season's kills. Without their count nothing is claimed yet.
    void AskKills() {
        auto onKills = [this](bool success, const std::string& message, int kills) {
            if (!success) return Fail(message);
            // Starts with an empty milestone list, which the next step fills. The kills are those
            // of the ended season, not of the running one.
            ended = {rank, kills, {}};
            AskMilestones();
        };
        RecordOf<GlobalProgress>()->ReadKill(rank->season, rank->difficulty, {this, onKills});
    }

    // Those that the hero has reached and not claimed come with the reward.
    void AskMilestones() {
        auto onStatus = [this](bool success, const std::string& message, const GlobalRewardStatus& status) {
            if (!success) return Fail(message);
            // Begins with the milestones claimed earlier, because CloseMilestones hands over a
            // full list. With 1 and 2 claimed and 1 to 4 reached, ended.milestones becomes 3 and
            // 4, while this list becomes 1, 2, 3 and 4.
            claimedMilestones = status.progress;
            for (auto& milestone : RaidUtils::GetAvailableCheckpointRewards(rank->difficulty)) {
                // Both counts are passed in, that of all players and the hero's own from his rank,
                // so that the milestone is judged by the ended season.
                if (!RaidUtils::IsReached(milestone, ended.globalKill, rank->kills)) continue;
                if (Holds(status.progress, milestone.rewardId)) continue;
                ended.milestones.push_back(milestone.rewardId);
                claimedMilestones.push_back(milestone.rewardId);
            }
            Claim();
        };
        RecordOf<GlobalReward>()->ReadStatus(rank->season, rank->difficulty, RaidUtils::GetDefaultUserId(),
                                             {this, onStatus});
    }

    void Claim() {
        try {
            // The result is dropped; the call is made for the errors it may raise, such as a
            // milestone missing from the config. The payment later runs the same function on the
            // same data.
            SeasonalRewards(ended);  // the server pays once, so what it pays must be known before
        } catch (const std::exception& error) {
            LogException(error, "a season's reward");
            return Fail("Unknown error");
        }
        auto onClaimed = [this](bool success, const std::string& message) {
            if (success) return Finish();
            Fail(message);
            // The reward is gone for this season, so the ranks are read again to find another one
            // to claim. Other failures leave the ranks as they are, and the claim can be tried
            // again.
            if (message == claims::alreadyClaimed) LookForNext();  // on another device
        };
        Make<EndSeasonReward>(RealtimeDatabase::At())
            ->Claim(rank->season, rank->difficulty, RaidUtils::GetDefaultUserId(), {this, onClaimed});
    }

    void Finish() {
        Log("Claim reward: season {}, {} - Rank {}", rank->season, ToText(rank->difficulty), rank->rank);
        EndWaitForServer();
        // Marked as claimed before the reward is given, so that views woken by the signals below
        // no longer find it open.
        RaidUtils::GetRaidData()->SetClaimedEndSeasonReward(rank->difficulty, true);
        SignalManager::Get<AddRewardFromClaimRaidEndSeasonSignal>()->Dispatch(ended);
        SaveNow();  // the server pays only once
        CloseMilestones();
        SignalManager::Get<OnClaimRaidEndSeasonRewardSuccessSignal>()->Dispatch();
        SignalManager::Get<UpdateRaidTimeLeftViewSignal>()->Dispatch();
        LookForNext();
        services::SendCoreLoopClaimRaidSeasonalReward(services::CoreloopData(player_data::CurrentHero()),
                                                      RaidUtils::CurrentSeason());
    }

    // Notes them as claimed, for a clock that was ahead leads back into that season once it is put right.
    void CloseMilestones() {
        if (ended.milestones.empty()) return;
        // The callback is empty: the reward has been given and saved by now, so nothing waits for
        // this answer.
        RecordOf<GlobalReward>()->Claim(rank->season, rank->difficulty, RaidUtils::GetDefaultUserId(),
                                        claimedMilestones, {});
    }

    // Several seasons may have ended unclaimed: as soon as one has paid all, the next waits behind the same button.
    static void LookForNext() {
        // Clearing this flag alone makes the load ask for the previous season again and keep
        // current ranks that are already there. The empty parameter has no callback, which makes
        // that load read the claim status as well.
        RaidUtils::GetRaidData()->loadedPreviousRankData = false;
        SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({});
    }
};

class AddRewardFromClaimRaidEndSeasonCmd : public Command {
    Inject<AddRewardFromClaimRaidEndSeasonParameter> parameter;
    // Computes the list anew from the parameter, which is the same data that Claim tried out
    // before writing.
    void Execute() override { GiveRewards(SeasonalRewards(parameter), RewardReason::RaidEndSeason); }
};

void BindClaims(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<LoadRaidGlobalProgressSignal>().To<LoadRaidGlobalProgressCmd>();
    commands.Bind<LoadRaidGlobalRewardStatusSignal>().To<LoadRaidGlobalRewardStatusCmd>();
    commands.Bind<ClaimRaidGlobalRewardSignal>().To<ClaimRaidGlobalRewardCmd>();
    commands.Bind<AddRewardFromClaimRaidGlobalSignal>().To<AddRewardFromClaimRaidGlobalCmd>();
    commands.Bind<ClaimRaidEndSeasonRewardSignal>().To<ClaimRaidEndSeasonRewardCmd>();
    commands.Bind<AddRewardFromClaimRaidEndSeasonSignal>().To<AddRewardFromClaimRaidEndSeasonCmd>();
}
const app::Feature feature("raid claims", BindClaims);

}
}
