/*
 * Shows the winter event's three popups and the rows inside them. A show signal runs a command
 * that opens the popup, which reads the hero's records and the event's tables afresh and fills its
 * lists. Taps on rewards change nothing here: they go out as signals to the commands that hold the
 * rules. When a claim succeeds, the popup's mediator hears the success signal and calls the method
 * that redraws the affected part.
 */
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/doors/home_button.h"
#include "game/live/seasons/login_day.h"
#include "game/live/seasons/winter.h"
#include "game/live/milestone_view.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/utils.h"

namespace live {
namespace {

using namespace ui_services;
using battle::EffectPathIndex;
using Rules = XmasEventUtilities;

// ---- The calendar

class XmasLoginDayLogic : public SeasonLoginDayLogic {
public:
    XmasLoginDayLogic() : SeasonLoginDayLogic(Rules::GetLoginData(), player_data::RewardReason::XmasLogin) {}
    // Replaces the base class's way of claiming, so that the winter command marks the day and
    // grants the reward.
    void Claim() override { app::SignalManager::Get<ClaimXmasLoginRewardSignal>()->Dispatch(reward.day); }
};

// The base popup draws the calendar; the overrides supply what differs for winter: the end time,
// the rule for a day, the title and the rows.
class XmasLoginPopup : public LoginCalendarPopup {
    RECORD(XmasLoginPopup, LoginCalendarPopup)

protected:
    void OnStart() override {
        LoginCalendarPopup::OnStart();
        battle::InstantiateUIFx(EffectPathIndex::XmasLoginFx, gameObject, 1, true);
    }
    Date EndTime() override { return Rules::GetLoginEndTime(); }
    Ref<ILoginDayLogic> MakeRule() override { return Make<XmasLoginDayLogic>(); }
    std::string TitleKey() override { return "XMAS_LOGIN_TITLE"; }
    // The rows follow the level stored in the login record, not the hero's present one, so a level
    // gained during the event leaves the calendar as it was. The table also fills in rewardLv for
    // the base class.
    std::vector<LoginRewardInfo> Rows(int& rewardLv) override {
        return Rules::Config()->GetLoginRewards(Rules::GetLoginData()->activatedLv, rewardLv);
    }
};

// ---- Gifts for the time online

class XmasOnlineGiftView : public Component {
    RECORD(XmasOnlineGiftView, Component)
    FIELD(Ref<dungeon::DungeonRewardView>, reward);
    FIELD(Ref<GameObject>, wg_claimable);
    FIELD(Ref<GameObject>, wg_mask);
    FIELD(Ref<GameObject>, wg_tick);
    FIELD(Ref<GameObject>, wg_countdown);
    FIELD(Ref<Label>, lb_countdown);

    void Show(const OnlineRewardInfo& gift) {
        order = gift.order;
        reward->Show(gift.ParseToItemInfo());
        Refresh();
    }

    // Each row places itself by comparing its order with today's claimed count. With 2 claimed,
    // rows 1 and 2 are masked and ticked, row 3 is unmasked and shows the countdown, and row 4 is
    // masked without a tick. The touch area and the claimable mark follow the event's own switch
    // instead, so they are alike on all rows.
    void Refresh() {
        const int claimed = Rules::GetTodayClaimedCount();
        const bool isCurrent = order == claimed + 1;
        Get<TouchArea>()->SetEnabled(Rules::IsOnlineClaimable());
        wg_claimable->SetActive(Rules::IsOnlineClaimable());
        wg_mask->SetActive(!isCurrent);
        wg_tick->SetActive(claimed >= order);
        wg_countdown->SetActive(isCurrent);
    }

private:
    void OnCreate() override {
        battle::InstantiateUIFx(EffectPathIndex::EventItemCard, wg_claimable, 7, true);
        // The signal carries no order, because the answer depends on today's count and not on
        // which gift was tapped.
        OnClick(gameObject).Add([] { app::SignalManager::Get<CheckClaimXmasOnlineSignal>()->Dispatch(); });
    }

