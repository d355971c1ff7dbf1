/*
 * Turns the tables of packages into sales: bundles, first top-ups, double experience and level-up
 * packages. They share SaleOf, which takes name and price from the product, while the caller picks
 * the signal and gathers the goods. No currency is set, so Sale's default, cash, holds for them.
 */
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/config/shop/package_tables.h"
#include "game/config/shop/shop_config.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/level_up_packages.h"
#include "game/shop/packages/package_signals.h"
#include "tests/soak/sales.h"

namespace soak {
namespace {

using player_data::ItemList;

// BuySignal has to be named by the caller; Product follows from the argument. The closure keeps
// its own reference to the product.
template <class BuySignal, class Product>
Sale SaleOf(const char* kind, const Ref<Product>& product, ItemList goods) {
    return {.name = kind + std::string(" ") + ToText(product->productId),
            .price = product->price,
            .goods = std::move(goods),
            .buy = [product] { app::SignalManager::Get<BuySignal>()->Dispatch(product); }};
}

template <class Rows>
ItemList ItemsOf(const Rows& rows) {
    ItemList items;
    for (auto& row : rows) items.push_back(row->GetItemInfo());
    return items;
}

const SaleList bundles("bundles", [] {
    std::vector<Sale> all;
    for (auto& product : config::GetConfig<config::ShopConfig>()->GetBundlePackageProductInfos())
        all.push_back(SaleOf<shop::BuyBundlePackageSignal>("bundle", product, shop::RewardsOf(*product)));
    return all;
});

const SaleList firstTopUps("first top-ups", [] {
    std::vector<Sale> all;
    auto table = config::GetConfig<config::FirstTimePurchaseConfig>();
    for (auto& product : config::Offered(table->productInfos))
        all.push_back(SaleOf<shop::BuyFirstTopUpPackageSignal>("first top-up", product,
                                                               ItemsOf(table->GetRewardInfos(product->productId))));
    return all;
});

const SaleList doubleExp("double experience", [] {
    std::vector<Sale> all;
    for (auto& product : config::GetConfig<config::ShopDoubleExpPackageConfig>()->GetProductInfos())
        all.push_back(SaleOf<shop::BuyDoubleExpPackageSignal>("double experience", product, product->GetReward()));
    return all;
});

// What comes at once.
const SaleList levelUps("level-up packages", [] {
    std::vector<Sale> all;
    auto table = config::GetConfig<config::ShopNewLevelUpPackageConfig>();
    for (auto& product : config::Offered(table->productInfos)) {
        ItemList goods;
        // Rows of higher levels are left out, because the purchase alone doesn't bring them.
        for (auto& row : table->GetRewardInfos(product->productId))
            if (row->level == 0) goods.push_back(row->GetReward());
        all.push_back(SaleOf<shop::BuyLevelUpPackageSignal>("level-up package", product, goods));
        // The goods of level 0 have to be claimed after buying. SaleOf fills in only the purchase,
        // so the claim is added to the sale that was just pushed.
        all.back().claim = [product] {
            Make<shop::ShowNewLevelUpPackageParameter>(product)->SendClaimRewardAtLevel(0);
        };
    }
    return all;
});

}
}
