#pragma once
#include "game/shop/payment.h"

namespace config {
class BundlePackageProductInfo;
}
namespace player_data {
class MainCharacterData;
}

namespace shop {

// What several corners of the shop share.
// TODO(shop): the texts of rewards and days, the card shop's lock, the first top-up's products
struct ShopUtils {
    static Currency GetCurrency(std::string_view name);  // raises for what names none

    static bool IsLimitedByTime(const config::BundlePackageProductInfo& bundle);
    static bool IsValidTime(const config::BundlePackageProductInfo& bundle);

    static int GetDoubleExpBuffTimeRemaining(int timePurchase, int days);  // seconds
    static int GetDoubleExpBuffTimeRemaining(const player_data::MainCharacterData& hero);
};

}
