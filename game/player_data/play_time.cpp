#include "game/player_data/play_time.h"
#include "engine/core/time.h"
#include "game/app/service.h"
#include "game/records/user_data.h"

namespace player_data {

void PlayTimeManager::OnSimTime(std::uint32_t dt) {
    t += float(dt) / 1000;
    auto user = app::Service::Get<UserData>();
    if (t < delay || !user) return;
    if (lastRealTime <= 0) lastRealTime = Time::Real();
    auto hero = user->GetCurrentCharacterData();
    int played = int(Time::Real() - lastRealTime);
    if (!hero || played <= 1) return;
    hero->AddTimePlayed(played);
    lastRealTime = Time::Real();
    t = 0;
}

}
