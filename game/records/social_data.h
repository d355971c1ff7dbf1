/*
 * Plain records of a player's country and of the social rewards a hero has had.
 */
#pragma once
#include "engine/core/describe.h"

namespace services {
using namespace engine;

class CountryInfo : public Object {
    RECORD(CountryInfo)
    CountryInfo() = default;
    // Only this constructor sets hasFound; a default record keeps "N/A" and has no time zone,
    // which tells it from a real result.
    CountryInfo(std::string name, std::string code, std::string zone)
        : CountryName(std::move(name)), CountryCode(std::move(code)), timeZone(std::move(zone)), hasFound(true) {}

    FIELD(std::string, CountryName) = "N/A";
    FIELD(std::string, CountryCode) = "N/A";
    FIELD(std::optional<std::string>, timeZone);
    FIELD(bool, hasFound) = false;
};

// Social rewards that a hero was paid.
class FacebookRewardData : public Object {
    RECORD(FacebookRewardData)
    FIELD(bool, hasLike) = false;
    FIELD(std::vector<std::string>, facebookIdInvited);
    FIELD(bool, hasJoinGroup) = false;
    FIELD(int, lastTimeShare) = 0;
    FIELD(int, todayShareCount) = 0;
    FIELD(bool, hasLoginFacebook) = false;
};

}
