#pragma once
#include "engine/core/date.h"
#include "game/records/item_info.h"
#include "game/ui_services/common_popups.h"

namespace shop {
using namespace engine;

// The days on which packages that are bought with real money hold twice as much.
struct DoublePackageValueEventUtilities {
    static bool IsEnableEvent();  // now
    static bool IsEnableEvent(Date when);
    static bool IsAnnounced();  // while it runs, to a hero who has a shop

    // The times of the run that is under way, else of the next or last one. Both raise without an event in the tables.
    static Date GetStartTime();
    static Date GetEndTime();

    static Ref<player_data::ItemInfo> ApplyDoubleValue(const Ref<player_data::ItemInfo>& item);  // changes the item
    static player_data::ItemList ApplyDoubleValue(const player_data::ItemList& items);           // changes each item

    static ui_services::ShowBannerParameter ShowBannerParameter();
    static std::string ConvertToText(Date date);  // 5 Jan 2020
};

}
