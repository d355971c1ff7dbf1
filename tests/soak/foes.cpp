// What each kind of monster takes from each hero, who fights it by his own mind.
#include "game/battle/damage/health_component.h"
#include "game/config/monster_config.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace engine;
using runner::Battle;

constexpr int heroes = 4, foesAtOnce = 3, highestLevel = 30;
// At 60 frames a second a glance lasts 0.25 s. The foe's health is compared once a glance, the
// hero's state in every frame.
constexpr int framesOfGlance = 15;
constexpr double secondsOfFight = 30, secondsAlone = 60, step = 1.0 / 60, glance = framesOfGlance * step;
constexpr float distance = 5, flyingHeight = 1.5;
// The run fails when a monster exceeds either of these.
constexpr double longestHold = 3, longestLull = 10;  // seconds

// How long he was thrown about, held and thrown again, without the moment in between that a dodge takes.
class Grip {
public:
    // Only more than 0.45 s of freedom ends a grip; a shorter gap counts as part of it. Held for 1
    // s, free for 0.3 s and held for 1 s again makes 2.3 s, but with 0.5 s between them the
    // longest is 1 s. The record rises only while he is held, so a gap at the end isn't counted.
    void Watch(bool isHeld, double seconds) {
        constexpr double toDodge = 0.45;
        free = isHeld ? 0 : free + seconds;
        if (free > toDodge) lasts = 0;
        else if (isHeld || lasts > 0) lasts += seconds;
        if (isHeld) longest = std::max(longest, lasts);
    }
    double longest = 0;

private:
    double lasts = 0, free = 0;
};

// One kind of monster comes from both sides, the next as soon as one has fallen. Or one comes alone and can't fall,
// which shows whether it keeps where he doesn't reach it.
enum class Foes { Pack, Undying };
// The whole fight takes place in the constructor, and the public fields hold its outcome
// afterwards. A pack has three foes if the kind is a "mob" and one otherwise; an undying foe is
// always single.
class Fight {
public:
    Fight(const config::HeroLevelStats& kind, int group, int seed, Foes who)
        : monster(fmt::format("{}_{}_{}", kind.groupId, kind.id, kind.level)),
          isAlone(who == Foes::Undying),
          foes(kind.type == "mob" && !isAlone ? foesAtOnce : 1) {
        battle = Battle::Begin({.terrain = "",
                                .isSeen = false,
                                .seed = seed,
                                .hero = Battle::NewHero(group, kind.level, {1001, 1002, 1003}),
                                .heroX = 15,
                                .monsters = {monster},
                                .repeatable = true});
        runner::Pass(0.1);  // until his talents work
        // Read before he is made undying, so that the wounds are measured against his ordinary
        // health. He can lose more than he has: 250 lost of 100 gives 2.5, printed as 250 %.
        const float health = HealthOfHero().MaxHealth();
        Battle::MakeUndying(battle->hero);
        Battle::SetMind(battle->hero, true);
        for (double seconds = 0; seconds < (isAlone ? secondsAlone : secondsOfFight); seconds += glance) {
            // Comes before the health is read, so that the first foe is a living one at the start
            // of each glance. If it falls meanwhile, its health has dropped and this counts as a
            // blow.
            for (auto& foe : foes) Replace(foe);
            const float before = HealthOfFirst();
            for (int frame = 0; frame < framesOfGlance; ++frame) {
                runner::Pass(step);
                grip.Watch(Battle::StateOf(battle->hero) == "Modifier", step);
            }
            sinceBlow = HealthOfFirst() < before ? 0 : sinceBlow + glance;
            lull = std::max(lull, sinceBlow);
        }
        // What he has healed by the end is not counted as lost.
        wounds = (HealthOfHero().MaxHealth() - HealthOfHero().CurHealth()) / health;
    }

    double wounds = 0;  // as a part of his health
    int fallen = 0;
    Grip grip;
    double lull = 0;  // the longest time in which he didn't strike the first of them

private:
    battle::HealthComponent& HealthOfHero() const { return *battle->hero->GetComponent<battle::HealthComponent>(); }

    // Gives 0 for an empty place or a foe without its health component.
    float HealthOfFirst() const {
        auto health = foes[0] ? foes[0]->GetComponent<battle::HealthComponent>() : nullptr;
        return health ? health->CurHealth() : 0;
    }

