/*
 * Fills the shared login calendar popup with the event login's rewards, title and end time. The
 * calendar gets its rows from Rows and a rule object from each MakeRule call, and that rule
 * answers through EventLoginUtils for the day held in its reward. A claim leaves as a signal, and
 * its success comes back through the mediator, which makes the popup update its data.
 */
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/live/seasons/login_day.h"
#include "game/live/war/event_login.h"
#include "game/player_data/day_change.h"
#include "game/ui_services/show_popup.h"

namespace live {
namespace {

using namespace ui_services;

class EventLoginDayLogic : public ILoginDayLogic {
    bool CanClaim() override { return EventLoginUtils::IsClaimable(reward.day); }
    bool HasClaimed() override { return EventLoginUtils::IsClaimedReward(reward.day); }
    bool IsTodayReward() override { return EventLoginUtils::IsTodayReward(reward.day); }
    // Sends the request and changes nothing itself: HasClaimed turns true when EventLoginUtils
    // reports the day as claimed, not because this ran.
    void Claim() override { app::SignalManager::Get<ClaimEventLoginRewardSignal>()->Dispatch(reward.day); }
};

class EventLoginPopup : public LoginCalendarPopup {
    RECORD(EventLoginPopup, LoginCalendarPopup)

protected:
    Date EndTime() override { return EventLoginUtils::GetEndTime(); }
    std::string TitleKey() override { return "EVENT_LOGIN_TITLE"; }
    Ref<ILoginDayLogic> MakeRule() override { return Make<EventLoginDayLogic>(); }
    // Builds the rows anew on each call and leaves the int passed by reference as it came.
    std::vector<LoginRewardInfo> Rows(int&) override {
        std::vector<LoginRewardInfo> rows;
        for (auto& row : EventLoginUtils::GetRewards())
            rows.push_back({{row.rewardType, row.value, row.quantity}, row.day, row.highlight});
        return rows;
    }
    void OnStart() override {
        LoginCalendarPopup::OnStart();
        battle::InstantiateUIFx(battle::EffectPathIndex::XmasLoginFx, gameObject, 1, true);
    }
};

class EventLoginPopupMediator : public MediatorOf<EventLoginPopup> {
    RECORD(EventLoginPopupMediator, Mediator)
    void OnRegister() override {
        // A new date matters as much as a claim: without it a popup left open over the change of
        // day would keep marking the old day as today's.
        Listen<OnClaimEventLoginRewardSuccessSignal, player_data::OnDateChangedSignal>(&EventLoginPopup::UpdateData);
    }
};

using ShowEventLoginPopupCmd = ShowPopupCmd<EventLoginPopup, "GUIPrefabs/Event/EventLoginPopup", PopupCamera::UI_2>;

const Registered<EventLoginPopup> views;

void BindEventLoginPopup(Context& context) {
    context.commandBinder->Bind<ShowEventLoginPopupSignal>().To<ShowEventLoginPopupCmd>();
    context.mediationBinder->Bind<EventLoginPopup>().To<EventLoginPopupMediator>();
}
const app::Feature feature("event login popup", BindEventLoginPopup);

}
}
