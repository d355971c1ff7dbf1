#include "game/shop/packages/package_signals.h"
#include "game/app/feature.h"

namespace shop {

DefaultBundlePackageThreeProductParameter::DefaultBundlePackageThreeProductParameter(Products products,
                                                                                     std::string category,
                                                                                     Callback<> onClose,
                                                                                     ItemLocationId itemLocationId)
    : bundlePackageProductInfos(std::move(products)),
      category(std::move(category)),
      onClose(std::move(onClose)),
      itemLocationId(itemLocationId) {}

static void BindPackageSignals(Context& context) {
    context.injectionBinder->BindSingle<OnBuyBundlePackageSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuyDoubleExppackageSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuyFirstTopUpPackageSuccessSignal>().CrossContext();
    // TODO(shop): bind it to the command that shows its popup instead
    context.injectionBinder->BindSingle<ShowBundlePackageAllProductPopupSignal>().CrossContext();
}
static const app::Feature feature("package signals", BindPackageSignals);

}
