/*
 * Exercises the weapon passives in a small fight between one hero and one foe. Wield loads a
 * passive, gives it round numbers and casts it; a test then brings about the occasion, such as a
 * hit, low health or a cast, lets steps pass and reads the attack or defence share or the hits on
 * the foe. Fifty drill steps make one second, so a duration of 1 is over after 51 steps. With the
 * usual numbers a bonus shows as 1.5, a second stack as 2 and a penalty as 0.75.
 */
#include "engine/scene/scenes.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/status/character_events.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {
namespace {

// The shipped passives, with numbers of the test's own.
struct WeaponPassives : DrillGround {
    // Works on a clone, so the test's numbers do not reach the loaded asset. The returned
    // reference points into the passive the hero is using, which lets a test change a number after
    // the cast.
    WeaponPassiveSkillConfig& Wield(const std::string& name) {
        auto holder = Assets::Load<GameObject>("Skills/Equipments/1_1/" + name);
        auto passive = holder->Get<PassiveSkillEventFrameConfig>()->skillConfigs.at(0)->Clone();
        // The hero also gets a combo skill and an active one built from the same blow, so a test
        // can tell which kind of cast a passive answers to.
        auto blow = NewSkill("1_1_1");
        blow->skillClassName = "DefaultMeleeSkill";
        blow->eventFrameConfigs = {Make<EventFrameConfig>()};
        blow->OnAfterDeserialize();
        auto active = blow->Clone();
        active->skillStatsId = "1_1_1001";
        HeroWith({blow, active}, {passive});
        foe = Foe(2);
        Run(2);

        WeaponPassiveSkillConfig& numbers = *passive->modifierConfigs.at(0)->GetPassiveSkillConfig();
        numbers.successRate = numbers.duration = numbers.duration2 = numbers.cooldown = 1;
        numbers.scalePower = 0.5f;
        numbers.scalePower2 = -0.25f;
        numbers.hpThreshold = 0.3f;
        numbers.stack = 2;
        // The numbers are in place before the passive is cast; the tick lets it begin.
        skill = Cast(passive->skillStatsId);
        Tick();
        return numbers;
    }
    Ref<battle::Character> Opponent() const { return foe->GetComponent<SkillComponent>()->character; }
    void Suffer(DamageType type) {
        health->ReceiveDamage(Make<DamageInfo>(DamageSource::BasicAttack, type, foe, fighter, 100));
        Tick(3);
    }
    // Counts on the foe starting with 1000 health.
    float FoeLoss() const { return 1000 - foe->GetComponent<HealthComponent>()->CurHealth(); }
    float DefShare() const { return health->CurDef() / health->originalDef; }
    // Interrupts the ongoing skills and leaves his health as it is.
    void Die() { Character()->InterruptOngoingSkills(); }

