#include "game/shop/shop_signals.h"
#include "game/app/feature.h"

namespace shop {

static void BindShopSignals(Context& context) {
    context.injectionBinder->BindSingle<OnBuyPiggyBankSuccessSignal>().CrossContext();
    context.injectionBinder->BindSingle<OnBuySpecialItemSuccessSignal>().CrossContext();
    // TODO(shop): bind it to the command that shows its popup instead
    context.injectionBinder->BindSingle<ShowShopPopupSignal>().CrossContext();
}
static const app::Feature feature("shop signals", BindShopSignals);

}
