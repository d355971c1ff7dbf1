#pragma once
#include "engine/core/callback.h"
#include "game/analytics/shop_events.h"
#include "game/config/shop/shop_products.h"
#include <optional>

namespace shop {
using namespace engine;

// One thing that is sold for real money, and what its purchase brings about.
struct StoreGoods {
    std::string title;                          // in the player's language
    double price = 0;                           // in dollars, as the tables have it
    Callback<> deliver;                         // grants the goods at once; saving them is left to the caller
    std::string goodName;                       // in the social network's event; empty: none is sent
    Callback<services::ShopAndIapData> report;  // the event for analytics, if there is one

    StoreGoods() = default;
    StoreGoods(const config::IProductInfo& product, Callback<> deliver, std::string goodName = {});
    StoreGoods& ReportAsPackage(std::string packageName, std::string productId, bool appendPostfix = false);
};

// A purchase is looked up in this order, and the first that knows its id delivers it.
enum class StoreFamily {
    Crystal,
    Bundle,
    FirstTopUp,
    LevelUpPackage,
    Subscription,
    Hero,
    PiggyBank,
    DoubleExp,
    FlashSale,
    EventToken
};

// What the store sells, family by family. Each stands beside the code that delivers it:
//     static const StoreProducts doubleExp(StoreFamily::DoubleExp, [](const std::string& id) ->
//     std::optional<StoreGoods> {
//         Ref<DoubleExpPackageProductInfo> product;
//         if (!config::GetConfig<ShopDoubleExpPackageConfig>()->FindShopPackProductInfoBySku(id, product)) return {};
//         return StoreGoods(*product, [product] { Deliver(product); }, product->goodName);
//     });
class StoreProducts {
public:
    using Finder = std::optional<StoreGoods> (*)(const std::string& productId);
    StoreProducts(StoreFamily family, Finder find);

    static std::optional<StoreGoods> Find(const std::string& productId);  // the id with the store's prefix
};

}
