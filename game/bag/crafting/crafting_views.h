#pragma once
#include "engine/scene/context.h"
#include "game/bag/crafting/craft_rules.h"
#include "game/items/display/item_cell.h"

// The parts of the crafting screen.
namespace items {

class CraftingInfoContainerView;
class SalvageEquipmentView;

// A stack of powder; a tap tells what it is (GUIPrefabs/Crafting/CraftingMaterialView).
class CraftingMaterialView : public Component {
    RECORD(CraftingMaterialView, Component)
    FIELD(Ref<ItemCell>, cell);
    FIELD(Ref<GameObject>, sp_random);

    void Show(const Ref<CraftingMaterial>& shown);
    void Show(const Ref<CraftingMaterial>& owned, int requiredQuantity);
    void ShowRandomQuantity(const Ref<CraftingMaterial>& shown);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void Click();
    Ref<CraftingMaterial> material;
};

// What a recipe makes (GUIPrefabs/Crafting/CraftingPreviewItemView). It takes no taps.
class CraftingPreviewItemView : public Component {
    RECORD(CraftingPreviewItemView, Component)
    FIELD(Ref<ItemCell>, cell);
    FIELD(Ref<GameObject>, sp_random);
    void Show(const CraftableItem& item);
};

// The recipes of one tab, and the chosen one with its two ways to be crafted: in its time, or at once.
class CraftingPopupCraftView : public View {
    RECORD(CraftingPopupCraftView, View)
    FIELD(Ref<ListView>, list);
    FIELD(Ref<Widget>, listArea);
    FIELD(Ref<GameObject>, objEmptyList);
    FIELD(Ref<GameObject>, shelf);  // fills what a short list leaves free
    FIELD(Ref<GameObject>, btnFilter);
    FIELD(Ref<CraftingInfoContainerView>, craftingInfoContainerView);

    void Show(CraftingTabType tab);  // when it was hidden, it collects what is being crafted
    void FillLines();
    void ShowCraftableItems();
    void UpdateData();
    void OnCraftSuccess();
    void OnSuccessCraft(bool success);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    // A line of the list. Only the first of a group has its title.
    struct Line {
        std::string title;
        CraftableItems recipes;
    };
    void AddGroup(const std::string& key, const CraftableItems& recipes);
    void OnUpdateCraftingData();
    static void CollectPendingCrafts();

    CraftingTabType tabType = CraftingTabType::CraftEquipment;
    std::vector<Rarity> listedRarities;
    std::vector<Line> lines;
};

// The pile of chosen items, and the powder that it may give.
class CraftingPopupSalvageView : public View {
    RECORD(CraftingPopupSalvageView, View)
    FIELD(Ref<Label>, lbEquipmentCount);
    FIELD(Ref<Label>, lbDesc);
    FIELD(Ref<GameObject>, objEmptyItem);
    FIELD(Ref<GameObject>, btnSalvage);
    FIELD(Ref<Widget>, gridEquipments);
    FIELD(Ref<Table>, gridMaterials);

    void Show();
    void UpdateData();
    void Hide();

protected:
    void OnCreate() override;

private:
    void ShowPile(const std::vector<Ref<IItem>>& chosen);
    void ShowPowders(const Powders& possible);
    void Salvage();

    std::vector<Ref<SalvageEquipmentView>> equipmentViews;
    std::vector<Ref<CraftingMaterialView>> materialViews;
};

}
