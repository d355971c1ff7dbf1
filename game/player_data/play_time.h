#pragma once
#include "game/app/time_engines.h"

namespace player_data {
using namespace engine;

class UserData;

// Credits the selected hero with the time played, from the account's validation on.
class PlayTimeManager : public Object, public app::SimTimeObserver {
public:
    void UpdateUserData(const Ref<UserData>& account);
    void OnSimTime(std::uint32_t dt) override;
    void Credit();  // what has been played since the last time, so that it isn't lost when the player leaves

private:
    void PassOverSleep();
    static constexpr float delay = 30;  // seconds of simulation between credits
    Ref<UserData> userData;
    float t = 0;
    double lastRealTime = 0, lastStep = 0;
};

}
