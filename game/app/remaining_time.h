#pragma once
#include "engine/core/date.h"

namespace app {
using namespace engine;

// What is left until then, from texts whose keys begin alike: …_END, …_SHORT of hours, minutes and seconds, …_LONG with
// days before them.
std::string RemainingTime(Date end, const std::string& keys = "XMAS_LOGIN_TIME_REMAIN");

}
