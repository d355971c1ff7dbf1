/*
 * Keeps the subscription runs of a hero, chooses the run that the screens speak of, and turns
 * purchases and claims into stored data, goods and signals. GetSubscribePackageLogic wraps a
 * stored run in one of two logics: the base class answers from the run's dates and claims, the
 * derived ones bring product, length and rewards from the config. A purchase goes from the store's
 * delivery to Begin, which fills the run and credits its tickets before the first signal goes out.
 * A claim goes through a command that marks the day and then gives the goods.
 */
#include "game/shop/subscriptions/subscriptions.h"
#include "engine/core/log.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/home_button.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/last_shown.h"
#include "game/records/bought_data.h"
#include "game/records/user_data.h"
#include "game/shop/payment_service.h"
#include "game/shop/store_products.h"

namespace shop {

using app::LocalizationText;
using app::SignalManager;
using app::TimeUtils;
using config::NewSubscribePackageProductInfo;
using config::ShopConfig;
using config::ShopNewSubscribePackageConfig;
using player_data::CurrentHero;
using player_data::ItemList;
using player_data::ItemType;
using player_data::MainCharacterData;
using player_data::PreferenceStore;
using player_data::UserData;

// ---- A run

ISubscribePackageLogic::ISubscribePackageLogic(Ref<SubscribePackageBoughtData> run) : run(std::move(run)) {}

// A run that is over still counts as bought while a reward waits, so the card and the reminder go
// on leading to it.
bool ISubscribePackageLogic::IsBought() {
    return run->IsRunning(TimeUtils::CurrentTimeInSecond()) || IsRewardWaiting();
}
std::int64_t ISubscribePackageLogic::DayRemaining() { return run->DayRemaining(TimeUtils::CurrentTimeInSecond()); }
int ISubscribePackageLogic::Today() { return int(run->Today(TimeUtils::CurrentTimeInSecond())); }

// Days that were missed stay open: on day 3, each unclaimed day from 0 to 3 can be claimed, and
// day 4 can't yet.
bool ISubscribePackageLogic::CanClaimRewardSubscriptionPackage(int day) {
    return run->HasBought() && !run->HasClaimed(day) && Today() >= day;
}
bool ISubscribePackageLogic::IsRewardWaiting() {
    // Without a product there is no reward list to look up, so such a run has nothing to wait for.
    if (!ProductInfo()) return false;
    // Both ends count: with a DayCount() of 30 this asks 31 days, 0 for the purchase and then 1 to
    // 30.
    for (int day = 0; day <= DayCount(); ++day)
        if (CanClaimRewardSubscriptionPackage(day)) return true;
    return false;
}
bool ISubscribePackageLogic::HasClaimRewardSubscriptionPackage(int day) { return run->HasClaimed(day); }
void ISubscribePackageLogic::Claim(int day) { run->Claim(day); }

std::string ISubscribePackageLogic::Title() {
    auto product = ProductInfo();
    return product ? LocalizationText::GetString(product->name) : "";
}

namespace {

// The product is looked up once, in the constructor. A run has to be filled before it is wrapped,
// as Begin does; a logic made earlier keeps the product it found then.
class NewSubscribePackageLogic : public ISubscribePackageLogic {
public:
    explicit NewSubscribePackageLogic(const Ref<NewSubscribePackageBoughtData>& run)
        : ISubscribePackageLogic(run), product(ProductOf(*run)) {}
    static Ref<NewSubscribePackageProductInfo> ProductOf(const NewSubscribePackageBoughtData& run) {
        // A record without a purchase has no product to look up. Callers have to expect null here.
        if (!run.HasBought()) return nullptr;
        return config::GetConfig<ShopNewSubscribePackageConfig>()->GetProductInfoWithProductId(run.productId);
    }

private:
    Ref<config::IProductInfo> ProductInfo() override { return product; }
    // The reward days follow the length in the table, while the ticket bookkeeping uses the
    // dayCount that was stored in the run at its purchase.
    int DayCount() override { return product ? product->day : 0; }

