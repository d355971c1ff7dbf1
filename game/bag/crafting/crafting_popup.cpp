// The screen of crafting and salvage, its filter, and the popup with what was made.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/crafting/crafting_info.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/runes/rune_lists.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_views.h"
#include "game/doors/home_button.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/tab_view.h"

namespace items {
namespace {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::BasePopup;
using ui_services::PopupCamera;

class CraftingPopupTabView : public ui_services::AbsTabView<CraftingTabType> {
    RECORD(CraftingPopupTabView, ui_services::TabView)
    std::string GetTabName(CraftingTabType tab) override {
        // The key is built from the tab's enumerator, so each new tab needs a text under that
        // name.
        return LocalizationText::GetString("CRAFTING_TAB_" + ToText(tab));
    }
};

// The name comes from a key set on the tab itself and not from its type, because two of the
// inventory tabs stand for WEAPON and need different names.
class CraftingInventoryTabView : public ui_services::AbsTabView<InventoryType> {
    RECORD(CraftingInventoryTabView, ui_services::TabView)
    FIELD(std::string, key);
    std::string GetTabName(InventoryType) override { return LocalizationText::GetString(key); }
};

class CraftingInventoryItemView : public BaseInventoryItemView {
    RECORD(CraftingInventoryItemView, BaseInventoryItemView)
protected:
    void OnShow(const Ref<ICollectData>& item) override {
        BaseInventoryItemView::OnShow(item);
        // The cast comes out empty for powder and runes, which share this cell with equipment.
        Cell()->ShowSocketsAndSkills(Cast<EquipmentCollectData>(item));
    }
    // The mark is worked out from the shared choice and not kept in the cell, so refreshing the
    // list is enough to bring all marks up to date.
    std::vector<items::Overlay> Overlay() override {
        return {{Cell()->wg_inUse, CraftChoice()->IsSelectedSalvage(Cast<IItem>(collectData)), 1}};
    }
    // Powder and runes open their info whatever the tab. Equipment is chosen for salvage on the
    // salvage tab and previewed on the others.
    void Click() override {
        if (auto material = Cast<CraftingMaterial>(collectData))
            return SignalManager::Get<ShowCraftingMaterialInfoPopupSignal>()->Dispatch(material);
        if (auto rune = Cast<Rune>(collectData))
            return SignalManager::Get<ShowViewRuneInfoPopupSignal>()->Dispatch(rune);
        auto item = Cast<IItem>(collectData);
        // The cell doesn't know the popup's tab, so it reads the one that ShowTab left in
        // CraftChoice(). The second value asks to add the item if it isn't chosen and to take it
        // out if it is, which makes a click a toggle.
        if (CraftChoice()->tabType == CraftingTabType::Salvage)
            SignalManager::Get<SelectItemToSalvageSignal>()->Dispatch({item, !CraftChoice()->IsSelectedSalvage(item)});
        else SignalManager::Get<ShowEquipmentPreviewPopupSignal>()->Dispatch({item, [] {}, [] {}});
    }
};

class CraftingInventoryView : public AbstractInventoryView {
    RECORD(CraftingInventoryView, AbstractInventoryView)
    FIELD(Ref<Label>, lb_slotcount);
    FIELD(Ref<GameObject>, btn_buyslot);

    void UpdateSlotCount() { lb_slotcount->text = SlotCountText(); }
    // Draws the same items again without listing them anew, which is enough when just the choice
    // has changed.
    void UpdateMarks() { list->Refresh(); }

protected:
    void OnCreate() override {
        AbstractInventoryView::OnCreate();
        OnClick(btn_buyslot).Add([] { SignalManager::Get<ShowInventoryExpandPopupSignal>()->Dispatch(); });
    }
    // Runs with each listing, so the count follows crafts and salvages that change the bag.
    void OnShowInventory(const CollectList&, const ShowInventoryParameter&) override { UpdateSlotCount(); }
};

// Two rows of tabs drive this screen, and the callbacks given in InitTabs link them. A change of
// the upper row leads to ShowTab, which sets up the craft or salvage view and then moves the lower
// row to weapons. The lower row leads to ShowInventoryWithTab and on to UpdateInventory, which
// lists the bag. Signals that change the bag enter at UpdateInventory and keep the current tab.
class CraftingPopup : public BasePopup {
    RECORD(CraftingPopup, BasePopup)
    FIELD(std::vector<Ref<CraftingPopupTabView>>, tabViews);
    FIELD(Ref<CraftingInventoryView>, inventoryView);
    FIELD(std::vector<Ref<CraftingInventoryTabView>>, inventoryTabView);
    FIELD(Ref<CraftingPopupCraftView>, craftView);
    FIELD(Ref<CraftingPopupSalvageView>, salvageView);
    FIELD(Ref<GameObject>, tab_inventory);  // the kinds of equipment
    FIELD(Ref<Label>, lb_hint);             // in their place
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(Ref<GameObject>, btn_showCraft);

