#pragma once
#include "game/config/shop/product_sheet.h"

// Packages with tables of their own: those that pay at each level, the first top-up and days of double experience.
namespace config {

// ---- Level-up packages

class NewLevelUpPackageProductInfo : public IProductInfo {
    RECORD(NewLevelUpPackageProductInfo, IProductInfo)
    FIELD(std::string, nameOfTableReward);
    FIELD(std::string, goodName);  // for analytics
    FIELD(int, level) = 0;         // it is offered from this one on
    void Disable() { enable = false; }
};

// The key of a product is its id.
class ShopNewLevelUpPackageConfig : public IConfig {
    RECORD(ShopNewLevelUpPackageConfig)
    FIELD(ProductSheet<NewLevelUpPackageProductInfo>, productInfos);
    using Products = std::vector<Ref<NewLevelUpPackageProductInfo>>;
    using Rewards = std::vector<Ref<LevelUpPackageRewardInfo>>;

    void OnMapValue(std::string_view content) override { Setup(content); }
    std::string_view SheetPrefix() const override { return "reward"; }

    // Those that are enabled.
    Products GetProductInfosWithLevel(int characterLevel) const;  // the highest first
    bool FindPackageProductInfoBySku(std::string_view sku, Ref<NewLevelUpPackageProductInfo>& product) const;
    bool FindPackageProductInfoByProductId(int productId, Ref<NewLevelUpPackageProductInfo>& product) const;

    Rewards GetRewardInfos(int productId) const;  // by level, then by kind

private:
    void Setup(std::string_view content);  // a product without rewards is disabled
    RewardSheets<LevelUpPackageRewardInfo> rewards;
};

// ---- The first top-up

class FirstTimePurchaseProductInfo : public IProductInfo {
    RECORD(FirstTimePurchaseProductInfo, IProductInfo)
    FIELD(int, level) = 0;    // it is offered from this one on
    FIELD(std::string, map);  // it is offered once this dungeon is won; empty or "NULL" asks for none
    FIELD(int, order) = 0;    // the greatest is shown first
    FIELD(std::string, nameOfTableReward);
    FIELD(std::string, goodName);  // for analytics
    void DisableProduct() { enable = false; }
};

class FirstTimePurchaseProductRewardInfo : public PackageRewardInfo {
    RECORD(FirstTimePurchaseProductRewardInfo, PackageRewardInfo)
    FIELD(int, productId) = 0;  // has no say: a product names the sheet of its rewards
};

// The key of a product is its id.
class FirstTimePurchaseConfig : public IConfig {
    RECORD(FirstTimePurchaseConfig)
    FIELD(ProductSheet<FirstTimePurchaseProductInfo>, productInfos);
    using Products = std::vector<Ref<FirstTimePurchaseProductInfo>>;
    using Rewards = std::vector<Ref<FirstTimePurchaseProductRewardInfo>>;
    RewardSheets<FirstTimePurchaseProductRewardInfo> packageReward;

    void OnMapValue(std::string_view content) override { Setup(content); }
    std::string_view SheetPrefix() const override { return "reward"; }

    Products GetProductInfos(int characterLevel) const;  // by their levels
    Rewards GetRewardInfos(int productId) const;         // by their order
    bool FindPackageProductInfoBySku(std::string_view sku, Ref<FirstTimePurchaseProductInfo>& product) const;
    std::vector<std::string> GetAllSkus() const;

private:
    void Setup(std::string_view content);  // a product without rewards is disabled
};

// ---- Double experience

class DoubleExpPackageProductInfo : public IProductInfo {
    RECORD(DoubleExpPackageProductInfo, IProductInfo)
    FIELD(int, duration) = 0;  // days
    FIELD(int, crystal) = 0;
    FIELD(int, soul) = 0;
    FIELD(int, expTicket) = 0;
    FIELD(std::string, goodName);  // for analytics
    player_data::ItemList GetReward() const;
};

class ShopDoubleExpPackageConfig : public IConfig {
    RECORD(ShopDoubleExpPackageConfig)
    FIELD(ProductSheet<DoubleExpPackageProductInfo>, productInfos);

    std::vector<Ref<DoubleExpPackageProductInfo>> GetProductInfos() const;  // disabled ones too, by product id
    bool FindShopPackProductInfoBySku(std::string_view sku, Ref<DoubleExpPackageProductInfo>& product) const;
};

}
