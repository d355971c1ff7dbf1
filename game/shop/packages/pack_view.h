#pragma once
#include "engine/ui/lists.h"
#include "game/config/shop/shop_products.h"
#include "game/ui_services/popup.h"

namespace shop {
using namespace engine;

// What a card says of one product beyond its name, picture and price.
struct Pack {
    Ref<config::IProductInfo> product;
    std::string rewards;    // a line each
    std::string available;  // how often it can still be bought; empty hides the line
    Callback<> onBuy;
    std::string banner;      // across its picture; empty hides it
    bool isDoubled = false;  // while packages hold twice as much
};

// A product that is bought with real money, as a card (GUIPrefabs/Shop/BasePackView).
class BasePackView : public View {
    RECORD(BasePackView, View)
    FIELD(Ref<Label>, lb_reward);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Label>, lb_priceBase);  // struck through
    FIELD(Ref<Label>, lb_available);
    FIELD(Ref<Label>, lb_sale);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, btn_buy);
    FIELD(Ref<GameObject>, wg_sale);
    FIELD(Ref<GameObject>, wg_x2);
    FIELD(Ref<Label>, lb_banner);
    FIELD(Ref<GameObject>, wg_banner);

    void Show(const Pack& pack);
    void Hide() { gameObject->SetActive(false); }
    void DisplayView(const config::IProductInfo& product, const std::string& rewards);

protected:
    void OnCreate() override;

private:
    void Buy();
    Callback<> onBuy;
};

// Up to three products side by side under a heading. A popup of that kind only says which:
//     class DoubleExpPackageCategoryPopup : public PackListPopup {
//         RECORD(DoubleExpPackageCategoryPopup, PackListPopup)
//         void Show() { ShowPacks(LocalizationText::GetString("DOUBLE_EXP_PACKAGE_TITLE"), packs); } };
// Its template uses GUIPrefabs/Shop/PackListPopup.
class PackListPopup : public ui_services::BasePopup {
    RECORD(PackListPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Table>, table);

    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void ShowPacks(const std::string& title, const std::vector<Pack>& packs);

private:
    std::vector<Ref<BasePackView>> itemViews;
};

void SendViewOfPackage(const std::string& name);  // notes that the shop or the main screen has shown it

}
