/*
 * Checks what a run is worth at its end: its grade, its experience, its goals and the mimic that
 * may turn up on the way. The fixture sets the mode and the hero before it makes the run, and
 * tests then feed kills, damage and time into the run's managers and read the totals. Begin throws
 * the old run away, so cases in one test don't add up.
 */
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/stages/mimic_logic.h"
#include "game/dungeon/stages/spawned_monsters.h"
#include "tests/unit/fighters/fighters.h"

namespace dungeon {
namespace {

using battle::SpawnSource;

// A node of two stages with five monsters each, worth 1000 experience and meant to take a minute.
struct Statistics : battle::Fighters {
    Statistics() {
        auto campaign = config::Dungeons();
        node = campaign->GetDungeonInfo(1, 1, config::ScenarioDifficulty::NORMAL);
        // The first stage stands in both places, so the one goal list set below serves both.
        node->stageIds = {node->stageIds[0], node->stageIds[0]};
        node->maxExp = 1000;
        node->averageTime = 60;
        stage = campaign->GetStageInfo(node->stageIds[0]);
        stage->goals = {"KillAllEnemy.5"};
        auto fighter = HeroArgs(1);
        SetMode(Make<AdventureModeLogic>(node, fighter->MainCharacterData));
        hero = Hero(fighter);
        Begin();
    }

    void Begin() {
        run = Make<DungeonDataManager>();
        // With 100 as the maximum, damage points read as percent.
        run->SetMaxHp(100);
    }
    void Kill(int count, int groupId = 1001, SpawnSource source = SpawnSource::Dungeon_System) {
        for (int i = 0; i < count; ++i) {
            auto args = MonsterArgs(groupId);
            args->SpawnSource = source;
            auto monster = templates->CreateNormalMob(args);
            // The component's flag has to agree with the source, as a monster called by a skill is
            // marked in both places.
            monster->GetComponent<battle::SkillComponent>()->isSpawnByOther = source == SpawnSource::Skill;
            // A death is reported to goals and to the kill count separately, and leaving one out
            // would skew half of the result.
            run->GetDungeonObjectiveManager()->DamageCalculationSystemOnEntityDeathEvent(monster);
            run->GetDungeonMonsterKilledManager()->DamageCalculationSystemOnEntityDeathEvent(monster);
        }
    }
    void PlayStage(int kills) {
        run->GetDungeonObjectiveManager()->UpdateListGoal(stage->goals);
        Kill(kills);
    }
    std::pair<int, int> Exp() {
        std::pair<int, int> exp;
        run->CalculateExp(exp.first, exp.second);
        return exp;
    }

