/*
 * Casts ancient equipment skills from the shipped assets on a hero and checks their effect on his
 * stats, his health and the foes' hits, partly against the numbers in the config tables. Bear
 * builds the hero and sets the id that Cast and Promised then use, so it has to run before them.
 * Tick moves the whole battle, while Drill moves just the hero's character, so hits wait in the
 * foes' lists until a test reads them.
 */
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/config/items/ancient_formulas.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {
namespace {

// The shipped skills with the shipped numbers of the first tier, but without sounds and most effects.
struct AncientSkills : DrillGround {
    ~AncientSkills() override { Assets::Forget(); }

    // Edits a clone, so the new animation name and the dropped frames stay out of the loaded
    // asset. 7001 is read from Skills/Equipments/Ancients/7001/7001_1.
    static Ref<SkillConfig> Shipped(int number) {
        auto holder = Assets::Load<GameObject>(fmt::format("Skills/Equipments/Ancients/{0}/{0}_1", number));
        auto config = holder->Get<ActiveSkillEventFrameConfig>()->skillConfigs.front()->Clone();
        config->animationName = "Attack1";
        std::erase_if(config->eventFrameConfigs, [](auto& frame) {
            return frame->eventType != EventType::Buff && frame->eventType != EventType::Damage;
        });
        return config;
    }

    // 1_1_1001 strikes, 1_1_1002 doesn't.
    void Bear(int number) {
        id = fmt::format("0_0_{}", number);
        auto blow = NewSkill("1_1_1"), active = Shipped(7006), aid = NewSkill("1_1_1002");
        // HeroWith removes the hero's own skill of the same id, so the shipped 7006 takes the
        // place of 1_1_1001. NewSkill adds no frames for the numbers 1 and 1002, so those two have
        // nothing to strike with.
        active->skillStatsId = "1_1_1001";
        blow->skillClassName = active->skillClassName = aid->skillClassName = "DefaultMeleeSkill";
        HeroWith({Shipped(number), blow, active, aid});
    }

    // As its description says it, at the first level.
    float Promised(config::SkillExtraStatType type) const {
        using namespace items::AncientUtils;
        auto row = GetActiveSkillStat(items::SkillConfigId(id).skillId, 1);
        for (auto& stat : GetAncientSkillExtraStats(*row, 1))
            if (stat.Type == type) return float(stat.Value);
        // A skill without this stat promises 0.
        return 0;
    }

    std::string id;
};
using enum config::SkillExtraStatType;

TEST_F(AncientSkills, TheWarDrumRaisesAttackAndGuard) {
    Bear(7001);
    const float guard = health->CurDamageReduction();
    Cast(id);
    Tick(25);
    EXPECT_GT(AttackShare(), 1.05f);
    EXPECT_GT(health->CurDamageReduction(), guard + 0.05f);
}

TEST_F(AncientSkills, TheSandGlassShortensARunningWait) {
    Bear(7010);
    auto wait = Character()->GetSkillCastingRequirement("1_1_1002");
    // Cast straight on the character, because DrillGround::Cast would first swap the requirement
    // whose remaining time is measured here.
    Character()->CastSkill("1_1_1002");
    Drill(60);
    const float before = wait->GetRemaining();
    // More than 4 s must be left, so that a cut of 3 s can show in full.
    ASSERT_GT(before, 4);
    Cast(id);
    Drill(25);
    // The 25 steps take about 0.5 s themselves, so a drop of more than 3 s has to come from the
    // sand glass.
    EXPECT_LT(wait->GetRemaining(), before - 3);
}

TEST_F(AncientSkills, TheTeaBowlHealsWhatItPromisesUnlessAWoundSpillsIt) {
    Bear(7004);
    // Each call starts again from half health and returns the share of the maximum that was
    // gained. A wound after 400 steps comes when the healing is done and costs nothing; one after
    // 50 steps leaves half of the promise.
    auto healedShare = [&](int stepsUntilWound) {
        SetHealth(0.5f);
        Cast(id);
        Tick(stepsUntilWound);
        Character()->OnTakingDamage(1);
        Tick(400);
        return health->CurHealth() / health->MaxHealth() - 0.5f;
    };
    EXPECT_NEAR(healedShare(400), Promised(hpRecover), 0.005f);
    EXPECT_NEAR(healedShare(50), Promised(hpRecover) / 2, 0.005f);
}

TEST_F(AncientSkills, OnlyASkillThatStrikesBurnsTheGoldWick) {
    Bear(7003);
    const float plain = attack->CurSkillDamage();
    Cast(id);
    Tick(40);
    for (const char* other : {"1_1_1", "1_1_1002"}) {
        Cast(other);
        Tick(50);
        EXPECT_GT(attack->CurSkillDamage(), plain);
    }
    Cast("1_1_1001");
    // No step runs after the cast, so the bonus has to be gone as soon as the striking skill has
    // started.
    EXPECT_FLOAT_EQ(attack->CurSkillDamage(), plain);

    // A bonus from another source must outlast the strike, which may use up the wick's own and no
    // more.
    Character()->AddModifier(Make<SkillDamageModifier>(SkillDamageBuff{{5}, 0.2f}, fighter));
    Cast("1_1_1001");
    EXPECT_GT(attack->CurSkillDamage(), plain);
}

struct Volleys : AncientSkills, testing::WithParamInterface<int> {};

TEST_P(Volleys, ShareWhatStrengthensTheNextSkill) {
    Preload({"Effects/Ancient/Carp", "Effects/Ancient/Splash", "Effects/Ancient/Crane", "Effects/Ancient/Unfold"});
    Bear(GetParam());
    // Large enough to drown the skill's own damage. If each of three shots carried all of it, the
    // sum would be about 3,000,000; shared out, it stays near 1,000,000.
    constexpr float added = 1'000'000;
    attack->SetCurSkillDamage(added);
    auto foe = Foe(4);
    Cast(id);
    Drill(200);
    float sum = 0;
    for (auto& hit : HitsOn(foe)) sum += hit->damage;
    EXPECT_GT(sum, 0.4f * added);  // a shot may miss
    EXPECT_LT(sum, 1.1f * added);
}
INSTANTIATE_TEST_SUITE_P(Ancients, Volleys, testing::Values(7009, 7012));

TEST_F(AncientSkills, TheWhetstoneAddsToPlainBlowsAloneAndNotAfterADeath) {
    Bear(7002);
    auto foe = Foe(2);
    auto victim = foe->GetComponent<SkillComponent>()->character;
    // No step follows in this test, so the skill stays active and the hits pile up in the list
    // until it is interrupted.
    Cast(id);
    Character()->OnHitTarget(victim, DamageSource::Skill);
    EXPECT_TRUE(HitsOn(foe).empty());
    Character()->OnHitTarget(victim, DamageSource::BasicAttack);
    ASSERT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_FLOAT_EQ(HitsOn(foe)[0]->damage, attack->CurAttackDamage() * Promised(additionalDmg));

    victim->AddModifier(Make<ImmuneModifier>(ImmuneBuff{{9}, false, true}, foe));
    Character()->OnHitTarget(victim, DamageSource::BasicAttack);
    // The extra blow still arrives at an immune target, but carries the immunity with it.
    EXPECT_EQ(HitsOn(foe).at(1)->targetImmuneTypes, std::vector{ImmuneType::Magical});

    // Interrupting all ongoing skills plays the part of the death; the next plain blow then adds
    // no third hit.
    Character()->InterruptOngoingSkills();
    Character()->OnHitTarget(victim, DamageSource::BasicAttack);
    EXPECT_EQ(HitsOn(foe).size(), 2u);
}

TEST_F(AncientSkills, TheRocketBurstsWhereItEndsThoughItsMasterHasTurned) {
    Preload({"Effects/Ancient/Rocket", "Effects/Ancient/Fireworks"});
    Bear(7000);
    auto ahead = Foe(8), behind = Foe(-8);
    auto skill = Cast(id);
    Drill(14);
    // Placed by hand at x = 6, short of the foe at 8, so the burst has to reach on from the
    // rocket's own place and direction, although the hero now faces left.
    skill->LiveProjectiles().at(0)->SetPosition({6, 1});
    Character()->SetFacingDirectionToLeft();
    Drill(40);
    EXPECT_FALSE(HitsOn(ahead).empty());
    EXPECT_TRUE(HitsOn(behind).empty());
}

TEST_F(AncientSkills, TheRedThreadGivesAllBackWhenItIsTiedAnewAndWhenItEnds) {
    Preload({"Effects/Ancient/Needle", "Effects/Ancient/Unfold"});
    Bear(7005);
    auto first = Foe(4), second = Foe(-3);
    // The parameter is generic, so the compiler needs the word template to read GetComponent as
    // one.
    auto attackOf = [](auto& foe) { return foe->template GetComponent<AttackComponent>()->CurAttackDamage(); };
    const float whole = attackOf(first);
    auto skill = Cast(id);
    Drill(14);
    auto needle = skill->LiveProjectiles().at(0);
    Drill(70);
    // What the hero gains the foe loses: with a promise of 0.1, he would stand at 1.2 and the foe
    // at 0.8 of the usual attack.
    const float stolen = 2 * Promised(attackBonus);
    EXPECT_NEAR(AttackShare(), 1 + stolen, 0.001f);
    EXPECT_NEAR(attackOf(first), whole * (1 - stolen), 0.001f);

    // Reports a hit on the second foe by hand, which ties the thread anew without a second throw.
    // The first foe must then have his whole attack back.
    skill->OnProjectileHitTargetsForFirstTime(needle, {second->GetComponent<SkillComponent>()->character});
    Drill(50);
    EXPECT_NEAR(attackOf(first), whole, 0.001f);
    EXPECT_LT(attackOf(second), whole);
    Drill(400);
    EXPECT_NEAR(attackOf(second), whole, 0.001f);
    EXPECT_NEAR(AttackShare(), 1, 0.001f);
}

}
}
