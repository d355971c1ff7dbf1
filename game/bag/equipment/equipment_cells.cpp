/*
 * Draws equipment and pets into the ItemCell below each view: in the bag's grid, alone, or in a
 * slot where something is worn. Grid cells compare their item with what the current hero wears and
 * send both to the comparison popup when tapped. A slot remembers its item and hero, and hands
 * taps to its listeners instead of acting itself. It needs Init before use, which sets the type
 * and the eye that its other methods rely on.
 */
#include "game/bag/equipment/equipment_cells.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/common_popups.h"

namespace items {

using player_data::CurrentHero;
using Equipment = Ref<EquipmentCollectData>;

static const Registered<EquipmentInventoryItemView, EquipmentView, EquipmentCardInfo, EquipmentSlotView,
                        CosmeticSlotView, AncientSlotView>
    views;

static Equipment WornInPlaceOf(const Equipment& item) { return EquipmentTools::WornInPlaceOf(*CurrentHero(), item); }

// ---- In the grid

Equipment EquipmentInventoryItemView::GetEquipmentCollectData() const {
    return Cast<EquipmentCollectData>(collectData);
}

// The pet branch writes an empty gain and no sockets, so that nothing stays behind from equipment
// shown earlier in the same cell.
void EquipmentInventoryItemView::OnShow(const Ref<ICollectData>& item) {
    auto cell = Cell();
    if (auto equipment = GetEquipmentCollectData()) {
        cell->ShowEquipment(equipment);
        CheckAndShowStatDiff(equipment, WornInPlaceOf(equipment), cell);
        cell->ShowSocketsAndSkills(equipment);
    } else if (auto pet = Cast<PetCollectData>(item)) {
        cell->ShowPet(pet);
        cell->ShowGain("", "");
        cell->ShowSocketsAndSkills({});
    }
}

// A pet ends here, since the cast yields nothing. With nothing worn in its place, the equipment
// goes out with an empty left side.
void EquipmentInventoryItemView::Click() {
    auto item = GetEquipmentCollectData();
    if (!item) return;
    app::SignalManager::Get<ShowItemComparerPopupSignal>()->Dispatch(
        {.LeftCollectData = WornInPlaceOf(item), .rightCollectData = item});
}

void EquipmentInventoryItemView::CheckAndShowStatDiff(const Equipment& item, const Equipment& worn,
                                                      const Ref<ItemCell>& cell) {
    const StatType stat = item->configId->MainStat.type;
    const int gain = EquipmentTools::GainOver(worn, *item);
    // The promise is worked out only when the item is no better now, so at most one of the two
    // texts is filled. A gain of 12 fills the first. A gain of -3 with a promise of 5 fills the
    // second. With neither above 0, both are cleared.
    const float promise = gain > 0 ? 0 : EquipmentTools::PromisedGain(*CurrentHero(), worn, item);
    cell->ShowGain(gain > 0 ? Utils::SubstatValueFormat(stat, gain) : "",
                   promise > 0 ? Utils::SubstatValueFormat(stat, promise) : "");
}

// ---- By themselves

void EquipmentView::Show(const Ref<IItem>& item, const Ref<player_data::MainCharacterData>& owner) {
    gameObject->SetActive(true);
    auto cell = GetBelow<ItemCell>(true);
    // Locks are read from the owner, who need not be the current hero. Equipment and pets are
    // looked up by separate calls, so each branch must use its own.
    auto& locks = *owner->equipmentLockData;
    if (auto equipment = Cast<EquipmentCollectData>(item)) {
        cell->ShowEquipment(owner->groupId, owner->subId, equipment);
        cell->ShowSocketsAndSkills(equipment);
        cell->icon_lock->SetActive(locks.IsLocked(equipment->collectID));
    } else if (auto pet = Cast<PetCollectData>(item)) {
        cell->ShowPet(pet);
        cell->ShowSocketsAndSkills({});
        cell->icon_lock->SetActive(locks.IsLockedPet(pet->collectID));
    }
}

void EquipmentView::SetActiveWgInUse(bool active) { GetBelow<ItemCell>(true)->wg_inUse->SetActive(active); }

void EquipmentCardInfo::Show(const Equipment& item) { GetBelow<ItemCell>(true)->ShowEquipment(item); }

// ---- Slots

void ShowVisualIcon(const Ref<Sprite>& sprite, bool shown) {
    Utils::UpdateIcon(sprite, shown ? "icon_enable_visual" : "icon_disable_visual", AtlasName::ICON_ATLAS);
}

void EquipmentSlotView::OnCreate() {
    View::OnCreate();
    OnClick(gameObject).Add(this, &EquipmentSlotView::OnClickObject);
    if (wgComingSoon) OnClick(wgComingSoon).Add([](Ref<GameObject>) { ui_services::Refuse("COMING_SOON"); });
    // The side is not known until Init, so both eyes get the listener, whichever of them is shown
    // later.
    for (auto& eye : {sp_changeVisualEnableLeft, sp_changeVisualEnableRight})
        if (eye) OnClick(eye->gameObject).Add(this, &EquipmentSlotView::ClickVisualSwitch);
}

Ref<ItemCell> EquipmentSlotView::Cell() const { return GetBelow<ItemCell>(true); }

void EquipmentSlotView::Init(EquipmentType slot, bool isLeft) {
    type = slot;
    currentBtnChangeVisual = isLeft ? sp_changeVisualEnableRight : sp_changeVisualEnableLeft;
    UnEquip();
    // Init also clears the lock, so a slot that should refuse taps must have isLock set
    // afterwards.
    isLock = false;
    if (type == EquipmentType::WEAPON)
        tutorial::TutAnchorView::Mark(gameObject, tutorial::TutAnchorObject::WEAPON_EQUIPPED);
}

void EquipmentSlotView::ShowWorn(const Hero& hero, SlotType place) {
    // Set before the choice, because UnEquip is given no hero and reads the state of the switch
    // from this field.
    mainCharacterData = hero;  // an empty slot has his switch too
    if (auto worn = EquipmentTools::GetEquipmentEquippedInSlot(*hero, type, place)) Equip(worn, hero);
    else UnEquip();
}

void EquipmentSlotView::Equip(const Equipment& item, const Hero& hero, bool isCraftMode) {
    equipmentCollectData = item;
    mainCharacterData = hero;
    ActiveText(true);
    auto cell = Cell();
    cell->ShowEquipment(hero->groupId, hero->subId, item, isCraftMode);
    cell->icon_lock->SetActive(hero->equipmentLockData->IsLocked(item->collectID));
    cell->ShowSocketsAndSkills(item);
    UpdateBtnEnableVisual();
}

// Forgets the item but keeps the hero, whose switch for this type is still drawn on the empty
// slot.
void EquipmentSlotView::UnEquip() {
    equipmentCollectData = nullptr;
    ActiveText(false);
    auto cell = Cell();
    cell->ShowEmpty(type);
    cell->icon_lock->SetActive(false);
    cell->ShowSocketsAndSkills({});
    UpdateBtnEnableVisual();
}

void EquipmentSlotView::ActiveText(bool active) {
    auto cell = Cell();
    for (auto& part : {cell->lb_tier->gameObject, cell->lb_leftTop->gameObject, cell->wg_tier}) part->SetActive(active);
    cell->lb_rightTop->gameObject->SetActive(active && enableRarityTitle);
}

// The flag makes this last: a later Equip calls ActiveText(true), which would otherwise bring the
// title back.
void EquipmentSlotView::DisableRarityTitle() {
    enableRarityTitle = false;
    Cell()->lb_rightTop->gameObject->SetActive(false);
}

// Shows only the eye that Init picked for this side, and does nothing before Init.
// DisableChangeVisual hides both, so it works without knowing the side.
void EquipmentSlotView::EnableChangeVisual() {
    if (currentBtnChangeVisual) currentBtnChangeVisual->gameObject->SetActive(true);
}

void EquipmentSlotView::DisableChangeVisual() {
    for (auto& eye : {sp_changeVisualEnableLeft, sp_changeVisualEnableRight})
        if (eye) eye->gameObject->SetActive(false);
}

void EquipmentSlotView::UpdateBtnEnableVisual() {
    // Before a hero is known, as in the first Init, the eye is drawn closed. The state belongs to
    // the type and not to the item, so changing items keeps it.
    ShowVisualSwitch(mainCharacterData && mainCharacterData->_characterEquippedEquipmentData->IsEnableVisual(type));
}

void EquipmentSlotView::ShowVisualSwitch(bool shown) {
    if (currentBtnChangeVisual) ShowVisualIcon(currentBtnChangeVisual, shown);
}

void EquipmentSlotView::ComingSoon() {
    if (!wgComingSoon) return;
    wgComingSoon->SetActive(true);
    UnEquip();
    // Comes after UnEquip, which draws the empty slot and, for an ancient slot, gives the icon a
    // new picture.
    Cell()->sp_icon->gameObject->SetActive(false);
}

void EquipmentSlotView::OnClickObject() {
    if (isLock) ui_services::Refuse("COMING_SOON");
    else onClick(Equipment(equipmentCollectData), type);
}

void AncientSlotView::Init(EquipmentType slot, bool isLeft, SlotType number) {
    // Must come before the base Init, which calls the virtual UnEquip, and that picks the picture
    // by slotType.
    slotType = number;
    EquipmentSlotView::Init(slot, isLeft);
}

void AncientSlotView::UnEquip() {
    EquipmentSlotView::UnEquip();
    // Runs after the base has drawn the plain empty cell, and replaces its icon. Pictures count
    // from 1, so a slotType of value 0 takes icon_ancient1.
    Utils::UpdateIcon(Cell()->sp_icon, fmt::format("icon_ancient{}", int(slotType) + 1), AtlasName::EQUIPMENT_ICON);
}

}
