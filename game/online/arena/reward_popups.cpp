// The popups that list what the arena pays: for promotions, for seasons and for the day's duels.
#include "engine/ui/key_focus.h"
#include "engine/ui/lists.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/dungeons/arena_config.h"
#include "game/doors/arrival.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/arena_views.h"
#include "game/online/reward_views.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_each.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/tab_view.h"

namespace online {

// Lets the player choose between the rewards for promotions and those for seasons, and lists them
// tier by tier. The choice popup claims what is waiting and then opens the matching list; closing
// a list leads back to the choice through this function. Both lists share one base, which handles
// tabs and drawing and asks its subclass for the rows of a tier. The day's duels have a popup of
// their own, with rows taken straight from the arena's configuration. The popups are opened
// through signals bound to commands at the end.
void AskWhichRewards() {
    using app::LocalizationText;
    // The left button is wired to promotions and the right one to seasons in OnCreate, so the two
    // button texts must stay in this order.
    app::SignalManager::Get<ShowArenaRankRewardConfirmPopupSignal>()->Dispatch(
        {LocalizationText::GetString("REWARD_LIST"), LocalizationText::GetString("REWARD_PROMOTION"),
         LocalizationText::GetString("REWARD_SEASONAL")});
}

namespace {

using namespace ui_services;
using app::SignalManager;
using player_data::ItemList;
using tutorial::TutorialKey;

// ---- Which rewards: of promotions or of seasons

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
        // The mark is set on each opening from the arena data, so it goes away the next time the
        // popup is shown after the reward has been claimed.
        NextStep::Mark(btn_left, ArenaUtilities::GetDuelArenaData()->canClaimedPromotionReward);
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
        // Claiming goes before opening, because the list reads which promotions are received while
        // it builds its rows. The highest rank reached is sent, not the present one, so a later
        // fall in rank doesn't matter.
        SignalManager::Get<AddRewardFromArenaPromotionRewardSignal>()->Dispatch(
            ArenaUtilities::GetDuelArenaData()->highestRankID);
        SignalManager::Get<ShowArenaPromotionRankRewardListPopupSignal>()->Dispatch();
        Hide();
    }
    void ShowSeason() {
        // A claim is sent just when a past season still owes one. The list opens in either case
        // and shows the current season's rewards, not those of the season being paid.
        if (ArenaUtilities::HasSeasonalReward())
            SignalManager::Get<ClaimEndSeasonRewardSignal>()->Dispatch(
                ArenaUtilities::GetDuelArenaData()->previousRankdata);
        SignalManager::Get<ShowArenaRewardListPopupSignal>()->Dispatch(ArenaUtilities::CurrentSeason());
        Hide();
    }
};

using ShowArenaRankRewardPopupCmd =
    ShowPopupCmd<ConfirmWithArenaRankRewardsPopup, "GUIPrefabs/Arena/ArenaRankRewardPopup", PopupCamera::UI_2,
                 ShowConfirmWithArenaRankRewardsParameter>;

// ---- The lists, a tab for each tier

// What one rank brings.
struct RewardRow {
    std::string text;
    ItemList rewards;
    // Stays false in the seasonal list, whose rows are built without it; the promotion list fills
    // it in.
    bool isReceived = false;
};

class RewardListRowView : public Component {
    RECORD(RewardListRowView, Component)
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Table>, table);
    FIELD(Ref<GameObject>, Received_Spr);

    // The place is the row's index in the list, counted from 0, and decides the colour; it isn't
    // the rank, which is already written into the row's text.
    void Show(int place, const RewardRow& row) {
        lb_rank->text = row.text;
        lb_rank->color = ColourOfPlace(place);
        Received_Spr->SetActive(row.isReceived);
        ShowRewards(row.rewards, table);
    }
};

class RewardListTabView : public AbsTabView<ArenaTier> {
    RECORD(RewardListTabView, TabView)
    std::string GetTabName(ArenaTier tier) override { return ArenaUtilities::GetTierName(tier); }
};

std::string Numbered(const std::string& words, int number) { return fmt::format("{} {}", words, number); }

// A row of rank 0 stands for all below the one above it.
std::string BelowRank(int rank) {
    // The rank given is the last one that is not included: BelowRank(50) labels everybody from 51
    // on.
    return Numbered(LocalizationText::GetString("ARENA_REWARD_LIST_ROW_FORMAT_2"), rank);
}

