#pragma once
#include "engine/core/math.h"
#include <chrono>
#include <vector>

namespace engine {

// Numbers drawn from a seed: the same on every device, and first draws of neighbouring seeds have nothing in common.
class Random {
public:
    Random() : Random(int(std::chrono::steady_clock::now().time_since_epoch().count())) {}
    explicit Random(int seed) { Seed(seed); }
    void Seed(int to) {
        seed = to;
        state = std::uint32_t(to);
    }
    int Seed() const { return seed; }

    int Range(int min, int max) {  // without max; min when both are equal
        auto span = std::int64_t(max) - min;
        auto distance = std::int64_t((unsigned __int128)(Next()) * std::uint64_t(span < 0 ? -span : span) >> 64);
        return int(min + (span < 0 ? -distance : distance));
    }
    float Value() { return float(Next() >> 40) / 16777215.0f; }  // 0 to 1, both possible
    float Range(float min, float max) {
        float v = Value();
        return v == 1 ? max : min + (max - min) * v;
    }
    bool Hit(float rate) { return rate >= Value(); }
    Vector2 InsideUnitCircle() {
        for (;;) {
            Vector2 p{Range(-1.0f, 1.0f), 0};
            p.y = Range(-1.0f, 1.0f);
            if (p.x * p.x + p.y * p.y <= 1) return p;
        }
    }
    Vector3 InsideUnitSphere() {
        for (;;) {
            Vector3 p;
            for (float* c : {&p.x, &p.y, &p.z}) *c = Range(-1.0f, 1.0f);
            if (Dot(p, p) <= 1) return p;
        }
    }
    Vector3 OnUnitSphere() {
        for (;;) {
            Vector3 p = InsideUnitSphere();
            if (Dot(p, p) > 0.01f) return p / p.Length();
        }
    }
    template <class T>
    void Shuffle(std::vector<T>& list) {
        for (int n = int(list.size()); n > 1;) {
            int k = Range(0, n--);
            std::swap(list[std::size_t(k)], list[std::size_t(n)]);
        }
    }

private:
    std::uint64_t Next() {
        std::uint64_t z = state += 0x9e3779b97f4a7c15;
        z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9;
        z = (z ^ z >> 27) * 0x94d049bb133111eb;
        return z ^ z >> 31;
    }
    int seed;
    std::uint64_t state;
};

// The generator of the game's rules. Looks, sounds and widgets draw from generators of their own.
inline Random gameRandom{0};

}
