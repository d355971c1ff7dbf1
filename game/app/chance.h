#pragma once
#include "game/app/battle_random.h"
#include <array>

namespace app {
using namespace engine;

// A generator of its own: the same numbers for a seed in every version of the game.
class VORNRandom {
public:
    VORNRandom();  // seeded with the millisecond of the clock
    explicit VORNRandom(int seed);
    int Seed() const { return seed; }
    int NextInt();  // 0 to 2147483646
    double Sample() { return NextInt() * (1.0 / 2147483647); }
    double NextNumber() { return Sample(); }
    float NextFloat() { return float(Sample()); }
    int Range(int minValue, int maxValue) {
        return minValue + int(Sample() * int(unsigned(maxValue) - unsigned(minValue)));
    }
    float RangeFloat(float minValue, float maxValue);

private:
    int seed;
    std::array<int, 56> seedArray{};  // the first is never read
    int inext = 0, inextp = 21;
};

// Draws in hundredths, for looks: they leave the battle's numbers alone.
struct RandomEx {
    static int Range(int min, int max);  // both ends possible
    static Vector3 InsideUnitSphere();
    static inline Random Entity;
};

// Draws the place of a weight, from the battle's numbers. Weights below 1 are never drawn.
class ValueBasedRandom {
public:
    explicit ValueBasedRandom(std::vector<int> values);
    int ObtainIndexValue() const;

private:
    std::vector<int> values;
    int sum = 0;
};

// Hits at a rate from 0 to 1, in thousandths.
class BoolRandom {
public:
    explicit BoolRandom(float hitRate);
    bool IsHit() const { return vbr.ObtainIndexValue() == 1; }

private:
    ValueBasedRandom vbr;
};

struct MathUtils {
    static constexpr float TWO_PI = 6.2831855f, HALF_PI = 1.5707964f, QUARTER_PI = 0.7853982f, SQRT2 = 1.4142135f,
                           SQRT3 = 1.7320508f;
    static float WrapAngle(float angle) { return Normalize(angle, 0, TWO_PI); }
    static float Normalize(float value, float start, float end) {
        return value - (end - start) * std::floor((value - start) / (end - start));
    }
    static float FloatMod(float value, float end) { return value - std::floor(value / end) * end; }
    static float NormalizeRange(float value, float min, float max, float newMin = 0, float newMax = 1) {
        return (value - min) / (max - min) * (newMax - newMin) + newMin;
    }
    static float MinAngle(float current, float target);  // the target's angle, by the shorter way from the current one
    static int IntMultSqrt2(int value) { return int(unsigned(value) * 1414u) / 1000; }
};

struct SinTable {
    static float Sin(float radian);  // of whole degrees, the same on every device
};

}
