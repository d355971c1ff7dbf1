// Buying in the store that stands in for real payments.
#include "game/analytics/shop_events.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/shop/packages/package_signals.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

// Works in two stages. It first waits up to 5 seconds for a sign of rewards, and fails without
// one; then it taps covers away until none has shown for 3 seconds, so even a good run ends with
// that wait.
void TapThroughRewards(const Words&) {
    const char* covers[] = {"DrawShopBoughtPopup/Done/Close", "RewardReceivePopup/Cover"};
    auto areThere = [&] { return std::ranges::any_of(covers, [](auto* cover) { return bool(Look(cover)); }); };
    // The bought popup counts by itself, since it can be there before its closing cover is.
    if (!WaitUntil([&] { return Look("DrawShopBoughtPopup") || areThere(); }, 5)) Fail("no rewards have come");
    // Rewards may come one after another, so each round looks for both covers afresh and taps only
    // those present at that moment.
    while (WaitUntil(areThere, 3))
        for (auto* cover : covers)
            if (Look(cover)) Tap(Touchable(cover));
}

const ScriptCommand takeRewards("take_rewards", "taps until all that were granted have been shown", TapThroughRewards);

// The tap has to come first, as it is what opens the store's question that PayInStore answers.
const ScriptCommand buyPackage("buy_package BUTTON", "and says yes to the store", [](const Words& words) {
    Tap(Touchable(words[0]));
    PayInStore();
});

const ScriptCommand payStore("pay_store", "says yes to the store, and passes over the rest by its fire",
                             [](const Words&) { PayInStore(); });

const ScriptCommand offer("offer CATEGORY", "its bundles, as an announcement", [](const Words& words) {
    const auto bundles = config::GetConfig<config::ShopConfig>()->GetBundlePackageProductInfosWithCategory(words[0]);
    // The bundles are read from the shop's configuration by category, and the same category goes
    // along with them. The callback is empty, so nothing further happens through it.
    app::SignalManager::Get<shop::ShowBundlePackageAllProductPopupSignal>()->Dispatch(
        Make<shop::DefaultBundlePackageThreeProductParameter>(bundles, words[0], Callback<>(),
                                                              services::ItemLocationId::MainSceneNotify));
    Frame();
});

}
}
