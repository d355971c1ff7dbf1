#pragma once
#include "game/config/reward_rows.h"
#include "game/config/shop/shop_products.h"

namespace config {

struct FlashSaleTimeInfo {
    RECORD(FlashSaleTimeInfo)
    FIELD(int, minTimeAppear) = 0;  // hours from the draw to the next sale, at least ..
    FIELD(int, maxTimeAppear) = 0;  // .. and at most
    FIELD(int, timeEnd) = 0;        // hours that a sale lasts
};

// Items that a hero in this situation is offered more often.
struct FlashSaleConditionInfo {
    RECORD(FlashSaleConditionInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, conditionType);  // a shop::FlashSaleRateUpConditionType
    FIELD(int, conditionValue) = 0;
    FIELD(std::vector<int>, itemIdBonusRate);
    FIELD(double, bonusRate) = 0;
    FIELD(bool, enable) = false;
};

class FlashSaleItemInfo : public IProductInfo {
    RECORD(FlashSaleItemInfo, IProductInfo)
    FIELD(int, itemValue) = 0;
    FIELD(int, itemQuantity) = 0;
    FIELD(double, rate) = 0;       // its weight in the draw; whether it is enabled has no say
    FIELD(std::string, goodName);  // for analytics
    FIELD(std::string, itemType);
    Ref<player_data::ItemInfo> GetItemInfo() const { return ParseItemInfo(itemType, itemValue, itemQuantity); }
};

// A sale of a few single goods that comes and goes.
class FlashSaleEventConfig : public IConfig {
    RECORD(FlashSaleEventConfig)
    FIELD(OrderedMap<FlashSaleTimeInfo>, info);
    FIELD(OrderedMap<FlashSaleConditionInfo>, conditions);
    FIELD(OrderedMap<Ref<FlashSaleItemInfo>>, items);
    using Items = std::vector<Ref<FlashSaleItemInfo>>;

    const FlashSaleTimeInfo* GetFlashSaleTimeInfo() const;                // or none
    std::vector<FlashSaleConditionInfo> GetRateUpConditionInfos() const;  // the enabled ones
    Items GetAllItemInfos() const;                                        // by product id
    std::vector<std::string> GetAllSkus() const;
    bool FindItem(std::string_view sku, Ref<FlashSaleItemInfo>& itemInfo) const;  // by its id in the store
};

}
