// The raid's screen: the hero's rank, the season, what all players have done, and who leads. One difficulty at a time.
#include "engine/scene/mediator_of.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/shop_signals.h"
#include "game/doors/tower_signals.h"
#include "game/online/raid/raid_results.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "game/player_data/save_controller.h"
#include "game/records/preference_store.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"

namespace online {
namespace {

using namespace ui_services;
using app::SignalManager;
using player_data::PreferenceStore;

// A chosen tab drives the screen: SelectTab leads through the callback given to InitTabs to
// OnChangeTab, which keeps the difficulty and has the list and the three views drawn for it.
// Answers to the requests come back as signals, which the mediators below pass to the views.
class RaidPreparationPopup : public SeasonScreenPopup {
    RECORD(RaidPreparationPopup, SeasonScreenPopup)
    FIELD(Ref<RaidLeaderboardContainer>, LeaderboardContainer);
    FIELD(Ref<RaidPersonalInfoView>, PersonalInfoView);
    FIELD(Ref<RaidSeasonTimeLeftView>, SeasonTimeLeftView);
    FIELD(Ref<RaidGlobalProgressView>, GlobalProgressView);
    FIELD(RaidTabs, TabViews);
    FIELD(std::vector<Ref<Label>>, lb_staminaRequires);
    FIELD(Ref<Label>, lb_timeResetEntry);
    FIELD(Ref<GameObject>, btn_startOffline);  // alone
    FIELD(Ref<GameObject>, btn_startOnline);   // with a companion

    void Show() {
        PreferenceStore::SetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_RAID_NOTIFY, false);
        const int season = RaidUtils::CurrentSeason();
        Open(RaidUtils::GetCurrentSeasonName(season), season);
        RaidUtils::GetCurrentSeasonIcon(sp_season);
        RaidUtils::GetCurrentSeasonBg(sp_seasonBg);
        // Fills all that depends on the difficulty, so OnCreate must have given the tabs their
        // callback by now. If curDifficulty is higher than what is open, SelectTab lowers it.
        SelectTab(TabViews, curDifficulty);
        ShowTimeOfNewEntries();
    }
    void OnUpdateLeaderBoard() { LeaderboardContainer->Show(curDifficulty); }
    // Sends a request just once per difficulty, as long as the cache remembers it, but draws in
    // either case. The list thus shows at once that rows are awaited, and OnUpdateLeaderBoard
    // draws again when they arrive.
    void AskForLeaderboard() {
        if (!RaidLeaderboards()->HasRequestedLeaderboard(curDifficulty))
            SignalManager::Get<GetRaidLeaderboardDataSignal>()->Dispatch(curDifficulty);
        OnUpdateLeaderBoard();
    }

protected:
    void OnCreate() override {
        SeasonScreenPopup::OnCreate();
        // Read once, at creation, so that the first Show opens the tab chosen last. Later choices
        // reach curDifficulty through OnChangeTab.
        curDifficulty = RaidUtils::GetRaidData()->lastDifficulty;
        InitTabs(TabViews, {this, &RaidPreparationPopup::OnChangeTab});
        OnClick(btn_startOffline).Add([this] { Start(true); });
        OnClick(btn_startOnline).Add([this] { Start(false); });
        // The label's parent takes the click, so the whole potion box works as a button and not
        // just its number.
        OnClick(PersonalInfoView->lb_potions->gameObject->Parent()).Add(this, &RaidPreparationPopup::BuyPotions);
    }

private:
    const char* TitleKey() const override { return "RAID_POPUP_TITLE"; }
    Ref<LeaderboardCache> Cache() const override { return RaidLeaderboards(); }
    bool HasLeaderboard() const override { return !RaidLeaderboards()->GetRowDatas(curDifficulty).empty(); }
    // Unlike AskForLeaderboard, this asks the server again even if the difficulty was requested
    // before.
    void RenewLeaderboard() override {
        LeaderboardContainer->Init();
        SignalManager::Get<GetRaidLeaderboardDataSignal>()->Dispatch(curDifficulty);
    }

    void OnChangeTab(RaidDifficulty difficulty) {
        // Comes first because AskForLeaderboard below reads curDifficulty and not the argument.
        curDifficulty = difficulty;
        // The reward popups open on this difficulty too: they read lastDifficulty from the shared
        // raid data.
        RaidUtils::GetRaidData()->lastDifficulty = difficulty;
        RaidLeaderboards()->Choose(difficulty);
        AskForLeaderboard();
        // The only place that sets roomData, which Start sends off. A tab must therefore have been
        // selected before a party can be sought.
        roomData = RaidUtils::GetRoom(difficulty);
        for (auto& label : lb_staminaRequires) label->text = fmt::format("-{}", roomData->staminaRequire);
        PersonalInfoView->Show(difficulty);
        SeasonTimeLeftView->Show(difficulty);
        GlobalProgressView->Show(difficulty);
        // Asks about all open difficulties, not just the chosen one, because the season view's
        // CanClaim looks for an unpaid rank without naming a difficulty.
        SignalManager::Get<LoadSeasonalRewardsStatusSignal>()->Dispatch(
            {RaidUtils::GetAvailableDifficulties(), {}, {}});
    }

    // Where the difficulty allows no potions, buying some would not help here, so a tooltip says
    // so and the shop stays shut.
    void BuyPotions() {
        if (RaidUtils::GetMaxPotion(curDifficulty) == 0)
            return ShowTooltip(LocalizationText::GetString("RAID_NO_POTIONS"));
        SignalManager::Get<shop::ShowShopPopupSignal>()->Dispatch(shop::ShopTabType::Special);
    }

