/*
 * Shows the shop popup and fills its resource and hot tabs with cards. A signal runs the command
 * at the end, which shows the popup on a tab; the popup then hides its containers and shows those
 * of that tab, whose OnShow builds the cards. Each resource card carries its purchase as a
 * callback: crystals dispatch their buy signal at once, while goods with an in-game price first
 * dispatch a question that holds the buy signal as its answer. The popup remembers the tab on
 * show, so a second click on it does nothing.
 */
#include "game/shop/shop_popup.h"
#include "engine/core/time.h"
#include "engine/io/preferences.h"
#include "game/analytics/metric.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/boost_items.h"
#include "game/doors/event_window.h"
#include "game/doors/home_button.h"
#include "game/doors/popup_notify.h"
#include "game/doors/resource_bar.h"
#include "game/player_data/current_hero.h"
#include "game/shop/packages/pack_tab.h"
#include "game/shop/packages/package_trial.h"
#include "game/shop/purchase_confirm.h"
#include "game/shop/resource_products.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/utils.h"

namespace shop {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using ui_services::Utils::NumberQuantityFormat;

static const Registered<ShopTabView, ShopResourceContainer, ShopTabHotContainer, ShopPopup> registered;

static constexpr std::size_t mostHotDeals = 20;

// ---- What stands on the cards

static std::string Bonus(int bonus) { return bonus > 0 ? "(+" + NumberQuantityFormat(bonus) + ")" : ""; }
// Tests the bonus again itself, because an empty text from Bonus would still leave the colour tags
// around nothing.
static std::string GreyBonus(int bonus) { return bonus > 0 ? "[A8ABABFF]" + Bonus(bonus) + "[-]" : ""; }

// What the question before a purchase calls it.
template <class Product>
static std::string FullTitle(const Product& product) {
    return Title(product) + " " + Bonus(product.bonus);
}
// A plain function wins over the template for the same argument, so stamina alone gets its bonus
// in grey.
static std::string FullTitle(const config::ShopStaminaProductInfo& product) {
    return Title(product) + " " + GreyBonus(product.bonus);
}

static ShopCard CardOf(const Ref<config::ShopCrystalProductInfo>& product) {
    // Takes no argument: the icon that a card hands to onBuy is not needed without a question.
    const auto buy = [product] { SignalManager::Get<BuyCrystalSignal>()->Dispatch(product); };
    return {Title(*product), product->icon, ShopUtils::GetPriceLocalize(*product).sale, Currency::Cash, "", buy};
}

// What is paid in the game is asked for first.
template <class BuySignal, class Product>
static ShopCard CardOf(const Ref<Product>& product) {
    // The card and the question both use this one whole number, so the two cannot show different
    // prices.
    const int price = int(product->price);
    // A name that is no currency raises here, while the tab builds its cards, and not only at the
    // tap.
    const Currency currency = ShopUtils::GetCurrency(product->currency);
    // Captured by value, because the card calls this after the function has returned.
    const auto ask = [=](const Ref<GameObject>& icon) {
        SignalManager::Get<ShowShopPurchaseConfirmPopupSignal>()->Dispatch(
            {FullTitle(*product), price, currency, icon},
            [product] { SignalManager::Get<BuySignal>()->Dispatch(product); });
    };
    return {Title(*product), product->icon, "[b]" + NumberQuantityFormat(price), currency, "", ask};
}

static void OnCorner(ShopCard& card, int bonus) {
    card.bonus = LocalizationText::Format("SHOP_RESOURCES_BONUS_FORMAT", NumberQuantityFormat(bonus));
}
static void BehindTitle(ShopCard& card, int bonus) { card.title += " " + GreyBonus(bonus); }

// showBonus runs only for a bonus above 0, after the card is made. Otherwise card.bonus stays
// empty, and the view hides the corner.
template <class Product>
static std::vector<ShopCard> CardsOf(const std::vector<Ref<Product>>& products, ShopCard (*cardOf)(const Ref<Product>&),
                                     void (*showBonus)(ShopCard&, int)) {
    std::vector<ShopCard> cards;
    for (auto& product : products) {
        cards.push_back(cardOf(product));
        if (product->bonus > 0) showBonus(cards.back(), product->bonus);
    }
    return cards;
}

// A hero who has all experience has no use for tickets that bring more.
static std::vector<Ref<config::ShopSpecialProductInfo>> UsefulItems(const config::ShopConfig& shop) {
    // This is a copy, so erasing from it leaves the list of the config whole.
    auto items = shop.GetListShopSpecialProductInfos();
    if (!dungeon::CanGainExp(*player_data::CurrentHero()))
        std::erase_if(items,
                      [](auto& item) { return item->GetBoostItemType() == items::BoostItemType::BonusExpGainTicket; });
    return items;
}

// Tabs that are not listed give no cards, and ShowCards then switches on the empty note.
static std::vector<ShopCard> CardsOn(ShopTabType tab) {
    auto& shop = *config::GetConfig<config::ShopConfig>();
    switch (tab) {
        // Without a template argument the name means the plain crystal overload, as BuySignal
        // cannot be deduced. The other tabs name their signal.
        case ShopTabType::Crystal: return CardsOf(shop.GetListShopCrystalProductInfos(), &CardOf, OnCorner);
        case ShopTabType::Soul: return CardsOf(shop.GetListShopSoulProductInfos(), &CardOf<BuySoulSignal>, OnCorner);
        case ShopTabType::Stamina:
            return CardsOf(shop.GetListShopStaminaProductInfos(), &CardOf<BuyStaminaSignal>, BehindTitle);
        case ShopTabType::Special: return CardsOf(UsefulItems(shop), &CardOf<BuySpecialItemSignal>, BehindTitle);
        default: return {};
    }
}

void ShopResourceContainer::OnShow() { ShowCards<ShopCardView>(CardsOn(tab)); }

void ShopTabHotContainer::OnShow() {
    std::vector<Ref<AbsCardViewParameter>> cards;
    // Keeps the order of BundlesInShopOrder; once 20 hot bundles are in, later ones are passed
    // over.
    for (auto& bundle : BundlesInShopOrder())
        if (bundle->isHot && cards.size() < mostHotDeals)
            cards.push_back(Make<BundleCardViewParameter>(bundle, services::ItemLocationId::ShopTabHot));
    ShowCards<ShopPackCardView>(cards);
}

// ---- The popup

std::string ShopTabView::GetTabName(ShopTabType tab) { return LocalizationText::GetString("SHOP_TAB_" + ToText(tab)); }

void ShopTabView::Select() {
    // Stored as a number, so a new order of ShopTabType would change what the saved values mean.
    Preferences::SetInt("TabType", int(tabType));
    AbsTabView::Select();
}

void ShopPopup::OnCreate() {
    BasePopup::OnCreate();
    containers = gameObject->AllBelow<AbsShopContainer>(true);
    // The value of a tab is its index in ShopTabViews. EventToken is 6, so seven views are needed,
    // and at throws if one is missing.
    for (auto tab : EnumMembers<ShopTabType>())
        ShopTabViews.at(std::size_t(tab))->Init(tab, {this, &ShopPopup::ClickTab});
    using enum lobby::ResourceType;
    lobby::InstantiateUserResourcesView(
        lobby::InstantiateUserResourcesParameter(resourcesContainer, lobby::UserResourcesLeftCornerType::Back,
                                                 {this, &ShopPopup::Hide}, LocalizationText::SHOP_RESOURCES_TITLE)
            .SetResourcesType({Crystal, Soul, ArenaKey, Stamina}));
}

void ShopPopup::OnDisable() {
    BasePopup::OnDisable();
    // The metric service may be absent, hence the test.
    if (auto metric = services::Metric::Get())
        metric->Finish(services::MetricName::ShopAndIapPlayResourceShop, Time::Now());
}

void ShopPopup::Show(ShopTabType tab) {
    SetActive(true);
    ShopTabViews.at(std::size_t(ShopTabType::EventToken))->gameObject->SetActive(live::AreWarTokensSold());
    // Set before the views change, so that a ClickTab for this same tab in the meantime does
    // nothing.
    shown = tab;
    for (auto& view : ShopTabViews) view->OnChangeTab(tab);
    // Called directly, since ClickTab would now skip the tab as already shown.
    OnSelectTab(tab);
    Service::Get<items::PopupNotifyManager>()->Check("shopResources", {});
}

void ShopPopup::ClickTab(ShopTabType tab) {
    if (tab != shown) OnSelectTab(tab);
}

// Only these three tabs have a category to report; the others send nothing.
static void ReportViewed(ShopTabType tab) {
    using enum services::ItemCategory;
    switch (tab) {
        case ShopTabType::Crystal: return services::SendViewItemList(Crystal);
        case ShopTabType::Pack: return services::SendViewItemList(Pack);
        case ShopTabType::Hot: return services::SendViewItemList(Hot);
        default: return;
    }
}

void ShopPopup::OnSelectTab(ShopTabType tab) {
    shown = tab;
    Service::Get<PackagePlayTestData>()->ShopTapType = tab;
    // All are hidden before one is shown, so each OnHide has run before the new tab's OnShow. A
    // container that was already open is also closed and filled again.
    for (auto& container : containers) container->Hide();
    for (auto& container : containers)
        if (container->tab == tab) container->Show();
    services::Metric::Try([&] { ReportViewed(tab); });
}

namespace {

class ShowShopPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ShopTabType> tab;
    void Execute() override {
        GetInstance<ShopPopup>("GUIPrefabs/Shop/ShopPopup", ui_services::PopupCamera::UI_2)->Show(tab);
        services::StartTrackShopAndIapPlayResourceShop(services::ShopAndIapData(), Time::Now());
    }
};

void BindShop(Context& context) { context.commandBinder->Bind<ShowShopPopupSignal>().To<ShowShopPopupCmd>(); }
const app::Feature feature("shop", BindShop);
const lobby::HomeButton homeButton({.place = "Town/Shop",
                                    .open = lobby::Sending<ShowShopPopupSignal>(ShopTabType::Hot),
                                    .feature = app::FeatureName::Store});

}
}
