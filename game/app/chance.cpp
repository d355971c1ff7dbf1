/*
 * Random helpers of several kinds and some angle arithmetic. VORNRandom keeps its own table, so a
 * seed fixes its sequence; RandomEx draws from its shared Entity; the weighted picks draw from
 * BattleRandom, so calling them moves the battle's sequence on.
 */
#include "game/app/chance.h"
#include "engine/core/time.h"

namespace app {

// Sums are done in unsigned, where overflow wraps, and then turned back to int.
static int Wrapped(unsigned value) { return int(value); }

VORNRandom::VORNRandom() : VORNRandom(int(Time::Utc() / 10'000 % 1000)) {}
VORNRandom::VORNRandom(int seed) : seed(seed) {
    constexpr int modulus = 2147483647;
    auto below = [](int a, int b) {
        int d = Wrapped(unsigned(a) - unsigned(b));
        return d < 0 ? Wrapped(unsigned(d) + unsigned(modulus)) : d;
    };
    // The sign of the seed is dropped, so 5 and -5 give the same sequence. Negating in unsigned
    // also covers the smallest int.
    int mj = Wrapped(161803398u - (seed < 0 ? 0u - unsigned(seed) : unsigned(seed))), mk = 1;
    seedArray[55] = mj;
    for (int i = 1; i < 55; ++i) {
        // As 21 and 55 share no factor, this visits places 1 to 54 once each: 21, 42, 8 and so on.
        // Place 0 stays unused.
        int& place = seedArray[std::size_t(21 * i % 55)];
        place = mk;
        mk = below(mj, mk);
        mj = place;
    }
    for (int round = 0; round < 4; ++round)
        for (std::size_t i = 1; i < 56; ++i) seedArray[i] = below(seedArray[i], seedArray[1 + (i + 30) % 55]);
}
// Both indices run round 1 to 55, and the result replaces the entry it came from, so the order of
// calls matters.
int VORNRandom::NextInt() {
    if (++inext == 56) inext = 1;
    if (++inextp == 56) inextp = 1;
    int r = Wrapped(unsigned(seedArray[std::size_t(inext)]) - unsigned(seedArray[std::size_t(inextp)]));
    if (r < 0) r += 2147483647;
    return seedArray[std::size_t(inext)] = r;
}
float VORNRandom::RangeFloat(float minValue, float maxValue) {
    float range = maxValue - minValue;
    if (range <= 2147483648.0f) return float(Sample() * range) + minValue;
    // Wide ranges take two draws, one for the size and one whose parity gives the sign. An r of 0
    // lands in the middle of the range.
    double r = NextInt();
    if (NextInt() % 2 == 0) r = -r;
    return float((r + 2147483646.0) / 4294967293.0 * range) + minValue;
}

static float Hundredths() { return float(RandomEx::Entity.Range(0, 100)) / 100; }

// With 0.5 drawn, 1 to 6 gives 0.5 * 6 + 1 = 4.
int RandomEx::Range(int min, int max) { return int(Hundredths() * float(max - min + 1) + float(min)); }

Vector3 RandomEx::InsideUnitSphere() {
    const float a = Hundredths() * MathUtils::TWO_PI;
    const float b = Hundredths() * MathUtils::TWO_PI;
    return Vector3{std::sin(a) * std::cos(b), std::sin(a) * std::sin(b), std::cos(a)} * Hundredths();
}

ValueBasedRandom::ValueBasedRandom(std::vector<int> weights) : values(std::move(weights)) {
    for (int w : values) sum += w;
}
int ValueBasedRandom::ObtainIndexValue() const {
    int draw = BattleRandom::RandomRangeInteger(0, sum), before = 0;
    // Weights 2, 0, 3 sum to 5: draws 0 and 1 pick index 0, draws 2 to 4 pick index 2. Weights
    // below 1 are never picked, and an empty list gives 0.
    for (std::size_t i = 0; i < values.size(); before += values[i++])
        if (values[i] >= 1 && draw >= before && draw < before + values[i]) return int(i);
    return 0;
}

static std::vector<int> Thousandths(float rate) {
    rate = std::clamp(rate, 0.0f, 1.0f);
    // A rate of 0.25 gives the weights 750 and 250.
    return {int((1 - rate) * 1000), int(rate * 1000)};
}
BoolRandom::BoolRandom(float hitRate) : vbr(Thousandths(hitRate)) {}

float MathUtils::MinAngle(float current, float target) {
    float d = WrapAngle(target - current);
    // Goes the shorter way round: a wrapped difference of 5 becomes about -1.28. The result may
    // lie outside one full turn.
    return current + (d > pi ? d - TWO_PI : d);
}
float SinTable::Sin(float radian) {
    static const auto sine = [] {
        std::array<float, 360> table;
        for (int i = 0; i < 360; ++i) table[std::size_t(i)] = float(std::sin(i * 3.14159265358979323846 / 180));
        // The computed sine of 180 degrees is a tiny nonzero number, so it is set to exactly zero.
        table[180] = 0;
        return table;
    }();
    float degrees = radian * 180 / pi;
    while (degrees < 0) degrees += 360;
    // Rounds to the nearest whole degree; the remainder brings 360 back to 0.
    return sine[std::size_t(std::lrint(degrees) % 360)];
}

}
