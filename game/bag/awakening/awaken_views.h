#pragma once
#include "game/items/display/item_cell.h"
#include "game/records/items/item.h"

// The two halves of the awakening screen that follow the choice of materials.
namespace items {

// The item with the level that it would reach, the strip of chosen materials and their price.
class AwakenMaterialContainer : public Component {
    RECORD(AwakenMaterialContainer, Component)
    FIELD(Ref<ItemCell>, equipmentView);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_percent);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<engine::ProgressBar>, ExtraProgressBar);  // behind it, with the soul link's share
    FIELD(Ref<Label>, lbDesc);
    FIELD(Ref<ListView>, strip);
    FIELD(Ref<GameObject>, hint);  // while the strip is empty
    FIELD(Ref<Label>, lb_materialCount);
    FIELD(Ref<GameObject>, btn_awaken);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Table>, table_price);

    void Show(const Ref<IItem>& item);
    void AddMaterial(Ref<IItem> material);  // in the first free place
    void RemoveMaterial(Ref<IItem> material);

protected:
    void OnCreate() override;

private:
    void UpdateData();
    void ShowLevel();
    void Awaken();

    Ref<IItem> equipmentCollectData;
    std::vector<Ref<IItem>> places;  // none: free
    std::vector<Ref<IItem>> shown;   // the places that aren't free
};

struct AwakenStatCompare {
    StatType type;
    float valueBefore, valueAfter;
    bool isMain;
};
std::vector<AwakenStatCompare> CompareAwakenLevels(const Ref<IItem>& item, int before, int after);

class AwakenStatRowView : public Component {
    RECORD(AwakenStatRowView, Component)
    FIELD(Ref<Label>, lb_type);
    FIELD(Ref<Label>, lb_before);
    FIELD(Ref<Label>, lb_after);
    FIELD(Ref<GameObject>, sp_dot);
    void Show(const AwakenStatCompare& stat);
};

// The item's stats as they are, and as the chosen materials would make them.
class AwakenEquipmentStatContainer : public Component {
    RECORD(AwakenEquipmentStatContainer, Component)
    FIELD(Ref<ListView>, list);
    void Show(const Ref<IItem>& item);
    void UpdateData();

protected:
    void OnCreate() override;

private:
    Ref<IItem> equipmentCollectData;
    std::vector<AwakenStatCompare> stats;
};

}
