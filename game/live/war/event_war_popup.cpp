/*
 * Shows the event war's rewards as a list of milestones, with the token count and buttons to the
 * shop and the daily challenge. Show keeps the notice's two callbacks, and exactly one way of
 * leaving uses each: Hide lets the queue of announcements go on, LeaveForChallenge breaks it. Row
 * taps send a claim signal; the mediator answers successful claims and new tokens with UpdateData,
 * which refreshes the rows in place.
 */
#include "engine/scene/mediator_of.h"
#include "engine/ui/lists.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/event_window.h"
#include "game/doors/feature_buttons.h"
#include "game/live/milestone_view.h"
#include "game/live/timed_popup.h"
#include "game/live/war/event_war.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/utils.h"

namespace live {
namespace {

using namespace ui_services;
using config::EventWarReward;

class EventWarRewardView : public Component {
    RECORD(EventWarRewardView, Component)

    void Show(const EventWarReward& reward, bool next) {
        // Kept because Claim runs on a later tap, when the reward passed to Show is out of reach.
        rewardId = reward.id;
        // Reached and claimed are separate marks: with 120 tokens a row at 100 is reached whether
        // or not it was claimed, and a row at 250 is not.
        Get<MilestoneView>()->Show(reward.ParseToItemInfo(), reward.token,
                                   {.next = next,
                                    .claimed = EventWarUtils::IsClaimedReward(reward.id),
                                    .reached = EventWarUtils::GetCurrentToken() >= reward.token});
    }

private:
    void OnCreate() override { OnClick(gameObject).Add(this, &EventWarRewardView::Claim); }
    // Sent even for rows not yet reached or already claimed; the command behind the signal refuses
    // those with a message.
    void Claim() { app::SignalManager::Get<ClaimEventWarRewardSignal>()->Dispatch(rewardId); }
    int rewardId = 0;
};

class EventWarPopup : public TimedPopup {
    RECORD(EventWarPopup, TimedPopup)
    FIELD(Ref<Label>, lb_token);
    FIELD(Ref<ListView>, rewards);
    FIELD(Ref<lobby::MainSceneButton>, btn_shop);
    FIELD(Ref<lobby::MainSceneButton>, btn_dailyChallenge);

    void Show(const items::ShowPopupNotifyParameter& notice) {
        parameter = notice;
        SetActive(true);
        UpdateTime();
        UpdateData();
        ShowRewards();
    }

    // Also run by the mediator while the popup is open, so it leaves the list's position alone;
    // ShowRewards sets that once per opening.
    void UpdateData() {
        lb_token->text = Utils::NumberQuantityFormat(EventWarUtils::GetCurrentToken());
        rewards->Refresh();
        btn_dailyChallenge->Check();
        btn_shop->Check();
        // Must follow Check, so that this line has the last word on whether the button is visible.
        btn_shop->gameObject->SetActive(IsWarRewardAhead());  // or it would sell nothing
    }

    void Hide() override {
        TimedPopup::Hide();
        // The parameter is emptied before its callback runs, so a callback that leads back to Hide
        // cannot continue the queue twice.
        std::exchange(parameter, {}).onContinueQueue();
    }

    // The challenge's screen may lie below already, and no further announcement shall cover it.
    void LeaveForChallenge() {
        // Takes both callbacks out before Hide, which then finds no continue callback of this
        // notice. In the other order the queue would go on and be broken afterwards.
        std::exchange(parameter, {}).onBreakQueue();
        Hide();
    }

protected:
    Date EndTime() override { return EventWarUtils::GetEventEndTime(); }

private:
    void ShowRewards() {
        const auto rows = EventWarUtils::GetConfig()->GetListWarRewards();
        // The lambda owns a copy of the rows but asks for the token count at each call, so a
        // refresh marks the next threshold by the current count.
        rewards->Show<EventWarRewardView>(int(rows.size()), [rows](EventWarRewardView& view, int index) {
            auto& row = rows[std::size_t(index)];
            view.Show(row, row.token == NextThreshold(rows, &EventWarReward::token, EventWarUtils::GetCurrentToken()));
        });
        // Opens the list at the first unclaimed row: with the first two claimed, it begins at
        // index 2. When all are claimed the position is left as it is.
        const auto unclaimed =
            std::ranges::find_if(rows, [](auto& row) { return !EventWarUtils::IsClaimedReward(row.id); });
        if (unclaimed != rows.end()) rewards->BeginAt(int(unclaimed - rows.begin()));
    }

    items::ShowPopupNotifyParameter parameter;
};

class EventWarPopupMediator : public MediatorOf<EventWarPopup> {
    RECORD(EventWarPopupMediator, Mediator)
    void OnRegister() override {
        Listen<OnClaimEventWarRewardSuccessSignal, OnAddEventWarTokenSuccessSignal>(&EventWarPopup::UpdateData);
        Listen<ShowDailyChallengePopupSignal>(&EventWarPopup::LeaveForChallenge);
    }
};

using ShowEventWarPopupCmd =
    ShowPopupCmd<EventWarPopup, "GUIPrefabs/Event/EventWarPopup", PopupCamera::UI_2, items::ShowPopupNotifyParameter>;

// The incursion: the same popup in another dress. Whichever was shown first serves both.
using EventInvasionPopupCmd =
    ShowPopupCmd<EventWarPopup, "GUIPrefabs/Event/EventWarPopup 1", PopupCamera::UI_2, items::ShowPopupNotifyParameter>;

const Registered<EventWarPopup, EventWarRewardView> views;

void BindEventWarPopup(Context& context) {
    context.commandBinder->Bind<ShowEventWarPopupSignal>().To<ShowEventWarPopupCmd>();
    context.commandBinder->Bind<ShowEventInvasionSignal>().To<EventInvasionPopupCmd>();
    context.mediationBinder->Bind<EventWarPopup>().To<EventWarPopupMediator>();
}
const app::Feature feature("event war popup", BindEventWarPopup);

}
}
