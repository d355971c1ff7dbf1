// What becomes of the store's answers, and of the heroes that are bought there.
#include "engine/io/analytics.h"
#include "engine/ui/store_stand_in.h"
#include "game/analytics/metric.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/heroes/character_tables.h"
#include "game/doors/hero_commands.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/cloud/facebook_social.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/save_controller.h"
#include "game/shop/payment_service.h"
#include "game/shop/store_products.h"

namespace shop {

using namespace player_data;
using app::Service;
using app::SignalManager;

// ---- The start

static void ReportCheckout(const std::string& currency, double value) {
    // Runs as the service's onPreBuy, so the currency and value are the store's own and not those
    // of the shop's tables.
    services::CustomEventData data;
    data.Add("currency", currency).Add("value", float(value));
    services::Metric::Try([&] { Analytics::CustomEvent("begin_checkout", data.Json()); });
}

void InitIapCommand::Execute() {
    const auto account = Service::Get<UserData>();
    // On later runs the service stays, with its connection and its waiting purchases, and only the
    // account is exchanged.
    if (auto& running = Service::Get<PaymentService>()) return running->UpdateUserData(account);
    auto payments = Make<PaymentService>(Make<StoreStandIn>());
    payments->onInit = [](bool success, const std::string& error) {
        if (success) return;
        Log("init payment service fail");
        LogError("{}", error);
    };
    payments->onPreBuy = &ReportCheckout;
    // The callbacks are set and the service is registered before Init connects, because an answer
    // may come during that call and its handlers look the service up here.
    Service::Set<PaymentService>(payments);
    payments->Init(account);
}

// ---- Results

namespace {

// Turns a store answer into goods. A failure only saves; a success is looked up by product id,
// counted, reported, delivered and then completed.
class OnPurchaseResultCommand : public Command {
    Inject<bool> success;
    Inject<Store::Purchase> purchase;

    void Execute() override {
        auto payments = Service::Get<PaymentService>();
        if (!success) {
            SaveNow();
            return;
        }
        const auto goods = StoreProducts::Find(purchase->productId);
        if (!goods) {
            LogError("Cannot find config for sku '{}'", purchase->productId);
            SaveNow();
            // Nothing can be delivered for an unknown id, so the purchase is confirmed to the
            // store, which otherwise could go on reporting it.
            return payments->Dismiss(purchase);
        }
        auto hero = CurrentHero();
        // Adds the price from the shop's goods, whatever currency the store charged in. It comes
        // before Report, which builds its data from the hero.
        hero->realMoneySpent += goods->price;
        Report(*goods, purchase->productId, hero);
        // Delivery has to precede Complete, which saves the goods together with the transaction
        // id. If delivering throws, Complete is not reached and the purchase stays unconfirmed.
        goods->deliver();
        payments->Complete(purchase);
    }

    static void Report(const StoreGoods& goods, const std::string& productId, const Ref<MainCharacterData>& hero) {
        if (!goods.goodName.empty()) {
            FacebookSocial::InitSocial()->SendEventIap(float(goods.price),
                                                       {{"goodName", goods.goodName}, {"sku", productId}});
        }
        if (!goods.report) return;
        // Holds back only the shop metrics; the Facebook event above has already gone out by then.
        if (hero->displayName == FacebookSocial::testerName) return Log("Test user, skip sending metrics");
        services::Metric::Try([&] { goods.report(services::ShopAndIapData(hero)); });
    }
};

// One at each arrival, as its reward wants to be seen.
class ProcessPendingIapResult : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main", "worldMap"}; }
    bool IsNotify(const std::string&) override {
        // The service is null until InitIapCommand has run, and then there is nothing to notify.
        auto& payments = Service::Get<PaymentService>();
        return payments && payments->HasWaitingPurchase();
    }
    // Calls onBreak at once and ignores the first callback. A second waiting purchase stays in the
    // queue until OnShow runs again.
    void Process(Callback<>, Callback<> onBreak) override { onBreak(); }
    void OnShow() override { Service::Get<PaymentService>()->DeliverWaitingPurchase(); }
};

// Puts the notice in line at its own rank; the manager then asks IsNotify whether a purchase
// waits.
const items::Notices waitingPurchase(items::NotifyRank::WaitingPurchase, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<ProcessPendingIapResult>());
});

void BindPurchaseResults(Context& context) {
    context.commandBinder->Bind<OnPurchaseResultSignal>().To<OnPurchaseResultCommand>();
}
const app::Feature feature("purchase results", BindPurchaseResults);

// ---- Heroes. One that was paid for can be created later too.

void UnlockHero(lobby::CharacterCode code) {
    // The right to the hero is recorded before a name is asked for. The purchase is completed
    // without waiting for the name, so a player who breaks off the naming has still been given
    // what was paid for.
    Service::Get<UserData>()->characterCanCreateFree.push_back(lobby::CharacterSelectionUtils::GetCharacterId(code));
    // Captures the code by value, as the name is entered after this function has returned.
    auto create = [code](std::string name) {
        SignalManager::Get<lobby::CreateCharacterSignal>()->Dispatch(code, name, lobby::CharacterCreationSource::Paid);
    };
    SignalManager::Get<lobby::ShowChangeDisplayNamePopupSignal>()->Dispatch({{}, create});
}

// Describes a hero offer by its store id; an id outside the hero table yields no goods. The
// delivery and report actions capture copies, since they run after the lookup has ended.
const StoreProducts heroes(StoreFamily::Hero, [](const std::string& id) -> std::optional<StoreGoods> {
    const auto offer = config::GetConfig<config::CharacterSelectionConfig>()->FindCharacterElementInfoBySku(id);
    if (!offer) return {};
    const auto code = lobby::CharacterSelectionUtils::GetCharacterCode(offer->groupId);
    StoreGoods goods;
    goods.title = lobby::CharacterSelectionUtils::GetCharacterFullName(code);
    goods.price = offer->sellPrice;
    goods.deliver = [code] { UnlockHero(code); };
    // Built from the group id, not the hero's name: group 3 gives "character_3".
    goods.goodName = "character_" + ToText(offer->groupId);
    goods.report = [code, id](services::ShopAndIapData data) {
        services::SendShopAndIapBuyHero(data, ToText(code), id);
    };
    return goods;
});

}
}
