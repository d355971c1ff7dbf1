#pragma once
#include "engine/core/signal.h"
#include "game/app/time_engines.h"
#include "game/records/user_data.h"
#include <optional>

namespace player_data {

// A new day has begun for the account.
class OnThroughNewDaySignal : public Signal<Ref<UserData>> {};
// The game's clock shows another date, forward or back, and all that a new day renews has been renewed: open screens
// show it.
class OnDateChangedSignal : public Signal<> {};

// Looks about once a second whether the game's clock shows another date.
class CheckNewDayManager : public Object, public app::SimTimeObserver {
public:
    void UpdateUserData(Ref<UserData> record) {
        userData = std::move(record);
        t = interval;  // the next step checks at once
        lookedAt = {};
    }
    void OnSimTime(std::uint32_t dt) override;

private:
    static constexpr float interval = 1;  // seconds
    void Check();
    Inject<OnThroughNewDaySignal> onThroughNewDay;
    Inject<OnDateChangedSignal> onDateChanged;
    Ref<UserData> userData;
    float t = 0;
    std::optional<double> lookedAt;  // on the real-time counter, which nobody sets
};

}
