// The popups around a season: its beginning, and the lists of what it and its promotions bring.
#include "engine/ui/lists.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/arena_config.h"
#include "game/live/gift_view.h"
#include "game/lobby/arrival.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/arena_views.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/tab_view.h"

namespace online {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using player_data::ItemList;
using tutorial::TutorialKey;

// The code is asked for anew at each call and not kept, so a page turned later uses the season
// that the manager knows by then.
int SeasonCode() { return Service::Get<ArenaCurrentSeasonDataManager>()->GetSeasonalCode(); }

// ---- A new season: first the old one and its rank, if the hero had one, then the new

class StartNewSeasonPopup : public BasePopup {
    // Show lays out a list of pages and Next runs them one by one. The buttons, the back key and
    // the outcome of a reward claim all lead to Next, so nothing else has to know which page is
    // open.
    RECORD(StartNewSeasonPopup, BasePopup)
    FIELD(Ref<Label>, lb_seasonname);
    FIELD(Ref<Label>, lb_welcome);
    FIELD(Ref<Label>, lb_end);  // the tier's name
    FIELD(Ref<Sprite>, sp_season);
    FIELD(Ref<Sprite>, sp_seasonBg);
    // This and wgTier take turns: ShowSeasonPage turns this on and the other off, ShowRankPage the
    // reverse.
    FIELD(Ref<GameObject>, wgSeason);
    FIELD(Ref<GameObject>, wgTier);
    FIELD(Ref<ArenaRankEmblem>, emblem);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<Label>, lb_button);
    FIELD(Ref<GameObject>, fxContainer);

    // With a previous rank there are four pages: old season, old rank, new season, new rank.
    // Without one there are two, the new season and its rank. CurrentRank must be set in both
    // cases, for ShowNewRank reads it unchecked.
    void Show(const ShowStartNewSeasonParameter& shown) {
        parameter = shown;
        SetActive(true);
        // The pages of the old season leave this title as it is. ShowNewSeason and ShowNewRank put
        // their own in its place.
        lb_seasonname->text = ArenaUtilities::GetPreviousSeasonName(SeasonCode());
        SetButton("BTN_NEXT");
        // The assignment drops the list of an earlier showing. Otherwise the insertion below would
        // pile the old pages up.
        actionList = {&StartNewSeasonPopup::ShowNewSeason, &StartNewSeasonPopup::ShowNewRank};
        if (parameter.PreviousRank)
            actionList.insert(actionList.begin(),
                              {&StartNewSeasonPopup::ShowOldSeason, &StartNewSeasonPopup::ShowOldRank});
        // The index goes back to the start before Next, or a popup shown a second time would hide
        // at once.
        index = 0;
        Next();
    }

