#pragma once
#include "engine/ui/lists.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/items/display/inventory_view.h"
#include "game/items/display/item_cell.h"
#include "game/records/items/inventory.h"

// Runes and sockets, as pieces that screens place in their layouts.
namespace items {

// A cell that only shows its rune.
class RuneSimpleInfoView : public BaseInventoryItemView {
    RECORD(RuneSimpleInfoView, BaseInventoryItemView)
    void SetQuantity(std::string text);  // in place of the count, until the next Show
};

// Which buttons a rune's details offer.
ENUM(ViewRuneInfoType, NEW_RUNE = 0, IN_INVENTORY, INVENTORY_SELECT_TO_EQUIP)

// One stack of runes with what it gives, and what the next rarity would (GUIPrefabs/Rune/RuneInfo, 400 x 592).
class RuneInfoView : public Component {
    RECORD(RuneInfoView, Component)
    FIELD(Ref<RuneSimpleInfoView>, runeSimpleInfoView);
    FIELD(Ref<Label>, lb_maxStack);
    FIELD(Ref<Label>, lb_info);  // may be none
    FIELD(Ref<GameObject>, statsContainer);
    FIELD(std::vector<Ref<Label>>, lb_stat);  // in a weapon, in armour, in an accessory
    FIELD(Ref<GameObject>, oreContainer);     // an ore has no stats, but a large picture
    FIELD(Ref<Sprite>, sp_ore);

    FIELD(Ref<GameObject>, wgLevelUpStat);
    FIELD(Ref<Sprite>, sp_runeNextLevel);
    FIELD(Ref<Sprite>, sp_qualityNextLevel);
    FIELD(Ref<Label>, lb_nextRuneName);
    FIELD(std::vector<Ref<Label>>, lb_nextRarityStat);

    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_oke);
    FIELD(Ref<GameObject>, btn_sell);
    FIELD(Ref<GameObject>, btn_disassemble);
    FIELD(Ref<GameObject>, btn_synthesize);
    FIELD(Ref<GameObject>, btn_equip);
    FIELD(Ref<GameObject>, btn_craft);

    void ListenerOnClose(Callback<> action) { onClose = std::move(action); }
    void Show(const Ref<Rune>& shown, ViewRuneInfoType viewType);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void ShowButtons(ViewRuneInfoType viewType);
    void ShowNextRarity();
    void Close() { Callback<>{onClose}(); }
    void Sell();
    void Disassemble();
    void Combine();
    void Equip();
    void Craft();

    Ref<Rune> rune;
    Callback<> onClose;
};

// One socket as a line (GUIPrefabs/Rune/EquipmentRuneSlotView).
class EquipmentRuneSlotView : public Component {
    RECORD(EquipmentRuneSlotView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_desc);

    void Show(EquipmentType type, const RuneSlot& slot);
    void Hide() { gameObject->SetActive(false); }
    static std::string Describe(EquipmentType type, const RuneSlot& slot);
};

// A socket as a line, with a button that takes the rune out.
class RuneManagerPopupEquipmentRuneSlot : public EquipmentRuneSlotView {
    RECORD(RuneManagerPopupEquipmentRuneSlot, EquipmentRuneSlotView)
    FIELD(Ref<GameObject>, btn_remove);
    void Show(const Ref<EquipmentCollectData>& item, int index);  // hidden where the item has no such socket

protected:
    void OnCreate() override;

private:
    void Remove();
    Ref<EquipmentCollectData> equipmentCollectData;
    int slot = 0;
};

// A piece of equipment with all its sockets.
class RuneManagerPopupEquipmentSelectInfo : public Component {
    RECORD(RuneManagerPopupEquipmentSelectInfo, Component)
    FIELD(Ref<ItemCell>, equipmentCardInfo);
    FIELD(std::vector<Ref<RuneManagerPopupEquipmentRuneSlot>>, Slots);
    FIELD(Ref<Label>, lb_hint);
    FIELD(Ref<GameObject>, btn_close);

    void ListenerOnClose(Callback<> action) { onClose = std::move(action); }
    void Show(const Ref<EquipmentCollectData>& item);
    void UpdateSlotInfo();
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void Close();
    Ref<EquipmentCollectData> equipmentCollectData;
    Callback<> onClose;
};

// Leads from an item's panel to its sockets.
class EquipmentInfoRuneButton : public AbsEquipmentInfoButton {
    RECORD(EquipmentInfoRuneButton, AbsEquipmentInfoButton)
protected:
    bool IsValid(const Ref<IItem>& item) override;
    void OnShow(const Ref<IItem>& item) override { equipmentCollectData = item; }
    void OnClickButton(Ref<GameObject>) override;

private:
    Ref<IItem> equipmentCollectData;
};

}
