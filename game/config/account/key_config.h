#pragma once
#include "game/config/config_manager.h"

namespace config {

// The counters that refill by themselves: stamina, video points, arena keys.
struct KeyConfigElement {
    RECORD(KeyConfigElement)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
    FIELD(int, max) = 0;
    FIELD(int, intervalInSeconds) = 0;
    FIELD(bool, enableDailyMode) = false;  // filled up at each new day
};

class KeyConfig : public IConfig {
    RECORD(KeyConfig)
    FIELD(OrderedMap<KeyConfigElement>, keys);
    const KeyConfigElement& GetStaminaConfig() const { return Get("s"); }
    const KeyConfigElement& GetVideoPointConfig() const { return Get("v"); }
    const KeyConfigElement& GetArenaKeyConfig() const { return Get("a"); }

private:
    const KeyConfigElement& Get(std::string_view code) const;
};

}
