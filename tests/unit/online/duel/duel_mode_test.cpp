/*
 * Checks the rules of an arena duel: how the tier scales both fighters, how the terrain follows
 * the season, what loses the battle and where its random seed goes. Mode() builds the mode and
 * makes it current, and the fighters created afterwards take their strength from it. The seed
 * travels through a static data object that the fixture registers as a service and reads back.
 */
#include "game/online/duel/duel_mode.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/online/arena/arena_state.h"
#include "tests/unit/fighters/fighters.h"
#include <set>

namespace online {
namespace {

struct Duel : battle::Fighters {
    // Members are initialised before this body runs, so handedOver exists here although it is
    // declared last.
    Duel() { app::Service::Set<DuelArenaStaticData>(handedOver); }
    ~Duel() override { app::Service::Unset<DuelArenaStaticData>(); }

    Ref<ArenaModeLogic> Mode(ArenaTier tier, const Ref<ArenaReplayData>& replay = {}) {
        // Both sides get the same hero, so any difference between them comes from the tier.
        auto duel = Make<ArenaModeParameter>(HeroArgs()->MainCharacterData, HeroArgs()->MainCharacterData, tier);
        auto mode = Make<ArenaModeLogic>(replay ? duel->Replay(replay, false) : duel);
        SetMode(mode);
        return mode;
    }
    struct Strength {
        float health, attack;
    };
    // The values are copied before the fighter is deleted, and the tick lets the deletion take
    // effect before the next one is created.
    Strength Measure(const Ref<battle::Entity>& fighter) {
        const Strength strength{fighter->GetComponent<battle::HealthComponent>()->CurHealth(),
                                fighter->GetComponent<battle::AttackComponent>()->CurAttackDamage()};
        fighter->Delete();
        Tick();
        return strength;
    }

    Ref<DuelArenaStaticData> handedOver = Make<DuelArenaStaticData>();
};

TEST_F(Duel, TheTierOfTheOpponentScalesBothFighters) {
    // The yardstick is taken before any mode is set. If it reads 1000 health and a scaled fighter
    // 1200, the multiplier has to be 1.2.
    const Strength usual = Measure(templates->CreateMainCharacter(HeroArgs()));
    for (auto tier : {ArenaTier::BRONZE, ArenaTier::CHAMPION}) {
        Mode(tier);
        const Strength own = Measure(templates->CreateArenaCharacter(HeroArgs()));
        const Strength opponent = Measure(templates->CreateArenaEnemy(HeroArgs()));
        const auto scale = ArenaUtilities::GetArenaConfig()->GetArenaScalePowerByTierInfo(tier);
        EXPECT_NEAR(own.health / usual.health, scale.hpMultiplier, 0.01);
        EXPECT_NEAR(own.attack / usual.attack, scale.attackMultiplier, 0.01);
        EXPECT_NEAR(opponent.health / usual.health, scale.opponentHpMultiplier, 0.01);
        EXPECT_NEAR(opponent.attack / usual.attack, scale.opponentAttackMultiplier, 0.01);
    }
}

TEST_F(Duel, EverySeasonHangsUpItsBanner) {
    auto season = Make<ArenaCurrentSeasonDataManager>();
    app::Service::Set<ArenaCurrentSeasonDataManager>(season);
    const ArenaEnvironmentAssetsPath paths({}, {});
    std::set<std::string> fields;
    // The counts run past four full cycles, so each wrap is crossed. With a cycle of 3 they would
    // go from 0 to 13 and the set would still have to end with three paths.
    for (int count = 0; count <= 4 * ArenaUtilities::CYCLE + 1; ++count) {
        season->SetSeasonInfo(0, 1, count);
        EXPECT_TRUE(Assets::Exists(paths.TerrainPath())) << count;
        fields.insert(paths.TerrainPath());
    }
    EXPECT_EQ(fields.size(), std::size_t(ArenaUtilities::CYCLE));
    app::Service::Unset<ArenaCurrentSeasonDataManager>();
}

TEST_F(Duel, ItIsLostByDeathOrTimeAndAReplayTakesUpItsSeed) {
    auto mode = Mode(ArenaTier::GOLD);
    const int seconds = int(ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig().battleTime);
    // The time limit is part of the condition's text: 90 seconds would give "CountdownTimer_90".
    EXPECT_EQ(mode->GetStageInfo(7)->losingConditions,
              (std::vector<std::string>{"HeroDead", "CountdownTimer_" + std::to_string(seconds)}));

    // In a live duel the seed goes from BattleUtils into the shared data. In a replay the recorded
    // 12 replaces the 41 in both places.
    battle::BattleUtils::InitRandomSeed(41);
    mode->OnStartLoadScene();
    EXPECT_EQ(handedOver->battleRandomSeed, 41);
    auto replay = Make<ArenaReplayData>();
    replay->randomSeed = 12;
    Mode(ArenaTier::GOLD, replay)->OnStartLoadScene();
    EXPECT_EQ(battle::BattleUtils::randomSeed, 12);
    EXPECT_EQ(handedOver->battleRandomSeed, 12);
}

}
}
