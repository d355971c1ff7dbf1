#pragma once
#include "game/config/config_manager.h"
#include "game/records/quest_data.h"
#include <map>

namespace config {

// The gifts of the login calendar, in a sheet for each bracket of levels: lv10 is for heroes from level 10 on.
class DailyLoginConfig : public IConfig {
    RECORD(DailyLoginConfig)
    using Gifts = std::vector<live::DailyLoginGift>;
    FIELD(OrderedMap<live::DailyLoginGift>, lv1);  // serves lower levels too

    const Gifts& GetDailyLoginGifts(int characterLv) const;  // by day

    void OnMapValue(std::string_view content) override;
    std::string_view SheetPrefix() const override { return "lv"; }

private:
    std::map<int, Gifts> cache;
};

}