    void OnFrame() override {
        // Refresh leaves the countdown active on the current row alone, so the other rows skip
        // building the text on each frame.
        if (wg_countdown->ActiveSelf()) lb_countdown->text = Rules::TimeToGift();
    }

    int order = 0;
};

class XmasOnlinePopup : public BasePopup {
    RECORD(XmasOnlinePopup, BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<ListView>, gifts);
    FIELD(Ref<GameObject>, btn_close);

    bool EnableBack() override { return true; }

    void Show() {
        SetActive(true);
        int rewardLv = 0;
        // This call also fills in rewardLv, so it has to come before the title that prints it. The
        // list's function below holds its own copy of the rows and can still be called after Show
        // has returned.
        const auto rows = Rules::Config()->GetOnlineRewards(Rules::GetOnlineData()->activatedLv, rewardLv);
        lb_title->text = LocalizationText::Format("XMAS_ONLINE", rewardLv);
        gifts->Show<XmasOnlineGiftView>(
            int(rows.size()), [rows](XmasOnlineGiftView& view, int index) { view.Show(rows[std::size_t(index)]); });
    }
    void Refresh() { gifts->Refresh(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &XmasOnlinePopup::Hide);
    }
    void OnStart() override {
        BasePopup::OnStart();
        battle::InstantiateUIFx(EffectPathIndex::XmasOnlineFx, gameObject, 1, true);
    }
};

// ---- The war

class XmasWarMilestoneView : public Component {
    RECORD(XmasWarMilestoneView, Component)

    void Show(const XmasWarMilestone& milestone, bool next) {
        // Kept for a later tap, which has only the view to tell it which milestone was meant.
        milestoneId = milestone.id;
        auto war = Rules::GetWarData();
        Get<MilestoneView>()->Show(milestone.ParseToItemInfo(), milestone.point,
                                   {.next = next,
                                    .claimed = war->IsClaimedMilestone(milestone.id),
                                    .reached = war->totalPoints >= milestone.point});
    }

private:
    void OnCreate() override { OnClick(gameObject).Add(this, &XmasWarMilestoneView::Claim); }
    // Sent whether or not the milestone is reached or already claimed; the command tells these
    // cases apart and refuses with the fitting text.
    void Claim() { app::SignalManager::Get<ClaimXmasWarMilestoneSignal>()->Dispatch(milestoneId); }
    int milestoneId = 0;
};

class XmasWarQuestView : public Component {
    RECORD(XmasWarQuestView, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_point);

    void Show(const XmasWarDesc& quest) {
        lb_name->text = LocalizationText::GetString(quest.name);
        // The quest's pointDesc is a text key whose translation takes the points as its argument.
        lb_point->text = LocalizationText::Format(quest.pointDesc, quest.point);
    }
};

class XmasWarPopup : public BasePopup {
    RECORD(XmasWarPopup, BasePopup)
    FIELD(Ref<Label>, lb_point);
    FIELD(Ref<ListView>, milestones);
    FIELD(Ref<ListView>, quests);
    FIELD(Ref<GameObject>, btn_close);

    bool EnableBack() override { return true; }

    void Show() {
        SetActive(true);
        UpdateData();
    }

    // Redraws the whole popup. The milestones have a method of their own because a claim needs
    // only that part again.
    void UpdateData() {
        lb_point->text =
            LocalizationText::Format("XMAS_WAR_POINT", Utils::NumberQuantityFormat(Rules::GetWarData()->totalPoints));
        UpdateMilestones();
        const auto rows = Rules::Config()->GetListWarDescs();
        quests->Show<XmasWarQuestView>(
            int(rows.size()), [rows](XmasWarQuestView& view, int index) { view.Show(rows[std::size_t(index)]); });
    }

