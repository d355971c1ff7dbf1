/*
 * Lists the asset bundles by size from a copy, so the table keeps its own order.
 */
#include "game/config/remote/assets_version_config.h"
#include "engine/core/lists.h"

namespace config {

static const Tables<AssetsVersionConfig> tables;

std::vector<AssetsBundleData> AssetsVersionConfig::GetList() const {
    auto list = ValuesOf(assets);
    std::ranges::stable_sort(list, std::greater(), &AssetsBundleData::size);
    return list;
}

}
