/*
 * Counts the hero's deeds toward the campaign's quests and announces a quest once it can be
 * claimed. UpdateMetric feeds an UnlockableSystem built over the progress entries in CampaignData,
 * then calls onUpdateMetric, through which CampaignQuestUnlockNotifyManager finds the quests now
 * met. The listeners work from the other end: they compare what the hero has reached with what was
 * counted and report the missing part through ReportToCampaign, so running them again adds
 * nothing.
 */
#include "game/live/campaign/campaign_logic.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/config/dungeon_config.h"
#include "game/doors/tower_utils.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/live/quests/quest_notices.h"
#include "game/player_data/goals/goal_setup.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/arena_data.h"

namespace live {

using player_data::CurrentHero;
using player_data::UserDataUtils;

// ---- Counting

CampaignLogic::CampaignLogic(Ref<config::CampaignConfig> config, Ref<CampaignData> campaignData)
    : config(std::move(config)),
      campaignData(std::move(campaignData)),
      unlockableSystem(Make<player_data::unlockable::UnlockableSystem>(Make<player_data::DefaultLog>())) {
    auto& progresses = this->campaignData->progresses;
    const auto conditions = ValuesOf(this->config->GetAllProperties());
    // Gaps are filled before DefineProperties takes the entries. As progresses is a reference, the
    // new ones land in the hero's campaign data itself.
    player_data::AddMissingProgresses(this->config->GetAllProperties(), progresses);
    player_data::DefineEntities(*unlockableSystem, this->config->GetDayQuests());
    player_data::DefineMetrics(*unlockableSystem, this->config->metrics);
    player_data::DefineProperties(*unlockableSystem, conditions, progresses);
    unlockableSystem->checkEntities();
}

void CampaignLogic::UpdateMetric(CampaignMetrics metric, int value, const Cookies& cookies) {
    const bool isOpen = CampaignUtils::IsRunning() || metric == CampaignMetrics::CLAIM_ANY_QUEST;
    const bool isDayBefore = metric == CampaignMetrics::CHECK_IN && !CampaignUtils::IsEventEnd();
    if (!isOpen && !isDayBefore) return;
    Guard(LogLevel::Error, "campaign metric " + ToText(metric), [&] {
        unlockableSystem->updateMetric(int(metric), value, cookies);
        // A check-in counted before the campaign opens is stored silently: the listeners, and with
        // them the notices, are left out.
        if (isOpen) onUpdateMetric(metric);
    });
}

int CampaignLogic::GetProgressValueByMetricId(CampaignMetrics metric, const Cookies& cookies) const {
    const auto fed = unlockableSystem->findPropertiesByMetricId(int(metric), cookies);
    return fed.empty() ? 0 : fed.front()->getValue();
}

CampaignLogic::Properties CampaignLogic::GetPropertiesByMetricId(CampaignMetrics metric) const {
    return unlockableSystem->FindPropertiesByMetricIdWithoutCookies(int(metric));
}

// ---- Telling the player

void CampaignQuestUnlockNotifyManager::OnUpdateMetricProgress(CampaignMetrics metric) {
    if (!campaignData) return;
    for (auto& quest : CampaignUtils::GetConfig()->GetQuestWithMetric(int(metric))) {
        // A reference into the campaign data, so isUnlock set here is remembered and the quest is
        // not announced a second time.
        auto& status = campaignData->GetQuestStatus(quest->id);
        if (status.isUnlock || status.isClaimed || !CampaignUtils::IsQuestClaimable(*quest)) continue;
        // The master quests share one notice: the first that can be claimed marks them all, so the
        // loop skips the rest when it gets to them.
        if (CampaignUtils::IsMasterQuest(*quest)) UnlockAllMasterQuest();
        else status.isUnlock = true;
        AddToQueue(*quest);
    }
}

void CampaignQuestUnlockNotifyManager::UnlockAllMasterQuest() {
    for (auto& quest : CampaignUtils::GetConfig()->GetMasterQuests())
        campaignData->GetQuestStatus(quest->id).isUnlock = true;
}

void CampaignQuestUnlockNotifyManager::AddToQueue(const CampaignQuestItem& quest) {
    app::OfHero<QuestUnlockNotifyManager>()->AddToQueue(
        {quest.icon, "UNLOCK_CAMPAIGNQUEST_NOTIFY", {app::LocalizationText::GetString(quest.localizationName)}});
}

// ---- Catching up

// Brings a number without cookies up to what it counts.
static void CatchUp(const CampaignLogic& logic, CampaignMetrics metric, int reached) {
    const int counted = logic.GetProgressValueByMetricId(metric, {});
    // Updates are added to the count, so only the difference is sent: counted 3 and reached 5
    // reports 2, and equal numbers report nothing.
    if (counted != reached) ReportToCampaign(metric, reached - counted);
}

// Counts each goal of the metric that has been passed and was not counted.
static void CountPassed(const CampaignLogic& logic, CampaignMetrics metric,
                        FunctionRef<bool(const CampaignLogic::Cookies&)> isPassed) {
    for (auto& property : logic.GetPropertiesByMetricId(metric)) {
        const CampaignLogic::Cookies cookies = property->getCookies();
        // A goal counts once, so one that already stands above 0 is passed over, however often the
        // listener runs.
        if (isPassed(cookies) && logic.GetProgressValueByMetricId(metric, cookies) <= 0)
            ReportToCampaign(metric, 1, cookies);
    }
}

void CheckInListener::OnUpdateCheckIn() {
    Guard(LogLevel::Error, [] {
        auto campaign = CampaignUtils::GetCampaignData();
        if (!app::TimeUtils::IsThroughNewDay(campaign->lastLoginTime, app::TimeUtils::CurrentTimeInSecond())) return;
        // The day is stored before it is counted, so a second call on the same day stops at the
        // check above.
        campaign->SaveLastLoginTime();
        ReportToCampaign(CampaignMetrics::CHECK_IN);
    });
}

void CharacterLevelListener::OnUpdateCharacterLevel() {
    Guard(LogLevel::Error,
          [&] { CatchUp(*logic, CampaignMetrics::REACH_A_LEVEL, UserDataUtils::GetCharacterLevel(*hero)); });
}

void AdventureTotalStarListener::OnUpdateTotalStars(const lobby::WorldMapData& map) {
    Guard(LogLevel::Error, [&] {
        CatchUp(*logic, CampaignMetrics::REACH_A_TOTAL_STARS_IN_ADVENTURE,
                lobby::WorldMapUtils::GetTotalStarCollected(map));
    });
}

void HighestTowerFloorListener::OnUpdateHighestFloor() {
    Guard(LogLevel::Error, [&] {
        const int highest = lobby::BloodyTowerUtils::GetHighestClearedFloor(*hero);
        CountPassed(*logic, CampaignMetrics::PASS_A_TOWER_FLOOR,
                    [&](auto& cookies) { return highest >= ToNumber<int>(cookies.at(0)); });
    });
}

void AdventureProgressListener::OnUpdateMapProgress() {
    Guard(LogLevel::Error, [&] {
        auto dungeons = config::Dungeons();
        // This is a node the hero can play, not one he must have won, hence the strict comparison
        // below.
        auto node = lobby::WorldMapUtils::GetHighestPlayableNode(*hero->worldMapData, *dungeons);
        auto dungeon = node ? dungeons->GetDungeonInfo(node->nodeId) : nullptr;
        if (!dungeon) return;
        const std::tuple reached(dungeon->GetDifficulty(), dungeon->mapId, dungeon->nodeOrder);
        CountPassed(*logic, CampaignMetrics::PASS_A_DUNGEON, [&](auto& cookies) {
            // Tuples compare from the left, so difficulty decides first, then map, then node. With
            // map 2, node 5 playable, a goal of map 2, node 4 on the same difficulty is passed and
            // node 5 is not yet; goals on a lower difficulty are passed whatever their map.
            return reached > std::tuple(ToEnum<config::ScenarioDifficulty>(cookies.at(2)), ToNumber<int>(cookies.at(0)),
                                        ToNumber<int>(cookies.at(1)));
        });
    });
}

void ArenaRankListener::OnUpdateRank(online::ArenaTier tier, online::ArenaDivision division, int) {
    Guard(LogLevel::Error, [&] {
        CountPassed(*logic, CampaignMetrics::REACH_A_DIVISION_IN_ARENA, [&](auto& cookies) {
            const auto asked = ToEnum<online::ArenaTier>(cookies.at(0));
            // Within a tier the lower division number is the better one: division 2 meets a goal
            // of division 3, division 4 does not. A higher tier meets the goal whatever its
            // division.
            return tier > asked || (tier == asked && division <= ToEnum<online::ArenaDivision>(cookies.at(1)));
        });
    });
}

void CatchUpWithHero() {
    auto hero = CurrentHero();
    auto logic = app::Service::Get<CampaignLogic>();
    // UpdateMetric would drop these reports outside the running campaign, so the comparisons are
    // not made either.
    if (!logic || !CampaignUtils::IsRunning()) return;
    CharacterLevelListener{hero, logic}.OnUpdateCharacterLevel();
    AdventureTotalStarListener{logic}.OnUpdateTotalStars(*hero->worldMapData);
    HighestTowerFloorListener{hero, logic}.OnUpdateHighestFloor();
    AdventureProgressListener{hero, logic}.OnUpdateMapProgress();
}

}
