#pragma once
#include "engine/core/callback.h"
#include "game/records/social_data.h"

// Questions to public web services. Each is asked again every second until it is answered or its attempts are used up,
// outlives scenes, and calls back exactly once. A build without the service's address fails at once.
namespace services {

// The country and time zone of this device; none when it was not found.
void GetCountryApi(Callback<bool, Ref<CountryInfo>> callBack);

struct UtcTimeInfo {
    int gmtOffset = 0;  // seconds
    int timestamp = 0;  // seconds since 1970 on the zone's wall clock
};
void GetUtcTimeApi(const std::string& timeZone, Callback<bool, UtcTimeInfo> callBack);

}
