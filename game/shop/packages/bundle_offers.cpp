// Bundles that offer themselves when the player comes to a screen.
#include "game/shop/packages/bundle_offers.h"
#include "engine/core/text.h"
#include "game/analytics/shop_events.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/dungeon_config.h"
#include "game/config/remote/remote_settings.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/last_shown.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/shop/packages/bundles.h"
#include "game/ui_services/utils.h"

namespace shop {
namespace {

using app::SignalManager;
using app::TimeUtils;
using config::BundleTriggerInfo;
using config::BundleTriggers;
using config::BundleTriggerType;
using items::BoostItemType;
using player_data::CurrentHero;
using player_data::PreferenceStore;
using player_data::UserDataUtils;
using services::ItemLocationId;

constexpr int never = 999999;  // seconds

int SecondsSince(const std::string& stamp) { return TimeUtils::CurrentTimeInSecond() - PreferenceStore::GetInt(stamp); }

std::string StampOfScreen(const std::string& screen) {
    return Format(PreferenceStore::LAST_TIME_SHOW_BUNDLE_PACKAGE_IN_SCENE, screen);
}

// ---- What a trigger asks for

int NumberOr(int otherwise, const std::string& cookie) {
    if (auto number = FindNumber<int>(cookie)) return *number;
    LogError("trigger of a bundle: {} is no number", cookie);
    return otherwise;
}

// Splits "a;b" into its two ends. Parts after the second are ignored, and with fewer than two
// there is no range, which the callers take as a trigger that does not hold.
std::optional<std::pair<std::string, std::string>> FindRange(const std::string& cookie) {
    const auto ends = Split(cookie, ";");
    return ends.size() < 2 ? std::nullopt : std::optional(std::pair(ends[0], ends[1]));
}

// Both ends count: if the nodes parse to 10 and 20, a loss in 20 holds and one in 21 does not. An
// ID of -1, or one without dungeon info, counts as no loss.
bool HasLostBetween(const std::string& nodes) {
    const int lost = app::OfHero<BundlePackageOneProductNotifyManager>()->dungeonID;
    const auto range = FindRange(nodes);
    if (!range || lost < 0 || !config::Dungeons()->GetDungeonInfo(lost)) return false;
    int first = 0, last = 0;
    lobby::WorldMapUtils::ParseToNodeId(range->first, first);
    lobby::WorldMapUtils::ParseToNodeId(range->second, last);
    return first <= lost && lost <= last;
}

// Just the three names in the table can hold; other text gives false whatever the hero owns. A
// single potion left is enough to make HpPotion fail.
bool IsOutOfStock(const std::string& item) {
    const std::pair<const char*, BoostItemType> kinds[] = {{"SoulTicket", BoostItemType::BonusSoulGainTicket},
                                                           {"ExpTicket", BoostItemType::BonusExpGainTicket},
                                                           {"HpPotion", BoostItemType::HpPotion}};
    auto inventory = CurrentHero()->inventoryData;
    return std::ranges::any_of(
        kinds, [&](auto& kind) { return item == kind.first && inventory->GetQuantityOfBoostItem(kind.second) < 1; });
}

// Both texts must parse before they are compared. If one does not, the trigger is logged and
// fails, so a bad date holds the bundle back.
bool IsBetween(const std::string& days) {
    const auto range = FindRange(days);
    Date first, last;
    if (!range || !TimeUtils::ParseFromddMMyyyytoDateTime(range->first, first) ||
        !TimeUtils::ParseFromddMMyyyytoDateTime(range->second, last)) {
        LogError("trigger of a bundle: {} are no two days", days);
        return false;
    }
    return first <= TimeUtils::CurrentTime() && TimeUtils::CurrentTime() <= last;
}

// Gives nullptr for types that test something other than the screen, which is how Holds tells the
// two kinds apart. Spelling and case must match the names in Scene().
const char* ScreenOf(BundleTriggerType type) {
    switch (type) {
        case BundleTriggerType::MAIN: return "Main";
        case BundleTriggerType::WORLDMAP: return "worldMap";
        case BundleTriggerType::SHOP_RESOURCES: return "shopResources";
        case BundleTriggerType::SHOP_TREASURE: return "shopCard";
        case BundleTriggerType::SHOP_VENDOR: return "shopVendor";
        case BundleTriggerType::INVENTORY: return "inventory";
        case BundleTriggerType::CHEST: return "chest";
        case BundleTriggerType::PET_LIST: return "petList";
        default: return nullptr;
    }
}

// ---- The announcements, one for each category

class AbsBundlePackageProductNotify : public items::AbsPopupNotify {
public:
    explicit AbsBundlePackageProductNotify(std::string category) : category(std::move(category)) {}

