#pragma once
#include "game/shop/packages/package_preview.h"
#include "game/ui_services/popup.h"

// The screens for one package.
namespace shop {

class PackageInfoPopup : public ui_services::BasePopup {
    RECORD(PackageInfoPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Label>, lb_priceBase);
    FIELD(Ref<Label>, lb_available);
    FIELD(Ref<Label>, lb_sale);
    FIELD(Ref<Sprite>, icon_name_text);  // the package's own picture
    FIELD(Ref<Label>, buttonText);
    FIELD(Ref<GameObject>, wg_sale);
    FIELD(Ref<GameObject>, btn_purchase);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_previous);
    FIELD(Ref<GameObject>, btn_next);
    FIELD(Ref<GameObject>, wg_x2);  // while packages hold twice as much
    FIELD(Ref<BundlePackageOneProductResourcesContainer>, ResourcesContainer);
    Ref<AbsShowPackageInfoParameter> parameter;

    void Show(const Ref<AbsShowPackageInfoParameter>& shown);
    void UpdateTexts();  // after a purchase, or when a new day renews limits or doubles what the package holds
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;
    void OnDisable() override;  // the next purchase is free to bring other looks
    virtual void ShowContents(const player_data::ItemList& rewards) = 0;
    virtual void ShowTexts();
    virtual void Close();

private:
    void Buy();
    void Next();
    void Previous();
};

class BundlePackageOneProductPopup : public PackageInfoPopup {
    RECORD(BundlePackageOneProductPopup, PackageInfoPopup)
    FIELD(Ref<Label>, lb_time);  // the end of the sale
    FIELD(Ref<GameObject>, buttonTest);
    FIELD(Ref<BundlePackageOneProductEquipmentContainer>, EquipmentContainer);

protected:
    void OnCreate() override;
    void OnDisable() override;
    void ShowContents(const player_data::ItemList& rewards) override;
    void ShowTexts() override;
    void Close() override;
};

class AncientEquipmentPackagePopup : public PackageInfoPopup {
    RECORD(AncientEquipmentPackagePopup, PackageInfoPopup)
    FIELD(Ref<AncientEquipmentPackageItemContainer>, ancientContainer);

    void OnBuyBundle();  // shows two others

protected:
    void ShowContents(const player_data::ItemList& rewards) override { ancientContainer->Show(rewards); }
};

}
