#pragma once
#include "game/bag/runes/rune_views.h"
#include "game/records/items/rune_kinds.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace items {

class RuneManagerPopupEquipmentForge;

class RuneInventoryTabView : public ui_services::AbsTabView<RuneInventoryTabType> {
    RECORD(RuneInventoryTabView, ui_services::TabView)
    std::string GetTabName(RuneInventoryTabType tab) override;  // none for those that show a rune
};

// The screen of runes and ores. Opened for a rune, it shows its details beside the list; opened for a piece of
// equipment, its sockets, or on the tab of ores the forge.
class RuneManagerPopup : public ui_services::BasePopup {
    RECORD(RuneManagerPopup, BasePopup)
    FIELD(Ref<AbstractInventoryView>, InventoryView);
    FIELD(Ref<AbstractInventoryView>, InventoryViewOre);
    FIELD(std::vector<Ref<RuneInventoryTabView>>, RuneAndOreTabViews);
    FIELD(std::vector<Ref<RuneInventoryTabView>>, RuneInventoryTabViews);
    FIELD(Ref<GameObject>, subTabContainer);
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(Ref<RuneInfoView>, runeInfoView);
    FIELD(Ref<GameObject>, runeInfoContainer);       // where the info stands beside the list
    FIELD(Ref<GameObject>, runeInfoContainerRight);  // where it covers the list, so that the sockets stay in view
    FIELD(Ref<RuneManagerPopupEquipmentSelectInfo>, equipmentInfo);
    FIELD(Ref<RuneManagerPopupEquipmentForge>, equipmentForge);
    using Tab = RuneInventoryTabType;

    void Show(const Ref<Rune>& shown);
    void Show(const Ref<EquipmentCollectData>& item);  // which is already the selected one of the RuneDataManager
    bool EnableBack() override { return true; }
    void ExecuteBack() override;  // closes a rune's details over the list first

    // For the mediator
    void OnRegister() { ShowInventoryWithTab(curMainTab); }
    void UpdateInventory();
    void SelectRune(Ref<Rune> picked);
    void OnStackChanged();   // runes were combined or broken up
    void OnSocketChanged();  // one was set or taken out
    void OnNewRunes();       // they were bought above it
    void OnReforgeSuccess();
    void OnReforgeResultConfirmed();

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void SelectMainTab();
    void ShowInventoryWithMainTab(Tab tab);
    void ShowInventoryWithSubTab(Tab tab);
    void ShowInventoryWithTab(Tab tab);
    void PlaceRuneInfo(const Ref<GameObject>& container, Callback<> onClose);
    void ShowRuneInfo(const Ref<Rune>& shown, ViewRuneInfoType how);
    Ref<AbstractInventoryView> List() const { return curMainTab == Tab::ORE ? InventoryViewOre : InventoryView; }

    Tab curMainTab = Tab::RUNE;
    Tab curSubTab = Tab::ALL_EQUIPPABLE_RUNE;
    Ref<ShortCutFindItem> shortCutFindItem;
    Ref<EquipmentCollectData> equipmentCollectData;
    Ref<Rune> rune;  // whose details are shown
    ViewRuneInfoType viewType = ViewRuneInfoType::IN_INVENTORY;
};

}
