#include "game/online/raid/raid_results.h"
#include "game/app/service.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/dungeon_service.h"
#include "game/dungeon/dungeon_signals.h"
#include "game/dungeon/results/adventure_end.h"
#include "game/items/display/item_lookups.h"
#include "game/live/campaign/campaign_signals.h"
#include "game/live/seasons/winter.h"
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_rewards.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/request_notices.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/soul_change_sources.h"
#include "game/services/analytics/raid_events.h"

namespace online {

using app::Service;
using dungeon::DungeonService;
using player_data::ItemInfo;
using player_data::ItemType;
using player_data::Methods;
using player_data::SoulChangeSources;
using player_data::UserDataUtils;

static RaidDifficulty DifficultyOf(const RaidRoom& room) {
    return RaidTypeExtends::ConvertToRaidDifficulty(room.GetDifficulty());
}

RaidWinParameter::RaidWinParameter(const dungeon::DungeonDataManager& run, const Ref<RaidRoom>& room,
                                   std::vector<RaidWinRankInfo> ranks, player_data::ItemList earned)
    : room(room), difficulty(DifficultyOf(*room)), rankInfos(std::move(ranks)) {
    run.Describe(*this);
    dungeonId = room->id;
    rewards = std::move(earned);
}

// ---- What both ends report

// A battle that was only tried out counts for nobody.
static bool IsCounted() {
    return Service::Get<RaidDataManager>()->IsOnlineMode() || !RaidUtils::IsDisableSingleModeReward();
}

static void SaveLocalResult(const RaidRoom& room, int battleTime) {
    const int season = Service::Get<RaidCurrentSeasonDataManager>()->GetSeasonId();
    RaidUtils::GetRaidData()->AddLocalBattleTime(season, room.difficulty, battleTime);
}

void ReportRaidBattle(const RaidRoom& room, bool isBossKilled, Callback<> then) {
    const RaidDifficulty difficulty = DifficultyOf(room);
    auto hero = UserDataUtils::GetMainCharacterData();
    auto onAnswer = [=](bool success, StatusCode status, const std::string&,
                        const Ref<raid::UpdateBattleResultResponse>& result) {
        if (success) {
            RaidProgress& progress = hero->raidData->GetProgress(difficulty);
            progress.battleCount = result->battleCount;
            progress.bossKilled = result->bossKill;
            progress.totalPlayTime = result->totalPlayTime;
            progress.rank = result->rank;
        } else {
            ShowRequestTooltip(status);
        }
        then();
    };
    Make<raid::UpdateBattleResult>(RaidUtils::GetHttpEndPoints(), difficulty, RaidUtils::GetUserId(*hero), isBossKilled)
        ->Update(onAnswer);
}

void CountRaidForEvents(const RaidRoom& room) {
    live::XmasEventUtilities::UpdateWarKillQuest(battle::BattleMode::RaidBoss, room.GetDifficulty(), 0);
}

static services::RaidBattleMetric MetricOf(const RaidRoom& room, const RaidTeamData& team) {
    return {services::CoreloopData(UserDataUtils::GetMainCharacterData()),
            RaidUtils::GetPower(*team.MainCharacterData),
            RaidUtils::GetBossPower(),
            DifficultyOf(room),
            Service::Get<RaidDataManager>()->IsOnlineMode(),
            RaidUtils::CurrentSeason()};
}

void SendEnterRaid(const RaidRoom& room, const RaidTeamData& team) {
    services::SendCoreLoopEnterRaid([&] { return MetricOf(room, team); });
}

// ---- Victory

OnRaidBossWinLogic::OnRaidBossWinLogic(Ref<RaidRoom> room, Ref<RaidTeamData> team)
    : roomInfo(std::move(room)),
      teamData(std::move(team)),
      dropRewardLogic(Make<RaidDropRewardLogic>(*teamData->MainCharacterData, DifficultyOf(*roomInfo))) {}

void OnRaidBossWinLogic::OnExcute() {
    Prepare();
    player_data::GiveRewardsUnseen(parameter->rewards, Methods::Value(SoulChangeSources::DungeonEnd),
                                   player_data::RewardReason::DungeonEnd);
    if (IsCounted()) {
        SaveLocalResult(*roomInfo, parameter->battleTime);
        ReportRaidBattle(*roomInfo, true, {this, &OnRaidBossWinLogic::DisplayResult});
    } else {
        DisplayResult();
    }
    services::SendCoreLoopWinRaid([&] { return MetricOf(*roomInfo, *teamData); }, parameter->battleTime);
    CountRaidForEvents(*roomInfo);
    live::ReportToCampaign(live::CampaignMetrics::PASS_A_RAID, 1, {roomInfo->difficulty});
    player_data::SaveNow();
}

static Ref<RaidBattleData> BattleData() {
    return DungeonService::GetEntry<RaidBattleData>(dungeon::DungeonBlackBoardName::RAID_BATTLE_DATA);
}

void OnRaidBossWinLogic::Prepare() {
    parameter = Make<RaidWinParameter>(*DungeonService::Data(), roomInfo, GetRankInfos(), GenerateRewards());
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
    for (auto& record : BattleData()->GetSortedContributorRecords())
        ranks.push_back({int(ranks.size()) + 1, record.level, record.name, record.totalDamage});
    return ranks;
}

// Rolled runes and materials are granted with an amount of their own.
void OnRaidBossWinLogic::ValidateRewardForDisplay() {
    for (auto& item : parameter->rewards) {
        if (item->type == ItemType::Rune) item->quantity = item->Rune->count();
        if (item->type != ItemType::CraftingMaterial) continue;
        const int quantity = item->quantity;
        item = Make<ItemInfo>(items::MaterialOf(*item));
        item->value = quantity;
        item->quantity = 1;
    }
}

void OnRaidBossWinLogic::DisplayResult() {
    ValidateRewardForDisplay();
    auto cinematic = Make<dungeon::DungeonWinCinematicData>(*DungeonService::Data(), *parameter);
    auto signals = DungeonService::Signals();
    signals->Get<dungeon::SetEnableWarningMaskSignal>()->Dispatch(false);
    signals->Get<ShowRaidWinSignal>()->Dispatch(parameter, cinematic);
}

// ---- Defeat

void OnRaidBossLoseLogic::OnExcute(dungeon::DungeonLoseReason reason) {
    auto showPopup = [reason] { dungeon::RunSignal<dungeon::ShowDungeonLosePopupSignal>()->Dispatch({reason, false}); };
    if (IsCounted()) {
        SaveLocalResult(*roomInfo, DungeonService::Data()->GetTimePlayed());
        ReportRaidBattle(*roomInfo, false, showPopup);
    } else {
        showPopup();
    }
    services::SendCoreLoopLoseRaid([&] { return MetricOf(*roomInfo, *teamData); },
                                   reason == dungeon::DungeonLoseReason::OutOfTime);
    CountRaidForEvents(*roomInfo);
}

}
