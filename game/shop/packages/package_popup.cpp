/*
 * Shows one package in full, with its contents, price and paging, and chooses which of two popups
 * does so. ShowBundlePackageOneProductPopupCmd is the entrance: it prepares the parameter and
 * passes an ancient package on to the second command. The popup keeps the parameter and reads its
 * texts from it, so after a purchase or a change of date it can draw itself again without new
 * data. Buying and paging go back to the parameter as well. Closing by the button also runs the
 * parameter's onContinueQueue, which plain hiding does not.
 */
#include "game/shop/packages/package_popup.h"
#include "engine/core/text.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/day_change.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/pack_view.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/common_popups.h"

namespace shop {

using app::LocalizationText;
using app::Service;
using player_data::PreferenceStore;
using ui_services::PopupCamera;

static const Registered<BundlePackageOneProductPopup, AncientEquipmentPackagePopup> registered;

// ---- What both have

void PackageInfoPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_purchase).Add(this, &PackageInfoPopup::Buy);
    OnClick(btn_close).Add(this, &PackageInfoPopup::Close);
    OnClick(btn_next).Add(this, &PackageInfoPopup::Next);
    OnClick(btn_previous).Add(this, &PackageInfoPopup::Previous);
}

void PackageInfoPopup::OnDisable() {
    BasePopup::OnDisable();
    // Done on disabling, so it also happens when the popup is hidden by something other than its
    // close button. The test covers a service that is not there.
    if (auto& looks = Service::Get<CurrentBundlePackageRewardVisualInfo>()) looks->Clear();
}

void PackageInfoPopup::Show(const Ref<AbsShowPackageInfoParameter>& shown) {
    SetActive(true);
    // Must be set before the steps below, which read the parameter again for contents and texts.
    parameter = shown;
    const bool isOnSale = parameter->EnableBuy();
    // A package that is not on sale changes the button's text and hides the count, but the button
    // still takes taps; Buy then explains the refusal.
    buttonText->text = isOnSale ? ToUpper(std::string(LocalizationText::BTN_PURCHASE))
                                : LocalizationText::GetString("PACKAGE_NOT_AVAIALBLE");
    lb_available->gameObject->SetActive(isOnSale);
    // Both arrows follow the one answer, so paging is offered in both directions or in neither.
    for (auto& arrow : {btn_next, btn_previous}) arrow->SetActive(parameter->EnableNext());
    // Fetched once, so that the reward list and the contents beside it show the same items.
    const auto rewards = parameter->ItemInfos();
    ResourcesContainer->Show(rewards);
    ShowContents(rewards);
    ShowTexts();
}

void PackageInfoPopup::ShowTexts() {
    auto product = parameter->ProductInfo();
    const auto price = ShopUtils::GetPriceLocalize(*product);
    lb_price->text = price.sale;
    lb_priceBase->text = product->sale > 0 ? price.base : "";
    lb_title->text = parameter->Title();
    lb_available->text = parameter->TextAvailable();
    lb_sale->text = "-" + ToText(product->sale) + "%";
    wg_sale->SetActive(product->sale > 0);
    wg_x2->SetActive(DoublePackageValueEventUtilities::IsEnableEvent());
    // The limit is a matter of bundles. For another kind of product the cast gives null, and the
    // button is then not shown as sold out.
    auto bundle = Cast<config::BundlePackageProductInfo>(product);
    ShowSoldOut(btn_purchase, bundle && HasReachedLimit(*bundle));

    icon_name_text->gameObject->SetActive(parameter->EnableShowIcon());
    // The picture is set before it is resized, so that the height is applied to the new one and
    // not to that of the package shown before.
    items::Utils::UpdateIcon(icon_name_text, parameter->IconName(), items::AtlasName::SHOP_ICON);
    items::Utils::ResizeBaseOn(icon_name_text, Aspect::HeightLeads, parameter->IconHeight());
    icon_name_text->gameObject->SetLocalPosition({0, float(parameter->IconPositionY()), 0});
}

void PackageInfoPopup::UpdateTexts() {
    // Signals also arrive while the popup is hidden, perhaps before it has a parameter. Skipping
    // them loses nothing, because Show draws the texts afresh.
    if (ActiveAndEnabled()) ShowTexts();
}

void PackageInfoPopup::Buy() {
    // Asked again at the tap, since the answer may have changed after the button was drawn.
    if (parameter->EnableBuy()) parameter->ClickBuy();
    else ui_services::Refuse("BUNDLE_PACKAGE_BUY_NOT_AVAILABLE_ITEM");
}

void PackageInfoPopup::Next() { parameter->ClickNext(); }
void PackageInfoPopup::Previous() { parameter->ClickPrevious(); }

void PackageInfoPopup::Close() {
    // Hides first, because the callback may open the next popup in a queue, and that should not
    // meet this one still open. The callback is copied before the call, so it survives if the call
    // replaces the parameter.
    Hide();
    Callback<>(parameter->onContinueQueue)();
}

// ---- With a preview on the hero

void BundlePackageOneProductPopup::OnCreate() {
    PackageInfoPopup::OnCreate();
    OnClick(buttonTest).Add(EquipmentContainer, &BundlePackageOneProductEquipmentContainer::Try);
}

void BundlePackageOneProductPopup::OnDisable() {
    PackageInfoPopup::OnDisable();
    // The base class does not know this container, so it is put away here whenever the popup is
    // disabled.
    EquipmentContainer->Hide();
}

