/*
 * Checks how a dungeon layout, built from scene nodes, turns into the config that a run reads. The
 * first tests build a small scene, have the layout collect its children and look at the result,
 * either directly or mixed with a table row. The others read stored layouts, and the last goes
 * through each dungeon of the table. Spawners must be in place before FetchDataFromChildNodes,
 * since it is the step that gathers them into challenges.
 */
#include "engine/core/text.h"
#include "engine/scene/assets.h"
#include "game/app/localization.h"
#include "game/config/monster_config.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "tests/unit/items/equipment/shipped_gear.h"
#include "tests/unit/stage.h"
#include <set>

namespace dungeon {
namespace {

struct Layouts : Stage {
    Ref<GameObject> Node(const char* name, Vector3 place = {}, const Ref<GameObject>& parent = {}) {
        auto node = GameObject::New(name, parent ? parent : layout->gameObject);
        node->SetPosition(place);
        return node;
    }

    // Hangs under stage0 unless a parent is given, and its node carries the monster id as name,
    // which the grouping test uses to find it.
    Ref<TriggerComponent> Spawner(const char* monsterId, int wave, const Ref<GameObject>& parent = {}) {
        auto spawner = Node(monsterId, {12.5f, -1, 0}, parent ? parent : stage)->Add<TriggerComponent>();
        spawner->wave = wave;
        spawner->mainTriggerInspector->triggerName = TriggerName::SpawnOverTime;
        spawner->mainTriggerInspector->monsterId = monsterId;
        return spawner;
    }

    // Writes the first stage's challenges in order as monster and wave, such as A2C1.
    std::string Collected() {
        std::string text;
        for (auto& challenge : layout->stages.at(0)->challenges)
            text += challenge->mainTrigger->monsterId + ToText(challenge->wave);
        return text;
    }

    Ref<Configs::DungeonConfig> Mixed(std::vector<int> stageIds = {1}) {
        auto info = Make<config::Dungeon>();
        info->stageIds = stageIds;
        auto row = Make<config::Stage>();
        row->goals = {"KillEnemyOfSpecificId.2_1_5.3", "KillAllEnemy2", "KillAllEnemies"};
        row->ProcessGoals();
        // Collects only now, so that each spawner a test added before the call is included.
        layout->FetchDataFromChildNodes();
        return Make<MixDungeonConfigAdapter>(Make<ArenaConfigToRawDungeonConfigAdapter>(info, row), layout);
    }

