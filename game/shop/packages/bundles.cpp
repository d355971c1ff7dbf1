/*
 * Takes a bundle from the buy button to its delivery and keeps count of how often it was bought.
 * BuyWithinLimit dispatches the buy signal, whose command notes the time and opens the store. The
 * store entry at the end finds the bundle by its id and dispatches the success signal, whose
 * command counts the purchase and hands out the goods. The looks on display and the time of the
 * order are shared state that the delivery reads, so both must be set before it.
 */
#include "game/shop/packages/bundles.h"
#include "engine/core/text.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/pets/pet_signals.h"
#include "game/config/remote/remote_settings.h"
#include "game/config/shop/shop_config.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/records/bought_data.h"
#include "game/shop/gallery/gallery_data.h"
#include "game/shop/packages/package_signals.h"
#include "game/shop/payment_service.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/store_products.h"
#include "game/ui_services/common_popups.h"

namespace shop {

using namespace player_data;
using app::LocalizationText;
using app::SignalManager;
using app::TimeUtils;
using config::BundlePackageProductInfo;
using config::FirebaseRemoteConfigUtils;

static constexpr const char *weeklyReset = "reset_iap_enabled", *dayOfReset = "reset_iap_dow";

// ---- Looks

void CurrentBundlePackageRewardVisualInfo::SetVisualId(items::EquipmentType type, std::vector<int> visualIds) {
    // Drops the earlier look of this type first, so the list holds at most one for each type set
    // here.
    std::erase_if(currentEquipmentVisualInfos, [&](auto& look) { return look.EquipmentType == type; });
    items::VisualId look;
    look.EquipmentType = type;
    look.visualIds = std::move(visualIds);
    currentEquipmentVisualInfos.push_back(std::move(look));
}

void CurrentBundlePackageRewardVisualInfo::Clear() {
    currentPetVisualId = -1;
    currentEquipmentVisualInfos.clear();
}

// ---- The limit

static Ref<BundlePackageBoughtData> Bought() { return CurrentHero()->GetBundlePackageBoughtData(); }

// Reaching the limit is enough: with a buyCount of 2 the second purchase closes the bundle, and
// with 0 it is closed from the start.
bool HasReachedLimit(const BundlePackageProductInfo& bundle) {
    return Bought()->GetPurchasedCount(bundle.productId) >= bundle.buyCount;
}

std::string TextAvailable(const BundlePackageProductInfo& bundle) {
    const char* form = HasReachedLimit(bundle) ? "PACKAGE_PURCHASE_FULL" : "PACKAGE_PURCHASE_COUNT";
    std::string text = LocalizationText::Format(form, Bought()->GetPurchasedCount(bundle.productId), bundle.buyCount);
    if (!FirebaseRemoteConfigUtils::GetBool(weeklyReset)) return text;
    const std::string day = LocalizationText::GetString(ToUpper(FirebaseRemoteConfigUtils::GetString(dayOfReset)));
    return text + " " + LocalizationText::Format("PACKAGE_PURCHASE_RESET", day);
}

// None, also for what is no day: then a week is seven days long.
static std::optional<DayOfWeek> DayOfReset() {
    const std::string text = FirebaseRemoteConfigUtils::GetString(dayOfReset);
    if (auto number = FindNumber<int>(text)) return DayOfWeek(*number);
    return FindDayOfWeek(text);
}

// Finds the first reset day strictly after the last reset, at midnight. For a reset on Wednesday
// and Monday as the day, that is 5 days on. After a reset on a Monday the loop meets no Monday in
// days 1 to 6, so it is 7.
static Date NextReset(int lastTimeReset) {
    const Date last = TimeUtils::ParseToDateTime(lastTimeReset).Midnight();
    for (int days = 1; days < 7; ++days)
        if (last.AddDays(days).DayOfWeek() == DayOfReset()) return last.AddDays(days);
    return last.AddDays(7);
}

void CheckWeeklyReset(MainCharacterData& hero) {
    // Reads the field directly, as it may be empty; then there is no count to reset.
    auto& bought = hero.BundlePackageBoughtData;
    if (!bought || !FirebaseRemoteConfigUtils::GetBool(weeklyReset)) return;
    if (NextReset(bought->GetLastResetTime()) <= TimeUtils::CurrentTime()) bought->ResetPurchasedCount();
}

void BuyWithinLimit(const Ref<BundlePackageProductInfo>& bundle) {
    if (HasReachedLimit(*bundle)) return ui_services::Refuse("PURCHASE_LIMITED");
    // Holds the bundle by value, because the question about an owned costume may be answered after
    // this method has returned.
    auto buy = [bundle] { SignalManager::Get<BuyBundlePackageSignal>()->Dispatch(bundle); };
    if (!config::GetConfig<items::CosmeticGalleryConfig>()->HasCostumeOf(*bundle)) return buy();
    ui_services::AskYesOrNo(LocalizationText::GetString("PACKAGE_COSTUME_OWNED"), buy);
}

// ---- The goods

ItemList RewardsOf(const BundlePackageProductInfo& bundle) {
    ItemList rewards;
    for (auto& row : config::GetConfig<config::ShopConfig>()->GetBundlePackageRewardInfos(bundle.productId))
        rewards.push_back(row->GetItemInfo());
    return rewards;
}

void OrderPackage(const config::IProductInfo& product) {
    // The time is set before the save and the save comes before the store, so a delivery after a
    // restart can still tell when the order was made.
    Bought()->timeOfOrder = TimeUtils::CurrentTimeInSecond();
    SaveNow();  // perhaps only the next start delivers it
    BuyInStore(product);
}

// Judges the event by the time of the order, so a bundle ordered during it is doubled even if it
// arrives later. Without a noted order the present counts.
static bool WasOrderedDoubled() {
    const int ordered = Bought()->timeOfOrder;
    return DoublePackageValueEventUtilities::IsEnableEvent(ordered > 0 ? TimeUtils::ParseToDateTime(ordered)
                                                                       : TimeUtils::CurrentTime());
}

void GrantPackage(const ItemList& rewards, RewardReason reason) {
    auto onDisplay = app::Service::Get<CurrentBundlePackageRewardVisualInfo>();
    // Each item takes its look off this list, so two ancients differ as they did on display.
    const auto looks = std::make_shared<ItemInfo::Looks>(onDisplay->GetListVisualIdPrefer());
    for (auto& reward : rewards) {
        if (reward->type == ItemType::RandomPet) reward->petVisualIdPrefer = onDisplay->GetPetVisualId();
        if (reward->type == ItemType::RandomEquipment) reward->preferredLooks = looks;
    }
    // Doubling has to come before GiveRewards, which hands out the items as they are by then.
    if (WasOrderedDoubled()) DoublePackageValueEventUtilities::ApplyDoubleValue(rewards);
    GiveRewards(rewards, reason);
}

namespace {

// Tests the limit again, since the count may have changed while the costume question was open, and
// a signal dispatched from elsewhere has not passed BuyWithinLimit.
class BuyBundlePackageCmd : public Command {
    Inject<BundlePackageProductInfo> product;
    Inject<BuyBundlePackageFailureSignal> fail;
    void Execute() override {
        if (HasReachedLimit(**product)) fail->Dispatch(LocalizationText::PURCHASE_LIMITED);
        else OrderPackage(**product);
    }
};

class BuyBundlePackageSuccessCmd : public Command {
    Inject<BundlePackageProductInfo> product;
    Inject<OnBuyBundlePackageSuccessSignal> onSuccess;
    Inject<items::UpdatePetListInventorySignal> updatePets;
    // The purchase is counted and the goods are given before the signals go out, so listeners find
    // the new state. The save comes last and covers both.
    void Execute() override {
        Bought()->BoughtProduct(product->productId);
        GrantPackage(RewardsOf(**product), RewardReason::FirstTopUp);
        onSuccess->Dispatch(product.Get());
        updatePets->Dispatch();
        SaveSoon();
    }
};

// An id that belongs to no bundle yields nothing. Otherwise the delivery closure keeps the product
// and goes through the success signal, so the granting stays in one command.
const StoreProducts bundles(StoreFamily::Bundle, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<BundlePackageProductInfo> product;
    if (!config::GetConfig<config::ShopConfig>()->FindBundlePackageProductInfoBySku(id, product)) return {};
    auto deliver = [product] { SignalManager::Get<BuyBundlePackageSuccessSignal>()->Dispatch(product); };
    return StoreGoods(*product, deliver, product->goodName)
        .ReportAsPackage(product->goodName, id, product->appendPostfixForMetric);
});

void BindBundles(Context& context) {
    context.commandBinder->Bind<BuyBundlePackageSignal>().To<BuyBundlePackageCmd>();
    context.commandBinder->Bind<BuyBundlePackageSuccessSignal>().To<BuyBundlePackageSuccessCmd>();
}
const app::Feature feature("bundles", BindBundles);

}
}
