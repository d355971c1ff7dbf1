/*
 * Turns four tables of the shop into sales: treasure cards, the vendor's goods, piggy banks and
 * the flash sale. Each list reads its table when it is called, not when the program starts, and
 * writes down the price and goods that the table promises next to a closure that sends the
 * purchase signal. The closures hold the product by value, so they can run long after the list was
 * made. Where a purchase depends on the hero's state, as with vendor and banks, the closure sets
 * that state just before it buys.
 */
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/config/shop/piggy_bank_config.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/card_signals.h"
#include "game/player_data/user_data_utils.h"
#include "game/shop/sales/flash_sale.h"
#include "game/shop/sales/sale_signals.h"
#include "game/shop/shop_utils.h"
#include "game/shop/vendor/vendor_goods.h"
#include "game/shop/vendor/vendor_signals.h"
#include "tests/soak/sales.h"

namespace soak {
namespace {

using app::SignalManager;
using config::ShopTreasureType;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::ItemType;
using player_data::UserDataUtils;
using shop::PiggyBankType;

const SaleList cards("cards", [] {
    std::vector<Sale> all;
    for (auto& product : config::GetConfig<config::ShopConfig>()->GetListShopTreasureProductInfos()) {
        const auto category = product->GetCategory();
        // A category other than PET or RUNE counts as equipment.
        const ItemType kind = category == ShopTreasureType::PET    ? ItemType::RandomPet
                              : category == ShopTreasureType::RUNE ? ItemType::RandomRune
                                                                   : ItemType::RandomEquipment;
        // The comparison adds one card when there is a bonus: a quantity of 10 with a bonus must
        // bring 11.
        all.push_back({.name = "cards " + ToText(product->productId),
                       .currency = shop::ShopUtils::GetCurrency(product->currency),
                       .price = product->price,
                       .goods = {Make<ItemInfo>(kind, 0, product->quantity + (product->bonusId > 0))},
                       .buy = [product] { SignalManager::Get<shop::BuyTreasureSignal>()->Dispatch(product); }});
    }
    return all;
});

// What takes several videos is bought with the last one.
const SaleList vendor("vendor", [] {
    std::vector<Sale> all;
    auto hero = CurrentHero();
    auto table = config::GetConfig<config::ShopVendorConfig>();
    for (auto& product : table->GetListShopVendorProductInfos(UserDataUtils::GetCharacterLevel(*hero))) {
        auto offer = Make<shop::ShopVendorItemData>();
        offer->productId = product->productId;
        // Rolled once, and the same item goes into the offer and into the expected goods. A second
        // roll could give another item and make a right sale look wrong.
        offer->ItemInfo = shop::VendorGoods::Roll(*product, *hero);
        const auto currency = shop::ShopUtils::GetCurrency(product->currency);
        const bool isVideo = currency == shop::Currency::VideoPoint;
        // With a price of 3 videos, 2 are put down as already invested, and the sale is expected
        // to cost 1.
        if (isVideo) offer->invest = int(product->price) - 1;
        all.push_back({.name = "vendor's " + ToText(product->productId),
                       .currency = currency,
                       .price = isVideo ? 1 : product->price,
                       .goods = {offer->ItemInfo},
                       .buy = [hero, offer] {
                           // The vendor's stock is replaced at the moment of buying, so each sale
                           // finds its own offer there, whatever was sold before.
                           hero->GetShopVendorData()->ItemDatas = {offer};
                           SignalManager::Get<shop::BuyShopVendorItemSignal>()->Dispatch(offer);
                       }});
    }
    return all;
});

const SaleList banks("banks", [] {
    std::vector<Sale> all;
    auto table = config::GetConfig<config::PiggyBankConfig>();
    for (auto type : EnumMembers<PiggyBankType>())
        for (int count = 0; auto level = table->GetPiggyBankItem(type, count); ++count) {
            auto breakFullOne = [type, level, count] {
                auto bank = CurrentHero()->GetPiggyBankData(type);
                // Brings the bank to this level and fills it to the brim, so that breaking it must
                // yield the level's max.
                bank->purchasedCount = count;
                bank->Restart(level->max);
                SignalManager::Get<shop::BuyPiggyBankSignal>()->Dispatch(type);
            };
            const auto kind = type == PiggyBankType::SOUL ? ItemType::Soul : ItemType::Crystal;
            all.push_back({.name = ToText(type) + " bank " + ToText(level->lv),
                           .price = level->price,
                           .goods = {Make<ItemInfo>(kind, level->max, 1)},
                           .buy = breakFullOne});
        }
    return all;
});

const SaleList flashSale("flash sale", [] {
    std::vector<Sale> all;
    for (auto& item : shop::FlashSaleEventUtilities::GetConfig()->GetAllItemInfos())
        all.push_back({.name = "flash sale " + ToText(item->productId),
                       .price = item->price,
                       .goods = {item->GetItemInfo()},
                       .buy = [item] { SignalManager::Get<shop::BuyFlashSaleItemSignal>()->Dispatch(item); }});
    return all;
});

}
}
