/*
 * Checks the buffs a player chooses during a challenge by attaching them to a real fighter and
 * reading his stats. Choose turns a type and its powers into a modifier, adds it and lets one tick
 * pass. Expected values are computed from the stats read before the first choice.
 */
#include "game/lobby/challenge/challenge_buffs.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "tests/unit/fighters/fighters.h"

namespace live {
namespace {

struct ChallengeBuffs : battle::Fighters {
    ChallengeBuffs() {
        Hero();
        health = fighter->GetComponent<battle::HealthComponent>();
        attack = fighter->GetComponent<battle::AttackComponent>();
    }

    // The meaning of `power` depends on the type: one number for ATTACK, a gain and a price for a
    // bargain such as SACRIFICE. The tick lets the modifier take effect before stats are read.
    void Choose(const char* type, std::vector<double> power) {
        DailyChallengeConfig::Buff buff;
        buff.type = type;
        buff.power = std::move(power);
        Character()->AddModifier(DailyChallengeBuffGenerator::Generator(buff, fighter));
        Tick();
    }

    Ref<battle::HealthComponent> health;
    Ref<battle::AttackComponent> attack;
};

TEST_F(ChallengeBuffs, ChosenTwiceTheyCountTwiceAndStay) {
    const float base = attack->originalAttackDamage, defence = health->originalDef;
    for (int time = 0; time < 2; ++time) Choose("ATTACK", {0.1});
    Choose("DEFENSE", {0.5});
    // Twice 0.1 adds up to 1.2; multiplying would give 1.21, which the tolerance of 0.1 percent
    // rejects.
    EXPECT_NEAR(attack->CurAttackDamage(), base * 1.2f, base * 0.001f);
    EXPECT_NEAR(health->CurDef(), defence * 1.5f, defence * 0.001f);
}

TEST_F(ChallengeBuffs, ABargainTakesWhatItSays) {
    const float base = attack->originalAttackDamage, most = health->originalMaxHealth;
    const float reduction = health->CurDamageReduction(), heal = attack->CurHpPerHit();
    Choose("BERSERK", {0.2, 0.3});
    EXPECT_NEAR(attack->CurAttackDamage(), base * 1.2f, base * 0.001f);
    // The loss is a share of what the fighter doesn't already block: with a reduction of 0.2 it
    // would be 0.8 * 0.3 = 0.24.
    EXPECT_NEAR(health->CurDamageReduction(), reduction - (1 - health->originalDamageReduction) * 0.3f, 0.001f);
    Choose("BLOODLUST", {40, 0});
    EXPECT_EQ(attack->CurHpPerHit(), heal + 40);
    Choose("SACRIFICE", {0.3, 0.25});
    // BERSERK's 0.2 and SACRIFICE's 0.3 are both taken from the base, giving 1.5 and not 1.2 * 1.3
    // = 1.56.
    EXPECT_NEAR(attack->CurAttackDamage(), base * 1.5f, base * 0.001f);
    EXPECT_NEAR(health->MaxHealth(), most * 0.75f, most * 0.001f);
    // Current health must come down together with the maximum.
    EXPECT_LE(health->CurHealth(), health->MaxHealth());
}

TEST(ChallengeBuffIcon, CountsFromTheSecondOn) {
    using config::BuffType;
    ChallengeModifierVisualInfo icon(BuffType::SACRIFICE, "candle");
    EXPECT_EQ(icon.Type(), battle::ModifierVisualType::ChallengeSacrifice);
    EXPECT_EQ(icon.Text(), "");
    // A new icon already stands for one buff and shows no number, so one more stack makes it "x2".
    icon.AddStack(1);
    EXPECT_EQ(icon.Text(), "x2");
}

}
}
