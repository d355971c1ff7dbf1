/*
 * Shows the item of one editor slot and passes its clicks on to the owner. Init fixes the slot,
 * and after that Equip and UnEquip switch what is shown without touching the hero. Adding and
 * showing details are left to the owner, but Remove changes the hero itself and reports it
 * afterwards. GearSlotOf translates an editor slot into the type and place by which the hero's
 * gear is looked up.
 */
#include "game/devtools/hero_editor/item_slot.h"
#include "game/items/display/item_icons.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"

namespace devtools {

using items::EquipmentCollectData;
using items::EquipmentType;
using items::PetCollectData;
using items::SlotType;

static const Registered<PvpTestEquipmentView> registered;

GearSlot GearSlotOf(SlotSelect slot) {
    switch (slot) {
        case SlotSelect::ANCIENT_1: return {EquipmentType::ANCIENT, SlotType::SLOT_1};
        case SlotSelect::ANCIENT_2: return {EquipmentType::ANCIENT, SlotType::SLOT_2};
        case SlotSelect::PET: return {};
        // The other slots are matched by name: HELMET here becomes HELMET in EquipmentType. A new
        // slot needs the same name in both enums or a case of its own.
        default: return {ToEnum<EquipmentType>(ToText(slot)), SlotType::DEFAULT};
    }
}

void PvpTestEquipmentView::OnCreate() {
    OnClick(btn_add).Add([this] { onCreate(type); });
    OnClick(btn_remove).Add(this, &PvpTestEquipmentView::Remove);
    OnClick(cell->gameObject).Add(this, &PvpTestEquipmentView::ShowInfo);
}

void PvpTestEquipmentView::Init(SlotSelect slot) {
    // Set before UnEquip, which picks the empty picture by the type.
    type = slot;
    UnEquip();
}

void PvpTestEquipmentView::Equip(const Ref<items::IItem>& item, const Ref<player_data::MainCharacterData>& hero) {
    equipmentCollectData = item;
    // Kept for Remove, which needs the hero to take the item from.
    mainCharacterData = hero;
    // Whatever isn't equipment is treated as a pet. Its sockets and skills are cleared, because
    // the cell may still show those of an earlier item.
    if (auto equipment = Cast<EquipmentCollectData>(item)) {
        cell->ShowEquipment(hero->groupId, hero->subId, equipment);
        cell->ShowSocketsAndSkills(equipment);
    } else {
        cell->ShowPet(Cast<PetCollectData>(item));
        cell->ShowSocketsAndSkills({});
    }
}

void PvpTestEquipmentView::UnEquip() {
    equipmentCollectData = {};
    cell->ShowEmpty(GearSlotOf(type).type);
    // The pet slot has no equipment type, so its own icon is put over what ShowEmpty drew. The
    // other order would lose it.
    if (type == SlotSelect::PET) items::Utils::GetPetSlotIconDefault(cell->sp_icon);
    cell->ShowSocketsAndSkills({});
}

void PvpTestEquipmentView::MoveButtonsLeft() {
    // Only the side changes; each button keeps its height.
    for (auto& button : {btn_add, btn_remove}) button->SetLocalPosition({-82, button->LocalPosition().y, 0});
}

void PvpTestEquipmentView::ShowInfo() {
    if (equipmentCollectData) OnShowInfo(equipmentCollectData);
}

void PvpTestEquipmentView::Remove() {
    if (!equipmentCollectData) return;
    auto& hero = *mainCharacterData;
    if (auto equipment = Cast<EquipmentCollectData>(equipmentCollectData)) {
        hero.inventoryData->RemoveEquipment(equipment);
        // The place is needed besides the type, as two ancient items can be worn at once.
        hero._characterEquippedEquipmentData->UnEquipEquipment(equipment->configId->EquipmentType,
                                                               GearSlotOf(type).slot);
    } else {
        hero.inventoryData->RemovePet(Cast<PetCollectData>(equipmentCollectData));
        hero.petEquippedData->UnEquipPet();
    }
    // Comes last because the owner reads the hero again here and empties this view through
    // UnEquip.
    onRemoved();
}

}
