#pragma once
#include "game/config/config_manager.h"

namespace config {

struct TipInfo {
    RECORD(TipInfo)
    FIELD(std::string, localize);
};

class LoadingTipConfig : public IConfig {
    RECORD(LoadingTipConfig)
    FIELD(OrderedMap<TipInfo>, tips);
    std::vector<TipInfo> GetTipInfos() const;  // those with words in the current language
};

}
