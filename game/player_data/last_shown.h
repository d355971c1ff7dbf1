#pragma once
#include "game/app/time_utils.h"
#include "game/player_data/current_hero.h"
#include "game/records/preference_store.h"

namespace live {
using player_data::PreferenceStore;

// What opens by itself once a day keeps the time of that in the preferences.
//     static constexpr LastShown popup{PreferenceStore::LAST_TIME_SHOW_CAMPAIGN, LastShown::EachHero};
//     if (!popup.WasToday()) Show(), popup.Save();
struct LastShown {
    enum Audience { Device, EachHero };  // a hero is shown his own gifts, also when another has seen his today

    const char* key;
    Audience audience = Device;

    int Time() const { return PreferenceStore::GetInt(Key(), app::TimeUtils::CurrentTimeInSecond() - 86400); }
    void Save() const { PreferenceStore::SetInt(Key(), app::TimeUtils::CurrentTimeInSecond()); }
    bool WasToday() const {  // a clock that once ran ahead shall not keep it closed until then
        using app::TimeUtils;
        return TimeUtils::DayNumber(Time()) == TimeUtils::DayNumber(TimeUtils::CurrentTimeInSecond());
    }

private:
    std::string Key() const {
        if (audience == Device) return key;
        return PreferenceStore::OfHero(key, player_data::CurrentHero()->id);
    }
};

}
