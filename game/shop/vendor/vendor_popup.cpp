// The vendor's screen, with the merchant behind its second tab, and the question before a paid refresh.
#include "engine/scene/mediator_of.h"
#include "engine/ui/lists.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/runes/rune_signals.h"
#include "game/doors/home_button.h"
#include "game/doors/popup_notify.h"
#include "game/doors/resource_bar.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/reward_views.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/saturated.h"
#include "game/shop/purchase_confirm.h"
#include "game/shop/sales/flash_sale.h"
#include "game/shop/sales/flash_sale_view.h"
#include "game/shop/sales/sale_signals.h"
#include "game/shop/shop_utils.h"
#include "game/shop/vendor/vendor_goods.h"
#include "game/shop/vendor/vendor_signals.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/tab_view.h"

namespace shop {
namespace {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::ItemType;
using ui_services::BasePopup;
using ui_services::PopupCamera;
using ui_services::Refuse;
namespace Utils = ui_services::Utils;

// Takes out the bold tags alone; other markup in the text stays.
std::string WithoutBold(const std::string& text) { return Replace(Replace(text, "[b]", ""), "[/b]", ""); }

// One offer in the list. Currency and price are read when it is shown and kept, so the label, the
// question and the buy button's text go by the same terms until the next Show.
class ShopVendorItemView : public Component {
    RECORD(ShopVendorItemView, Component)
    FIELD(Ref<items::SimpleRewardView>, reward);
    FIELD(Ref<Sprite>, sp_currency);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<GameObject>, wg_soldOut);
    FIELD(Ref<GameObject>, btn_buy);
    FIELD(Ref<GameObject>, btn_info);

    void Show(const Ref<ShopVendorItemData>& shown) {
        offer = shown;
        // Used without a check for null, because the container passes only offers that
        // VendorGoods::Offers let through.
        const auto product = VendorGoods::ProductOf(*offer, *CurrentHero());
        currency = ShopUtils::GetCurrency(product->currency);
        price = player_data::Whole(product->price);
        ShowItem();
        ShowPrice();
    }

protected:
    void OnCreate() override {
        OnClick(btn_buy).Add(this, &ShopVendorItemView::AskToBuy);
        OnClick(btn_info).Add(this, &ShopVendorItemView::ShowInfo);
    }

private:
    void ShowItem() {
        // The same view can be shown again for another offer, so the style of the last name has to
        // go before the new one is set.
        items::Utils::ClearRarityStyle(reward->lb_name);
        reward->Show(offer->ItemInfo);
        reward->lb_name->text = WithoutBold(reward->lb_name->text);
        wg_soldOut->SetActive(offer->soldOut);
        // The empty material matters as much as the grey one: it gives the icon its usual look
        // back when the view showed a sold offer before.
        const auto material = offer->soldOut ? Assets::Load<Material>("Materials/UI/GrayScale") : Ref<Material>();
        reward->sp_icon->material = material;
        reward->sp_rarity->material = material;
        TouchArea::Of(btn_info)->SetEnabled(HasInfo());  // a finger there otherwise means the button behind it
    }

    // Has to agree with ShowInfo, which opens something for these two types alone. A type added in
    // one place needs the other as well.
    bool HasInfo() const {
        const ItemType type = offer->ItemInfo->type;
        return !offer->soldOut && (type == ItemType::Rune || type == ItemType::Equipment);
    }

    void ShowPrice() {
        ShowCurrency(sp_currency, currency);
        const auto text = Utils::NumberQuantityFormat(price);
        // For 5 videos of which 2 are watched the label reads "2/5". A single video, or a price in
        // another currency, shows just the number.
        const bool isPaidInParts = currency == Currency::VideoPoint && price > 1;
        lb_price->text = isPaidInParts ? ToText(offer->invest) + "/" + text : text;
    }

    // Reads the labels, so ShowItem must have filled them. An amount of 20 adds " x20" to the
    // name; an amount of 1 or none adds nothing.
    std::string WhatAndHowMany() const {
        const std::string amount = WithoutBold(reward->lb_quantity->text);
        return reward->lb_name->text + (amount.empty() || amount == "1" ? "" : " x" + amount);
    }

    // A video may pay only a part.
    std::string Question() const {
        if (currency != Currency::VideoPoint) return LocalizationText::GetString("SHOP_PURCHASE_CONFIRM_DESC");
        // With a price of 5 and 2 paid, 3 are left and the text names that number. With 1 left the
        // next video brings the goods, so the plain question is enough.
        const int videosLeft = price - offer->invest;
        return videosLeft > 1 ? LocalizationText::Format("SHOP_PURCHASE_VOD_PART_DESC", videosLeft)
                              : LocalizationText::GetString("SHOP_PURCHASE_VOD_CONFIRM_DESC");
    }

