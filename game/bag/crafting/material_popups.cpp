// Powder: what it is, the screen of all stacks, and its sale.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/crafting/crafting_info.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/bag/rewards/chest_popup.h"
#include "game/doors/resource_bar.h"
#include "game/items/display/inventory_view.h"
#include "game/ui_services/quantity_picker.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/tab_view.h"

namespace items {
namespace {

using app::LocalizationText;
using app::SignalManager;
using ui_services::BasePopup;

// INFO_ONLY explains a powder that need not be owned: it offers OK and hides the quantity.
// IN_INVENTORY stands for an owned stack, with its quantity and a sell button.
enum class ViewMaterialInfoType { INFO_ONLY, IN_INVENTORY };

class CraftingMaterialInfoView : public Component {
    RECORD(CraftingMaterialInfoView, Component)
    FIELD(Ref<CraftingMaterialView>, materialView);
    FIELD(Ref<Label>, lb_info);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_ok);
    FIELD(Ref<GameObject>, btn_sell);

    // The view does not close itself. Its owner decides what closing means: the info popup hides,
    // the manager screen goes back.
    void AddListenerOnClose(Callback<> action) { onClose = std::move(action); }
    void Show(const Ref<CraftingMaterial>& material, ViewMaterialInfoType type) {
        gameObject->SetActive(true);
        craftingMaterial = material;
        materialView->Show(material);
        // The text key joins type and rarity, so each pair that can be shown needs its own
        // localized entry.
        lb_info->text =
            LocalizationText::GetString(Format("{0}_{1}_DESC", ToText(material->type), ToText(material->rarity)));
        const bool isOwned = type == ViewMaterialInfoType::IN_INVENTORY;
        btn_ok->SetActive(!isOwned);
        btn_sell->SetActive(isOwned);
        materialView->cell->lb_quantity->gameObject->SetActive(isOwned);
    }

protected:
    void OnCreate() override {
        OnClick(btn_close).Add(this, &CraftingMaterialInfoView::Close);
        OnClick(btn_ok).Add(this, &CraftingMaterialInfoView::Close);
        OnClick(btn_sell).Add(this, &CraftingMaterialInfoView::Sell);
    }

private:
    // Runs a copy, so the call stays valid even if the listener is replaced while it runs.
    void Close() { Callback<>{onClose}(); }
    void Sell() { SignalManager::Get<ShowSellMaterialPopupSignal>()->Dispatch(craftingMaterial); }

    Ref<CraftingMaterial> craftingMaterial;
    Callback<> onClose;
};

class CraftingMaterialInfoPopup : public BasePopup {
    RECORD(CraftingMaterialInfoPopup, BasePopup)
    FIELD(Ref<CraftingMaterialInfoView>, infoView);

    void Show(const Ref<CraftingMaterial>& material) {
        SetActive(true);
        infoView->Show(material, ViewMaterialInfoType::INFO_ONLY);
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        infoView->AddListenerOnClose({this, &BasePopup::Hide});
    }
};

// The name ignores the type it is given, so tabs of different types would all carry the same text.
class CraftingMaterialInventoryTabView : public ui_services::AbsTabView<CraftingMaterialType> {
    RECORD(CraftingMaterialInventoryTabView, ui_services::TabView)
    std::string GetTabName(CraftingMaterialType) override {
        return LocalizationText::GetString("CRAFTING_MATERIAL_INVENTORY_TAB");
    }
};

class CraftingMaterialInventoryItemView : public BaseInventoryItemView {
    RECORD(CraftingMaterialInventoryItemView, BaseInventoryItemView)
protected:
    std::vector<items::Overlay> Overlay() override {
        // The frame marks the stack that CraftChoice() holds, so the choice has to be set before
        // the items are drawn.
        return {{Cell()->wg_select, CraftChoice()->IsSelectedMaterial(Cast<CraftingMaterial>(collectData)), 1}};
    }
    void Click() override {
        // Sends the same signal that opens the screen, so picking another stack runs through
        // CraftingMaterialManagerPopup::Show again, which updates the choice, the tabs and the
        // info panel together.
        SignalManager::Get<ShowCraftingMaterialManagerPopupSignal>()->Dispatch(Cast<CraftingMaterial>(collectData));
    }
};

class CraftingMaterialManagerPopup : public BasePopup {
    RECORD(CraftingMaterialManagerPopup, BasePopup)
    FIELD(Ref<AbstractInventoryView>, InventoryView);
    FIELD(std::vector<Ref<CraftingMaterialInventoryTabView>>, TabViews);
    FIELD(Ref<CraftingMaterialInfoView>, materialInfoView);
    FIELD(Ref<GameObject>, resourcesContainer);

