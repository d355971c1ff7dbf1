// The popups that list what the raid pays: at a season's end, and for the milestones of all players.
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "game/online/reward_views.h"
#include "game/ui_services/show_popup.h"

namespace online {
namespace {

using namespace ui_services;
using app::SignalManager;
using player_data::ItemList;

// ---- Lists of rewards, a tab for each difficulty

class AbsRaidRewardPopup : public BasePopup {
    RECORD(AbsRaidRewardPopup, BasePopup)
    FIELD(RaidTabs, TabViews);
    FIELD(Ref<ListView>, list);
    FIELD(Ref<GameObject>, btn_close);

    void Show(int season) {
        SetActive(true);
        // Must be set before SelectTab: choosing a tab leads to OnChangeTab, which reads the
        // season to find its rows.
        seasonCode = season;
        SelectTab(TabViews, RaidUtils::GetRaidData()->lastDifficulty);
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // The tabs call the private ChangeTab, which wraps the OnChangeTab of the derived popup.
        // The request for progress thus can't be forgotten there.
        InitTabs(TabViews, {this, &AbsRaidRewardPopup::ChangeTab});
        OnClick(btn_close).Add(this, &AbsRaidRewardPopup::Hide);
    }
    virtual void OnChangeTab(RaidDifficulty difficulty) = 0;
    // Made for requests whose answer changes rows that are already listed. Refresh fills them
    // again from current data, without choosing the tab anew.
    Callback<> RefreshLater() {
        return {this, [this] { list->Refresh(); }};
    }
    int seasonCode = 1;

private:
    // The raid's screen has asked only for the difficulty chosen there.
    void ChangeTab(RaidDifficulty difficulty) {
        // The list is set up before the request goes out, so RefreshLater finds this tab's rows
        // even if the answer comes at once.
        OnChangeTab(difficulty);
        SignalManager::Get<LoadRaidGlobalProgressSignal>()->Dispatch({difficulty, RefreshLater(), {}});
    }
};

// What the season's end brings down to one rank.
struct RaidSeasonalRewardRowData {
    RaidSeasonalRewardRowData(const RaidBossConfig::SeasonalRankRewardValue& row, int season) {
        const auto difficulty = RaidTypeExtends::ConvertToRaidDifficulty(row.GetDifficulty());
        rewards = RaidUtils::GetCurrentSeasonalRewards(difficulty, season, row.lowestRank);
        text = row.IsLastRank() ? LocalizationText::GetString("RAID_SEASONAL_REWARD_LAST_ROW")
                                : LocalizationText::Format("RAID_SEASONAL_REWARD_TOP", row.lowestRank);
        // Without a milestone reached, or with a threshold below 1, the text stays plain. A scale
        // of 1.2 adds " (+20%)".
        auto* reached = RaidUtils::GetCurrentGlobalReward(difficulty);
        if (reached && reached->killThreshold >= 1) text += Format(" (+{0:P0})", reached->rewardScale - 1);
    }
    ItemList rewards;
    std::string text;
};

class RaidSeasonalRewardRowView : public Component {
    RECORD(RaidSeasonalRewardRowView, Component)
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Table>, table);

    void Show(int place, const RaidSeasonalRewardRowData& row) {
        lb_rank->text = row.text;
        lb_rank->color = ColourOfPlace(place);
        ShowRewards(row.rewards, table);
    }
};

class RaidSeasonalRewardPopup : public AbsRaidRewardPopup {
    RECORD(RaidSeasonalRewardPopup, AbsRaidRewardPopup)

private:
    static constexpr int mostRows = 10;
    void OnChangeTab(RaidDifficulty difficulty) override {
        const auto rows = RaidUtils::GetConfig()->GetLeagueRewards(
            RaidTypeExtends::ConvertToScenarioDifficulty(difficulty), seasonCode);
        // The row's data is built inside fill and not beforehand, so a refresh after the progress
        // has loaded picks up the new bonus. Rows and season are copied, as fill is called after
        // this method has returned.
        auto fill = [=, season = seasonCode](RaidSeasonalRewardRowView& view, int index) {
            view.Show(index, {rows[std::size_t(index)], season});
        };
        // The count never exceeds rows.size(), which keeps the index in fill within range. Only
        // the first ten rows are listed.
        list->Show<RaidSeasonalRewardRowView>(std::min(int(rows.size()), mostRows), fill);
    }
};

using ShowRaidSeasonalRewardPopupCmd =
    ShowPopupCmd<RaidSeasonalRewardPopup, "GUIPrefabs/Raid/RaidSeasonalRewardPopup", PopupCamera::UI_2, int>;

// ---- The milestones of all players

class RaidGlobalRewardRowView : public Component {
    RECORD(RaidGlobalRewardRowView, Component)
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Table>, table);
    FIELD(Ref<GameObject>, btnClaim);
    FIELD(Ref<GameObject>, objClaimed);

