/*
 * Draws a shop card from a ShopCard record, passes a click on it to the record's onBuy, and
 * switches the object of a tab on before OnShow fills it.
 */
#include "game/shop/shop_shelf.h"
#include "engine/ui/touch.h"
#include "game/items/display/item_icons.h"
#include "game/shop/purchase_confirm.h"

namespace shop {

static const Registered<ShopCardView> registered;

void ShopCardView::OnCreate() { OnClick(gameObject).Add(this, &ShopCardView::Buy); }

void ShopCardView::Show(const ShopCard& card) {
    lb_name->text = card.title;
    lb_cost->text = card.cost;
    ShowCurrency(sp_currency, card.currency);
    items::Utils::UpdateIcon(sp_icon, card.icon, items::AtlasName::SHOP_ICON);
    lb_bonus->text = card.bonus;
    wg_bonus->SetActive(!card.bonus.empty());
    onBuy = card.onBuy;
}

void ShopCardView::Buy() {
    const auto buy = onBuy;  // it may fill this card anew
    buy(sp_icon->gameObject);
}

void AbsShopContainer::Show() {
    gameObject->SetActive(true);
    OnShow();
}

void AbsShopContainer::Hide() {
    // The object goes inactive first, so OnHide runs on a hidden tab.
    gameObject->SetActive(false);
    OnHide();
}

}
