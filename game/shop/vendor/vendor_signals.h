#pragma once
#include "engine/core/signal.h"
#include "game/records/bought_data.h"

// The vendor's few goods, which change every few hours.
namespace shop {

ENUM(ShopVendorTabType, Vendor = 0, Merchant)  // the merchant has the flash sale
class ShowShopVendorPopupSignal : public Signal<ShopVendorTabType> {};
class ShowShopVendorRefreshConfirmPopupSignal : public Signal<> {};

class BuyShopVendorItemSignal : public Signal<Ref<ShopVendorItemData>> {};
class OnBuyShopVendorItemSuccessSignal : public Signal<> {};  // also for one of several payments

class RefreshShopVendorSignal : public Signal<> {};  // once it has been paid
class OnRefreshShopVendorSuccessSignal : public Signal<> {};

}