// Carries the part that both lists have in common. A tier reaches ShowTier through its tab, RowsOf
// turns it into rows, and the list view draws them.
class AbsRewardListPopup : public BasePopup {
    RECORD(AbsRewardListPopup, BasePopup)
    FIELD(std::vector<Ref<RewardListTabView>>, TabViews);
    FIELD(Ref<ListView>, list);
    FIELD(Ref<GameObject>, btn_close);
    bool EnableBack() override { return true; }

protected:
    // Called again each time a tier is shown, so the rows follow the present state of the data and
    // nothing has to be refreshed by hand.
    virtual std::vector<RewardRow> RowsOf(ArenaTier tier) = 0;

    void Open() {
        SetActive(true);
        // Each opening starts at the lowest tab, whatever tier was shown before.
        Select(ArenaTier::BRONZE);
    }

    void OnCreate() override {
        BasePopup::OnCreate();
        // The index becomes the tier, so the order of TabViews in the prefab must match the order
        // of ArenaTier.
        for (std::size_t i = 0; i < TabViews.size(); ++i)
            TabViews[i]->Init(ArenaTier(int(i)), {this, &AbsRewardListPopup::ShowTier});
        OnClick(btn_close).Add(this, &AbsRewardListPopup::Close);
    }
    void onEnable() override {
        BasePopup::onEnable();
        // Both lists send this pair of keys, the one for promotions too, so the tutorial can't
        // tell them apart by it.
        TellTutorial(TutorialKey::SHOW_ARENA_SEASONAL_REWARD_POPUP);
    }
    void OnDisable() override {
        BasePopup::OnDisable();
        TellTutorial(TutorialKey::HIDE_ARENA_SEASONAL_REWARD_POPUP);
    }

private:
    void Select(ArenaTier tier) {
        for (auto& tab : TabViews) tab->OnChangeTab(tier);
    }
    void ShowTier(ArenaTier tier) {
        // shownTier is set before the tabs are told, so if a tab calls back for the same tier, the
        // second call skips this block and can't go round in circles.
        if (tier != shownTier) {
            shownTier = tier;
            for (auto& tab : TabViews) tab->OnChangeTab(tier);
        }
        const auto rows = RowsOf(tier);
        // At most 10 rows are shown: 14 rows give 10 views, 3 rows give 3. The lambda holds its
        // own copy of the rows, so it stays valid if the list fills a view after this method has
        // returned.
        list->Show<RewardListRowView>(std::min(int(rows.size()), 10), [rows](RewardListRowView& view, int index) {
            view.Show(index, rows[std::size_t(index)]);
        });
    }
    // Leaves by the way the hero came in: the list is hidden first, then the choice of rewards is
    // offered again.
    void Close() {
        Hide();
        AskWhichRewards();
    }
    // Starts with a value that no tab stands for, so the first tier shown counts as a change.
    ArenaTier shownTier = ArenaTier::UNDIFINED;
};

class RewardListPopup : public AbsRewardListPopup {
    RECORD(RewardListPopup, AbsRewardListPopup)
    void Show(int season) {
        // Must be stored before Open, which leads to RowsOf, where both the rewards and their
        // items are looked up by season.
        seasonCode = season;
        Open();
    }

private:
    std::vector<RewardRow> RowsOf(ArenaTier tier) override {
        auto table = ArenaUtilities::GetArenaConfig();
        std::vector<RewardRow> rows;
        // Remembers the rank of the row before, for a closing row of rank 0. With ranks 1, 2 and 0
        // the last row reads as below 2, so the table's order matters: a 0 in first place would
        // give below 0.
        int above = 0;
        for (auto& value : table->GetArenaLeagueRewards(tier, seasonCode)) {
            rows.push_back({value.rank == 0 ? BelowRank(above) : TextOf(tier, value.rank),
                            table->GetItemInfos(value, seasonCode)});
            above = value.rank;
        }
        return rows;
    }

    static std::string TextOf(ArenaTier tier, int rank) {
        // Outside the top tier the number is a division, so the ranges below concern champions
        // alone.
        if (tier != ArenaTier::CHAMPION) return Numbered(LocalizationText::DIVISION, rank);
        // Champions up to 3 are named singly, and 4 to 50 use the wording of FORMAT_1.
        if (rank <= 3) return Numbered(LocalizationText::RANK, rank);
        if (rank <= 50) return Numbered(LocalizationText::GetString("ARENA_REWARD_LIST_ROW_FORMAT_1"), rank);
        // A rank above 50 is the first of its group, so the one before it is named: 51 becomes
        // below 50, and 101 becomes below 100.
        return BelowRank(rank - 1);
    }

