/*
 * Runs a button that sells a small benefit for video points. Init sets the labels, the price and
 * the benefit; a click compares the player's points with the price, may ask him about a loss, and
 * then sends the payment signal. The points are taken and the benefit is given by whoever handles
 * that signal, not here.
 */
#include "game/shop/ads/button_watch_ads.h"
#include "engine/core/text.h"
#include "engine/ui/touch.h"
#include "game/app/signals.h"
#include "game/doors/payment.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace shop {

static Registered<ButtonWatchAds> registered;

void ButtonWatchAds::OnCreate() { OnClick(btn_click).Add(this, &ButtonWatchAds::Click); }

void ButtonWatchAds::Init(const std::string& buttonName, int price, Reason why, Callback<> benefit) {
    lb_title->text = buttonName;
    lb_quantity->text = ToText(price);
    vodRequire = price;
    reason = why;
    onSuccess = std::move(benefit);
}

void ButtonWatchAds::Click() {
    const bool canPay =
        player_data::UserResourcesUtils::GetCurrentVideoPoint(*player_data::CurrentHero()) >= vodRequire;
    // The warning is fetched only if he can pay. At a price of 2 with 1 point he goes straight to
    // Pay without being asked about a loss he can't incur yet.
    const std::string loss = warning && canPay ? warning() : "";
    if (loss.empty()) return Pay();  // which tells the player when he is short
    ui_services::AskYesOrNo(loss, {this, &ButtonWatchAds::Pay});
}

void ButtonWatchAds::Pay() {
    // The benefit is passed on without being moved out, so the button still has it for the next
    // click.
    app::SignalManager::Get<CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(Currency::VideoPoint, vodRequire,
                                                                                  onSuccess, reason);
}

Ref<ButtonWatchAds> InstantiateButtonWatchAds(const Ref<GameObject>& parent, const std::string& buttonName,
                                              int vodRequire, Reason reason, Callback<> onSuccess) {
    auto button = ui_services::Utils::InstantiatePrefab<ButtonWatchAds>("GUIPrefabs/Misc/ButtonWatchAds", parent);
    button->Init(buttonName, vodRequire, reason, std::move(onSuccess));
    return button;
}

}
