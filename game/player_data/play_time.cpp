#include "game/player_data/play_time.h"
#include "engine/core/time.h"
#include "game/records/user_data.h"

namespace player_data {

void PlayTimeManager::OnSimTime(std::uint32_t dt) {
    t += float(dt) / 1000;
    if (t < delay || !userData) return;
    if (lastRealTime <= 0) lastRealTime = Time::Real();
    auto hero = userData->GetCurrentCharacterData();
    const double played = Time::Real() - lastRealTime;
    if (!hero || played <= 1) return;
    hero->AddTimePlayed(int(played));
    lastRealTime = Time::Real();
    t = 0;
}

}
