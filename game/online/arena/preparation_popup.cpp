// The arena's screen: the hero's rank, the season, the day's duels, and four lists of players.
#include "engine/core/time.h"
#include "engine/scene/mediator_of.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/lobby/arrival.h"
#include "game/lobby/main_scene_entry.h"
#include "game/lobby/resource_bar.h"
#include "game/lobby/tower/tower_signals.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/arena_views.h"
#include "game/player_data/save_controller.h"
#include "game/shop/payment.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/tab_view.h"
#include "game/ui_services/utils.h"

namespace online {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;

class ArenaPreparationTabView : public AbsTabView<ArenaPreparationTabType> {
    RECORD(ArenaPreparationTabView, TabView)
    std::string GetTabName(ArenaPreparationTabType tab) override {
        return LocalizationText::GetString("LEADERBOARD_TAB_" + ToText(tab));
    }
};

class ArenaPreparationPopup : public BasePopup {
    RECORD(ArenaPreparationPopup, BasePopup)
    FIELD(Ref<online::ArenaLeaderboardContainer>, ArenaLeaderboardContainer);
    FIELD(Ref<online::ArenaPersonalInfoView>, ArenaPersonalInfoView);
    FIELD(std::vector<Ref<ArenaPreparationTabView>>, TabViews);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<GameObject>, resources_container);
    FIELD(Ref<Label>, lb_staminaRequire);
    FIELD(Ref<Sprite>, sp_season);
    FIELD(Ref<Sprite>, sp_seasonBg);
    FIELD(Ref<Label>, lb_seasonName);
    FIELD(Ref<Label>, lb_refreshLeaderboard);
    FIELD(Ref<GameObject>, btn_refresh);
    FIELD(float, delay) = 1;

    void Show() {
        SetActive(true);
        const int season = Service::Get<ArenaCurrentSeasonDataManager>()->GetSeasonalCode();
        ArenaUtilities::GetCurrentSeasonIcon(sp_season);
        ArenaUtilities::GetCurrentSeasonBg(sp_seasonBg);
        lb_seasonName->text = ArenaUtilities::GetCurrentSeasonName(season);
        if (Utils::IsTester()) lb_seasonName->text += fmt::format("({})", season);
        lb_staminaRequire->text = fmt::format("-{}", ArenaUtilities::StaminaRequire());
        for (auto& tab : TabViews) tab->OnChangeTab(curTab);
        ArenaPersonalInfoView->Show();
        time = delay;
        lb_refreshLeaderboard->text = "";
    }
    void ShowList() { ArenaLeaderboardContainer->Show(curTab); }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        for (std::size_t i = 0; i < TabViews.size(); ++i)
            TabViews[i]->Init(ArenaPreparationTabType(int(i)), {this, &ArenaPreparationPopup::SelectTab});
        auto bar = lobby::InstantiateUserResourcesParameter(
            resources_container, lobby::UserResourcesLeftCornerType::Back, {this, &ArenaPreparationPopup::BackPopup},
            LocalizationText::GetString("ARENA_POPUP_TITLE"));
        using lobby::ResourceType;
        lobby::InstantiateUserResourcesView(bar.SetResourcesType(
            {ResourceType::Crystal, ResourceType::Soul, ResourceType::ArenaKey, ResourceType::Vod}));
        OnClick(btn_start).Add([] { SignalManager::Get<CheckEnterDuelArenaSignal>()->Dispatch(); });
        OnClick(btn_refresh).Add(this, &ArenaPreparationPopup::PayForRefresh);
    }

    void onEnable() override {
        BasePopup::onEnable();
        lobby::TellTutorial(tutorial::TutorialKey::SHOW_DUEL_ARENA);
    }

    void OnFrame() override {
        time -= Time::Delta();
        if (time > 0) return;
        time = delay;
        const int left = Service::Get<ArenaLeaderBoardCacheData>()->GetTimeToRefreshLeaderboard();
        const bool isDue = Service::Get<ArenaLeaderBoardCacheData>()->HasGetArenaLeaderBoardDataFromServer();
        lb_refreshLeaderboard->text = isDue ? app::TimeUtils::TimeToString(std::max(left, 0)) : "";
    }

