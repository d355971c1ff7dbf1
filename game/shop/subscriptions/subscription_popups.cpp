// The run of a subscription with its rewards, what is on offer, and the badge that leads there.
#include "engine/scene/mediator_of.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/day_change.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/pack_view.h"
#include "game/shop/shop_utils.h"
#include "game/shop/subscriptions/subscriptions.h"
#include "game/ui_services/badge.h"

namespace shop {
namespace {

using app::SignalManager;
using app::TimeUtils;
using config::NewSubscribePackageProductInfo;
using player_data::CurrentHero;
using player_data::PreferenceStore;
using ui_services::LocalizationText;
using ui_services::PopupCamera;

// ---- The run

class SubscribePackagePopup : public PackageRowsPopup {
    // OnFrame and UpdateData read the subscription that only Show sets, so Show must come before
    // the first frame.
    RECORD(SubscribePackagePopup, PackageRowsPopup)
    FIELD(Ref<Label>, lb_dayRemaining);

    void Show(const Ref<ISubscribePackageLogic>& subscription, const ShowSubscribePackageParameters& parameters) {
        parameter = subscription;
        onClosePopup = parameters.onClosePopup;
        ShowRows(*parameter->ProductInfo(), Rewards());
        wg_sale->SetActive(false);  // it is bought
        SaveCurrentTimeShowSubscribePackagePopup();
    }
    void UpdateData() {
        // Signals can arrive while the popup is closed. Without this test it would rebuild its
        // rows or hide once more.
        if (!ActiveAndEnabled()) return;
        if (!parameter->IsBought()) return Hide();  // it is over, and nothing of it waits
        UpdateRows(Rewards());
    }
    void Hide() override {
        PackageRowsPopup::Hide();
        // The callback is taken out before it runs, so it runs once for each Show. If it opens
        // this popup again, the new callback is not wiped afterwards.
        std::exchange(onClosePopup, {})();
    }

protected:
    void OnFrame() override {
        // Written each frame, since the wait for the next day runs on while the popup is open.
        // Once the subscription is over the label keeps its last text.
        if (parameter->IsBought()) lb_dayRemaining->text = DaysLeft();
    }

private:
    std::vector<PackageRow> Rewards() {
        std::vector<PackageRow> days;
        // Day 0 is the reward that comes at once, and the last day is included, so a DayCount of
        // 30 gives 31 rows.
        for (int day = 0; day <= parameter->DayCount(); ++day)
            days.push_back({.tip = day == 0 ? std::string(LocalizationText::INSTANTLY)
                                            : LocalizationText::Format("SUBSCRIPTION_DAILY", day),
                            .rewards = parameter->GetListSubscribeItemInfos(day),
                            .canClaim = parameter->CanClaimRewardSubscriptionPackage(day),
                            .isClaimed = parameter->HasClaimRewardSubscriptionPackage(day),
                            .onClaim = [subscription = parameter, day] {
                                // Bound to the subscription this row was made for, not to the
                                // member, which a later Show may replace. The row changes only
                                // when the success signal leads to UpdateData.
                                SignalManager::Get<ClaimSubscriptionPackageRewardSignal>()->Dispatch(day, subscription);
                            }});
        return days;
    }

    // The order of the tests matters: a reward that still waits after the last day comes first,
    // then the countdown for video tickets, then the plain number of days.
    std::string DaysLeft() {
        if (parameter->DayRemaining() <= 0 && parameter->IsRewardWaiting())
            return LocalizationText::GetString("SUBSCRIPTION_WAITS");
        if (CurrentHero()->videoTicketsToCome > 0 && parameter->DayRemaining() > 0)
            return LocalizationText::Format("SUBSCRIPTION_DAY_REMAINING_NEW", TimeUtils::WaitForNextDay(),
                                            parameter->DayRemaining());
        // The remaining days may fall below zero; -2 is shown as 0.
        return LocalizationText::GetString("SUBSCRIPTION_DAY_REMAINING") + ": " +
               ToText(std::max<std::int64_t>(parameter->DayRemaining(), 0));
    }

    Ref<ISubscribePackageLogic> parameter;
    Callback<> onClosePopup;
};

class SubscribePackagePopupMediator : public MediatorOf<SubscribePackagePopup> {
    RECORD(SubscribePackagePopupMediator, Mediator)
    void OnRegister() override {
        // A purchase, a claim and a new date all end in UpdateData, which reads the state of each
        // day afresh.
        Listen<OnBuySubscriptionPackageSuccessSignal, OnClaimSubscriptionPackageRewardSuccessSignal,
               player_data::OnDateChangedSignal>(&SubscribePackagePopup::UpdateData);
    }
};

class ShowSubscribePackagePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ISubscribePackageLogic> parameter;
    Inject<ShowSubscribePackageParameters> showParameter;
    void Execute() override {
        const auto product = parameter->ProductInfo();
        // Show dereferences the product, so a missing one must end here, before the popup is made.
        // The close callback still runs, so that whoever waits for the popup can go on.
        if (!product) return showParameter->onClosePopup();  // it has left the table
        GetInstance<SubscribePackagePopup>("GUIPrefabs/Shop/SubscribePackagePopup", PopupCamera::UI_3)
            ->Show(parameter.Get(), showParameter);
        services::SendShopAndIapShowPackageBundle({}, "SubscriptionPackage", product->GetFinalSku());
    }
};

// ---- On offer

class NewSubscribePackageCategoryPopup : public PackListPopup {
    RECORD(NewSubscribePackageCategoryPopup, PackListPopup)
    FIELD(Ref<GameObject>, videoTicketDescObj);  // what the tickets are for

