/*
 * Lists the war token products as cash sales, each expected to bring tokens and bonus together.
 */
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/live/war/event_shop.h"
#include "tests/soak/sales.h"

namespace soak {
namespace {

using namespace player_data;

const SaleList warTokens("war tokens", [] {
    std::vector<Sale> all;
    // Tokens and bonus arrive as one item: 100 tokens with a bonus of 20 must bring 120.
    for (auto& product : live::EventShopUtils::GetConfig()->GetListShopTokenProductInfos())
        all.push_back({.name = "war tokens " + ToText(product->productId),
                       .currency = shop::Currency::Cash,
                       .price = product->price,
                       .goods = {Make<ItemInfo>(ItemType::WarToken, product->token + product->bonus, 1)},
                       .buy = [product] { app::SignalManager::Get<live::BuyEventTokenSignal>()->Dispatch(product); }});
    return all;
});

}
}