    void AskToBuy() {
        // The view of a sold offer stays in the list and can still be tapped.
        if (offer->soldOut) return Refuse("SHOP_VENDOR_ITEM_SOLD_OUT");
        const bool isVideo = currency == Currency::VideoPoint;
        // For videos the question names 1 and not the whole price, as each answer pays for one
        // video. BuyShopVendorItemCmd takes the same amount.
        ShowShopPurchaseConfirmPopupParameter question(
            WhatAndHowMany(), isVideo ? 1 : price, currency, reward->sp_icon->gameObject, Question(),
            LocalizationText::GetString(isVideo ? "BTN_WATCH" : "BTN_PURCHASE"));
        // The answer carries the offer that was asked about, even if this view shows another by
        // then. The command then checks that the set still holds it.
        SignalManager::Get<ShowShopPurchaseConfirmPopupSignal>()->Dispatch(
            question.SetTitleColor(reward->lb_name->color),
            [offer = offer] { SignalManager::Get<BuyShopVendorItemSignal>()->Dispatch(offer); });
    }

    // Other goods may have come while the player looked at it.
    void AskToBuySeen(const Ref<ShopVendorItemData>& seen) {
        // Compares the offers themselves and not their products: the same product in a new set is
        // another offer, and the player has to look at it first.
        if (seen != offer) return Refuse("SHOP_VENDOR_ITEM_SOLD_OUT");
        AskToBuy();
    }

    void ShowInfo() {
        auto& item = *offer->ItemInfo;
        if (item.type == ItemType::Rune) SignalManager::Get<items::ShowViewRuneInfoPopupSignal>()->Dispatch(item.Rune);
        if (item.type == ItemType::Equipment) ShowPiece(Make<items::EquipmentCollectData>(item.EquipmentConfigId, -1));
    }

    // Opens the preview beside what the hero wears in that place. Its buy button comes back with
    // the offer of this moment, since the view's own field may have changed while the preview was
    // open.
    void ShowPiece(const Ref<items::EquipmentCollectData>& piece) {
        const auto worn = items::EquipmentTools::WornInPlaceOf(*CurrentHero(), piece);
        SignalManager::Get<items::ShowEquipmentPreviewPopupSignal>()->Dispatch(
            items::ShowEquipmentPreviewParameter(piece, {this, [this, seen = offer] { AskToBuySeen(seen); }}, {})
                .SetCompareWith(worn)
                .Offer("BTN_PURCHASE"));
    }

    Ref<ShopVendorItemData> offer;
    Currency currency = Currency::Crystal;
    int price = 0;
};

// Nothing waits for these notices, hence the empty callback.
void AnnounceOffers() { Service::Get<items::PopupNotifyManager>()->Check("shopVendor", {}); }

// Asks before a paid refresh and checks the limit. The refresh itself is left to
// RefreshShopVendorCmd, which is told once the crystals are paid.
class ShopVendorRefreshConfirmPopup : public BasePopup {
    RECORD(ShopVendorRefreshConfirmPopup, BasePopup)
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<GameObject>, btn_ok);
    FIELD(Ref<GameObject>, btn_cancel);

    void Show() {
        SetActive(true);
        const auto& terms = config::GetConfig<config::ShopVendorConfig>()->GetShopVendorRefreshInfo();
        // Kept until the player confirms, so that he pays the price the label shows.
        price = terms.crystal;
        // Names what is left and the limit: after 2 paid refreshes of 5 these are 3 and 5.
        lb_desc->text = LocalizationText::Format("SHOP_VENDOR_REFRESH_DESC", Left(), terms.maxShopVenderRefresh);
        lb_price->text = Utils::NumberQuantityFormat(price);
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_ok).Add(this, &ShopVendorRefreshConfirmPopup::Confirm);
        OnClick(btn_cancel).Add(this, &BasePopup::Hide);
    }

private:
    static int Left() { return VendorGoods::PaidRefreshesLeft(*CurrentHero()); }

    void Confirm() {
        // Counted again at the tap and before anything is paid, because the number may have
        // changed since the popup opened.
        if (Left() <= 0) return Refuse("SHOP_VENDOR_NOT_ENOUGHT_REFRESH_TIME");
        // Runs when the payment has gone through; until then the question stays open. The
        // reference to the popup keeps it alive for as long as the payment takes.
        auto refresh = [self = Ref(this)] {
            self->Hide();
            SignalManager::Get<RefreshShopVendorSignal>()->Dispatch();
        };
        SignalManager::Get<CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(Currency::Crystal, price, refresh,
                                                                                 Reason::RefreshShopvendor);
    }
    int price = 0;
};