    std::vector<std::string> SceneActive() override { return Scene(); }

    // A yes has effects: packages is filled for Process and the screen is stamped. A second call
    // for the same screen therefore meets a fresh stamp, and a GLOBAL_INTERVAL trigger that held
    // before may now fail.
    bool IsNotify(const std::string& screen) override {
        if (!config::FirebaseRemoteConfigUtils::GetBool("auto_notify_bundle")) return false;
        if (!lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::EnablePopupPackage)) return false;
        const auto products = GetPackagesCategory();
        packages.clear();
        if (!IsTriggered(screen)) return false;
        if (IsDueToday()) packages = products;
        if (packages.empty() || !CanBuy()) return false;
        // The new stamp is written before the popup is opened, so the old one is kept. GiveWay
        // puts it back, and an offer that gave way does not hold up GLOBAL_INTERVAL triggers on
        // that screen.
        stampBefore = PreferenceStore::GetInt(StampOfScreen(screen));
        PreferenceStore::SetInt(StampOfScreen(screen), TimeUtils::CurrentTimeInSecond());
        return true;
    }

    void GiveWay(const std::string& screen) override { PreferenceStore::SetInt(StampOfScreen(screen), stampBefore); }

    // Needs an IsNotify that returned true before it, since that fills packages. If opening the
    // popup throws, onContinue still runs, so the queue does not stand still.
    void Process(Callback<> onContinue, Callback<> onBreak) override {
        try {
            OnExecute(packages, onContinue, onBreak);
        } catch (const std::exception& error) {
            LogException(error);
            onContinue();
        }
    }

protected:
    using Products = config::ShopConfig::Bundles;
    virtual void OnExecute(const Products& products, const Callback<>& onContinue, const Callback<>& onBreak) = 0;
    virtual bool IsOneProduct() = 0;
    virtual std::vector<std::string> Scene() = 0;
    // Forgets the lost dungeon, so one defeat does not keep LOSE triggers holding after a bundle
    // was shown.
    void OnShow() override { app::OfHero<BundlePackageOneProductNotifyManager>()->Clear(); }

    const std::string category;

private:
    Products GetPackagesCategory() {
        return config::GetConfig<config::ShopConfig>()->GetBundlePackageProductInfosWithCategory(category);
    }

    // For a single bundle this is the key that ShowBundlePackageInfoParameter::OnShow writes. Both
    // must be built alike, or INTERVAL triggers and IsDueToday would miss the showing.
    std::string LastShown() {
        return Format(IsOneProduct() ? PreferenceStore::LAST_TIME_SHOW_BUNDLE_PACKAGE_ONE_PRODUCT
                                     : PreferenceStore::LAST_TIME_SHOW_BUNDLE_PACKAGE_THREE_PRODUCT,
                      category);
    }

    bool IsDueToday() {
        const std::string skip = Format(IsOneProduct() ? PreferenceStore::BUNDLE_PACKAGE_ONE_PRODUCT_SKiP_FOR_TODAY
                                                       : PreferenceStore::BUNDLE_PACKAGE_THREE_PRODUCT_SKIP_FOR_TODAY,
                                        category);
        // Not due only if the skip mark is set and the category was last shown today. A mark left
        // from yesterday has no effect, so it needs no clearing at midnight.
        return !PreferenceStore::GetBool(skip) || !live::LastShown{LastShown().c_str()}.WasToday();
    }

    // Looks at just the first one or three bundles, and one of them that can still be bought is
    // enough. With five bundles of which the first three are used up, the notice for three stays
    // away. The minimum keeps the range inside a shorter list.
    bool CanBuy() {
        const std::size_t shown = std::min<std::size_t>(packages.size(), IsOneProduct() ? 1 : 3);
        return std::any_of(packages.begin(), packages.begin() + std::ptrdiff_t(shown),
                           [](auto& bundle) { return !HasReachedLimit(*bundle); });
    }

