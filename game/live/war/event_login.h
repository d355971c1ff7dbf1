#pragma once
#include "game/doors/event_window.h"
#include "game/live/war/event_war.h"

// A reward for each day on which the player comes while the event war's window is open. A missed day costs nothing, and
// the next event goes on where the last one stopped.
namespace live {

struct EventLoginUtils {
    static Date GetStartTime() { return EventWarUtils::GetEventStartTime(); }
    static Date GetEndTime() { return EventWarUtils::GetEventEndTime(); }
    static bool IsEventAvailable() { return IsEventOpen(app::FeatureName::EventLogin); }

    static Ref<config::EventLoginConfig> GetConfig() { return config::GetConfig<config::EventLoginConfig>(); }
    static Ref<EventLoginData> GetData();
    static int GetRewardCount() { return GetConfig()->GetLoginRewardCount(); }
    static std::vector<config::EventLoginReward> GetRewards() { return GetConfig()->GetListRewards(); }

    static bool IsValidTimeToClaim();  // nothing was claimed today
    static bool HasClaimableReward();  // nothing was claimed today, and there is a row left
    static bool IsClaimable(int day);
    static bool IsClaimedReward(int day) { return GetData()->lastClaimDay >= day; }
    static bool IsTodayReward(int day);  // claimable, or claimed today
};

class ShowEventLoginPopupSignal : public Signal<> {};
class ClaimEventLoginRewardSignal : public Signal<int> {};  // by its day
class OnClaimEventLoginRewardSuccessSignal : public Signal<> {};

}
