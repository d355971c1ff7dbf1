#include "game/shop/shop_signals.h"
#include "game/app/feature.h"
#include "game/config/shop/shop_config.h"

namespace shop {

DefaultBundlePackageThreeProductParameter::DefaultBundlePackageThreeProductParameter(Products products,
                                                                                     std::string category,
                                                                                     Callback<> onClose,
                                                                                     ItemLocationId itemLocationId)
    : bundlePackageProductInfos(std::move(products)),
      category(std::move(category)),
      onClose(std::move(onClose)),
      itemLocationId(itemLocationId) {}

static void BindShopSignals(Context& context) {
    context.injectionBinder->BindSingle<OnBuyBundlePackageSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuyDoubleExppackageSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuyFirstTopUpPackageSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuyPiggyBankSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuySpecialItemSuccessSignal>().CrossContext();
    // TODO(shop): bind these two to the commands that show their popups instead
    context.injectionBinder->BindSingle<ShowShopPopupSignal>().CrossContext();
    context.injectionBinder->BindSingle<ShowBundlePackageAllProductPopupSignal>().CrossContext();
}
static const app::Feature feature("shop signals", BindShopSignals);

}
