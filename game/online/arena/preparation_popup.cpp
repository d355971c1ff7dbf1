// The arena's screen: the hero's rank, the season, the day's duels, and four lists of players.
#include "engine/scene/mediator_of.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/arrival.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/tower_signals.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/arena_views.h"
#include "game/player_data/day_change.h"
#include "game/player_data/save_controller.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/tab_view.h"

namespace online {
namespace {

using namespace ui_services;
using app::SignalManager;

// Builds the arena's main screen and keeps it up to date while answers come in from the server. A
// command opens the popup in the main scene, Show fills in the season, the cost and the hero's own
// data, and the chosen tab decides which list is drawn. Lists come from the shared arena cache:
// what is missing is requested by signal, and the mediators redraw the views when the answer's
// signal arrives. The tab last chosen is kept in curTab, which both the opening and the later
// redraws read.
class ArenaPreparationTabView : public AbsTabView<ArenaPreparationTabType> {
    RECORD(ArenaPreparationTabView, TabView)
    std::string GetTabName(ArenaPreparationTabType tab) override {
        // The key is made from the tab's own text, so each tab type needs its own LEADERBOARD_TAB_
        // entry in the translations.
        return LocalizationText::GetString("LEADERBOARD_TAB_" + ToText(tab));
    }
};

// Opening the screen, choosing a tab and the mediator's coroutine all come through here. The two
// checks keep them from sending a request when the data is there or an answer is already awaited.
void AskForLeaderboards() {
    if (!ArenaCache()->HasGetArenaLeaderBoardDataFromServer() && !ArenaCache()->IsAwaited())
        SignalManager::Get<GetArenaLeaderBoardDataSignal>()->Dispatch();
}

class ArenaPreparationPopup : public SeasonScreenPopup {
    RECORD(ArenaPreparationPopup, SeasonScreenPopup)
    FIELD(Ref<online::ArenaLeaderboardContainer>, ArenaLeaderboardContainer);
    FIELD(Ref<online::ArenaPersonalInfoView>, ArenaPersonalInfoView);
    FIELD(std::vector<Ref<ArenaPreparationTabView>>, TabViews);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<Label>, lb_staminaRequire);

    void Show() {
        const int season = ArenaUtilities::CurrentSeason();
        Open(ArenaUtilities::GetCurrentSeasonName(season), season);
        ArenaUtilities::GetCurrentSeasonIcon(sp_season);
        ArenaUtilities::GetCurrentSeasonBg(sp_seasonBg);
        lb_staminaRequire->text = fmt::format("-{}", ArenaUtilities::StaminaRequire());
        AskForLeaderboards();  // a new season may have begun while the screen was open
        // curTab isn't reset here, so a popup that is shown again comes back to the tab chosen
        // last.
        for (auto& tab : TabViews) tab->OnChangeTab(curTab);
        ArenaPersonalInfoView->Show();
    }
    // Runs when the leaderboard has been updated: the hero's own panel is redrawn along with the
    // list, since new ranks may concern both.
    void ShowRanks() {
        ShowList();
        ArenaPersonalInfoView->Show();
    }
    void ShowList() {
        ArenaLeaderboardContainer->Show(curTab);
        btn_refresh->SetActive(curTab != ArenaPreparationTabType::RECORD);  // his own duels are always the latest
    }

protected:
    void OnCreate() override {
        SeasonScreenPopup::OnCreate();
        // A tab's place in the list becomes its type, so the order of TabViews set up in the
        // prefab must follow the order of ArenaPreparationTabType.
        for (std::size_t i = 0; i < TabViews.size(); ++i)
            TabViews[i]->Init(ArenaPreparationTabType(int(i)), {this, &ArenaPreparationPopup::SelectTab});
        OnClick(btn_start).Add([] { SignalManager::Get<CheckEnterDuelArenaSignal>()->Dispatch(); });
    }

