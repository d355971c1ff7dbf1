#pragma once
#include "game/config/shop/vendor_config.h"
#include "game/records/bought_data.h"

namespace player_data {
class MainCharacterData;
}

namespace shop {

// What the vendor offers a hero. An offer keeps only the id of its product, whose price and amount follow his level.
struct VendorGoods {
    using Hero = player_data::MainCharacterData;
    static constexpr int mostOffers = 10;

    static void RefreshShopVendorItem(Hero& hero, int time, bool isPaid);  // brings a new set
    static bool RefreshWhenDue(Hero& hero);  // also after a level-up that brings other goods; answers whether it did
    static Ref<player_data::ItemInfo> Roll(const config::ShopVendorProductInfo& product, const Hero& hero);

    static Ref<config::ShopVendorProductInfo> ProductOf(const ShopVendorItemData& offer, const Hero& hero);  // or none
    static std::vector<Ref<ShopVendorItemData>> Offers(Hero& hero);  // those that can be shown

    static int SecondsLeft(Hero& hero);  // to the next set; below 0 once that is due
    static int PaidRefreshesLeft(Hero& hero);
};

}