    void Start(bool alone) { SignalManager::Get<FindRaidPartySignal>()->Dispatch({roomData, alone}); }

    void ShowClocks() override {
        SeasonScreenPopup::ShowClocks();
        ShowTimeOfNewEntries();
    }

    // Where entries aren't counted, none are renewed.
    void ShowTimeOfNewEntries() {
        const int left = app::TimeUtils::TimeToNextDayInSecond();
        // Both conditions must hold, else the label is emptied and no old countdown stays on it.
        // With 7384 seconds left it shows 2 hours, 3 minutes and 4 seconds: 7384 / 3600 = 2, 123 %
        // 60 = 3, 7384 % 60 = 4.
        const bool isShown = RaidUtils::IsEnableLimitedEntries() && left > 0;
        lb_timeResetEntry->text = isShown ? LocalizationText::Format("DAILY_CHALLENGE_EVENT_ENTRY_RESET_TIME",
                                                                     left / 3600, left / 60 % 60, left % 60)
                                          : "";
    }

    RaidDifficulty curDifficulty = RaidDifficulty::Normal;
    Ref<RaidRoom> roomData;
};

class ShowRaidPreparationPopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        // Show is handed over as a callback, so the popup is created when ShowInMainScene runs it
        // and not by this line itself.
        lobby::ShowInMainScene({this, &ShowRaidPreparationPopupCmd::Show});
        player_data::SaveSoon();
    }
    void Show() { GetInstance<RaidPreparationPopup>("GUIPrefabs/Raid/RaidPopup", PopupCamera::UI_2)->Show(); }
};

// ---- What the views hear, and what they ask for when they open

class RaidPreparationPopupMediator : public MediatorOf<RaidPreparationPopup> {
    RECORD(RaidPreparationPopupMediator, Mediator)
    void OnRegister() override {
        // New rows only need drawing. A change to the hero's info goes through AskForLeaderboard,
        // which also requests rows if this difficulty has none requested yet.
        Listen<OnUpdateRaidLeaderboardSignal>(&RaidPreparationPopup::OnUpdateLeaderBoard);
        Listen<UpdateRaidPersonalInfoViewSignal>(&RaidPreparationPopup::AskForLeaderboard);
    }
    void OnEnable() override { app::VORNCoroutiner::StartCoroutine(AskForRanks(view)); }

    // Static, with the popup passed by value: the routine goes on after this frame and must not
    // lean on the mediator still being there.
    static Routine AskForRanks(Ref<RaidPreparationPopup> popup) {
        co_yield EndOfFrame{};
        auto ask = [popup] {
            // The popup may be gone by the time the answer comes, hence the check. The rank data
            // is loaded even then, since it doesn't need the popup.
            if (popup) popup->AskForLeaderboard();
            SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({});
        };
        // Both callbacks end in the same request, so a failure to tell the last raid doesn't keep
        // the ranks from loading.
        TellLastRaid(ask, [ask](StatusCode) { ask(); });  // the server may be back since the battle
    }
};

class RaidPersonalInfoMediator : public MediatorOf<RaidPersonalInfoView> {
    RECORD(RaidPersonalInfoMediator, Mediator)
    void OnRegister() override {
        Listen<UpdateRaidPersonalInfoViewSignal, shop::OnBuySpecialItemSuccessSignal>(&RaidPersonalInfoView::Refresh);
        // Progress of all players changes just the bonus among the hero's figures, so the rest of
        // the card is left as it is.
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
        // The end time is shared by all difficulties, so one successful load is enough and later
        // openings skip the request.
        if (!SeasonOfRaid()->HasLoadServerTime()) SignalManager::Get<UpdateRaidSeasonEndTimeSignal>()->Dispatch();
    }
};

class RaidGlobalProgressMediator : public MediatorOf<RaidGlobalProgressView> {
    RECORD(RaidGlobalProgressMediator, Mediator)
    void OnRegister() override {
        // These must lead to UpdateData and not to Show. Show requests the progress again, so each
        // answer would set off the next request.
        Listen<OnLoadRaidGlobalProgressSuccessSignal, OnLoadRaidGlobalRewardStatusSuccessSignal,
               OnClaimGlobalRewardSuccessSignal>(&RaidGlobalProgressView::UpdateData);
    }
};

void BindPreparation(Context& context) {
    // The signal opens the screen through the command. The mediators are bound view by view, and a
    // view left out here would miss the answers to its requests.
    context.commandBinder->Bind<ShowRaidPreparationPopupSignal>().To<ShowRaidPreparationPopupCmd>();
    auto& mediators = *context.mediationBinder;
    mediators.Bind<RaidPreparationPopup>().To<RaidPreparationPopupMediator>();
    mediators.Bind<RaidPersonalInfoView>().To<RaidPersonalInfoMediator>();
    mediators.Bind<RaidSeasonTimeLeftView>().To<RaidSeasonTimeLeftMediator>();
    mediators.Bind<RaidGlobalProgressView>().To<RaidGlobalProgressMediator>();
}

// Nothing refers to this object or the two after it by name: constructing them does the
// registering, so they are not dead code.
const Registered<RaidPreparationPopup> registered;
const app::Feature feature("raid screen", BindPreparation);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<RaidPreparationPopup>();
    popups.SetAutoBack<RaidPreparationPopup>(Screens::By<lobby::ShowChallengeMapPopupSignal>());
});

}
}
