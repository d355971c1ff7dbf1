/*
 * Backs the popup for a single bundle and lets the player leaf through its neighbours. The
 * constructor picks the list to browse, and OnShow then finds the bundle's place in it, so it has
 * to run before next or previous is clicked. Browsing does not change the parameter on display: it
 * dispatches a new one that takes over the list, the origin and the queue callbacks. OnShow also
 * writes the stamp and the skip mark that the bundle notices read.
 */
#include "game/shop/packages/bundle_parameter.h"
#include "game/analytics/shop_events.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/package_trial.h"

namespace shop {

using app::LocalizationText;
using player_data::PreferenceStore;
using services::ItemLocationIdMethods;

bool IsAncientPackage(const config::IProductInfo& product) { return product.sku.find("ancient") != std::string::npos; }

std::string PictureOfPackage(const std::string& icon) {
    return app::Localization::HasTerm(icon) ? LocalizationText::GetString(icon) : icon;
}

static config::ShopConfig::Bundles BrowsedWith(const config::IProductInfo& product) {
    auto shop = config::GetConfig<config::ShopConfig>();
    return IsAncientPackage(product) ? shop->GetAncientPackageProductInfos()
                                     : shop->GetListBundlePackageProductShowOne();
}

// allPack is declared before productInfo and so is initialised first, while product still holds
// the bundle. Were the two members swapped in the class, BrowsedWith would read a pointer already
// moved from.
ShowBundlePackageInfoParameter::ShowBundlePackageInfoParameter(Bundle product, std::string category,
                                                               ItemLocationId shownFrom, Callback<> onContinueQueue,
                                                               Callback<> onBreakQueue)
    : allPack(BrowsedWith(*product)),
      productInfo(std::move(product)),
      category(std::move(category)),
      shownFrom(shownFrom) {
    this->onContinueQueue = std::move(onContinueQueue);
    this->onBreakQueue = std::move(onBreakQueue);
}

void ShowBundlePackageInfoParameter::OnShow() {
    const auto place = std::ranges::find(allPack, productInfo);
    // A bundle that is not in the list is treated as if it stood first, so next leads to the
    // second entry.
    curIndex = place == allPack.end() ? 0 : int(place - allPack.begin());
    PreferenceStore::SetInt(Format(PreferenceStore::LAST_TIME_SHOW_BUNDLE_PACKAGE_ONE_PRODUCT, category),
                            app::TimeUtils::CurrentTimeInSecond());
    PreferenceStore::SetBool(Format(PreferenceStore::BUNDLE_PACKAGE_ONE_PRODUCT_SKiP_FOR_TODAY, category), true);
    services::SendShopAndIapShowPackageBundle({}, productInfo->goodName, productInfo->GetFinalSku());
    services::SendViewItem(category, ItemLocationIdMethods::StringValue(shownFrom));
}

player_data::ItemList ShowBundlePackageInfoParameter::ItemInfos() { return RewardsOf(*productInfo); }
std::string ShowBundlePackageInfoParameter::TextAvailable() { return shop::TextAvailable(*productInfo); }
void ShowBundlePackageInfoParameter::ClickBuy() { BuyWithinLimit(productInfo); }
std::string ShowBundlePackageInfoParameter::Title() { return LocalizationText::GetString(productInfo->name); }
std::string ShowBundlePackageInfoParameter::IconName() { return PictureOfPackage(productInfo->icon); }

void ShowBundlePackageInfoParameter::Browse(int index) {
    const int count = int(allPack.size());
    if (count == 0) return;
    app::Service::Get<PackagePlayTestData>()->IsTestBtnClicked = false;
    // Adding count before the remainder wraps both ends: with 5 bundles, -1 becomes 4 and 5
    // becomes 0. An empty list has returned above, as the remainder by 0 is undefined.
    auto product = allPack[std::size_t((index + count) % count)];
    const std::string name = product->category.empty() ? "" : product->category.front();
    auto row = config::GetConfig<config::ShopConfig>()->GetBundlePackageCategoryInfo(name);
    auto shown = Make<ShowBundlePackageInfoParameter>(product, row->category, shownFrom, onContinueQueue, onBreakQueue);
    // The constructor has filled in a list by the product's kind; this restores the one being
    // browsed, which may have been set from outside.
    shown->allPack = allPack;
    app::SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Dispatch(shown);
}

}
