#pragma once
#include "engine/core/signal.h"
#include "game/records/item_info.h"

namespace config {
class ShopTreasureProductInfo;
}

// Treasure cards: bought in the card shop, and shown whenever something random was won.
namespace shop {
using namespace engine;

// Pays a draw, grants its cards and shows them.
class BuyTreasureSignal : public Signal<Ref<config::ShopTreasureProductInfo>> {};

struct ShowShopTreasureChestFxParameter {
    player_data::ItemList ItemInfos;  // one to eleven of equipment, runes or pets, granted already
    Callback<> OnFinish;
    bool DisableWhenFinish = true;                          // else it stays for the next cards
    Ref<config::ShopTreasureProductInfo> ProductInfo = {};  // can be bought again from there; none for a reward
};
class ShowShopTreasureChestFxPopupSignal : public Signal<ShowShopTreasureChestFxParameter> {};

}
