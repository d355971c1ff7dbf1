/*
 * Connects the campaign to the rest of the game: signals for progress, arena results, level-ups,
 * won dungeons and claims become calls on CampaignLogic or changes to the campaign data.
 * InitSevenDaysCampaignLogicCmd has to run before anything can be counted, as it puts
 * CampaignLogic into Service, where the handlers look it up. A claim also works outwards, giving
 * the rewards and telling the popup to redraw.
 */
#include "engine/core/guard.h"
#include "game/analytics/return_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/dungeon_config.h"
#include "game/doors/deeds.h"
#include "game/doors/popup_notify.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/live/campaign/campaign_setup.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/resource_commands.h"
#include "game/records/arena_data.h"
#include "game/records/progress_data.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace live {
namespace {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;

class UpdateCampaignQuestCmd : public Command {
    Inject<UpdateCampaignQuestParameters> parameters;
    void Execute() override {
        // Without the service the update is dropped; what the hero has reached can still be
        // counted later by CatchUpWithHero.
        if (auto logic = Service::Get<CampaignLogic>())
            logic->UpdateMetric(parameters->metricId, parameters->value, parameters->cookies);
    }
};

class UpdateCampaignArenaQuestCmd : public Command {
    void Execute() override {
        auto arena = CurrentHero()->duelArenaData;
        if (!arena || !arena->newSeasonProgress) return;
        const auto stars = online::StarRank::ParseFromRawStars(arena->newSeasonProgress->s);
        // The last argument is the rank, which OnUpdateRank leaves unnamed and does not use, so 0
        // will do.
        ArenaRankListener{Service::Get<CampaignLogic>()}.OnUpdateRank(stars.tier, stars.division, 0);
    }
};

// His road is counted when the dungeon is: twice, a goal to clear it would stand at two of one.
void OnLevelReached(int) {
    if (auto logic = Service::Get<CampaignLogic>())
        CharacterLevelListener{CurrentHero(), logic}.OnUpdateCharacterLevel();
}

void OnAdventureWon(int dungeonId) {
    Guard(LogLevel::Error, [&] {
        auto won = config::Dungeons()->GetDungeonInfo(dungeonId);
        // The cookies must stay in the order map, node, difficulty, because
        // AdventureProgressListener reads them as entries 0, 1 and 2 when it compares goals.
        ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1,
                         {std::to_string(won->mapId), std::to_string(won->nodeOrder), won->difficulty});
        CatchUpWithHero();  // this win may have opened the campaign
    });
}

class ClaimCampaignQuestCmd : public Command {
    Inject<CampaignQuestItem> questItem;
    Inject<UpdateCampaignPopupSignal> updatePopup;

    void Execute() override {
        if (CampaignUtils::IsQuestClaimed(**questItem)) return TellClaimed();
        // The claim is recorded before any reward is given, so a repeated signal for the same
        // quest ends in TellClaimed and pays nothing.
        Claim();
        ReportToCampaign(CampaignMetrics::CLAIM_ANY_QUEST);
        player_data::GiveRewards(questItem->RewardItems, player_data::RewardReason::ClaimCampaignQuest);
        updatePopup->Dispatch();
        Report();
    }

    static void TellClaimed() {
        SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
            {LocalizationText::GetString("CAMPAIGN_ALREADY_CLAIMED"), LocalizationText::BTN_OK});
    }

    // Of the master quests' rewards the hero takes one.
    void Claim() {
        auto campaign = CampaignUtils::GetCampaignData();
        if (!CampaignUtils::IsMasterQuest(**questItem)) return campaign->ClaimQuest(questItem->id);
        // Claiming one master quest marks them all as claimed, which is why Execute turns down the
        // others afterwards.
        for (auto& quest : CampaignUtils::GetConfig()->GetMasterQuests()) campaign->ClaimQuest(quest->id);
    }

    // Comes last in Execute, so the master progress sent with an ordinary claim is read after that
    // claim was recorded and reported.
    void Report() {
        const services::BaseData hero;
        if (CampaignUtils::IsMasterQuest(**questItem))
            services::SendCampaignClaimMaster(hero, questItem->id, questItem->localizationName);
        else services::SendCampaignClaim(hero, questItem->id, CampaignUtils::GetMasterProgress());
    }
};

class CampaignAutoNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override {
        // OnShow saves the showing, so the popup opens by itself at most once a day.
        return !CampaignUtils::popupShown.WasToday() && CampaignUtils::IsOpen();
    }
    void Process(Callback<> onContinue, Callback<>) override {
        SignalManager::Get<ShowCampaignPopupSignal>()->Dispatch({onContinue});
    }
    void OnShow() override { CampaignUtils::popupShown.Save(); }
};

void BindCampaign(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<UpdateCampaignQuestSignal>().To<UpdateCampaignQuestCmd>();
    commands.Bind<UpdateCampaignArenaQuestSignal>().To<UpdateCampaignArenaQuestCmd>();
    commands.Bind<ClaimCampaignQuestSignal>().To<ClaimCampaignQuestCmd>();
    context.injectionBinder->Get<player_data::LevelReachedSignal>()->Add(OnLevelReached);
    context.injectionBinder->Get<OnAdventureWonSignal>()->Add(OnAdventureWon);
}

const app::Feature feature("seven-day campaign", BindCampaign);
const items::Notices notice(items::NotifyRank::Campaign, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<CampaignAutoNotify>());
});

}

void InitSevenDaysCampaignLogicCmd::Execute() {
    auto hero = userData->GetCurrentCharacterData();
    auto campaign = hero->sevenDayCampaignData;
    CampaignUtils::BeginUnlessOnTheRoad(*hero);
    auto logic = Make<CampaignLogic>(CampaignUtils::GetConfig(), campaign);
    auto notices = Make<CampaignQuestUnlockNotifyManager>(campaign);
    // Attached before the catch-up below, so that goals met by it are also announced.
    logic->onUpdateMetric.Add(notices, &CampaignQuestUnlockNotifyManager::OnUpdateMetricProgress);
    // Both services are set before CatchUpWithHero, which looks CampaignLogic up there and returns
    // at once without it.
    Service::CheckAndSetNewService<CampaignLogic>(logic);
    Service::CheckAndSetNewService<CampaignQuestUnlockNotifyManager>(notices);
    // A campaign that is not running is left alone here; OnAdventureWon catches up when a win
    // opens it.
    if (!CampaignUtils::IsRunning()) return;
    CheckInListener().OnUpdateCheckIn();
    CatchUpWithHero();
}

}