    // Video tickets come by themselves.
    ItemList GetListSubscribeItemInfos(int day) override {
        if (!product) return {};
        auto items = config::GetConfig<ShopNewSubscribePackageConfig>()->GetRewardInfo(product->productId, day);
        // The tickets were credited to videoTicketsToCome when the run was paid for, so leaving
        // them in would give them a second time. Only this local list is changed.
        std::erase_if(items, [](auto& item) { return item->type == ItemType::VideoTicket; });
        return items;
    }
    Ref<NewSubscribePackageProductInfo> product;
};

// Keeps no product of its own: there is one product and one reward record for this kind, and both
// are asked for at each call.
class OldSubscribePackageLogic : public ISubscribePackageLogic {
public:
    using ISubscribePackageLogic::ISubscribePackageLogic;

private:
    Ref<config::IProductInfo> ProductInfo() override {
        return config::GetConfig<ShopConfig>()->GetPackageProductInfo(config::PackageType::SubscriptionPackage);
    }
    int DayCount() override {
        auto reward = config::GetConfig<ShopConfig>()->GetSubscribePackageRewardInfo();
        // Without the record the length is 0, and IsRewardWaiting looks at day 0 at most.
        return reward ? reward->dayCount : 0;
    }
    ItemList GetListSubscribeItemInfos(int day) override {
        return config::GetConfig<ShopConfig>()->GetListSubscribeItemInfos(day);
    }
};

Ref<ISubscribePackageLogic> NewSubscription(MainCharacterData& hero) {
    Ref<ISubscribePackageLogic> first;
    for (auto& run : hero.newSubscribePackageBoughtDatas) {
        auto subscription = Make<NewSubscribePackageLogic>(run);
        if (!subscription->IsRewardWaiting()) continue;
        // With 12 and 3 days remaining the run with 3 wins. On a tie the earlier one in the list
        // stays, as the comparison is strict.
        if (!first || subscription->DayRemaining() < first->DayRemaining()) first = subscription;
    }
    // When nothing waits this may be a record that was never bought. Its IsBought() is then false,
    // which sends the card to the offers.
    return first ? first : Make<NewSubscribePackageLogic>(hero.GetNewSubscriptionPackageBoughtData());
}

}

Ref<ISubscribePackageLogic> GetSubscribePackageLogic(MainCharacterData& hero) {
    const auto old = hero.GetOldSubscriptionPackageBoughtData();
    // An older run goes before whatever waits in the newer ones. The daily reminder skips this
    // choice and asks NewSubscription directly.
    if (old->HasBought()) return Make<OldSubscribePackageLogic>(old);
    return NewSubscription(hero);
}

// ---- Video tickets

static void PayForTickets(MainCharacterData& hero, int daily, int days) {
    auto& tickets = hero.videoTicket;
    // While tickets of an earlier run are still to come, the higher daily amount holds: a maxKey
    // of 5 isn't lowered by a purchase of 3 a day. With none to come, the new amount replaces the
    // old one, even a higher one. The stock is tested before the next statement adds to it;
    // afterwards it would count the new run as an earlier one.
    tickets.SetupConfig(hero.videoTicketsToCome > 0 ? std::max(tickets.maxKey, daily) : daily,
                        std::numeric_limits<int>::max());
    // Multiplied and added in 64 bits, so that nothing overflows before Saturated narrows the sum.
    // 5 a day for 30 days add 150.
    hero.videoTicketsToCome = player_data::Saturated(hero.videoTicketsToCome + std::int64_t(daily) * days);
    Log("Video Ticket Daily: {}", daily);
}

// A run whose ticketDays has reached its dayCount is settled, so a second call adds nothing.
void ValidateVideoTickets(UserData& account) {
    for (auto& hero : account.MainCharacterCollectDatas)
        for (auto& run : hero->newSubscribePackageBoughtDatas) {
            const auto product = NewSubscribePackageLogic::ProductOf(*run);
            // A run without a product is passed over unmarked, and a later call tries it again.
            if (!product || run->ticketDays >= run->dayCount) continue;
            // Counts from the stored time and not from now: if 12 days were left then and the
            // player comes back 4 days later, 12 days are credited, not 8.
            const int left = int(run->DayRemaining(account.lastTimeCheckNewDay));
            if (left > 0) PayForTickets(*hero, product->dailyVideoTicket, left);
            // Also set when no days were left, so that a finished run is settled once and for all.
            run->ticketDays = run->dayCount;
        }
}

// ---- The card, and the daily reminder

namespace {

void ShowRun(const Ref<ISubscribePackageLogic>& subscription, Callback<> onClose = {}) {
    SignalManager::Get<ShowSubscribePackagePopupSignal>()->Dispatch(subscription, {std::move(onClose)});
}

// Keeps the hero and not a run, since a purchase or a claim may change which run is the right one
// between two clicks.
class SubscribePackageCardViewParameter : public AbsCardViewParameter {
public:
    explicit SubscribePackageCardViewParameter(MainCharacterData& hero) : hero(&hero) {}
    std::string Title() override { return PackCardTitle("SUBSCRIPTION_PACKAGE_TITLE"); }
    std::string Icon() override { return "icon_subscriptionPackage"; }
    void OnClick(const Ref<GameObject>&) override {
        const auto subscription = GetSubscribePackageLogic(*hero);
        if (subscription->IsBought()) return ShowRun(subscription);
        SignalManager::Get<ShowNewSubscribePackageCategoryPopupSignal>()->Dispatch(
            config::GetConfig<ShopNewSubscribePackageConfig>()->GetProductInfos());
    }

private:
    Ref<MainCharacterData> hero;
};

// Reminds of the newer kind only.
class SubscribePackageAutoNotify : public items::AbsPopupNotify {
    static Ref<ISubscribePackageLogic> Run() { return NewSubscription(*CurrentHero()); }
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override { return !TodayHasShowSubscribePackagePopup() && Run()->IsBought(); }
    void Process(Callback<> onContinue, Callback<>) override {
        // Asks again, as the run may have changed since IsNotify. Either way onContinue is passed
        // on or called, because the notifies after this one wait for it.
        if (const auto run = Run(); run->IsBought()) ShowRun(run, onContinue);
        else onContinue();
    }
    void OnShow() override { SaveCurrentTimeShowSubscribePackagePopup(); }
};

const items::Notices reminder(items::NotifyRank::SubscribePackage, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<SubscribePackageAutoNotify>());
});

}

