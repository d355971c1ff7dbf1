#pragma once
#include "game/config/config_manager.h"

namespace config {

struct TipInfo {
    RECORD(TipInfo)
    FIELD(std::string, localize);
    FIELD(int, level) = 1;  // the hero's, from which on he can know what the words speak of
};

class LoadingTipConfig : public IConfig {
    RECORD(LoadingTipConfig)
    FIELD(OrderedMap<TipInfo>, tips);
    std::vector<TipInfo> GetTipInfos(int level) const;  // those with words in the current language
};

}
