/*
 * Picks out, anew on each call, copies of the loading tips whose key has a non-empty translation.
 */
#include "game/config/loading_tips.h"
#include "game/app/localization.h"

namespace config {

static const Tables<LoadingTipConfig> tables({.allowDownload = true});

std::vector<TipInfo> LoadingTipConfig::GetTipInfos() const {
    std::vector<TipInfo> usable;
    for (auto& [key, tip] : tips)
        if (!app::Localization::Translation(tip.localize).empty()) usable.push_back(tip);
    return usable;
}

}
