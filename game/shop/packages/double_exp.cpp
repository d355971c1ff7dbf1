// Days of double experience.
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/shop/package_tables.h"
#include "game/doors/boost_items.h"
#include "game/doors/double_exp_buff.h"
#include "game/doors/home_button.h"
#include "game/doors/shop_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/records/bought_data.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/pack_view.h"
#include "game/shop/packages/package_signals.h"
#include "game/shop/payment_service.h"
#include "game/shop/shop_utils.h"
#include "game/shop/store_products.h"

namespace shop {
namespace {

using app::SignalManager;
using config::DoubleExpPackageProductInfo;
using player_data::PreferenceStore;
using ui_services::LocalizationText;

// Turns every product of the double-experience table into one Pack and hands them together to
// ShowPacks. The popup grants nothing itself: a buy button only sends BuyDoubleExpPackageSignal,
// which BindDoubleExp ties to the store command.
class DoubleExpPackageCategoryPopup : public PackListPopup {
    RECORD(DoubleExpPackageCategoryPopup, PackListPopup)

    void Show() {
        std::vector<Pack> packs;
        // onBuy copies the Ref, because the button is pressed after this loop has ended and its
        // reference to the product is gone.
        for (auto& product : config::GetConfig<config::ShopDoubleExpPackageConfig>()->GetProductInfos())
            packs.push_back({.product = product,
                             .rewards = Describe(*product),
                             .onBuy = [product] { SignalManager::Get<BuyDoubleExpPackageSignal>()->Dispatch(product); },
                             .banner = ShopUtils::ConvertDayToString(product->duration),
                             .showsBasePrice = false});
        ShowPacks(LocalizationText::GetString("DOUBLE_EXP_PACKAGE_TITLE"), packs);
    }

private:
    // Builds two lines: the duration with " X2 " and the word for experience, then the goods that
    // come on top. Show puts the same duration on the banner.
    static std::string Describe(const DoubleExpPackageProductInfo& product) {
        return ShopUtils::ConvertDayToString(product.duration) + " X2 " + std::string(LocalizationText::ITEM_TYPE_EXP) +
               "\n" + ShopUtils::GetRewardLocalize(product.GetReward());
    }
};

class ShowDoubleExpPackageCategoryPopupCmd : public ui_services::BaseShowPopupCmd {
    void Execute() override {
        PreferenceStore::SetBool(PreferenceStore::SHOW_DOUBLE_EXP_PACKAGE, true);
        GetInstance<DoubleExpPackageCategoryPopup>("GUIPrefabs/Shop/DoubleExpPackageCategoryPopup",
                                                   ui_services::PopupCamera::UI_3)
            ->Show();
        SendViewOfPackage("DoubleExpPackage");
    }
};

using BuyDoubleExpPackageCmd = BuyInStoreCmd<DoubleExpPackageProductInfo>;

// The time passed on is that of delivery, not of the order, so a slow payment costs the player
// none of his days. The signal goes last, so that its listeners find the purchase noted and the
// items given.
void Deliver(const DoubleExpPackageProductInfo& product) {
    player_data::CurrentHero()->doubleExpBoughtData->Purchase(app::TimeUtils::CurrentTimeInSecond(), product.duration);
    player_data::GiveRewards(product.GetReward(), player_data::RewardReason::DoubleExpPackage);
    SignalManager::Get<OnBuyDoubleExpPackageSuccessSignal>()->Dispatch();
}

// Looks up the goods for a store id. An id that the table doesn't hold gives an empty optional.
// deliver keeps its own Ref, since it may run after the local product is gone.
const StoreProducts products(StoreFamily::DoubleExp, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<DoubleExpPackageProductInfo> product;
    if (!config::GetConfig<config::ShopDoubleExpPackageConfig>()->FindShopPackProductInfoBySku(id, product)) return {};
    auto deliver = [product] { Deliver(*product); };
    return StoreGoods(*product, deliver, product->goodName).ReportAsPackage(product->goodName, id);
});

void BindDoubleExp(Context& context) {
    context.commandBinder->Bind<ShowDoubleExpPackagePopupSignal>().To<ShowDoubleExpPackageCategoryPopupCmd>();
    context.commandBinder->Bind<BuyDoubleExpPackageSignal>().To<BuyDoubleExpPackageCmd>();
}

const Registered<DoubleExpPackageCategoryPopup> registered;
const app::Feature feature("double experience", BindDoubleExp);
// Built during static initialisation, so the hero is read only inside the lambda, when the button
// is checked. The button is hidden while 1 or more of the double time is left: at 1 it is away, at
// 0 it is back, provided the hero can gain experience.
const lobby::HomeButton homeButton({.place = "Offers/DoubleExp",
                                    .open = lobby::Sending<ShowDoubleExpPackagePopupSignal>(),
                                    .feature = app::FeatureName::DoubleExpPackage,
                                    .isShown = [](auto& hero) {
                                        return dungeon::CanGainExp(hero) && lobby::DoubleExpTimeLeft(hero) < 1;
                                    }});

}

std::string DoubleExpPackageCardViewParameter::Title() { return PackCardTitle("DOUBLE_EXP_PACKAGE_TITLE"); }
void DoubleExpPackageCardViewParameter::OnClick(const Ref<GameObject>&) {
    // The same signal as the home button's, so both ways in run the same command, with its
    // preference and its view event.
    SignalManager::Get<ShowDoubleExpPackagePopupSignal>()->Dispatch();
}

}
