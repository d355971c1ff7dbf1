#pragma once
#include "game/records/item_info.h"

// What the pictures and names of items need of the tables of gear, runes, pets and crafting.
namespace items {

template <class Kind>
struct Chance {
    Kind kind;
    double percentage = 0;
};

// What a random card may become.
struct EquipmentCard {
    std::vector<Chance<EquipmentType>> types;
    std::vector<Chance<Rarity>> rarities;
    std::string localizeName;
};
struct RuneCard {
    std::vector<RuneType> types;
    std::vector<Chance<RuneRarity>> rarities;
    bool IsOre() const;
    bool IsFineOre() const;  // only the kinds that change tiers and skills
};
struct PetCard {
    std::vector<Chance<Rarity>> rarities;
    std::string localizeName;
};
std::optional<EquipmentCard> FindEquipmentCard(int id);
std::optional<RuneCard> FindRuneCard(int id);
std::optional<PetCard> FindPetCard(int id);

struct ItemLook {
    std::string icon, localizeName;
};
ItemLook LookOf(const EquipmentConfigId& equipment, int groupId, int subId);
ItemLook LookOf(const PetConfigId& pet);

Ref<CraftingMaterial> FindMaterial(int configId, int quantity);       // a new stack; none for an unknown row
Ref<CraftingMaterial> MaterialOf(const player_data::ItemInfo& item);  // its own, else by its row; raises without either

}
