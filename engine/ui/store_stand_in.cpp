#include "engine/ui/store_stand_in.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/scene/assets.h"
#include "engine/ui/touch.h"
#include <random>

namespace engine {

static Registered<StorePanel> registered;

// ---- The dialog

void StorePanel::OnCreate() {
    OnClick(buy).Add(this, [this] { Answer(true); });
    OnClick(cancel).Add(this, [this] { Answer(false); });
}

void StorePanel::Show(const Store::Product& product) {
    title->text = product.title;
    price->text = fmt::format("${:.2f}", product.price);
}

// Late, so that the game has already passed over this frame's back key.
void StorePanel::OnLateFrame() {
    if (Input::Pressed("Escape")) Answer(false);
}

void StorePanel::Answer(bool isBought) {
    auto tell = std::exchange(onAnswer, {});
    gameObject->Destroy();
    tell(isBought);
}

// ---- The purchases that wait for their confirmation

std::string StoreStandIn::FilePath() { return files::Persistent() + "/data/testStore.json"; }

void StoreStandIn::Write() { files::Write(FilePath(), json::From(pending, false)); }

static std::vector<Store::Purchase> ReadPending() {
    const std::string path = StoreStandIn::FilePath();
    if (files::IsMissing(path)) return {};
    const std::string text = files::ReadText(path);
    try {
        return json::To<std::vector<Store::Purchase>>(text, path);
    } catch (const std::exception& error) {
        LogError("the test store's purchases are lost: {}; kept in {}", error.what(), files::MoveAside(path));
        return {};
    }
}

void StoreStandIn::Connect() {
    try {
        pending = ReadPending();
    } catch (const std::exception& error) {
        return onConnected(ErrorText(error));
    }
    onConnected("");
    for (auto& purchase : std::vector(pending)) onPurchased(purchase);
}

void StoreStandIn::Confirm(const std::string& transactionId) {
    std::erase_if(pending, [&](const Purchase& purchase) { return purchase.transactionId == transactionId; });
    Write();
}

// ---- Buying

void StoreStandIn::Buy(const Product& product) {
    panel = Copy(Assets::Load<GameObject>("Platform/StorePanel"))->Get<StorePanel>();
    panel->Show(product);
    panel->onAnswer = {this, [this, id = product.id](bool isBought) { Answered(id, isBought); }};
}

static std::string NewTransactionId() {
    std::random_device random;
    return fmt::format("test-{:08x}{:08x}", random(), random());
}

void StoreStandIn::Answered(const std::string& productId, bool isBought) {
    panel = {};
    if (!isBought) return onFailed({productId, ""}, "cancelled");
    const Purchase purchase{productId, NewTransactionId()};
    pending.push_back(purchase);
    try {
        Write();
    } catch (const std::exception& error) {
        pending.pop_back();
        return onFailed(purchase, ErrorText(error));
    }
    onPurchased(purchase);
}

}
