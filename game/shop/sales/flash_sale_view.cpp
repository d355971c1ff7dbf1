/*
 * Shows the hero's current flash sale with its goods, prices and time left. Opening the screen
 * draws a new sale if none is running, then fills the list from the saved ids; a countdown
 * refreshes the time once a second. A tap on an item only sends a signal, and the mediator fills
 * the list again once a purchase was delivered, which is how the sold-out mark appears.
 */
#include "game/shop/sales/flash_sale_view.h"
#include "engine/scene/mediator_of.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/remaining_time.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/reward_views.h"
#include "game/player_data/current_hero.h"
#include "game/records/bought_data.h"
#include "game/shop/sales/flash_sale.h"
#include "game/shop/sales/sale_signals.h"
#include "game/shop/shop_utils.h"

namespace shop {

using app::SignalManager;
using app::TimeUtils;
using player_data::CurrentHero;

static const Registered<FlashSaleEventPopup, FlashSaleEventEquipmentView> registered;

// ---- One item

void FlashSaleEventEquipmentView::OnCreate() { OnClick(btn_purchase).Add(this, &FlashSaleEventEquipmentView::Buy); }

// Keeps the item, because Buy later sends whichever one was shown last.
void FlashSaleEventEquipmentView::Show(const Ref<config::FlashSaleItemInfo>& shown) {
    item = shown;
    reward->Show(item->GetItemInfo());
    // The usual display doesn't say that there are two weapons.
    if (item->itemQuantity > 1)
        reward->lb_quantity->text = ui_services::Utils::NumberQuantityFormat(item->itemQuantity);
    const auto price = ShopUtils::GetPriceLocalize(*item);
    lb_price->text = price.sale;
    lb_priceBase->text = price.base;
    lb_sale->text = fmt::format("-{}%", item->sale);
    wg_soldOut->SetActive(CurrentHero()->flashSaleEventData->HasBought(item->productId));
}

void FlashSaleEventEquipmentView::Buy() { SignalManager::Get<BuyFlashSaleItemSignal>()->Dispatch(item); }

// ---- The sale

void FlashSaleEventPopup::Show() {
    // Has to come first, as UpdateData does nothing while the object is inactive.
    gameObject->SetActive(true);
    auto hero = CurrentHero();
    // Drawn before UpdateData, which reads the ids of the sale from the hero.
    if (!FlashSaleEventUtilities::IsRunning(*hero)) FlashSaleEventUtilities::Refresh(*hero);
    UpdateData();
}

void FlashSaleEventPopup::UpdateData() {
    // The update signal can arrive while the screen is hidden; the next Show fills it anyway.
    if (!gameObject->ActiveSelf()) return;
    offered = FlashSaleEventUtilities::GetFlashSaleItemInfos(*CurrentHero());
    list->Show<FlashSaleEventEquipmentView>(int(offered.size()), [this](FlashSaleEventEquipmentView& view, int index) {
        view.Show(offered[std::size_t(index)]);
    });
    UpdateTime();
}

void FlashSaleEventPopup::OnFrame() {
    timer -= Time::Delta();
    if (timer <= 0) UpdateTime();
}

// When the sale ends with the screen open, the list and the duration give way to the end notice.
// No new sale is drawn here; that happens in Show.
void FlashSaleEventPopup::UpdateTime() {
    // Restarts the second on each call, so an update from UpdateData also puts off the next one
    // from OnFrame.
    timer = 1;
    const auto& hero = *CurrentHero();
    const Date end = TimeUtils::ParseToDateTime(hero.flashSaleEventData->endTime);
    const bool isOpen = FlashSaleEventUtilities::IsRunning(hero);
    lb_time->text = isOpen ? app::RemainingTime(end, "FLASH_SALE_TIME_REMAIN")
                           : app::LocalizationText::GetString("FLASH_SALE_TIME_REMAIN_END");
    wg_end->SetActive(!isOpen);
    list->gameObject->Parent()->SetActive(isOpen);
    wg_duration->SetActive(isOpen);
}

namespace {

class FlashSaleEventPopupMediator : public MediatorOf<FlashSaleEventPopup> {
    RECORD(FlashSaleEventPopupMediator, Mediator)
    void OnRegister() override { Listen<UpdateFlashSaleUISignal>(&FlashSaleEventPopup::UpdateData); }
};

void BindFlashSaleView(Context& context) {
    context.mediationBinder->Bind<FlashSaleEventPopup>().To<FlashSaleEventPopupMediator>();
}
const app::Feature feature("flash sale's view", BindFlashSaleView);

}
}
