/*
 * Closes a raid battle on the player's side. A win is ranked, its rewards are rolled and granted,
 * and both a win and a defeat then go through EndRaid, which saves. A battle that counts is
 * reported to the server after that save, and its result appears once goOn has run, by the answer
 * or by the timer. ArenaCache holds the reported battle until an answer settles it, which is what
 * lets TellLastRaid send it again later. The win and lose logic share the helpers for local times,
 * metrics and the report.
 */
#include "game/online/raid/raid_results.h"
#include "game/analytics/raid_events.h"
#include "game/app/coroutiner.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/doors/campaign_signals.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/results/adventure_end.h"
#include "game/items/display/item_lookups.h"
#include "game/live/seasons/winter.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/duel/duel_report.h"
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_rewards.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace online {

using app::LocalizationText;
using battle::DungeonService;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::ItemType;

static RaidDifficulty DifficultyOf(const RaidRoom& room) {
    return RaidTypeExtends::ConvertToRaidDifficulty(room.GetDifficulty());
}

// The initialisers read the parameters, which hide the members of the same name. Describe runs
// before the id and the rewards are set, so these two hold the room's id and the earned list
// whatever it writes.
RaidWinParameter::RaidWinParameter(const dungeon::DungeonDataManager& run, const Ref<RaidRoom>& room,
                                   std::vector<RaidWinRankInfo> ranks, player_data::ItemList earned)
    : room(room), difficulty(DifficultyOf(*room)), rankInfos(std::move(ranks)) {
    run.Describe(*this);
    dungeonId = room->id;
    rewards = std::move(earned);
}

// ---- What both ends report

// A battle that was only tried out counts for nobody.
static bool IsCounted() { return RaidState()->IsOnlineMode() || !RaidUtils::IsDisableSingleModeReward(); }

// Files the time under the season's id and the room's own difficulty, not the converted one.
// Callers do this before EndRaid, so that it is in place when SaveNow runs.
static void SaveLocalResult(const RaidRoom& room, int battleTime) {
    const int season = SeasonOfRaid()->GetSeasonId();
    RaidUtils::GetRaidData()->AddLocalBattleTime(season, room.difficulty, battleTime);
}

// The server's totals replace the local ones instead of being added to them, so taking the same
// answer twice changes nothing.
static void KeepProgress(RaidProgress& progress, const raid::UpdateBattleResultResponse& counted) {
    progress.battleCount = counted.battleCount;
    progress.bossKilled = counted.bossKill;
    progress.totalPlayTime = counted.totalPlayTime;
    progress.rank = counted.rank;
}

// Sends one battle and calls then last, when the cache and the progress are already up to date.
// The hero is fetched before the request, so a late answer still goes to the one it was sent for.
static void TellRaid(const Ref<UntoldRaid>& battle, Callback<StatusCode> then) {
    auto hero = CurrentHero();
    const RaidDifficulty difficulty = battle->difficulty;
    auto onAnswer = [=](bool success, StatusCode status, const std::string&,
                        const Ref<raid::UpdateBattleResultResponse>& result) {
        const bool isLast = ArenaCache()->GetUntoldRaid() == battle;  // a slow answer may come after the next battle
        // Any status that IsUncounted doesn't match settles the battle, even a refusal; otherwise
        // it stays for TellLastRaid. Without isLast, a late answer for one battle would erase the
        // next one, kept in the meantime.
        if (isLast && !IsUncounted(status)) ArenaCache()->KeepRaid(nullptr);
        if (success) {
            KeepProgress(hero->raidData->GetProgress(difficulty), *result);
            RaidLeaderboards()->ResetLeaderboard();  // the hero stands elsewhere now
            app::SignalManager::Get<UpdateRaidPersonalInfoViewSignal>()->Dispatch();
            app::SignalManager::Get<LoadRaidGlobalProgressSignal>()->Dispatch({difficulty, {}, {}});
        } else if (!IsUncounted(status)) {
            hero->raidData->hasLoadSeasonProgress = false;  // it was counted before, or its season is over
        }
        then(status);
    };
    Make<raid::UpdateBattleResult>(RaidUtils::GetHttpEndPoints(), difficulty, RaidUtils::GetUserId(*hero),
                                   battle->isBossKilled)
        ->Update(onAnswer);
}

void TellLastRaid(Callback<> then, Callback<StatusCode> onNoAnswer) {
    auto battle = ArenaCache()->GetUntoldRaid();
    if (!battle) return then();
    TellRaid(battle, [=](StatusCode status) {
        // ERROR_INTERNAL goes on too, even where IsUncounted matches it and the battle is still in
        // the cache. Otherwise a server that kept failing on this one battle would hold up
        // whatever then starts.
        const bool isAnswered = !IsUncounted(status) || status == StatusCode::ERROR_INTERNAL;
        isAnswered ? then() : onNoAnswer(status);
    });
}

void ShowRaidTooltip(StatusCode status) {
    // Both are needed: a status that leaves the battle uncounted, and a battle still in the cache.
    // With an empty cache the same status gets the ordinary request tooltip.
    const bool isKept = IsUncounted(status) && ArenaCache()->GetUntoldRaid();
    if (isKept) ui_services::ShowFact(WordsForKept("RAID_RESULT_KEPT"));
    else ShowRequestTooltip(status);
}

// The callback is taken by value because a coroutine copies its parameters into its frame; a
// reference could dangle after the wait.
static Routine Later(float seconds, Callback<> then) {
    co_yield RealSeconds{seconds};
    then();
}

void ReportRaidBattle(const RaidRoom& room, bool isBossKilled, Callback<> then) {
    constexpr float longestWait = 5;
    auto battle = Make<UntoldRaid>();
    battle->difficulty = DifficultyOf(room);
    battle->isBossKilled = isBossKilled;
    // Must come before TellRaid, whose answer is compared with the kept battle. It also leaves
    // something to send again if no answer comes.
    ArenaCache()->KeepRaid(battle);

    WaitForServer();
    // The answer and the timer hold separate copies of this lambda, so the flag is shared: the
    // first caller passes, the second returns. Thus then runs once and EndWaitForServer matches
    // WaitForServer. With no answer after 5 seconds the timer passes ERROR and the player goes on;
    // an answer at second 7 still updates the progress in TellRaid but stops here.
    auto goOn = [then, hasGoneOn = std::make_shared<bool>(false)](StatusCode status) {
        if (std::exchange(*hasGoneOn, true)) return;
        EndWaitForServer();
        if (IsReplaced(status)) ui_services::ShowFact(LocalizationText::GetString("RAID_REPLACED"));
        else if (status != StatusCode::SUCCESS) ShowRaidTooltip(status);
        then();
    };
    TellRaid(battle, goOn);
    app::VORNCoroutiner::StartCoroutine(Later(longestWait, [goOn] { goOn(StatusCode::ERROR); }));
}

// The flag is cleared before SaveNow; the other way round, the save could still show a battle in
// progress.
void EndRaid(const RaidRoom& room) {
    RaidUtils::GetRaidData()->isInBattle = false;
    live::XmasEventUtilities::UpdateWarKillQuest(battle::BattleMode::RaidBoss, room.GetDifficulty(), 0);
    player_data::SaveNow();
}

static services::RaidBattleMetric MetricOf(const RaidRoom& room, const RaidTeamData& team) {
    return {services::CoreloopData(CurrentHero()),
            RaidUtils::GetPower(*team.MainCharacterData),
            RaidUtils::GetBossPower(),
            DifficultyOf(room),
            RaidState()->IsOnlineMode(),
            RaidUtils::CurrentSeason()};
}

void SendEnterRaid(const RaidRoom& room, const RaidTeamData& team) {
    // The lambda borrows room and team, so it has to be called before this function returns.
    services::SendCoreLoopEnterRaid([&] { return MetricOf(room, team); });
}

// ---- Victory

OnRaidBossWinLogic::OnRaidBossWinLogic(Ref<RaidRoom> room, Ref<RaidTeamData> team)
    : roomInfo(std::move(room)),
      teamData(std::move(team)),
      dropRewardLogic(Make<RaidDropRewardLogic>(*teamData->MainCharacterData, DifficultyOf(*roomInfo))) {}

// The order matters. Prepare makes the parameter that the later steps read, and the rewards are
// granted before DisplayResult rewrites the same items for the screen. Rewards and local time come
// before EndRaid, so that its save can hold them.
void OnRaidBossWinLogic::OnExecute() {
    Prepare();
    player_data::GiveRewardsUnseen(parameter->rewards, player_data::RewardReason::DungeonEnd);
    if (IsCounted()) SaveLocalResult(*roomInfo, parameter->battleTime);
    services::SendCoreLoopWinRaid([&] { return MetricOf(*roomInfo, *teamData); }, parameter->battleTime);
    live::ReportToCampaign(live::CampaignMetrics::PASS_A_RAID, 1, {roomInfo->difficulty});
    EndRaid(*roomInfo);
    if (IsCounted()) ReportRaidBattle(*roomInfo, true, {this, &OnRaidBossWinLogic::DisplayResult});
    else DisplayResult();
}

static Ref<RaidBattleData> BattleData() {
    return DungeonService::GetEntry<RaidBattleData>(battle::DungeonBlackBoardName::RAID_BATTLE_DATA);
}

void OnRaidBossWinLogic::Prepare() {
    parameter = Make<RaidWinParameter>(*dungeon::RunData(), roomInfo, GetRankInfos(), GenerateRewards());
}

player_data::ItemList OnRaidBossWinLogic::GenerateRewards() const {
    const auto pool = RaidUtils::GetConfig()->FindBattleRewards(roomInfo->GetDifficulty(), 1, -1);
    player_data::ItemList rewards;
    for (auto& reward : dropRewardLogic->DropRewards(BattleData()->GetMainCharacterRank(), pool))
        rewards.push_back(RaidUtils::ConvertBattleRewardToItemInfo(reward));
    return rewards;
}

std::vector<RaidWinRankInfo> OnRaidBossWinLogic::GetRankInfos() {
    std::vector<RaidWinRankInfo> ranks;
    // The place is the list's length before the push, plus one: 1 for the first record, 2 for the
    // second. Equal damage still gives different places, in the order of the records.
    for (auto& record : BattleData()->GetSortedContributorRecords())
        ranks.push_back({int(ranks.size()) + 1, record.level, record.name, record.totalDamage});
    return ranks;
}

// Rolled runes and materials are granted with an amount of their own.
void OnRaidBossWinLogic::ValidateRewardForDisplay() {
    for (auto& item : parameter->rewards) {
        if (item->type == ItemType::Rune) item->quantity = item->Rune->count();
        if (item->type != ItemType::CraftingMaterial) continue;
        // Read before the item is replaced: a material with quantity 12 becomes a new item with
        // value 12 and quantity 1. The loop variable is a reference, so the new item takes its
        // place in the parameter's list. A second pass could turn that 12 into 1.
        const int quantity = item->quantity;
        item = Make<ItemInfo>(items::MaterialOf(*item));
        item->value = quantity;
        item->quantity = 1;
    }
}

void OnRaidBossWinLogic::DisplayResult() {
    ValidateRewardForDisplay();
    // Built after the items have been rewritten, since it is made from the same parameter.
    auto cinematic = Make<dungeon::DungeonWinCinematicData>(*dungeon::RunData(), *parameter);
    auto signals = DungeonService::Signals();
    signals->Get<battle::SetEnableWarningMaskSignal>()->Dispatch(false);
    signals->Get<ShowRaidWinSignal>()->Dispatch(parameter, cinematic);
}

// ---- Defeat

void OnRaidBossLoseLogic::OnExecute(battle::DungeonLoseReason reason) {
    if (IsCounted()) SaveLocalResult(*roomInfo, dungeon::RunData()->GetTimePlayed());
    EndRaid(*roomInfo);
    services::SendCoreLoopLoseRaid([&] { return MetricOf(*roomInfo, *teamData); },
                                   reason == battle::DungeonLoseReason::OutOfTime);
    // Holds the reason by value, because after a report the popup may open when OnExecute has long
    // returned.
    auto showPopup = [reason] {
        battle::RunSignal<battle::ShowDungeonLosePopupSignal>()->Dispatch({.Reason = reason, .enableVideo = false});
    };
    if (IsCounted()) ReportRaidBattle(*roomInfo, false, showPopup);
    else showPopup();
}

}
