/*
 * Sells war tokens for real money in a tab of the shop. The container draws one card for each
 * configured product, a tap on a card sends BuyEventTokenSignal, and the command checks the event
 * again before it hands the product to the store. What the store delivers goes through the tokens
 * table, which finds the product by its store id, grants it and announces the success. Cards and
 * store goods take their titles from the same function.
 */
#include "game/live/war/event_shop.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/shop/payment_service.h"
#include "game/shop/resource_products.h"
#include "game/shop/shop_shelf.h"
#include "game/shop/shop_utils.h"
#include "game/shop/store_products.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace live {
namespace {

using app::LocalizationText;
using app::SignalManager;
using config::EventShopTokenProductInfo;
using ui_services::Utils::NumberQuantityFormat;

std::string Title(const EventShopTokenProductInfo& product) {
    return LocalizationText::Format("SHOP_WAR_TOKEN_TITLE_FORMAT", NumberQuantityFormat(product.token));
}

// Turns a store id into goods. An id that the event shop's config does not know gives an empty
// optional, so no goods are made for it here.
const shop::StoreProducts tokens(shop::StoreFamily::EventToken,
                                 [](const std::string& id) -> std::optional<shop::StoreGoods> {
                                     auto product = EventShopUtils::GetConfig()->FindTokenProductBySku(id);
                                     if (!product) return {};
                                     // Runs later than the lookup, so it keeps its own handle on
                                     // the product instead of searching the config again.
                                     const auto deliver = [product] {
                                         shop::GrantBought(player_data::ItemType::WarToken, product->token,
                                                           product->bonus,
                                                           player_data::RewardReason::EventTokenProduct);
                                         // Sent after the grant, so whoever listens already finds
                                         // the new tokens on the hero.
                                         SignalManager::Get<OnBuyEventTokenSuccessSignal>()->Dispatch();
                                     };
                                     shop::StoreGoods goods(*product, deliver);
                                     goods.title = Title(*product);
                                     return goods;
                                 });

class EventShopTokenContainer : public shop::AbsShopContainer {
    RECORD(EventShopTokenContainer, shop::AbsShopContainer)
    void OnShow() override {
        std::vector<shop::ShopCard> cards;
        // Outside the event the list stays empty and is still passed to ShowCards, so the tab
        // shows no products instead of old ones.
        if (EventShopUtils::IsEventAvailable())
            for (auto& product : EventShopUtils::GetConfig()->GetListShopTokenProductInfos())
                cards.push_back(CardOf(product));
        ShowCards<shop::ShopCardView>(cards);
    }

    static shop::ShopCard CardOf(const Ref<EventShopTokenProductInfo>& product) {
        shop::ShopCard card;
        card.title = Title(*product);
        card.icon = product->icon;
        card.cost = shop::ShopUtils::GetPriceLocalize(*product).sale;
        // The bonus text is set for a positive bonus only; a product with 0 keeps the card's
        // default.
        if (product->bonus > 0)
            card.bonus = LocalizationText::Format("SHOP_RESOURCES_BONUS_FORMAT", NumberQuantityFormat(product->bonus));
        // The card carries the product itself, so the command receives it through the signal and
        // needs no lookup.
        card.onBuy = [product] { SignalManager::Get<BuyEventTokenSignal>()->Dispatch(product); };
        return card;
    }
};
const Registered<EventShopTokenContainer> container;

// Its tab may still be open when tokens bring nothing any more.
class BuyEventTokenCmd : public Command {
    Inject<EventShopTokenProductInfo> product;
    void Execute() override {
        // Checked at the moment of buying, because the cards were made when the tab was shown and
        // the event may have ended since.
        if (EventShopUtils::IsEventAvailable()) return shop::BuyInStore(**product);
        ui_services::Refuse("SHOP_EMPTY");
    }
};

void BindEventShop(Context& context) { context.commandBinder->Bind<BuyEventTokenSignal>().To<BuyEventTokenCmd>(); }
const app::Feature feature("event shop", BindEventShop);

}
}
