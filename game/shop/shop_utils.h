#pragma once
#include "game/doors/payment.h"
#include "game/records/item_info.h"

namespace config {
class BundlePackageProductInfo;
class IProductInfo;
}
namespace player_data {
class MainCharacterData;
}

namespace shop {

// What several corners of the shop share.
struct ShopUtils {
    static Currency GetCurrency(std::string_view name);  // raises for what names none

    // ---- What real money buys costs, as the store has it or else the tables
    struct PriceText {
        std::string sale;  // what is paid
        std::string base;  // struck through: what it would cost without its discount
    };
    static PriceText GetPriceLocalize(const std::string& productId, double price, double salePercent);
    static PriceText GetPriceLocalize(const config::IProductInfo& product);

    // ---- Texts
    static std::string GetRewardLocalize(const player_data::ItemList& rewards);  // a line each, equal ones together
    static std::string GetRewardLocalize(const Ref<player_data::ItemInfo>& reward);
    static std::string ConvertDayToString(int days);  // 1 month 5 days

    // ---- Sales that end
    static bool IsLimitedByTime(const config::BundlePackageProductInfo& bundle);
    static bool IsValidTime(const config::BundlePackageProductInfo& bundle);
};

}