    // The index moves on before the page runs. With two pages, Show opens the first, one click
    // opens the second, and the next click finds the index at 2 and hides the popup.
    void Next() {
        if (index >= actionList.size()) return Hide();
        (this->*actionList[index++])();
    }
    bool EnableBack() override { return true; }
    // Back turns the page just as the buttons do, so the popup closes only after its last page.
    void BackPopup() override { Next(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // The close button does not skip the pages that are left: it is bound to Next like the
        // start button.
        for (auto& button : {btn_close, btn_start}) OnClick(button).Add(this, &StartNewSeasonPopup::Next);
        // The effect is made once, kept switched off and played again by each Celebrate. It may be
        // null, so both uses test it.
        fxRankUp = battle::InstantiateUIFx(battle::EffectPathIndex::ArenaWinRankupFx, fxContainer, 3, true);
        if (fxRankUp) fxRankUp->SetActive(false);
    }
    void onEnable() override {
        BasePopup::onEnable();
        // The tutorial is told here and in OnDisable, not in Show and Next, so it follows the
        // popup's being switched on and off.
        lobby::TellTutorial(TutorialKey::SHOW_ARENA_JOIN_SEASON_POPUP);
    }
    void OnDisable() override {
        BasePopup::OnDisable();
        lobby::TellTutorial(TutorialKey::HIDE_JOIN_SEASON_POPUP);
    }

private:
    // The old season is taken as the code before the current one: with 7 now running, the page
    // shows 6.
    void ShowOldSeason() { ShowSeasonPage("END_SEASON_TIP_1_FORMAT", SeasonCode() - 1); }
    // PreviousRank may be read here because Show puts this page in the list only when it is set.
    void ShowOldRank() {
        ShowRankPage("START_NEW_SEASON_RANK_FROM_LAST_SEASON", *parameter.PreviousRank);
        SetButton("BTN_NEXT");
    }
    void ShowNewSeason() {
        lb_seasonname->text = LocalizationText::GetString("ARENA_START_NEW_SEASON_WELCOME");
        ShowSeasonPage("START_NEW_SEASON_TIP_1_FORMAT", SeasonCode());
        SetButton("BTN_NEXT");
        // Season pages don't celebrate by themselves. With a previous rank this page does; for a
        // hero without one, the popup opens quietly and the first fanfare comes with his new rank.
        if (parameter.PreviousRank) Celebrate();
    }
    // This is the last page in both lists, so its button says done, and the click after it hides
    // the popup.
    void ShowNewRank() {
        lb_seasonname->text = ArenaUtilities::GetCurrentSeasonName(SeasonCode());
        ShowRankPage("START_NEW_SEASON_NEWRANK", *parameter.CurrentRank);
        SetButton("BTN_DONE");
    }

    // The words are a localization key whose text takes the season's name. The icon and the
    // background follow the same season number, so the three agree for the old season as well as
    // the new.
    void ShowSeasonPage(const char* words, int season) {
        wgSeason->SetActive(true);
        wgTier->SetActive(false);
        lb_welcome->text = LocalizationText::Format(words, ArenaUtilities::GetCurrentSeasonName(season));
        ArenaUtilities::GetSeasonIcon(sp_season, season);
        ArenaUtilities::GetSeasonBg(sp_seasonBg, season);
    }
    // Both rank pages come through here and differ in their words and in the rank given. Each ends
    // with Celebrate, so callers need not call it.
    void ShowRankPage(const char* words, const RankData& rank) {
        wgSeason->SetActive(false);
        wgTier->SetActive(true);
        lb_welcome->text = LocalizationText::GetString(words);
        lb_end->text = ArenaUtilities::GetTierName(rank.ArenaTier);
        ArenaUtilities::UpdateTierTextColor(lb_end, rank.ArenaTier, false);
        emblem->Show(rank);
        Celebrate();
    }
    void SetButton(const char* key) { lb_button->text = LocalizationText::GetString(key); }
    // The sound does not depend on the effect: it plays even when no effect could be made.
    void Celebrate() {
        if (fxRankUp) Utils::PlayEffect(fxRankUp);
        Service::Get<SoundManager>()->PlaySfx(UISfx::ARENA_WIN_NEW_STAR_APPEAR);
    }

    ShowStartNewSeasonParameter parameter;
    // Pointers to the page methods, in the order they are shown. Show fills the list and Next
    // calls through it.
    std::vector<void (StartNewSeasonPopup::*)()> actionList;
    // The page to run next, not the one on screen: while the first page is shown, this is 1.
    std::size_t index = 0;
    Ref<GameObject> fxRankUp;
};

// Turns the page of the new season popup when a claim of the season's reward has ended. Success
// and failure do the same, so a failed claim does not hold the hero up.
class StartNewSeasonPopupMediator : public Mediator {
    RECORD(StartNewSeasonPopupMediator, Mediator)
    Inject<StartNewSeasonPopup> view;
    Inject<OnClaimEndSeasonRewardSuccessSignal> onSuccess;
    Inject<OnClaimEndSeasonRewardFailedSignal> onFailure;
    void OnRegister() override {
        onSuccess->Add(this, &StartNewSeasonPopupMediator::GoOn);
        onFailure->Add(this, &StartNewSeasonPopupMediator::GoOn);
    }
    void GoOn() {
        // A claim can also start from the choice of reward lists, when this popup is closed.
        // Without the test, its outcome would run a page of the hidden popup.
        if (view->gameObject->Active()) view->Next();
    }
};

class ShowStartNewSeasonPopupCmd : public BaseShowPopupCmd {
    Inject<ShowStartNewSeasonParameter> parameter;
    void Execute() override {
        GetInstance<StartNewSeasonPopup>("GUIPrefabs/Arena/StartNewSeasonPopup", PopupCamera::UI_2)->Show(parameter);
    }
};

// ---- Which rewards: of promotions or of seasons

void AskWhichRewards() {
    // The order is content, left button, right button. The popup ties the left one to promotions
    // and the right one to seasons, so swapping the words here would mislabel them.
    SignalManager::Get<ShowArenaRankRewardConfirmPopupSignal>()->Dispatch(
        {LocalizationText::GetString("REWARD_LIST"), LocalizationText::GetString("REWARD_PROMOTION"),
         LocalizationText::GetString("REWARD_SEASONAL")});
}

// Asks which list to open. The sender gives the words, but what the buttons do is fixed in
// OnCreate. Closing either list by its button brings this question back.
class ConfirmWithArenaRankRewardsPopup : public BasePopup {
    RECORD(ConfirmWithArenaRankRewardsPopup, BasePopup)
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_button_left);
    FIELD(Ref<Label>, lb_button_right);
    FIELD(Ref<GameObject>, btn_left);
    FIELD(Ref<GameObject>, btn_right);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const ShowConfirmWithArenaRankRewardsParameter& parameter) {
        SetActive(true);
        lb_content->text = parameter.content;
        lb_button_left->text = parameter.btnLeftText;
        lb_button_right->text = parameter.btnRightText;
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_left).Add(this, &ConfirmWithArenaRankRewardsPopup::ShowPromotions);
        OnClick(btn_right).Add(this, &ConfirmWithArenaRankRewardsPopup::ShowSeason);
        OnClick(btn_close).Add(this, &ConfirmWithArenaRankRewardsPopup::Hide);
    }

