#pragma once
#include "game/doors/shop_signals.h"
#include "game/shop/shop_shelf.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace shop {

class ShopTabView : public ui_services::AbsTabView<ShopTabType> {
    RECORD(ShopTabView, ui_services::TabView)
    std::string GetTabName(ShopTabType tab) override;
    void Select() override;  // notes it on the device, too
};

// The tabs of what the game itself holds.
class ShopResourceContainer : public AbsShopContainer {
    RECORD(ShopResourceContainer, AbsShopContainer)
protected:
    void OnShow() override;
};

// The bundles that are marked as hot.
class ShopTabHotContainer : public AbsShopContainer {
    RECORD(ShopTabHotContainer, AbsShopContainer)
protected:
    void OnShow() override;
};

// The shop for resources, packages and deals. Every container below it is a tab.
class ShopPopup : public ui_services::BasePopup {
    RECORD(ShopPopup, ui_services::BasePopup)
    FIELD(std::vector<Ref<ShopTabView>>, ShopTabViews);  // in the order of ShopTabType
    FIELD(Ref<GameObject>, resourcesContainer);

    void Show(ShopTabType tab);
    void OnSelectTab(ShopTabType tab);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void ClickTab(ShopTabType tab);
    std::vector<Ref<AbsShopContainer>> containers;
    std::optional<ShopTabType> shown;
};

}
