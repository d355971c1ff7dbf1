#include "game/shop/subscriptions/subscriptions.h"
#include "engine/core/log.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/last_shown.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/records/soul_change_sources.h"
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
using player_data::Methods;
using player_data::PreferenceStore;
using player_data::SoulChangeSources;

// ---- A run

ISubscribePackageLogic::ISubscribePackageLogic(Ref<SubscribePackageBoughtData> run) : run(std::move(run)) {}

bool ISubscribePackageLogic::IsBought() { return run->HasBought() && !run->IsOver(TimeUtils::CurrentTimeInSecond()); }
std::int64_t ISubscribePackageLogic::DayRemaining() { return run->DayRemaining(TimeUtils::CurrentTimeInSecond()); }
int ISubscribePackageLogic::Today() { return int(run->Today(TimeUtils::CurrentTimeInSecond())); }

bool ISubscribePackageLogic::CanClaimRewardSubscriptionPackage(int day) {
    if (!IsBought() || run->HasClaimed(day)) return false;
    return day == 0 || (DayRemaining() >= 0 && Today() >= day);
}
bool ISubscribePackageLogic::IsRewardWaiting() {
    if (!IsBought()) return false;
    for (int day = 0; day <= DayCount(); ++day)
        if (CanClaimRewardSubscriptionPackage(day)) return true;
    return false;
}
bool ISubscribePackageLogic::HasClaimRewardSubscriptionPackage(int day) { return IsBought() && run->HasClaimed(day); }
void ISubscribePackageLogic::Claim(int day) { run->Claim(day); }

std::string ISubscribePackageLogic::Title() {
    auto product = ProductInfo();
    return product ? LocalizationText::GetString(product->name) : "";
}

namespace {

class NewSubscribePackageLogic : public ISubscribePackageLogic {
public:
    explicit NewSubscribePackageLogic(const Ref<NewSubscribePackageBoughtData>& run)
        : ISubscribePackageLogic(run), product(ProductOf(*run)) {}
    static Ref<NewSubscribePackageProductInfo> ProductOf(const NewSubscribePackageBoughtData& run) {
        if (!run.HasBought() || run.IsOver(TimeUtils::CurrentTimeInSecond())) return nullptr;
        return config::GetConfig<ShopNewSubscribePackageConfig>()->GetProductInfoWithProductId(run.productId);
    }

private:
    Ref<config::IProductInfo> ProductInfo() override { return product; }
    int DayCount() override { return product ? product->day : 0; }
    int DailyVideoTickets() override { return product ? product->dailyVideoTicket : 0; }

    // Video tickets come by themselves.
    ItemList GetListSubscribeItemInfos(int day) override {
        if (!product) return {};
        auto items = config::GetConfig<ShopNewSubscribePackageConfig>()->GetRewardInfo(product->productId, day);
        std::erase_if(items, [](auto& item) { return item->type == ItemType::VideoTicket; });
        return items;
    }
    Ref<NewSubscribePackageProductInfo> product;
};

class OldSubscribePackageLogic : public ISubscribePackageLogic {
public:
    using ISubscribePackageLogic::ISubscribePackageLogic;

private:
    Ref<config::IProductInfo> ProductInfo() override {
        return config::GetConfig<ShopConfig>()->GetPackageProductInfo(config::PackageType::SubscriptionPackage);
    }
    int DayCount() override {
        auto reward = config::GetConfig<ShopConfig>()->GetSubscribePackageRewardInfo();
        return reward ? reward->dayCount : 0;
    }
    int DailyVideoTickets() override { return 0; }
    ItemList GetListSubscribeItemInfos(int day) override {
        return config::GetConfig<ShopConfig>()->GetListSubscribeItemInfos(day);
    }
};

Ref<ISubscribePackageLogic> NewSubscription(MainCharacterData& hero) {
    Ref<ISubscribePackageLogic> first;
    for (auto& run : hero.newSubscribePackageBoughtDatas) {
        auto subscription = Make<NewSubscribePackageLogic>(run);
        if (!subscription->IsRewardWaiting()) continue;
        if (!first || subscription->DayRemaining() < first->DayRemaining()) first = subscription;
    }
    return first ? first : Make<NewSubscribePackageLogic>(hero.GetNewSubscriptionPackageBoughtData());
}

}

Ref<ISubscribePackageLogic> GetSubscribePackageLogic(MainCharacterData& hero) {
    const auto old = hero.GetOldSubscriptionPackageBoughtData();
    if (old->HasBought()) return Make<OldSubscribePackageLogic>(old);
    return NewSubscription(hero);
}

// ---- Video tickets

// Under a clock that stood ahead as the day began, the run seemed to be over, and brought none.
static bool TakeOwedTicketDay(MainCharacterData& hero) {
    const int now = TimeUtils::CurrentTimeInSecond();
    bool isOwed = false;
    for (auto& run : hero.newSubscribePackageBoughtDatas) {
        if (!run->IsRunning(now) || run->ticketDays >= run->Today(now)) continue;
        ++run->ticketDays;
        isOwed = true;
    }
    return isOwed;
}

