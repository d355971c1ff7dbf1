/*
 * Offers the first top-up packages, from choosing which are open to handing over the goods. A
 * package is open if the table lists it for the hero's level and the map node it names, if any, is
 * cleared. The show command puts the package of greatest order on the screen, from which the
 * player can browse the rest. Buying only places an order; the goods come when the store calls
 * deliver, whose signal runs the success command. The hero's firstTopUpBoughtData ties the parts
 * together: it holds what was bought and whether a new package awaits a look.
 */
#include "game/shop/packages/first_top_up.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/doors/home_button.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/bought_data.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/package_signals.h"
#include "game/shop/packages/package_trial.h"
#include "game/shop/payment_service.h"
#include "game/shop/store_products.h"

namespace shop {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using config::FirstTimePurchaseConfig;
using config::FirstTimePurchaseProductInfo;
using player_data::CurrentHero;
using player_data::UserDataUtils;
using Products = FirstTimePurchaseConfig::Products;

// ---- Which are open

static bool IsValidFirstTimePurchaseProduct(const FirstTimePurchaseProductInfo& product) {
    // ParseToNodeId fills this in, and it is read only after a successful parse. A product with no
    // map, with the text "NULL" or with a map that doesn't parse has no such condition and counts
    // as open.
    int node = 0;
    if (product.map.empty() || product.map == "NULL" || !lobby::WorldMapUtils::ParseToNodeId(product.map, node))
        return true;
    return CurrentHero()->worldMapData->HasCleared(node);
}

Products GetFirstTimePurchaseProductInfos() {
    return GetFirstTimePurchaseProductInfos(UserDataUtils::GetCurrentCharacterLevel());
}

// Only the level can be supposed; the map condition is still checked against what the current hero
// has cleared.
Products GetFirstTimePurchaseProductInfos(int level) {
    // A copy, so that erasing the closed packages leaves the table's own list whole.
    auto open = config::GetConfig<FirstTimePurchaseConfig>()->GetProductInfos(level);
    std::erase_if(open, [](auto& product) { return !IsValidFirstTimePurchaseProduct(*product); });
    return open;
}

Ref<FirstTimePurchaseProductInfo> GetPriorityProduct(const Products& products) {
    // Of equal orders the earlier one wins: 2, 5, 5 gives the second product. An empty list yields
    // end(), which must not be dereferenced, hence the newly made product in its place.
    const auto first = std::ranges::max_element(products, {}, [](auto& product) { return product->order; });
    return first == products.end() ? Make<FirstTimePurchaseProductInfo>() : *first;
}

namespace {

// The open packages end with the one of the highest level.
void NoteNewPackage(player_data::CharacterLevelUpParameter levels) {
    // Both lists are made with the same cleared nodes, so they differ by level alone. If the last
    // package was of level 10 before and is of level 20 now, the mark is set; if it is still the
    // one of level 10, nothing happens. The checks for empty lists must come before back(). OnShow
    // takes the mark away again.
    const auto before = GetFirstTimePurchaseProductInfos(levels.levelBefore);
    const auto after = GetFirstTimePurchaseProductInfos(levels.levelAfter);
    if (!before.empty() && !after.empty() && before.back()->level < after.back()->level)
        CurrentHero()->firstTopUpBoughtData->SetFirstTopUpHasNewItem(true);
}

// ---- On the screen for one package

player_data::ItemList RewardsOf(const FirstTimePurchaseProductInfo& product) {
    // Serves both the screen and the delivery, so the player gets the same rows that he was shown.
    player_data::ItemList rewards;
    for (auto& row : config::GetConfig<FirstTimePurchaseConfig>()->GetRewardInfos(product.productId))
        rewards.push_back(row->GetItemInfo());
    return rewards;
}

// Stands for one package on the screen and keeps the whole list it was chosen from. Browsing
// doesn't change it but makes another one for the neighbouring package.
class ShowFirstTimePurchasePackageInfoParameter : public AbsShowPackageInfoParameter {
public:
    ShowFirstTimePurchasePackageInfoParameter(Ref<FirstTimePurchaseProductInfo> product, Products products)
        : productInfo(std::move(product)), productInfos(std::move(products)) {}

    void OnShow() override {
        // The position is worked out here and not in the constructor, so Browse counts from the
        // right place only after OnShow. A product that isn't in the list counts as the first.
        const auto place = std::ranges::find(productInfos, productInfo);
        curIndex = place == productInfos.end() ? 0 : int(place - productInfos.begin());
        CurrentHero()->firstTopUpBoughtData->SetFirstTopUpHasNewItem(false);
        services::SendViewItem("FirstTopup",
                               services::ItemLocationIdMethods::StringValue(services::ItemLocationId::MainScene));
    }

