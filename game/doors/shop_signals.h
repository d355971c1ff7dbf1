#pragma once
#include "engine/core/describe.h"
#include "engine/core/signal.h"

namespace config {
class ShopCrystalProductInfo;
class ShopSoulProductInfo;
class ShopSpecialProductInfo;
class ShopStaminaProductInfo;
enum class ShopTreasureType : int;
}

// The ways into the shop from other screens, and what it tells them.
namespace shop {
using namespace engine;

ENUM(ShopTabType, Crystal = 0, Soul, Stamina, Special, Pack, Hot, EventToken)
class ShowShopPopupSignal : public Signal<ShopTabType> {};
// The bundles of a category for as long as one of them can be bought, then that tab.
class ShowOffersSignal : public Signal<std::string, ShopTabType> {};

// ---- Resources. Crystals are paid in the store, all else here.
class BuyCrystalSignal : public Signal<Ref<config::ShopCrystalProductInfo>> {};
class BuySoulSignal : public Signal<Ref<config::ShopSoulProductInfo>> {};
class BuyStaminaSignal : public Signal<Ref<config::ShopStaminaProductInfo>> {};  // and arena keys
class BuySpecialItemSignal : public Signal<Ref<config::ShopSpecialProductInfo>> {};

class OnBuyCrystalSuccessSignal : public Signal<> {};
class OnBuySoulSuccessSignal : public Signal<> {};
class OnBuyStaminaSuccessSignal : public Signal<> {};
class OnBuySpecialItemSuccessSignal : public Signal<> {};  // also when potions or tickets came as a reward

class ShowShopTreasurePopupSignal : public Signal<config::ShopTreasureType> {};
class OnBuyTreasureSuccessSignal : public Signal<> {};  // also when gear, pets, runes or powder came as a reward

class OnBuyDoubleExpPackageSuccessSignal : public Signal<> {};

}
