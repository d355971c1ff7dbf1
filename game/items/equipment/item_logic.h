#pragma once
#include "game/items/equipment/equipment_tools.h"
#include <functional>

namespace items {
using player_data::MainCharacterData;

// The rules of one kind of item, so that commands and screens treat equipment and pets alike.
//     int price = GetIItemLogic(item->EnhanceItemType())->GetSellPrice(item);
class IItemLogic : public Object {
public:
    using Item = const Ref<IItem>&;

    virtual Ref<IItem> GetItem(const MainCharacterData& hero, int collectId) const = 0;  // or none
    virtual std::string GetName(const MainCharacterData& hero, Item item) const = 0;
    virtual bool IsEquipped(const MainCharacterData& hero, Item item) const = 0;
    virtual ComparerItemResult CompareItem(Item left, Item right) const = 0;  // either may be none

    virtual void LockItem(MainCharacterData& hero, Item item) const = 0;
    virtual void UnLockItem(MainCharacterData& hero, Item item) const = 0;
    virtual bool IsLocked(const MainCharacterData& hero, Item item) const = 0;

    virtual int GetMaxEnhanceLevel(Item item) const = 0;
    virtual int GetEnhanceEquipmentPrice(Item item, int targetLevel) const = 0;
    virtual std::vector<EquipmentStat> GetMainStatsWithEnhance(Item item, int enhanceLevel) const = 0;
    virtual std::vector<EquipmentStat> GetEquipmentSubStatsRaw(Item item) const = 0;

    virtual int GetAwakenMaxLevel() const = 0;
    virtual float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier) const = 0;
    virtual float GetAwakenMainStatBonus(int awakenLevel) const = 0;
    virtual int GetEquipmentAwakenExpLevelRequire(Item item) const = 0;
    virtual int GetEquipmentAwakenMaterialExp(Item item) const = 0;
    virtual int GetEquipmentAwakenSoulPricePerSlot(Item item) const = 0;

    virtual int GetSellPrice(Item item) const = 0;
    virtual int GetSellPriceBeforeDivide(Item item) const = 0;
    virtual void DeleteItem(MainCharacterData& hero, Item item) const = 0;
};

Ref<IItemLogic> GetIItemLogic(EnhanceItemType kind);

// After these were sold or broken up: where nothing is left to look at, nothing is new.
void ForgetNewsOfEmptied(const MainCharacterData& hero, const std::vector<Ref<IItem>>& gone);

// ---- Putting on and taking off. These change the records and play the sound; the commands announce and save.

class AbsEquipItemLogic : public Object {
public:
    virtual void Equip() = 0;
    virtual Ref<IItem> ItemSelect() const = 0;
};

class CharacterEquipEquipmentLogic : public AbsEquipItemLogic {
public:
    CharacterEquipEquipmentLogic(Ref<EquipmentCollectData> item, Ref<MainCharacterData> hero,
                                 SlotType slotType = SlotType::DEFAULT)
        : item(std::move(item)), hero(std::move(hero)), slotType(slotType) {}
    void Equip() override;
    Ref<IItem> ItemSelect() const override { return item; }

private:
    Ref<EquipmentCollectData> item;
    Ref<MainCharacterData> hero;
    SlotType slotType;
};

class CharacterEquipPetLogic : public AbsEquipItemLogic {
public:
    CharacterEquipPetLogic(Ref<PetCollectData> pet, Ref<MainCharacterData> hero)
        : pet(std::move(pet)), hero(std::move(hero)) {}
    void Equip() override;
    Ref<IItem> ItemSelect() const override { return pet; }

private:
    Ref<PetCollectData> pet;
    Ref<MainCharacterData> hero;
};

class PetEquipEquipmentLogic : public AbsEquipItemLogic {
public:
    PetEquipEquipmentLogic(Ref<EquipmentCollectData> item, Ref<PetCollectData> pet)
        : item(std::move(item)), pet(std::move(pet)) {}
    void Equip() override;
    Ref<IItem> ItemSelect() const override { return item; }

private:
    Ref<EquipmentCollectData> item;
    Ref<PetCollectData> pet;
};

