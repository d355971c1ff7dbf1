/*
 * Prepares the event shop's offer from its table and finds products in it. OnMapValue needs the
 * rows in shopToken and fills the two lists; the search by SKU sees only that offer, the one by id
 * the whole table.
 */
#include "game/config/shop/event_shop_config.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<EventShopConfig> tables;

void EventShopConfig::OnMapValue(std::string_view) {
    for (auto& [key, product] : shopToken) {
        if (!product->enable) continue;
        tokenProducts.push_back(product);
        // A product without a SKU is still offered, but adds nothing to the list of SKUs.
        if (!product->sku.empty()) allSkus.push_back(product->GetFinalSku());
    }
    std::ranges::stable_sort(tokenProducts, {}, &IProductInfo::productId);
}

Ref<EventShopTokenProductInfo> EventShopConfig::FindTokenProductById(int productId) const {
    // Product 7 is kept under "_7".
    return RowOf(shopToken, "_" + std::to_string(productId));
}
Ref<EventShopTokenProductInfo> EventShopConfig::FindTokenProductBySku(std::string_view sku) const {
    auto found = std::ranges::find_if(tokenProducts, [&](auto& product) { return product->GetFinalSku() == sku; });
    return found == tokenProducts.end() ? nullptr : *found;
}

}
