/*
 * Checks the damage formula on bare numbers, then the limits of current stats and the filtering of
 * a hit's effects. GetFinalDamage works on a DamageData without entities, so a row names just the
 * values that matter to it, the bounds of the result and the number of random draws. Chances of 2
 * are beyond certain, which leaves a spread of about two percent as the main thing a seed can
 * change.
 */
#include "game/battle/hits/damage_utils.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/core/buffs.h"
#include "game/config/stat_block.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

using enum DamageType;
using DamageNumbers = Stage;

TEST_F(DamageNumbers, FormulasAndTheirDraws) {
    constexpr auto skill = DamageSource::Skill;
    struct Case {
        const char* name;
        DamageData data;
        float least, most;
        // A seed gives a fixed sequence, so one draw more or less would shift the rolls that come
        // after it.
        int draws;
    };
    // Magic resistance of 200 halves 1000 to between 490 and 510, then the barrier takes 100 flat:
    // 390 to 410. Defence of 2000 takes a fifth, and the most it can take is three quarters. Pure
    // damage passes defence, resistance and block, but not the base reduction. Raw 1 is raised to
    // between 2 and 6 with one more draw, while 2.5 is cut to 2 without it. A heal is negative,
    // loses its fraction and has no spread.
    const Case cases[] = {
        {"plain", {.rawDamage = 1000}, 980, 1020, 5},
        {"a skill isn't dodged", {.damageSource = skill, .rawDamage = 1000, .targetDodgeChance = 2}, 980, 1020, 4},
        {"defence", {.rawDamage = 1000, .targetDef = 2000}, 780, 820, 5},
        {"most defence", {.rawDamage = 1000, .targetDef = 99999}, 245, 255, 5},
        {"ignored defence", {.rawDamage = 1000, .isIgnoreDef = true, .targetDef = 2000}, 980, 1020, 5},
        {"resistance and barrier",
         {.damageType = Magical, .rawDamage = 1000, .targetMagicResist = 200, .targetMagicDamageBarrier = 100},
         390,
         410,
         4},
        {"pure",
         {.damageType = Pure,
          .rawDamage = 1000,
          .targetDef = 2000,
          .targetMagicResist = 200,
          .targetBaseDamageReduction = 0.5f,
          .targetBlockChance = 2,
          .targetDamageBlock = 500},
         490,
         510,
         4},
        {"crit", {.rawDamage = 1000, .critRate = 2, .critDamageMul = 2, .skillCritDamageMul = 9}, 1960, 2040, 5},
        {"skill crit",
         {.damageSource = skill, .rawDamage = 1000, .critDamageMul = 9, .skillCritRate = 2, .skillCritDamageMul = 3},
         2940,
         3060,
         4},
        {"duel", {.battleMode = BattleMode::Arena, .rawDamage = 1000, .pvpDamageBonus = 0.5f}, 1470, 1530, 5},
        {"no duel", {.rawDamage = 1000, .pvpDamageBonus = 0.5f}, 980, 1020, 5},
        {"scratch", {.rawDamage = 1}, 2, 6, 6},
        {"just above a scratch", {.rawDamage = 2.5f}, 2, 2, 5},
        {"nothing against nothing", {.rawDamage = 0}, 2, 6, 6},
        {"blocked whole", {.rawDamage = 10, .targetBlockChance = 2, .targetDamageBlock = 50}, 0, 0, 5},
        {"missed", {.rawDamage = 1000, .targetMissChance = 2}, 0, 0, 5},
        {"dodged", {.rawDamage = 1000, .targetDodgeChance = 2}, 0, 0, 5},
        {"immune", {.rawDamage = 1000, .immuneTypes = {ImmuneType::Physical}}, 0, 0, 5},
        {"immune to magic only", {.rawDamage = 1000, .immuneTypes = {ImmuneType::Magical}}, 980, 1020, 5},
        {"heal", {.rawDamage = 10.7f, .isHealer = true, .targetMissChance = 2}, -10, -10, 3},
    };
    for (const Case& c : cases) {
        for (int seed = 0; seed < 200; seed += 10) {
            SCOPED_TRACE(c.name);
            BattleUtils::InitRandomSeed(seed);
            BattleUtils::BeginBattle();
            DamageCalculateResult result = DamageUtils::GetFinalDamage(c.data);
            ASSERT_GE(result.damage, c.least);
            ASSERT_LE(result.damage, c.most);
            ASSERT_EQ(result.damage, std::trunc(result.damage));
            ASSERT_EQ(BattleUtils::count, c.draws);
            // A hit blocked down to zero still counts as dealt; a missed, dodged or immune one
            // doesn't.
            ASSERT_EQ(result.IsDamageDealtSuccessfully(), c.most != 0 || result.isBlock);
        }
    }
}

TEST_F(DamageNumbers, CurrentValuesKeepToFloorsAndCaps) {
    auto stats = Make<config::EntityAbilities>();
    stats->TransferData({.HP = 100, .Atk = 10, .CritChance = 0.25, .SkillCritChance = 0.75, .MagicResist = 50});
    auto caps = Make<config::StatsCap>();
    caps->critRate = 0.5;
    caps->magicResistance = 60;
    auto health = Make<HealthComponent>(true, stats, caps);
    auto attack = Make<AttackComponent>(stats, caps);

    // The maximum is lowered first, so that 70 meets a limit of 50, while the display keeps the
    // original 100.
    health->SetMaxHealth(50);
    health->SetCurHealth(70);
    health->SetCurDef(30);
    health->SetCurMagicResist(100);
    attack->SetCurAttackDamage(-5);
    EXPECT_EQ(health->CurHealth(), 50);
    EXPECT_EQ(health->MaxHpForDisplay(), 100);
    EXPECT_EQ(health->CurDef(), 0) << "a share of nothing";
    EXPECT_EQ(health->CurMagicResist(), 60);
    EXPECT_EQ(health->UncappedMagicResist(), 100);
    EXPECT_EQ(attack->CurAttackDamage(), 0);
    EXPECT_EQ(attack->CurCritChance(), 0.25);
    // The critRate cap of 0.5 holds for skills too; without caps, as in the next line, the 0.75
    // stays.
    EXPECT_EQ(attack->CurSkillCritChance(), 0.5);
    EXPECT_EQ(Make<AttackComponent>(stats)->CurSkillCritChance(), 0.75);

    auto lifeless = Make<HealthComponent>(true, Make<config::EntityAbilities>());
    // Empty stats still give a maximum of 1, yet the component doesn't count as alive.
    EXPECT_EQ(lifeless->MaxHealth(), 1);
    EXPECT_FALSE(lifeless->IsAlive());
}

TEST_F(DamageNumbers, ABlowKeepsItsOwnEffectAndThoseOnTheWhiteList) {
    auto hit = Make<DamageInfo>(DamageSource::Skill, Physical, nullptr, nullptr, 1);
    hit->Add(DefaultStunInfo{.duration = 1});
    hit->Add(BurnBuff{});
    hit->Add(DefaultStunInfo{.duration = 2});
    hit->Add(DefBuff{});
    // Index 2 is the second stun, counted from zero over the records in the order they were added.
    // The first stun goes although it has the same type, the burn goes too, and the white list
    // saves the defence buff.
    hit->KeepModifierAt(2, {ModifierType::Def});
    EXPECT_EQ(hit->First<DefaultStunInfo>()->duration, 2);
    EXPECT_FALSE(hit->First<BurnBuff>());
    EXPECT_TRUE(hit->First<DefBuff>());
}

}
}
