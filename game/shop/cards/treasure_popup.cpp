// The card shop: a tab for each kind of card, and below some of them a second row of tabs.
#include "game/analytics/metric.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/card_signals.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/home_button.h"
#include "game/doors/popup_notify.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/current_hero.h"
#include "game/records/saturated.h"
#include "game/shop/purchase_confirm.h"
#include "game/shop/shop_shelf.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace shop {
namespace {

using app::LocalizationText;
using app::SignalManager;
using config::ShopTreasureSubTabType;
using config::ShopTreasureType;
using ui_services::BasePopup;
using Product = config::ShopTreasureProductInfo;

// A click on the card or on its button leads to AskToBuy, which only opens the confirm popup. The
// purchase itself starts from the callback given to that popup, so nothing is paid for by the
// click alone.
class ShopTreasureCardView : public AbsShopCardView {
    RECORD(ShopTreasureCardView, AbsShopCardView)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_rarity);
    FIELD(Ref<Label>, lb_guarantee);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Sprite>, sp_currency);
    FIELD(Ref<GameObject>, wg_bonus);
    FIELD(std::vector<Ref<Sprite>>, icons);  // the last one lies in front, and alone for a single card
    FIELD(Ref<GameObject>, btn_purchase);

    void Show(const Ref<Product>& shown) {
        product = shown;
        lb_title->text = LocalizationText::GetString(product->title);
        lb_rarity->text = LocalizationText::GetString(product->rarityDescription);
        lb_guarantee->text = LocalizationText::GetString(product->description);
        // Price() turns the price into an int through Whole, the same conversion that the payment
        // command applies, so the label, the confirm popup and the charge show one number.
        lb_price->text = "[b]" + ui_services::Utils::NumberQuantityFormat(Price());
        ShowCurrency(sp_currency, ShopUtils::GetCurrency(product->currency));
        // A bonusId above zero adds one card to the draw. RollCards tests the same condition, so
        // the two must change together.
        wg_bonus->SetActive(product->bonusId > 0);
        for (auto& icon : icons) {
            icon->sprite = product->icon;
            // The icons hint at a stack and don't count the cards. With quantity 1 just the last
            // icon stays on; with quantity 10 and three icons all three are on, and no more.
            icon->gameObject->SetActive(product->quantity > 1 || icon == icons.back());
        }
    }

protected:
    void OnCreate() override {
        OnClick(gameObject).Add(this, &ShopTreasureCardView::AskToBuy);
        OnClick(btn_purchase).Add(this, &ShopTreasureCardView::AskToBuy);
    }

private:
    // Whole gives the int that both the label and the confirm popup need.
    int Price() const { return player_data::Whole(product->price); }
    void AskToBuy() {
        // The callback copies the product reference instead of capturing the view. If this card is
        // given another product while the popup is open, the confirmed purchase is still for the
        // one that was clicked. The popup also gets the front icon, so the prefab needs at least
        // one.
        SignalManager::Get<ShowShopPurchaseConfirmPopupSignal>()->Dispatch(
            {lb_title->text, Price(), Currency::Crystal, icons.back()->gameObject},
            [product = product] { SignalManager::Get<BuyTreasureSignal>()->Dispatch(product); });
    }
    Ref<Product> product;
};

// Holds the filtered products between ShowProducts and OnShow. OnShow takes no arguments and reads
// the member, so the list has to be complete before Show() is called.
class ShopTreasureContainer : public AbsShopContainer {
    RECORD(ShopTreasureContainer, AbsShopContainer)
    void ShowProducts(ShopTreasureType category, std::optional<ShopTreasureSubTabType> subCategory) {
        // The member is a vector of its own, so the erasing below shortens this copy and leaves
        // the shop table as it was.
        products = config::GetConfig<config::ShopConfig>()->GetListShopTreasureProductInfos();
        // Without a sub-category the category alone decides: WEAPON with none keeps every weapon
        // product. With one, both must match: RUNE with ORE_RUNE drops the products of other
        // categories and also the runes of the other sub-tab.
        std::erase_if(products, [=](auto& product) {
            return product->GetCategory() != category || (subCategory && product->GetSubCategory() != subCategory);
        });
        Show();
    }

protected:
    void OnShow() override { ShowCards<ShopTreasureCardView>(products); }

private:
    std::vector<Ref<Product>> products;
};