    void Show(CraftingTabType tab) {
        // Asked before the popup is activated, because afterwards it could not be told whether it
        // had been open. A popup that is already open keeps its views as they are.
        if (!gameObject->ActiveSelf()) {
            craftView->Hide();
            inventoryView->BeginAnew();
        }
        // Must come before RefreshTabs: the refresh ends in UpdateInventory, which does nothing
        // while the popup is inactive.
        SetActive(true);
        // These choices belong to the hero and not to the popup, so they would otherwise still be
        // there from the last visit.
        CraftChoice()->ResetFilterRarities();
        CraftChoice()->ClearCraftable();
        CraftChoice()->ClearSalvage();
        curTab = tab;
        RefreshTabs();
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override {
        // Back works in two steps: an open recipe panel is closed first, and the popup itself on
        // the next press.
        if (craftView->craftingInfoContainerView->gameObject->Active())
            CraftChoice()->ClearCraftable();  // which hides it
        else BackPopup();
    }

    void UpdateInventory() {
        // The mediator passes on signals that can also come while the popup is closed; the listing
        // is then left to the next Show.
        if (!gameObject->Active()) return;
        const auto request = Listing();
        // Runes and powder have no kinds to pick from, so for them the row of kinds gives way to a
        // hint.
        const bool isEquipment =
            curInventoryTab != InventoryType::RUNE && curInventoryTab != InventoryType::CRAFTING_MATERIAL;
        tab_inventory->SetActive(isEquipment);
        lb_hint->text = isEquipment ? "" : LocalizationText::GetString("CRAFTING_HINT_" + ToText(curInventoryTab));
        // The list has to be filled by the time Dispatch returns, since collectdata is read right
        // below to see whether anything was found.
        SignalManager::Get<ShowInventorySignal>()->Dispatch(request);
        if (!inventoryView->collectdata.empty()) shortCutFindItem->Hide();
        else shortCutFindItem->Show(Lacking(), isEquipment ? "SALVAGE_NOTHING_SPARE" : nullptr);
    }
    void OnSalvageItemSuccess() {
        // The command has already emptied the choice, so the salvage view now draws itself without
        // the items that are gone.
        salvageView->UpdateData();
        UpdateInventory();
    }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        InitTabs();
        lobby::InstantiateUserResourcesView({resourcesContainer,
                                             lobby::UserResourcesLeftCornerType::Back,
                                             {this, &BasePopup::Hide},
                                             LocalizationText::GetString("CRAFTING_TITLE")});
        // Made once, inside the inventory's area, and kept hidden until a listing comes out empty.
        shortCutFindItem = Utils::InstantiateShortCutFindItem(inventoryView->inventoryRect);
        shortCutFindItem->Hide();
        OnClick(btn_showCraft).Add(this, &CraftingPopup::ShowCraft);
    }

private:
    void InitTabs() {
        using enum CraftingTabType;
        using enum InventoryType;
        // The order must match tabViews as set in the prefab, since entry i starts tab i; at()
        // raises an error if the prefab has fewer tabs.
        constexpr std::array works{CraftEquipment, CraftReforgeRune, CraftAccessory, CraftAncient, Salvage};
        // Again in the prefab's order. WEAPON is there twice: entry 0 is the tab for equipment as
        // a whole, beside runes and powder, and entry 3 is the first of the four kinds below it.
        constexpr std::array lists{WEAPON, RUNE, CRAFTING_MATERIAL, WEAPON, ARMOR, ACCESSORIES, ANCIENT};
        for (std::size_t i = 0; i < works.size(); ++i) tabViews.at(i)->Init(works[i], {this, &CraftingPopup::ShowTab});
        for (std::size_t i = 0; i < lists.size(); ++i)
            inventoryTabView.at(i)->Init(lists[i], {this, &CraftingPopup::ShowInventoryWithTab});
        // The equipment tab gets a click handler besides the one from Init, so that pressing it
        // moves the whole row to weapons.
        OnClick(inventoryTabView[0]->gameObject).Add(this, &CraftingPopup::ShowInventoryEquipment);
    }
    void RefreshTabs() {
        for (auto& tab : tabViews) tab->OnChangeTab(curTab);
    }
    // Goes through the tabs and does not call ShowTab itself, so that the tabs' own look follows
    // the change.
    void ShowCraft() {
        curTab = CraftingTabType::CraftEquipment;
        RefreshTabs();
    }
    void ShowTab(CraftingTabType tab) {
        // Set in both places: the popup's copy serves RefreshTabs, and the shared one tells the
        // cells what a click means. Both come first, because the views and the listing below draw
        // cells.
        curTab = CraftChoice()->tabType = tab;
        const bool isSalvage = tab == CraftingTabType::Salvage;
        if (isSalvage) {
            craftView->Hide();
            salvageView->Show();
        } else {
            craftView->Show(tab);
            salvageView->Hide();
        }
        // Sent at each change of tab, which is harmless because the command gives each feature's
        // gift once. It has to come before the refresh and the listing below, so that both count
        // the gift.
        SignalManager::Get<ClaimCraftInitRewardsSignal>()->Dispatch(isSalvage ? CraftFeature::SALVAGE
                                                                              : CraftFeature::CRAFT);
        if (!isSalvage) craftView->list->Refresh();  // the gift may pay for a recipe
        // Each change of the upper tab starts again at weapons, and this also lists the bag for
        // the new tab.
        ShowInventoryEquipment();
    }

