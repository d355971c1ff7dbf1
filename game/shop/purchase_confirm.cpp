/*
 * Asks the player to confirm a price and runs the given action only on agreement. The command
 * bound to the signal fetches the popup and calls Show, which refills the texts, the currency icon
 * and the picture, since the same popup can serve one question after another. Confirm hides it and
 * runs the stored action; cancel and the back key merely hide it.
 */
#include "game/shop/purchase_confirm.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/items/display/item_icons.h"

namespace shop {

using app::LocalizationText;
using Parameter = ShowShopPurchaseConfirmPopupParameter;

static const Registered<ShopPurchaseConfirmPopup> registered;

// An empty name stands for a currency without an icon, and ShowCurrency hides the sprite on it.
static std::string IconOf(Currency currency) {
    switch (currency) {
        case Currency::Crystal: return "icon_resources_crystal";
        case Currency::Soul: return "icon_resources_soul";
        case Currency::VideoPoint: return "icon_videoPoint";
        default: return {};
    }
}

void ShowCurrency(const Ref<Sprite>& icon, Currency currency) {
    const std::string name = IconOf(currency);
    // Set in both directions, because an earlier call may have hidden the same sprite.
    icon->gameObject->SetActive(!name.empty());
    if (!name.empty()) items::Utils::UpdateIcon(icon, name, items::AtlasName::ICON_ATLAS);
}

// The type is written shop::Currency because the member called Currency hides it within the
// struct. In the initialisers, desc.empty() tests the argument, not the member being built.
Parameter::ShowShopPurchaseConfirmPopupParameter(std::string title, int price, shop::Currency currency,
                                                 Ref<GameObject> source, std::string desc, std::string buttonText)
    : title(std::move(title)),
      price(price),
      Currency(currency),
      source(std::move(source)),
      desc(desc.empty() ? LocalizationText::GetString("SHOP_PURCHASE_CONFIRM_DESC") : std::move(desc)),
      buttonConfirmDesc(buttonText.empty() ? std::string(LocalizationText::BTN_PURCHASE) : std::move(buttonText)) {}

Parameter& Parameter::SetTitleColor(Color color) {
    titleColor = color;
    return *this;
}

void ShopPurchaseConfirmPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_cancel).Add(this, &ShopPurchaseConfirmPopup::Hide);
    OnClick(btn_purchase).Add(this, &ShopPurchaseConfirmPopup::Confirm);
}

void ShopPurchaseConfirmPopup::Show(const Parameter& parameter, Callback<> onConfirm) {
    SetActive(true);
    // Cancelling leaves the old action in place, so it is replaced here before the player can
    // confirm.
    confirm = std::move(onConfirm);
    lb_title->text = parameter.title;
    lb_title->color = parameter.titleColor;
    lb_price->text = "[b]" + ui_services::Utils::NumberQuantityFormat(parameter.price) + "[/b]";
    lb_desc->text = parameter.desc;
    lb_confirm->text = parameter.buttonConfirmDesc;
    ShowCurrency(sp_currency, parameter.Currency);
    // Clears the picture of the previous question; without a source the container then stays
    // empty.
    iconContainer->DestroyChildren();
    if (parameter.source) ShowPicture(parameter.source);
}

void ShopPurchaseConfirmPopup::ShowPicture(const Ref<GameObject>& source) {
    constexpr float width = 168, height = 112;
    auto copy = ui_services::Utils::CloneObjectClearComponent(iconContainer, source);
    auto picture = copy->Get<Sprite>();
    picture->ClearAnchors();  // they lead to where it comes from
    // The smaller ratio makes the whole picture fit and keeps its proportions. A 336 by 112 sprite
    // gives min(0.5, 1) = 0.5 and appears as 168 by 56; one of 84 by 56 is doubled.
    const float scale = std::min(width / float(picture->width), height / float(picture->height));
    copy->SetLocalPosition({});
    copy->SetLocalScale({scale, scale, 1});
}

// Hiding comes first, as the action may open this popup again and a later Hide would close it. The
// exchange empties the member before the call, so the action is not run twice and a new one set
// meanwhile is kept.
void ShopPurchaseConfirmPopup::Confirm() {
    Hide();
    std::exchange(confirm, {})();
}

namespace {

class ShowShopPurchaseConfirmPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<Parameter> parameter;
    Inject<Callback<>> confirm;
    void Execute() override {
        GetInstance<ShopPurchaseConfirmPopup>("GUIPrefabs/Shop/ShopPurchaseConfirmPopup",
                                              ui_services::PopupCamera::UI_3)
            ->Show(parameter, confirm);
    }
};

void BindPurchaseConfirm(Context& context) {
    context.commandBinder->Bind<ShowShopPurchaseConfirmPopupSignal>().To<ShowShopPurchaseConfirmPopupCmd>();
}
const app::Feature feature("purchase confirmation", BindPurchaseConfirm);

}
}