class ShopTreasureTabView : public ui_services::AbsTabView<ShopTreasureType> {
    RECORD(ShopTreasureTabView, ui_services::TabView)
    std::string GetTabName(ShopTreasureType tab) override {
        // The text key is put together from the tab's own name, so a new category also needs a
        // text under the matching key.
        return LocalizationText::GetString("SHOP_CARD_TAB_" + ToText(tab));
    }
};

class ShopTreasureSubTabView : public ui_services::AbsTabView<ShopTreasureSubTabType> {
    RECORD(ShopTreasureSubTabView, ui_services::TabView)
    std::string GetTabName(ShopTreasureSubTabType tab) override {
        return LocalizationText::GetString("SHOP_CARD_SUBTAB_" + ToText(tab));
    }
};

// Opening runs from Show through the tab views to SelectTab, which they hold as their callback.
// SelectTab then fills the container directly, or for runes and cosmetics goes through the second
// row to SelectSubTab. The selected category is kept here because a sub-tab reports just its own
// kind.
class ShopTreasurePopup : public BasePopup {
    RECORD(ShopTreasurePopup, BasePopup)
    FIELD(std::vector<Ref<ShopTreasureTabView>>, tabViews);
    FIELD(std::vector<Ref<ShopTreasureSubTabView>>, cosmeticTabViews);
    FIELD(std::vector<Ref<ShopTreasureSubTabView>>, runeTabViews);
    FIELD(Ref<ShopTreasureContainer>, container);

    void Show(ShopTreasureType tab) {
        SetActive(true);
        // Forgetting the last tab makes SelectTab treat the coming one as a change. Without this,
        // reopening on the tab that was used last would return early there and leave the old
        // sub-tab and list in place.
        category = ShopTreasureType::UNDEFINED;
        for (auto& view : tabViews) view->OnChangeTab(tab);
        app::Service::Get<items::PopupNotifyManager>()->Check("shopCard", {});
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        lobby::InstantiateUserResourcesView({gameObject,
                                             lobby::UserResourcesLeftCornerType::Back,
                                             {this, &BasePopup::Hide},
                                             LocalizationText::GetString("SHOP_TREASURE_TITLE")});
        using Kind = ShopTreasureType;
        using SubKind = ShopTreasureSubTabType;
        // Views and kinds are paired by position: the first view in the prefab's list becomes
        // WEAPON, the seventh COSMETIC. Reordering one side without the other puts the wrong
        // products under a tab.
        InitTabs(tabViews, &ShopTreasurePopup::SelectTab,
                 {Kind::WEAPON, Kind::ARMOR, Kind::ACCESSORY, Kind::ANCIENT, Kind::PET, Kind::RUNE, Kind::COSMETIC});
        InitTabs(cosmeticTabViews, &ShopTreasurePopup::SelectSubTab,
                 {SubKind::COSMETIC_SET, SubKind::COSMETIC_WEAPON, SubKind::COSMETIC_WING});
        InitTabs(runeTabViews, &ShopTreasurePopup::SelectSubTab, {SubKind::RUNE, SubKind::ORE_RUNE});
    }
    void OnDisable() override {
        BasePopup::OnDisable();
        // Ends the time tracking that ShowShopTreasurePopupCmd starts. It sits in OnDisable so
        // that it doesn't depend on which button closed the popup.
        if (auto metric = services::Metric::Get())
            metric->Finish(services::MetricName::ShopAndIapPlayCardShop, Time::Now());
    }

private:
    // View and Type are deduced separately, so one helper serves both rows, while the method
    // pointer must still accept the same kind of tab as the list holds.
    template <class View, class Type>
    void InitTabs(const std::vector<Ref<View>>& views, void (ShopTreasurePopup::*select)(Type),
                  std::initializer_list<Type> types) {
        // at() throws when the prefab has fewer views than there are kinds. Surplus views are left
        // without a kind or a callback.
        for (std::size_t i = 0; auto type : types) views.at(i++)->Init(type, {this, select});
    }

