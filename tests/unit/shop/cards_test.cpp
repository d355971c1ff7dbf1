/*
 * Checks the shop's goods against the game's real configuration: treasure cards, the vendor and
 * the flash sale. The fixture buys by sending the purchase signal and catches the signal that
 * would open the popup with the cards, so a test sees what a purchase brought. Other tests read
 * the tables directly and compare prices, weights and gear. Much here is drawn by chance, so those
 * tests rely on a saved seed, an average or many repetitions.
 */
#include "game/config/items/drop_tables.h"
#include "game/config/items/equipment_formulas.h"
#include "game/config/shop/flash_sale_config.h"
#include "game/config/shop/shop_config.h"
#include "game/config/shop/vendor_config.h"
#include "game/doors/card_signals.h"
#include "game/player_data/save_controller.h"
#include "game/records/bought_data.h"
#include "game/records/items/crafting_data.h"
#include "game/shop/cards/card_view.h"
#include "game/shop/sales/flash_sale.h"
#include "game/shop/shop_utils.h"
#include "game/shop/vendor/vendor_goods.h"
#include "tests/unit/bag/smithy.h"

using namespace shop;
using namespace engine;
using config::ShopConfig;
using config::ShopTreasureSubTabType;

namespace {

struct TreasureCards : Smithy {
    using Shown = std::vector<std::string>;
    TreasureCards() {
        for (auto* feature : {"rewards", "treasure purchase"}) app::Feature::Bind(feature, *Context::Root());
        // Stands in for the popup and keeps the cards meant for it. A refused purchase sends no
        // such signal and so leaves the list as it was.
        app::SignalManager::Get<ShowShopTreasureChestFxPopupSignal>()->Add(
            [this](ShowShopTreasureChestFxParameter parameter) { shown = parameter.ItemInfos; });
        hero->timeCreateCharacter = 1000;
        app::Service::Set<player_data::SaveAndLoadDataController>(Make<player_data::SaveAndLoadDataController>());
    }
    // Buys one product with a full purse and returns its cards as JSON, so that two draws can be
    // compared as plain lists. The old cards are cleared first, or a purchase that brings nothing
    // would seem to bring the last ones again. A price must not exceed the 10'000 crystals given
    // here.
    Shown Draw(const Ref<config::ShopTreasureProductInfo>& product) {
        shown.clear();
        hero->crystal = 10'000;
        Dispatch<BuyTreasureSignal>(product);
        EXPECT_EQ(hero->crystal, 10'000 - int(product->price));
        Shown texts;
        for (auto& item : shown) {
            if (item->EquipmentConfigId) item->EquipmentConfigId->visualId = 0;  // looks follow no seed
            texts.push_back(json::From(*item));
        }
        return texts;
    }
    // The average selling price of 200 pieces made from one row of the gear table. It is an
    // estimate and differs a little between calls, so compare it with some margin.
    double WorthOf(int row) const {
        const int rolls = 200;
        double sum = 0;
        for (int roll = 0; roll < rolls; ++roll)
            sum += items::EquipmentTools::GetEquipmentSellPriceBeforeDivide(*generator->Generate(row), 0, 0);
        return sum / rolls;
    }
    player_data::ItemList shown;
};

const auto& Products() { return config::GetConfig<ShopConfig>()->GetListShopTreasureProductInfos(); }

}

TEST_F(TreasureCards, EveryProductGivesItsCards) {
    std::map<ShopTreasureSubTabType, int> offered;
    for (auto& product : Products()) {
        const auto cards = Draw(product);
        // A bonus adds one card: a product of 10 with a bonus shows 11, which is also the most
        // that is allowed.
        EXPECT_EQ(int(cards.size()), product->quantity + (product->bonusId > 0)) << product->productId;
        EXPECT_LE(cards.size(), 11u);
        ++offered[product->GetSubCategory()];
    }
    // A kind that no product has is created here with a count of 0, so it fails with its name.
    for (auto kind : EnumMembers<ShopTreasureSubTabType>()) EXPECT_GE(offered[kind], 1) << ToText(kind);
}

TEST_F(TreasureCards, TheSaveFixesWhatTheNextPurchaseBrings) {
    const auto pack = Products().at(1);
    // A deep copy, because drawing changes the seeds in place and a mere reference would change
    // with them.
    const auto before = DeepCopy(hero->randomSeedData);
    const auto first = Draw(pack);
    const auto second = Draw(pack);
    EXPECT_NE(first, second);
    hero->randomSeedData = before;
    EXPECT_EQ(Draw(pack), first);

    // After the first draw was repeated, the seeds stand just before the second. A purchase that
    // fails for want of crystals must not move them, or a player could skip cards he doesn't like;
    // so the next paid draw must equal the second.
    hero->crystal = 0;
    shown.clear();
    Dispatch<BuyTreasureSignal>(pack);
    EXPECT_TRUE(shown.empty());
    EXPECT_EQ(Draw(pack), second);
}

TEST_F(TreasureCards, SalesHaveEnoughToDrawFrom) {
    for (int level : {1, 20, 30, 45, 70, 100}) {
        auto& goods = config::GetConfig<config::ShopVendorConfig>()->GetListShopVendorProductInfos(level);
        // Goods without weight can't be drawn, so they don't count towards the ten needed at each
        // level.
        EXPECT_GE(std::ranges::count_if(goods, [](auto& product) { return product->weight > 0; }), 10) << level;
        for (auto& product : goods) {
            product->GetItemType();
            EXPECT_NE(ShopUtils::GetCurrency(product->currency), Currency::Cash);
        }
    }
    const auto sale = config::GetConfig<config::FlashSaleEventConfig>()->GetAllItemInfos();
    EXPECT_GE(std::ranges::count_if(sale, [](auto& item) { return item->rate >= 0.0001; }), 6);
}

TEST_F(TreasureCards, CrystalsBuyOneMakeOfGearAndNoLuckyThrow) {
    auto gear = config::GetConfig<config::JsonRandomEquipmentConfig>();
    for (int level : {1, 20, 30, 45, 60, 70, 100})
        for (auto& product : config::GetConfig<config::ShopVendorConfig>()->GetListShopVendorProductInfos(level)) {
            if (product->GetItemType() != player_data::ItemType::Equipment ||
                ShopUtils::GetCurrency(product->currency) != Currency::Crystal)
                continue;
            auto* row = gear->FindRandomEquipment(product->value);
            ASSERT_TRUE(row) << product->value;
            // The product is 1 only if the row has one grade and one rarity. Two rarities would
            // make it 2, and the same crystals could buy a better or a worse piece.
            EXPECT_EQ(row->grades.size() * row->rarities.size(), 1u) << product->value;
        }
}

// Compares two ways from crystals to gear: straight through treasure cards, or by buying soul from
// the vendor and gear for that soul. Say a crystal buys 5 soul and the best gear is worth 3 for
// each soul, then the detour gives 15 for a crystal; with 10 from the poorest card the limit is
// 20, and it passes.
TEST_F(TreasureCards, TheVendorHasNoGearTwiceAsGoodForTheirPrice) {
    using config::ShopTreasureType, player_data::ItemType;
    const std::set gear{ShopTreasureType::WEAPON, ShopTreasureType::ARMOR, ShopTreasureType::ACCESSORY};
    double least = 1e9;  // for a crystal
    for (auto& card : Products())
        if (gear.contains(card->GetCategory()))
            least = std::min(least, WorthOf(card->baseEquipmentId) * card->quantity / card->price);
    for (int level : {1, 20, 28, 44, 48, 58, 67, 75}) {
        double soulForACrystal = 0, bestForASoul = 0;
        for (auto& good : config::GetConfig<config::ShopVendorConfig>()->GetListShopVendorProductInfos(level)) {
            const auto currency = ShopUtils::GetCurrency(good->currency);
            if (good->GetItemType() == ItemType::Soul && currency == Currency::Crystal)
                soulForACrystal = good->value / good->price;
            if (good->GetItemType() == ItemType::Equipment && currency == Currency::Soul)
                bestForASoul = std::max(bestForASoul, WorthOf(good->value) / good->price);
        }
        // Makes sure that the vendor has both kinds of offer at this level. If one were missing,
        // the product would be 0 and the limit below would hold without having tested anything.
        EXPECT_GT(soulForACrystal * bestForASoul, 0) << level;
        EXPECT_LT(soulForACrystal * bestForASoul, 2 * least) << level;
    }
}

TEST_F(TreasureCards, ACardTellsWhatKindItHides) {
    using player_data::ItemInfo;
    // The runes differ in type alone, so the card's kind must follow from that: a REFORGE_TIER
    // rune hides behind another card than an OFFENSE one.
    auto rune = [](items::RuneType type) { return ItemInfo(Make<items::Rune>(1, 1, type, items::RuneRarity::RARE)); };
    EXPECT_EQ(GetDrawCardType(rune(items::RuneType::REFORGE_TIER)), DrawCardType::ORE_RUNE);
    EXPECT_EQ(GetDrawCardType(rune(items::RuneType::OFFENSE)), DrawCardType::RUNE);
    EXPECT_TRUE(DrawShopBoughtCardView::IsHighQuality(rune(items::RuneType::OFFENSE)));
    // With a single entry in each table, chance has nothing to choose from. The helmet is as RARE
    // as the rune above, yet it doesn't count as high quality.
    ItemInfo helmet(generator->Generate({{items::EquipmentType::HELMET, 100}}, {{items::Rarity::RARE, 100}},
                                        {{items::EquipmentTier::ONE, 100}}, ""));
    EXPECT_EQ(GetDrawCardType(helmet), DrawCardType::HELMET);
    EXPECT_FALSE(DrawShopBoughtCardView::IsHighQuality(helmet));
}

TEST(CardDraw, WhoTapsTwiceToTurnAllOverBuysNothing) {
    Assets::Forget();  // what another test has loaded may have ended with its scene
    const auto popup = Assets::Load<GameObject>("GUIPrefabs/Shop/DrawShopBoughtPopup");
    // Both bounds are measured within the same popup, so they can be compared. The button that
    // buys again must begin to the right of where the first one ends, or a second quick tap in the
    // same place would pay for another draw.
    const Rect turn = Widget::BoundsOf(popup->Find("OpenAll"), popup, false);
    const Rect again = Widget::BoundsOf(popup->Find("Done/Again"), popup, false);
    EXPECT_GT(turn.width, 0);
    EXPECT_GT(again.x, turn.Right());
}

TEST_F(TreasureCards, VendorAndSaleOfferNoExperienceToWhoHasItAll) {
    auto isTicket = [](const player_data::ItemInfo& item) { return item.type == player_data::ItemType::ExpTicket; };
    // Renews both offers 30 times and tells whether a ticket turned up at least once in each. A
    // single renewal would prove little, as the goods are drawn by chance.
    auto setsWithIt = [&] {
        int vendor = 0, sale = 0;
        for (int time = 0; time < 30; ++time) {
            VendorGoods::RefreshShopVendorItem(*hero, time, false);
            vendor += std::ranges::any_of(hero->GetShopVendorData()->ItemDatas,
                                          [&](auto& offer) { return isTicket(*offer->ItemInfo); });
            FlashSaleEventUtilities::Refresh(*hero);
            sale += std::ranges::any_of(FlashSaleEventUtilities::GetFlashSaleItemInfos(*hero),
                                        [&](auto& item) { return isTicket(*item->GetItemInfo()); });
        }
        return std::pair(vendor > 0, sale > 0);
    };
    hero->SetExp(0);
    // Shows that 30 renewals are enough to meet a ticket. Without this, finding none below might
    // be mere luck.
    EXPECT_EQ(setsWithIt(), std::pair(true, true));
    hero->SetExp(player_data::UserDataUtils::GetMaxExpReached(hero->groupId, hero->subId));
    EXPECT_EQ(setsWithIt(), std::pair(false, false));
}
