#pragma once
#include "game/items/display/inventory_view.h"

namespace player_data {
class MainCharacterData;
}

// The squares in which equipment is seen. Each stands beside the ItemCell of a template that uses Theme/ItemCell.
namespace items {

class EquipmentCollectData;
class ItemCell;

// In the bag's grid: with its runes, its skills, and an arrow when it beats what is worn. A tap compares the two.
class EquipmentInventoryItemView : public BaseInventoryItemView {
    RECORD(EquipmentInventoryItemView, BaseInventoryItemView)
    using Equipment = Ref<EquipmentCollectData>;
    Equipment GetEquipmentCollectData() const;  // none for a pet

    // Other cells use it, too. The worn item may be none.
    static void CheckAndShowStatDiff(const Equipment& item, const Equipment& worn, const Ref<ItemCell>& cell);

protected:
    void OnShow(const Ref<ICollectData>& item) override;
    void Click() override;
};

// Any equipment or pet of a hero, with its runes, skills and lock (GUIPrefabs/Equipment/EquipmentView).
class EquipmentView : public Component {
    RECORD(EquipmentView, Component)
    void Show(const Ref<IItem>& item, const Ref<player_data::MainCharacterData>& owner);
    void SetActiveWgInUse(bool active);
    void Hide() { gameObject->SetActive(false); }
};

// An item without any marks.
class EquipmentCardInfo : public Component {
    RECORD(EquipmentCardInfo, Component)
    void Show(const Ref<EquipmentCollectData>& item);
};

// A place where one type of equipment is worn (GUIPrefabs/Equipment/EquipmentSlotView).
class EquipmentSlotView : public View {
    RECORD(EquipmentSlotView, View)
    FIELD(Ref<GameObject>, wgComingSoon);  // may be none
    // The switch for whether its look shows on the hero; a side may be none.
    FIELD(Ref<Sprite>, sp_changeVisualEnableLeft);
    FIELD(Ref<Sprite>, sp_changeVisualEnableRight);
    FIELD(bool, isLock) = false;  // it answers a tap with "coming soon"
    using Hero = Ref<player_data::MainCharacterData>;
    using Click = Callback<Ref<EquipmentCollectData>, EquipmentType>;  // the item may be none

    void Init(EquipmentType slot, bool isLeft);  // a left slot takes the right switch
    void ListenOnClick(Click action) { onClick.Add(std::move(action)); }
    void ListenOnClickEnableVisual(Callback<EquipmentType> action) { onClickEnableVisual.Add(std::move(action)); }
    void DisableRarityTitle();
    void EnableChangeVisual();
    void DisableChangeVisual();
    void ComingSoon();
    void Disable() { gameObject->SetActive(false); }

    void ShowWorn(const Hero& hero, SlotType place = SlotType::DEFAULT);  // what he wears there, if anything
    void Equip(const Ref<EquipmentCollectData>& item, const Hero& hero, bool isCraftMode = false);
    virtual void UnEquip();
    void ActiveText(bool active);
    void EnableVisual() { ShowVisualSwitch(true); }
    void DisableVisual() { ShowVisualSwitch(false); }
    void UpdateBtnEnableVisual();

    EquipmentType type = EquipmentType::WEAPON;
    Ref<EquipmentCollectData> equipmentCollectData;

protected:
    void OnCreate() override;
    virtual void OnClickObject();
    Ref<ItemCell> Cell() const;

private:
    void ShowVisualSwitch(bool shown);
    void ClickVisualSwitch() { onClickEnableVisual(type); }
    Hero mainCharacterData;
    Ref<Sprite> currentBtnChangeVisual;
    bool enableRarityTitle = true;
    CallbackList<Ref<EquipmentCollectData>, EquipmentType> onClick;
    CallbackList<EquipmentType> onClickEnableVisual;
};

class CosmeticSlotView : public EquipmentSlotView {
    RECORD(CosmeticSlotView, EquipmentSlotView)
};

// While empty it shows its number.
class AncientSlotView : public EquipmentSlotView {
    RECORD(AncientSlotView, EquipmentSlotView)
    void Init(EquipmentType slot, bool isLeft, SlotType number);
    void UnEquip() override;
    SlotType slotType = SlotType::SLOT_1;
};

// The eye on a slot, open or closed.
void ShowVisualIcon(const Ref<Sprite>& sprite, bool shown);

}