    void SelectTab(ShopTreasureType tab) {
        // The exchange stores the new tab and compares the old one in a single step. A repeated
        // report of the same tab stops here, which keeps the chosen sub-tab. The category has to
        // be stored before the code below runs, since SelectSubTab reads it.
        if (std::exchange(category, tab) == tab) return;
        for (auto& view : cosmeticTabViews) view->gameObject->SetActive(tab == ShopTreasureType::COSMETIC);
        for (auto& view : runeTabViews) view->gameObject->SetActive(tab == ShopTreasureType::RUNE);
        // Runes and cosmetics have a second row, so their list stays at its base position. For the
        // other kinds the row is hidden and the list moves by 31.
        LiftList(tab == ShopTreasureType::COSMETIC || tab == ShopTreasureType::RUNE ? 0 : 31);
        // For kinds with a second row the list is filled by way of the sub-tab's callback,
        // starting at the first sub-tab. Calling ShowProducts here as well would fill it twice.
        if (tab == ShopTreasureType::COSMETIC) Select(cosmeticTabViews, ShopTreasureSubTabType::COSMETIC_SET);
        else if (tab == ShopTreasureType::RUNE) Select(runeTabViews, ShopTreasureSubTabType::RUNE);
        else container->ShowProducts(tab, {});
    }
    // Into the middle of what a missing line of kinds leaves free.
    void LiftList(int height) {
        auto area = container->Get<Widget>();
        // Both edges move by the difference to the current lift, so the list keeps its height.
        // From WEAPON to RUNE that is 0 - 31 = -31, from RUNE back to WEAPON 31 - 0 = 31, and from
        // WEAPON to ARMOR 31 - 31 = 0.
        area->top.offset += height - lift;
        area->bottom.offset += height - lift;
        lift = height;
    }
    static void Select(const std::vector<Ref<ShopTreasureSubTabView>>& views, ShopTreasureSubTabType tab) {
        for (auto& view : views) view->OnChangeTab(tab);
    }
    void SelectSubTab(ShopTreasureSubTabType tab) { container->ShowProducts(category, tab); }

    ShopTreasureType category = ShopTreasureType::UNDEFINED;  // the selected tab
    // The shift already applied to the list. The prefab's own offsets stay the base, and repeated
    // changes of tab don't add up.
    int lift = 0;
};

// Checks the level before the popup is created. A hero below it gets a tooltip with the level
// needed, and neither the popup nor the time tracking starts.
class ShowShopTreasurePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ShopTreasureType> tab;
    void Execute() override {
        if (const auto feature = app::FeatureName::CardShop; !lobby::FeatureUtils::IsEnoughLevel(feature))
            return ui_services::ShowTooltip(
                LocalizationText::Format("UNLOCK_AT_LEVEL", lobby::FeatureUtils::GetLevelUnlock(feature)));
        GetInstance<ShopTreasurePopup>("GUIPrefabs/Shop/ShopTreasurePopup", ui_services::PopupCamera::UI_2)->Show(tab);
        services::StartTrackShopAndIapPlayCardShop(services::ShopAndIapData(player_data::CurrentHero()), Time::Now());
    }
};

void BindTreasureShop(Context& context) {
    context.commandBinder->Bind<ShowShopTreasurePopupSignal>().To<ShowShopTreasurePopupCmd>();
}
const app::Feature feature("card shop", BindTreasureShop);
// The button goes through the signal, not straight to the popup, so the level check in the command
// applies to it too. It opens the shop on the weapon tab.
const lobby::HomeButton homeButton(
    {.place = "Town/Treasure",
     .open = lobby::Sending<ShowShopTreasurePopupSignal>(config::ShopTreasureType::WEAPON),
     .feature = app::FeatureName::CardShop});
const Registered<ShopTreasurePopup, ShopTreasureContainer, ShopTreasureCardView, ShopTreasureTabView,
                 ShopTreasureSubTabView>
    registered;

}
}
