/*
 * Builds a popup with a price button once, then refills it with the title, text, price and action
 * of each request. The command bound at the end connects the request signal to the popup. The
 * close button and going back only hide it, while the price button hides it and then runs the
 * stored action.
 */
#include "game/bag/equipment/confirm_with_soul.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/ui_services/show_popup.h"

namespace items {
namespace {

using ShowConfirmWithSoulPopupCmd =
    ui_services::ShowPopupCmd<ConfirmWithSoulPopup, "GUIPrefabsLocal/Popups/ConfirmWithSoulPopup",
                              ui_services::PopupCamera::UI_3, ShowConfirmWithSoulPopupParameter>;

Registered<ConfirmWithSoulPopup> registered;

}

void ConfirmWithSoulPopup::OnCreate() {
    BasePopup::OnCreate();
    buttonSellView = ui_services::Utils::InstantiatePrefab<ButtonSellView>("GUIPrefabs/ButtonSellView", wg_btnSoul);
    buttonSellView->ListenerOnClick({this, &ConfirmWithSoulPopup::Sell});
    buttonSellView->UpdateTitle("[F1AD4DFF]" + app::LocalizationText::GetString("BTN_UNEQUIP"));
    OnClick(btn_close).Add(this, &ConfirmWithSoulPopup::Hide);
}

void ConfirmWithSoulPopup::Show(const ShowConfirmWithSoulPopupParameter& parameter) {
    SetActive(true);
    buttonSellView->UpdateValue(parameter.soul, "");
    lb_title->text = parameter.title;
    lb_content->text = parameter.content;
    accept = parameter.onAccept;
}

void ConfirmWithSoulPopup::Sell() {
    // Copied before hiding, because the action may open this popup again with another question,
    // which would overwrite accept while it runs.
    const auto action = accept;
    Hide();
    action();
}

static void BindConfirmWithSoul(Context& context) {
    context.commandBinder->Bind<ShowConfirmWithSoulPopupSignal>().To<ShowConfirmWithSoulPopupCmd>();
}
static const app::Feature feature("question with a price", BindConfirmWithSoul);

}
