/*
 * Turns the shop's plain resources and its subscriptions into sales. Crystals, souls, stamina,
 * keys and boost items go through SaleOf, which needs the item type and the amount, since each
 * product keeps its amount in a field of its own. Subscriptions are put together by hand, because
 * their goods come from a reward table and wait for a button.
 */
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/shop_signals.h"
#include "game/shop/shop_utils.h"
#include "game/shop/subscriptions/subscriptions.h"
#include "tests/runner/hands.h"
#include "tests/soak/sales.h"

namespace soak {
namespace {

using player_data::ItemInfo;
using player_data::ItemType;

// The bonus is part of the same item: an amount of 500 with a bonus of 50 must bring 550.
template <class BuySignal, class Product>
Sale SaleOf(const Ref<Product>& product, ItemType type, int amount) {
    return {.name = ToText(type) + " " + ToText(product->productId),
            .currency = shop::ShopUtils::GetCurrency(product->currency),
            .price = product->price,
            .goods = {Make<ItemInfo>(type, amount + product->bonus, 1)},
            .buy = [product] { app::SignalManager::Get<BuySignal>()->Dispatch(product); }};
}

// The enum's number is the index, so the entries have to stand in the order of BoostItemType, and
// a new member there needs an entry here.
ItemType TypeOf(items::BoostItemType type) {
    constexpr ItemType types[] = {ItemType::CommonHpPotion, ItemType::ExpTicket, ItemType::SoulTicket,
                                  ItemType::AutoTicket};
    return types[std::size_t(type)];
}

const SaleList resources("resources", [] {
    std::vector<Sale> all;
    auto& shop = *config::GetConfig<config::ShopConfig>();
    for (auto& product : shop.GetListShopCrystalProductInfos())
        all.push_back(SaleOf<shop::BuyCrystalSignal>(product, ItemType::Crystal, product->crystal));
    for (auto& product : shop.GetListShopSoulProductInfos())
        all.push_back(SaleOf<shop::BuySoulSignal>(product, ItemType::Soul, product->soul));
    for (auto& product : shop.GetListShopStaminaProductInfos()) {
        // Stamina and arena keys share one table and one signal; the product's type decides which
        // item is expected.
        const bool isKey = product->StaminaType() == config::StaminaType::Arena;
        all.push_back(
            SaleOf<shop::BuyStaminaSignal>(product, isKey ? ItemType::ArenaKey : ItemType::Stamina, product->stamina));
    }
    for (auto& product : shop.GetListShopSpecialProductInfos())
        all.push_back(
            SaleOf<shop::BuySpecialItemSignal>(product, TypeOf(product->GetBoostItemType()), product->quantity));
    return all;
});

// What comes with the purchase
const SaleList subscriptions("subscriptions", [] {
    std::vector<Sale> all;
    auto table = config::GetConfig<config::ShopNewSubscribePackageConfig>();
    for (auto& product : table->GetProductInfos()) {
        Sale sale{.name = "subscription " + ToText(product->productId), .price = product->price};
        // Video tickets are not among the goods that the sale is checked for.
        for (auto& item : table->GetRewardInfo(product->productId, 0))
            if (item->type != ItemType::VideoTicket) sale.goods.push_back(item);
        sale.buy = [product] { app::SignalManager::Get<shop::BuySubscriptionPackageSignal>()->Dispatch(product); };
        // Taps the first cell of the list, so the popup has to be open when this is called.
        sale.claim = [] { runner::Tap(runner::Touchable("SubscribePackagePopup/List/Cells/Cell0/Claim")); };
        all.push_back(sale);
    }
    return all;
});

}
}