private:
    void ShowPromotions() {
        // This goes out before the list is asked for, because the list copies the received marks
        // while it builds its rows and would not show a later change until rebuilt.
        SignalManager::Get<AddRewardFromArenaPromotionRewardSignal>()->Dispatch(
            ArenaUtilities::GetDuelArenaData()->highestRankID);
        SignalManager::Get<ShowArenaPromotionRankRewardListPopupSignal>()->Dispatch();
        Hide();
    }
    // Besides opening the list, this claims the reward of the last season if the hero had a rank
    // in it and has not claimed yet. The list opens for the current season either way, without a
    // look at how the claim ends.
    void ShowSeason() {
        auto arena = ArenaUtilities::GetDuelArenaData();
        if (arena->previousRankdata && !arena->hasClaimEndSeasonReward)
            SignalManager::Get<ClaimEndSeasonRewardSignal>()->Dispatch(arena->previousRankdata);
        SignalManager::Get<ShowArenaRewardListPopupSignal>()->Dispatch(SeasonCode());
        Hide();
    }
};

class ShowArenaRankRewardPopupCmd : public BaseShowPopupCmd {
    Inject<ShowConfirmWithArenaRankRewardsParameter> parameter;
    void Execute() override {
        GetInstance<ConfirmWithArenaRankRewardsPopup>("GUIPrefabs/Arena/ArenaRankRewardPopup", PopupCamera::UI_2)
            ->Show(parameter);
    }
};

// ---- The lists, a tab for each tier

class RewardListItemView : public Component {
    RECORD(RewardListItemView, Component)
    FIELD(Ref<Label>, lb_number);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);

    void Show(const player_data::ItemInfo& item) {
        gameObject->SetActive(true);
        // The gift is described with an amount of 1, and the real amount goes into lb_number
        // below.
        live::ShowGift({item.type, item.value, 1}, sp_icon, lb_name, 66);
        // An amount of 5 reads "x5". A single item gets an empty text, which also clears what the
        // view showed before.
        lb_number->text = item.quantity > 1 ? fmt::format("x{}", item.quantity) : "";
    }
};