private:
    void SelectTab(ArenaPreparationTabType tab) {
        curTab = tab;
        ShowList();
    }

    void PayForRefresh() {
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::VideoPoint, 1, {this, &ArenaPreparationPopup::Refresh},
            player_data::Reason::RefreshLeaderboard);
    }
    void Refresh() {
        ArenaLeaderboardContainer->Init();
        SignalManager::Get<GetArenaLeaderBoardDataSignal>()->Dispatch();
    }

    ArenaPreparationTabType curTab = ArenaPreparationTabType::LEAGUE;
    float time = 0;  // until the countdown is written anew
};

class ShowArenaPreparationPopupCmd : public BaseShowPopupCmd {
    Inject<lobby::CheckAndLoadMainSceneSignal> loadMainScene;

    void Execute() override {
        auto show = [self = Ref(this)] { app::VORNCoroutiner::StartCoroutine(ShowInNextFrame(self)); };
        loadMainScene->Dispatch(true, show, false);
        Service::Get<player_data::SaveAndLoadDataController>()->Save();
    }

    static Routine ShowInNextFrame(Ref<ShowArenaPreparationPopupCmd> self) {
        co_yield NextFrame{};
        self->GetInstance<ArenaPreparationPopup>("GUIPrefabs/Arena/ArenaPreparationPopup", PopupCamera::UI_2)->Show();
        SceneLoader::Get()->ForceDestroyLoadingScreen();
    }
};

// ---- What the views hear, and what they ask for when they open

class ArenaPreparationPopupMediator : public MediatorOf<ArenaPreparationPopup> {
    RECORD(ArenaPreparationPopupMediator, Mediator)
    void OnRegister() override { Listen<OnUpdateArenaLeaderBoardSignal>(&ArenaPreparationPopup::ShowList); }
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskForLeaderboards()); }

    static Routine AskForLeaderboards() {
        co_yield EndOfFrame{};
        if (!Service::Get<ArenaLeaderBoardCacheData>()->HasGetArenaLeaderBoardDataFromServer())
            SignalManager::Get<GetArenaLeaderBoardDataSignal>()->Dispatch();
    }
};

class ArenaSeasonTimeLeftViewMediator : public MediatorOf<ArenaSeasonTimeLeftView> {
    RECORD(ArenaSeasonTimeLeftViewMediator, Mediator)
    void OnRegister() override {
        Listen<OnCheckEndSeasonRewardSuccessSignal, OnClaimEndSeasonRewardSuccessSignal,
               OnClaimPromotionArenaRankRewardSuccessSignal, UpdateArenaTimeLeftViewSignal>(
            &ArenaSeasonTimeLeftView::UpdateData);
        Listen<OnUpdateSeasonEndTimeSuccessSignal>(&ArenaSeasonTimeLeftView::UpdateSeasonTimeProgress);
    }
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskForTime()); }

    static Routine AskForTime() {
        co_yield EndOfFrame{};
        if (!Service::Get<ArenaCurrentSeasonDataManager>()->HasLoadServerTime())
            SignalManager::Get<UpdateSeasonEndTimeSignal>()->Dispatch();
    }
};

class ArenaTodayParticipationMediator : public MediatorOf<ArenaTodayParticipationView> {
    RECORD(ArenaTodayParticipationMediator, Mediator)
    void OnRegister() override {
        Listen<OnClaimDuelArenaParticipateRewardSignal>(&ArenaTodayParticipationView::UpdateData);
    }
};

void BindPreparation(Context& context) {
    context.commandBinder->Bind<ShowArenaPreparationPopupSignal>().To<ShowArenaPreparationPopupCmd>();
    context.mediationBinder->Bind<ArenaTodayParticipationView>().To<ArenaTodayParticipationMediator>();
    context.mediationBinder->Bind<ArenaPreparationPopup>().To<ArenaPreparationPopupMediator>();
    context.mediationBinder->Bind<ArenaSeasonTimeLeftView>().To<ArenaSeasonTimeLeftViewMediator>();
}

const Registered<ArenaPreparationTabView, ArenaPreparationPopup> registered;
const app::Feature feature("arena screen", BindPreparation);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<ArenaPreparationPopup>();
    popups.SetAutoBack<ArenaPreparationPopup>(Screens::By<lobby::ShowChallengeMapPopupSignal>());
});

}
}
