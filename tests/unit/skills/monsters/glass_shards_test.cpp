/*
 * Casts three skills from a form file and measures where their shards are after some drilling.
 * Learn has to come before Cast: it puts the effect in place, picks a skill from the form and
 * gives it to the hero under the id that the tests cast.
 */
#include "game/skills/core/projectile.h"
#include "tests/unit/skills/drill_ground.h"
#include "tests/unit/skills/form.h"

namespace skills {
namespace {

struct GlassShards : DrillGround {
    // These are indices into the form's skillConfigs, so they must keep its order.
    enum Exercise { Owl, Singer, Rain };

    ~GlassShards() override { Assets::Forget(); }

    void Learn(Exercise exercise) {
        Assets::Put("Fx/a", ".template.json", R"({"name": "a",
            "components": {"EffectGameObjectItem": {}, "ParticleAutoReturnToPool": {"timeToLive": 99}}})");
        auto drills = PutSkills("Shards", "tests/unit/skills/monsters/glass_shards.txt");
        // The id and animation are changed on a clone, which leaves the loaded template as it was.
        auto config = drills->Get<ActiveSkillEventFrameConfig>()->skillConfigs[exercise]->Clone();
        config->skillStatsId = "1_1_1";
        config->animationName = "Attack1";
        Preload({"Fx/a"});
        HeroWith({config});
    }
    Vector2 PlaceOf(const Ref<Skill>& skill, std::size_t shard) {
        return skill->LiveProjectiles().at(shard)->Position() - Character()->Position();
    }
};

TEST_F(GlassShards, EachHoversForItsOwnTimeAndAFourthNeverFlies) {
    Learn(Owl);
    auto skill = Cast("1_1_1");
    // How far a shard is from where it hovers, one behind the hero and four up.
    auto flown = [&](std::size_t shard) { return PlaceOf(skill, shard) - Vector2(-1, 4); };
    Drill(25);
    EXPECT_NEAR(flown(0).Length(), 1.5f, 0.15f);
    // From (-1, 4) to (5, 0) is (6, -4), a slope of -1.5.
    EXPECT_NEAR(flown(0).x / flown(0).y, 6.0f / -4, 0.05f);  // without a foe: at the ground, five ahead
    EXPECT_NEAR(flown(1).Length(), 0, 0.001f);
    Drill(15);
    EXPECT_NEAR(flown(1).Length(), 1, 0.15f);
    EXPECT_NEAR(flown(3).Length(), 0, 0.001f);
}

TEST_F(GlassShards, TheSingersAppearAheadAndFlyAtAFoeBehindHer) {
    Learn(Singer);
    Foe(-4);
    auto skill = Cast("1_1_1");
    Drill(40);
    EXPECT_NEAR(PlaceOf(skill, 0).x, 1, 0.001f);
    Drill(30);
    EXPECT_LT(PlaceOf(skill, 0).x, 0);
}

TEST_F(GlassShards, TheRainFillsEachColumnAroundTheNearestFoe) {
    Learn(Rain);
    Foe(7);
    Foe(12);
    auto skill = Cast("1_1_1");
    Drill(1);
    std::vector<float> landings;
    // A shard comes down two further on than it appears. With the nearest foe at 7 the columns are
    // 6, 7 and 8, so the shards start at 4, 5 and 6.
    for (auto& shard : skill->LiveProjectiles()) landings.push_back(shard->Position().x + 2);
    std::ranges::sort(landings);
    ASSERT_EQ(landings.size(), 3u);
    for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(landings[i], 6.0f + float(i), 0.05f);
}

}
}
