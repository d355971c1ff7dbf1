/*
 * Decides which day of the event login can be claimed and grants its reward on a signal. Progress
 * rests on lastClaimDay: only the day after it can be claimed, so the rewards come in order.
 */
#include "game/live/war/event_login.h"
#include "game/app/feature.h"
#include "game/live/event_utilities.h"
#include "game/player_data/current_hero.h"

namespace live {

Ref<EventLoginData> EventLoginUtils::GetData() { return player_data::CurrentHero()->eventLoginData; }

bool EventLoginUtils::IsValidTimeToClaim() { return IsEventAvailable() && GetData()->IsGiftDue(); }
bool EventLoginUtils::HasClaimableReward() {
    // After the last row there is no reward for the next day, so the answer is false even when a
    // gift is due.
    return IsValidTimeToClaim() && GetConfig()->GetLoginReward(GetData()->lastClaimDay + 1);
}
bool EventLoginUtils::IsClaimable(int day) { return day == GetData()->lastClaimDay + 1 && IsValidTimeToClaim(); }
bool EventLoginUtils::IsTodayReward(int day) {
    // With lastClaimDay at 4 and no gift due, day 4 is still today's reward; once a gift is due,
    // it is day 5.
    const bool wasClaimedToday = day == GetData()->lastClaimDay && !IsValidTimeToClaim() && IsEventAvailable();
    return wasClaimedToday || IsClaimable(day);
}

namespace {

class ClaimEventLoginRewardCmd : public Command {
    Inject<int> day;
    Inject<OnClaimEventLoginRewardSuccessSignal> SuccessSignal;

    void Execute() override {
        EventLoginUtils::GetData()->ClaimReward(day);
        if (auto* reward = EventLoginUtils::GetConfig()->GetLoginReward(day))
            GrantEventReward(reward->ParseToItemInfo(), player_data::RewardReason::EventLogin);
        SuccessSignal->Dispatch();
    }
};

void BindEventLogin(Context& context) {
    context.commandBinder->Bind<ClaimEventLoginRewardSignal>().To<ClaimEventLoginRewardCmd>();
}
const app::Feature feature("event login", BindEventLogin);

}
}
