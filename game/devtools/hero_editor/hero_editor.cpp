/*
 * Edits one hero in place and keeps the screen in step with him. Init has to come before any
 * button is used, since it makes the slot views and sets the hero that the handlers work on.
 * Changes to class, level or gear run through UpdateData, which writes class and experience into
 * the hero, redraws slots, stats and skills, tells OnEditData and loads the model anew. Skill
 * edits and item upgrades take the shorter way through GenerateNewCharacter, which leaves the
 * model alone. The slot views and the skill panel hold the same hero, so a change made by one of
 * them is seen by the others.
 */
#include "game/devtools/hero_editor/hero_editor.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/scene/physics.h"
#include "game/app/service.h"
#include "game/battle/models/dressed_models.h"
#include "game/config/hero_config.h"
#include "game/config/items/equipment_formulas.h"
#include "game/config/remote/config_files.h"
#include "game/devtools/data/data_tools.h"
#include "game/items/equipment/item_logic.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/cloud/key_postfix.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"
#include <filesystem>

namespace devtools {

using items::EquipmentCollectData;
using items::PetCollectData;
using player_data::UserData;
using player_data::UserDataUtils;
namespace EquipmentTools = items::EquipmentTools;
namespace Utils = ui_services::Utils;

static const Registered<PvpTestCharacterContainer> registered;

// Left, right, left …
static constexpr SlotSelect EquipmentTypes[] = {SlotSelect::HELMET,    SlotSelect::WEAPON,   SlotSelect::CHEST_ARMOR,
                                                SlotSelect::AMULET,    SlotSelect::PANT,     SlotSelect::RING,
                                                SlotSelect::ANCIENT_1, SlotSelect::ANCIENT_2};
// Entry i belongs to anchor i of cosmeticSlot, just as EquipmentTypes goes with equipmentSlot.
// Neither list of anchors may be longer than its table.
static constexpr SlotSelect CosmeticTypes[] = {SlotSelect::COSMETIC_HELMET, SlotSelect::COSMETIC_WEAPON,
                                               SlotSelect::COSMETIC_CHEST_ARMOR, SlotSelect::COSMETIC_WING};
static constexpr int classes = 4;
static constexpr std::string_view gameSaves = ".data";
static constexpr int levelOfAwakening = 20;  // items are enhanced below it, and awakened from it on

void PvpTestCharacterContainer::OnCreate() {
    OnClick(next).Add([this] { ChangeClass(1); });
    OnClick(previous).Add([this] { ChangeClass(-1); });
    // A new level keeps the gear he wears; only a change of class dresses him anew.
    input_level->onSubmit.Add([this] { UpdateData(false); });
    OnClick(btn_load).Add([this] { ChooseSaveFile(); });
    OnClick(btn_selectEquipment).Add([this] { ShowSlots(true); });
    OnClick(btn_selectCosmetic).Add([this] { ShowSlots(false); });
    OnClick(btn_detail).Add([this] {
        CharacterStatDetail->Show();
        CharacterStatDetail->UpdateData(mainCharacterData);
    });
    OnClick(CharacterStatDetail->btn_detail).Add([this] { CharacterStatDetail->gameObject->SetActive(false); });
    OnClick(btn_close).Add([this] { HideInfo(); });
    OnClick(btn_update).Add([this] { Raise(); });
    PvpTestSkillContainer->onEdit.Add([this] {
        GenerateNewCharacter(false);
        OnEditData(mainCharacterData);
    });
    for (auto& panel : {EquipmentInfoContainer, PetInfoContainer}) {
        panel->Init();
        panel->onClose.Add([this] { HideInfo(); });
    }
    ShowSlots(true);
}

// Meant to be called once: a second call would add another set of slot views. Reload is the way to
// show another hero. The layout flag is set first because InitEquipment reads it.
void PvpTestCharacterContainer::Init(const Hero& hero, bool isSymmetric) {
    isSymmetryLayout = isSymmetric;
    InitEquipment();
    Reload(hero);
}

void PvpTestCharacterContainer::Reload(const Hero& hero) {
    mainCharacterData = hero;
    // Class and level are taken from the new hero before UpdateData, which writes both back into
    // him. Otherwise he would get the class and level of the one shown before.
    groupId = hero->groupId;
    input_level->SetText(std::to_string(UserDataUtils::GetCharacterLevel(*hero)));
    UpdateData(false);
}

void PvpTestCharacterContainer::UpdateData(bool generateEquipment) {
    GenerateNewCharacter(generateEquipment);
    LoadModel();
}

// ---- The hero

void PvpTestCharacterContainer::ChangeClass(int by) {
    // Class ids run from 1 to 4 and wrap around. From 1 back: (0 - 1 + 4) % 4 + 1 = 4; from 4 on:
    // (3 + 1 + 4) % 4 + 1 = 1. Adding the number of classes keeps the left side of % from going
    // negative, where C++ would give a negative remainder.
    groupId = (groupId - 1 + by + classes) % classes + 1;
    UpdateData(true);
}

void PvpTestCharacterContainer::GenerateNewCharacter(bool generateEquipment) {
    const int level = ToNumber<int>(input_level->text);
    auto& hero = *mainCharacterData;
    hero.groupId = groupId;
    hero.subId = 1;
    // The level is set by way of experience: the hero gets what the typed level needs, and his
    // level is worked out from that again below.
    hero.SetExp(UserDataUtils::GetExpNeedToUpToLevel(groupId, 1, level));
    // Runs only when the class changes, so that gear chosen by hand survives the other updates.
    if (generateEquipment) ChangeCharacterGroup(mainCharacterData).Act(groupId);
    lb_class->text = ToText(config::CharacterName(groupId));
    ShowWorn();
    ShowStats(UserDataUtils::GetCharacterLevel(hero));  // the highest, if there is no such level
    PvpTestSkillContainer->Show(mainCharacterData);
    OnEditData(mainCharacterData);
    lb_power->text = Utils::NumberQuantityFormat(UserDataUtils::GetCharacterTotalPower(hero));
}

// The totals come from hero data generated with his equipment at this level, not from the hero's
// own fields. The casts cut off fractions before the numbers are formatted.
void PvpTestCharacterContainer::ShowStats(int level) const {
    auto stats = UserDataUtils::GenerateHeroDataWithEquipment(*mainCharacterData, level)->GetTotalStats();
    lb_attack->text = Utils::NumberQuantityFormat(int(stats->FinalAttack()));
    lb_def->text = Utils::NumberQuantityFormat(int(stats->FinalDef()));
    lb_hp->text = Utils::NumberQuantityFormat(int(stats->FinalHp()));
}

void PvpTestCharacterContainer::LoadModel() {
    // The old model goes as soon as a new one is ordered, so the hero doesn't stand there in his
    // former gear while it loads.
    if (model) model->Destroy();
    battle::LoadModelReview(*mainCharacterData, {this, &PvpTestCharacterContainer::ModelLoaded},
                            Make<battle::PvpTestLoadModel>(model_container));
}

void PvpTestCharacterContainer::ModelLoaded(const Ref<GameObject>& loaded) {
    constexpr float unitsOfTheScreen = 150;
    // If a second load is ordered before the first has come back, both end here. The one that
    // arrives last replaces the other, so two models don't stand in each other.
    if (model) model->Destroy();
    model = loaded;
    model->SetLocalScale({unitsOfTheScreen, unitsOfTheScreen, unitsOfTheScreen});
    if (auto box = model->GetBelow<BoxCollider>()) box->Remove();
}

// ---- What he wears

void PvpTestCharacterContainer::InitEquipment() {
    for (std::size_t i = 0; i < equipmentSlot.size(); ++i)
        equipment.push_back(AddSlotView(equipmentSlot[i], EquipmentTypes[i]));
    for (std::size_t i = 0; i < cosmeticSlot.size(); ++i)
        cosmetic.push_back(AddSlotView(cosmeticSlot[i], CosmeticTypes[i]));
    pet = AddSlotView(petSlot, SlotSelect::PET);
    // Without the symmetric layout the buttons stay where the prefab has them.
    if (!isSymmetryLayout) return;
    // The odd places are the right column: weapon, amulet, ring and the second ancient slot. Their
    // buttons move to the other side.
    for (auto* views : {&equipment, &cosmetic})
        for (std::size_t i = 1; i < views->size(); i += 2) (*views)[i]->MoveButtonsLeft();
}

PvpTestCharacterContainer::SlotView PvpTestCharacterContainer::AddSlotView(const Ref<GameObject>& anchor,
                                                                           SlotSelect slot) {
    auto view = Utils::InstantiatePrefab<PvpTestEquipmentView>("GUIPrefabs/Equipment/PvpTestEquipmentView", anchor);
    view->Init(slot);
    view->OnShowInfo.Add(this, &PvpTestCharacterContainer::ShowInfo);
    // The view has already taken the item from the hero, so it is enough to show him again.
    view->onRemoved.Add([this] { UpdateData(false); });
    view->onCreate.Add(this, &PvpTestCharacterContainer::OpenCreate);
    return view;
}

// Switches the parent of the first anchor in each list, which stands for the whole group. Both
// lists therefore need at least one anchor.
void PvpTestCharacterContainer::ShowSlots(bool ofEquipment) {
    equipmentSlot.front()->Parent()->SetActive(ofEquipment);
    cosmeticSlot.front()->Parent()->SetActive(!ofEquipment);
}

// Fills the views from the hero alone, so whoever changes his gear needs no view of their own to
// update. A slot he wears nothing in is emptied, which also clears an item that was just removed.
void PvpTestCharacterContainer::ShowWorn() const {
    auto& hero = *mainCharacterData;
    // The views and the slots are matched by index, so the table passed has to be the one the
    // views were made from.
    auto show = [&](const std::vector<SlotView>& views, const SlotSelect* slots) {
        for (std::size_t i = 0; i < views.size(); ++i) {
            const auto [type, slot] = GearSlotOf(slots[i]);
            if (auto worn = EquipmentTools::GetEquipmentEquippedInSlot(hero, type, slot))
                views[i]->Equip(worn, mainCharacterData);
            else views[i]->UnEquip();
        }
    };
    show(equipment, EquipmentTypes);
    show(cosmetic, CosmeticTypes);
    if (auto worn = items::PetUtilities::GetCurrentPetEquipped(hero)) pet->Equip(worn, mainCharacterData);
    else pet->UnEquip();
}

void PvpTestCharacterContainer::OpenCreate(SlotSelect slot) {
    // The slot is captured along with the item because an ancient item doesn't tell which of the
    // two ancient slots it was rolled for.
    PvPTestCreateEquipment->Show(slot, mainCharacterData, {this, [this, slot](const Item& item) { Wear(slot, item); }});
}

// What he wore there stays in his bag.
void PvpTestCharacterContainer::Wear(SlotSelect slot, const Item& item) {
    auto& hero = *mainCharacterData;
    // Equipping goes by collectID, and that is taken from the entry the bag returns. So the item
    // has to be added to the bag before it can be worn.
    if (auto newPet = Cast<PetCollectData>(item)) {
        hero.petEquippedData->EquipPet(hero.inventoryData->AddNewPet(newPet->PetConfigId)->collectID);
    } else {
        const auto [type, place] = GearSlotOf(slot);
        auto owned = hero.inventoryData->AddNewEquipment(Cast<EquipmentCollectData>(item)->configId);
        hero._characterEquippedEquipmentData->EquipEquipment(type, owned->collectID, place);
    }
    UpdateData(false);
}

// ---- One item

void PvpTestCharacterContainer::ShowInfo(const Item& item) {
    // Raise works on this item, so it always raises the one shown last.
    currentSelect = item;
    const bool isPet = item->EnhanceItemType() == items::EnhanceItemType::PET;
    auto& panel = isPet ? PetInfoContainer : EquipmentInfoContainer;
    (isPet ? EquipmentInfoContainer : PetInfoContainer)->Hide();
    panel->gameObject->Parent()->SetActive(true);  // a panel that hasn't been seen yet can't lay out its lines
    const auto lines = items::GetIItemLogic(item->EnhanceItemType())->CompareItem({}, item);
    panel->Show(item, lines.mainRight, lines.subRight, {.hero = mainCharacterData});
    // At enhance level 19 the button still says Enhance; at 20 it says Awaken.
    lb_update->text = item->enhanceLevel() < levelOfAwakening ? "Enhance" : "Awaken";
    // Hiding the button at the highest awaken level is what ends the raising, since Raise checks
    // no upper limit itself.
    btn_update->SetActive(EquipmentTools::GetAwakenLv(*item) < EquipmentTools::GetAwakenMaxLevel());
}

void PvpTestCharacterContainer::HideInfo() {
    for (auto& panel : {EquipmentInfoContainer, PetInfoContainer}) panel->gameObject->Parent()->SetActive(false);
}

void PvpTestCharacterContainer::Raise() {
    if (!currentSelect) return;
    auto& item = *currentSelect;
    // An item at 19 becomes 20 here, and the next press goes to the awakening branch.
    if (item.enhanceLevel() < levelOfAwakening) item.SetEnhanceLevel(item.enhanceLevel() + 1);
    else {
        auto logic = items::GetIItemLogic(item.EnhanceItemType());
        // Adds the experience that the item's own logic asks for to what it has gathered, so
        // equipment and pets can each have their own cost.
        item.SetAwakenExp(item.awakenExp() + logic->GetEquipmentAwakenExpLevelRequire(currentSelect));
    }
    // Shown again because the lines, the button's text and its visibility depend on the new level.
    // The hero follows, since his stats count the item.
    ShowInfo(currentSelect);
    GenerateNewCharacter(false);
}

// ---- Save files

// The player's own saves lie beside the folder of the developers' account.
void PvpTestCharacterContainer::ChooseSaveFile() {
    const auto root = std::filesystem::path(files::Persistent()).parent_path();
    std::vector<std::string> names;
    // With an error code, a folder that can't be opened gives an empty walk instead of an
    // exception.
    std::error_code none;
    for (auto& file : std::filesystem::recursive_directory_iterator(root, none)) {
        const std::string name = std::filesystem::relative(file.path(), root, none), ending = file.path().extension();
        // Files with CachedConfigs in their path share the endings of saves but are left out of
        // the list.
        const bool isTable = name.find("CachedConfigs") != std::string::npos;
        if (!isTable && (ending == ".json" || ending == ".txt" || ending == gameSaves)) names.push_back(name);
    }
    // The walk comes in no fixed order. The callback captures the names after sorting, so the
    // chosen index fits the list on screen.
    std::ranges::sort(names);
    ChooseFrom("Load", names,
               {this, [this, names, root](int index) { LoadSaveFile(root / names[std::size_t(index)]); }});
}

void PvpTestCharacterContainer::LoadSaveFile(const std::string& path) {
    std::string text;
    // A file that can't be read leaves the present hero as he is, without a message.
    if (!config::FileFromDisk::LoadTextFromFile(path, text)) return;
    // The ending decides how the text is read: .data goes through the save controller, anything
    // else is taken as plain JSON of an account.
    auto account = path.ends_with(gameSaves) ? player_data::SaveAndLoadDataController::FromText(text, path)
                                             : json::To<Ref<UserData>>(text, path);
    // The postfixes are taken off the keys before the account is asked for its current hero.
    if (account) player_data::RemovePostfixFromDictionaryKeys(*account);
    auto hero = account ? account->GetCurrentCharacterData() : nullptr;
    // Covers both an account that couldn't be read and one without a hero. The editor keeps the
    // hero it had.
    if (!hero) return LogError("Not create any character");
    OnEditData(hero);
    Reload(hero);
}

Hero KeptHero(const std::string& json, int groupIdAtFirst) {
    if (!json.empty()) return json::To<Hero>(json, "the kept hero");
    return UserDataUtils::InitDataTest(groupIdAtFirst, 1)->GetCurrentCharacterData();
}

void PlayWith(const Hero& hero) {
    auto account = app::Service::Get<UserData>();
    // The account must already have a first hero to be replaced. The new one is put in before the
    // selection, which goes by his id.
    account->MainCharacterCollectDatas.at(0) = hero;
    account->SetSelectCharacter(hero->id);
}

}