    void Show(const Ref<CraftingMaterial>& material) {
        SetActive(true);
        // Comes before the tabs are told, because their callback asks for the inventory, whose
        // items look up the chosen material to draw their frame.
        CraftChoice()->SelectMaterial(material);
        for (auto& tab : TabViews) tab->OnChangeTab(material->type);
        materialInfoView->Show(material, ViewMaterialInfoType::IN_INVENTORY);
    }
    bool EnableBack() override { return true; }
    void Back() { BackPopup(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // Shared by the resource bar and the info panel, so both ways of closing leave the screen
        // alike.
        const Callback<> back(this, &CraftingMaterialManagerPopup::Back);
        // Only the first tab is set up, for powder. at() throws if the prefab has no tab, where []
        // would be undefined.
        TabViews.at(0)->Init(CraftingMaterialType::POWDER, {this, &CraftingMaterialManagerPopup::ShowInventoryWithTab});
        lobby::InstantiateUserResourcesView({resourcesContainer, lobby::UserResourcesLeftCornerType::Back, back,
                                             LocalizationText::GetString("MATERIAL_INVENTORY_TITLE")});
        materialInfoView->AddListenerOnClose(back);
    }

private:
    // The tab's type plays no part: the same inventory type, rule and comparer are sent whichever
    // tab calls.
    void ShowInventoryWithTab(CraftingMaterialType) {
        SignalManager::Get<ShowInventorySignal>()->Dispatch(
            {InventoryView, InventoryType::CRAFTING_MATERIAL, GetCraftingMaterialRule, CraftingMaterialComparer});
    }
};

// Leaves the manager screen after a sale, as the stack it shows has changed or may be used up. It
// takes effect through the mediation binding in BindMaterialPopups.
class CraftingMaterialManagerPopupMediator : public MediatorOf<CraftingMaterialManagerPopup> {
    RECORD(CraftingMaterialManagerPopupMediator, Mediator)
    void OnRegister() override { Listen<OnSellMaterialSuccessSignal>(&CraftingMaterialManagerPopup::Back); }
};

// It stays when the powder is sold: the chest, to which the sale leads back, hides it.
class SellMaterialPopup : public BasePopup {
    RECORD(SellMaterialPopup, BasePopup)
    FIELD(Ref<CraftingMaterialView>, materialView);
    FIELD(Ref<ButtonSellView>, buttonSellView);
    FIELD(Ref<ui_services::CurrencyModifierContainer>, currencyModifierContainer);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const Ref<CraftingMaterial>& shown) {
        SetActive(true);
        material = shown;
        materialView->Show(material);
        // Comes last: when the picker reports a value, OnChangeValue needs material to be set, and
        // its text has to replace the quantity that Show wrote.
        currencyModifierContainer->Init(1, material->quantity);
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        buttonSellView->UpdateTitle("[F1AD4DFF]" + LocalizationText::GetString("BTN_SELL"));
        buttonSellView->ListenerOnClick({this, &SellMaterialPopup::Sell});
        currencyModifierContainer->ListenerOnChangeValue({this, &SellMaterialPopup::OnChangeValue});
        OnClick(btn_close).Add(this, &BasePopup::Hide);
    }

private:
    void OnChangeValue(int value) {
        // Kept because the sell button's callback carries no number. Sell thus sends the value for
        // which price and label were last drawn; picking 3 of a stack of 12 shows (3/12) in bold.
        currentValue = value;
        buttonSellView->UpdateValue(CraftUtils::GetMaterialSellPrice(material->rarity, value));
        materialView->cell->lb_quantity->text = Format("[b]({0}/{1})", value, material->quantity);
    }
    void Sell() { SignalManager::Get<SellMaterialSignal>()->Dispatch(material, currentValue); }

    Ref<CraftingMaterial> material;
    int currentValue = 0;
};

// One command serves all three popups. A popup used here needs a Show that takes the material, and
// a prefab in the crafting folder named like its record. The material comes from the signal that
// set off the command.
template <class Popup>
class ShowMaterialPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<CraftingMaterial> material;
    void Execute() override {
        const auto path = std::string("GUIPrefabs/Crafting/") + Popup::recordName;
        GetInstance<Popup>(path.c_str(), ui_services::PopupCamera::UI_2)->Show(material);
    }
};

void BindMaterialPopups(Context& context) {
    auto& commands = context.commandBinder;
    commands->Bind<ShowCraftingMaterialManagerPopupSignal>().To<ShowMaterialPopupCmd<CraftingMaterialManagerPopup>>();
    commands->Bind<ShowSellMaterialPopupSignal>().To<ShowMaterialPopupCmd<SellMaterialPopup>>();
    commands->Bind<ShowCraftingMaterialInfoPopupSignal>().To<ShowMaterialPopupCmd<CraftingMaterialInfoPopup>>();
    context.mediationBinder->Bind<CraftingMaterialManagerPopup>().To<CraftingMaterialManagerPopupMediator>();
}
// This object and the two after it do their work when they are constructed at start-up, so nothing
// here calls BindMaterialPopups directly; it is only handed over.
const app::Feature feature("material popups", BindMaterialPopups);
const Registered<CraftingMaterialInfoView, CraftingMaterialInfoPopup, CraftingMaterialInventoryTabView,
                 CraftingMaterialInventoryItemView, CraftingMaterialManagerPopup, SellMaterialPopup>
    registered;
const ui_services::Screens screens([](ui_services::PopupManager& popups) {
    popups.AddFullScreen<CraftingMaterialManagerPopup>();
    // Ties going back from the manager screen to the signal that shows the chest, which is where a
    // sale ends as well, since the mediator calls Back.
    popups.SetAutoBack<CraftingMaterialManagerPopup>(ui_services::Screens::By<ShowChestPopupSignal>());
});

}
}
