// The card shop, the vendor and the sales.
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/card_signals.h"
#include "game/doors/main_scene_entry.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/shop/ads/interstitials.h"
#include "game/shop/sales/piggy_bank.h"
#include "game/shop/vendor/vendor_goods.h"
#include "game/shop/vendor/vendor_signals.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/screens.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace engine;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::UserDataUtils;

const ScriptCommand drawCards("draw_cards ID", "buys this product of the card shop, without its questions",
                              [](const Words& words) {
                                  const int id = words.Whole(0);
                                  // The whole list is walked and the signal is sent for a product
                                  // with this ID. If none has it, nothing is bought and no failure
                                  // is reported.
                                  for (auto& product :
                                       config::GetConfig<config::ShopConfig>()->GetListShopTreasureProductInfos())
                                      if (product->productId == id)
                                          SignalManager::Get<shop::BuyTreasureSignal>()->Dispatch(product);
                                  // Lets the game take in the purchase before the next command
                                  // looks at the screen.
                                  Frame();
                              });

// So that a script knows which offers it will find.
const ScriptCommand vendorSells("vendor_sells ID...", "these products, in this order", [](const Words& words) {
    auto hero = CurrentHero();
    auto table = config::GetConfig<config::ShopVendorConfig>();
    auto data = hero->GetShopVendorData();
    // The former offers go first, so the vendor holds nothing but the products named, in the order
    // of the words. Without any words he has nothing to sell.
    data->ItemDatas.clear();
    for (std::size_t i = 0; words.Has(i); ++i) {
        // The lookup takes the hero's level as well as the ID, so a script should settle the level
        // before it calls this.
        auto product = table->GetProductInfo(UserDataUtils::GetCharacterLevel(*hero), words.Whole(i));
        auto offer = Make<shop::ShopVendorItemData>();
        offer->productId = product->productId;
        // The script decides on the product; what exactly is offered is rolled from the product
        // and the hero.
        offer->ItemInfo = shop::VendorGoods::Roll(*product, *hero);
        data->ItemDatas.push_back(offer);
    }
    // The offers count as having appeared just now, so their age starts from this moment and not
    // from that of the ones replaced.
    data->lastTimeAppearInSeconds = app::TimeUtils::CurrentTimeInSecond();
    // Sent only when list and time are complete, because listeners may read both at once.
    SignalManager::Get<shop::OnRefreshShopVendorSuccessSignal>()->Dispatch();
    Frame();
});

// Soul is handed straight to the banks, so no dungeon has to be played for it.
const ScriptCommand fillBanks("fill_banks SOUL", "as a victory with so much soul does",
                              [](const Words& words) { shop::PiggyBanks::SaveSoul(*CurrentHero(), words.Whole(0)); });

const ScriptCommand loadWithAds("load_with_ads", "sets the advertisements up, and loads the main scene behind one",
                                [](const Words&) {
                                    // The rate is changed before the setup command runs, so that
                                    // it already holds whenever the setup or the later load reads
                                    // it.
                                    config::GetConfig<config::InterstitialAdsConfig>()->config.rate = 1;
                                    shop::InitInterstitialAdsCommand().Execute();
                                    auto account = app::Service::Get<player_data::UserData>();
                                    // The country is written into the account by hand, before the
                                    // load starts, so the outcome doesn't depend on where the test
                                    // runs.
                                    account->interstitialData.countryCode = "VN";
                                    ui_services::SceneLoader::Get()->LoadScene(
                                        {.SceneLogic = Make<ui_services::NormalScene>("Main"),
                                         .onFinish = ui_services::Screens::By<lobby::ShowMainScenePopupSignal>(),
                                         .enableTip = true,
                                         .loadingSceneType = ui_services::LoadingSceneType::Static,
                                         .enableInterstitialAds = true});
                                    // Only one frame passes here. The scene may still be loading
                                    // when the command returns, so a script has to wait for what
                                    // it wants to see next.
                                    Frame();
                                });

}
}
