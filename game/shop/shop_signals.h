#pragma once
#include "engine/core/describe.h"
#include "engine/core/signal.h"

namespace config {
class BundlePackageProductInfo;
class FirstTimePurchaseProductInfo;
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

// Where an offer was met, for analytics.
ENUM(ItemLocationId, CosmeticGallery = 0, MainSceneNotify, MainScene, ShopTabPack, ShopTabHot, ResourceBar)

// The bundles that stand side by side in one offer.
class AbsShowPackageThreeProductParameter : public Object {
public:
    using Products = std::vector<Ref<config::BundlePackageProductInfo>>;
    virtual void Close() = 0;  // after the popup has been hidden
    virtual Products BundlePackageProductInfos() = 0;
    virtual std::string Category() = 0;
    virtual ItemLocationId ShownFrom() = 0;
    virtual bool EnableNext() = 0;  // there are other groups to page to
    virtual void Next() = 0;
    virtual void Previous() = 0;
};

class DefaultBundlePackageThreeProductParameter : public AbsShowPackageThreeProductParameter {
public:
    DefaultBundlePackageThreeProductParameter(Products products, std::string category, Callback<> onClose,
                                              ItemLocationId itemLocationId);
    void Close() override { onClose(); }
    Products BundlePackageProductInfos() override { return bundlePackageProductInfos; }
    std::string Category() override { return category; }
    ItemLocationId ShownFrom() override { return itemLocationId; }
    bool EnableNext() override { return false; }
    void Next() override {}
    void Previous() override {}

private:
    Products bundlePackageProductInfos;
    std::string category;
    Callback<> onClose;
    ItemLocationId itemLocationId;
};

class ShowBundlePackageAllProductPopupSignal : public Signal<Ref<AbsShowPackageThreeProductParameter>> {};
using ShowBundlePackageThreeProductPopupSignal = ShowBundlePackageAllProductPopupSignal;

class OnBuyBundlePackageSuccessSignal : public Signal<Ref<config::BundlePackageProductInfo>> {};
class OnBuyDoubleExppackageSuccessSignal : public Signal<> {};
class OnBuyFirstTopUpPackageSuccessSignal : public Signal<Ref<config::FirstTimePurchaseProductInfo>> {};
class OnBuyPiggyBankSuccessSignal : public Signal<> {};
class OnBuySpecialItemSuccessSignal : public Signal<> {};

}