    void UpdateMilestones() {
        const auto rows = Rules::Config()->GetListWarMilestones();
        // Only the threshold's value is kept, and each row compares its own points with it. Two
        // milestones with the same threshold would therefore both be marked as next.
        const auto next = NextThreshold(rows, &XmasWarMilestone::point, Rules::GetWarData()->totalPoints);
        milestones->Show<XmasWarMilestoneView>(int(rows.size()), [rows, next](XmasWarMilestoneView& view, int index) {
            auto& row = rows[std::size_t(index)];
            view.Show(row, row.point == next);
        });
    }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &XmasWarPopup::Hide);
    }
    void OnStart() override {
        BasePopup::OnStart();
        battle::InstantiateUIFx(EffectPathIndex::XmasWarFx, gameObject, 1, true);
    }
};

// ---- How they are shown

class XmasLoginPopupMediator : public MediatorOf<XmasLoginPopup> {
    RECORD(XmasLoginPopupMediator, Mediator)
    void OnRegister() override { Listen<OnClaimXmasLoginRewardSuccessSignal>(&XmasLoginPopup::UpdateData); }
};

class XmasOnlinePopupMediator : public MediatorOf<XmasOnlinePopup> {
    RECORD(XmasOnlinePopupMediator, Mediator)
    void OnRegister() override { Listen<OnClaimXmasOnlineRewardSuccessSignal>(&XmasOnlinePopup::Refresh); }
};

// A claim changes which milestones are marked as claimed, so the quests and the points label are
// not redrawn.
class XmasWarPopupMediator : public MediatorOf<XmasWarPopup> {
    RECORD(XmasWarPopupMediator, Mediator)
    void OnRegister() override { Listen<OnClaimXmasWarMilestoneSuccessSignal>(&XmasWarPopup::UpdateMilestones); }
};

using ShowXmasLoginPopupCmd = ShowPopupCmd<XmasLoginPopup, "GUIPrefabs/Event/XmasLoginPopup", PopupCamera::UI_2>;
using ShowXmasOnlinePopupCmd = ShowPopupCmd<XmasOnlinePopup, "GUIPrefabs/Event/XmasOnlinePopup", PopupCamera::UI_2>;
using ShowXmasWarPopupCmd = ShowPopupCmd<XmasWarPopup, "GUIPrefabs/Event/XmasWarPopup", PopupCamera::UI_2>;

// Lists the popups together with the row views that their lists show. The mediators are not among
// them, as they are bound to their popups in BindWinterPopups.
const Registered<XmasLoginPopup, XmasOnlinePopup, XmasOnlineGiftView, XmasWarPopup, XmasWarMilestoneView,
                 XmasWarQuestView>
    views;

// Each popup needs both bindings: the command binding opens it on its signal, and the mediation
// binding gives it the mediator. Without the second, it would open but not redraw after a claim.
void BindWinterPopups(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowXmasLoginPopupSignal>().To<ShowXmasLoginPopupCmd>();
    commands.Bind<ShowXmasOnlinePopupSignal>().To<ShowXmasOnlinePopupCmd>();
    commands.Bind<ShowXmasWarPopupSignal>().To<ShowXmasWarPopupCmd>();
    context.mediationBinder->Bind<XmasLoginPopup>().To<XmasLoginPopupMediator>();
    context.mediationBinder->Bind<XmasOnlinePopup>().To<XmasOnlinePopupMediator>();
    context.mediationBinder->Bind<XmasWarPopup>().To<XmasWarPopupMediator>();
}
const app::Feature feature("winter popups", BindWinterPopups);
// The button leads to the online gifts only; the calendar and the war are opened by their own
// signals. Its visibility is a function rather than a fixed value, and while IsOnlineOver returns
// true it answers that the button is hidden.
const lobby::HomeButton homeButton({.place = "Board/Winter",
                                    .open = lobby::Sending<ShowXmasOnlinePopupSignal>(),
                                    .isShown = [](auto&) { return !Rules::IsOnlineOver(); }});

}
}
