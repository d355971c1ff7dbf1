#pragma once
#include "game/battle/hits/damage_system.h"
#include <deque>

// How much of his health a hero lost at a time, and by how many blows. A pack that strikes at once shows here.
namespace soak {

class Bursts {
public:
    Bursts();  // watches the hero of the battle that has begun
    ~Bursts();
    Bursts(const Bursts&) = delete;
    Bursts& operator=(const Bursts&) = delete;

    struct Worst {
        float share = 0;  // of his whole health
        int blows = 0;
    };
    struct Report {
        Worst second, twoSeconds;
        float heaviest = 0;  // single blow of a common monster
        std::string striker;
        std::string Text() const;
    };
    const Report& Found() const { return report; }

private:
    struct Blow {
        double time;
        float share;
    };
    void OnBlow(int target, int caster, float damage);
    void Compare(double seconds, Worst& worst) const;
    void Weigh(int caster, float share);

    const battle::DamageCalculationSystem::BeDealListener listener;
    std::deque<Blow> blows;  // of the last two seconds
    Report report;
};

}
