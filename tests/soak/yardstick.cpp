// What heroes, their skills and talents are worth beside each other, against foes who hold still.
#include "game/battle/damage/health_component.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/records/character_data.h"
#include "game/records/items/hero_skills.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace engine;
using runner::Battle;
using Hero = Ref<player_data::MainCharacterData>;

// Every comparison of damage uses this level; the sturdiness one sets a lower level of its own.
constexpr int heroes = 4, heroLevel = 30;
// The offensive choices are measured with these skills equipped, both before and after, so the
// difference shows the choice alone. Skills 1001 and 1002, which the rune choices strengthen, must
// stay among them.
const std::vector<int> firstThree{1001, 1002, 1003};

// A row of foes and how long the hero fights them. Damage is summed over all count of them, so a
// blow that hits several at once is worth more against the crowd.
struct Target {
    const char* name;
    const char* monster;
    int count;
    double seconds;
};
constexpr Target boss{"a boss", "4200_1_30", 1, 30}, crowd{"six champions", "4101_1_24", 6, 15};

struct Yardstick {
    int seeds;

    // What he deals by his own mind, which casts whatever is ready.
    double Damage(const Target& target, const Hero& hero) const {
        // Summed over seeds 1 to seeds and then averaged. Each hero and build meets the same
        // seeds, so two figures differ by the build and not by the choice of seeds.
        double damage = 0;
        for (int seed = 1; seed <= seeds; ++seed) {
            auto battle = Battle::Begin({.terrain = "",
                                         .isSeen = false,
                                         .seed = seed,
                                         .hero = hero,
                                         .heroX = 10,
                                         .monsters = {target.monster},
                                         .repeatable = true});
            const auto foes = Line(*battle, target);
            // The foes stand for one second before the hero's mind is switched on, so his fighting
            // time is the full target.seconds. The loss is read once at the end, as maximum less
            // current health.
            runner::Pass(1);
            Battle::SetMind(battle->hero, true);
            runner::Pass(target.seconds);
            for (auto& foe : foes) damage += HealthLost(foe);
        }
        return damage / seeds;
    }

    // Places the foes half a unit apart, away from the hero at 10: one stands at 12, six reach
    // from 12 to 14.5. They are undying so that a strong hero does not run out of foes before the
    // time is up, and mindless so that they hold still.
    static std::vector<Ref<battle::Entity>> Line(Battle& battle, const Target& target) {
        std::vector<Ref<battle::Entity>> foes;
        for (int place = 0; place < target.count; ++place) {
            foes.push_back(battle.Spawn(target.monster, {12 + 0.5f * float(place), 0}));
            Battle::MakeUndying(foes.back());
            Battle::SetMind(foes.back(), false);
        }
        return foes;
    }

    static float HealthLost(const Ref<battle::Entity>& fighter) {
        auto health = fighter->GetComponent<battle::HealthComponent>();
        return health->MaxHealth() - health->CurHealth();
    }
};

// The change from base to value as a signed percentage: 150 beside 120 gives +25%. The base must
// not be zero, or the figure becomes inf or nan.
std::string More(double value, double base) { return fmt::format("{:+4.0f}%", 100 * (value / base - 1)); }

void CompareSkills(const Yardstick& yardstick, const Target& target) {
    fmt::print(
        "\nDamage to {}: by plain blows beside the first hero's; more with skills 1-3, 4-6, 1-3 and either "
        "ultimate; with each alone\n",
        target.name);
    // The order must match the heading printed above, which is all that names the columns.
    const std::vector<int> loadouts[] = {
        firstThree, {1004, 1005, 1006}, {1001, 1002, 1003, 1007}, {1001, 1002, 1003, 1008}};
    // Set by hero 1 in the first round and then kept as the measure for the others, so the loop
    // has to start with him. If he deals 120 and another 90, they print 100% and 75%.
    double first = 0;
    for (int group = 1; group <= heroes; ++group) {
        const double plain = yardstick.Damage(target, Battle::NewHero(group, heroLevel));
        if (group == 1) first = plain;
        fmt::print("hero {} {:4.0f}% ", group, 100 * plain / first);
        // Measures one set of skills against this same hero's plain blows, not against hero 1.
        // Each figure stands for whole battles, so it is flushed as soon as it is known.
        auto print = [&](const std::vector<int>& skills) {
            fmt::print(" {}", More(yardstick.Damage(target, Battle::NewHero(group, heroLevel, skills)), plain));
            std::fflush(stdout);
        };
        for (auto& loadout : loadouts) print(loadout);
        fmt::print("  |");
        // The braces make a list that holds one skill id, not a list of 1001 elements.
        for (int skill = 1001; skill <= 1008; ++skill) print({skill});
        fmt::print("\n");
    }
}

