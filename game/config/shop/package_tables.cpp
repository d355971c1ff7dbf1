/*
 * Prepares three kinds of packages and finds their products and rewards. For level-up packages and
 * the first top-up, Setup reads the reward sheets from the table text, sorts them and then
 * disables products that have no rewards, so the sheets must be filled before the products are
 * checked. Later queries rely on that result. Double experience has no sheets: its rewards are
 * built from the product's own amounts.
 */
#include "game/config/shop/package_tables.h"
#include "engine/core/log.h"

namespace config {

using player_data::ItemInfo;
using player_data::ItemType;

static const Tables<ShopNewLevelUpPackageConfig, FirstTimePurchaseConfig, ShopDoubleExpPackageConfig> tables;

// ---- Level-up packages

void ShopNewLevelUpPackageConfig::Setup(std::string_view content) {
    rewards = ReadRewardSheets<LevelUpPackageRewardInfo>(content);
    for (auto& [name, sheet] : rewards)
        std::ranges::stable_sort(sheet, [](auto& a, auto& b) {
            // Rewards go by level, and those of the same level by type; full ties keep the order
            // of the sheet.
            return a->level != b->level ? a->level < b->level : a->RewardType() < b->RewardType();
        });
    // A package that would give nothing must not be on offer. This comes after the sheets are
    // read, as GetRewardInfos looks into them.
    for (auto& [key, product] : productInfos)
        if (product->enable && GetRewardInfos(product->productId).empty()) product->Disable();
}

ShopNewLevelUpPackageConfig::Products ShopNewLevelUpPackageConfig::GetProductInfosWithLevel(int characterLevel) const {
    auto offered = Offered(productInfos);
    std::erase_if(offered, [&](auto& product) { return product->level > characterLevel; });
    // Highest level first: at hero level 25, packages for 10, 20 and 30 come out as 20, 10.
    std::ranges::stable_sort(offered, std::greater(), [](auto& product) { return product->level; });
    return offered;
}

bool ShopNewLevelUpPackageConfig::FindPackageProductInfoBySku(std::string_view sku,
                                                              Ref<NewLevelUpPackageProductInfo>& product) const {
    return FindFirst(productInfos, product, IsOfferedWithSku(sku));
}

bool ShopNewLevelUpPackageConfig::FindPackageProductInfoByProductId(int productId,
                                                                    Ref<NewLevelUpPackageProductInfo>& product) const {
    // The switch is part of the test, so a disabled row with this id is no match.
    return FindFirst(productInfos, product, [&](auto& row) { return row.enable && row.productId == productId; });
}

ShopNewLevelUpPackageConfig::Rewards ShopNewLevelUpPackageConfig::GetRewardInfos(int productId) const {
    return RewardsOf(productId, productInfos, rewards);
}

// ---- The first top-up

void FirstTimePurchaseConfig::Setup(std::string_view content) {
    packageReward = ReadRewardSheets<FirstTimePurchaseProductRewardInfo>(content);
    for (auto& [name, sheet] : packageReward)
        std::ranges::stable_sort(sheet, {}, [](auto& reward) { return reward->order; });
    // GetRewardInfos also comes back empty for a row that is already disabled or whose key isn't
    // its product id, so such rows end up here too, each with an error in the log.
    for (auto& [key, product] : productInfos)
        if (GetRewardInfos(product->productId).empty()) product->DisableProduct();
}

FirstTimePurchaseConfig::Products FirstTimePurchaseConfig::GetProductInfos(int characterLevel) const {
    auto offered = Offered(productInfos);
    std::erase_if(offered, [&](auto& product) { return product->level > characterLevel; });
    // Lowest level first, the reverse of the level-up packages: at hero level 25, products for 10,
    // 20 and 30 come out as 10, 20.
    std::ranges::stable_sort(offered, {}, [](auto& product) { return product->level; });
    return offered;
}

FirstTimePurchaseConfig::Rewards FirstTimePurchaseConfig::GetRewardInfos(int productId) const {
    // Looks the product up by key, so each row must be kept under its product id written as a
    // number.
    auto* product = productInfos.Find(std::to_string(productId));
    if (!product || !(*product)->enable) {
        LogError("Not found product info with product id: {}", productId);
        return {};
    }
    auto& name = (*product)->nameOfTableReward;
    // The product names its sheet. A name without a sheet is logged and gives no rewards, which
    // makes Setup disable the product.
    if (auto* sheet = packageReward.Find(name)) return *sheet;
    LogError("Not found reward with table name {} of product has product id {}", name, productId);
    return {};
}

bool FirstTimePurchaseConfig::FindPackageProductInfoBySku(std::string_view sku,
                                                          Ref<FirstTimePurchaseProductInfo>& product) const {
    return FindFirst(productInfos, product, HasSku(sku));
}

std::vector<std::string> FirstTimePurchaseConfig::GetAllSkus() const {
    std::vector<std::string> skus;
    for (auto& [key, product] : productInfos)
        if (product->enable) skus.push_back(product->GetFinalSku());
    return skus;
}

// ---- Double experience

player_data::ItemList DoubleExpPackageProductInfo::GetReward() const {
    // Crystals and souls are listed even when their amount is 0, with the amount as the value and
    // a quantity of 1. Tickets appear only above 0, so 500 crystals, no souls and no tickets make
    // a list of two.
    player_data::ItemList rewards{Make<ItemInfo>(ItemType::Crystal, crystal, 1),
                                  Make<ItemInfo>(ItemType::Soul, soul, 1)};
    if (expTicket > 0) rewards.push_back(Make<ItemInfo>(ItemType::ExpTicket, expTicket, 1));
    return rewards;
}

std::vector<Ref<DoubleExpPackageProductInfo>> ShopDoubleExpPackageConfig::GetProductInfos() const {
    // Sorted by product id, so the order of the rows in the table doesn't matter for different
    // ids.
    return SortedBy(&IProductInfo::productId, productInfos);
}

bool ShopDoubleExpPackageConfig::FindShopPackProductInfoBySku(std::string_view sku,
                                                              Ref<DoubleExpPackageProductInfo>& product) const {
    return FindFirst(productInfos, product, HasSku(sku));
}

}
