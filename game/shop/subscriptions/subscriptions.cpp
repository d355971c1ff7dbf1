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

bool ISubscribePackageLogic::IsBought() { return Run()->HasBought(); }
std::int64_t ISubscribePackageLogic::DayRemaining() { return Run()->DayRemaining(TimeUtils::CurrentTimeInSecond()); }
int ISubscribePackageLogic::Today() { return int(Run()->Today(TimeUtils::CurrentTimeInSecond())); }

bool ISubscribePackageLogic::CanClaimRewardSubscriptionPackage(int day) {
    if (!IsBought() || Run()->HasClaimed(day)) return false;
    return day == 0 || (DayRemaining() >= 0 && Today() >= day);
}
bool ISubscribePackageLogic::IsRewardWaiting() {
    if (!IsBought()) return false;
    for (int day = 0; day <= DayCount(); ++day)
        if (CanClaimRewardSubscriptionPackage(day)) return true;
    return false;
}
bool ISubscribePackageLogic::HasClaimRewardSubscriptionPackage(int day) { return IsBought() && Run()->HasClaimed(day); }
void ISubscribePackageLogic::Claim(int day) { Run()->Claim(day); }

std::string ISubscribePackageLogic::Title() {
    auto product = ProductInfo();
    return product ? LocalizationText::GetString(product->name) : "";
}

namespace {

class NewSubscribePackageLogic : public ISubscribePackageLogic {
    using Product = Ref<NewSubscribePackageProductInfo>;
    static Product Subscribed() {
        const int id = CurrentHero()->GetNewSubscriptionPackageBoughtData()->productId;
        return config::GetConfig<ShopNewSubscribePackageConfig>()->GetProductInfoWithProductId(id);
    }
    Ref<config::IProductInfo> ProductInfo() override { return Subscribed(); }
    int DayCount() override {
        auto product = Subscribed();
        return product ? product->day : 0;
    }
    int DailyVideoTickets() override {
        auto product = Subscribed();
        return product ? product->dailyVideoTicket : 0;
    }

    // Video tickets come by themselves.
    ItemList GetListSubscribeItemInfos(int day) override {
        auto product = Subscribed();
        if (!product) return {};
        auto items = config::GetConfig<ShopNewSubscribePackageConfig>()->GetRewardInfo(product->productId, day);
        std::erase_if(items, [](auto& item) { return item->type == ItemType::VideoTicket; });
        return items;
    }
    Ref<SubscribePackageBoughtData> Run() override { return CurrentHero()->GetNewSubscriptionPackageBoughtData(); }
};

class OldSubscribePackageLogic : public ISubscribePackageLogic {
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
    Ref<SubscribePackageBoughtData> Run() override { return CurrentHero()->GetOldSubscriptionPackageBoughtData(); }
};

}

Ref<ISubscribePackageLogic> GetSubscribePackageLogic(MainCharacterData& hero) {
    if (hero.GetOldSubscriptionPackageBoughtData()->HasBought()) return Make<OldSubscribePackageLogic>();
    return Make<NewSubscribePackageLogic>();
}

void ValidateVideoTicket(MainCharacterData& hero) {
    const auto run = hero.GetNewSubscriptionPackageBoughtData();
    const auto product =
        run->HasBought()
            ? config::GetConfig<ShopNewSubscribePackageConfig>()->GetProductInfoWithProductId(run->productId)
            : nullptr;
    const bool isExpired = run->HasBought() && run->IsExpired(TimeUtils::CurrentTimeInSecond());
    if (isExpired && !product) run->Claim(0);  // it has left the table: what still waits can't be shown
    if (!run->HasBought() || isExpired) {
        hero.videoTicket.SetupConfig(0, 0);
        return hero.videoTicket.SetCurrentKey(0);
    }
    const int daily = product ? product->dailyVideoTicket : 0;
    hero.videoTicket.SetupConfig(daily, std::numeric_limits<int>::max());
    Log("Video Ticket Daily: {}", daily);
}

// ---- The card, and the daily reminder

