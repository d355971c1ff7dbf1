// Buying packages in the test store.
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

void TapThroughRewards(const Words&) {
    const char* covers[] = {"DrawShopBoughtPopup/Done/Close", "RewardReceivePopup/Cover"};
    auto areThere = [&] { return std::ranges::any_of(covers, [](auto* cover) { return bool(Look(cover)); }); };
    if (!WaitUntil([&] { return Look("DrawShopBoughtPopup") || areThere(); }, 5)) Fail("no rewards have come");
    while (WaitUntil(areThere, 3))
        for (auto* cover : covers)
            if (Look(cover)) Tap(Touchable(cover));
}

const ScriptCommand takeRewards("take_rewards", "taps until all that were granted have been shown", TapThroughRewards);

const ScriptCommand buyPackage("buy_package BUTTON", "and says yes to the store", [](const Words& words) {
    Tap(Touchable(words[0]));
    WaitFor("StorePanel");
    Tap(Touchable("StorePanel/Buttons/Right"));
});

}
}
