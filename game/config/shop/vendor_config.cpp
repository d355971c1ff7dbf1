/*
 * Turns the vendor's tables into product lists keyed by the hero level at which each begins, then
 * finds goods by level.
 */
#include "game/config/shop/vendor_config.h"
#include "engine/core/lists.h"
#include "game/config/reading/row_reader.h"

namespace config {

static const Tables<ShopVendorConfig> tables;

void ShopVendorConfig::OnMapValue(std::string_view content) {
    AddBand(0, ValuesOf(items));
    ForEachNumberedSheet(content, SheetPrefix(), [&](int level, const Document& sheet) {
        AddBand(level, ReadRecords<ShopVendorProductInfo>(sheet));
    });
    for (auto& [key, row] : refreshInfo) refresh = row;
}

void ShopVendorConfig::AddBand(int level, Products products) {
    if (!bands.emplace(level, std::move(products)).second)
        Raise(ErrorKind::BadData, fmt::format("there are two lists of goods for level {}", level));
}

// The last band that begins at or below the level applies: with bands 0 and 20, level 19 reads
// band 0 and level 20 reads band 20. Band 0, added first in OnMapValue, gives std::prev an entry
// to step back to.
const ShopVendorConfig::Products& ShopVendorConfig::GetListShopVendorProductInfos(int characterLevel) const {
    return std::prev(bands.upper_bound(std::max(characterLevel, 0)))->second;
}

Ref<ShopVendorProductInfo> ShopVendorConfig::GetProductInfo(int characterLv, int productId) const {
    for (auto& product : GetListShopVendorProductInfos(characterLv))
        if (product->productId == productId) return product;
    return {};
}

}
