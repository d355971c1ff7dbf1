#pragma once
#include "game/config/config_manager.h"

// After how much play the game asks for something, and how long it then keeps still.
namespace config {

struct AskForRateInfo {
    RECORD(AskForRateInfo)
    FIELD(double, sessionTimeMinutes) = 0;
    FIELD(double, cooldownMinutes) = 0;
};

class AskForRateConfig : public IConfig {
    RECORD(AskForRateConfig)
    FIELD(OrderedMap<AskForRateInfo>, info);
    AskForRateInfo GetInfo() const;
};

// When the player is asked to link an account, and the crystals that it earns him.
struct AskForSaveInfo {
    RECORD(AskForSaveInfo)
    FIELD(double, sessionTimeMinutes) = 0;
    FIELD(double, cooldownMinutes) = 0;
    FIELD(int, reward) = 0;
};

class AskForSaveConfig : public IConfig {
    RECORD(AskForSaveConfig)
    FIELD(OrderedMap<AskForSaveInfo>, info);
    AskForSaveInfo GetInfo() const;
};

}
