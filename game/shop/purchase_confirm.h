#pragma once
#include "game/doors/payment.h"
#include "game/ui_services/popup.h"

namespace shop {

// The icon beside a price; hidden for cash.
void ShowCurrency(const Ref<Sprite>& icon, Currency currency);

// What is to be bought for which price.
struct ShowShopPurchaseConfirmPopupParameter {
    ShowShopPurchaseConfirmPopupParameter() = default;
    ShowShopPurchaseConfirmPopupParameter(std::string title, int price, Currency currency, Ref<GameObject> source,
                                          std::string desc = {}, std::string buttonConfirmDesc = {});
    ShowShopPurchaseConfirmPopupParameter& SetTitleColor(Color color);

    std::string title;
    int price = 0;
    shop::Currency Currency = shop::Currency::Crystal;
    Ref<GameObject> source;  // copied, as the picture
    std::string desc;        // the usual question, unless given; so is the button's text
    std::string buttonConfirmDesc;
    Color titleColor{1, 1, 1, 1};
};

// Asks before something is paid with what the hero has; the action runs only when the player agrees.
class ShowShopPurchaseConfirmPopupSignal : public Signal<ShowShopPurchaseConfirmPopupParameter, Callback<>> {};

class ShopPurchaseConfirmPopup : public ui_services::BasePopup {
    RECORD(ShopPurchaseConfirmPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<Label>, lb_confirm);
    FIELD(Ref<Sprite>, sp_currency);
    FIELD(Ref<GameObject>, iconContainer);
    FIELD(Ref<GameObject>, btn_cancel);
    FIELD(Ref<GameObject>, btn_purchase);

    void Show(const ShowShopPurchaseConfirmPopupParameter& parameter, Callback<> confirm);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override;

private:
    void ShowPicture(const Ref<GameObject>& source);
    void Confirm();
    Callback<> confirm;
};

}
