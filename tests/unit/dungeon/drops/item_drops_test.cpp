/*
 * Works out how much gear a run of each campaign dungeon leaves on average and holds it against
 * fixed targets. The monsters that may drop something are counted from the stored layout, then
 * combined with the dungeon's drop chance and cap into a mean and a chance of getting nothing.
 * Nodes of order 10 follow a rule of their own and skip that sum.
 */
#include "game/config/dungeon_config.h"
#include "game/config/items/drop_tables.h"
#include "game/config/monster_config.h"
#include "game/dungeon/drops/item_drops.h"
#include "game/dungeon/layout/inspectors.h"
#include "tests/unit/items/equipment/shipped_gear.h"
#include <cmath>

namespace dungeon {
namespace {

struct Drops : items::GearTables {
    // How many of the monsters that the layout brings.
    int MayLeaveSomething(const config::Dungeon& dungeon) const {
        auto layout = Assets::Load<GameObject>(dungeon.nodeSpawner)->Get<DungeonConfigInspector>();
        int count = 0;
        // Stage ids and layout stages are paired by position, so a layout with fewer stages than
        // the table throws at this lookup.
        for (std::size_t order = 0; int stageId : dungeon.stageIds) {
            auto stage = campaign->GetStageInfo(stageId);
            for (auto& challenge : layout->stages.at(order++)->challenges) {
                const config::MonsterId monster(challenge->mainTrigger->monsterId);
                if (DungeonEquipmentDropLogic::IsGoalMonster(*stage, monster))
                    count += challenge->mainTrigger->spawnCount;
            }
        }
        return count;
    }

    struct Outlook {
        double pieces = 0, nothing = 1;
    };
    // Takes the drops as independent. With 2 monsters, a chance of 0.5 and a cap of 1, nothing is
    // 0.25, exactly one 0.5 and two 0.25, so pieces is 0.75. The chance must be below 1, or the
    // step divides by zero.
    static Outlook OfOneRun(int monsters, const config::DungeonDrop& drops) {
        const double chance = drops.dropPercentage / 100;
        Outlook outlook{0, std::pow(1 - chance, monsters)};
        double exactly = outlook.nothing;  // the share of runs in which so many would drop
        for (int count = 1; count <= monsters; ++count) {
            exactly *= double(monsters - count + 1) / count * chance / (1 - chance);
            // Drops above the cap still happen in the odds but count as the cap.
            outlook.pieces += std::min(count, drops.maxDropCount) * exactly;
        }
        return outlook;
    }

    Ref<config::DungeonConfig> campaign = config::Dungeons();
};

TEST_F(Drops, EveryDungeonGivesAsMuchGearAsItPromises) {
    constexpr double usual = 1.6, promised = 2.4, tolerance = 0.1;
    constexpr int firstMap = 1, nodes = 10;
    auto table = config::GetConfig<config::JsonDungeonDropConfig>();
    for (int id : campaign->DungeonIds()) {
        SCOPED_TRACE(id);
        auto dungeon = campaign->GetDungeonInfo(id);
        const auto drops = table->FindDungeonDrop(id);
        const int monsters = MayLeaveSomething(*dungeon);
        if (dungeon->nodeOrder == nodes) {  // each champion on the way surely leaves a piece, and so does the boss
            EXPECT_EQ(drops->dropPercentage, 100);
            EXPECT_EQ(drops->maxDropCount, monsters);
            EXPECT_GE(monsters, 3);
            // Leaves before OfOneRun, which can't take a chance of 100 percent.
            continue;
        }
        const auto run = OfOneRun(monsters, *drops);
        const bool isFirstMap =
            dungeon->mapId == firstMap && dungeon->GetDifficulty() == config::ScenarioDifficulty::NORMAL;
        const bool isPromised = dungeon->GetNodeBonusRewardType() == config::NodeBonusRewardType::Equipment;
        // The first map on NORMAL is held to fewer than 5 empty runs in 100, and its mean is
        // checked only where equipment is promised.
        if (isFirstMap) EXPECT_LT(run.nothing, 0.05);
        if (isPromised) EXPECT_NEAR(run.pieces, promised, promised * tolerance);
        else if (!isFirstMap) EXPECT_NEAR(run.pieces, usual, usual * tolerance);
    }
}

}
}
