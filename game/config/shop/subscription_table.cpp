/*
 * Ties subscription products to their reward sheets and lists what each day pays. Loading reads
 * the sheets first, because the check that disables products without rewards looks them up through
 * GetRewardInfos.
 */
#include "game/config/shop/subscription_table.h"
#include "engine/core/log.h"

namespace config {

using Config = ShopNewSubscribePackageConfig;

static const Tables<ShopNewSubscribePackageConfig> tables;

void Config::OnMapValue(std::string_view content) {
    rewards = ReadRewardSheets<SubscribePackageRewardInfo>(content);
    for (auto& [key, product] : productInfos)
        if (product->enable && GetRewardInfos(product->productId).empty()) product->Disable();
}

bool Config::FindShopPackProductInfoBySku(std::string_view sku, Product& product) const {
    return FindFirst(productInfos, product, IsOfferedWithSku(sku));
}

Config::Product Config::GetProductInfoWithProductId(int productId) const {
    if (auto* product = productInfos.Find(std::to_string(productId))) return *product;
    LogError("Not found subscription package with product id: {}", productId);
    return {};
}

Config::Rewards Config::GetRewardInfos(int productId) const {
    Rewards own = RewardsOf(productId, productInfos, rewards);
    // Products may share a sheet, so rows of the others are dropped, from a copy that leaves the
    // sheet whole.
    std::erase_if(own, [productId](auto& reward) { return reward->productId != productId; });
    return own;
}

player_data::ItemList Config::GetRewardInfo(int productId, int day) const {
    player_data::ItemList items;
    for (auto& reward : GetRewardInfos(productId))
        items.push_back(day == 0 ? reward->GetInstantlyReward() : reward->GetDailyReward());
    return items;
}

std::vector<player_data::ItemList> Config::GetAllReward(int productId) const {
    const auto product = GetProductInfoWithProductId(productId);
    std::vector<player_data::ItemList> days;
    // A product of 30 days gives 31 lists, and an unknown one gives none.
    for (int day = 0; product && day <= product->day; ++day) days.push_back(GetRewardInfo(productId, day));
    return days;
}

}
