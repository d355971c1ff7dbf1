#pragma once
#include "engine/core/describe.h"

namespace app {
using namespace engine;

// The settings of this build.
class BuildConfig : public Object {
    RECORD(BuildConfig)
    FIELD(bool, isBuildDev) = false;            // begins in the developers' scene
    FIELD(std::string, countryServiceAddress);  // without these two the device's clock serves
    FIELD(std::string, timeServiceAddress);
    FIELD(std::string, timeServiceKey);
};

}
