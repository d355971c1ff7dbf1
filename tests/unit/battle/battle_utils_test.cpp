/*
 * Checks how seeded draws are numbered, which positions drop to the ground, and how a pet's rank
 * splits into rarity and tier.
 */
#include "game/battle/battle_utils.h"
#include "game/battle/terms/pet_rank.h"
#include "tests/unit/battle/arena.h"

namespace battle {
namespace {

struct BattleTools : Arena {};

TEST_F(BattleTools, ADrawDependsOnTheSeedAndItsNumberAlone) {
    BattleUtils::InitRandomSeed(40);
    BattleUtils::InsideUnitSphere();
    gameRandom.Value();
    // A fresh generator seeded with 40 + 2 gives the same value, so the state of gameRandom plays
    // no part.
    EXPECT_EQ(BattleUtils::RandomRange(0.0f, 1.0f), Random(42).Value());
}

TEST_F(BattleTools, OnlyPlacesOverTheGroundFallOntoIt) {
    EXPECT_EQ(BattleUtils::ClampPositionToGround({5, 7, 1}), Vector3(5, 0, 1));
    // The ground ends at x = 100, so nothing lies below 500 and the height stays 7.
    EXPECT_EQ(BattleUtils::ClampPositionToGround({500, 7, 1}), Vector3(500, 7, 1));
}

TEST(PetRanks, AreThreeTiersOfEachRarity) {
    // Ranks count from one: (3 - 1) / 3 is 0 with remainder 2, the first rarity's third tier, and
    // rank 4 begins the next rarity.
    EXPECT_EQ(PetRankConverter(3).ShowRarity(), items::Rarity::DAMAGED);
    EXPECT_EQ(PetRankConverter(3).ShowTier(), items::EquipmentTier::THREE);
    EXPECT_EQ(PetRankConverter(4).ShowRarity(), items::Rarity::COMMON);
    EXPECT_EQ(PetRankConverter(4).ShowTier(), items::EquipmentTier::ONE);
    EXPECT_THROW(PetRankConverter(0), Error);
}

}
}
