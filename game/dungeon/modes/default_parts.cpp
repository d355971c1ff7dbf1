#include "game/dungeon/modes/default_parts.h"
#include "game/dungeon/dungeon_service.h"
#include "game/dungeon/dungeon_signals.h"
#include "game/player_data/gear/worn_equipment.h"

namespace dungeon {
using items::EquipmentType;

void IDungeonInterfaceLogic::Instantiate() {
    DungeonService::Signals()->Get<InitDungeonInterfaceSignal>()->Dispatch(Ref(this));
}

Routine DefaultDungeonStartLogic::EffectPrepare(Ref<InjectionBinder>) { co_yield NextFrame{}; }

static items::CharacterVisualInfo LookOf(const player_data::MainCharacterData& hero, EquipmentType type) {
    return items::EquipmentTools::GetEquipmentVisualInfo(hero, type, true);
}

void DefaultEquippedEquipmentVisualInfo::GetWeaponInfo(Hero& hero, Visual& weapon, Visual& cosmeticWeapon) const {
    weapon = LookOf(hero, EquipmentType::WEAPON);
    cosmeticWeapon = LookOf(hero, EquipmentType::COSMETIC_WEAPON);
}

void DefaultEquippedEquipmentVisualInfo::GetHelmetInfo(Hero& hero, Visual& helmet, Visual& cosmeticHelmet) const {
    helmet = LookOf(hero, EquipmentType::HELMET);
    cosmeticHelmet = LookOf(hero, EquipmentType::COSMETIC_HELMET);
}

void DefaultEquippedEquipmentVisualInfo::GetChestArmorInfo(Hero& hero, Visual& chestArmor,
                                                           Visual& cosmeticChestArmor) const {
    chestArmor = LookOf(hero, EquipmentType::CHEST_ARMOR);
    cosmeticChestArmor = LookOf(hero, EquipmentType::COSMETIC_CHEST_ARMOR);
}

void DefaultEquippedEquipmentVisualInfo::GetWingInfo(Hero& hero, Visual& wing) const {
    wing = LookOf(hero, EquipmentType::COSMETIC_WING);
}

Ref<items::PetCollectData> DefaultEquippedEquipmentVisualInfo::GetPetCollectData(Hero& hero) const {
    return hero.inventoryData->GetPetCollectData(hero.petEquippedData->GetPetCollectId());
}

}