// ---- Talents and masteries

struct Choice {
    const char* name;
    void (*make)(player_data::MainCharacterData&);
};

// The id and points are template arguments so that each use is a plain function, which fits the
// pointer in Choice and lets the tables be constexpr.
template <int id, int points>
void Learn(player_data::MainCharacterData& hero) {
    hero.pvePresetData->skillEquippedData->InvestPassiveSkill(id, points);
}

// Five points in each of two skills, so this spends ten, like one full talent.
template <items::SkillRuneType rune>
void StrengthenTwoSkills(player_data::MainCharacterData& hero) {
    for (int skill : {1001, 1002}) hero.pvePresetData->skillEquippedData->InvestToRuneOfSkill(skill, rune, 5);
}

template <int... ids>
void Train(player_data::MainCharacterData& hero) {
    constexpr int levels = 15;
    // The levels are written straight into the data, and the validation then runs once over all of
    // them; it has to come last to see them.
    for (int id : {ids...}) hero.masteryData->GetMasteryLevelData(id)->levelObscuredInt = levels;
    lobby::MasteryUtils::ValidateMasteryData(hero);
}

// Applies the given changes to one hero from left to right, which the comma fold guarantees.
template <auto... parts>
void Both(player_data::MainCharacterData& hero) {
    (parts(hero), ...);
}

using items::SkillRuneType;
// Each row is tried on a new hero and stands alone. Rows spend ten points or one mastery, except
// those marked 20 and the Ruin build, which adds a mastery to twenty points.
constexpr Choice offensive[] = {
    {"attack", Learn<2001, 10>},
    {"critical chance", Learn<2002, 10>},
    {"critical damage", Learn<2003, 10>},
    {"power of two skills", StrengthenTwoSkills<SkillRuneType::Power>},
    {"haste of two skills", StrengthenTwoSkills<SkillRuneType::Arcane>},
    {"tactics of two skills", StrengthenTwoSkills<SkillRuneType::Tactic>},
    {"two plain blows",
     [](player_data::MainCharacterData& hero) {
         // Two blows with five points each, again ten in all.
         for (int blow : {1, 3}) hero.pvePresetData->skillEquippedData->InvestSignatureSkill(blow, 5);
     }},
    {"20: attack, power", Both<Learn<2001, 10>, StrengthenTwoSkills<SkillRuneType::Power>>},
    {"20: both critical", Both<Learn<2002, 10>, Learn<2003, 10>>},
    {"mastery Might", Train<1>},
    {"mastery Haste", Train<7>},
    {"mastery Hunt", Train<8>},
    {"Ruin, critical build", Both<Learn<2002, 10>, Learn<2003, 10>, Train<2>>},
};
// These change only what the hero bears, so they are measured by TimesFelled and not by damage.
// The row marked 5 spends five points, half of what the other talents get.
constexpr Choice defensive[] = {
    {"health", Learn<2004, 10>},        {"defence", Learn<2005, 10>},  {"magic resistance", Learn<2006, 10>},
    {"5: less damage", Learn<2007, 5>}, {"mastery Bulwark", Train<3>}, {"mastery Calm", Train<4>},
    {"mastery Vigour", Train<5>},
};

