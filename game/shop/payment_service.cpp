/*
 * Carries a purchase through the store and keeps a transaction from being delivered twice. Init
 * connects, and Connected sets the flag that buying and store prices depend on. BuyProduct puts up
 * the input blocker; the answer arrives in Purchased or Failed, which take it down and dispatch
 * the result, or queue it while the title shows. Whoever delivers the goods then calls Complete,
 * which records the transaction, saves, and confirms it to the store.
 */
#include "game/shop/payment_service.h"
#include "engine/core/guard.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/player_data/save_controller.h"
#include "game/shop/store_products.h"
#include "game/ui_services/common_popups.h"

namespace shop {

using app::Service;
using app::SignalManager;

// Listeners with a receiver would hold this service, which holds the store.
PaymentService::PaymentService(Ref<Store> store) : store(std::move(store)) {
    this->store->onConnected.Add([this](const std::string& error) { Connected(error); });
    this->store->onPurchased.Add([this](const Store::Purchase& purchase) { Purchased(purchase); });
    this->store->onFailed.Add(
        [this](const Store::Purchase& purchase, const std::string& error) { Failed(purchase, error); });
}

// The listeners capture a bare this, and the store can live on through other references, so they
// have to be removed here.
PaymentService::~PaymentService() {
    store->onConnected.Clear();
    store->onPurchased.Clear();
    store->onFailed.Clear();
}

void PaymentService::Init(const Ref<player_data::UserData>& account) {
    // The account must be set before connecting, as Purchased reads its list of granted
    // transactions.
    userData = account;
    store->Connect();
}

void PaymentService::Connected(const std::string& error) {
    // An empty error means success. The flag is set before onInit, so a listener can already ask
    // for prices.
    hasStarted = error.empty();
    onInit(hasStarted, error);
}

std::optional<Store::Price> PaymentService::LocalizedPrice(const std::string& productId) {
    return hasStarted ? store->FindPrice(productId) : std::nullopt;
}

// ---- Buying

void PaymentService::BuyProduct(const std::string& productId) {
    // These three refusals come before the blocker goes up, so raising here leaves nothing to take
    // down.
    if (!hasStarted) Raise(ErrorKind::InvalidOperation, "the store has not started");
    if (store->IsBuying()) Raise(ErrorKind::InvalidOperation, "another purchase is in progress");
    const auto goods = StoreProducts::Find(productId);
    if (!goods) Raise(ErrorKind::InvalidOperation, "nothing is sold as " + productId);
    if (auto price = LocalizedPrice(productId)) onPreBuy(price->isoCurrencyCode, price->amount);
    // As the front popup, the blocker keeps the back key from the screens behind the store's dialog.
    SignalManager::Get<ui_services::ShowBlockInputPopupSignal>()->Dispatch();
    try {
        store->Buy({productId, goods->title, goods->price});
    } catch (...) {
        // When Buy throws, the blocker is taken down here rather than left to an answer from the
        // store.
        SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
        throw;
    }
}

void PaymentService::Failed(const Store::Purchase& purchase, const std::string& error) {
    SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
    SignalManager::Get<OnPurchaseResultSignal>()->Dispatch(false, purchase, error);
}

void PaymentService::Purchased(const Store::Purchase& purchase) {
    SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
    const auto& granted = userData->validPurchasedProducts;
    // A purchase can be reported again, for instance when it was saved but confirming it failed.
    // Its id is then in the list, so it is only confirmed once more and not delivered.
    if (std::find(granted.begin(), granted.end(), purchase.transactionId) != granted.end()) return Dismiss(purchase);
    if (app::Session()->GetCurrentScene() == "TitleScene") return waiting.push_back(purchase);
    SignalManager::Get<OnPurchaseResultSignal>()->Dispatch(true, purchase, "");
}

void PaymentService::DeliverWaitingPurchase() {
    if (waiting.empty()) return;
    const auto purchase = waiting.front();
    // Removed before the dispatch, so a handler that asks HasWaitingPurchase no longer counts it.
    // The copy is needed because pop_front destroys the element.
    waiting.pop_front();
    SignalManager::Get<OnPurchaseResultSignal>()->Dispatch(true, purchase, "");
}

// ---- Their end

void PaymentService::Complete(const Store::Purchase& purchase) {
    userData->validPurchasedProducts.push_back(purchase.transactionId);
    // If the save fails, the purchase is left unconfirmed at the store.
    if (player_data::SaveNow()) Dismiss(purchase);
}

void PaymentService::Dismiss(const Store::Purchase& purchase) {
    // What fails here, the next start does.
    Guard(LogLevel::Exception, "confirming a purchase", [&] { store->Confirm(purchase.transactionId); });
}

// BuyProduct refuses by raising; here that becomes a log entry and a message to the player, so
// callers need no handling of their own.
void BuyInStore(const std::string& productId) {
    try {
        auto& payments = Service::Get<PaymentService>();
        app::NotNullReference::Check(payments, "payment service");
        payments->BuyProduct(productId);
    } catch (const std::exception& error) {
        LogException(error, "buying in the store");
        ui_services::Refuse("STORE_UNAVAILABLE");
    }
}

void BuyInStore(const config::IProductInfo& product) { BuyInStore(product.GetFinalSku()); }

}
