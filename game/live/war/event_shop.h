#pragma once
#include "game/config/shop/event_shop_config.h"
#include "game/doors/event_window.h"
#include "game/live/war/event_war.h"

// A tab of the shop that sells tokens for the event war, while its window is open and they bring something.
namespace live {

struct EventShopUtils {
    static Ref<config::EventShopConfig> GetConfig() { return config::GetConfig<config::EventShopConfig>(); }
    static Date GetStartTime() { return EventWarUtils::GetEventStartTime(); }
    static Date GetEndTime() { return EventWarUtils::GetEventEndTime(); }
    static bool IsEventAvailable() { return AreWarTokensSold(); }
};

class BuyEventTokenSignal : public Signal<Ref<config::EventShopTokenProductInfo>> {};
class OnBuyEventTokenSuccessSignal : public Signal<> {};

}
