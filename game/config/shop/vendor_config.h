#pragma once
#include "game/config/config_manager.h"
#include "game/config/shop/shop_products.h"
#include <map>

namespace config {

class ShopVendorProductInfo : public IProductInfo {
    RECORD(ShopVendorProductInfo, IProductInfo)
    FIELD(std::string, itemType);
    FIELD(int, value) = 0;   // the amount; for equipment and runes, the random row that they are rolled from
    FIELD(int, weight) = 0;  // in the draw
    player_data::ItemType GetItemType() const { return ToEnum<player_data::ItemType>(itemType); }
};

struct ShopVendorRefreshInfo {
    RECORD(ShopVendorRefreshInfo)
    FIELD(int, maxShopVenderRefresh) = 0;  // paid ones in a day
    FIELD(int, crystal) = 999;             // for each of them
    FIELD(int, cooldown) = 999999;         // seconds that a set of goods stays
};

// The vendor's goods, a list for each band of hero levels: "items" for beginners, then sheets such as lv20.
class ShopVendorConfig : public IConfig {
    RECORD(ShopVendorConfig)
    FIELD(OrderedMap<Ref<ShopVendorProductInfo>>, items);
    FIELD(OrderedMap<ShopVendorRefreshInfo>, refreshInfo);
    using Products = std::vector<Ref<ShopVendorProductInfo>>;

    void OnMapValue(std::string_view content) override;
    std::string_view SheetPrefix() const override { return "lv"; }

    const Products& GetListShopVendorProductInfos(int characterLevel) const;
    Ref<ShopVendorProductInfo> GetProductInfo(int characterLv, int productId) const;  // none for one of other levels
    const ShopVendorRefreshInfo& GetShopVendorRefreshInfo() const { return refresh; }

private:
    void AddBand(int level, Products products);
    std::map<int, Products> bands;  // by the level with which they begin
    ShopVendorRefreshInfo refresh;
};

}