    int seasonCode = 1;
};

// Lists what each promotion pays once. No season is involved, so Show needs no argument and the
// rows depend on the tier and on what the hero has received.
class RewardArenaPromotionRankPopup : public AbsRewardListPopup {
    RECORD(RewardArenaPromotionRankPopup, AbsRewardListPopup)
    void Show() { Open(); }

private:
    std::vector<RewardRow> RowsOf(ArenaTier tier) override {
        auto table = ArenaUtilities::GetArenaConfig();
        auto arena = ArenaUtilities::GetDuelArenaData();
        std::vector<RewardRow> rows;
        int above = 0;
        for (auto& promotion : table->GetArenaPromotionRewards(tier)) {
            const std::string unit = tier == ArenaTier::CHAMPION ? LocalizationText::RANK : LocalizationText::DIVISION;
            // Received promotions are looked up by RankID, because the plain rank starts again in
            // each tier and would not be unique. Here champions get the same simple wording at
            // each rank, without the ranges of the seasonal list.
            rows.push_back({promotion.rank == 0 ? BelowRank(above) : Numbered(unit, promotion.rank),
                            table->GetItemInfos(&promotion),
                            arena->GetValueFromPromotionRewardDataDict(promotion.RankID)});
            above = promotion.rank;
        }
        return rows;
    }
};

using ShowArenaRewardListPopupCmd =
    ShowPopupCmd<RewardListPopup, "GUIPrefabs/Arena/RewardListPopup", PopupCamera::UI_2, int>;
using ShowArenaPromotionRankRewardListPopupCmd =
    ShowPopupCmd<RewardArenaPromotionRankPopup, "GUIPrefabs/Arena/RewardArenaPromotionRankListPopup",
                 PopupCamera::UI_2>;

// ---- The day's duels

class DailyRewardRowView : public Component {
    RECORD(DailyRewardRowView, Component)
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Table>, table);

    void Show(const config::ArenaDailyRewardInfo& row) {
        // One duel has a text of its own, with no number to fill in; 2 or more put the count into
        // the second text.
        lb_rank->text = row.participate == 1 ? LocalizationText::GetString("ARENA_DAILY_ROW_FORMAT_1")
                                             : LocalizationText::Format("ARENA_DAILY_ROW_FORMAT_2", row.participate);
        ShowRewards(row.GetItemInfos(), table);
    }
};

class DuelArenaDailyRewardPopup : public BasePopup {
    RECORD(DuelArenaDailyRewardPopup, BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Table>, table_reward);

    void Show() {
        SetActive(true);
        const auto& rows = ArenaUtilities::GetArenaConfig()->GetArenaDailyRewardInfos();
        ShowEach(rowViews, rows);
        // The table is laid out after the rows are filled, since their content can change what has
        // to be placed.
        table_reward->Reposition();
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // The four row views are made once, with the popup, and kept in rowViews; each Show fills
        // the same ones again instead of creating more.
        for (int i = 0; i < 4; ++i)
            rowViews.push_back(Utils::InstantiatePrefab<DailyRewardRowView>("GUIPrefabs/Arena/DailyRewardRowView",
                                                                            table_reward->gameObject));
        OnClick(btn_close).Add(this, &DuelArenaDailyRewardPopup::Hide);
    }

private:
    std::vector<Ref<DailyRewardRowView>> rowViews;
};

using ShowArenaDailyRewardPopupCmd =
    ShowPopupCmd<DuelArenaDailyRewardPopup, "GUIPrefabs/Arena/DuelArenaDailyRewardPopup", PopupCamera::UI_2>;

void BindRewardPopups(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowArenaRankRewardConfirmPopupSignal>().To<ShowArenaRankRewardPopupCmd>();
    // The signal's int is a season code and ends up in RewardListPopup::Show; the choice popup
    // sends the current season.
    commands.Bind<ShowArenaRewardListPopupSignal>().To<ShowArenaRewardListPopupCmd>();
    commands.Bind<ShowArenaPromotionRankRewardListPopupSignal>().To<ShowArenaPromotionRankRewardListPopupCmd>();
    commands.Bind<ShowArenaDailyRewardPopupSignal>().To<ShowArenaDailyRewardPopupCmd>();
}

const Registered<ConfirmWithArenaRankRewardsPopup, RewardListRowView, RewardListTabView, RewardListPopup,
                 RewardArenaPromotionRankPopup, DailyRewardRowView, DuelArenaDailyRewardPopup>
    registered;
const app::Feature feature("arena reward popups", BindRewardPopups);

}
}
