/*
 * An inventory is filled by hand to test how equipment, runes and pets hang together: sockets use
 * up runes, pets refer to equipment by id, and removal has to undo both. Further cases cover the
 * merging of stats, the numbering of skills and the seeds that each kind of random roll draws from
 * its own sequence.
 */
#include "game/records/items/crafting_data.h"
#include "game/records/items/inventory.h"
#include <gtest/gtest.h>

using namespace items;

static Ref<EquipmentCollectData> Add(InventoryData& bag, int sockets = 0) {
    // The socket count is set before the item enters the bag. The default of none is enough for
    // cases that only need an id to be taken.
    auto rolled = Make<EquipmentConfigId>();
    rolled->runeSlotCount = sockets;
    return bag.AddNewEquipment(rolled);
}

TEST(Inventory, WhatIsRemovedFreesItsIdItsRunesAndThePetsSlot) {
    auto bag = Make<InventoryData>();
    Add(*bag);
    auto sword = Add(*bag, 2);
    Add(*bag);
    bag->AddRune(RuneType::OFFENSE, RuneRarity::RARE, 2);
    for (int slot : {0, 1}) bag->EquipRuneSlotOfEquipment(*sword, slot, RuneType::OFFENSE, RuneRarity::RARE);
    auto pet = bag->AddNewPet(Make<PetConfigId>());
    // The pet holds only the sword's id, 2. If the slot were not cleared on removal, the next item
    // to receive that id would appear to be worn by the pet.
    pet->petEquippedEquipmentData.EquipEquipment(EquipmentType::WEAPON, sword->collectID);
    EXPECT_EQ(bag->GetRuneCount(RuneType::OFFENSE, RuneRarity::RARE), 0);

    bag->RemoveEquipment(sword);
    EXPECT_EQ(bag->GetRuneCount(RuneType::OFFENSE, RuneRarity::RARE), 2);
    EXPECT_FALSE(bag->FindPetWearing(2));
    EXPECT_FALSE(bag->GetEquipmentCollectData(2));
    // The freed 2 is given out again before the count goes on after 3, so the item after that gets
    // 4.
    EXPECT_EQ(Add(*bag)->configId->collectId, 2);
    EXPECT_EQ(Add(*bag)->collectID, 4);
}

TEST(Inventory, ASocketThatIsRefusedChangesNothing) {
    auto bag = Make<InventoryData>();
    auto sword = Add(*bag, 2);
    bag->AddRune(RuneType::TACTIC, RuneRarity::MAGIC, 1);
    bag->EquipRuneSlotOfEquipment(*sword, 0, RuneType::TACTIC, RuneRarity::MAGIC);
    auto refusal = [&](int slot, RuneType type) {
        try {
            bag->EquipRuneSlotOfEquipment(*sword, slot, type, RuneRarity::MAGIC);
        } catch (const Error& error) {
            return error.Message();
        }
        return std::string();
    };
    EXPECT_EQ(refusal(2, RuneType::TACTIC), "Equipment does not have rune slot of index '2'");
    EXPECT_EQ(refusal(0, RuneType::TACTIC), "Rune slot of index '0' is not empty, cannot equip other rune");
    // The only TACTIC rune sits in socket 0, which leaves a known kind with a count of zero.
    // DEFENSE was never added and is reported as not found instead.
    EXPECT_EQ(refusal(1, RuneType::TACTIC), "Insufficient rune of type 'TACTIC' rarity 'MAGIC'");
    EXPECT_EQ(refusal(1, RuneType::DEFENSE), "Not found rune of type 'DEFENSE' rarity 'MAGIC'");
    EXPECT_THROW(bag->ReplaceRuneSlotOfEquipment(*sword, 0, RuneType::DEFENSE, RuneRarity::MAGIC), Error);

    // The count is now full, so the rune in the sword cannot be returned without overflow. Removal
    // must fail before it changes anything, leaving the sword in the bag and its rune in the
    // socket.
    bag->AddRune(RuneType::TACTIC, RuneRarity::MAGIC, INT32_MAX);
    EXPECT_THROW(bag->RemoveEquipment(sword), Error);
    EXPECT_EQ(bag->TotalEquipmentCount(), 1);
    EXPECT_EQ(sword->FindNotEmptyRuneSlots().size(), 1u);
}

TEST(Equipment, StatsAreMergedAndSkillsCountFromTheFirst) {
    using enum StatType;
    // Bonuses of the same type are added up: 5 + 3 attack and 2 + 4 defence, listed ahead of the
    // single HP bonus although that was given first.
    auto item = Make<EquipmentConfigId>()->FakeData(
        EquipmentType::RING, EquipmentTier::TWO, Rarity::RARE, {},
        {{1, BONUS_HP}, {5, BONUS_ATK}, {3, BONUS_ATK}, {2, BONUS_DEF}, {4, BONUS_DEF}});
    EXPECT_TRUE(item->ToString().ends_with("BONUS_ATK 8; BONUS_DEF 6; BONUS_HP 1")) << item->ToString();
    for (auto id : {"1_1_1001", "1_1_1002", "1_1_1003"}) item->AddActiveSkill(id, 1);
    // Positions count from 1 here, so 2 changes the element at index 1.
    EXPECT_TRUE(item->AdjustActiveSkillLevel(2, 5));
    EXPECT_FALSE(item->AdjustActiveSkillLevel(3, 5));
    EXPECT_EQ(item->activeSkills.at(1).level, 5);
    EXPECT_FALSE(item->GetActiveSkillInfo());
    item->SetAncientSkillId(7003);
    EXPECT_EQ(item->GetAllAncientSkillInfos().at(0).skillId, "0_0_7003");
    EXPECT_EQ(item->GetAllAncientSkillInfos().at(0).lv, 2);
}

TEST(SeedStreams, EachKeyCountsOnFromTheHerosBirth) {
    SeedStream stream{.timeCreateCharacter = 1000};
    const auto sword = CraftRandomSeedKey(EquipmentType::WEAPON, Rarity::LEGENDARY);
    // A key's first seed is the birth time plus an offset that depends on the key, here 1000 +
    // 120.
    EXPECT_EQ(stream.GetRandomSeed(sword), 1120);
    EXPECT_EQ(stream.GetRandomSeed(ReforgeRandomSeedKey(12, RuneType::REFORGE_TIER)), 1754);
    EXPECT_EQ(stream.GetRandomSeed(SalvageItemRandomSeedKey(*Make<PetCollectData>(Make<PetConfigId>(), 7))), 1270);
    EXPECT_EQ(stream.GetRandomSeed(ShopTreasureRandomSeedKey("WEAPON", 1, 10)), 1250);
    // The draws for other keys in between have not moved this one: it goes on from 1120 to 1121,
    // and the next two values are already stored.
    EXPECT_EQ(stream.GetRandomSeed(sword), 1121);
    EXPECT_EQ(stream.randomSeeds.At("WEAPON_LEGENDARY"), (std::vector{1122, 1123}));
    EXPECT_TRUE(stream.randomSeeds.Contains("REFORGE_TIER_12") && stream.randomSeeds.Contains("PET_7"));
}
