#pragma once
#include "engine/core/signal.h"
#include "game/config/event_tables.h"
#include "game/doors/event_window.h"
#include "game/doors/popup_notify.h"
#include "game/records/event_data.h"
#include "game/records/feature_unlocked.h"

// The event war: tokens of the type WarToken come with rewards from everywhere and are never spent; so many of them
// make a reward claimable. Its window opens the event login, the event shop and the daily challenge too.
namespace live {

struct EventWarUtils {
    static Date GetEventStartTime() { return EventWindow().GetStartTime(); }
    static Date GetEventEndTime() { return EventWindow().GetEndTime(); }
    static bool IsEventAvailable() { return IsEventOpen(app::FeatureName::EventWar); }

    static Ref<config::EventWarConfig> GetConfig() { return config::GetConfig<config::EventWarConfig>(); }
    static std::string GetCurrentEventId();  // empty without a row for the war
    static Ref<EventWarData> GetEventData();
    static EventWarRewardData& GetRewardData() { return GetEventData()->rewardData; }
    static int GetCurrentToken() { return GetEventData()->tokenData.token; }
    static bool IsClaimedReward(int id) { return GetRewardData().IsClaimedReward(id); }
    static bool HasClaimableReward();

    // The popup opens by itself once a day on each device.
    static bool TodayHasShowPopup();
    static int GetLastTimeShowPopup();
    static void SaveCurrentTimeShowPopup();
};

class OnAddEventWarTokenSuccessSignal : public Signal<> {};
class ClaimEventWarRewardSignal : public Signal<int> {};  // by its id
class OnClaimEventWarRewardSuccessSignal : public Signal<> {};
class ShowEventWarPopupSignal : public Signal<items::ShowPopupNotifyParameter> {};
class ShowEventInvasionSignal : public Signal<items::ShowPopupNotifyParameter> {};

}
