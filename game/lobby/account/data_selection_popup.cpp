/*
 * Asks the player to confirm a save to the cloud or a load from it, with both saves side by side.
 * The command ends the wait for the cloud data and passes its parameter to the popup, which keeps
 * it until a button is pressed. Declining runs the left callback; confirming runs the right one
 * behind a blocked input, for a load only after a second question.
 */
#include "game/lobby/account/data_selection_popup.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"

namespace lobby {

using namespace ui_services;
using app::SignalManager;

static const Registered<FacebookDataSelectionPopup> registered;

void FacebookDataSelectionPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_no).Add(this, &FacebookDataSelectionPopup::No);
    OnClick(btn_yes).Add(this, &FacebookDataSelectionPopup::Yes);
}

void FacebookDataSelectionPopup::Show(const ShowFacebookDataSelectionParameter& wanted) {
    SetActive(true);
    // Kept whole, since the buttons need its callbacks and isSave after this call has returned.
    parameter = wanted;
    lb_buttonLeft->text = LocalizationText::BTN_CANCEL;
    lb_buttonRight->text = LocalizationText::GetString(parameter.isSave ? "BTN_SAVE" : "BTN_LOAD");
    lb_title->text = LocalizationText::GetString(parameter.isSave ? "SAVE_DATA_TITLE" : "LOAD_DATA_TITLE");
    lb_content->text = LocalizationText::GetString(parameter.isSave ? "SAVE_DATA_CONTENT" : "LOAD_DATA_CONTENT");
    // Without a local save the left preview is hidden explicitly, as it may still show one from an
    // earlier opening.
    if (parameter.local) userDataLeft->Show(parameter.local);
    else userDataLeft->Hide();
    userDataRight->Show(parameter.cloud);
    // Comes last, so the table is laid out with the left preview already shown or hidden.
    table->Reposition();
}

void FacebookDataSelectionPopup::No() {
    Hide();
    parameter.left();
}

void FacebookDataSelectionPopup::Yes() {
    // A save goes ahead at once; a load first asks again, and a refusal there leaves this popup
    // open.
    if (parameter.isSave) return Confirmed();
    AskYesOrNo(LocalizationText::GetString("LOAD_DATA_FROM_CLOUD_WARNING"),
               {this, &FacebookDataSelectionPopup::Confirmed});
}

void FacebookDataSelectionPopup::Confirmed() {
    // Block, callback, hide, unblock: the popup stays visible while the callback runs, and its
    // buttons cannot start it a second time.
    SignalManager::Get<ShowBlockInputPopupSignal>()->Dispatch();
    Guard(LogLevel::Error, [this] { parameter.right(); });  // whose error must not leave the input blocked
    Hide();
    SignalManager::Get<HideBlockInputPopupSignal>()->Dispatch();
}

namespace {

class ShowFacebookDataSelectionPopupCmd : public BaseShowPopupCmd {
    Inject<ShowFacebookDataSelectionParameter> parameter;
    void Execute() override {
        app::Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::LOAD_CLOUD_DATA);
        GetInstance<FacebookDataSelectionPopup>("GUIPrefabsLocal/Popups/FacebookDataSelectionPopup", PopupCamera::UI_3)
            ->Show(parameter);
    }
};

}

static void BindDataSelection(Context& context) {
    context.commandBinder->Bind<ShowFacebookDataSelectionPopupSignal>().To<ShowFacebookDataSelectionPopupCmd>();
}
static const app::Feature feature("data selection", BindDataSelection);

}