namespace {

void ShowRun(const Ref<ISubscribePackageLogic>& subscription, Callback<> onClose = {}) {
    SignalManager::Get<ShowSubscribePackagePopupSignal>()->Dispatch(subscription, {std::move(onClose)});
}

class SubscribePackageCardViewParameter : public AbsCardViewParameter {
public:
    explicit SubscribePackageCardViewParameter(Ref<ISubscribePackageLogic> subscription)
        : subscription(std::move(subscription)) {}
    std::string Title() override { return PackCardTitle("SUBSCRIPTION_PACKAGE_TITLE"); }
    std::string Icon() override { return "icon_subscriptionPackage"; }
    void OnClick(const Ref<GameObject>&) override {
        if (subscription->IsBought()) return ShowRun(subscription);
        SignalManager::Get<ShowNewSubscribePackageCategoryPopupSignal>()->Dispatch(
            config::GetConfig<ShopNewSubscribePackageConfig>()->GetProductInfos());
    }

private:
    Ref<ISubscribePackageLogic> subscription;
};

class SubscribePackageAutoNotify : public items::AbsPopupNotify {
    static bool IsRunning() { return CurrentHero()->GetNewSubscriptionPackageBoughtData()->HasBought(); }
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override { return !TodayHasShowSubcribePackagePopup() && IsRunning(); }
    void Process(Callback<> onContinue, Callback<>) override {
        if (IsRunning()) ShowRun(Make<NewSubscribePackageLogic>(), onContinue);
        else onContinue();
    }
    void OnShow() override { SaveCurrentTimeShowSubcribePackagePopup(); }
};

const items::Notices reminder(items::NotifyRank::SubscribePackage, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<SubscribePackageAutoNotify>());
});

}

Ref<AbsCardViewParameter> SubscribePackageCard(MainCharacterData& hero) {
    return Make<SubscribePackageCardViewParameter>(GetSubscribePackageLogic(hero));
}

static constexpr live::LastShown runShown{PreferenceStore::LAST_TIME_SHOW_SUBCRIBE_PACKAGE, live::LastShown::EachHero};
void SaveCurrentTimeShowSubcribePackagePopup() { runShown.Save(); }
bool TodayHasShowSubcribePackagePopup() { return runShown.WasToday(); }

// ---- Buying and claiming

namespace {

using BuySubscriptionPackageCmd = BuyInStoreCmd<NewSubscribePackageProductInfo>;

// During a run it begins anew, and what was claimed stays claimed: a result that comes twice must not pay twice.
class BuySubscriptionPackageSuccessCmd : public Command {
    Inject<NewSubscribePackageProductInfo> product;
    Inject<OnBuySubscriptionPackageSuccessSignal> onBought;
    Inject<HideNewSubscribePackageCategoryPopupSignal> hideOffers;
    Inject<ClaimSubscriptionPackageRewardSignal> claim;

    void Execute() override {
        auto hero = CurrentHero();
        auto run = hero->GetNewSubscriptionPackageBoughtData();
        if (run->HasBought() && run->IsExpired(TimeUtils::CurrentTimeInSecond())) {  // and kept for one reward
            claim->Dispatch(0, Make<NewSubscribePackageLogic>());
            run = hero->GetNewSubscriptionPackageBoughtData();
        }
        run->boughtTime = TimeUtils::CurrentTimeInSecond();
        run->dayCount = product->day;
        run->productId = product->productId;
        ValidateVideoTicket(*hero);
        player_data::UserResourcesUtils::ResetVideoTicket(*hero);
        onBought->Dispatch();
        hideOffers->Dispatch();
        ShowRun(Make<NewSubscribePackageLogic>());
    }
};

class ClaimSubscriptionPackageRewardCmd : public Command {
    Inject<int> day;
    Inject<ISubscribePackageLogic> subscription;
    Inject<OnClaimSubscriptionPackageRewardSuccessSignal> onClaimed;

    void Execute() override {
        if (!subscription->IsBought() || subscription->HasClaimRewardSubscriptionPackage(day)) return;
        const auto rewards = subscription->GetListSubscribeItemInfos(day);  // the last claim may end the run
        subscription->Claim(day);
        onClaimed->Dispatch();
        player_data::GiveRewards(rewards, Methods::Value(SoulChangeSources::Subscription),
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
