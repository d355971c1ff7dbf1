/*
 * These tests follow glass shards that hover for a while and then fly, and shards that appear over
 * a foe as rain. Places are read from the skill's live projectiles, relative to the caster through
 * PlaceOf, or in world coordinates for the rain.
 */
#include "game/battle/skills/core/projectile.h"
#include "tests/unit/fighters/drills.h"

namespace battle {
namespace {

enum Exercise { Owl, Singer, Rain };

struct GlassShards : Drills {
    GlassShards() : Drills("monsters/glass_shards.txt") {}
    Vector2 PlaceOf(const Ref<Skill>& skill, std::size_t shard) {
        return skill->LiveProjectiles().at(shard)->Position() - Character()->Position();
    }
};

TEST_F(GlassShards, EachHoversForItsOwnTimeAndAFourthNeverFlies) {
    Learn(Owl);
    auto skill = Cast(id);
    // Measures how far a shard has gone from its hovering place, one behind the caster and four
    // up. It is zero for as long as the shard still waits.
    auto flown = [&](std::size_t shard) { return PlaceOf(skill, shard) - Vector2(-1, 4); };
    Drill(25);
    EXPECT_NEAR(flown(0).Length(), 1.5f, 0.15f);
    EXPECT_NEAR(flown(0).x / flown(0).y, 6.0f / -4, 0.05f);  // without a foe: at the ground, five ahead
    EXPECT_NEAR(flown(1).Length(), 0, 0.001f);
    Drill(15);
    EXPECT_NEAR(flown(1).Length(), 1, 0.15f);
    EXPECT_NEAR(flown(3).Length(), 0, 0.001f);
}

TEST_F(GlassShards, TheSingersAppearAheadAndFlyAtAFoeBehindHer) {
    Learn(Singer);
    Foe(-4);
    auto skill = Cast(id);
    Drill(40);
    EXPECT_NEAR(PlaceOf(skill, 0).x, 1, 0.001f);
    Drill(30);
    EXPECT_LT(PlaceOf(skill, 0).x, 0);
}

TEST_F(GlassShards, TheRainFillsEachColumnAroundTheNearestFoe) {
    Learn(Rain);
    Foe(7);
    Foe(12);
    auto skill = Cast(id);
    Drill(1);
    std::vector<float> landings;
    // A shard's landing is taken to be 2 to the right of where it hangs after one step. Sorting
    // makes the order of appearance irrelevant: the foe at 7 gives columns 6, 7 and 8, and the one
    // at 12 gets none.
    for (auto& shard : skill->LiveProjectiles()) landings.push_back(shard->Position().x + 2);
    std::ranges::sort(landings);
    ASSERT_EQ(landings.size(), 3u);
    for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(landings[i], 6.0f + float(i), 0.05f);
}

}
}
