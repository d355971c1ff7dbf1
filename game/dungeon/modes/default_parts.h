#pragma once
#include "game/dungeon/battle_mode_logic.h"

// What most battle modes answer alike.
namespace dungeon {

// Play begins after one frame.
class DefaultDungeonStartLogic : public IDungeonStartLogic {
public:
    Routine EffectPrepare(Ref<InjectionBinder> injectionBinder) override;
    void OnDungeonStart() override {}
    bool EnablePrepare() const { return false; }
};

// The hero looks like what he wears.
class DefaultEquippedEquipmentVisualInfo : public IEquippedEquipmentVisualInfo {
public:
    void GetWeaponInfo(Hero& hero, Visual& weapon, Visual& cosmeticWeapon) const override;
    void GetHelmetInfo(Hero& hero, Visual& helmet, Visual& cosmeticHelmet) const override;
    void GetChestArmorInfo(Hero& hero, Visual& chestArmor, Visual& cosmeticChestArmor) const override;
    void GetWingInfo(Hero& hero, Visual& wing) const override;
    Ref<items::PetCollectData> GetPetCollectData(Hero& hero) const override;
};

}