class AbsUnEquipItemLogic : public Object {
public:
    virtual void UnEquip() = 0;
    virtual Ref<IItem> ItemSelect() const = 0;
};

class CharacterUnEquipEquipmentLogic : public AbsUnEquipItemLogic {
public:
    CharacterUnEquipEquipmentLogic(Ref<EquipmentCollectData> item, Ref<MainCharacterData> hero)
        : item(std::move(item)), hero(std::move(hero)) {}
    void UnEquip() override;  // silently
    Ref<IItem> ItemSelect() const override { return item; }

private:
    Ref<EquipmentCollectData> item;
    Ref<MainCharacterData> hero;
};

class CharacterUnEquipPetLogic : public AbsUnEquipItemLogic {
public:
    CharacterUnEquipPetLogic(Ref<PetCollectData> pet, Ref<MainCharacterData> hero)
        : pet(std::move(pet)), hero(std::move(hero)) {}
    void UnEquip() override;
    Ref<IItem> ItemSelect() const override { return pet; }

private:
    Ref<PetCollectData> pet;
    Ref<MainCharacterData> hero;
};

class PetUnEquipEquipmentLogic : public AbsUnEquipItemLogic {
public:
    PetUnEquipEquipmentLogic(Ref<EquipmentCollectData> item, Ref<PetCollectData> pet)
        : item(std::move(item)), pet(std::move(pet)) {}
    void UnEquip() override;
    Ref<IItem> ItemSelect() const override { return item; }

private:
    Ref<EquipmentCollectData> item;
    Ref<PetCollectData> pet;
};

// ---- Many items at once

// A proposal of what to wear, with the stats that it would bring.
class IAutoEquipEquipmentParameter : public Object {
public:
    virtual Ref<config::EntityAbilities> EntityAbilitiesBefore() const = 0;
    virtual Ref<config::EntityAbilities> EntityAbilitiesAfter() const = 0;
    bool MakesStronger() const;  // in attack, defence or health, as they are shown
    virtual EquipmentTools::Promise PassesOver() const { return {}; }
    virtual Ref<PetCollectData> BringsPet() const { return {}; }
    virtual Ref<EquipmentCollectData> LeavesToPlayer() const { return {}; }  // an ancient that beats a worn one
    virtual void Equip() = 0;
};

// For each chosen piece that raises neither attack, defence nor health, what is worn in its place.
Equipments LeaveOutLosses(Equipments chosen, const Equipments& worn,
                          const std::function<Ref<config::EntityAbilities>(const Equipments&)>& statsIn);

// For the current hero. Ancients go into empty slots only; the pet may be none.
class AutoEquipEquipmentToCharacterParameter : public IAutoEquipEquipmentParameter {
public:
    AutoEquipEquipmentToCharacterParameter(Equipments equipments, Equipments ancients, Ref<PetCollectData> pet);
    Ref<config::EntityAbilities> EntityAbilitiesBefore() const override { return abilitiesBefore; }
    Ref<config::EntityAbilities> EntityAbilitiesAfter() const override { return abilitiesAfter; }
    EquipmentTools::Promise PassesOver() const override;
    Ref<PetCollectData> BringsPet() const override { return pet; }
    Ref<EquipmentCollectData> LeavesToPlayer() const override;
    void Equip() override;

    const Equipments equipments, ancients;
    const Ref<PetCollectData> pet;

private:
    Ref<config::EntityAbilities> abilitiesBefore, abilitiesAfter;
};

// The best gear, ancients and pet that the current hero owns; none if he has nothing to put on.
Ref<AutoEquipEquipmentToCharacterParameter> ProposeBestGear();

class IUnequipAllEquipmentParameter : public Object {
public:
    virtual void Execute() = 0;
};

}
