/*
 * Keeps the hero's side of the event war: adding tokens, claiming rewards and announcing the
 * popup. Both commands change the hero's EventWarData first, then send their success signal so
 * that open views can refresh, and report to analytics last. The notifier puts the popup forward
 * on the main scene, at most once a day, while there is something to win or to claim.
 */
#include "game/live/war/event_war.h"
#include "game/analytics/event_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/remote/remote_settings.h"
#include "game/doors/event_window.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/popup_notify.h"
#include "game/live/event_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/last_shown.h"
#include "game/ui_services/common_popups.h"

namespace live {

using player_data::CurrentHero;
using player_data::RewardReason;

// ---- The hero's part

std::string EventWarUtils::GetCurrentEventId() {
    // The config may hold no row for the war, and then the id is empty.
    auto* war = GetConfig()->GetTimeInfo();
    return war ? war->id : "";
}

Ref<EventWarData> EventWarUtils::GetEventData() { return CurrentHero()->GetEventWarData(); }

bool EventWarUtils::HasClaimableReward() {
    // Compares thresholds with the tokens held, which claiming does not reduce. With 120 tokens
    // and rewards at 100 and 250, the answer is true until the one at 100 is claimed. The event
    // check comes first, so leftovers of a closed event do not count.
    return IsEventAvailable() && std::ranges::any_of(GetConfig()->GetListWarRewards(), [](auto& reward) {
               return reward.token <= GetCurrentToken() && !IsClaimedReward(reward.id);
           });
}

// ---- The daily popup

static constexpr LastShown popupShown{PreferenceStore::LAST_TIME_SHOW_EVENT_WAR};
bool EventWarUtils::TodayHasShowPopup() { return popupShown.WasToday(); }
int EventWarUtils::GetLastTimeShowPopup() { return popupShown.Time(); }
void EventWarUtils::SaveCurrentTimeShowPopup() { popupShown.Save(); }

namespace {

class EventWarAutoNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override {
        // The cheap date check is followed by the window check; after both, either a reward still
        // ahead or one waiting to be claimed is reason enough.
        return !EventWarUtils::TodayHasShowPopup() && EventWarUtils::IsEventAvailable() &&
               (IsWarRewardAhead() || EventWarUtils::HasClaimableReward());
    }
    void Process(Callback<> onContinue, Callback<> onBreak) override {
        app::SignalManager::Get<ShowEventWarPopupSignal>()->Dispatch({onContinue, onBreak});
    }
    // Saved when the popup is shown, not when it is chosen, so a notice that never got its turn
    // can still come later the same day.
    void OnShow() override { EventWarUtils::SaveCurrentTimeShowPopup(); }
};
const items::Notices announcement(items::NotifyRank::EventWar, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<EventWarAutoNotify>());
});

// ---- Tokens and claims

class AddEventWarTokenCmd : public Command {
    Inject<AddEventWarTokenParams> Params;
    Inject<OnAddEventWarTokenSuccessSignal> SuccessSignal;

    void Execute() override {
        auto hero = CurrentHero();
        hero->AddEventWarToken(Params->value, "");
        hero->GetEventWarData()->OnInteracted();
        SuccessSignal->Dispatch();
        services::SendEventWarTokenIn(hero->EventWarToken(), Params->value, Params->source);
    }
};

class ClaimEventWarRewardCmd : public Command {
    Inject<int> rewardId;
    Inject<OnClaimEventWarRewardSuccessSignal> claimed;

    void Execute() override {
        // Refuses a second claim before anything else, then drops an unknown id silently, and only
        // then compares tokens, which needs the reward's row.
        if (EventWarUtils::IsClaimedReward(rewardId)) return ui_services::Refuse("CAMPAIGN_ALREADY_CLAIMED");
        auto* reward = EventWarUtils::GetConfig()->GetWarReward(rewardId);
        if (!reward) return;
        if (EventWarUtils::GetCurrentToken() < reward->token) return ui_services::Refuse("EVENT_WAR_NOT_ENOUGH_TOKEN");
        // Marked as claimed before the grant, so anything the grant sets off already sees the
        // reward as taken.
        EventWarUtils::GetRewardData().ClaimReward(rewardId);
        GrantEventReward(reward->ParseToItemInfo(), RewardReason::EventWar);
        claimed->Dispatch();
        services::SendEventWarClaim(rewardId, EventWarUtils::GetCurrentToken());
    }
};

void BindEventWar(Context& context) {
    // Stores the function, not its result, so the id is looked up at each use and follows the
    // config.
    player_data::MainCharacterData::currentEventWarId = EventWarUtils::GetCurrentEventId;
    context.commandBinder->Bind<AddEventWarTokenSignal>().To<AddEventWarTokenCmd>();
    context.commandBinder->Bind<ClaimEventWarRewardSignal>().To<ClaimEventWarRewardCmd>();
}
const app::Feature feature("event war", BindEventWar);

}
}