// What one rank brings.
struct RewardRow {
    std::string text;
    ItemList rewards;
    // The promotion list fills this from the hero's arena data. The season list leaves it out, so
    // its rows carry no mark.
    bool isReceived = false;
};

class RewardListRowView : public Component {
    RECORD(RewardListRowView, Component)
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Table>, table);
    FIELD(Ref<GameObject>, Received_Spr);

    // The place is the row's position in its tab, from 0, and not the rank. Every part is set
    // again, so a view can be given another row.
    void Show(int place, const RewardRow& row) {
        // The first three places have colours of their own and all later ones are white: place 7
        // becomes min(7, 3) = 3, the last entry.
        static const Color colours[] = {Color::Hex(0xff3200), Color::Hex(0xf6cb00), Color::Hex(0xd4d4d4), {1, 1, 1, 1}};
        lb_rank->text = row.text;
        lb_rank->color = colours[std::min(place, 3)];
        Received_Spr->SetActive(row.isReceived);
        std::size_t shown = 0;
        // Views and rewards are paired in order. With five views and three rewards, the last two
        // views are switched off. Rewards beyond the number of views are not shown.
        for (auto& view : gameObject->AllBelow<RewardListItemView>(true)) {
            if (shown < row.rewards.size()) view->Show(*row.rewards[shown]);
            else view->gameObject->SetActive(false);
            ++shown;
        }
        // The table is laid out last, once it is settled which views are on.
        table->Reposition();
    }
};

class RewardListTabView : public AbsTabView<ArenaTier> {
    RECORD(RewardListTabView, TabView)
    std::string GetTabName(ArenaTier tier) override { return ArenaUtilities::GetTierName(tier); }
};

// The number follows the words after a space, as in "Rank 3", whatever the language.
std::string Numbered(const std::string& words, int number) { return fmt::format("{} {}", words, number); }

// A row of rank 0 stands for all below the one above it.
std::string BelowRank(int rank) {
    return Numbered(LocalizationText::GetString("ARENA_REWARD_LIST_ROW_FORMAT_2"), rank);
}

// Holds what both lists share: tabs, tutorial, closing and the filling of rows. A derived popup
// gives RowsOf and calls Open when it has all that RowsOf needs, since picking the first tab may
// already build rows.
class AbsRewardListPopup : public BasePopup {
    RECORD(AbsRewardListPopup, BasePopup)
    FIELD(std::vector<Ref<RewardListTabView>>, TabViews);
    FIELD(Ref<ListView>, list);
    FIELD(Ref<GameObject>, btn_close);
    bool EnableBack() override { return true; }

protected:
    virtual std::vector<RewardRow> RowsOf(ArenaTier tier) = 0;

    void Open() {
        SetActive(true);
        Select(ArenaTier::BRONZE);
    }

    void OnCreate() override {
        BasePopup::OnCreate();
        // The position of a tab is taken as its tier's number, so TabViews must stand in the order
        // of ArenaTier.
        for (std::size_t i = 0; i < TabViews.size(); ++i)
            TabViews[i]->Init(ArenaTier(int(i)), {this, &AbsRewardListPopup::ShowTier});
        // Bound to Close and not to Hide, so that the player returns to the choice between the
        // lists.
        OnClick(btn_close).Add(this, &AbsRewardListPopup::Close);
    }
    void onEnable() override {
        BasePopup::onEnable();
        lobby::TellTutorial(TutorialKey::SHOW_ARENA_SEASONAL_REWARD_POPUP);
    }
    void OnDisable() override {
        BasePopup::OnDisable();
        lobby::TellTutorial(TutorialKey::HIDE_ARENA_SEASONAL_REWARD_POPUP);
    }

private:
    void Select(ArenaTier tier) {
        for (auto& tab : TabViews) tab->OnChangeTab(tier);
    }
    void ShowTier(ArenaTier tier) {
        // The tier is noted before the tabs are told. If a tab calls back with the same tier, it
        // passes this test by, and the calls don't go round in circles.
        if (tier != shownTier) {
            shownTier = tier;
            for (auto& tab : TabViews) tab->OnChangeTab(tier);
        }
        // The rows are built even when the tier stays the same, for the season or the received
        // marks may have changed since the last showing.
        const auto rows = RowsOf(tier);
        // At most ten rows are shown, the first ten of the tier. The function holds its own copy
        // of the rows, so it stays valid after this method has returned.
        list->Show<RewardListRowView>(std::min(int(rows.size()), 10), [rows](RewardListRowView& view, int index) {
            view.Show(index, rows[std::size_t(index)]);
        });
    }
    void Close() {
        Hide();
        AskWhichRewards();
    }
    // Starts as no real tier, so the first tab shown counts as a change.
    ArenaTier shownTier = ArenaTier::UNDIFINED;
};