    void ShowInventoryEquipment() {
        // Every tab is told, not just the first, so that the one left behind can drop its selected
        // look.
        for (auto& tab : inventoryTabView) tab->OnChangeTab(InventoryType::WEAPON);
    }
    void ShowInventoryWithTab(InventoryType tab) {
        curInventoryTab = tab;
        UpdateInventory();
    }
    // Pairs each tab with the rule that picks its items and the comparer that sorts them. The rune
    // tab lists by the ORE rule, in step with Lacking(), which points to ORE_RUNE when that list
    // is empty.
    ShowInventoryParameter Listing() const {
        const auto tab = curInventoryTab;
        if (tab == InventoryType::RUNE)
            return {inventoryView, tab, GetRuneWithTypeRule(RuneInventoryTabType::ORE), RuneComparer};
        if (tab == InventoryType::CRAFTING_MATERIAL)
            return {inventoryView, tab, GetCraftingMaterialRule, CraftingMaterialComparer};
        // The rule takes the hero's locks along, so they are fetched afresh for every listing.
        auto locks = CurrentHero()->equipmentLockData;
        return {inventoryView, tab, GetCraftingEquipmentWithTypeRule(tab, locks), EquipmentPowerComparer()};
    }
    // Turns the current tab into the kind of item that the shortcut should help to find. WEAPON
    // falls to the default, as would a tab added later without a case.
    ShortCutFindItem::FindItemType Lacking() const {
        using enum ShortCutFindItem::FindItemType;
        switch (curInventoryTab) {
            case InventoryType::ARMOR: return ARMOR;
            case InventoryType::ACCESSORIES: return ACCESSORY;
            case InventoryType::ANCIENT: return ANCIENT;
            case InventoryType::RUNE: return ORE_RUNE;
            case InventoryType::CRAFTING_MATERIAL: return CRAFTING_MATERIAL;
            default: return WEAPON;
        }
    }

