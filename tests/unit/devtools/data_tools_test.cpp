/*
 * Tries the developer tools on live game data: a change of class that must not cost the hero his
 * gear's rank, stars and unlocking on the world map, a tally of sampled drops, and a text field
 * that sets a boss's health. The first two act on the hero of the NewHero fixture, the tally needs
 * no fixture, and the boss stands in a battle arena.
 */
#include "game/battle/damage/health_component.h"
#include "game/devtools/data/data_tools.h"
#include "game/devtools/data/drop_sampling.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/records/items/inventory.h"
#include "tests/unit/battle/arena.h"
#include "tests/unit/new_hero.h"

using namespace devtools;
using namespace items;

struct DataTools : NewHero {};

TEST_F(DataTools, AHeroOfAnotherClassKeepsTheRankOfHisGear) {
    auto item = Make<EquipmentConfigId>()->FakeData(EquipmentType::WEAPON, EquipmentTier::TWO, Rarity::RARE);
    item->runeSlotCount = 2;
    // The weapon has to be in the inventory first, because equipping goes by the collectID it gets
    // there.
    const int id = hero->inventoryData->AddNewEquipment(item)->collectID;
    hero->_characterEquippedEquipmentData->EquipEquipment(EquipmentType::WEAPON, id);

    ChangeCharacterGroup(hero).Act(3);
    auto weapon = EquipmentTools::GetEquipmentEquippedInSlot(*hero, EquipmentType::WEAPON);
    // The config is exchanged while the owned item keeps its collectID, so whatever refers to the
    // item by that id still finds it.
    EXPECT_NE(weapon->configId, item);
    EXPECT_EQ(weapon->collectID, id);
    EXPECT_EQ(weapon->Tier(), EquipmentTier::TWO);
    EXPECT_EQ(weapon->Rarity(), Rarity::RARE);
    EXPECT_EQ(weapon->configId->runeSlotCount, 2);
    // A group that can't be taken is reported by an exception and not passed over in silence.
    EXPECT_THROW(ChangeCharacterGroup(hero).Act(6), std::exception);
}

TEST_F(DataTools, NodesAreOpenedAndStarred) {
    using lobby::NodeStatus;
    WorldMapTest test;
    test.star = NodeStatus::TWO_STAR;
    test.nodeId = 3;
    test.SetStarToNode();
    test.UnlockAllNode();
    // Node 3 got its stars before everything was unlocked, and unlocking must not lower it to
    // UNLOCKED.
    EXPECT_EQ(hero->worldMapData->GetNodeProgress(3)->status, NodeStatus::TWO_STAR);
    EXPECT_EQ(hero->worldMapData->GetNodeProgress(5)->status, NodeStatus::UNLOCKED);
    // A nodeId of -7 must do no harm to the single call, and the call for all nodes goes by star
    // alone.
    test.nodeId = -7;
    test.SetStarToNode();
    test.SetStarToAllNode();
    EXPECT_EQ(hero->worldMapData->GetNodeProgress(5)->status, NodeStatus::TWO_STAR);
}

TEST(DropSampling, CountsWhatIsDrawn) {
    DropSampling::Report report;
    auto axe = Make<EquipmentConfigId>()->FakeData(EquipmentType::WEAPON, EquipmentTier::ONE, Rarity::COMMON);
    axe->AddActiveSkill("1_1_1003", 2);
    axe->Stats = {{1, StatType::BONUS_ATK}, {2, StatType::BONUS_ATK}, {3, StatType::BONUS_HP}};
    auto ring = Make<EquipmentConfigId>()->FakeData(EquipmentType::RING, EquipmentTier::TWO, Rarity::COMMON);
    report.Record(true, *axe);
    report.Record(true, *ring);
    // With false nothing has dropped, so the ring passed here isn't counted and dropCount stays 2.
    report.Record(false, *ring);
    EXPECT_EQ(report.dropCount, 2);
    EXPECT_EQ(report.countByRarity["COMMON"], 2);
    EXPECT_EQ(report.withActiveSkill["COMMON"], 1);
    EXPECT_EQ(report.countBySkillLevel["1_1_1003"]["2"], 1);
    EXPECT_EQ(report.countBySkillId[""], 1);
    // Each stat line counts by itself, so the axe alone gives 2.
    EXPECT_EQ(report.countByStatType["BONUS_ATK"], 2);
}

struct BossTools : battle::Arena {};

TEST_F(BossTools, TheBossGetsTheTypedShareOfHisHealth) {
    auto input = Copy(Assets::Load<GameObject>("GUIPrefabs/Dungeon/TestBossHp"))->GetBelow<TextInput>();
    input->onSubmit("50");  // nobody is there yet
    auto health = Dummy({.tag = battle::BattleUtils::BOSS_TAG})->GetComponent<battle::HealthComponent>();
    // The rows share one boss and build on each other: "half" is no number and leaves the 500 of
    // the row before, 150 percent is capped at 1000, and -10 ends at 0.
    for (auto [typed, left] : {std::pair("50", 500.0f), {"half", 500}, {"150", 1000}, {"-10", 0}}) {
        input->onSubmit(typed);
        EXPECT_EQ(health->CurHealth(), left) << typed;
    }
}