    void Show(const RaidUtils::GlobalReward& shown) {
        // Kept as a copy because the claim button and UpdateStatus need it long after this call.
        milestone = shown;
        // Must follow the milestone and come before UpdateStatus, since IsClaimed looks up the
        // reward by this difficulty.
        difficulty = RaidTypeExtends::ConvertToRaidDifficulty(milestone.GetDifficulty());
        const int baseKill = RaidUtils::GetBaseKill(difficulty);
        lb_rank->text =
            LocalizationText::Format("RAID_GLOBAL_REWARD_ROW_HEADER", RaidUtils::GlobalKillFormat(milestone, baseKill),
                                     milestone.minRequireKill);
        ShowRewards(RaidUtils::GenerateGlobalRewards(milestone), table);
        UpdateStatus();
    }

protected:
    void OnCreate() override { OnClick(btnClaim).Add(this, &RaidGlobalRewardRowView::ClickClaim); }

private:
    bool IsClaimed() const { return RaidUtils::GetRaidData()->IsGlobalRewardClaimed(difficulty, milestone.rewardId); }
    bool CanClaim() const { return RaidUtils::IsReached(milestone); }
    // A row has three states: claimed shows the mark, reached but unclaimed shows the button, and
    // not yet reached shows neither.
    void UpdateStatus() {
        objClaimed->SetActive(IsClaimed());
        btnClaim->SetActive(!IsClaimed() && CanClaim());
    }
    void ClickClaim() {
        // Looks again at the click, as things may have changed since the row was drawn. The season
        // comes first, so that between seasons the player learns why nothing happens.
        if (!IsSeasonOpenOrTells() || !CanClaim()) return;
        // UpdateStatus goes along as the callback, so a claim redraws this row's mark and button
        // without filling the whole list.
        SignalManager::Get<ClaimRaidGlobalRewardSignal>()->Dispatch(
            {difficulty, milestone.rewardId, {this, &RaidGlobalRewardRowView::UpdateStatus}});
    }

    RaidUtils::GlobalReward milestone;
    RaidDifficulty difficulty = RaidDifficulty::Normal;
};

class RaidGlobalRewardPopup : public AbsRaidRewardPopup {
    RECORD(RaidGlobalRewardPopup, AbsRaidRewardPopup)

private:
    static constexpr int mostRows = 5;
    void OnChangeTab(RaidDifficulty difficulty) override {
        auto rows = RaidUtils::GetAvailableCheckpointRewards(difficulty);
        // Puts the last milestone on top. The fill below and the search for the row to scroll to
        // both use this turned order.
        std::ranges::reverse(rows);
        auto fill = [rows](RaidGlobalRewardRowView& view, int index) { view.Show(rows[std::size_t(index)]); };
        const int count = std::min(int(rows.size()), mostRows);
        list->Show<RaidGlobalRewardRowView>(count, fill);
        auto data = RaidUtils::GetRaidData();
        // Walks up from the bottom past claimed milestones, so the list opens at the next one to
        // claim. With five rows and the lowest two claimed, next goes from 4 to 2. If all are
        // claimed it stops at 0, the top row.
        int next = count - 1;  // the lowest milestone stands last
        while (next > 0 && data->IsGlobalRewardClaimed(difficulty, rows[std::size_t(next)].rewardId)) --next;
        list->ScrollTo(next);
        // Until the status is loaded, rows may not yet show what was claimed. The list is
        // therefore drawn first and refreshed by the answer.
        if (!data->IsLoadedGlobalRewardStatus(difficulty))
            SignalManager::Get<LoadRaidGlobalRewardStatusSignal>()->Dispatch({difficulty, RefreshLater()});
    }
};

using ShowRaidGlobalRewardPopupCmd =
    ShowPopupCmd<RaidGlobalRewardPopup, "GUIPrefabs/Raid/RaidGlobalRewardPopup", PopupCamera::UI_2, int>;

void BindRewardPopups(Context& context) {
    auto& commands = *context.commandBinder;
    // Both signals carry the season as an int, which the command hands to the popup's Show.
    commands.Bind<ShowRaidSeasonalRewardPopupSignal>().To<ShowRaidSeasonalRewardPopupCmd>();
    commands.Bind<ShowRaidGlobalRewardPopupSignal>().To<ShowRaidGlobalRewardPopupCmd>();
}

// AbsRaidRewardPopup is missing on purpose: it has a pure virtual method, so no instance of it can
// be made.
const Registered<RaidSeasonalRewardRowView, RaidSeasonalRewardPopup, RaidGlobalRewardRowView, RaidGlobalRewardPopup>
    registered;
const app::Feature feature("raid reward popups", BindRewardPopups);

}
}
