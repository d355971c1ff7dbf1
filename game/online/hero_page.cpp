/*
 * Shows another player's hero: his gear, stats, model and pet. WornGear builds the cells once and
 * refills them for each hero, while HeroPagePopup keeps the current hero in mainCharacterData,
 * which the buttons, previews and model loading all read. ShowHero stores the hero before it
 * activates the page, because enabling starts the loading of the model. The model arrives later
 * through a callback and is cleared when the page is disabled.
 */
#include "game/online/hero_page.h"
#include "engine/io/device.h"
#include "engine/ui/touch.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/pets/pet_preview.h"
#include "game/bag/pets/pet_views.h"
#include "game/battle/models/dressed_models.h"
#include "game/doors/skill_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/online/arena/arena_signals.h"
#include "game/ui_services/utils.h"

namespace online {

using app::SignalManager;
using items::EquipmentCollectData;
using items::EquipmentType;
using items::SlotType;
namespace Utils = ui_services::Utils;

// ---- What he wears

static constexpr EquipmentType slotTypes[] = {EquipmentType::HELMET,
                                              EquipmentType::WEAPON,
                                              EquipmentType::CHEST_ARMOR,
                                              EquipmentType::AMULET,
                                              EquipmentType::PANT,
                                              EquipmentType::RING,
                                              EquipmentType::COSMETIC_HELMET,
                                              EquipmentType::COSMETIC_WEAPON,
                                              EquipmentType::COSMETIC_CHEST_ARMOR,
                                              EquipmentType::COSMETIC_WING};

// Works on the touch areas below the cell, so the cell stays visible and merely stops or starts
// reacting.
static void SetTouchable(const Ref<GameObject>& cell, bool on) {
    for (auto& area : cell->AllBelow<TouchArea>(true)) area->SetEnabled(on);
}

void WornGear::AddCells(const Places& gear, const Ref<GameObject>& pet, const Places& ancients) {
    // The order of slotTypes must match the order of the places in the prefab, since the index
    // alone joins them. Places beyond the tenth get no cell, and a shorter list leaves out the
    // last types.
    for (std::size_t i = 0; i < gear.size() && i < std::size(slotTypes); ++i) {
        auto view =
            Utils::InstantiatePrefab<items::EquipmentSlotView>("GUIPrefabs/Equipment/EquipmentSlotView", gear[i]);
        // Even indices stand on the left: the helmet at 0 is left, the weapon at 1 right.
        view->Init(slotTypes[i], i % 2 == 0);
        SetTouchable(view->gameObject, false);
        slotViews.push_back(view);
    }
    for (auto& place : ancients) {
        auto view = Utils::InstantiatePrefab<items::AncientSlotView>("GUIPrefabs/Equipment/AncientSlotView", place);
        // The size before the push serves as the slot number, so the first ancient cell gets 0 and
        // the next 1. Show later uses it to find the matching item.
        view->Init(EquipmentType::ANCIENT, true, SlotType(ancientSlotViews.size()));
        SetTouchable(view->gameObject, false);
        ancientSlotViews.push_back(view);
    }
    petSlotView = Utils::InstantiatePrefab<items::PetSlotView>("GUIPrefabs/Pet/PetSlotView", pet);
    petSlotView->Init();
    petSlotView->DisableChangeVisual();
    SetTouchable(petSlotView->gameObject, false);
}

// Call it after AddCells: it goes over the cells that exist by then and makes them touchable. The
// callback is copied into each listener, so the caller's own need not outlive the call.
void WornGear::ListenOnTouch(const Touch& touch) {
    auto onGear = [touch](Ref<EquipmentCollectData> item, EquipmentType) {
        // An empty cell still receives the click but has no item to pass on, so touch can rely on
        // getting one.
        if (item) touch(item);
    };
    auto listen = [&](auto& view, auto action) {
        view->ListenOnClick(action);
        SetTouchable(view->gameObject, true);
    };
    for (auto& view : slotViews) listen(view, onGear);
    for (auto& view : ancientSlotViews) listen(view, onGear);
    listen(petSlotView, [touch](Ref<items::PetCollectData> pet) {
        if (pet) touch(pet);
    });
}

void WornGear::Show(const Ref<MainCharacterData>& hero) {
    for (auto& view : slotViews) view->ShowWorn(hero);
    for (auto& view : ancientSlotViews) view->ShowWorn(hero, view->slotType);
    auto pet = items::PetUtilities::GetCurrentPetEquipped(*hero);
    if (pet) petSlotView->Equip(pet, hero);
    else petSlotView->UnEquip();
}

// ---- His page

void HeroPagePopup::OnCreate() {
    BasePopup::OnCreate();
    worn.AddCells(slot, petSlot, ancientSlots);
    worn.ListenOnTouch({this, &HeroPagePopup::Preview});
    OnClick(btn_back).Add(this, &HeroPagePopup::BackPopup);
    // The hero is read at the click and not when the handler is made; at creation none has been
    // set yet.
    OnClick(btn_skill).Add([this] {
        SignalManager::Get<lobby::ShowSkillManagerPopupSignal>()->Dispatch(mainCharacterData, false, shownSkills);
    });
    OnClick(btn_mastery).Add([this] {
        SignalManager::Get<ShowUserMasteryInfoPopupSignal>()->Dispatch(mainCharacterData, false);
    });
}

// What support asks for.
static void CopyIdentity(const MainCharacterData& hero) {
    device::Copy(fmt::format("{}_{}_{}|{}", hero.deviceId.value_or(""), hero.displayName, hero.timeCreateCharacter,
                             hero.firebaseUID.value_or("")));
}

void HeroPagePopup::ShowHero(const Ref<MainCharacterData>& hero) {
    // For testers, opening a page also replaces the clipboard with the hero's identity.
    if (Utils::IsTester()) CopyIdentity(*hero);
    // This must precede SetActive: onEnable dereferences mainCharacterData to load the model.
    mainCharacterData = hero;
    SetActive(true);
    worn.Show(hero);
    CharacterSimpleStatView->UpdateData(*hero);
    CharacterStatDetail->UpdateData(hero);
}

void HeroPagePopup::onEnable() {
    BasePopup::onEnable();
    // Loading hangs on enabling, so Reshow, which only activates the page, brings the same hero's
    // model back after OnDisable has cleared it.
    battle::LoadModelReview(*mainCharacterData, {this, &HeroPagePopup::OnModelLoaded},
                            Make<battle::DefaultLoadModelLogic>(modelRoot));
}
void HeroPagePopup::OnDisable() {
    BasePopup::OnDisable();
    battle::ClearModel();
}

void HeroPagePopup::OnModelLoaded(Ref<GameObject> model) {
    // The page may have been closed during loading. OnDisable has run by then and won't clear this
    // model, so it is destroyed here, and no pet is loaded for it.
    if (!ActiveAndEnabled()) return model->Destroy();  // it came too late
    items::PetUtilities::LoadPetBeside(model, modelRoot, *mainCharacterData);
}

void HeroPagePopup::Preview(Ref<items::IItem> item) {
    // The hero goes along with the item, so the preview can refer to its wearer and not just to
    // the item.
    SignalManager::Get<items::ShowEquipmentPreviewPopupSignal>()->Dispatch({item, {}, {}, mainCharacterData});
}

}
