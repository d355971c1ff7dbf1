/*
 * Gives access to the flash sale's time, conditions and items, working each answer out anew from
 * the table rows and keeping no lists of its own.
 */
#include "game/config/shop/flash_sale_config.h"
#include "game/config/shop/product_sheet.h"

namespace config {

static const Tables<FlashSaleEventConfig> tables;

const FlashSaleTimeInfo* FlashSaleEventConfig::GetFlashSaleTimeInfo() const {
    // Only the first row counts; an empty table gives null.
    for (auto& [key, row] : info) return &row;
    return nullptr;
}

std::vector<FlashSaleConditionInfo> FlashSaleEventConfig::GetRateUpConditionInfos() const {
    std::vector<FlashSaleConditionInfo> enabled;
    for (auto& [key, condition] : conditions)
        if (condition.enable) enabled.push_back(condition);
    return enabled;
}

FlashSaleEventConfig::Items FlashSaleEventConfig::GetAllItemInfos() const {
    return SortedBy(&IProductInfo::productId, items);
}

std::vector<std::string> FlashSaleEventConfig::GetAllSkus() const {
    std::vector<std::string> skus;
    // Disabled items are included, in keeping with a draw that doesn't look at that switch either.
    for (auto& [key, item] : items) skus.push_back(item->GetFinalSku());
    return skus;
}

bool FlashSaleEventConfig::FindItem(std::string_view sku, Ref<FlashSaleItemInfo>& itemInfo) const {
    return FindFirst(items, itemInfo, HasSku(sku));
}

}
