#pragma once
#include "game/items/display/item_cell.h"

namespace player_data {
class MainCharacterData;
}

// One slot of the hero editor.
namespace devtools {
using namespace engine;

ENUM(SlotSelect, WEAPON = 0, HELMET, CHEST_ARMOR, PANT, RING, AMULET, COSMETIC_WEAPON, COSMETIC_HELMET,
     COSMETIC_CHEST_ARMOR, COSMETIC_WING, PET, ANCIENT_1, ANCIENT_2, UNDEFINED)

// Where a hero wears what the editor's slot holds. A pet is no equipment.
struct GearSlot {
    items::EquipmentType type = items::EquipmentType::UNDIFINED;
    items::SlotType slot = items::SlotType::DEFAULT;
};
GearSlot GearSlotOf(SlotSelect slot);

// Shows an item, and asks for another or for none. Each callback is told what it concerns; the owner acts.
class PvpTestEquipmentView : public Component {
    RECORD(PvpTestEquipmentView, Component)
    FIELD(Ref<items::ItemCell>, cell);
    FIELD(Ref<GameObject>, btn_add);
    FIELD(Ref<GameObject>, btn_remove);
    CallbackList<SlotSelect> onCreate;
    CallbackList<Ref<items::IItem>> OnShowInfo;
    CallbackList<> onRemoved;  // its item is gone from the hero

    void Init(SlotSelect slot);
    void Equip(const Ref<items::IItem>& item, const Ref<player_data::MainCharacterData>& hero);
    void UnEquip();
    void Disable() { gameObject->SetActive(false); }
    void MoveButtonsLeft();

protected:
    void OnCreate() override;

private:
    void ShowInfo();
    void Remove();
    SlotSelect type = SlotSelect::UNDEFINED;
    Ref<items::IItem> equipmentCollectData;
    Ref<player_data::MainCharacterData> mainCharacterData;
};

}
