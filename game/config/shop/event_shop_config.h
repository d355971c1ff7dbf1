#pragma once
#include "game/config/event_tables.h"
#include "game/config/shop/shop_products.h"

namespace config {

// Tokens for the event war. A purchase gives them and the bonus, whatever the sign of that.
class EventShopTokenProductInfo : public IProductInfo {
    RECORD(EventShopTokenProductInfo, IProductInfo)
    EventShopTokenProductInfo() { currency = "Cash"; }
    FIELD(int, token) = 0;
    FIELD(int, bonus) = 0;
};

// The event shop, which is open in the war's window. The key of a product is "_" and its id.
class EventShopConfig : public IConfig {
    RECORD(EventShopConfig)
    FIELD(OrderedMap<EventTimeInfo>, time);
    FIELD(OrderedMap<Ref<EventShopTokenProductInfo>>, shopToken);

    void OnMapValue(std::string_view content) override;
    const EventTimeInfo* GetTimeInfo() const { return time.Find("token"); }
    const std::vector<std::string>& GetAllSkus() const { return allSkus; }
    const std::vector<Ref<EventShopTokenProductInfo>>& GetListShopTokenProductInfos() const { return tokenProducts; }
    Ref<EventShopTokenProductInfo> FindTokenProductById(int productId) const;  // disabled ones too
    Ref<EventShopTokenProductInfo> FindTokenProductBySku(std::string_view sku) const;

private:
    std::vector<Ref<EventShopTokenProductInfo>> tokenProducts;  // what is offered, by product id
    std::vector<std::string> allSkus;
};

}
