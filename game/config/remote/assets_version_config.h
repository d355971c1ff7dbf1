/*
 * Describes the downloadable asset bundles: where each lies, its version and its size.
 */
#pragma once
#include "game/config/config_manager.h"

namespace config {

// A downloadable bundle of assets.
struct AssetsBundleData {
    RECORD(AssetsBundleData)
    FIELD(std::string, bundleName);
    FIELD(std::string, host);
    FIELD(std::string, dir);
    FIELD(std::string, version);
    FIELD(int, size) = 0;
    // The slashes are added here, so the parts are joined as host/dir/version/bundleName.
    std::string GetUrl() const { return host + "/" + dir + "/" + version + "/" + bundleName; }
};

class AssetsVersionConfig : public IConfig {
    RECORD(AssetsVersionConfig)
    FIELD(OrderedMap<AssetsBundleData>, assets);
    // Goes by the row's key in the table, not by its bundleName field; null if there is none.
    const AssetsBundleData* GetAssetsBundleData(std::string_view bundleName) const { return assets.Find(bundleName); }
    std::vector<AssetsBundleData> GetList() const;  // the largest first
};

}
