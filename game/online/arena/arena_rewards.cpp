// What the arena pays: for a season's end, for each rank reached for the first time, and for the day's duels.
#include "game/analytics/arena_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/config/dungeons/arena_config.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/backend/character_id.h"
#include "game/online/backend/open_claims.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace online {
namespace {
using app::SignalManager;
using player_data::GiveRewards;
using player_data::ItemInfo;
using player_data::ItemList;
using player_data::ItemType;
using player_data::RewardReason;

// ---- The season's end. The server says whether it was paid before.

ItemList SeasonalRewards(const RankData& rank) {
    return ArenaUtilities::GetArenaConfig()->GetSeasonalRewardItemInfos(rank.ArenaTier, rank.rank, int(rank.Division),
                                                                        rank.season);
}

// Runs as a chain of answers: Execute checks the season, Claim sets the mark, and OnAnswer leads
// to Pay or Refuse. Each way out has to end the wait begun in Execute, or the player would be left
// waiting.
class ClaimEndSeasonRewardCmd : public Command {
    Inject<RankData> rank;
    Inject<OnClaimEndSeasonRewardSuccessSignal> onSuccess;
    Inject<UpdateArenaTimeLeftViewSignal> update;
    const Ref<player_data::MainCharacterData> hero = player_data::CurrentHero();

    // The server pays a season once, so what it pays must be known before. As a new season begins it pays nothing.
    void Execute() override {
        // The list itself is dropped. The call is there so that a failure to work out the rewards
        // shows before the wait begins and before the server marks the season.
        SeasonalRewards(**rank);
        WaitForServer();
        auto onSeason = [this](bool success, StatusCode status, const std::string&,
                               const Ref<GetCurrentSeasonInfoResult>& info) {
            // Goes through OnAnswer so that a failed season check ends the wait and shows its
            // error just as a failed claim does.
            if (!success) return OnAnswer(false, status, "", nullptr);
            // The server's season must equal the one this game counts. If the server is already at
            // 8 while the game is at 7, nothing is claimed: the stored server time is dropped and
            // the arena's popups are checked anew.
            if (info->seasonCount == ArenaUtilities::CurrentSeason()) return Claim();
            EndWaitForServer();
            SeasonOfArena()->ForgetServerTime();
            SignalManager::Get<CheckShowArenaPopupSignal>()->Dispatch();
        };
        Make<GetCurrentSeasonInfo>(ConstantConfigHttpEndPoints())->Get({this, onSeason});
    }

    void Claim() {
        Make<ClaimReward>(rank->season, GetCharacterId(*hero).Obtain())
            ->Claim({this, &ClaimEndSeasonRewardCmd::OnAnswer});
    }

    void OnAnswer(bool success, StatusCode status, const std::string& message, const Ref<ClaimRewardResult>&) {
        EndWaitForServer();
        if (success) return Pay();
        // A failure to save is recognised by its message, not its status, and gets words of its
        // own; other failures are worded by status.
        const bool isDiskFull = message == claims::cannotSave;
        Refuse(status, isDiskFull ? WordsFor(message) : GetArenaErrorMessage(status));
    }

    void Pay() {
        Log("Claim reward: season {}, {} {} {}", rank->season, ToText(rank->ArenaTier), int(rank->Division),
            rank->rank);
        // The flag and the reward both come before SaveNow, so that one save holds them together.
        // Saving between them could keep a hero who counts as paid but has no reward.
        hero->duelArenaData->hasClaimEndSeasonReward = true;
        SignalManager::Get<AddRewardFromClaimArenaEndSeasonSignal>()->Dispatch(rank);
        player_data::SaveNow();  // it is paid only once
        onSuccess->Dispatch();
        LookForNext();
        services::SendCoreLoopArena(services::MetricName::CoreloopClaimSeasonalReward, services::CoreloopData(hero),
                                    ArenaUtilities::CurrentSeason());
    }

    void LookForNext() {
        update->Dispatch();
        SignalManager::Get<CheckEndSeasonRewardSignal>()->Dispatch();
    }

    // Shows the reason and reports the failure only when the player presses OK.
    void Refuse(StatusCode status, const std::string& reason) {
        SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
            {reason, app::LocalizationText::BTN_OK,
             [] { SignalManager::Get<OnClaimEndSeasonRewardFailedSignal>()->Dispatch(); }});
        // A reward already claimed sets the local flag without paying, so the game stops offering
        // it and looks for the next. After other errors the flag stays as it was and the claim can
        // be tried again.
        if (status != StatusCode::ERROR_ALREADY_CLAIM_REWARD) return;
        hero->duelArenaData->hasClaimEndSeasonReward = true;
        LookForNext();
    }
};

