/*
 * Takes a typed gift code, sends it off as a signal and reacts to the result. The popup itself
 * never checks more than that the code is not blank; the result signal it subscribes to on
 * creation brings the verdict.
 */
#include "game/lobby/account/gift_code_popup.h"
#include "engine/core/text.h"
#include "engine/ui/key_touch.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/lobby/account/gift_codes.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace lobby {

using namespace ui_services;

using ShowGiftCodePopupCmd = ShowPopupCmd<GiftCodePopup, "GUIPrefabs/Popups/GiftCodePopup", PopupCamera::UI_2>;

static const Registered<GiftCodePopup> registered;

void GiftCodePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &GiftCodePopup::Hide);
    OnClick(btn_receive).Add(this, &GiftCodePopup::Receive);
    // Submitting from the keyboard does the same as the button.
    input->onSubmit.Add(this, &GiftCodePopup::Receive);
    app::SignalManager::Get<UseGiftCodeResultSignal>()->Add(this, &GiftCodePopup::OnAnswer);
}

void GiftCodePopup::Show() {
    SetActive(true);
    input->SetText("");
    input->Select(true);
}

void GiftCodePopup::Receive() {
    const std::string code(Trim(input->text));  // blanks come along with what is copied from a message
    if (!code.empty()) return app::SignalManager::Get<UseGiftCodeSignal>()->Dispatch(code);
    input->Select(true);
    Refuse("GIFTCODE_EMPTY");
}

// The next code can be typed at once.
void GiftCodePopup::OnAnswer(const Result& answer) {
    // The subscription outlives the showing, so an answer can arrive after the popup was closed.
    if (!ActiveAndEnabled()) return;
    // After a success OnFrame has to watch for the input to be free again; after a failure the
    // input is selected right here.
    isRewardSeen = !answer.success;
    if (answer.success) input->SetText("");
    else input->Select(true);
}

void GiftCodePopup::OnFrame() {
    // Waits until a touch would reach the input, then selects it once; earlier, something on top
    // of it would still have the player's attention.
    if (isRewardSeen || !KeyTouch::Reaches(TouchArea::Of(input->gameObject))) return;
    isRewardSeen = true;
    input->Select(true);
}

static void BindGiftCodePopup(Context& context) {
    context.commandBinder->Bind<ShowGiftCodePopupSignal>().To<ShowGiftCodePopupCmd>();
}
static const app::Feature feature("gift code popup", BindGiftCodePopup);

}
