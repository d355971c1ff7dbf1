#pragma once
#include "game/app/time_utils.h"
#include "game/records/preference_store.h"

namespace live {
using player_data::PreferenceStore;

// What opens by itself once a day keeps the time of that in the preferences.
//     static constexpr LastShown popup{PreferenceStore::LAST_TIME_SHOW_CAMPAIGN};
//     if (!popup.WasToday()) Show(), popup.Save();
struct LastShown {
    const char* key;

    int Time() const { return PreferenceStore::GetInt(key, app::TimeUtils::CurrentTimeInSecond() - 86400); }
    void Save() const { PreferenceStore::SetInt(key, app::TimeUtils::CurrentTimeInSecond()); }
    bool WasToday() const {  // a clock that once ran ahead shall not keep it closed until then
        using app::TimeUtils;
        return TimeUtils::DayNumber(Time()) == TimeUtils::DayNumber(TimeUtils::CurrentTimeInSecond());
    }
};

}
