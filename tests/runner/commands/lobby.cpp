// The resource bar, the payment and the lobby's small popups, without the screens that will lead to them.
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/bag/equipment/confirm_with_soul.h"
#include "game/doors/hero_commands.h"
#include "game/doors/resource_bar.h"
#include "game/lobby/account/gift_code_popup.h"
#include "game/lobby/main_scene_sub_popup.h"
#include "game/player_data/current_hero.h"

#include "game/records/bought_data.h"
#include "game/records/sku.h"
#include "game/shop/ads/video_offer.h"
#include "game/shop/ads/button_watch_ads.h"
#include "game/doors/payment.h"
#include "game/shop/payment_service.h"
#include "game/shop/packages/package_signals.h"
#include "game/doors/shop_signals.h"
#include "game/ui_services/quantity_picker.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "game/doors/main_scene_entry.h"

namespace runner {
namespace {

using namespace lobby;
using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::Reason;
namespace Utils = ui_services::Utils;

// Shared by everything here that takes Deliver as its callback: the payment, the sample screen's
// video button, and the video and price popups. Nothing here sets it back, so the "delivered"
// command compares the sum since the program started, not since the last payment.
int delivered = 0;

void Deliver() { ++delivered; }

// Writes straight into the current hero, past the usual ways of earning and spending. Stamina
// alone is set by a difference: with 30 keys now and a wish for 12, it consumes 18; for 40, the
// amount is -10.
void SetCounter(const Words& words) {
    auto hero = CurrentHero();
    auto& name = words[0];
    const int value = words.Whole(1);
    if (name == "soul") hero->soul = value;
    else if (name == "crystal") hero->crystal = value;
    else if (name == "exp") hero->SetExp(value);
    else if (name == "stamina") hero->stamina.ConsumeKey(int(hero->stamina.CurrentKeyNow()) - value);
    else if (name == "video_points") hero->videoPoint.SetCurrentKey(value);
    else if (name == "potions")
        hero->inventoryData->GetBoostItemCollectData(items::BoostItemType::HpPotion).quantity = value;
    else if (name == "bought_points") hero->skillPointPurchased = value;
    else if (name == "video_tickets") {
        // The wanted number goes into the configuration as well as into the current count, and the
        // configuration comes first.
        hero->videoTicket.SetupConfig(value, 86400);
        hero->videoTicket.SetCurrentKey(value);
    } else Fail("there is no such counter");
    // One frame passes before the script goes on, so its next command does not run in the same
    // frame as the change.
    Frame();
}

// A screen of nothing but the bar with a title, a quantity picker and a video button. Its back button ends it. It comes
// in the midst of a frame, as after a tap.
Routine ShowSampleScreen() {
    // Nothing is built until the frame ends. The command that starts this routine therefore runs a
    // frame itself, and the screen is there when the script goes on.
    co_yield EndOfFrame{};
    auto place = Utils::AddChild("Theme/Screen", Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_2)));
    place->name = "Sample";
    // The callback holds its own copy of place, since it runs on a later tap, when this routine
    // and its locals are gone.
    InstantiateUserResourcesParameter bar(
        place, UserResourcesLeftCornerType::Back, [place] { place->Destroy(); },
        LocalizationText::GetString("DAILY_CHALLENGE_POPUP_TITLE"));
    InstantiateUserResourcesView(bar.SetEnableBorder().SetResourcesType(
        {ResourceType::Crystal, ResourceType::Soul, ResourceType::SkillPoint, ResourceType::ArenaKey}));
    using Picker = ui_services::CurrencyModifierContainer;
    Utils::InstantiatePrefab<Picker>(Picker::PATH, place)->Init(1, 5);
    // Uses the same callback as the payments, so a reward from this button also raises the count
    // that "delivered" checks.
    shop::InstantiateButtonWatchAds(place, LocalizationText::BTN_RESET, 1, Reason::RefreshDailyQuest, &Deliver)
        ->gameObject->SetLocalPosition(Vector3(0, -180, 0));
}

// Given to the name popup as its callback. The name is stored before the signal goes out, so
// whoever listens already reads the new one.
void Rename(const std::string& name) {
    CurrentHero()->displayName = name;
    SignalManager::Get<OnChangeDisplayNameSuccessSignal>()->Dispatch();
}

