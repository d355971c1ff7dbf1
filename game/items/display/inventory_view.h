#pragma once
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "game/records/items/item.h"

// The grid in which every screen lists what the hero owns.
namespace items {

class ItemCell;
class AbstractInventoryView;
using CollectList = std::vector<Ref<ICollectData>>;

ENUM(InventoryType, WEAPON = 0, ARMOR, ACCESSORIES, CONSUME, COSMETIC, RUNE, PET, PET_ALL, PET_LEGENDARY, PET_RARE,
     PET_MAGIC, CRAFTING_MATERIAL, ANCIENT)

struct ShowInventoryParameter {
    Ref<AbstractInventoryView> InventoryView;
    InventoryType type = InventoryType::WEAPON;
    IGetCollectDataRule rule;      // none: all of the kind
    CollectDataComparer comparer;  // none: by collect id
    int page = 0;                  // tells lists of one type apart
};
class ShowInventorySignal : public Signal<ShowInventoryParameter> {};

// A mark over a cell. Of those that apply, only the one of the highest priority is seen.
struct Overlay {
    Ref<GameObject> mark;
    bool applies = false;
    int priority = 0;
};

// What a screen's cells do. It stands beside the ItemCell in a template that uses Theme/ItemCell.
class BaseInventoryItemView : public View {
    RECORD(BaseInventoryItemView, View)
    void Show(const Ref<ICollectData>& item);  // none hides it
    void CheckOverLay();
    void Hide() { gameObject->SetActive(false); }
    int GetCollectID() const;  // -1 while empty
    CollectType GetCollectType() const { return collectType; }
    virtual bool IsCanClick() { return true; }
    virtual int GetSlot() { return -1; }
    Ref<ICollectData> collectData;

protected:
    void OnCreate() override;
    virtual void OnShow(const Ref<ICollectData>& item);  // fills the cell by the item's kind
    virtual void Click() {}
    virtual std::vector<items::Overlay> Overlay() { return {}; }
    Ref<ItemCell> Cell() const;

private:
    void Tapped();
    CollectType collectType = CollectType::EQUIPMENT;
    std::vector<items::Overlay> overLayConfig;
};

// Lies on a Theme/List whose cells are BaseInventoryItemViews. ShowInventorySignal fills it.
class AbstractInventoryView : public View {
    RECORD(AbstractInventoryView, View)
    FIELD(Ref<ListView>, list);
    FIELD(Ref<Widget>, inventoryRect);  // for what a screen lays over the list
    FIELD(Ref<Widget>, shelf);          // stands below a short list; may be none

    void Show(CollectList items, const ShowInventoryParameter& request);  // another list from its top
    void UpdateInventoryAndKeepPoint(CollectList items);
    void BeginAnew() { hasShown = false; }  // with the next list, even if it is the same
    void MoveToItemCollectID(int collectID);
    void ResetScrollView() { list->ResetPosition(); }
    int FilledHeight() const;  // by its lines, or by the way out of an empty list
    CollectList collectdata;
    ShowInventoryParameter parameter;

protected:
    void OnLateFrame() override { ShowShelf(); }  // a resized window has other lines
    virtual void OnShowInventory(const CollectList&, const ShowInventoryParameter&) {}  // before the cells are filled

private:
    void ShowShelf();
    bool hasShown = false;
};

}
