#pragma once
#include "engine/core/callback.h"
#include "engine/core/describe.h"
#include <optional>

namespace engine {

// The door to a store that sells for real money. Its events come on the main thread.
class Store : public Object {
public:
    struct Product {
        std::string id;
        std::string title;
        double price = 0;  // in dollars; a store may have prices of its own
    };
    struct Price {
        std::string isoCurrencyCode;
        double amount = 0;
        std::string text;
    };
    struct Purchase {
        RECORD(Purchase)
        FIELD(std::string, productId);
        FIELD(std::string, transactionId);
    };

    virtual void Connect() = 0;
    virtual std::optional<Price> FindPrice(const std::string& productId) = 0;  // none unless it has a price of its own
    virtual void Buy(const Product& product) = 0;  // ends with onPurchased or onFailed, or with its scene
    virtual bool IsBuying() = 0;

    // The goods are safe. Until a purchase is confirmed, the store tells of it again after each connecting.
    virtual void Confirm(const std::string& transactionId) = 0;

    CallbackList<std::string> onConnected;  // with what went wrong, or nothing
    CallbackList<Purchase> onPurchased;
    CallbackList<Purchase, std::string> onFailed;  // with the reason
};

}
