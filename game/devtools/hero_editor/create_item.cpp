/*
 * Rolls random equipment or a random pet for one slot until the user accepts a result. Show has to
 * come first: it stores the slot, the hero and the callback that the buttons work with, and rolls
 * once right away. Each further roll replaces the last one in the view. The hero is read here but
 * not changed; the accepted item goes to the callback, and the caller decides what becomes of it.
 */
#include "game/devtools/hero_editor/create_item.h"
#include "engine/core/lists.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/items/pet_tables.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/records/character_data.h"

namespace devtools {

using config::GetConfig;
using items::EquipmentTier;
using items::Rarity;

static const Registered<PvPTestCreateEquipment> registered;

// The shares add up to 100, so the last tier takes the odd percent.
static std::vector<config::GradeDropPercentage> AnyTier() {
    return {{EquipmentTier::ONE, 33}, {EquipmentTier::TWO, 33}, {EquipmentTier::THREE, 34}};
}

void PvPTestCreateEquipment::OnCreate() {
    OnClick(btn_close).Add([this] { gameObject->SetActive(false); });
    OnClick(btn_create).Add(this, &PvPTestCreateEquipment::Create);
    OnClick(btn_ok).Add(this, &PvPTestCreateEquipment::Accept);
}

void PvPTestCreateEquipment::Show(SlotSelect slot, const Hero& hero, Callback<Ref<items::IItem>> accept) {
    gameObject->SetActive(true);
    petHasGenerate.clear();
    equipmentType = slot;
    mainCharacterData = hero;
    callBack = std::move(accept);
    lb_equipmnentType->text = ToText(slot);
    equipmentConfigId = {};
    PvpTestEquipmentView->Init(slot);
    PopupList->items = TextsOf<Rarity>();
    // The last rarity is chosen beforehand, and this has to precede Create, which reads the rarity
    // from the popup.
    PopupList->SetValue(PopupList->items.back());
    Create();
}

void PvPTestCreateEquipment::Create() {
    const auto rarity = ToEnum<Rarity>(PopupList->value);
    equipmentConfigId = equipmentType == SlotSelect::PET ? CreatePet(rarity) : CreateEquipment(rarity);
    PvpTestEquipmentView->Equip(equipmentConfigId, mainCharacterData);
}

void PvPTestCreateEquipment::Accept() {
    // With nothing rolled the window stays open and the callback isn't called.
    if (!equipmentConfigId) return;
    callBack(equipmentConfigId);
    gameObject->SetActive(false);
}

// The list must not be empty, since at() throws for any index then. The reference points into the
// list and lives no longer than it does.
template <class T>
static const T& OneOf(const std::vector<T>& choices, Random& random) {
    return choices.at(std::size_t(random.Range(0, int(choices.size()))));
}

// ---- Equipment

Ref<items::IItem> PvPTestCreateEquipment::CreateEquipment(Rarity rarity) {
    const auto type = GearSlotOf(equipmentType).type;
    auto looks = GetConfig<config::EquipmentVisualConfig>();
    std::string category;
    // The category stays empty if this type and rarity have no visuals, or if the drawn look names
    // no category. The item is generated all the same.
    if (const auto visualIds = looks->GetListEquipmentVisualAvailable(type, rarity); !visualIds.empty()) {
        auto look = looks->FindEquipmentVisualInfo(type, OneOf(visualIds, random));
        if (look && !look->visualCategory.empty()) category = OneOf(look->visualCategory, random);
    }
    auto logic = items::EquipmentTools::GenerateEquipmentLogic(mainCharacterData->groupId);
    return Make<items::EquipmentCollectData>(logic->Generate({{type}}, {{rarity}}, AnyTier(), category), 0);
}

// ---- Pets

// One that hasn't come since the window opened, as long as there is such a one.
std::string PvPTestCreateEquipment::ChoosePetCategory(Rarity rarity) {
    const auto all = GetConfig<config::PetVisualConfig>()->GetPetVisualAvailableInfosForRarity(rarity);
    if (all.empty()) return "";
    // Once as many names are remembered as this rarity has looks, the memory starts over: with 3
    // looks, the fourth roll may repeat. Names from other rarities count too, as they share the
    // list.
    if (petHasGenerate.size() >= all.size()) petHasGenerate.clear();
    auto fresh = all;
    // A look is dropped if even one of its categories has come already, and also if it has none to
    // give.
    std::erase_if(fresh, [&](auto* look) {
        return look->visualCategory.empty() ||
               std::ranges::any_of(look->visualCategory, [&](auto& name) { return Holds(petHasGenerate, name); });
    });
    // Nothing fresh may be left before the memory is full. If one of 3 looks has no category, two
    // rolls use up the others while only 2 names are remembered, so the draw falls back on all of
    // them.
    const auto& chosen = *OneOf(fresh.empty() ? all : fresh, random);
    if (chosen.visualCategory.empty()) return "";
    petHasGenerate.push_back(OneOf(chosen.visualCategory, random));
    return petHasGenerate.back();
}

Ref<items::IItem> PvPTestCreateEquipment::CreatePet(Rarity rarity) {
    const std::string category = ChoosePetCategory(rarity);
    return Make<items::PetCollectData>(items::GeneratePetLogic().Generate({{rarity}}, AnyTier(), category, -1), 0);
}

}
