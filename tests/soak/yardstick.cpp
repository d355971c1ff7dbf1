// What heroes, their skills and talents are worth beside each other, against foes who hold still.
#include "game/battle/damage/health_component.h"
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
using Loadout = items::SkillEquippedData;

constexpr int heroes = 4, heroLevel = 30;
const std::vector<int> firstThree{1001, 1002, 1003};

struct Target {
    const char* name;
    const char* monster;
    int count;
    double seconds;
};
constexpr Target boss{"a boss", "4200_1_30", 1, 30}, crowd{"six champions", "4101_1_24", 6, 15};

struct Yardstick {
    int seeds;

    // By his own mind, which casts whatever is ready.
    double Damage(const Target& target, const Hero& hero) const {
        double damage = 0;
        for (int seed = 1; seed <= seeds; ++seed) {
            auto battle = Battle::Begin({.terrain = "",
                                         .seed = seed,
                                         .hero = hero,
                                         .heroX = 10,
                                         .monsters = {target.monster},
                                         .repeatable = true});
            const auto foes = Line(*battle, target);
            runner::Pass(1);
            Battle::SetMind(battle->hero, true);
            runner::Pass(target.seconds);
            for (auto& foe : foes) damage += HealthLost(foe);
        }
        return damage / seeds;
    }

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

std::string More(double value, double base) { return fmt::format("{:+4.0f}%", 100 * (value / base - 1)); }

void CompareSkills(const Yardstick& yardstick, const Target& target) {
    fmt::print(
        "\nDamage to {}: by plain blows beside the first hero's; more with skills 1-3, 4-6, 1-3 and either "
        "ultimate; with each alone\n",
        target.name);
    const std::vector<int> loadouts[] = {
        firstThree, {1004, 1005, 1006}, {1001, 1002, 1003, 1007}, {1001, 1002, 1003, 1008}};
    double first = 0;
    for (int group = 1; group <= heroes; ++group) {
        const double plain = yardstick.Damage(target, Battle::NewHero(group, heroLevel));
        if (group == 1) first = plain;
        fmt::print("hero {} {:4.0f}% ", group, 100 * plain / first);
        auto print = [&](const std::vector<int>& skills) {
            fmt::print(" {}", More(yardstick.Damage(target, Battle::NewHero(group, heroLevel, skills)), plain));
            std::fflush(stdout);
        };
        for (auto& loadout : loadouts) print(loadout);
        fmt::print("  |");
        for (int skill = 1001; skill <= 1008; ++skill) print({skill});
        fmt::print("\n");
    }
}

struct Talent {
    const char* name;
    void (*learn)(Loadout&);
};
constexpr Talent talents[] = {
    {"attack", [](Loadout& points) { points.InvestPassiveSkill(2001, 10); }},
    {"critical chance", [](Loadout& points) { points.InvestPassiveSkill(2002, 10); }},
    {"critical damage", [](Loadout& points) { points.InvestPassiveSkill(2003, 10); }},
    {"power of two skills",
     [](Loadout& points) {
         for (int skill : {1001, 1002}) points.InvestToRuneOfSkill(skill, items::SkillRuneType::Power, 5);
     }},
    {"haste of two skills",
     [](Loadout& points) {
         for (int skill : {1001, 1002}) points.InvestToRuneOfSkill(skill, items::SkillRuneType::Arcane, 5);
     }},
    {"two plain blows",
     [](Loadout& points) {
         for (int blow : {1, 3}) points.InvestSignatureSkill(blow, 5);
     }},
};

void CompareTalents(const Yardstick& yardstick, const Target& target) {
    fmt::print("\nMore damage to {} by ten points in one talent, of heroes 1 to {}\n", target.name, heroes);
    for (auto& talent : talents) {
        fmt::print("{:20}", talent.name);
        for (int group = 1; group <= heroes; ++group) {
            const double before = yardstick.Damage(target, Battle::NewHero(group, heroLevel, firstThree));
            auto hero = Battle::NewHero(group, heroLevel, firstThree);
            talent.learn(*hero->pvePresetData->skillEquippedData);
            fmt::print(" {}", More(yardstick.Damage(target, hero), before));
        }
        fmt::print("\n");
        std::fflush(stdout);
    }
}

// How often an idle one would fall within a minute.
void CompareSturdiness(const Yardstick& yardstick) {
    constexpr const char* scarecrow = "4002_1_24";
    constexpr int level = 24;
    constexpr double seconds = 30;
    fmt::print("\nTimes that three scarecrows would fell an idle hero in a minute, heroes 1 to {}\n", heroes);
    for (int group = 1; group <= heroes; ++group) {
        double felled = 0;
        for (int seed = 1; seed <= yardstick.seeds; ++seed) {
            auto battle = Battle::Begin({.terrain = "",
                                         .seed = seed,
                                         .hero = Battle::NewHero(group, level),
                                         .heroX = 10,
                                         .monsters = {scarecrow},
                                         .repeatable = true});
            const float health = battle->hero->GetComponent<battle::HealthComponent>()->MaxHealth();
            Battle::MakeUndying(battle->hero);
            for (float x : {8.0f, 12.0f, 13.0f}) battle->Spawn(scarecrow, {x, 0});
            runner::Pass(seconds);
            felled += Yardstick::HealthLost(battle->hero) / health;
        }
        fmt::print(" {:4.1f}", 60 / seconds * felled / yardstick.seeds);
    }
    fmt::print("\n");
    std::fflush(stdout);
}

Result RunYardstick(double minutes) {
    const Yardstick yardstick{.seeds = minutes < 1 ? 1 : 3};
    const bool held = runner::PlayInThisProcess([&] {
        runner::SetPlace("yardstick");
        CompareSturdiness(yardstick);
        for (auto& target : {boss, crowd}) CompareSkills(yardstick, target);
        if (minutes >= 1)
            for (auto& target : {boss, crowd}) CompareTalents(yardstick, target);
    });
    return {held, "heroes, skills and talents"};
}

const Kind yardstick("yardstick", "what heroes, skills and talents are worth beside each other", RunYardstick);

}
}
