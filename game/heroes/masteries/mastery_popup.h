#pragma once
#include "game/bag/equipment/equipment_info.h"
#include "game/bag/equipment/hero_view.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/bag/runes/rune_manager_popup.h"
#include "game/heroes/masteries/mastery_views.h"
#include "game/items/display/inventory_view.h"
#include "game/ui_services/popup.h"

namespace lobby {

class UserResourcesView;

// A stack of runes, less those that are put aside; a tap puts one more aside, and a finger that stays one after
// another.
class MasteryPopupInventoryItemView : public items::BaseInventoryItemView {
    RECORD(MasteryPopupInventoryItemView, items::BaseInventoryItemView)
    Ref<items::Rune> GetRune() const;

protected:
    void OnCreate() override;
    void OnShow(const Ref<items::ICollectData>& item) override;
    void Click() override;
    std::vector<items::Overlay> Overlay() override;

private:
    int CountLeft() const;
    bool PutAside();  // false when no more can be
    Routine WhileHeld(Ref<items::Rune> rune);
    std::shared_ptr<Task> held;
    bool hasRepeated = false;  // under the finger that is on it, or has just left
};

// A hero's masteries beside his runes. Another player's hero is only looked at.
class MasteryPopup : public ui_services::BasePopup {
    RECORD(MasteryPopup, ui_services::BasePopup)
    FIELD(Ref<lobby::MasterTableView>, MasterTableView);
    FIELD(Ref<lobby::TrainMasteryContainer>, TrainMasteryContainer);
    FIELD(Ref<items::AbstractInventoryView>, InventoryView);
    FIELD(std::vector<Ref<items::RuneInventoryTabView>>, RuneInventoryTabViews);
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(std::vector<Ref<GameObject>>, runeSide);
    FIELD(Ref<items::CharacterSimpleStatView>, owner);  // stands in their place when the hero is another player's
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(Ref<Label>, lb_advice);

    void Show(const Ref<MasteryUtils::Hero>& hero, bool allowEdit);
    void SelectMasteryToTrain(Ref<MasteryInfo> mastery);
    void UpdateMaterials();  // a rune was put aside or taken back
    void TrainSuccess();
    void HideTrainMasteryContainer();
    void UpdateInventory();
    bool EnableBack() override { return true; }
    void ExecuteBack() override;  // from the training to the list first

protected:
    void OnCreate() override;
    void onEnable() override;
    void OnDisable() override;

private:
    void ShowOwner();
    void OnModelLoaded(Ref<GameObject> model);
    void ShowTab();
    void ShowInventoryWithTab(items::RuneInventoryTabType tab);

    items::RuneInventoryTabType curTab = items::RuneInventoryTabType::OFFENSE;
    Ref<MasteryUtils::Hero> mainCharacterData;
    bool allowEdit = false;
    Ref<UserResourcesView> userResourcesView;
    Ref<items::ShortCutFindItem> shortCutFindItem;
};

class TrainMasterySuccessPopup : public ui_services::BasePopup {
    RECORD(TrainMasterySuccessPopup, ui_services::BasePopup)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<ProgressBar>, progress);
    FIELD(Ref<items::EquipmentSubstatView>, substatView);
    FIELD(Ref<GameObject>, btnClick);

    void Show(const MasteryInfo& mastery, float levelProgress);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override;
};

}
