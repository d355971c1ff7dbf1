#pragma once
#include "engine/core/signal.h"
#include "engine/io/store.h"
#include "game/records/user_data.h"
#include <deque>

namespace config {
class IProductInfo;
}

namespace shop {
using namespace engine;

// Sells for real money through the store. Service holds it from the first tap on the title on.
class PaymentService : public Object {
public:
    explicit PaymentService(Ref<Store> store);
    ~PaymentService() override;

    void Init(const Ref<player_data::UserData>& account);
    void UpdateUserData(const Ref<player_data::UserData>& account) { userData = account; }

    void BuyProduct(const std::string& productId);  // raises when the store has not started, or sells something already
    std::optional<Store::Price> LocalizedPrice(const std::string& productId);  // none: the tables' holds

    // The goods of a purchase are in the account's record. They are saved with its id, so that it is never delivered
    // twice, and only then does the store forget it.
    void Complete(const Store::Purchase& purchase);
    void Dismiss(const Store::Purchase& purchase);  // there is nothing to deliver

    // What was bought while the title showed waits here for the main screen or the map.
    bool HasWaitingPurchase() const { return !waiting.empty(); }
    void DeliverWaitingPurchase();  // the first one

    Callback<bool, std::string> onInit;      // with an error when it failed
    Callback<std::string, double> onPreBuy;  // currency and price, if the store has its own

private:
    void Connected(const std::string& error);
    void Purchased(const Store::Purchase& purchase);
    void Failed(const Store::Purchase& purchase, const std::string& error);

    Ref<Store> store;
    Ref<player_data::UserData> userData;
    bool hasStarted = false;
    std::deque<Store::Purchase> waiting;
};

// The way to buy for buttons and commands: when the store refuses, the player is told.
void BuyInStore(const std::string& productId);
void BuyInStore(const config::IProductInfo& product);
template <class Product>
class BuyInStoreCmd : public Command {  // for a signal that carries the product
    Inject<Product> product;
    void Execute() override { BuyInStore(**product); }
};

// Starts the store, or tells it of another account.
class InitIapCommand : public Command {
    void Execute() override;
};

// Whether the store reports success, what was bought, and else the reason.
class OnPurchaseResultSignal : public Signal<bool, Store::Purchase, std::string> {};

}