    void onEnable() override {
        SeasonScreenPopup::onEnable();
        TellTutorial(tutorial::TutorialKey::SHOW_DUEL_ARENA);
    }

private:
    const char* TitleKey() const override { return "ARENA_POPUP_TITLE"; }
    Ref<LeaderboardCache> Cache() const override { return ArenaCache(); }
    bool HasLeaderboard() const override { return ArenaCache()->HasGetArenaLeaderBoardDataFromServer(); }
    // Unlike AskForLeaderboards this sends the request without looking at what the cache holds or
    // awaits, because a renewal is wanted even when there is a list.
    void RenewLeaderboard() override {
        ArenaLeaderboardContainer->Init();
        SignalManager::Get<GetArenaLeaderBoardDataSignal>()->Dispatch();
    }

    void SelectTab(ArenaPreparationTabType tab) {
        // Stored before anything is requested or drawn: ShowList reads it now, and again when an
        // answer comes in later.
        curTab = tab;
        // The list is drawn at once with what the cache has. If a request was needed, its answer
        // reaches ShowRanks through the mediator and draws the same tab again.
        if (ArenaCache()->IsMissing(tab)) AskForLeaderboards();
        ShowList();
    }

    ArenaPreparationTabType curTab = ArenaPreparationTabType::LEAGUE;
};

class ShowArenaPreparationPopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        // The popup is opened from a callback, so that it appears once the main scene is there;
        // the save on the next line is asked for without waiting for that callback.
        lobby::ShowInMainScene({this, &ShowArenaPreparationPopupCmd::Show});
        player_data::SaveSoon();
    }
    void Show() {
        GetInstance<ArenaPreparationPopup>("GUIPrefabs/Arena/ArenaPreparationPopup", PopupCamera::UI_2)->Show();
    }
};

// ---- What the views hear, and what they ask for when they open

class ArenaPreparationPopupMediator : public MediatorOf<ArenaPreparationPopup> {
    RECORD(ArenaPreparationPopupMediator, Mediator)
    void OnRegister() override { Listen<OnUpdateArenaLeaderBoardSignal>(&ArenaPreparationPopup::ShowRanks); }
    // The routine is static and uses nothing of the mediator or its view, so it can finish even if
    // the screen is closed within the same frame.
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskAfterFrame()); }

    static Routine AskAfterFrame() {
        // By the end of the frame Show may have sent the request itself; AskForLeaderboards then
        // finds it awaited and does nothing.
        co_yield EndOfFrame{};
        AskForLeaderboards();
    }
};

class ArenaSeasonTimeLeftViewMediator : public MediatorOf<ArenaSeasonTimeLeftView> {
    RECORD(ArenaSeasonTimeLeftViewMediator, Mediator)
    void OnRegister() override {
        // These signals may change what there is to claim as well as the time, so the whole view
        // is updated.
        Listen<OnCheckEndSeasonRewardSuccessSignal, OnClaimEndSeasonRewardSuccessSignal,
               OnClaimPromotionArenaRankRewardSuccessSignal, UpdateArenaTimeLeftViewSignal>(
            &ArenaSeasonTimeLeftView::UpdateData);
        // A fresh server time moves just the season's progress, so the lighter update is enough.
        Listen<OnUpdateSeasonEndTimeSuccessSignal>(&ArenaSeasonTimeLeftView::UpdateSeasonTimeProgress);
    }
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskForTime()); }

    static Routine AskForTime() {
        co_yield EndOfFrame{};
        // Needed when the view appears before the way into the arena has fetched the clock. The
        // answer comes back as OnUpdateSeasonEndTimeSuccessSignal, which OnRegister listens for.
        if (!SeasonOfArena()->HasLoadServerTime()) SignalManager::Get<UpdateSeasonEndTimeSignal>()->Dispatch();
    }
};

class ArenaTodayParticipationMediator : public MediatorOf<ArenaTodayParticipationView> {
    RECORD(ArenaTodayParticipationMediator, Mediator)
    void OnRegister() override {
        // The count belongs to one day, so a change of date must redraw it as well as a claimed
        // reward.
        Listen<OnClaimDuelArenaParticipateRewardSignal, player_data::OnDateChangedSignal>(
            &ArenaTodayParticipationView::UpdateData);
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