    // Leaves a living foe alone. An empty place is filled without counting anyone as fallen, which
    // is the case at the start. The side turns with each arrival, so with the hero at 15 they come
    // at 20, 10 and 20; near the edge the place is held between 1 and 29.
    void Replace(Ref<battle::Entity>& foe) {
        if (foe && Battle::HealthOf(foe) > 0) return;
        fallen += bool(foe);
        side = -side;
        const float x = std::clamp(Battle::PlaceOf(battle->hero).x + side * distance, 1.0f, 29.0f);
        foe = battle->Spawn(monster, {x, isAlone ? flyingHeight : 0});
        if (isAlone) Battle::MakeUndying(foe);
    }

    std::string monster;
    // Must stay declared before "foes", whose size is worked out from it.
    bool isAlone;
    Ref<Battle> battle;
    std::vector<Ref<battle::Entity>> foes;
    float side = -1;
    double sinceBlow = 0;
};

// The lowest row of each on Normal.
std::vector<Ref<config::HeroLevelStats>> AllKinds() {
    // Keeps the first row it meets for each pair of group and id, so the order of the table
    // decides which level is fought. A kind with no row up to highestLevel is left out.
    std::vector<Ref<config::HeroLevelStats>> kinds;
    for (auto& [key, row] : config::GetConfig<config::MonsterConfig>()->level_1_3_NORMAL) {
        auto isSame = [&](auto& other) { return other->groupId == row->groupId && other->id == row->id; };
        if (row->level <= highestLevel && std::ranges::none_of(kinds, isSame)) kinds.push_back(row);
    }
    return kinds;
}

// In a brief run each kind meets one hero.
bool Meet(int kind, int group, bool isBrief) {
    // A hero that was asked for goes before the brief run's choice. Otherwise the kinds, counted
    // from 1, take turns: kind 1 meets hero 2, kind 3 meets hero 4 and kind 4 meets hero 1.
    if (onlyHero != 0) return group == onlyHero;
    return !isBrief || group == 1 + kind % heroes;
}

// On a tie the first holder stays, and if every time is 0 the name stays empty.
struct Record {
    void Take(double seconds, const std::string& key) {
        if (seconds <= longest) return;
        longest = seconds;
        holder = key;
    }
    double longest = 0;
    std::string holder;
};

Result RunFoes(double minutes) {
    const bool isBrief = minutes < 1;
    const int seeds = isBrief ? 1 : 3;
    Record hold, lull;
    const bool held = runner::PlayInThisProcess([&] {
        Battle::NewHero(1, 1);  // from here on the tables are there
        fmt::print(
            "Of their health, heroes 1 to {} lose in {} seconds, how many fall, the longest they couldn't act, and the "
            "longest they didn't get at one alone\n",
            heroes, secondsOfFight);
        int kind = 0;
        for (auto& row : AllKinds()) {
            ++kind;
            const std::string key = fmt::format("{}_{}_{}", row->groupId, row->id, row->level);
            runner::SetPlace(key);
            fmt::print("{:14}", key);
            for (int group = 1; group <= heroes; ++group) {
                if (!Meet(kind, group, isBrief)) continue;
                double wounds = 0, fallen = 0, grip = 0, apart = 0;
                // Wounds and falls are summed and later divided by the number of seeds, but for
                // the grip and the lull the worst seed counts, since one bad fight is enough to
                // fail.
                for (int lot = 0; lot < seeds; ++lot) {
                    const int seed = runner::options.seed + 1000 * lot;  // near seeds begin alike
                    const Fight fight(*row, group, seed, Foes::Pack);
                    wounds += fight.wounds;
                    fallen += fight.fallen;
                    grip = std::max(grip, fight.grip.longest);
                    // A second fight with the same seed, of which only the lull is used. The
                    // pack's own lull is ignored, as there he may be busy with another foe than
                    // the first.
                    apart = std::max(apart, Fight(*row, group, seed, Foes::Undying).lull);
                }
                fmt::print("  {:4.0f} % {:4.1f} {:3.1f} s {:4.1f} s", 100 * wounds / seeds, fallen / seeds, grip,
                           apart);
                std::fflush(stdout);
                hold.Take(grip, key);
                lull.Take(apart, key);
            }
            fmt::print("\n");
        }
    });
    return {held && hold.longest <= longestHold && lull.longest <= longestLull,
            fmt::format("{} held a hero longest, for {:.1f} s; {} kept out of his reach longest, for {:.1f} s",
                        hold.holder, hold.longest, lull.holder, lull.longest)};
}

const Kind foes("foes", "what each kind of monster takes from each hero", RunFoes);

}
}
