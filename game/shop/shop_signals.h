#pragma once
#include "engine/core/describe.h"
#include "engine/core/signal.h"

namespace config {
enum class ShopTreastureType : int;
}

// The ways into the shop from other screens, and what it tells them.
namespace shop {
using namespace engine;

ENUM(ShopTabType, Crystal = 0, Soul, Stamina, Special, Pack, Hot, EventToken)
class ShowShopPopupSignal : public Signal<ShopTabType> {};

// TODO(shop): the commands of these two
class ShowShopTreasurePopupSignal : public Signal<config::ShopTreastureType> {};
class BuyStoreProductSignal : public Signal<std::string> {};  // by its id in the store
class OnBuyTreasureSuccessSignal : public Signal<> {};

class OnBuyPiggyBankSuccessSignal : public Signal<> {};
class OnBuySpecialItemSuccessSignal : public Signal<> {};

}
