/*
 * Fills the pack tab of the shop with cards and drives the hot deal button of the main screen.
 * When the tab is shown, ShopPackContainer gathers one parameter per card, special packages before
 * bundles, and has them drawn by ShopPackCardView. The view takes title and icon from its
 * parameter and hands taps back to it, so the parameter decides what opens. For a bundle, the type
 * of its first category chooses between the popup for three products and the one for a single
 * product. The hot deal takes the same path, through a card parameter that has no card on screen.
 */
#include "game/shop/packages/pack_tab.h"
#include "game/analytics/shop_events.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/config/remote/remote_settings.h"
#include "game/doors/boost_items.h"
#include "game/doors/home_button.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/current_hero.h"
#include "game/records/bought_data.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/shop/packages/level_up_packages.h"
#include "game/shop/subscriptions/subscriptions.h"

namespace shop {

using app::LocalizationText;
using app::SignalManager;
using config::BundleCategoryType;
using config::ShopConfig;
namespace Utils = items::Utils;

static const Registered<ShopPackCardView, ShopPackContainer> registered;

static constexpr std::size_t mostCards = 50;

// ---- A bundle

static bool IsSoldAmongOthers(const std::string& category) {
    return config::GetConfig<ShopConfig>()->GetBundlePackageCategoryInfo(category)->GetBundleCategoryType() ==
           BundleCategoryType::ThreeProduct;
}

std::string PackCardTitle(const std::string& nameKey) {
    return LocalizationText::Format("SHOP_PACK_CARD_TITLE_FORMAT", LocalizationText::GetString(nameKey));
}

std::string BundleCardViewParameter::Title() { return PackCardTitle(_productInfo->name); }

void BundleCardViewParameter::OnCustomizeIcon(const Ref<Sprite>& icon) {
    // A bundle without a category has no type to go by, so the icon keeps the width of 240 and the
    // centred place that ShopPackCardView::Show gave it.
    if (_productInfo->category.empty()) return;
    const bool isAmongOthers = IsSoldAmongOthers(_productInfo->category.front());
    // Among three products the configured height sets the icon's height. Otherwise the width
    // leads: an ancient package uses the same height field as its width, and other bundles take
    // 236.
    if (isAmongOthers) Utils::ResizeBaseOn(icon, Aspect::HeightLeads, _productInfo->height);
    else Utils::ResizeBaseOn(icon, Aspect::WidthLeads, IsAncientPackage(*_productInfo) ? _productInfo->height : 236);
    const bool isShifted = isAmongOthers || IsAncientPackage(*_productInfo);
    icon->gameObject->SetLocalPosition({0, isShifted ? float(_productInfo->positionY) : 0, 0});
}

void BundleCardViewParameter::OnClick(const Ref<GameObject>&) {
    // front() below needs a category, so a tap on a bundle without one does nothing. If there are
    // several, the first one decides.
    if (_productInfo->category.empty()) return;
    const std::string category = _productInfo->category.front();
    if (IsSoldAmongOthers(category))
        SignalManager::Get<ShowBundlePackageThreeProductPopupSignal>()->Dispatch(
            Make<DefaultBundlePackageThreeProductParameter>(
                config::GetConfig<ShopConfig>()->GetBundlePackageProductInfosWithCategory(category), category,
                Callback<>(), itemLocationId));
    else
        SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Dispatch(
            Make<ShowBundlePackageInfoParameter>(_productInfo, category, itemLocationId));
}

// ---- The one that the main screen offers

static Ref<config::BundlePackageProductInfo> HotDeal() {  // may be none
    // The id is set remotely and may name a product that this shop config does not hold; the
    // result is then null, and callers must test it.
    Ref<config::BundlePackageProductInfo> deal;
    const int productId = config::FirebaseRemoteConfigUtils::GetInt("main_scene_hot_deal");
    const bool isThere = config::GetConfig<ShopConfig>()->GetBundlePackageProductInfo(productId, deal);
    return isThere ? deal : nullptr;
}
static void OpenHotDeal(Ref<GameObject> button) {
    // The shop is asked for first and the popup of the deal after it. Without a deal, the button
    // still opens the shop.
    SignalManager::Get<ShowShopPopupSignal>()->Dispatch(ShopTabType::Hot);
    if (auto deal = HotDeal()) BundleCardViewParameter(deal, services::ItemLocationId::MainScene).OnClick(button);
    services::SendShopAndIapClickHotDeal({});
}
static bool IsHotDealLeft(player_data::MainCharacterData& hero) {
    auto deal = HotDeal();
    // Without a deal the button stays, since it still leads to the shop; a deal that the hero has
    // bought takes it away.
    return !deal || !hero.GetBundlePackageBoughtData()->HasBoughtProduct(deal->productId);
}
static const lobby::HomeButton homeButton(
    {.place = "Offers/HotDeal", .open = &OpenHotDeal, .feature = app::FeatureName::HotDeal, .isShown = &IsHotDealLeft});

// ---- The cards

void ShopPackCardView::OnCreate() {
    // The card as a whole and its purchase button do the same, as there is no price to buy at
    // here.
    OnClick(gameObject).Add(this, &ShopPackCardView::Click);
    OnClick(btn_purchase).Add(this, &ShopPackCardView::Click);
}

void ShopPackCardView::Show(const Ref<AbsCardViewParameter>& shown) {
    parameter = shown;
    lb_name->text = parameter->Title();
    Utils::UpdateIcon(sp_icon, parameter->Icon(), items::AtlasName::SHOP_ICON);
    // Position and size are set back first because the parameter may have moved the icon for an
    // earlier product. OnCustomizeIcon has to come last, or these defaults would overwrite what it
    // sets.
    sp_icon->gameObject->SetLocalPosition({});
    Utils::ResizeBaseOn(sp_icon, Aspect::WidthLeads, 240);
    parameter->OnCustomizeIcon(sp_icon);
}

std::vector<Ref<config::BundlePackageProductInfo>> BundlesInShopOrder() {
    auto bundles = config::GetConfig<ShopConfig>()->GetBundlePackageProductInfos();
    // Equal places are settled by product id, so the order does not depend on the config's: (2,
    // 10), (1, 30), (1, 20) come out as products 20, 30, 10.
    std::ranges::stable_sort(bundles, {},
                             [](auto& bundle) { return std::pair(bundle->orderInShopPack, bundle->productId); });
    return bundles;
}

void ShopPackContainer::OnShow() {
    auto& hero = *player_data::CurrentHero();
    std::vector<Ref<AbsCardViewParameter>> cards;
    if (HasLevelUpPackageToShow(hero)) cards.push_back(LevelUpPackageCard(hero));
    cards.push_back(SubscribePackageCard(hero));
    if (dungeon::CanGainExp(hero)) cards.push_back(Make<DoubleExpPackageCardViewParameter>());
    for (auto& bundle : BundlesInShopOrder())
        cards.push_back(Make<BundleCardViewParameter>(bundle, services::ItemLocationId::ShopTabPack));
    // The cut comes after the bundles are added, so the last bundles in shop order are the ones
    // dropped: with three cards ahead of them, 47 fit. Taking the smaller number keeps resize from
    // adding null cards when there are fewer.
    cards.resize(std::min(cards.size(), mostCards));
    ShowCards<ShopPackCardView>(cards);
}

}
