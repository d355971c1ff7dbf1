#pragma once
#include "game/config/shop/shop_config.h"
#include "game/shop/packages/package_signals.h"

namespace shop {

// A bundle on the screen for one package. Next and previous lead through all bundles that are sold alone.
class ShowBundlePackageInfoParameter : public AbsShowPackageInfoParameter {
public:
    using Bundle = Ref<config::BundlePackageProductInfo>;
    ShowBundlePackageInfoParameter(Bundle product, std::string category, ItemLocationId shownFrom,
                                   Callback<> onContinueQueue = {}, Callback<> onBreakQueue = {});

    void OnShow() override;
    player_data::ItemList ItemInfos() override;
    Ref<config::IProductInfo> ProductInfo() override { return productInfo; }
    std::string TextAvailable() override;
    void ClickBuy() override;
    bool EnableNext() override { return allPack.size() > 1; }
    void ClickNext() override { Browse(curIndex + 1); }
    void ClickPrevious() override { Browse(curIndex - 1); }
    std::string Title() override;
    bool EnableShowIcon() override { return productInfo->showIconInDetailPopup; }
    int IconHeight() override { return productInfo->heightDetail; }
    int IconPositionY() override { return productInfo->positionYDetail; }
    std::string IconName() override;
    bool EnableBuy() override { return productInfo->enableBuy; }
    bool IsLimitedByTime() override { return productInfo->HasSaleWindow(); }
    Date GetStartTime() override { return productInfo->GetStartTime(); }
    Date GetEndTime() override { return productInfo->GetEndTime(); }
    ItemLocationId ShownFrom() const { return shownFrom; }

    config::ShopConfig::Bundles allPack;  // what is browsed; a list of packs puts its own here

private:
    void Browse(int index);

    Bundle productInfo;
    std::string category;
    ItemLocationId shownFrom;
    int curIndex = 0;
};

std::string PictureOfPackage(const std::string& icon);       // one with words in it has a name in each language
bool IsAncientPackage(const config::IProductInfo& product);  // which has a screen of its own

}
