// The raid's screen: the hero's rank, the season, what all players have done, and who leads. One difficulty at a time.
#include "engine/core/time.h"
#include "engine/scene/mediator_of.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/lobby/main_scene_entry.h"
#include "game/lobby/resource_bar.h"
#include "game/lobby/tower/tower_signals.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/preference_store.h"
#include "game/shop/payment.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/utils.h"

namespace online {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using app::TimeUtils;
using player_data::PreferenceStore;

Ref<RaidLeaderboardCacheData> Cache() { return Service::Get<RaidLeaderboardCacheData>(); }

class RaidPreparationPopup : public BasePopup {
    RECORD(RaidPreparationPopup, BasePopup)
    FIELD(Ref<RaidLeaderboardContainer>, LeaderboardContainer);
    FIELD(Ref<RaidPersonalInfoView>, PersonalInfoView);
    FIELD(Ref<RaidSeasonTimeLeftView>, SeasonTimeLeftView);
    FIELD(Ref<RaidGlobalProgressView>, GlobalProgressView);
    FIELD(RaidTabs, TabViews);
    FIELD(Ref<Sprite>, sp_season);
    FIELD(Ref<Sprite>, sp_seasonBg);
    FIELD(Ref<Label>, lb_seasonName);
    FIELD(Ref<Label>, lb_refreshLeaderboard);
    FIELD(std::vector<Ref<Label>>, lb_staminaRequires);
    FIELD(Ref<Label>, lb_timeResetEntry);
    FIELD(Ref<GameObject>, resources_container);
    FIELD(Ref<GameObject>, btn_startOffline);  // alone
    FIELD(Ref<GameObject>, btn_startOnline);   // with a companion
    FIELD(Ref<GameObject>, btn_refresh);

    void Show() {
        SetActive(true);
        const int season = Service::Get<RaidCurrentSeasonDataManager>()->GetSeasonalCode();
        RaidUtils::GetCurrentSeasonIcon(sp_season);
        RaidUtils::GetCurrentSeasonBg(sp_seasonBg);
        lb_seasonName->text = RaidUtils::GetCurrentSeasonName(season);
        if (Utils::IsTester()) lb_seasonName->text += fmt::format("({})", season);
        SelectTab(TabViews, curDifficulty);
        time = DELAY;
        UpdateTimeDisplay();
    }
    void OnUpdateLeaderBoard() { LeaderboardContainer->Show(curDifficulty); }
    RaidDifficulty ShownDifficulty() const { return curDifficulty; }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        curDifficulty = Data()->lastDifficulty;
        InitTabs(TabViews, {this, &RaidPreparationPopup::OnChangeTab});
        auto bar = lobby::InstantiateUserResourcesParameter(
            resources_container, lobby::UserResourcesLeftCornerType::Back, {this, &RaidPreparationPopup::BackPopup},
            LocalizationText::GetString("RAID_POPUP_TITLE"));
        using lobby::ResourceType;
        lobby::InstantiateUserResourcesView(bar.SetResourcesType(
            {ResourceType::Crystal, ResourceType::Soul, ResourceType::ArenaKey, ResourceType::Vod}));
        OnClick(btn_startOffline).Add([this] { Start(true); });
        OnClick(btn_startOnline).Add([this] { Start(false); });
        OnClick(btn_refresh).Add(this, &RaidPreparationPopup::RefreshLeaderBoard);
    }

    void OnFrame() override {
        time -= Time::Delta();
        if (time >= 0) return;
        time = DELAY;
        const int left = Cache()->GetTimeToRefreshLeaderboard();
        const bool isKnown = Cache()->HasGetLeaderboardDataFromServer(curDifficulty);
        lb_refreshLeaderboard->text = isKnown ? TimeUtils::TimeToString(std::max(left, 0)) : "";
        UpdateTimeDisplay();
    }

private:
    static constexpr float DELAY = 1;
    static Ref<RaidData> Data() { return player_data::UserDataUtils::GetMainCharacterData()->raidData; }

    void OnChangeTab(RaidDifficulty difficulty) {
        curDifficulty = difficulty;
        Data()->lastDifficulty = difficulty;
        if (!Cache()->HasRequestedLeaderboard(difficulty))
            SignalManager::Get<GetRaidLeaderboardDataSignal>()->Dispatch(difficulty);
        OnUpdateLeaderBoard();
        roomData = RaidUtils::GetRoom(difficulty);
        for (auto& label : lb_staminaRequires) label->text = fmt::format("-{}", roomData->staminaRequire);
        PersonalInfoView->Show(difficulty);
        SeasonTimeLeftView->Show(difficulty);
        GlobalProgressView->Show(difficulty);
        SignalManager::Get<LoadSeasonalRewardsStatusSignal>()->Dispatch({{difficulty}, {}, {}});
    }

    void Start(bool alone) { SignalManager::Get<FindRaidPartySignal>()->Dispatch({roomData, alone}); }

