#pragma once
#include "engine/core/signal.h"
#include "game/records/bought_data.h"

namespace config {
class FlashSaleItemInfo;
class PiggyBankItem;
}

// Piggy banks and the flash sale. The first Buy signal of each asks the store, whose answer the second delivers.
namespace shop {

class ShowPiggyBankPopupSignal : public Signal<PiggyBankType> {};
class BuyPiggyBankSignal : public Signal<PiggyBankType> {};
class OnBuyPiggyBankSuccessSignal : public Signal<> {};

class ShowFlashSaleEventPopupSignal : public Signal<Callback<>> {};  // the action runs when its screen closes
class BuyFlashSaleItemSignal : public Signal<Ref<config::FlashSaleItemInfo>> {};
class UpdateFlashSaleUISignal : public Signal<> {};

}
