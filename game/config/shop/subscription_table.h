#pragma once
#include "game/config/shop/product_sheet.h"

namespace config {

class NewSubscribePackageProductInfo : public IProductInfo {
    RECORD(NewSubscribePackageProductInfo, IProductInfo)
    FIELD(bool, current) = false;  // nothing reads it
    FIELD(std::string, nameOfTableReward);
    FIELD(int, day) = 0;  // how long it runs
    FIELD(int, maxFreeBought) = 0;
    FIELD(int, dailyVideoTicket) = 0;
    void Disable() { enable = false; }
    bool HasDailyVideoTicket() const { return dailyVideoTicket > 0; }
};

// What can be subscribed to. The key of a product is its id, and several may share a sheet of rewards.
class ShopNewSubscribePackageConfig : public IConfig {
    RECORD(ShopNewSubscribePackageConfig)
    FIELD(ProductSheet<NewSubscribePackageProductInfo>, productInfos);
    using Product = Ref<NewSubscribePackageProductInfo>;
    using Rewards = std::vector<Ref<SubscribePackageRewardInfo>>;

    void OnMapValue(std::string_view content) override;  // a product without rewards is disabled
    std::string_view SheetPrefix() const override { return "reward"; }

    std::vector<Product> GetProductInfos() const { return Offered(productInfos); }
    bool FindShopPackProductInfoBySku(std::string_view sku, Product& product) const;  // among the enabled ones
    Product GetProductInfoWithProductId(int productId) const;                         // disabled ones too, or none

    Rewards GetRewardInfos(int productId) const;
    player_data::ItemList GetRewardInfo(int productId, int day) const;     // day 0 is the purchase
    std::vector<player_data::ItemList> GetAllReward(int productId) const;  // from day 0 to the last

private:
    RewardSheets<SubscribePackageRewardInfo> rewards;
};

}
