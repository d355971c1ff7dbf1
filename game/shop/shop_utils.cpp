#include "game/shop/shop_utils.h"
#include "game/config/shop/shop_config.h"
#include "game/records/bought_data.h"
#include "game/records/character_data.h"
#include "game/records/saturated.h"

namespace shop {

Currency ShopUtils::GetCurrency(std::string_view name) { return ToEnum<Currency>(name); }

bool ShopUtils::IsLimitedByTime(const config::BundlePackageProductInfo& bundle) { return bundle.HasSaleWindow(); }
bool ShopUtils::IsValidTime(const config::BundlePackageProductInfo& bundle) { return bundle.IsInSaleWindow(); }

int ShopUtils::GetDoubleExpBuffTimeRemaining(int timePurchase, int days) {
    if (timePurchase < 1) return 0;
    const std::int64_t end = timePurchase + std::int64_t(days) * 86400;
    return std::max(player_data::Saturated(end - app::TimeUtils::CurrentTimeInSecond()), 0);
}

int ShopUtils::GetDoubleExpBuffTimeRemaining(const player_data::MainCharacterData& hero) {
    auto& bought = hero.doubleExpBoughtData;
    return bought ? GetDoubleExpBuffTimeRemaining(bought->timePurchased, bought->duration) : 0;
}

}
