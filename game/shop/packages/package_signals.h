#pragma once
#include "engine/ui/widgets.h"
#include "game/config/shop/shop_products.h"
#include "game/doors/popup_notify.h"

namespace config {
class DoubleExpPackageProductInfo;
class FirstTimePurchaseProductInfo;
class NewLevelUpPackageProductInfo;
}
namespace services {
enum class ItemLocationId : int;
}

// The ways to the packages that are bought with real money.
namespace shop {
using namespace engine;
using services::ItemLocationId;

// ---- One package on a screen of its own

// What the screen shows and where its buttons lead. The queue's actions run when the player closes it.
class AbsShowPackageInfoParameter : public Object, public items::ShowPopupNotifyParameter {
public:
    virtual void OnShow() = 0;  // just before the popup shows
    virtual player_data::ItemList ItemInfos() = 0;
    virtual Ref<config::IProductInfo> ProductInfo() = 0;
    virtual std::string TextAvailable() = 0;
    virtual void ClickBuy() = 0;    // while buying is enabled
    virtual bool EnableNext() = 0;  // there are other packages to page to
    virtual void ClickNext() = 0;
    virtual void ClickPrevious() = 0;
    virtual std::string Title() = 0;
    virtual bool EnableShowIcon() = 0;
    virtual int IconHeight() = 0;
    virtual int IconPositionY() = 0;
    virtual std::string IconName() = 0;
    virtual bool EnableBuy() = 0;
    virtual bool IsLimitedByTime() = 0;
    virtual Date GetStartTime() = 0;
    virtual Date GetEndTime() = 0;
};
class ShowBundlePackageOneProductPopupSignal : public Signal<Ref<AbsShowPackageInfoParameter>> {};
class ShowAncientEquipmentPackagePopupSignal : public Signal<Ref<AbsShowPackageInfoParameter>> {};

// ---- Up to three bundles side by side

class AbsShowPackageThreeProductParameter : public Object {
public:
    using Products = std::vector<Ref<config::BundlePackageProductInfo>>;
    virtual void Close() = 0;  // after the popup has been hidden
    virtual Products BundlePackageProductInfos() = 0;
    virtual std::string Category() = 0;
    virtual ItemLocationId ShownFrom() = 0;  // what comes by itself can be put off
    virtual bool EnableNext() = 0;           // there are other groups to page to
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

// ---- Offers of the main screen. The last three list all packs of a family.

class ShowFirstTimePurchasePopupSignal : public Signal<> {};
class ShowDoubleExpPackagePopupSignal : public Signal<> {};
class ShowAllAncientPackageSignal : public Signal<> {};
class ShowAllPetSignal : public Signal<> {};
class ShowAllRunePackageSignal : public Signal<> {};

// ---- The cards of the shop's tabs for packages and hot deals

std::string PackCardTitle(const std::string& nameKey);

class AbsCardViewParameter : public Object {
public:
    virtual std::string Title() = 0;
    virtual std::string Icon() = 0;  // of the atlas "ShopIcon"
    virtual void OnClick(const Ref<GameObject>& button) = 0;
    virtual void OnCustomizeIcon(const Ref<Sprite>&) {}  // once it has the usual size
};

class DoubleExpPackageCardViewParameter : public AbsCardViewParameter {
public:
    std::string Title() override;
    std::string Icon() override { return "icon_doubleExpPackage3"; }
    void OnClick(const Ref<GameObject>& button) override;
};

// ---- Buying. The first of each kind asks the store, whose answer is delivered by the second; the third tells of it.

class BuyBundlePackageSignal : public Signal<Ref<config::BundlePackageProductInfo>> {};
class BuyBundlePackageSuccessSignal : public Signal<Ref<config::BundlePackageProductInfo>> {};
class OnBuyBundlePackageSuccessSignal : public Signal<Ref<config::BundlePackageProductInfo>> {};
class BuyBundlePackageFailureSignal : public Signal<std::string> {};  // with the reason

class BuyFirstTopUpPackageSignal : public Signal<Ref<config::FirstTimePurchaseProductInfo>> {};
class BuyFirstTopUpPackageSuccessSignal : public Signal<Ref<config::FirstTimePurchaseProductInfo>> {};
class OnBuyFirstTopUpPackageSuccessSignal : public Signal<Ref<config::FirstTimePurchaseProductInfo>> {};

class BuyLevelUpPackageSignal : public Signal<Ref<config::NewLevelUpPackageProductInfo>> {};
class BuyLevelUpPackageSuccessSignal : public Signal<Ref<config::NewLevelUpPackageProductInfo>> {};
class OnBuyLevelUpPackageSuccessSignal : public Signal<> {};

class BuyDoubleExpPackageSignal : public Signal<Ref<config::DoubleExpPackageProductInfo>> {};

}