    player_data::ItemList ItemInfos() override { return RewardsOf(*productInfo); }
    Ref<config::IProductInfo> ProductInfo() override { return productInfo; }
    std::string TextAvailable() override {
        // INT_MAX lifts the level limit, so this compares the open packages with all that the
        // table has. One package held back by level or by map is enough to make the lists differ,
        // and the text then speaks of later ones.
        const bool isAllOpen = productInfos == config::GetConfig<FirstTimePurchaseConfig>()->GetProductInfos(INT_MAX);
        return LocalizationText::GetString(isAllOpen ? "FIRST_TOP_UP_ONLY_ONE" : "FIRST_TOP_UP_LATER");
    }
    void ClickBuy() override { SignalManager::Get<BuyFirstTopUpPackageSignal>()->Dispatch(productInfo); }
    bool EnableNext() override { return productInfos.size() > 1; }
    // The index may run one past either end; Browse brings it back into range.
    void ClickNext() override { Browse(curIndex + 1); }
    void ClickPrevious() override { Browse(curIndex - 1); }
    std::string Title() override { return LocalizationText::GetString(productInfo->name); }
    bool EnableShowIcon() override { return true; }
    int IconHeight() override { return 170; }
    int IconPositionY() override { return 204; }
    std::string IconName() override { return PictureOfPackage("icon_text_firstPurchase"); }
    bool EnableBuy() override { return true; }
    bool IsLimitedByTime() override { return false; }
    Date GetStartTime() override { return {}; }
    // There is no time limit, so the end is simply a date that won't be reached.
    Date GetEndTime() override { return Date(9999, 12, 31, 23, 59, 59); }

private:
    void Browse(int index) {
        const int count = int(productInfos.size());
        // Without this, the remainder below would divide by zero.
        if (count == 0) return;
        Service::Get<PackagePlayTestData>()->IsTestBtnClicked = false;
        // Adding count first keeps the index from being negative, as -1 % 3 is -1 in C++. With 3
        // packages, going back from 0 gives (-1 + 3) % 3 = 2, and going on from 2 gives (3 + 3) %
        // 3 = 0.
        auto shown = Make<ShowFirstTimePurchasePackageInfoParameter>(productInfos[std::size_t((index + count) % count)],
                                                                     productInfos);
        // The new parameter takes the place of this one, so it must carry on both queue callbacks;
        // otherwise whoever waits on them would not hear from it.
        shown->onContinueQueue = onContinueQueue;
        shown->onBreakQueue = onBreakQueue;
        SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Dispatch(shown);
    }

    Ref<FirstTimePurchaseProductInfo> productInfo;
    Products productInfos;
    int curIndex = 0;
};

class ShowFirstTimePurchasePopupCmd : public Command {
    Inject<ShowBundlePackageOneProductPopupSignal> show;
    void Execute() override {
        const auto packages = GetFirstTimePurchaseProductInfos();
        // GetPriorityProduct would make up an empty product here, and the popup would show a
        // package without content.
        if (packages.empty()) return;
        show->Dispatch(Make<ShowFirstTimePurchasePackageInfoParameter>(GetPriorityProduct(packages), packages));
    }
};

// ---- Buying

class BuyFirstTopUpPackageCmd : public Command {
    Inject<FirstTimePurchaseProductInfo> product;
    // Places the order and no more. The goods follow through products below, once the store
    // delivers.
    void Execute() override { OrderPackage(**product); }
};

class BuyFirstTopUpPackageSuccessCmd : public Command {
    Inject<FirstTimePurchaseProductInfo> product;
    Inject<OnBuyFirstTopUpPackageSuccessSignal> onSuccess;
    void Execute() override {
        // The purchase is noted and the goods are granted before the save is asked for, so that
        // both go into it. Listeners are told last and see the finished state.
        CurrentHero()->firstTopUpBoughtData->AddSkuBought(product->GetFinalSku());
        GrantPackage(RewardsOf(**product), player_data::RewardReason::BundlePackage);
        player_data::SaveSoon();
        onSuccess->Dispatch(product.Get());
    }
};

// The success signal does the real work; this only finds the product by its store id and sends it
// on. An unknown id gives no goods.
const StoreProducts products(StoreFamily::FirstTopUp, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<FirstTimePurchaseProductInfo> product;
    if (!config::GetConfig<FirstTimePurchaseConfig>()->FindPackageProductInfoBySku(id, product)) return {};
    auto deliver = [product] { SignalManager::Get<BuyFirstTopUpPackageSuccessSignal>()->Dispatch(product); };
    return StoreGoods(*product, deliver, product->goodName);
});

void BindFirstTopUp(Context& context) {
    // A listener beside others on a signal that belongs to the hero, whereas the three signals
    // below each start a command.
    context.injectionBinder->Get<player_data::CharacterLevelUpSignal>()->Add(&NoteNewPackage);
    context.commandBinder->Bind<ShowFirstTimePurchasePopupSignal>().To<ShowFirstTimePurchasePopupCmd>();
    context.commandBinder->Bind<BuyFirstTopUpPackageSignal>().To<BuyFirstTopUpPackageCmd>();
    context.commandBinder->Bind<BuyFirstTopUpPackageSuccessSignal>().To<BuyFirstTopUpPackageSuccessCmd>();
}
const app::Feature feature("first top-up", BindFirstTopUp);

void OpenFromHome() {
    SignalManager::Get<ShowFirstTimePurchasePopupSignal>()->Dispatch();
    services::SendShopAndIapClickFirstTimePurchase({});
}
const lobby::HomeButton homeButton({.place = "Offers/FirstTopUp",
                                    .open = &OpenFromHome,
                                    .feature = app::FeatureName::FirstTopUp,
                                    .isShown = [](auto& hero) {
                                        // One purchase of any of these packages hides the button,
                                        // even if others are still open.
                                        return hero.firstTopUpBoughtData->skuOfProductBought.empty();
                                    }});

}
}