    void RefreshLeaderBoard() {
        auto refresh = [this] {
            LeaderboardContainer->Init();
            SignalManager::Get<GetRaidLeaderboardDataSignal>()->Dispatch(curDifficulty);
        };
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::VideoPoint, 1, {this, refresh}, player_data::Reason::RefreshLeaderboard);
    }

    // Where entries aren't counted, none are renewed.
    void UpdateTimeDisplay() {
        const int left = TimeUtils::TimeToNextDayInSecond();
        const bool isShown = RaidUtils::IsEnableLimitedEntries() && left > 0;
        lb_timeResetEntry->text = isShown ? LocalizationText::Format("DAILY_CHALLENGE_EVENT_ENTRY_RESET_TIME",
                                                                     left / 3600, left / 60 % 60, left % 60)
                                          : "";
    }

    RaidDifficulty curDifficulty = RaidDifficulty::Normal;
    Ref<RaidRoom> roomData;
    float time = 0;  // until the countdowns are written anew
};

class ShowRaidPreparationPopupCmd : public BaseShowPopupCmd {
    Inject<lobby::CheckAndLoadMainSceneSignal> loadMainScene;

    void Execute() override {
        auto show = [self = Ref(this)] { app::VORNCoroutiner::StartCoroutine(ShowInNextFrame(self)); };
        loadMainScene->Dispatch(true, show, false);
        Service::Get<player_data::SaveAndLoadDataController>()->Save();
    }

    static Routine ShowInNextFrame(Ref<ShowRaidPreparationPopupCmd> self) {
        co_yield NextFrame{};
        PreferenceStore::SetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_RAID_NOTIFY, false);
        self->GetInstance<RaidPreparationPopup>("GUIPrefabs/Raid/RaidPopup", PopupCamera::UI_2)->Show();
        SceneLoader::Get()->ForceDestroyLoadingScreen();
    }
};

// ---- What the views hear, and what they ask for when they open

class RaidPreparationPopupMediator : public MediatorOf<RaidPreparationPopup> {
    RECORD(RaidPreparationPopupMediator, Mediator)
    void OnRegister() override { Listen<OnUpdateRaidLeaderboardSignal>(&RaidPreparationPopup::OnUpdateLeaderBoard); }
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskForRanks(view)); }

    static Routine AskForRanks(Ref<RaidPreparationPopup> popup) {
        co_yield EndOfFrame{};
        const RaidDifficulty difficulty = popup->ShownDifficulty();
        if (!Cache()->HasGetLeaderboardDataFromServer(difficulty) && !Cache()->HasRequestedLeaderboard(difficulty))
            SignalManager::Get<GetRaidLeaderboardDataSignal>()->Dispatch(difficulty);
        SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({});
    }
};

class RaidPersonalInfoMediator : public MediatorOf<RaidPersonalInfoView> {
    RECORD(RaidPersonalInfoMediator, Mediator)
    void OnRegister() override {
        Listen<UpdateRaidPersonalInfoViewSignal>(&RaidPersonalInfoView::Refresh);
        Listen<OnLoadRaidGlobalProgressSuccessSignal>(&RaidPersonalInfoView::UpdateRewardBonus);
    }
};

class RaidSeasonTimeLeftMediator : public MediatorOf<RaidSeasonTimeLeftView> {
    RECORD(RaidSeasonTimeLeftMediator, Mediator)
    void OnRegister() override {
        Listen<OnUpdateRaidSeasonEndTimeSuccessSignal, UpdateRaidTimeLeftViewSignal>(
            &RaidSeasonTimeLeftView::UpdateData);
    }
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskForTime()); }

    static Routine AskForTime() {
        co_yield EndOfFrame{};
        if (!Service::Get<RaidCurrentSeasonDataManager>()->HasLoadServerTime())
            SignalManager::Get<UpdateRaidSeasonEndTimeSignal>()->Dispatch();
    }
};

class RaidGlobalProgressMediator : public MediatorOf<RaidGlobalProgressView> {
    RECORD(RaidGlobalProgressMediator, Mediator)
    void OnRegister() override {
        Listen<OnLoadRaidGlobalProgressSuccessSignal, OnLoadRaidGlobalRewardStatusSuccessSignal,
               OnClaimGlobalRewardSuccessSignal>(&RaidGlobalProgressView::UpdateData);
    }
};

void BindPreparation(Context& context) {
    context.commandBinder->Bind<ShowRaidPreparationPopupSignal>().To<ShowRaidPreparationPopupCmd>();
    auto& mediators = *context.mediationBinder;
    mediators.Bind<RaidPreparationPopup>().To<RaidPreparationPopupMediator>();
    mediators.Bind<RaidPersonalInfoView>().To<RaidPersonalInfoMediator>();
    mediators.Bind<RaidSeasonTimeLeftView>().To<RaidSeasonTimeLeftMediator>();
    mediators.Bind<RaidGlobalProgressView>().To<RaidGlobalProgressMediator>();
}

const Registered<RaidPreparationPopup> registered;
const app::Feature feature("raid screen", BindPreparation);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<RaidPreparationPopup>();
    popups.SetAutoBack<RaidPreparationPopup>(Screens::By<lobby::ShowChallengeMapPopupSignal>());
});

}
}
