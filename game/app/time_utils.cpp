#include "game/app/time_utils.h"
#include <ctime>

namespace app {

int TimeUtils::CurrentTimeInSecond() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return int(now + local.tm_gmtoff);
}

}
