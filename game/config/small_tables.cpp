/*
 * Answers the lookups of several small configuration tables, mostly straight from their rows. The
 * random first names are the exception: OnMapValue copies them into a list of their own.
 */
#include "game/config/small_tables.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "game/app/localization.h"

namespace config {

static const Tables<KeyConfig, RandomDisplayNameConfig, AssetsVersionConfig> tables;
static const Tables<AskForRateConfig, AskForSaveConfig, LoadingTipConfig, InterstitialAdsConfig> cloudTables(
    {.allowDownload = true});

const KeyConfigElement& KeyConfig::Get(std::string_view code) const {
    auto* element = keys.Find(code);
    if (!element) Raise(ErrorKind::MissingKey, "the key table lacks \"" + std::string(code) + "\"");
    return *element;
}

// Only the first row counts; an empty table gives a default row, all zeros.
AskForRateInfo AskForRateConfig::GetInfo() const { return info.empty() ? AskForRateInfo() : info.begin()->second; }
AskForSaveInfo AskForSaveConfig::GetInfo() const { return info.empty() ? AskForSaveInfo() : info.begin()->second; }

std::vector<TipInfo> LoadingTipConfig::GetTipInfos() const {
    std::vector<TipInfo> usable;
    for (auto& [key, tip] : tips)
        if (!app::Localization::Translation(tip.localize).empty()) usable.push_back(tip);
    return usable;
}

void RandomDisplayNameConfig::OnMapValue(std::string_view) {
    for (auto& [key, name] : firstNames) {
        // The first empty name ends the copying, and the names before it stay in the list.
        if (name.firstName.empty()) return LogError("parse random name config error: \"{}\" has no firstName", key);
        m_firstName.push_back(name);
    }
}

std::vector<AssetsBundleData> AssetsVersionConfig::GetList() const {
    auto list = ValuesOf(assets);
    // The sort is stable, so bundles of equal size keep the order in which ValuesOf gave them.
    std::ranges::stable_sort(list, std::greater(), &AssetsBundleData::size);
    return list;
}

}