class AddRewardFromClaimArenaEndSeasonCmd : public Command {
    Inject<RankData> rank;
    // Works out the items from the same rank data that Execute checked before the claim, so both
    // must keep using SeasonalRewards.
    void Execute() override { GiveRewards(SeasonalRewards(**rank), RewardReason::ArenaEndSeason); }
};

// ---- Promotions

// Equal rewards as one, in the order in which they came first.
ItemList Merged(const ItemList& items) {
    // Items are equal when type and value match. Quantities of 100, 5 and 50, where the first and
    // last are equal, become 150 and 5. The list holds the input's own objects, so adding to a
    // quantity changes the input's item too.
    ItemList merged;
    for (auto& item : items) {
        auto isSame = [&](auto& other) { return other->type == item->type && other->value == item->value; };
        auto same = std::ranges::find_if(merged, isSame);
        // An item without a positive quantity never starts an entry, though it is still added to
        // an equal one already there.
        if (same != merged.end()) (*same)->quantity += item->quantity;
        else if (item->quantity > 0) merged.push_back(item);
    }
    return merged;
}

// Lower numbers come first: random equipment, then pets, then runes, and after them the other
// types by their enum value, provided that none lies below -97.
int PriorityOf(const Ref<ItemInfo>& item) {
    switch (item->type) {
        case ItemType::RandomEquipment: return -99;
        case ItemType::RandomPet: return -98;
        case ItemType::RandomRune: return -97;
        default: return int(item->type);
    }
}

class AddRewardFromArenaPromotionReward : public Command {
    Inject<int> RankID;
    Inject<OnClaimPromotionArenaRankRewardSuccessSignal> onSuccess;

    // TakeUnpaid marks the ranks as it collects their rewards, so running this again for the same
    // rank finds nothing to pay.
    void Execute() override {
        auto arena = ArenaUtilities::GetDuelArenaData();
        ItemList rewards = Merged(TakeUnpaid(*arena));
        // The sort is stable, so items of the same type stay in the order in which their ranks
        // gave them.
        std::ranges::stable_sort(rewards, {}, PriorityOf);
        arena->canClaimedPromotionReward = false;
        GiveRewards(rewards, RewardReason::PromotionRankReward);
        onSuccess->Dispatch();
    }

    ItemList TakeUnpaid(DuelArenaData& arena) const {
        auto table = ArenaUtilities::GetArenaConfig();
        ItemList rewards;
        std::vector<int> unpaid;
        // Goes through all ranks up to the one reached, so a hero who skips some is paid for those
        // too. With RankID 5 and ranks 1 to 3 marked, it pays 4 and 5.
        for (int id = 1; id <= RankID; ++id) {
            if (arena.GetValueFromPromotionRewardDataDict(id)) continue;
            unpaid.push_back(id);
            for (auto& item : table->GetItemInfos(table->GetArenaPromotionReward(id))) rewards.push_back(item);
        }
        // Marks only after every reward was looked up. If a lookup raises halfway, no rank counts
        // as paid.
        for (int id : unpaid) arena.SetValueToKeyToPromotionRewardDataDict(std::to_string(id), true);
        return rewards;
    }
};

// ---- The day's duels

class ClaimDuelArenaParticipateRewardCmd : public Command {
    Inject<int> participate;
    Inject<OnClaimDuelArenaParticipateRewardSignal> onClaim;
    void Execute() override {
        auto* reward = ArenaUtilities::GetArenaConfig()->GetArenaDailyRewardInfo(participate);
        // The table may have lost an earlier day's reward since.
        const ItemList items = reward ? reward->GetItemInfos() : ItemList();
        ArenaUtilities::GetDuelArenaData()->ClaimedDailyReward(participate);
        onClaim->Dispatch();
        if (reward) GiveRewards(items, RewardReason::ArenaParticipate);
    }
};

// Each signal gets its command here. The two for the season's end belong together: claiming
// dispatches the second one to hand out the items, so without its binding a claimed season would
// pay nothing.
void BindArenaRewards(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ClaimEndSeasonRewardSignal>().To<ClaimEndSeasonRewardCmd>();
    commands.Bind<AddRewardFromClaimArenaEndSeasonSignal>().To<AddRewardFromClaimArenaEndSeasonCmd>();
    commands.Bind<AddRewardFromArenaPromotionRewardSignal>().To<AddRewardFromArenaPromotionReward>();
    commands.Bind<ClaimDuelArenaParticipateRewardSignal>().To<ClaimDuelArenaParticipateRewardCmd>();
}
// BindArenaRewards is visible only in this file, so this object is what makes it reachable;
// without it none of the commands above would be bound.
const app::Feature feature("arena rewards", BindArenaRewards);

}
}