    // The lists are alternatives, the triggers within a list are joint conditions. With {MAIN,
    // LEVEL 30} and {CHEST}, the chest screen holds at every level, the main screen up to level
    // 30.
    bool IsTriggered(const std::string& screen) {
        const auto lists =
            config::GetConfig<config::ShopConfig>()->GetBundlePackageCategoryInfo(category)->GetBundleTriggerInfo();
        return std::ranges::any_of(lists, [&](const BundleTriggers& list) { return AllHold(list, screen); });
    }

    // all_of is true for an empty list, so that is ruled out first. A trigger that throws fails
    // its own list only, and IsTriggered goes on to the next.
    bool AllHold(const BundleTriggers& list, const std::string& screen) try {
        return !list.empty() && std::ranges::all_of(list, [&](auto& trigger) { return Holds(trigger, screen); });
    } catch (const std::exception& error) {
        LogException(error);
        return false;
    }

    bool Holds(const BundleTriggerInfo& trigger, const std::string& screen) {
        const auto type = trigger.GetBundleTriggerType();
        if (auto* asked = ScreenOf(type)) return screen == asked;
        auto& cookie = trigger.cookies;
        switch (type) {
            case BundleTriggerType::LOSE: return HasLostBetween(cookie);
            case BundleTriggerType::OUT_OF_STOCK: return IsOutOfStock(cookie);
            // INTERVAL counts from the last showing of this category. GLOBAL_INTERVAL counts from
            // the stamp of this screen, whose key names no category, so another category's offer
            // delays this one too.
            case BundleTriggerType::INTERVAL: return SecondsSince(LastShown()) >= NumberOr(never, cookie);
            case BundleTriggerType::GLOBAL_INTERVAL:
                return SecondsSince(StampOfScreen(screen)) >= NumberOr(never, cookie);
            case BundleTriggerType::RATE: return ui_services::Utils::RandomRange(0, 101) <= NumberOr(0, cookie);
            case BundleTriggerType::AVAILABLE_TIME: return IsBetween(cookie);
            case BundleTriggerType::LEVEL: return UserDataUtils::GetCurrentCharacterLevel() <= NumberOr(0, cookie);
            default: return false;
        }
    }

    Products packages;
    int stampBefore = 0;
};

class BundlePackageThreeProductNotify : public AbsBundlePackageProductNotify {
public:
    using AbsBundlePackageProductNotify::AbsBundlePackageProductNotify;

protected:
    bool IsOneProduct() override { return false; }
    std::vector<std::string> Scene() override {
        return {"worldMap", "Main", "shopCard", "shopResources", "shopVendor", "inventory", "chest"};
    }
    void OnExecute(const Products& products, const Callback<>& onContinue, const Callback<>&) override {
        SignalManager::Get<ShowBundlePackageThreeProductPopupSignal>()->Dispatch(
            Make<DefaultBundlePackageThreeProductParameter>(products, category, onContinue,
                                                            ItemLocationId::MainSceneNotify));
    }
};

class BundlePackageOneProductNotify : public BundlePackageThreeProductNotify {
public:
    using BundlePackageThreeProductNotify::BundlePackageThreeProductNotify;

protected:
    bool IsOneProduct() override { return true; }
    std::vector<std::string> Scene() override {
        auto screens = BundlePackageThreeProductNotify::Scene();
        screens.push_back("petList");
        return screens;
    }
    // front() relies on packages not being empty, which IsNotify ensures before it returns true.
    // Unlike the popup for three, this one is also handed onBreak.
    void OnExecute(const Products& products, const Callback<>& onContinue, const Callback<>& onBreak) override {
        SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Dispatch(Make<ShowBundlePackageInfoParameter>(
            products.front(), category, ItemLocationId::MainSceneNotify, onContinue, onBreak));
    }
};

// Each category row gets a notice of its own; a row of any type but OneProduct gets the one for
// three.
const items::Notices notices(items::NotifyRank::BundlePackage, [](items::PopupNotifyManager& manager) {
    for (auto& row : config::GetConfig<config::ShopConfig>()->GetBundlePackageCategoryInfos()) {
        if (row->GetBundleCategoryType() == config::BundleCategoryType::OneProduct)
            manager.AddAbsNotify(Make<BundlePackageOneProductNotify>(row->category));
        else manager.AddAbsNotify(Make<BundlePackageThreeProductNotify>(row->category));
    }
});

}
}
