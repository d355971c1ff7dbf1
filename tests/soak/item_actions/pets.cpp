/*
 * Item actions for pets and for ancient equipment: finding, enhancing, dressing and selling. Gains
 * and costs are announced to the deed before the signal, while the effects on pets and the
 * experience of ancients are read back from the records afterwards. Actions that find nothing
 * suitable end without a signal.
 */
#include "game/bag/ancients/ancient_enhancement.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/resource_commands.h"
#include "tests/runner/game.h"
#include "tests/soak/items.h"

namespace soak {
namespace {

using namespace items;
using namespace player_data;
using runner::Fail;

Ref<IItemLogic> Logic() { return GetIItemLogic(EnhanceItemType::PET); }

Ref<PetCollectData> AnyPet(ItemDeed& deed) { return deed.AnyOf(deed.hero->inventoryData->GetAllPetCollectDatas()); }

// ---- Pets

const ItemAction findPet("find pet", 4, [](ItemDeed& deed) {
    // Keeps the number of pets small; sellPet makes room again.
    if (deed.hero->inventoryData->TotalPetCount() >= 6) return;
    deed.Expect("pets", 1);
    deed.Grant(ItemType::RandomPet, deed.random.Range(1, 6));
});

const ItemAction enhancePet("enhance pet", 6, [](ItemDeed& deed) {
    auto pet = AnyPet(deed);
    if (!pet) return;
    deed.Enhance(pet, EnhanceItemType::PET);
});

const ItemAction takeAlong("take pet along", 2, [](ItemDeed& deed) {
    auto pet = AnyPet(deed);
    if (!pet) return;
    deed.Dispatch<EquipEquipmentSignal>(Make<CharacterEquipPetLogic>(pet, deed.hero));
    // Asks the hero's records which pet is out now, so a pet that was out before must have given
    // way.
    if (PetUtilities::GetCurrentPetEquipped(*deed.hero) != pet) Fail("it isn't out");
});

const ItemAction dressPet("dress pet", 2, [](ItemDeed& deed) {
    auto pet = AnyPet(deed);
    const Equipments best = PetUtilities::GetListEquipmentStrongerThanCurrentEquippedEquipment(pet, *deed.hero);
    // Nothing stronger was found, so there is nothing to put on.
    if (best.empty()) return;
    deed.Dispatch<AutoEquipEquipmentSignal>(Make<AutoEquipEquipmentToPetParameter>(pet, best, *deed.hero));
    // What the pet wears must equal the whole list, so best has to name its full outfit and not
    // only the pieces that change.
    if (PetUtilities::GetListEquipmentEquipped(pet, *deed.hero) != best) Fail("it wears something else");
    // An item may have only one wearer, so a piece taken from the hero must have left his slots.
    for (auto& item : best)
        if (deed.hero->_characterEquippedEquipmentData->IsEquippedEquipment(item->collectID))
            Fail("its hero wears that too");
});

const ItemAction undressPet("undress pet", 2, [](ItemDeed& deed) {
    auto pet = AnyPet(deed);
    if (!pet) return;
    deed.Dispatch<UnequipAllEquipmentSignal>(Make<UnequipAllEquipmentOfPetParameter>(pet));
    // Holds for a pet that wore nothing as well: the signal is sent, and its outfit must still be
    // empty.
    if (!PetUtilities::GetListEquipmentEquipped(pet, *deed.hero).empty()) Fail("it still wears something");
});

const ItemAction sellPet("sell pet", 3, [](ItemDeed& deed) {
    auto pet = AnyPet(deed);
    // The rule is built with the pet's own rarity, so a refusal can only come from its other
    // conditions.
    if (!pet || !GetAllPetCanSellRule({EquipmentCombinedType::PET}, {pet->Rarity()})(pet)) return;
    deed.Expect("pets", -1);
    // The price is asked before the dispatch, while the pet still belongs to the hero.
    deed.Expect("soul", Logic()->GetSellPrice(pet));
    deed.Dispatch<SellOneEquipmentSignal>(pet);
});

// ---- Ancients

const ItemAction findAncient("find ancient", 4, [](ItemDeed& deed) {
    constexpr int rareAncient = 15003;
    if (EquipmentTools::GetNumOfEquipmentInInventory() >= 66) return;
    deed.Expect("equipment", 1);
    // The draw picks a row from 15003 on: a draw of 2 gives 15005.
    deed.Grant(ItemType::RandomEquipment, rareAncient + deed.random.Range(0, 3));
});

const ItemAction enhanceAncient("enhance ancient", 4, [](ItemDeed& deed) {
    auto main = deed.AnyEquipment([](auto& item) { return IsAncient(item); });
    // The material is used up, so it must be neither main itself nor locked nor worn.
    auto material = deed.AnyEquipment([&](auto& item) {
        return IsAncient(item) && item != main && !deed.hero->equipmentLockData->IsLocked(item->collectID) &&
               !EquipmentTools::IsEquippedEquipment(*deed.hero, item->collectID);
    });
    // Testing material is enough: any material would also have suited as main, so main was found
    // too. The highest level is turned away before the cost is asked for below.
    if (!material || AncientUtils::GetSkillPowerLevel(*main) >= AncientUtils::GetMaxSkillPowerLevel(*main)) return;
    // The cast drops the fraction: a progress of 3.7 counts as level 3 for the cost.
    const int level = int(AncientUtils::GetPowerLevelProgressWithMaterials(*main, {material}));
    // Noted before the dispatch, which changes main in place.
    const int expBefore = main->ancientExp();
    const bool paid = deed.ExpectToPay("soul", AncientUtils::GetEnhanceSoulCost(*main, level, 1).value());
    if (paid) deed.ExpectGone(*material);
    deed.Dispatch<EnhanceAncientSignal>(EnhanceAncientParams{main, {material}});
    // Starting from 40 with a material worth 10, it must be 50 if the souls sufficed, and still 40
    // if not.
    if (main->ancientExp() - expBefore != (paid ? AncientUtils::ConvertToExp(material->Rarity()) : 0))
        Fail("its experience doesn't match what was paid");
});

}
}