class RewardListPopup : public AbsRewardListPopup {
    RECORD(RewardListPopup, AbsRewardListPopup)
    void Show(int season) {
        // The season must be set before Open, because RowsOf reads it.
        seasonCode = season;
        Open();
    }

private:
    std::vector<RewardRow> RowsOf(ArenaTier tier) override {
        auto table = ArenaUtilities::GetArenaConfig();
        std::vector<RewardRow> rows;
        // The rank of the row before. Ranks 1, 2 and 0 give division 1, division 2 and "below 2",
        // so the table must list a tier's ranks in order with 0 at the end.
        int above = 0;
        for (auto& value : table->GetArenaLeagueRewards(tier, seasonCode)) {
            rows.push_back({value.rank == 0 ? BelowRank(above) : TextOf(tier, value.rank),
                            table->GetItemInfos(value, seasonCode)});
            above = value.rank;
        }
        return rows;
    }

    // Outside the champions a rank is a division. Among champions, 2 reads as a plain rank, 50
    // takes the row format with its own number, and 51 reads as below 50.
    static std::string TextOf(ArenaTier tier, int rank) {
        if (tier != ArenaTier::CHAMPION) return Numbered(LocalizationText::DIVISION, rank);
        if (rank <= 3) return Numbered(LocalizationText::RANK, rank);
        if (rank <= 50) return Numbered(LocalizationText::GetString("ARENA_REWARD_LIST_ROW_FORMAT_1"), rank);
        return BelowRank(rank - 1);
    }

    int seasonCode = 1;
};

class RewardArenaPromotionRankPopup : public AbsRewardListPopup {
    RECORD(RewardArenaPromotionRankPopup, AbsRewardListPopup)
    void Show() { Open(); }

private:
    // The rows don't depend on the season. The received mark is looked up by RankID, which is
    // separate from the rank shown in the text.
    std::vector<RewardRow> RowsOf(ArenaTier tier) override {
        auto table = ArenaUtilities::GetArenaConfig();
        auto arena = ArenaUtilities::GetDuelArenaData();
        std::vector<RewardRow> rows;
        int above = 0;
        for (auto& promotion : table->GetArenaPromotionRewards(tier)) {
            const std::string unit = tier == ArenaTier::CHAMPION ? LocalizationText::RANK : LocalizationText::DIVISION;
            rows.push_back({promotion.rank == 0 ? BelowRank(above) : Numbered(unit, promotion.rank),
                            table->GetItemInfos(&promotion),
                            arena->GetValueFromPromotionRewardDataDict(promotion.RankID)});
            above = promotion.rank;
        }
        return rows;
    }
};

class ShowArenaRewardListPopupCmd : public BaseShowPopupCmd {
    // Filled from the number that the signal carries, which ShowSeason sends.
    Inject<int> seasonCode;
    void Execute() override {
        GetInstance<RewardListPopup>("GUIPrefabs/Arena/RewardListPopup", PopupCamera::UI_2)->Show(seasonCode);
    }
};

class ShowArenaPromotionRankRewardListPopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        GetInstance<RewardArenaPromotionRankPopup>("GUIPrefabs/Arena/RewardArenaPromotionRankListPopup",
                                                   PopupCamera::UI_2)
            ->Show();
    }
};

// ---- The day's duels

class DailyRewardRowView : public Component {
    RECORD(DailyRewardRowView, Component)
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Table>, table);

    void Show(const config::ArenaDailyRewardInfo& row) {
        // One duel has a sentence of its own, without a number. Three duels put 3 into the other
        // one.
        lb_rank->text = row.participate == 1 ? LocalizationText::GetString("ARENA_DAILY_ROW_FORMAT_1")
                                             : LocalizationText::Format("ARENA_DAILY_ROW_FORMAT_2", row.participate);
        const ItemList items = row.GetItemInfos();
        std::size_t shown = 0;
        for (auto& view : gameObject->AllBelow<RewardListItemView>(true)) {
            // Filled as in RewardListRowView: leftover views are switched off, and items beyond
            // the last view are not shown.
            if (shown < items.size()) view->Show(*items[shown]);
            else view->gameObject->SetActive(false);
            ++shown;
        }
        table->Reposition();
    }
};

class DuelArenaDailyRewardPopup : public BasePopup {
    RECORD(DuelArenaDailyRewardPopup, BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Table>, table_reward);

    void Show() {
        SetActive(true);
        const auto& rows = ArenaUtilities::GetArenaConfig()->GetArenaDailyRewardInfos();
        // The loop goes over the views, not the rows. With three rows the fourth view is switched
        // off, and a fifth row would have no view to stand in.
        for (std::size_t i = 0; i < rowviews.size(); ++i) {
            rowviews[i]->gameObject->SetActive(i < rows.size());
            if (i < rows.size()) rowviews[i]->Show(rows[i]);
        }
        table_reward->Reposition();
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // The four row views are made once, here, and filled again at each Show. A longer table
        // needs a higher number.
        for (int i = 0; i < 4; ++i)
            rowviews.push_back(Utils::InstantiatePrefab<DailyRewardRowView>("GUIPrefabs/Arena/DailyRewardRowView",
                                                                            table_reward->gameObject));
        OnClick(btn_close).Add(this, &DuelArenaDailyRewardPopup::Hide);
    }

private:
    std::vector<Ref<DailyRewardRowView>> rowviews;
};

class ShowArenaDailyRewardPopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        GetInstance<DuelArenaDailyRewardPopup>("GUIPrefabs/Arena/DuelArenaDailyRewardPopup", PopupCamera::UI_2)->Show();
    }
};

// Ties each signal to the command that opens its popup. The senders above know only the signals,
// so a popup without its line here would not open.
void BindSeasonPopups(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowStartNewSeasonPopupSignal>().To<ShowStartNewSeasonPopupCmd>();
    commands.Bind<ShowArenaRankRewardConfirmPopupSignal>().To<ShowArenaRankRewardPopupCmd>();
    commands.Bind<ShowArenaRewardListPopupSignal>().To<ShowArenaRewardListPopupCmd>();
    commands.Bind<ShowArenaPromotionRankRewardListPopupSignal>().To<ShowArenaPromotionRankRewardListPopupCmd>();
    commands.Bind<ShowArenaDailyRewardPopupSignal>().To<ShowArenaDailyRewardPopupCmd>();
    // Without this the end of a claim would not turn the page of the new season popup.
    context.mediationBinder->Bind<StartNewSeasonPopup>().To<StartNewSeasonPopupMediator>();
}

// Names the views and popups that can be made. AbsRewardListPopup is left out, as it is abstract.
const Registered<StartNewSeasonPopup, ConfirmWithArenaRankRewardsPopup, RewardListItemView, RewardListRowView,
                 RewardListTabView, RewardListPopup, RewardArenaPromotionRankPopup, DailyRewardRowView,
                 DuelArenaDailyRewardPopup>
    registered;
const app::Feature feature("arena season popups", BindSeasonPopups);

}
}
