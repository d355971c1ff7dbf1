// What the counters of the resource bar lead to.
#include "game/analytics/shop_events.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/shop_signals.h"
#include "game/player_data/current_hero.h"
#include "game/records/bought_data.h"
#include "game/shop/packages/package_signals.h"

namespace shop {
namespace {
using app::SignalManager;
using player_data::CurrentHero;

// The bundles of a category come first, for as long as one of them can be bought.
Routine OpenShortcut(std::string category, ShopTabType defaultTab) {
    // The arguments are taken by value because the routine runs on after Execute has returned;
    // references could dangle across the yields.
    auto products = config::GetConfig<config::ShopConfig>()->GetBundlePackageProductInfosWithCategory(category);
    auto bought = CurrentHero()->GetBundlePackageBoughtData();
    // With a limit of 2 and one bought, a bundle still counts; with 2 bought it doesn't. A
    // category without bundles gives false and leads to the default tab.
    const bool isOffered = std::ranges::any_of(
        products, [&](auto& product) { return bought->GetPurchasedCount(product->productId) < product->buyCount; });
    if (!isOffered) {
        SignalManager::Get<ShowShopPopupSignal>()->Dispatch(defaultTab);
        co_return;
    }
    SignalManager::Get<ShowShopPopupSignal>()->Dispatch(ShopTabType::Hot);
    // Two frames pass between the signals, so the shop is asked for first and the bundles come
    // after it.
    co_yield NextFrame{};
    co_yield NextFrame{};
    // Gets the whole category, including bundles that are already bought out.
    SignalManager::Get<ShowBundlePackageThreeProductPopupSignal>()->Dispatch(
        Make<DefaultBundlePackageThreeProductParameter>(products, category, Callback<>(),
                                                        services::ItemLocationId::ResourceBar));
}

class ShowOffersCmd : public Command {
    Inject<std::string> category;
    Inject<ShopTabType> otherwise;
    void Execute() override { app::VORNCoroutiner::StartCoroutine(OpenShortcut(category, otherwise)); }
};
// The binding is what makes ShowOffersSignal start the command above.
const app::Feature feature("offers of resources", [](Context& context) {
    context.commandBinder->Bind<ShowOffersSignal>().To<ShowOffersCmd>();
});

}
}