    Ref<RaidConfigInspector> layout = GameObject::New("Layout")->Add<RaidConfigInspector>();
    // Must be declared after layout: members are built in this order, and Node hangs things under
    // layout's object.
    Ref<GameObject> stage = Node("stage0", {}, Node("SpawnPos"));
};

TEST_F(Layouts, TableAndSceneBecomeNamedPartsWithTheirCookies) {
    auto first = Spawner("3_1_10", 2);
    first->mainTriggerInspector->spawnInterval = 1.5f;
    first->mainTriggerInspector->spawnCount = 4;
    first->mainTriggerInspector->xAxisAmplitude = 2;
    first->mainTriggerInspector->xAxisDensity = 3;
    Spawner("1_1_5", -1);
    Spawner("3_1_10", 0);
    Spawner("", 2)->mainTriggerInspector->triggerName = TriggerName::WaitForSeconds;
    layout->gates = {Make<GateInspector>()};
    layout->gates[0]->location = Node("Gate", {40.25f, 2, 0});

    auto config = Mixed();
    // Mixed gives its dungeon no id, yet asking for 15 answers with it.
    auto only = config->GetDungeonById(15)->StageList().at(0);
    EXPECT_EQ(only->WaveCount(), 2);
    // After the monster id and a 1 come interval 1.5, count 4, place 12.5 and -1, then amplitude 2
    // and density 3.
    EXPECT_EQ(Join(only->ChallengeList()[0]->MainTrigger()->CookiesList(), " "), "3_1_10 1 1.5 4 12.5 -1 2 3");
    EXPECT_THROW(only->ChallengeList()[0]->StartTrigger()->CookiesList(), Error);
    EXPECT_EQ(config->GetGateById(0)->CookiesList(), (Cookies{"40.25", "2"}));
    EXPECT_THROW(config->GetGateById(1), Error);
    // Two spawners of 3_1_10 give one entry, in order of first appearance, and the waiting trigger
    // without a monster gives none.
    EXPECT_EQ(config->FindMonsterIdsSpawnInDungeon(0), (std::vector<config::MonsterId>{{3, 1, 10}, {1, 1, 5}}));

    auto goals = only->GoalList();
    EXPECT_EQ(goals[0]->CookiesList(), (Cookies{"2_1_5", "3"}));
    // The closing digit moves behind the word Goal, while a goal of unknown name throws on the
    // next line.
    EXPECT_EQ(goals[1]->ClassName(), "Assets.Scripts.Vorn.Dungeon.Stages.Goals.KillAllEnemyGoal2");
    EXPECT_THROW(goals[2]->ClassName(), Error);
    // The table row names two stages but the scene holds one.
    EXPECT_THROW(Mixed({1, 2})->GetDungeonById(0), Error);
}

TEST_F(Layouts, SpawnersAreGroupedSwappedAndCollected) {
    auto group = Node("wave1", {}, stage);
    Spawner("A", 2);
    Spawner("B", 1)->gameObject->SetActive(false);
    Spawner("C", 1);
    layout->FetchDataFromChildNodes();
    // B is switched off and stays out. Without grouping the order is that of the scene, whatever
    // the waves.
    EXPECT_EQ(Collected(), "A2C1");

    layout->groupStageSpawnerByWave = true;
    layout->FetchDataFromChildNodes();
    EXPECT_EQ(Collected(), "C1A2");
    // Grouping makes a node for wave 2 and reuses the existing one for wave 1. Even the inactive B
    // is moved there.
    EXPECT_TRUE(stage->Find("Wave2/A") && group->Find("B") && group->Get<WaveNameChangeDetector>());

    // It takes two changes to make a swap: waves 1 and 2 trade their spawners, so C1A2 becomes
    // A1C2. The 7 and 8 leave no trace, and the remembered wave goes back to -1.
    layout->OnWaveChanged(7, 1);
    layout->OnWaveChanged(8, 2);
    EXPECT_EQ(Collected(), "A1C2");
    EXPECT_TRUE(group->Find("A"));
    EXPECT_EQ(layout->waveToSwap1, -1);

    // A stage node must carry its number in its name.
    stage->name = "first";
    EXPECT_THROW(layout->FetchDataFromChildNodes(), Error);
}

TEST_F(Layouts, ARaidDealsEachPlaceOnceInEachRound) {
    layout->heroPosition = Node("Hero", {1, 0, 0});
    layout->CompanionSpawnPositions = {Node("A", {2, 0, 0}), Node("B", {3, 0, 0})};
    for (int round = 0; round < 2; ++round) {
        // Three draws fill a set of three only if no place repeats, and the second round shows
        // that dealing starts over.
        std::set<float> dealt;
        for (int i = 0; i < 3; ++i) dealt.insert(layout->GetSpawnPosition().x);
        EXPECT_EQ(dealt, (std::set<float>{1, 2, 3}));
    }
}

TEST_F(Layouts, TheFormMeasuresFromTheGateAndAWaveWatchesItsFirstGroup) {
    auto stored = Assets::Load<GameObject>("MapConfig/Map1/Dungeon/Node2")->Get<DungeonConfigInspector>();
    EXPECT_EQ(stored->dungeonId, 1);
    float gate = stored->FindGateInspectorById(1)->location->Position().x;
    EXPECT_GT(stored->FindStageActivatorInspectorById(1)->location->Position().x, gate);
    auto& ambush = stored->stages.at(1)->challenges;
    float ahead = ambush.at(0)->mainTrigger->spawnLocation->Position().x;
    float behind = ambush.at(1)->mainTrigger->spawnLocation->Position().x;
    EXPECT_TRUE(gate < behind && behind < ahead);
    // The second group's start trigger sits where the first group spawns, not at its own place.
    EXPECT_EQ(ambush[1]->startTrigger->spawnLocation->Position().x, ahead);
    EXPECT_EQ(ambush[1]->mainTrigger->monsterId, "1004_1_2");
}

struct ShippedLayouts : items::GearTables {};

TEST_F(ShippedLayouts, GiveEachDifficultyItsOwnStagesAndMonsters) {
    const auto table = config::Dungeons();
    const auto monsters = config::GetConfig<config::MonsterConfig>();
    for (int id : table->DungeonIds()) {
        SCOPED_TRACE(id);
        auto dungeon = table->GetDungeonInfo(id);
        // Without a slash rfind gives npos, and adding 1 wraps to 0, which keeps the whole path.
        const std::string layout = dungeon->nodeSpawner.substr(dungeon->nodeSpawner.rfind('/') + 1);
        // A layout whose name has an underscore needs a text of its own. For map 1, node 2 and a
        // layout Node2_HARD the term is NODE_DESC_1_2_HARD.
        if (const auto own = layout.find('_'); own != layout.npos)
            EXPECT_TRUE(app::Localization::HasTerm(
                fmt::format("NODE_DESC_{}_{}{}", dungeon->mapId, dungeon->nodeOrder, layout.substr(own))))
                << "the map doesn't say who waits there";
        auto stored = Assets::Load<GameObject>(dungeon->nodeSpawner)->Get<DungeonConfigInspector>();
        MixDungeonConfigAdapter config(Make<DungeonConfigToRawDungeonConfigAdapter>(table), stored);
        for (int stage : dungeon->stageIds) EXPECT_NO_THROW(config.GetStageById(stage));
        // Every monster found in the layout needs a stats row for its level at this dungeon's
        // difficulty, or it could not be given any.
        for (const auto& monster : config.FindMonsterIdsSpawnInDungeon(id))
            EXPECT_TRUE(
                monsters->FindHeroBasicStats(monster.GroupId, monster.SubId, monster.Level, dungeon->GetDifficulty()))
                << monster.RawValue;
    }
}

}
}
