#pragma once
#include "game/bag/equipment/bag_signals.h"
#include "game/ui_services/popup.h"

// The popups that consist of items' panels.
namespace items {

class AbsItemInfoContainer;

// A place for one item, with a panel for equipment and one for pets.
class ItemPanels {
public:
    using Panel = Ref<AbsItemInfoContainer>;
    void Create(const Ref<GameObject>& holder, const Callback<>& onClose);
    Panel PickItemInfoContainer(EnhanceItemType kind) const;
    std::vector<Panel> All() const { return {equipment, pet}; }
    bool IsShown() const;
    void Hide();

private:
    Panel equipment, pet;
};

// Up to two items side by side: what is worn on the left, what was picked on the right, with its differences. It
// follows what their buttons do, and closes when neither is left.
class EquipmentComparerPopup : public ui_services::BasePopup {
    RECORD(EquipmentComparerPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, leftContainer);
    FIELD(Ref<GameObject>, rightContainer);
    FIELD(Ref<GameObject>, leftVeil);  // a side without an item leaves the screen below it in reach
    FIELD(Ref<GameObject>, rightVeil);
    FIELD(Ref<GameObject>, petVeil);  // in its place beside a pet, whose panel is narrower than the hero's

    void Show(ShowItemComparerParameter request);
    bool IsShowLeft() const { return parameter.showLeft || left; }
    bool EnableBack() override { return true; }

    // For the mediator. They do nothing while it is hidden.
    void Reshow();
    void OnEquip();
    void OnUnequip();
    void OnSell();
    void DropWhatIsSold();  // else its buttons would wear or enhance what the hero no longer has

protected:
    void OnCreate() override;
    void onEnable() override;
    void OnDisable() override;

private:
    void RemoveLeft();
    void RemoveRight();
    void CheckHide();
    ItemPanels leftPanels, rightPanels;
    ShowItemComparerParameter parameter;
    Ref<IItem> left, right;  // the left one stays through later requests
};

// One item that is only looked at.
class EquipmentPreviewPopup : public ui_services::BasePopup {
    RECORD(EquipmentPreviewPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<GameObject>, btnClick);

    void Show(const ShowEquipmentPreviewParameter& request);
    void ClickOk();
    void Close();
    bool EnableBack() override { return true; }
    void ExecuteBack() override { parameter.deed ? Close() : ClickOk(); }

protected:
    void OnCreate() override;

private:
    ItemPanels panels;
    ShowEquipmentPreviewParameter parameter;
};

}
