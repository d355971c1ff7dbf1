#pragma once
#include "game/config/shop/shop_config.h"
#include "game/shop/packages/package_signals.h"
#include "game/shop/shop_shelf.h"

namespace shop {

// The card of a bundle; it opens the bundle alone, or all of its category.
class BundleCardViewParameter : public AbsCardViewParameter {
public:
    BundleCardViewParameter(Ref<config::BundlePackageProductInfo> product, ItemLocationId shownAt)
        : _productInfo(std::move(product)), itemLocationId(shownAt) {}
    std::string Title() override;
    std::string Icon() override { return _productInfo->icon; }
    void OnClick(const Ref<GameObject>& button) override;
    void OnCustomizeIcon(const Ref<Sprite>& icon) override;

private:
    Ref<config::BundlePackageProductInfo> _productInfo;
    ItemLocationId itemLocationId;
};

// A card without a price (GUIPrefabs/Shop/ShopPackCardView).
class ShopPackCardView : public AbsShopCardView {
    RECORD(ShopPackCardView, AbsShopCardView)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, btn_purchase);

    void Show(const Ref<AbsCardViewParameter>& shown);

protected:
    void OnCreate() override;

private:
    void Click(Ref<GameObject> button) { parameter->OnClick(button); }
    Ref<AbsCardViewParameter> parameter;
};

// Bundles on sale, by their place in the shop.
std::vector<Ref<config::BundlePackageProductInfo>> BundlesInShopOrder();

// The tab with every package that there is.
class ShopPackContainer : public AbsShopContainer {
    RECORD(ShopPackContainer, AbsShopContainer)
protected:
    void OnShow() override;
};

}
