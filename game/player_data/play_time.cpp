#include "game/player_data/play_time.h"
#include "engine/core/time.h"
#include "game/records/user_data.h"

namespace player_data {

void PlayTimeManager::UpdateUserData(const Ref<UserData>& account) {
    userData = account;
    if (lastRealTime <= 0) lastRealTime = Time::Real();
}

void PlayTimeManager::OnSimTime(std::uint32_t dt) {
    PassOverSleep();
    t += float(dt) / 1000;
    if (t >= delay) Credit();
}

void PlayTimeManager::Credit() {
    if (!userData) return;
    PassOverSleep();
    auto hero = userData->GetCurrentCharacterData();
    const double played = Time::Real() - lastRealTime;
    if (!hero || played <= 1) return;
    hero->AddTimePlayed(int(played));
    lastRealTime = Time::Real();
    t = 0;
}

// The clock runs on while the device sleeps, or while a pause lasts.
void PlayTimeManager::PassOverSleep() {
    constexpr double longestWait = 60;  // more than any scene takes to load
    const double waited = Time::Real() - std::exchange(lastStep, Time::Real());
    if (lastRealTime > 0 && waited > longestWait) lastRealTime += waited;
}

}
