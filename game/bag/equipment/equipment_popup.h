#pragma once
#include "game/items/display/inventory_view.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace items {

class CharacterEquipmentView;
class CharacterStatDetail;
class ShortCutFindItem;

class EquipmentInventoryTabView : public ui_services::AbsTabView<InventoryType> {
    RECORD(EquipmentInventoryTabView, ui_services::TabView)
    std::string GetTabName(InventoryType tab) override;
};

// The grid, with how full the bag is and what can be done with all of it.
class EquipmentInventoryView : public AbstractInventoryView {
    RECORD(EquipmentInventoryView, AbstractInventoryView)
    FIELD(Ref<Label>, lb_slotcount);
    FIELD(Ref<GameObject>, btn_buyslot);
    FIELD(Ref<GameObject>, btn_autoEquip);
    FIELD(Ref<GameObject>, btn_sellAll);

    void UpdateSlotCount();
    void AutoEquip();
    void SellAll();
    void BuySlot();

protected:
    void OnCreate() override;
    void OnShowInventory(const CollectList&, const ShowInventoryParameter&) override { UpdateSlotCount(); }
};

// The bag: the hero with what he wears, and beside him what he doesn't. It opens on the tab that was used last.
class EquipmentPopup : public ui_services::BasePopup {
    RECORD(EquipmentPopup, ui_services::BasePopup)
    FIELD(Ref<EquipmentInventoryView>, inventoryView);
    FIELD(Ref<items::CharacterEquipmentView>, CharacterEquipmentView);
    FIELD(Ref<items::CharacterStatDetail>, CharacterStatDetail);
    FIELD(std::vector<Ref<EquipmentInventoryTabView>>, tabView);  // weapons, armour, accessories, cosmetics, ancients
    FIELD(Ref<GameObject>, resourcesContainer);

    void Show();
    bool EnableBack() override { return true; }
    void ExecuteBack() override;  // closes the list of all stats first

    // These do nothing while it is hidden.
    void ChangeTab(InventoryType tab);
    void ShowInventoryWithTab(InventoryType tab);  // leaves the row of tabs as it is
    void UpdateInventory();
    void UpdateInventoryAndCharacterEquipment(bool updateVisual);

protected:
    void OnCreate() override;
    void onEnable() override;

private:
    void ShowTab();
    void NotifySeenCategory(InventoryType tab);
    void CheckEnableShortCut();
    InventoryType curTab = InventoryType::WEAPON;
    Ref<ShortCutFindItem> shortCutFindItem;
};

}