static void CountDailyTickets(MainCharacterData& hero) {
    const int now = TimeUtils::CurrentTimeInSecond();
    int daily = 0;
    for (auto& run : hero.newSubscribePackageBoughtDatas) {
        const auto product = NewSubscribePackageLogic::ProductOf(*run);
        if (product && run->IsRunning(now) && run->ticketDays <= run->dayCount) daily += product->dailyVideoTicket;
        // It has left the table: what still waits can't be shown.
        if (!product && run->HasBought() && run->IsExpired(now)) run->Claim(0);
    }
    hero.videoTicket.SetupConfig(daily, daily > 0 ? std::numeric_limits<int>::max() : 0);
    if (daily == 0) return hero.videoTicket.SetCurrentKey(0);
    Log("Video Ticket Daily: {}", daily);
}

void ValidateVideoTicket(MainCharacterData& hero) {
    const bool seemedOver = hero.videoTicket.maxKey == 0;
    CountDailyTickets(hero);
    const bool isBack = seemedOver && hero.videoTicket.maxKey > 0;
    if (isBack && TakeOwedTicketDay(hero)) player_data::UserResourcesUtils::ResetVideoTicket(hero);
}

void BringVideoTickets(MainCharacterData& hero) {
    for (auto& run : hero.newSubscribePackageBoughtDatas)
        if (run->IsRunning(TimeUtils::CurrentTimeInSecond())) ++run->ticketDays;
    CountDailyTickets(hero);
    player_data::UserResourcesUtils::ResetVideoTicket(hero);
}

// ---- The card, and the daily reminder

namespace {

void ShowRun(const Ref<ISubscribePackageLogic>& subscription, Callback<> onClose = {}) {
    SignalManager::Get<ShowSubscribePackagePopupSignal>()->Dispatch(subscription, {std::move(onClose)});
}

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

class SubscribePackageAutoNotify : public items::AbsPopupNotify {
    static bool IsRunning() { return CurrentHero()->GetNewSubscriptionPackageBoughtData()->HasBought(); }
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override { return !TodayHasShowSubcribePackagePopup() && IsRunning(); }
    void Process(Callback<> onContinue, Callback<>) override {
        if (IsRunning()) ShowRun(NewSubscription(*CurrentHero()), onContinue);
        else onContinue();
    }
    void OnShow() override { SaveCurrentTimeShowSubcribePackagePopup(); }
};

const items::Notices reminder(items::NotifyRank::SubscribePackage, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<SubscribePackageAutoNotify>());
});

}

Ref<AbsCardViewParameter> SubscribePackageCard(MainCharacterData& hero) {
    return Make<SubscribePackageCardViewParameter>(hero);
}

static constexpr live::LastShown runShown{PreferenceStore::LAST_TIME_SHOW_SUBCRIBE_PACKAGE, live::LastShown::EachHero};
void SaveCurrentTimeShowSubcribePackagePopup() { runShown.Save(); }
bool TodayHasShowSubcribePackagePopup() { return runShown.WasToday(); }

// ---- Buying and claiming

namespace {

using BuySubscriptionPackageCmd = BuyInStoreCmd<NewSubscribePackageProductInfo>;

class BuySubscriptionPackageSuccessCmd : public Command {
    Inject<NewSubscribePackageProductInfo> product;
    Inject<OnBuySubscriptionPackageSuccessSignal> onBought;
    Inject<HideNewSubscribePackageCategoryPopupSignal> hideOffers;

    void Execute() override {
        auto hero = CurrentHero();
        auto& runs = hero->newSubscribePackageBoughtDatas;
        if (runs.empty() || runs.back()->HasBought()) runs.push_back(Make<NewSubscribePackageBoughtData>());
        auto run = runs.back();
        run->boughtTime = TimeUtils::CurrentTimeInSecond();
        run->dayCount = product->day;
        run->productId = product->productId;
        run->ticketDays = 1;
        ValidateVideoTicket(*hero);
        player_data::UserResourcesUtils::ResetVideoTicket(*hero);
        onBought->Dispatch();
        hideOffers->Dispatch();
        ShowRun(Make<NewSubscribePackageLogic>(run));
    }
};

class ClaimSubscriptionPackageRewardCmd : public Command {
    Inject<int> day;
    Inject<ISubscribePackageLogic> subscription;
    Inject<OnClaimSubscriptionPackageRewardSuccessSignal> onClaimed;

    void Execute() override {
        if (!subscription->IsBought() || subscription->HasClaimRewardSubscriptionPackage(day)) return;
        subscription->Claim(day);
        onClaimed->Dispatch();
        player_data::GiveRewards(subscription->GetListSubscribeItemInfos(day),
                                 Methods::Value(SoulChangeSources::Subscription),
                                 player_data::RewardReason::SubscriptionPackage);
    }
};

const StoreProducts products(StoreFamily::Subscription, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<NewSubscribePackageProductInfo> product;
    if (!config::GetConfig<ShopNewSubscribePackageConfig>()->FindShopPackProductInfoBySku(id, product)) return {};
    const auto deliver = [product] { SignalManager::Get<BuySubscriptionPackageSuccessSignal>()->Dispatch(product); };
    return StoreGoods(*product, deliver, "subcribe_" + ToText(product->day)).ReportAsPackage("SubscriptionPackage", id);
});

void BindSubscriptions(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<BuySubscriptionPackageSignal>().To<BuySubscriptionPackageCmd>();
    commands.Bind<BuySubscriptionPackageSuccessSignal>().To<BuySubscriptionPackageSuccessCmd>();
    commands.Bind<ClaimSubscriptionPackageRewardSignal>().To<ClaimSubscriptionPackageRewardCmd>();
}
const app::Feature feature("subscriptions", BindSubscriptions);

}
}