void BundlePackageOneProductPopup::ShowContents(const player_data::ItemList& rewards) {
    EquipmentContainer->Show(rewards);
    // Comes after the container's Show, because the answer depends on the rewards that it has just
    // been given.
    buttonTest->SetActive(EquipmentContainer->HasLooksToTry());
    Service::Get<PackagePlayTestData>()->PackageInfo = parameter;
}

void BundlePackageOneProductPopup::ShowTexts() {
    PackageInfoPopup::ShowTexts();
    // Set both ways, since the same popup is used for packages with and without an end; the end
    // time is asked for just when there is one.
    lb_time->gameObject->SetActive(parameter->IsLimitedByTime());
    if (parameter->IsLimitedByTime())
        lb_time->text = LocalizationText::Format(
            "BUNDLE_END_TIME_DESC", DoublePackageValueEventUtilities::ConvertToText(parameter->GetEndTime()));
}

void BundlePackageOneProductPopup::Close() {
    // Reset before the base Close, which runs the queue's callback: whatever that opens finds the
    // flag already cleared.
    Service::Get<PackagePlayTestData>()->IsTestBtnClicked = false;
    PackageInfoPopup::Close();
}

void AncientEquipmentPackagePopup::OnBuyBundle() {
    // Goes through the whole Show with the same parameter, so the contents and arrows are drawn
    // again too, where UpdateTexts would renew the texts alone.
    if (ActiveAndEnabled()) Show(parameter);
}

namespace {

class BundlePackageOneProductPopupMediator : public MediatorOf<BundlePackageOneProductPopup> {
    RECORD(BundlePackageOneProductPopupMediator, Mediator)
    void OnRegister() override {
        // What is left to buy can change with a purchase and with a new day, and the texts show
        // it; the contents stay as they are.
        Listen<OnBuyBundlePackageSuccessSignal, player_data::OnDateChangedSignal>(
            &BundlePackageOneProductPopup::UpdateTexts);
        // Uses Hide and not Close, so onContinueQueue is not run on this way out.
        Listen<OnBuyFirstTopUpPackageSuccessSignal>(&BundlePackageOneProductPopup::Hide);
    }
};

class AncientEquipmentPackagePopupMediator : public MediatorOf<AncientEquipmentPackagePopup> {
    RECORD(AncientEquipmentPackagePopupMediator, Mediator)
    void OnRegister() override {
        Listen<OnBuyBundlePackageSuccessSignal>(&AncientEquipmentPackagePopup::OnBuyBundle);
        Listen<player_data::OnDateChangedSignal>(&AncientEquipmentPackagePopup::UpdateTexts);
    }
};

// Paging leads from one of the two screens to the other.
template <class Other>
void TakePlaceOf() {
    auto other = Service::Get<ui_services::PopupManager>()->Cached<Other>();
    // A popup that has not been made yet needs no hiding, and none is created for the purpose.
    if (!other) return;
    other->HideByOpenAnotherPopup();
    other->Hide();
}

class ShowAncientEquipmentPackagePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<AbsShowPackageInfoParameter> parameter;
    void Execute() override {
        // The popup for other bundles may still be open when paging arrives at an ancient package,
        // so it is put away before this one is shown.
        TakePlaceOf<BundlePackageOneProductPopup>();
        GetInstance<AncientEquipmentPackagePopup>("GUIPrefabs/Shop/AncientEquipmentPackagePopup", PopupCamera::UI_2)
            ->Show(parameter.Get());
        PreferenceStore::SetBool(PreferenceStore::CLICK_ANCIENT_PACK, true);
    }
};

class ShowBundlePackageOneProductPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<AbsShowPackageInfoParameter> parameter;
    Inject<ShowAncientEquipmentPackagePopupSignal> showAncient;
    void Execute() override {
        // Cleared before OnShow, so that anything the parameter records there while preparing
        // itself is kept.
        Service::Get<CurrentBundlePackageRewardVisualInfo>()->Clear();
        parameter->OnShow();
        // The second command puts away the other popup itself, so nothing further is done here.
        // The same parameter travels on, already prepared by OnShow.
        if (IsAncientPackage(*parameter->ProductInfo())) return showAncient->Dispatch(parameter.Get());
        TakePlaceOf<AncientEquipmentPackagePopup>();
        GetInstance<BundlePackageOneProductPopup>("GUIPrefabs/Shop/BundlePackageOneProductPopup", PopupCamera::UI_2)
            ->Show(parameter.Get());
    }
};

// The two signals are bound to separate commands because the first command dispatches the second
// signal for ancient packages.
void BindPackagePopups(Context& context) {
    context.commandBinder->Bind<ShowBundlePackageOneProductPopupSignal>().To<ShowBundlePackageOneProductPopupCmd>();
    context.commandBinder->Bind<ShowAncientEquipmentPackagePopupSignal>().To<ShowAncientEquipmentPackagePopupCmd>();
    context.mediationBinder->Bind<BundlePackageOneProductPopup>().To<BundlePackageOneProductPopupMediator>();
    context.mediationBinder->Bind<AncientEquipmentPackagePopup>().To<AncientEquipmentPackagePopupMediator>();
}
const app::Feature feature("package popups", BindPackagePopups);

}
}