// The vendor's tab. It looks for due goods when it opens and while it runs, saves what has come
// and draws the list; purchases and paid refreshes reach ShowOffers through the popup's mediator.
class VendorContainer : public Component {
    RECORD(VendorContainer, Component)
    FIELD(Ref<ListView>, list);
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<GameObject>, btn_refresh);

    void Show() {
        gameObject->SetActive(true);
        AnnounceOffers();
        // CheckAndGenerate has already drawn the list if it brought other goods, so it is drawn
        // here only when nothing changed.
        if (!CheckAndGenerate()) ShowOffers();
    }
    void Hide() { gameObject->SetActive(false); }
    void ShowOffers() {
        // The mediator also calls this while the merchant's tab is open. Nothing is lost by
        // leaving then, as Show draws the list anew.
        if (!gameObject->ActiveSelf()) return;
        // Kept in the member and not in a local, because the list's callback reads it by index and
        // may be called after this method has returned.
        offers = VendorGoods::Offers(*CurrentHero());
        list->Show<ShopVendorItemView>(
            int(offers.size()), [this](ShopVendorItemView& view, int index) { view.Show(offers[std::size_t(index)]); });
    }

protected:
    void OnCreate() override {
        OnClick(btn_refresh).Add([] { SignalManager::Get<ShowShopVendorRefreshConfirmPopupSignal>()->Dispatch(); });
    }
    void OnFrame() override {
        const int left = VendorGoods::SecondsLeft(*CurrentHero());
        // At 0 the set still stands, as RefreshWhenDue too waits until the cooldown is exceeded.
        // The label is left alone in this frame, so it doesn't show a time below 0; a later frame
        // reads the time of the new set.
        if (left < 0) {
            CheckAndGenerate();
            return;
        }
        lb_time->text = LocalizationText::Format("SHOP_VENDOR_TIME_LEFT",
                                                 app::TimeUtils::InWords(app::TimeUtils::TimeToStringHmFormat(left)));
    }

private:
    bool CheckAndGenerate() {  // whether other goods were due; it shows them
        if (!VendorGoods::RefreshWhenDue(*CurrentHero())) return false;
        // The new set is saved soon, so that a restart brings back these goods and not another
        // roll.
        player_data::SaveSoon();
        TakeBackQuestion();
        ShowOffers();
        return true;
    }
    // If the player was about to pay for new goods, they have come by themselves now, and he hasn't seen them yet.
    static void TakeBackQuestion() {
        // There is no such popup yet if the player has never asked for a refresh.
        auto question = Service::Get<ui_services::PopupManager>()->Cached<ShopVendorRefreshConfirmPopup>();
        if (question && question->ActiveAndEnabled()) question->Hide();
    }
    std::vector<Ref<ShopVendorItemData>> offers;
};

class ShopVendorTabView : public ui_services::AbsTabView<ShopVendorTabType> {
    RECORD(ShopVendorTabView, ui_services::TabView)
    std::string GetTabName(ShopVendorTabType tab) override {
        // There are two tabs, so whatever isn't the vendor's gets the merchant's name.
        return LocalizationText::GetString(tab == ShopVendorTabType::Vendor ? "SHOP_VENDOR_TAB_VENDOR"
                                                                            : "SHOP_VENDOR_TAB_MERCHANT");
    }
};

// Holds the vendor and the merchant as two pages of which SelectTab shows one. The mediator passes
// purchases and refreshes to the vendor's page; the merchant's is a popup of its own kind, used
// here as a page.
class ShopVendorPopup : public BasePopup {
    RECORD(ShopVendorPopup, BasePopup)
    FIELD(std::vector<Ref<ShopVendorTabView>>, tabViews);
    FIELD(Ref<VendorContainer>, vendor);
    FIELD(Ref<FlashSaleEventPopup>, merchant);

