#include "game/config/small_tables.h"
#include "engine/core/log.h"
#include "game/app/localization.h"
#include <algorithm>

namespace config {

static const Tables<KeyConfig, RandomDisplayNameConfig, AssetsVersionConfig> tables;
static const Tables<AskForRateConfig, AskForSaveConfig, LoadingTipConfig, InterstitialAdsConfig> cloudTables(
    {.allowDownload = true});

const KeyConfigElement& KeyConfig::Get(std::string_view code) const {
    auto* element = keys.Find(code);
    if (!element) Raise(ErrorKind::MissingKey, "the key table lacks \"" + std::string(code) + "\"");
    return *element;
}

AskForRateInfo AskForRateConfig::GetInfo() const { return info.empty() ? AskForRateInfo() : info.begin()->second; }
AskForSaveInfo AskForSaveConfig::GetInfo() const { return info.empty() ? AskForSaveInfo() : info.begin()->second; }

std::vector<TipInfo> LoadingTipConfig::GetTipInfos() const {
    std::vector<TipInfo> usable;
    for (auto& [key, tip] : tips)
        if (!app::Localization::Translation(tip.localize).empty()) usable.push_back(tip);
    return usable;
}

void RandomDisplayNameConfig::OnMapValue(std::string_view) {
    for (auto& e : firstNames) {
        if (e.second.firstName.empty()) {
            LogError("parse random name config error: \"{}\" has no firstName", e.first);
            return;
        }
        m_firstName.push_back(e.second);
    }
}

std::vector<AssetsBundleData> AssetsVersionConfig::GetList() const {
    std::vector<AssetsBundleData> list;
    for (auto& e : assets) list.push_back(e.second);
    std::stable_sort(list.begin(), list.end(), [](auto& a, auto& b) { return a.size > b.size; });
    return list;
}

}
