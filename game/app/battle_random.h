#pragma once
#include "engine/core/random.h"

namespace app {
using namespace engine;

// The draws of a battle. They repeat from its seed, in the order in which they are asked for.
struct BattleRandom {
    static void InitRandomSeed(int seed) { randomSeed = seed; }
    static float RandomRange(float min, float max) {  // both ends possible
        Next();
        return gameRandom.Range(min, max);
    }
    static int RandomRange(int min, int max) {  // below max
        Next();
        return gameRandom.Range(min, max);
    }
    static int RandomRangeInteger(int min, int max) { return RandomRange(min, max); }
    static bool RandomHit(float rate) { return rate >= RandomRange(0.0f, 1.0f); }
    static Vector2 InsideUnitCircle() {
        Next();
        return gameRandom.InsideUnitCircle();
    }
    static Vector3 InsideUnitSphere() {
        Next();
        return gameRandom.InsideUnitSphere();
    }
    static Vector3 OnUnitSphere() {
        Next();
        return gameRandom.OnUnitSphere();
    }
    static inline int count = 0, randomSeed = 0;

private:
    static void Next() { gameRandom.Seed(int(unsigned(randomSeed) + unsigned(++count))); }
};

}
