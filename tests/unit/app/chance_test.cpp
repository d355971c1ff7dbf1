/*
 * Checks the seeded generators, weighted and yes-or-no draws, angle helpers and the sort, mostly
 * against exact results that must stay the same.
 */
#include "game/app/chance.h"
#include <gtest/gtest.h>
#include "game/app/collections.h"
#include <set>

using namespace app;

TEST(Chance, GeneratorRepeatsAndIgnoresTheSign) {
    // INT32_MIN has no positive counterpart in an int, so it tests the dropping of the sign at its
    // edge.
    VORNRandom a(5), b(-5), extreme(INT32_MIN);
    for (int i = 0; i < 200; ++i) {
        int n = a.NextInt();
        EXPECT_EQ(n, b.NextInt());
        EXPECT_GE(n, 0);
        EXPECT_GE(extreme.NextInt(), 0);
        EXPECT_EQ(a.Range(3, 3), 3);
        // Drawn from b as well, so that both generators stay in step.
        b.Range(3, 3);
    }
    VORNRandom known(42);
    for (int n : {1434747710, 302596119, 269548474}) EXPECT_EQ(known.NextInt(), n);
}

TEST(Chance, WeightsAndRates) {
    BattleRandom::InitRandomSeed(1);
    // At face value the rare one would hit about 2.5 times in 5000 draws, yet it must never hit.
    BoolRandom always(1), never(0), rare(0.0005f), third(0.3f);
    int hits = 0;
    for (int i = 0; i < 5000; ++i) {
        EXPECT_EQ(ValueBasedRandom({0, 1000, -5}).ObtainIndexValue(), 1);
        EXPECT_TRUE(always.IsHit());
        EXPECT_FALSE(never.IsHit() || rare.IsHit());
        hits += third.IsHit();
    }
    EXPECT_NEAR(hits, 1500, 120);
    EXPECT_EQ(ValueBasedRandom({0, 0}).ObtainIndexValue(), 0);
}

TEST(Chance, Angles) {
    EXPECT_NEAR(MathUtils::MinAngle(0, 3 * MathUtils::HALF_PI), -MathUtils::HALF_PI, 1e-5);
    EXPECT_EQ(SinTable::Sin(-MathUtils::HALF_PI), -1);
    EXPECT_EQ(SinTable::Sin(MathUtils::TWO_PI), 0);
    EXPECT_EQ(MathUtils::IntMultSqrt2(-10), -14);
}

TEST(Chance, RandomExReachesBothEndsAndLeavesTheGameAlone) {
    engine::gameRandom.Seed(7);
    std::set<int> drawn;
    for (int i = 0; i < 500; ++i) drawn.insert(app::RandomEx::Range(2, 4));
    EXPECT_EQ(drawn, (std::set{2, 3, 4}));
    EXPECT_EQ(engine::gameRandom.Value(), engine::Random(7).Value());
}

TEST(Collections, QuickSortPutsEqualElementsLeftOfItsPivot) {
    std::vector<std::string> words{"b1", "c1", "b2", "a1", "b3"};
    app::QuickSort(words, [](auto& x, auto& y) { return x[0] - y[0]; });
    // The sort is not stable: b1, the first element, ends up behind its equals.
    EXPECT_EQ(words, (std::vector<std::string>{"a1", "b2", "b3", "b1", "c1"}));
}