    CraftingTabType curTab = CraftingTabType::CraftEquipment;
    // Outlives a single listing, so a signal that changes the bag lists the same tab again.
    InventoryType curInventoryTab = InventoryType::WEAPON;
    Ref<ShortCutFindItem> shortCutFindItem;
};

class CraftingPopupMediator : public MediatorOf<CraftingPopup> {
    RECORD(CraftingPopupMediator, Mediator)
    void OnRegister() override {
        // Salvage has its own handler because the salvage view must be redrawn along with the bag.
        Listen<OnSalvageItemSuccessSignal>(&CraftingPopup::OnSalvageItemSuccess);
        // A craft started, an item received and a treasure bought can each change what the bag
        // holds, so all three list it again.
        Listen<OnCraftItemSuccessSignal, OnUpdateCraftingDataSignal, shop::OnBuyTreasureSuccessSignal>(
            &CraftingPopup::UpdateInventory);
        // These two go straight to the grid: more slots change just the count, and a choice for
        // salvage just the marks, so nothing needs to be listed again.
        auto& grid = view->inventoryView;
        Listen<OnExpandInventorySuccessSignal>(grid, &CraftingInventoryView::UpdateSlotCount);
        Listen<OnSelectSalvageItemSignal>(grid, &CraftingInventoryView::UpdateMarks);
    }
};

// Holds the ticks in a list of its own and hands them to CraftChoice() on Confirm. Closing it in
// another way leaves the filter in use as it was, and the next Show sets the boxes back to that
// filter.
class CraftableItemFilterPopup : public BasePopup {
    RECORD(CraftableItemFilterPopup, BasePopup)
    FIELD(Ref<GameObject>, table_rarity);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_confirm);

    void Show() {
        SetActive(true);
        // All boxes are cleared first, so that each wanted one goes from off to on below and its
        // onChange enters it in rarities, even if it was ticked before.
        for (auto& [rarity, box] : rarityBoxes) box->SetValue(false);
        for (auto& [rarity, box] : rarityBoxes)
            box->SetValue(std::ranges::count(CraftChoice()->filterRarities, rarity) > 0);
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // Makes a box for each default rarity and in that order, so no other rarity can be ticked
        // here.
        for (Rarity rarity : CraftingDataManager::DEFAULT_FILTER_RARITIES) AddBox(rarity);
        OnClick(btn_close).Add(this, &BasePopup::Hide);
        OnClick(btn_confirm).Add(this, &CraftableItemFilterPopup::Confirm);
    }

private:
    void AddBox(Rarity rarity) {
        auto box = Utils::InstantiatePrefab<Toggle>("GUIPrefabs/Crafting/RarityBox", table_rarity);
        box->gameObject->name = ToText(rarity);
        Utils::GetEquipmentRarityTitle(rarity, box->gameObject->GetBelow<Label>(true));
        box->onChange.Add([this, rarity](Ref<Toggle> changed) {
            // Taken out before it is added, so a rarity stands in the list once even if its box
            // reports the same value twice. With RARE already listed, a second tick removes it and
            // puts it back at the end.
            std::erase(rarities, rarity);
            if (changed->value) rarities.push_back(rarity);
        });
        rarityBoxes.emplace_back(rarity, box);
    }
    void Confirm() {
        // Stored before the signal goes out, since listeners that draw the recipes again need the
        // new filter. With no box ticked the filter becomes empty.
        CraftChoice()->filterRarities = rarities;
        SignalManager::Get<OnUpdateCraftingDataSignal>()->Dispatch();
        Hide();
    }

    std::vector<std::pair<Rarity, Ref<Toggle>>> rarityBoxes;
    std::vector<Rarity> rarities;  // those ticked
};

// Shows one made item in either of two panels, which are built once and reused. The ways to close
// it, from the panels' own buttons to the mask and the back key, all end in Confirm, so the
// caller's callback runs whichever is used.
class CraftItemSuccessPopup : public BasePopup {
    RECORD(CraftItemSuccessPopup, BasePopup)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<GameObject>, btnOk);  // of equipment; a rune's panel has its own
    FIELD(Ref<GameObject>, mask);