    // Each pack keeps its own product for its button, so the list of offers need not outlive this
    // call.
    void Show(const SubscriptionOffers& products) {
        std::vector<Pack> packs;
        for (auto& product : products)
            packs.push_back({.product = product, .rewards = RewardDescription(*product), .onBuy = [product] {
                                 SignalManager::Get<BuySubscriptionPackageSignal>()->Dispatch(product);
                             }});
        ShowPacks(LocalizationText::GetString("SUBSCRIPTION_PACKAGE_TITLE"), packs);
        // One offer with a daily video ticket is enough to show the description; with no offers it
        // is hidden.
        videoTicketDescObj->SetActive(
            std::ranges::any_of(products, [](auto& product) { return product->HasDailyVideoTicket(); }));
    }

private:
    // Tells of the first two rewards what comes at once and what each day brings; of a third only the latter.
    static std::string RewardDescription(const NewSubscribePackageProductInfo& product) {
        const auto rewards =
            config::GetConfig<config::ShopNewSubscribePackageConfig>()->GetRewardInfos(product.productId);
        // Both formats read the first two rewards, so with fewer the index would run past the end.
        if (rewards.size() < 2) return "";
        const auto instantly = [&](std::size_t i) {
            return ShopUtils::GetRewardLocalize(rewards[i]->GetInstantlyReward());
        };
        const auto daily = [&](std::size_t i) { return ShopUtils::GetRewardLocalize(rewards[i]->GetDailyReward()); };
        // Exactly two rewards use the shorter format. From three on the longer one is used, and a
        // fourth reward would not be mentioned.
        if (rewards.size() == 2)
            return LocalizationText::Format("SUBSCRIBE_PACKAGE_REWARD_FORMAT", instantly(0), instantly(1), daily(0),
                                            daily(1), product.day);
        // The daily part of the third reward stands last, so the first five arguments keep the
        // order of the shorter format.
        return LocalizationText::Format("SUBSCRIBE_PACKAGE_REWARD_FORMAT_NEW", instantly(0), instantly(1), daily(0),
                                        daily(1), product.day, daily(2));
    }
};

class NewSubscribePackageCategoryPopupMediator : public MediatorOf<NewSubscribePackageCategoryPopup> {
    RECORD(NewSubscribePackageCategoryPopupMediator, Mediator)
    void OnRegister() override {
        // Lets other code close the offers by a signal, without holding the popup.
        Listen<HideNewSubscribePackageCategoryPopupSignal>(&NewSubscribePackageCategoryPopup::Hide);
    }
};

class ShowNewSubscribePackageCategoryPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<SubscriptionOffers> ProductInfos;
    void Execute() override {
        GetInstance<NewSubscribePackageCategoryPopup>("GUIPrefabs/Shop/NewSubscribePackageCategoryPopup",
                                                      PopupCamera::UI_3)
            ->Show(ProductInfos);
        // SubscribeButtonNotify reads this flag: once it is set, the badge no longer calls
        // attention to the offers.
        PreferenceStore::SetBool(PreferenceStore::HAS_VIEW_SUBSCRIBE_PACKAGE, true);
        SendViewOfPackage("NewSubScribePackage");
    }
};

// ---- The badge: a reward waits, or the offers were never looked at

class SubscribeButtonNotify : public ui_services::AbsButtonNotify {
    RECORD(SubscribeButtonNotify, ui_services::AbsButtonNotify)
    FIELD(Ref<GameObject>, claim);  // shown over the mark for the former
    // Asking also updates the claim mark, so this is more than a query. With a running
    // subscription only a waiting reward counts; without one, only whether the offers were ever
    // opened.
    bool IsNotify() override {
        const auto subscription = GetSubscribePackageLogic(*CurrentHero());
        const bool canClaim = subscription->IsRewardWaiting();
        // Set before either return, so that the mark is also switched off when nothing waits.
        claim->SetActive(canClaim);
        if (subscription->IsBought()) return canClaim;
        return !PreferenceStore::GetBool(PreferenceStore::HAS_VIEW_SUBSCRIBE_PACKAGE);
    }

protected:
    void OnCreate() override {
        AbsButtonNotify::OnCreate();
        battle::InstantiateUIFx(battle::EffectPathIndex::ButtonHotDeal, gameObject, -3, false);
    }
};

void BindSubscriptionPopups(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowSubscribePackagePopupSignal>().To<ShowSubscribePackagePopupCmd>();
    commands.Bind<ShowNewSubscribePackageCategoryPopupSignal>().To<ShowNewSubscribePackageCategoryPopupCmd>();
    // Without these two bindings the popups would still open, but their mediators would not listen
    // for the signals that refresh or close them.
    context.mediationBinder->Bind<SubscribePackagePopup>().To<SubscribePackagePopupMediator>();
    context.mediationBinder->Bind<NewSubscribePackageCategoryPopup>().To<NewSubscribePackageCategoryPopupMediator>();
}

const Registered<SubscribePackagePopup, NewSubscribePackageCategoryPopup, SubscribeButtonNotify> registered;
const app::Feature feature("subscription popups", BindSubscriptionPopups);

}
}
