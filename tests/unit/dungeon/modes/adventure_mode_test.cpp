/*
 * Checks the rules that adventure mode adds to a battle: how a node's scale changes monster stats,
 * which folder holds its battlefield, and which boost items count in which mode. Stats and nodes
 * come from the real config tables, while the game state is made fresh for each test and
 * registered as a service before the test body runs.
 */
#include "game/dungeon/modes/adventure_mode.h"
#include "game/app/game_static_data.h"
#include "game/config/monster_config.h"
#include "game/doors/boost_items.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "tests/unit/items/equipment/shipped_gear.h"

namespace dungeon {
namespace {

using battle::BattleMode;
using config::ScenarioDifficulty;
using items::BoostItemType;

struct AdventureMode : items::GearTables {
    AdventureMode() { app::Service::Set<app::GameStaticData>(state); }
    Ref<app::GameStaticData> state = Make<app::GameStaticData>();
    Ref<config::DungeonConfig> campaign = config::Dungeons();
};

TEST_F(AdventureMode, ANodesScaleRaisesMobsOnceAndSparesBosses) {
    auto table = config::GetConfig<config::MonsterConfig>();
    for (auto [groupId, factor] : {std::pair{1001, 1.5}, std::pair{1100, 1.0}}) {
        auto row = table->FindHeroBasicStats(groupId, 1, 5, ScenarioDifficulty::HARD);
        double hp = row->HP, atk = row->Atk, def = row->Def;
        auto monster = CampaignMonsterData(groupId, 1, 5, ScenarioDifficulty::HARD, 1.5);
        // Stats are asked for twice, here and on the next line. A scale applied each time would
        // give 2.25 instead of 1.5.
        monster->GetTotalStats();
        auto stats = monster->GetHeroLevelStats();
        EXPECT_DOUBLE_EQ(stats->HP, hp * factor);
        EXPECT_DOUBLE_EQ(stats->Atk, atk * factor);
        EXPECT_DOUBLE_EQ(stats->Def, def * factor);
        EXPECT_EQ(stats->aiTag, row->aiTag);
        // The table's row is shared, so scaling must work on a copy and leave it as it was.
        EXPECT_EQ(row->HP, hp);
    }
}

TEST_F(AdventureMode, TheFolderOfABattlefieldGoesByModeAndMap) {
    auto node = Make<config::Dungeon>();
    node->mapId = 3;
    node->terrainId = "Lair";
    AdventureBattleEnvironmentAssetsPath paths(node);
    EXPECT_EQ(paths.TerrainPath(), "MapConfig/Map3/Terrain/Lair");
    // The map id is still 3, so the mode takes precedence over it. A mode that has no folder
    // throws.
    node->mode = "TUTORIAL";
    EXPECT_EQ(paths.TerrainPath(), "MapConfig/Tutorial/Terrain/Lair");
    node->mode = "TOWER";
    EXPECT_THROW(paths.TerrainPath(), Error);
}

TEST_F(AdventureMode, EachDungeonHasItsPlaceAndAViewOfIt) {
    // Pictures may be absent from a working copy, and then there is nothing to compare.
    if (!Assets::Exists("Pictures/Title")) GTEST_SKIP() << "the resources have not been made";
    for (auto& [id, node] : campaign->dungeons) {
        EXPECT_TRUE(Assets::Exists(AdventureBattleEnvironmentAssetsPath(node).TerrainPath())) << id;
        EXPECT_TRUE(Assets::Exists(fmt::format("Pictures/Places/Map{}/{}", node->mapId, node->terrainId))) << id;
    }
}

TEST_F(AdventureMode, EachModeAllowsItsOwnBoostItems) {
    auto used = [](BattleMode mode) {
        std::string marks;
        // The mark at each position belongs to the type of that number, so the first one is the
        // potion's.
        for (int type = 0; type < 5; ++type) marks += IsUsedBoostItem(BoostItemType(type), mode) ? 'x' : '-';
        return marks;
    };
    // All five are switched on, so a dash below comes from the mode and not from the switch.
    for (int type = 0; type < 5; ++type) SetUseBoostItem(BoostItemType(type), true);
    EXPECT_EQ(used(BattleMode::Adventure), "xxxx-");
    EXPECT_EQ(used(BattleMode::BloodyTower), "x----");
    EXPECT_EQ(used(BattleMode::DailyChallenge), "x--x-");
    EXPECT_EQ(used(BattleMode::Arena), "-----");

    SetUseBoostItem(BoostItemType::HpPotion, false);
    EXPECT_EQ(used(BattleMode::BloodyTower), "-----");
    // The potion is still switched off here. In a raid the first mark follows the difficulty of
    // the node held by the state: given on HARD, refused on HELL.
    for (auto [difficulty, marks] :
         {std::pair{ScenarioDifficulty::HARD, "x----"}, {ScenarioDifficulty::HELL, "-----"}}) {
        auto node = campaign->GetDungeonInfo(1, 1, difficulty);
        state->SetBattleModeLogic(Make<AdventureModeLogic>(node, nullptr));
        EXPECT_EQ(used(BattleMode::RaidBoss), marks);
    }

    SetUseBoostItem(BoostItemType::HpPotion, true);
    SetUseBoostItem(BoostItemType::AutoTicket, false);
}

}
}