// Each kind only dispatches the signal that its popup answers to, with made-up contents where the
// signal needs some. No frame is run here, so a script that needs the popup at once has to wait
// for it.
void ShowPopup(const Words& words) {
    using Mode = MainSceneSubPopup::Mode;
    auto& kind = words[0];
    if (kind == "name") SignalManager::Get<ShowChangeDisplayNamePopupSignal>()->Dispatch({{}, &Rename});
    else if (kind == "gift") SignalManager::Get<ShowGiftCodePopupSignal>()->Dispatch();
    else if (kind == "quests") SignalManager::Get<ShowMainSceneSubPopupSignal>()->Dispatch(Mode::Quest);
    else if (kind == "events") SignalManager::Get<ShowMainSceneSubPopupSignal>()->Dispatch(Mode::Event);
    else if (kind == "video")
        SignalManager::Get<shop::ShowViewVideoAdsPopupSignal>()->Dispatch(
            {10, 1, LocalizationText::GetString("SHOP_PURCHASE_VOD_CONFIRM_DESC"), {}, &Deliver});
    else if (kind == "price")
        SignalManager::Get<items::ShowConfirmWithSoulPopupSignal>()->Dispatch(
            {LocalizationText::NOTE, LocalizationText::UNSAVE_SKILL_POPUP_CONTENT, 1200, &Deliver});
    else Fail("there is no such popup");
}

// Listens in on the two signals that lead to the shop, taps, and compares what was asked for with
// the second word. The tab's text and the offer's category are joined in the order in which they
// arrive: tab A followed by offer B gives "A B", so the script has to pass both as one word.
void TapIntoShop(const Words& words) {
    auto listener = GameObject::New("Listener");
    std::string asked;
    SignalManager::Get<shop::ShowShopPopupSignal>()->Add(listener,
                                                         [&](shop::ShopTabType tab) { asked += ToText(tab); });
    SignalManager::Get<shop::ShowBundlePackageThreeProductPopupSignal>()->Add(
        listener, [&](Ref<shop::AbsShowPackageThreeProductParameter> offer) { asked += " " + offer->Category(); });
    Tap(Touchable(words[0]));
    // Leaves time for signals that come some frames after the tap; whatever is dispatched later is
    // not counted.
    Pass(0.2);
    // Both handlers write to the local text by reference, so they must be gone before this
    // function returns.
    listener->Destroy();
    if (asked != words[1]) Fail("it has asked for " + asked);
}

const ScriptCommand leadsTo("leads_to_shop OBJECT PLACE", "a tap asks for this tab, and offer", TapIntoShop);

// Raises only the count of purchases for this id. No signal is dispatched, so views that are
// already open are not told of it.
const ScriptCommand bundleBought("bundle_bought ID", "marks it, and delivers nothing", [](const Words& words) {
    ++CurrentHero()->GetBundlePackageBoughtData()->currentBought[words[0]];
});

const ScriptCommand counter("counter NAME VALUE",
                            "sets soul, crystal, exp, stamina, video_points, video_tickets, potions or bought_points",
                            SetCounter);
const ScriptCommand sampleScreen("sample_screen", "a bar, a quantity picker and a video button", [](const Words&) {
    // The routine is only started here; the frame after it carries it past its wait for the end of
    // the frame.
    app::VORNCoroutiner::StartCoroutine(ShowSampleScreen());
    Frame();
});
const ScriptCommand lobbyPopup("lobby_popup KIND", "shows name, gift, quests, events, video or price", ShowPopup);

const ScriptCommand pay("pay CURRENCY PRICE", "for something that `delivered` counts", [](const Words& words) {
    // Goes through the game's own check of resources, with Deliver as what is bought. A following
    // "delivered" then tells whether the payment went through: the count has risen by one, or
    // stands as before.
    SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
        ToEnum<shop::Currency>(words[0]), words.Whole(1), &Deliver, Reason::Vendor);
    Frame();
});

const ScriptCommand wasDelivered("delivered COUNT", "so many payments have completed", [](const Words& words) {
    if (delivered != words.Whole(0)) Fail(std::to_string(delivered) + " have");
});

// PRODUCT is the id without the common prefix, which is put before it here.
const ScriptCommand inStore("store PRODUCT", "asks for it there, as its button does",
                            [](const Words& words) { shop::BuyInStore(shop::Sku::PREFIX + words[0]); });

const ScriptCommand doubleExp("double_exp DAYS", "as if it had been bought just now", [](const Words& words) {
    auto bought = CurrentHero()->doubleExpBoughtData;
    // Start and duration are both written before the signal, so that its listeners find the
    // purchase complete. DAYS is stored as given, with no conversion.
    bought->timePurchased = app::TimeUtils::CurrentTimeInSecond();
    bought->duration = words.Whole(0);
    SignalManager::Get<shop::OnBuyDoubleExpPackageSuccessSignal>()->Dispatch();
});

// Nothing is saved by this; only the signal of success is sent, for what listens to it.
const ScriptCommand cloudSaved("cloud_saved", "as if a save had reached the cloud",
                               [](const Words&) { SignalManager::Get<OnSaveToCloudSuccessSignal>()->Dispatch(); });

}
}
