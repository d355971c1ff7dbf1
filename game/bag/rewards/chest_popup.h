#pragma once
#include "game/items/display/inventory_view.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace items {

class ShortCutFindItem;

ENUM(ChestTabType, RUNE_OFFENSE = 0, RUNE_DEFENSE, RUNE_SURVIVAL, RUNE_TACTIC, RUNE_FORGE, CRAFTING_MATERIAL)
class ShowChestPopupSignal : public Signal<> {};

// Its caption counts what lies behind it.
class ChestTabView : public ui_services::AbsTabView<ChestTabType> {
    RECORD(ChestTabView, ui_services::TabView)
    std::string GetTabName(ChestTabType tab) override;
    void UpdateTabText() { SetCaption(GetTabName(tabType)); }
};

// A tap leads to the screen of its rune or material.
class ChestItemView : public BaseInventoryItemView {
    RECORD(ChestItemView, BaseInventoryItemView)
protected:
    void Click() override;
};

// The hero's runes, ores and crafting materials. It opens on the tab that was used last.
class ChestPopup : public ui_services::BasePopup {
    RECORD(ChestPopup, ui_services::BasePopup)
    FIELD(Ref<AbstractInventoryView>, InventoryView);
    FIELD(std::vector<Ref<ChestTabView>>, RuneInventoryTabViews);  // in the order of ChestTabType
    FIELD(Ref<GameObject>, resourcesContainer);

    void Show();
    void ShowInventoryWithTab(ChestTabType tab);
    void UpdateInventory();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void onEnable() override;

private:
    ChestTabType curTab = ChestTabType::RUNE_OFFENSE;
    Ref<ShortCutFindItem> shortCutFindItem;
};

}
