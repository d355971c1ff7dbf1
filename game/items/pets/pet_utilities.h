#pragma once
#include "game/config/items/pet_formulas.h"
#include "game/items/equipment/item_logic.h"

namespace config {
class PetData;
}

// Choosing, comparing and dressing pets. Their numbers come with the first header above.
namespace items {
enum class InventoryType : int;

Ref<IItemLogic> MakePetItemLogic();  // what GetIItemLogic answers for pets

namespace PetUtilities {
using Pet = Ref<PetCollectData>;

// ---- Comparing; any pet may be none.

StatLines GenerateMainStatParameter(const Pet& pet);
StatLines GenerateShowSubStatParameters(const Pet& pet);
ComparerItemResult ComparerTwoEquipment(const Pet& left, const Pet& right);
bool IsPetStronger(const Pet& current, const Pet& target);  // whether the target is, by its first main stat

// ---- The hero's pet

Pet GetCurrentPetEquipped(const MainCharacterData& hero);              // or none
Pet GetPetStrongerThanCurrentEquipped(const MainCharacterData& hero);  // his strongest; none when that one is out
Ref<config::PetData> GeneratePetData(const MainCharacterData& hero, const Pet& pet);  // with what it wears

// ---- What a pet wears. Lists go by slot.

std::vector<EquipmentType> GetEquipmentTypes();
int GetEquippedEquipmentCollectId(const Pet& pet, EquipmentType type);  // -1: nothing
Ref<EquipmentCollectData> GetEquipmentEquippedInSlot(const MainCharacterData& hero, const Pet& pet, EquipmentType type);
Equipments GetListEquipmentEquipped(const Pet& pet, const MainCharacterData& hero);
bool IsEquippedEquipment(const MainCharacterData& hero, int equipmentCollectId);  // by any of his pets
// The best of each type that nobody else wears, also where the pet wears it already.
Equipments GetListEquipmentStrongerThanCurrentEquippedEquipment(const Pet& pet, const MainCharacterData& hero);

}

// ---- Lists of the current hero's pets

ENUM(PetListTabType, ALL = 0, ULTIMATE, LEGENDARY, MAGIC, RARE)

IGetCollectDataRule GetPetRule(PetListTabType tab);
// Admits neither locked pets nor the one that is out.
IGetCollectDataRule GetAllPetCanSellRule(std::vector<EquipmentCombinedType> categories, std::vector<Rarity> rarities);
// Admits neither locked pets nor the one that is out, nor the one that is to be awakened.
IGetCollectDataRule GetAwakenPetWithTypeRule(InventoryType tab, int awakenedPet);

// The one that is out, then the strongest. It never answers "equal", so only QuickSort may be given it.
int PetPowerComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);

// ---- Many items at once

class AutoEquipEquipmentToPetParameter : public IAutoEquipEquipmentParameter {
public:
    AutoEquipEquipmentToPetParameter(Ref<PetCollectData> pet, Equipments equipments, const MainCharacterData& hero);
    Ref<config::EntityAbilities> EntityAbilitiesBefore() const override { return abilitiesBefore; }
    Ref<config::EntityAbilities> EntityAbilitiesAfter() const override { return abilitiesAfter; }
    void Equip() override;

    const Ref<PetCollectData> petCollectData;
    const Equipments equipmentCollectDatas;  // all that it is to wear

private:
    Ref<config::EntityAbilities> abilitiesBefore, abilitiesAfter;
};

class UnequipAllEquipmentOfPetParameter : public IUnequipAllEquipmentParameter {
public:
    explicit UnequipAllEquipmentOfPetParameter(Ref<PetCollectData> pet) : pet(std::move(pet)) {}
    void Execute() override { pet->petEquippedEquipmentData.UnequipAll(); }

private:
    Ref<PetCollectData> pet;
};

}