Ref<AbsCardViewParameter> SubscribePackageCard(MainCharacterData& hero) {
    return Make<SubscribePackageCardViewParameter>(hero);
}

static constexpr live::LastShown runShown{PreferenceStore::LAST_TIME_SHOW_SUBSCRIBE_PACKAGE, live::LastShown::EachHero};
void SaveCurrentTimeShowSubscribePackagePopup() { runShown.Save(); }
bool TodayHasShowSubscribePackagePopup() { return runShown.WasToday(); }

// ---- Buying and claiming

namespace {

using BuySubscriptionPackageCmd = BuyInStoreCmd<NewSubscribePackageProductInfo>;

// The run goes to the hero who is current when the store delivers.
void Begin(const NewSubscribePackageProductInfo& product) {
    auto hero = CurrentHero();
    auto& runs = hero->newSubscribePackageBoughtDatas;
    // A last record that was never bought is filled; otherwise a new one is appended, and the
    // unclaimed days of the earlier run stay as they are.
    if (runs.empty() || runs.back()->HasBought()) runs.push_back(Make<NewSubscribePackageBoughtData>());
    auto run = runs.back();
    run->boughtTime = TimeUtils::CurrentTimeInSecond();
    run->dayCount = product.day;
    run->productId = product.productId;
    // Marks the tickets as credited, which the next line does. With a lower number
    // ValidateVideoTickets would credit the remaining days again.
    run->ticketDays = run->dayCount;
    PayForTickets(*hero, product.dailyVideoTicket, product.day);
    // Comes after PayForTickets, so that it finds the new daily amount and stock.
    player_data::UserResourcesUtils::ResetVideoTicket(*hero);
    SignalManager::Get<OnBuySubscriptionPackageSuccessSignal>()->Dispatch();
    SignalManager::Get<HideNewSubscribePackageCategoryPopupSignal>()->Dispatch();
    // Wraps this very run; GetSubscribePackageLogic might choose another one whose reward waits.
    ShowRun(Make<NewSubscribePackageLogic>(run));
}

class ClaimSubscriptionPackageRewardCmd : public Command {
    Inject<int> day;
    Inject<ISubscribePackageLogic> subscription;
    Inject<OnClaimSubscriptionPackageRewardSuccessSignal> onClaimed;

    void Execute() override {
        // A second signal for the same day, as from a double tap, ends here without a message.
        if (!subscription->CanClaimRewardSubscriptionPackage(day)) return;
        // Marked before the signal and the rewards, so whoever reacts to either already sees the
        // day as claimed.
        subscription->Claim(day);
        onClaimed->Dispatch();
        player_data::GiveRewards(subscription->GetListSubscribeItemInfos(day),
                                 player_data::RewardReason::SubscriptionPackage);
    }
};

const StoreProducts products(StoreFamily::Subscription, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<NewSubscribePackageProductInfo> product;
    if (!config::GetConfig<ShopNewSubscribePackageConfig>()->FindShopPackProductInfoBySku(id, product)) return {};
    // The lambda holds its own reference to the product, because the delivery may come long after
    // this lookup has returned. The text built below is "subcribe_30" for a product of 30 days.
    const auto deliver = [product] { Begin(*product); };
    return StoreGoods(*product, deliver, "subcribe_" + ToText(product->day)).ReportAsPackage("SubscriptionPackage", id);
});

void BindSubscriptions(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<BuySubscriptionPackageSignal>().To<BuySubscriptionPackageCmd>();
    commands.Bind<ClaimSubscriptionPackageRewardSignal>().To<ClaimSubscriptionPackageRewardCmd>();
}
const app::Feature feature("subscriptions", BindSubscriptions);

bool IsRewardWaiting(MainCharacterData& hero) { return GetSubscribePackageLogic(hero)->IsRewardWaiting(); }
// Shown until a subscription is bought, and after that only while a reward waits: once day 3 is
// claimed and nothing else is open, the button is gone until day 4. The card is made anew for each
// click, so both places share its OnClick.
const lobby::HomeButton homeButton(
    {.place = "Offers/Subscription",
     .open = [](auto& button) { SubscribePackageCard(*CurrentHero())->OnClick(button); },
     .feature = app::FeatureName::SubscribePackage,
     .isShown =
         [](auto& hero) { return !hero.GetNewSubscriptionPackageBoughtData()->HasBought() || IsRewardWaiting(hero); },
     .isFirst = &IsRewardWaiting});  // what is paid for comes before all offers, or these may leave it no room

}
}