    Ref<Skill> skill;
    Ref<Entity> foe;
};

constexpr float tiny = 1e-4f;

// Hits come 40 steps apart with a duration of 50. After the second round the first stack is 80
// steps old and still counts, so each hit renews the whole pile. The third hit stays at 2 because
// the limit is two stacks. At 51 steps after the last hit both are gone together.
TEST_F(WeaponPassives, StacksRenewTheirTimeAndEndTogether) {
    Wield("InnateFighter");
    for (float expected : {1.5f, 2.0f, 2.0f}) {
        Character()->OnHitTarget(Opponent(), DamageSource::Skill);
        Drill(40);
        EXPECT_NEAR(AttackShare(), expected, tiny);
    }
    Drill(11);
    EXPECT_NEAR(AttackShare(), 1, tiny);
}

TEST_F(WeaponPassives, AnInterruptTakesTheBonusBackAndNoNewOneComes) {
    Wield("Endurance");
    Character()->OnBeHit(Opponent(), false);
    EXPECT_NEAR(DefShare(), 1.5f, tiny);
    Die();
    Character()->OnBeHit(Opponent(), false);
    EXPECT_NEAR(DefShare(), 1, tiny);
}

// The threshold is 0.3, so 0.29 gives the bonus and 0.31 takes it away. Unlike AllIn it works
// again when health drops a second time.
TEST_F(WeaponPassives, ALastStandGivesWhatItSays) {
    Wield("LastStand");
    for (auto [share, expected] : {std::pair{0.29f, 1.5f}, {0.31f, 1.0f}, {0.1f, 1.5f}}) {
        SetHealth(share);
        Drill(2);
        EXPECT_NEAR(AttackShare(), expected, tiny);
    }
    Die();
    EXPECT_NEAR(AttackShare(), 1, tiny);
}

// Each full tenth of health lost is worth one stack of 0.5. At 0.79 two tenths are gone, giving
// 2.0; at 0.5 there would be five, but the limit of two holds. Healing to 0.85 leaves one stack,
// and full health none.
TEST_F(WeaponPassives, RageFollowsTheHealthLost) {
    Wield("Rage").hpThreshold = 0.1f;
    for (auto [share, expected] : {std::pair{0.95f, 1.0f}, {0.79f, 2.0f}, {0.5f, 2.0f}, {0.85f, 1.5f}, {1.0f, 1.0f}}) {
        SetHealth(share);
        Drill(1);
        EXPECT_NEAR(AttackShare(), expected, tiny) << share;
    }
}

TEST_F(WeaponPassives, AllInGoesUpThenDownAndOnlyOnce) {
    Wield("AllIn");
    SetHealth(0.2f);
    // Shifts the readings to the middle of each second, away from the moments of change. They fall
    // at steps 25, 75, 125 and 175: bonus, penalty, then twice nothing, although his health is
    // still low.
    Drill(25);
    for (float expected : {1.5f, 0.75f, 1.0f, 1.0f}) {
        EXPECT_NEAR(AttackShare(), expected, tiny);
        EXPECT_NEAR(DefShare(), expected, tiny);
        Drill(50);
    }
}

// The first potion comes on the very step his health is low, and 110 more steps bring two more,
// one per second. At half health none is drunk, and falling low again brings one at once.
TEST_F(WeaponPassives, AutoHealDrinksAtOnceAndThenEverySecond) {
    Wield("AutoHeal");
    int potions = 0;
    DungeonService::Signals()->Get<UseHpPotionSignal>()->Add([&](int count) { potions += count; });
    for (auto [share, steps, expected] : {std::tuple{0.2f, 1, 1}, {0.2f, 110, 3}, {0.5f, 110, 3}, {0.2f, 1, 4}}) {
        SetHealth(share);
        Drill(steps);
        EXPECT_EQ(potions, expected);
    }
}

// A plain hit and six heals, made with his own skill crit chance at 1, must not raise the damage
// reduction; critical hits from the foe must. Two of those overlap, and after both have run out
// the reduction is back at its usual value.
TEST_F(WeaponPassives, OverlappingHardMusclesLeaveNothing) {
    Wield("HardMuscle").cooldown = 0;
    float usual = health->CurDamageReduction();
    Suffer(DamageType::Physical);
    attack->SetCurSkillCritChance(1);
    for (int heal = 0; heal < 6; ++heal) health->ReceiveDamage(DamageInfo::Heal(fighter, 1));
    Tick(3);
    EXPECT_EQ(health->CurDamageReduction(), usual);
    foe->GetComponent<AttackComponent>()->SetCurCritChance(1);
    Suffer(DamageType::Physical);
    Suffer(DamageType::Physical);
    EXPECT_GT(health->CurDamageReduction(), usual);
    Drill(51);
    EXPECT_NEAR(health->CurDamageReduction(), usual, tiny);
}

TEST_F(WeaponPassives, ReflectionMindsItsCooldownAndEndsWithItsSkill) {
    Wield("ReflectAttack");
    Suffer(DamageType::Pure);
    float once = FoeLoss();
    EXPECT_NEAR(once, 50, 15);
    Suffer(DamageType::Pure);
    // Waits until the cooldown of 1 is over. Without it the last hit would go unanswered because
    // of the cooldown, and the interrupt would prove nothing.
    Run(1.1);
    Character()->InterruptSkill("1_1_511");
    Suffer(DamageType::Pure);
    EXPECT_EQ(FoeLoss(), once);
}

// The second hit falls within the cooldown and adds no blast, but it still has to raise the draw
// count by one. Checking the cooldown before the draw would change that count.
TEST_F(WeaponPassives, ABlastwaveOnCooldownStillDraws) {
    Wield("Blastwave");
    Character()->OnBeHit(Opponent(), false);
    int draws = BattleUtils::count;
    Character()->OnBeHit(Opponent(), false);
    EXPECT_EQ(BattleUtils::count - draws, 1);
    ASSERT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_FLOAT_EQ(HitsOn(foe)[0]->damage, attack->CurAttackDamage() / 2);
    EXPECT_EQ(HitsOn(foe)[0]->All<DefaultKnockBackInfo>().size(), 1u);
}

TEST_F(WeaponPassives, WeaknessIgnoresDefence) {
    Wield("Weakness");
    Character()->OnHitTarget(Opponent(), DamageSource::BasicAttack);
    EXPECT_TRUE(HitsOn(foe).at(0)->isIgnoreDef);
}

// The passive is castable until it has been triggered. Ending the interrupted skills clears the
// list of ongoing ones, but must not make it castable again.
TEST_F(WeaponPassives, WhatWorksOnceInARunIsSpentAlsoForWhoRisesAgain) {
    Wield("AllIn");
    EXPECT_TRUE(Character()->IsSkillCastable("1_1_515"));
    SetHealth(0.2f);
    Drill(1);
    Die();
    Character()->EndInterruptedSkills();
    EXPECT_TRUE(Character()->OngoingSkills().empty());
    EXPECT_FALSE(Character()->IsSkillCastable("1_1_515"));
}

TEST_F(WeaponPassives, TheShockwaveFollowsOnlyTheCombo) {
    Preload({"Effects/Passive/Shockwave", "Effects/Passive/ShockwaveEnd"});
    Wield("Shockwave");
    // The active skill comes first and must leave the foe without a hit, so the single hit counted
    // later can only come from the combo.
    Cast("1_1_1001");
    Drill(40);
    EXPECT_TRUE(HitsOn(foe).empty());
    Cast("1_1_1");
    Drill(40);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_TRUE(skill->LiveProjectiles().empty());
}

TEST_F(WeaponPassives, TheHunterWakesOnlyInARaidAndShowsHisTime) {
    struct Raid : dungeon::AdventureModeLogic {
        Raid() : AdventureModeLogic({}, {}) {}
        battle::BattleMode BattleMode() const override { return battle::BattleMode::RaidBoss; }
    };
    Wield("LegendaryHunter");
    EXPECT_EQ(AttackShare(), 1);
    // The passive cast outside a raid is ended first, since it has to be cast anew once the mode
    // has changed.
    Character()->InterruptSkill("1_1_518");
    auto icon = Make<SpecialModifierVisualInfo>(ModifierVisualType::LegendaryHunter);
    fighter->GetComponent<ModifierCacheComponent>()->AddSpecialModifierVisualInfo(icon);
    SetMode(Make<Raid>());
    Cast("1_1_518");
    // Half of the one-second duration passes, which is why the icon must show 0.5 remaining.
    Drill(25);
    EXPECT_NEAR(AttackShare(), 1.5f, tiny);
    EXPECT_NEAR(DefShare(), 0.75f, tiny);
    EXPECT_NEAR(icon->TimeRemaining(), 0.5f, tiny);
}

TEST_F(WeaponPassives, TheMagicArtShowsOnlyWhatItGivesBesideARelic) {
    Preload({"Effects/Passive/MagicArt"});
    auto& numbers = Wield("MagicArt");
    // Another skill damage bonus is present before the plain value is read, so the sums below show
    // only what the passive adds to it.
    Character()->AddModifier(Make<SkillDamageModifier>(SkillDamageBuff{{99}, 9}, fighter));
    const float plain = attack->CurSkillDamage();
    for (bool succeeds : {false, true, true}) {
        // The bool becomes a chance of 0 or 1. The third round succeeds while the second bonus is
        // still running, and the result must be one bonus, not two.
        numbers.successRate = succeeds;
        Cast("1_1_1001");
        Drill(3);
        const float given = succeeds ? attack->originalAttackDamage * numbers.scalePower : 0;
        EXPECT_NEAR(attack->CurSkillDamage(), plain + given, tiny);
        EXPECT_EQ(bool(Scenes::Find("MagicArt0")), succeeds);
    }
    Drill(int(numbers.duration * 50));
    EXPECT_NEAR(attack->CurSkillDamage(), plain, tiny);
}

struct BuffingPassives : WeaponPassives, testing::WithParamInterface<std::pair<const char*, ModifierType>> {};

// A physical hit and a combo cast must bring none of the four buffs. Then the fitting occasion
// follows: a magical hit, the end of a dash, or health at 0.2, which is below the threshold of
// 0.3.
TEST_P(BuffingPassives, BringTheirBuffOnlyAtTheirOwnOccasion) {
    auto [name, buff] = GetParam();
    Wield(name);
    Suffer(DamageType::Physical);
    Cast("1_1_1");
    Drill(3);
    EXPECT_FALSE(Character()->HasModifier(buff));

    if (buff == ModifierType::MagicDamageBlock) Suffer(DamageType::Magical);
    else if (buff == ModifierType::MovementSpeed) fighter->GetComponent<CharacterEventComponent>()->NotifyExitDash();
    else SetHealth(0.2f);
    Drill(3);
    EXPECT_TRUE(Character()->HasModifier(buff));
}

INSTANTIATE_TEST_SUITE_P(Shipped, BuffingPassives,
                         testing::Values(std::pair{"MagicBarrier", ModifierType::MagicDamageBlock},
                                         std::pair{"Mobility", ModifierType::MovementSpeed},
                                         std::pair{"LastHope", ModifierType::Immune},
                                         std::pair{"NaturalHealing", ModifierType::Hp}),
                         [](const auto& each) { return each.param.first; });

}
}