    void Show(const Ref<ICollectData>& item, Callback<> onConfirm) {
        callback = std::move(onConfirm);
        SetActive(true);  // which plays its tweens
        // Both are hidden first, since the panel of the last item may still be showing when the
        // next is of the other kind.
        equipmentInfoContainer->Hide();
        runeInfoView->Hide();
        if (auto rune = Cast<Rune>(item)) runeInfoView->Show(rune, ViewRuneInfoType::NEW_RUNE);
        else ShowEquipment(Cast<EquipmentCollectData>(item));
        ui_services::PauseInput(0.8f, {});  // until the anvil has gone and the player sees what he made
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Confirm(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // One callback shared by both panels, so that closing either does the same as pressing
        // btnOk.
        const Callback<> confirm(this, &CraftItemSuccessPopup::Confirm);
        equipmentInfoContainer =
            Utils::InstantiatePrefab<AbsItemInfoContainer>("GUIPrefabs/Equipment/EquipmentInfoContainer", container);
        equipmentInfoContainer->onClose.Add(confirm);
        runeInfoView = Utils::InstantiatePrefab<RuneInfoView>("GUIPrefabs/Rune/RuneInfo", container);
        runeInfoView->ListenerOnClose(confirm);
        // Moved into the equipment panel, so that the button appears and goes with it and never
        // stands beside a rune's panel.
        btnOk->SetParent(equipmentInfoContainer->widgetBottom->gameObject, false);
        OnClick(btnOk).Add(this, &CraftItemSuccessPopup::Confirm);
        OnClick(mask).Add(this, &CraftItemSuccessPopup::Confirm);
    }

private:
    void ShowEquipment(const Ref<EquipmentCollectData>& item) {
        // Compared with nothing on the left, the right-hand stats are those of the new piece
        // alone, in the form that the panel takes.
        const auto stats = EquipmentTools::ComparerTwoEquipment({}, item);
        equipmentInfoContainer->Show(item, stats.mainRight, stats.subRight);
    }
    void Confirm() {
        Hide();
        // The callback is emptied before it is called. A second confirm then finds nothing to run,
        // and if the callback shows this popup again, the new callback is not wiped afterwards.
        // Hiding first serves the same case, as a popup opened by the callback would otherwise be
        // closed at once.
        if (auto next = std::exchange(callback, {})) next();
    }

    Ref<AbsItemInfoContainer> equipmentInfoContainer;
    Ref<RuneInfoView> runeInfoView;
    Callback<> callback;
};

using ShowCraftingPopupCmd =
    ui_services::ShowPopupCmd<CraftingPopup, "GUIPrefabs/Crafting/CraftingPopup", PopupCamera::UI_2, CraftingTabType>;
using ShowCraftableItemFilterPopupCmd =
    ui_services::ShowPopupCmd<CraftableItemFilterPopup, "GUIPrefabs/Crafting/CraftableItemFilterPopup",
                              PopupCamera::UI_2>;

// Written out, unlike the two above, because the signal carries one parameter whose two parts go
// to Show separately.
class ShowCraftItemSuccessPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<CraftItemSuccessParams> parameter;
    void Execute() override {
        auto popup = GetInstance<CraftItemSuccessPopup>("GUIPrefabs/Crafting/CraftItemSuccessPopup", PopupCamera::UI_2);
        popup->Show(parameter->collectData, parameter->callback);
    }
};

// Keeps no state of its own: the answer comes from the hero's crafts each time, so nothing has to
// be cleared when an item is received.
class MainSceneButtonForgeNotify : public ui_services::AbsButtonNotify {
    RECORD(MainSceneButtonForgeNotify, AbsButtonNotify)
    bool IsNotify() override { return CraftUtils::HasFinishedCraft(); }
};

void BindCraftingScreens(Context& context) {
    auto& commands = context.commandBinder;
    commands->Bind<ShowCraftingPopupSignal>().To<ShowCraftingPopupCmd>();
    commands->Bind<ShowCraftItemSuccessPopupSignal>().To<ShowCraftItemSuccessPopupCmd>();
    commands->Bind<ShowCraftableItemFilterPopupSignal>().To<ShowCraftableItemFilterPopupCmd>();
    // Only the main popup has a mediator here; the filter and the success popup listen to no
    // signals.
    context.mediationBinder->Bind<CraftingPopup>().To<CraftingPopupMediator>();
}
const app::Feature feature("crafting screens", BindCraftingScreens);
// The button on the home screen opens the popup on the equipment tab and is tied to the Crafting
// feature.
const lobby::HomeButton homeButton({.place = "Belongings/Forge",
                                    .open = lobby::Sending<ShowCraftingPopupSignal>(CraftingTabType::CraftEquipment),
                                    .feature = app::FeatureName::Crafting});
const Registered<CraftingPopup, CraftingPopupTabView, CraftingInventoryTabView, CraftingInventoryView,
                 CraftingInventoryItemView, CraftableItemFilterPopup, CraftItemSuccessPopup, MainSceneButtonForgeNotify>
    registered;

}
}