void CompareOffensive(const Yardstick& yardstick, const Target& target) {
    fmt::print("\nMore damage to {} by ten points in one talent, or fifteen levels of a mastery, of heroes 1 to {}\n",
               target.name, heroes);
    // One base for each hero, measured once and used by every row; hero 1 is at index 0.
    std::array<double, heroes> before{};
    for (int group = 1; group <= heroes; ++group)
        before[group - 1] = yardstick.Damage(target, Battle::NewHero(group, heroLevel, firstThree));
    for (auto& choice : offensive) {
        fmt::print("{:22}", choice.name);
        for (int group = 1; group <= heroes; ++group) {
            // make changes the hero in place, so each choice needs a new one, or the talents would
            // pile up from row to row.
            auto hero = Battle::NewHero(group, heroLevel, firstThree);
            choice.make(*hero);
            fmt::print(" {}", More(yardstick.Damage(target, hero), before[group - 1]));
        }
        fmt::print("\n");
        std::fflush(stdout);
    }
}

// ---- What an idle hero bears

struct Attackers {
    const char* name;
    const char* monster;
};
constexpr Attackers scarecrows{"scarecrows", "4002_1_24"}, owls{"owls, whose blows are magic", "75001_1_25"};

// How often he would fall within a minute.
double TimesFelled(const Yardstick& yardstick, const Attackers& attackers, const Hero& hero) {
    // Health lost in this time, divided by his full health, is the number of falls.
    constexpr double seconds = 60;
    double felled = 0;
    for (int seed = 1; seed <= yardstick.seeds; ++seed) {
        auto battle = Battle::Begin({.terrain = "",
                                     .isSeen = false,
                                     .seed = seed,
                                     .hero = hero,
                                     .heroX = 10,
                                     .monsters = {attackers.monster},
                                     .repeatable = true});
        runner::Pass(0.1);  // until his talents work
        // Read after the short pass, so that health gained by talents counts in the divisor. A
        // hero with 2000 health who loses 5000 is felled 2.5 times, which needs him undying to go
        // on taking blows.
        const float health = battle->hero->GetComponent<battle::HealthComponent>()->MaxHealth();
        Battle::MakeUndying(battle->hero);
        // One attacker on one side of the hero at 10 and two on the other. Unlike the foes in Line
        // they keep their minds, while nothing here switches on the hero's.
        for (float x : {8.0f, 12.0f, 13.0f}) battle->Spawn(attackers.monster, {x, 0});
        runner::Pass(seconds);
        felled += Yardstick::HealthLost(battle->hero) / health;
    }
    return felled / yardstick.seeds;
}

void CompareSturdiness(const Yardstick& yardstick, const Attackers& attackers, bool withChoices) {
    constexpr int level = 24;
    fmt::print("\nTimes that three {} would fell an idle hero in a minute, heroes 1 to {}\n", attackers.name, heroes);
    for (int group = 1; group <= heroes; ++group)
        fmt::print(" {:4.1f}", TimesFelled(yardstick, attackers, Battle::NewHero(group, level)));
    fmt::print("\n");
    if (!withChoices) return;
    const double before = TimesFelled(yardstick, attackers, Battle::NewHero(1, level));
    fmt::print("The first one lasts longer by ten points or fifteen levels:");
    for (auto& choice : defensive) {
        auto hero = Battle::NewHero(1, level);
        choice.make(*hero);
        // The arguments are swapped on purpose, since fewer falls mean a longer life: from 6 falls
        // to 4 is 6 / 4, or +50%.
        fmt::print("  {} {}", choice.name, More(before, TimesFelled(yardstick, attackers, hero)));
        std::fflush(stdout);
    }
    fmt::print("\n");
}

// The minutes do not limit the run; they pick its size. Below one, a single seed is played and the
// talents are left out; from one upwards, three seeds and every comparison.
Result RunYardstick(double minutes) {
    const Yardstick yardstick{.seeds = minutes < 1 ? 1 : 3};
    const bool held = runner::PlayInThisProcess([&] {
        runner::SetPlace("yardstick");
        for (auto& attackers : {scarecrows, owls}) CompareSturdiness(yardstick, attackers, minutes >= 1);
        for (auto& target : {boss, crowd}) CompareSkills(yardstick, target);
        if (minutes >= 1)
            for (auto& target : {boss, crowd}) CompareOffensive(yardstick, target);
    });
    return {held, "heroes, skills and talents"};
}

// RunYardstick is local to this unit, so this object is what hands it out under its name.
const Kind yardstick("yardstick", "what heroes, skills and talents are worth beside each other", RunYardstick);

}
}
