#include "game/app/time_utils.h"
#include "engine/time.h"

namespace app {

static constexpr std::int64_t ticksPerSecond = 10'000'000, secondsTo1970 = 62'135'596'800;

int TimeUtils::CurrentTimeInSecond() { return int(engine::Time::Utc() / ticksPerSecond - secondsTo1970 + engine::Time::UtcOffset()); }

}
