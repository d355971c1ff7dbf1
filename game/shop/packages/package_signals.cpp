/*
 * Stores what the popup for bundles side by side will ask for; the arguments are taken by value
 * and moved into the members, so the parameter doesn't depend on the caller's variables.
 */
#include "game/shop/packages/package_signals.h"

namespace shop {

DefaultBundlePackageThreeProductParameter::DefaultBundlePackageThreeProductParameter(Products products,
                                                                                     std::string category,
                                                                                     Callback<> onClose,
                                                                                     ItemLocationId itemLocationId)
    : bundlePackageProductInfos(std::move(products)),
      category(std::move(category)),
      onClose(std::move(onClose)),
      itemLocationId(itemLocationId) {}

}
