#include "game/live/war/event_login.h"
#include "game/app/feature.h"
#include "game/live/event_utilities.h"
#include "game/player_data/current_hero.h"

namespace live {

Ref<EventLoginData> EventLoginUltis::GetData() { return player_data::CurrentHero()->eventLoginData; }

bool EventLoginUltis::IsValidTimeToClaim() { return IsEventAvailable() && GetData()->IsGiftDue(); }
bool EventLoginUltis::HasClaimableReward() {
    return IsValidTimeToClaim() && GetConfig()->GetLoginReward(GetData()->lastClaimDay + 1);
}
bool EventLoginUltis::IsClaimable(int day) { return day == GetData()->lastClaimDay + 1 && IsValidTimeToClaim(); }
bool EventLoginUltis::IsTodayReward(int day) {
    const bool wasClaimedToday = day == GetData()->lastClaimDay && !IsValidTimeToClaim() && IsEventAvailable();
    return wasClaimedToday || IsClaimable(day);
}

namespace {

class ClaimEventLoginRewardCmd : public Command {
    Inject<int> day;
    Inject<OnClaimEventLoginRewardSuccessSignal> SuccessSignal;

    void Execute() override {
        EventLoginUltis::GetData()->ClaimReward(day);
        if (auto* reward = EventLoginUltis::GetConfig()->GetLoginReward(day))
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
