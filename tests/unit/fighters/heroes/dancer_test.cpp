/*
 * Casts one hero's skills and judges them by the hits on placed foes, by projectile paths and by
 * whether she is drawn. CastWith prepares and starts a skill, Drill or Tick lets time pass, and
 * the checks then read the state of that moment, so the step counts belong to the timing of each
 * skill. A later cast within a test goes through Cast alone, since CastWith has already given her
 * the skill.
 */
#include "engine/render/model.h"
#include "game/battle/skills/projectiles/shots.h"
#include "tests/unit/fighters/heroes/hero_skills.h"

namespace battle {
namespace {

struct DancerSkills : HeroSkills {
    DancerSkills() : HeroSkills(2, "Dancer") {}

    bool IsSeen() const { return Character()->SceneObject()->GetBelow<Surface>(true)->Enabled(); }

    // Keeps one value for each hit, in the order of HitsOn, so a comparison with a list checks the
    // number and order of the blows as well as their values.
    template <class Read>
    static std::vector<float> OfEachHit(const Ref<Entity>& foe, Read read) {
        std::vector<float> values;
        for (auto& hit : HitsOn(foe)) values.push_back(read(*hit));
        return values;
    }
    static std::vector<float> KnockbackLevels(const Ref<Entity>& foe) {
        return OfEachHit(foe, [](DamageInfo& hit) { return hit.First<DefaultKnockBackInfo>()->knockbackLevel; });
    }
};

TEST_F(DancerSkills, TheLeapCarriesHerUnseenAndEachBlowBringsItsOwnKnockback) {
    CastWith(1002, {"Heron", "Prick"});
    auto foe = Foe(6);
    Tick(25);
    EXPECT_FALSE(IsSeen());
    EXPECT_NEAR(Character()->Position().x, 4.2f, 0.5f);
    Drill(35);
    EXPECT_TRUE(IsSeen());
    EXPECT_EQ(KnockbackLevels(foe), (std::vector<float>{1, 3}));
}

TEST_F(DancerSkills, ALeapShowsHerAgainHoweverItEnds) {
    auto skill = CastWith(1002, {"Heron", "Prick"});
    Drill(15);
    ASSERT_FALSE(IsSeen());
    // CastWith gives whichever skill it loads this id, so the interrupt and the recast name it
    // rather than 1002.
    Character()->InterruptSkill("1_1_1001");
    EXPECT_TRUE(IsSeen());

    skill = Cast("1_1_1001");
    Drill(15);
    ASSERT_FALSE(IsSeen());
    // Here the leap ends through the loss of its projectile instead of an interrupt, and she must
    // become visible all the same.
    skill->LiveProjectiles().at(0)->Destroy();
    Drill(70);
    EXPECT_TRUE(skill->HasEnded());
    EXPECT_TRUE(IsSeen());
}

TEST_F(DancerSkills, NeedlesPointTheWayTheyFallToEitherSide) {
    auto skill = CastWith(1005, {"Needle", "Prick"});
    for (float side : {1.0f, -1.0f}) {
        while (skill->LiveProjectiles().empty()) Drill(1);
        auto needle = engine::Cast<Shot>(skill->LiveProjectiles().front());
        const GameObject& model = *needle->GetGameObject();
        const Vector2 tip = model.World().Direction({-1, 0, 0});  // effects are drawn facing left
        // The factor turns both sides into one check: facing left, a tip at -0.9 times -1 is
        // positive.
        EXPECT_GT(tip.x * side, 0);
        EXPECT_NEAR(Angle(tip, needle->Velocity()), 0, 0.1f);

        // She must turn before the recast for the next needle to fall to the other side.
        Character()->InterruptSkill("1_1_1001");
        Character()->SetFacingDirectionToLeft();
        skill = Cast("1_1_1001");
    }
}

TEST_F(DancerSkills, TheHawkThrowsUpThenDownThenAway) {
    CastWith(1006, {});
    auto foe = Foe(1);
    Drill(50);
    EXPECT_EQ(OfEachHit(foe, [](DamageInfo& hit) { return hit.First<DefaultKnockdownInfo>()->height; }),
              (std::vector<float>{2, 0.1f, 1.2f}));
}

TEST_F(DancerSkills, ACrescentTurnsAtHalfItsTimeAndEndsWhereItBegan) {
    auto skill = CastWith(1007, {"Crescent", "Moonset"});
    while (skill->LiveProjectiles().empty()) Drill(1);
    const auto moon = skill->LiveProjectiles().front();
    std::vector<float> distances;
    // One distance is stored before each step, so the size of the list is the lifetime in steps
    // and an index is a moment within it: 110 samples with the largest near index 55 mean a turn
    // at half time.
    for (; !moon->IsDestroyed(); Drill(1)) distances.push_back(std::abs(moon->Position().x));
    EXPECT_NEAR(distances.size(), 110, 2);
    EXPECT_NEAR(std::ranges::max_element(distances) - distances.begin(), 55, 2);
    EXPECT_LT(distances.back(), 0.5f);
}

TEST_F(DancerSkills, EveryWaveOfEchoesStrikesTheSixNearest) {
    CastWith(1008, {"Echo", "EchoLeaps"});
    std::vector<Ref<Entity>> foes;
    // Listed by growing distance to either side, so the last, at -6.9, is the seventh nearest and
    // must stay unhit.
    for (float x : {0.0f, 2.2f, -2.3f, 4.4f, -4.6f, 6.6f, -6.9f}) foes.push_back(Foe(x));
    Drill(225);
    EXPECT_TRUE(HitsOn(foes.back()).empty());
    foes.pop_back();
    for (auto& foe : foes) EXPECT_EQ(HitsOn(foe).size(), 8u);
}

}
}
