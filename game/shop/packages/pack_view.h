#pragma once
#include "engine/ui/lists.h"
#include "game/config/shop/shop_products.h"
#include "game/records/item_info.h"
#include "game/ui_services/popup.h"

namespace lobby {
class CharacterLevelUpRewardView;
}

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
    bool isSoldOut = false;
    bool showsBasePrice = true;  // while it is on sale
};

void ShowSoldOut(const Ref<GameObject>& button, bool isSoldOut);  // it looks closed, but a tap still tells why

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

// ---- Packages that pay by and by

struct PackageRow {
    std::string tip;  // when it is due
    player_data::ItemList rewards;
    bool canClaim = false, isClaimed = false;
    Callback<> onClaim;
};

// GUIPrefabs/Shop/PackageRowView
class PackageRowView : public Component {
    RECORD(PackageRowView, Component)
    FIELD(Ref<Label>, lb_tip);
    FIELD(std::vector<Ref<lobby::CharacterLevelUpRewardView>>, RewardViews);
    FIELD(Ref<GameObject>, btn_claim);
    FIELD(Ref<GameObject>, wg_claimed);

    void Show(const PackageRow& row);

protected:
    void OnCreate() override;

private:
    void Claim();
    Callback<> onClaim;
};

// What a package has paid and will pay. Its template uses GUIPrefabs/Shop/PackageRowsPopup.
class PackageRowsPopup : public ui_services::BasePopup {
    RECORD(PackageRowsPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_sale);
    FIELD(Ref<GameObject>, wg_sale);
    FIELD(Ref<ListView>, rows);
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void ShowRows(const config::IProductInfo& product, const std::vector<PackageRow>& wanted);
    void UpdateRows(const std::vector<PackageRow>& wanted);  // keeps its place

private:
    void Fill(Ref<GameObject> cell, int index);
    std::vector<PackageRow> shown;
};

// ---- Packages on offer

// Up to three products side by side under a heading. A popup of that kind only says which:
//     class DoubleExpPackageCategoryPopup : public PackListPopup {
//         RECORD(DoubleExpPackageCategoryPopup, PackListPopup)
//         void Show() { ShowPacks(LocalizationText::GetString("DOUBLE_EXP_PACKAGE_TITLE"), packs); } };
// Its template uses GUIPrefabs/Shop/PackListPopup.
class PackListPopup : public ui_services::BasePopup {
    RECORD(PackListPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Widget>, frame);  // as wide as its packs need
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