    void Show(ShopVendorTabType tab) {
        SetActive(true);
        if (tab == ShopVendorTabType::Merchant) AnnounceOffers();  // the vendor's tab does so itself
        // Each tab view is told of the choice, the one that is left as well as the one that is
        // opened.
        for (auto& view : tabViews) view->OnChangeTab(tab);
    }
    void UpdateOffers() { vendor->ShowOffers(); }
    bool EnableBack() override { return true; }
    Callback<> onClose;  // once, when it is next hidden

protected:
    void OnDisable() override {
        BasePopup::OnDisable();
        // The field is emptied before the call. If the callback opens this popup again and a new
        // onClose is set, that one survives, and the old one isn't called a second time.
        std::exchange(onClose, {})();
    }
    void OnCreate() override {
        BasePopup::OnCreate();
        lobby::InstantiateUserResourcesView({gameObject,
                                             lobby::UserResourcesLeftCornerType::Back,
                                             {this, &BasePopup::Hide},
                                             LocalizationText::GetString("SHOP_VENDOR_TITLE")});
        // The prefab has to list two tab views, the vendor's first. With fewer, at() throws here
        // and not somewhere later.
        tabViews.at(0)->Init(ShopVendorTabType::Vendor, {this, &ShopVendorPopup::SelectTab});
        tabViews.at(1)->Init(ShopVendorTabType::Merchant, {this, &ShopVendorPopup::SelectTab});
    }

private:
    // The old page is hidden before the new one is shown. Hiding the vendor also makes its
    // ShowOffers return early.
    void SelectTab(ShopVendorTabType tab) {
        if (tab == ShopVendorTabType::Vendor) {
            merchant->Hide();
            vendor->Show();
        } else {
            vendor->Hide();
            merchant->Show();
        }
    }
};

class ShopVendorPopupMediator : public MediatorOf<ShopVendorPopup> {
    RECORD(ShopVendorPopupMediator, Mediator)
    void OnRegister() override {
        // One answer serves both: a purchase changes the invest or soldOut of an offer, a refresh
        // changes the whole set, and the list is drawn again either way.
        Listen<OnBuyShopVendorItemSuccessSignal, OnRefreshShopVendorSuccessSignal>(&ShopVendorPopup::UpdateOffers);
    }
};

using ShowShopVendorPopupCmd =
    ui_services::ShowPopupCmd<ShopVendorPopup, "GUIPrefabs/Shop/ShopVendorPopup", PopupCamera::UI_2, ShopVendorTabType>;

// The flash sale has no window of its own here: its signal opens the vendor's popup at the
// merchant's tab.
class ShowFlashSaleEventPopupCmd : public Command {
    Inject<Callback<>> onClose;
    Inject<ShowShopVendorPopupSignal> show;
    void Execute() override {
        // Has to come before the next line: at the first opening this is what makes the popup that
        // Cached() then returns.
        show->Dispatch(ShopVendorTabType::Merchant);
        Service::Get<ui_services::PopupManager>()->Cached<ShopVendorPopup>()->onClose = onClose;
    }
};

using ShowShopVendorRefreshConfirmPopupCmd =
    ui_services::ShowPopupCmd<ShopVendorRefreshConfirmPopup, "GUIPrefabs/Shop/ShopVendorRefreshConfirmPopup",
                              PopupCamera::UI_3>;

// Two of the signals end in the same popup: one names the tab to open, the other takes the
// merchant's and brings a callback for the closing.
void BindVendorScreen(Context& context) {
    context.commandBinder->Bind<ShowShopVendorPopupSignal>().To<ShowShopVendorPopupCmd>();
    context.commandBinder->Bind<ShowShopVendorRefreshConfirmPopupSignal>().To<ShowShopVendorRefreshConfirmPopupCmd>();
    context.commandBinder->Bind<ShowFlashSaleEventPopupSignal>().To<ShowFlashSaleEventPopupCmd>();
    context.mediationBinder->Bind<ShopVendorPopup>().To<ShopVendorPopupMediator>();
}
const app::Feature feature("vendor's screen", BindVendorScreen);

// While a sale runs, its button stands among the offers, and the vendor is found beside the sale.
const lobby::HomeButton vendorButton({.place = "Town/Vendor",
                                      .open = lobby::Sending<ShowShopVendorPopupSignal>(ShopVendorTabType::Vendor),
                                      .feature = app::FeatureName::Vendor,
                                      .isShown = [](auto& hero) { return !FlashSaleEventUtilities::IsRunning(hero); }});
// Its condition is the exact opposite of the vendor button's, so one of the two holds the place at
// any time. It has nothing to open.
const lobby::HomeButton vendorGap({.place = "Town/VendorPlace",  // keeps the row from closing up
                                   .feature = app::FeatureName::Vendor,
                                   .isShown = &FlashSaleEventUtilities::IsRunning});
// The empty callback is the sale's onClose: nothing has to follow when a popup opened from here is
// closed.
const lobby::HomeButton saleButton({.place = "Offers/FlashSale",
                                    .open = lobby::Sending<ShowFlashSaleEventPopupSignal>(Callback<>()),
                                    .feature = app::FeatureName::FlashSaleEvent,
                                    .isShown = &FlashSaleEventUtilities::IsEnableEvent});

const Registered<ShopVendorPopup, ShopVendorRefreshConfirmPopup, ShopVendorTabView, VendorContainer, ShopVendorItemView>
    registered;

}
}