    Ref<config::Dungeon> node;
    Ref<config::Stage> stage;
    Ref<battle::Entity> hero;
    Ref<DungeonDataManager> run;
};

TEST_F(Statistics, WoundsAndLatenessCostTheGrade) {
    struct Case {
        float damage, seconds;
        int grade;
    };
    // Against an average of 60 seconds, a grade is lost at 70 and another at 110. Damage of 50
    // costs nothing, while 51 drops the grade straight to 1.
    for (Case c : {Case{0, 69, 3}, {0, 70, 2}, {0, 109, 2}, {0, 110, 1}, {50, 0, 3}, {51, 0, 1}}) {
        Begin();
        run->GetDungeonDamageTakenData()->OnEntityBeDealDamage(hero->Id, c.damage);
        run->Update(c.seconds);
        EXPECT_EQ(run->GetStar(), c.grade) << c.damage << " damage in " << c.seconds << " s";
    }
}

TEST_F(Statistics, ExperienceComesFromGoalsKillsAndGrade) {
    PlayStage(5);
    Kill(3, 1001, SpawnSource::Skill);
    // The parts make 675 of the node's 1000 after one of its two stages.
    EXPECT_NEAR(Exp().first, 200 + 325 + 150, 1);
    // Monsters called by a skill are in this count: 5 and 3 make 8.
    EXPECT_EQ(run->GetDungeonMonsterKilledManager()->GetListMonsterKilled(), 8);

    PlayStage(7);
    run->AddBonusExpGained(0.5f);
    run->SetDoubleExp();
    // Two kills too many don't lift the base above 1000. The extra 1500 is 500 for the bonus of
    // 0.5 plus 1000 for the doubling, so the two add up rather than multiply.
    EXPECT_EQ(Exp(), std::pair(1000, 1500));
}

TEST_F(Statistics, NothingIsDividedByZero) {
    stage->goals = {};
    // No goals and no health leave zero as the divisor of both shares, and each must then come out
    // as 0.
    run->SetMaxHp(0);
    run->GetDungeonDamageTakenData()->OnEntityBeDealDamage(hero->Id, 10);
    EXPECT_EQ(run->CalculateDungeonDamageTakenToPoint(), 0);
    EXPECT_EQ(Exp().first, 0);
}

TEST_F(Statistics, AGoalCountsOnlyItsOwnMonsters) {
    // The id in the goal includes the level, so it is taken from the same arguments that Kill
    // uses.
    int level = MonsterArgs(1002)->heroData->level;
    auto goals = run->GetDungeonObjectiveManager();
    goals->UpdateListGoal({fmt::format("KillEnemyOfSpecificId.1002_1_{}.2", level), "KillSpecificTypeOfEnemy.Boss.1"});
    Kill(2);
    Kill(1, 1002);
    Kill(1, 1002, SpawnSource::Skill);
    // Two are needed, and the one called by a skill doesn't count.
    EXPECT_EQ(goals->GetNumOfObjectiveCompleted(), 0);
    Kill(3, 1002);
    // The boss goal stays open however many of the others fall.
    EXPECT_EQ(goals->GetNumOfObjectiveCompleted(), 1);
}

TEST(StarRules, EarnedOnesComeFirst) {
    StarRuleList rules = {Make<ClearWithinTimeStarRule>(60.0f, 60.0f), Make<DamageTakenStarRule>(0.5f, 0.5f), nullptr,
                          Make<CompleteAllObjectiveStarRule>()};
    auto result = Make<DungeonWinParameter>(rules);
    // Half the damage still earns its star, but a time equal to the limit does not. The null rule
    // is dropped, and of the two earned the later one leads.
    EXPECT_EQ(result->star, 2);
    EXPECT_EQ(result->StarRules, (StarRuleList{rules[3], rules[1], rules[0]}));
}

TEST_F(Statistics, OneMimicComesSixSecondsIntoAStageButNotToTheBoss) {
    node->mimic = {"id=1001_1_3", "rate=1"};
    node->ParseMimicValue();
    node->nodeOrder = 10;
    auto stages = Make<Dungeon>();
    auto spawn = Make<SpawnMonsterSignal>();
    std::vector<MobSpawnInfo> asked;
    // Only records the request: no monster is made and the callback stays uncalled.
    spawn->Add([&](MobSpawnInfo info, Callback<Ref<battle::Entity>>) { asked.push_back(info); });
    auto view = Make<battle::CameraComponent>();
    view->camera = camera;
    auto mimic = Make<MimicLogic>(node, Make<SpawnedMonsterList>(stages), spawn, view);
    // Stage 2 is the last of a node of order 10. Being refused here must not use up the single
    // mimic, which stage 1 still gets below.
    EXPECT_FALSE(mimic->DecideMimicAppearance(2, StageCycle::Start));
    EXPECT_FALSE(mimic->DecideMimicAppearance(1, StageCycle::Clear));

    stages->ListenToStageCycle({mimic, &MimicLogic::OnStageCycle});
    stages->NotifyStageCycle(1, StageCycle::Start);
    Run(5.9);
    EXPECT_TRUE(asked.empty());
    // Brings the time to 6.2 seconds, just past the delay.
    Run(0.3);
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].spawnSource, SpawnSource::MimicSystem);
    EXPECT_EQ(asked[0].position.x, 15);
    EXPECT_FALSE(mimic->DecideMimicAppearance(1, StageCycle::Start));
}

}
}
