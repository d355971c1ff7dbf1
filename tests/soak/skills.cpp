// Every shipped fighter casts each of his skills by the buttons, at a foe who only stands there.
#include "game/battle/templates/model_setup.h"
#include "game/config/hero_config.h"
#include "game/skills/core/character.h"
#include "game/skills/data/skill_config.h"
#include "game/skills/factory/dependencies.h"
#include "game/skills/fighter/skill_component.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/drills/drill.h"
#include "tests/soak/soak.h"

namespace soak {
namespace {

using namespace battle;
using namespace runner;
using skills::EventType;
using skills::SkillConfig;

constexpr float distancesTried[] = {1.5f, 3, 4.5f, 6, 8, 0.5f, 10, 12, -1.5f, -3};
constexpr float heightsOfFlight[] = {1, 0.3f, 3};

struct Figures {
    int fighters = 0, skills = 0, damaging = 0, casts = 0;
};

bool DealsDamage(const SkillConfig& skill) {
    return std::ranges::any_of(skill.FindAllEventFrameConfigsOf(EventType::Damage), [](auto& frame) {
        auto& action = *frame->actionFrameConfig;
        return !action.isWindbox && action.damageMultiplier > 0 && action.hitboxConfig->hitEnemy;
    });
}

class Examination {
public:
    Examination(bool isBrief, Figures& figures) : isBrief(isBrief), figures(figures) {}

    void Examine(const ShippedFighter& fighter) {
        ++figures.fighters;
        for (auto& skill : fighter.activeSkills)
            if (!fighter.IsForm() || !skill->skillStatsId.ends_with("_1"))  // no state of a form casts its combo
                ExamineActive({fighter, skill});
        for (auto& skill : fighter.passiveSkills) ExaminePassive({fighter, skill});
        for (auto& name : fighter.weaponPassives) ExaminePassive({fighter, {}, name});
    }

    void ExamineAncients(const ShippedFighter& hero) {
        for (auto& skill : ShippedAncientSkills()) ExamineActive({hero, skill});
    }

private:
    // Facing both ways, to its end and interrupted; a brief run takes one of the four.
    std::vector<Trial> WaysToCast(Trial trial) {
        std::vector<Trial> ways;
        for (bool interrupted : {false, true})
            for (Direction facing : {Direction::Left, Direction::Right}) {
                trial.interrupted = interrupted;
                trial.facing = facing;
                ways.push_back(trial);
            }
        std::size_t turn = (unsigned(options.seed) + unsigned(figures.skills++)) % ways.size();
        return isBrief ? std::vector{ways[turn]} : ways;
    }

    void ExamineActive(const Trial& subject) {
        const bool mustHit = DealsDamage(*subject.skill);
        figures.damaging += mustHit;
        std::optional<std::pair<Vector2, int>> reach;  // and the lot with which it struck there
        for (Trial& trial : WaysToCast(subject)) {
            if (mustHit && !trial.interrupted && !reach) {
                reach = FindReach(trial);
                continue;
            }
            if (reach) std::tie(trial.stand, trial.lot) = *reach;
            if (!Hits(trial) && mustHit && !trial.interrupted) Fail("it misses, but hits when he faces the other way");
        }
        if (subject.fighter.kind == ShippedFighter::Monster) FallForTheNext(subject);
        if (subject.fighter.IsForm())
            for (const Trial& trial : WaysToCast(subject)) LeaveFormMeanwhile(trial);
    }

    std::pair<Vector2, int> FindReach(Trial trial) {
        constexpr int lots = 4;  // some skills draw the lanes in which they strike
        for (trial.lot = 0; trial.lot < lots; ++trial.lot)
            for (float height : heightsOfFlight) {
                for (float distance : distancesTried) {
                    trial.stand = {distance, trial.fighter.flies ? height : 0};
                    if (Hits(trial)) return {trial.stand, trial.lot};
                }
                if (!trial.fighter.flies) break;
            }
        Fail("it hits at no distance");
    }

    bool Hits(const Trial& trial) {
        ++figures.casts;
        return CastActive(trial);
    }

    void ExaminePassive(const Trial& subject) {
        for (const Trial& trial : WaysToCast(subject)) {
            ++figures.casts;
            BearPassive(trial);
        }
    }

    const bool isBrief;
    Figures& figures;
};

void DemandUseOfClasses() {
    std::set<std::string> used{"LastStandSkill"};  // left to the trigger that does the same
    for (auto& path : Assets::Folder("Skills")) {
        auto holder = Assets::Load<GameObject>(path);
        for (auto& skills : {ActiveSkillsOn(holder), PassiveSkillsOn(holder)})
            for (auto& skill : skills) used.insert(skill->skillClassName);
    }
    for (auto& name : skills::SkillClass::Names())
        if (!used.contains(name)) Fail("no shipped skill is a " + name);
}

// A finger that taps stays down for up to 0.15 seconds, on the ground and in the air. Quick taps go on with the combo.
void DemandOneBlowForOneTap(const ShippedFighter& hero) {
    SetPlace(fmt::format("hero {} attacks", hero.groupId));
    auto heroes = config::GetConfig<config::HeroConfig>();
    auto battle = Battle::Begin({.terrain = "", .hero = Battle::NewHero(hero.groupId, 10)});
    auto strikes = [&](const std::string& blow) {
        return battle->hero->GetComponent<skills::SkillComponent>()->character->IsSkillOngoing(blow);
    };
    auto rest = [&] {
        if (!WaitUntil([&] { return Battle::StateOf(battle->hero) == "Idle"; }, 5)) Fail("he doesn't come to rest");
    };
    auto tap = [&](double seconds) {
        battle->Press(ActionType::ATTACK);
        Pass(seconds);
        battle->Release(ActionType::ATTACK);
    };
    const auto combo = heroes->ListCombos(hero.groupId, hero.subId),
               inAir = heroes->ListJumpAttacks(hero.groupId, hero.subId);
    for (double seconds : {0.05, 0.1, 0.15})
        for (auto* blows : {&combo, &inAir}) {
            rest();
            if (blows == &inAir) battle->Press(ActionType::JUMP);
            Pass(0.1);  // held for longer it is a second jump
            battle->Release(ActionType::JUMP);
            Pass(0.05);
            tap(seconds);
            if (!WaitUntil([&] { return strikes(blows->at(0)); }, 0.1)) Fail("a tap brings no blow");
            if (WaitUntil([&] { return strikes(blows->at(1)); }, 0.6))
                Fail(fmt::format("a tap of {} seconds strikes twice, with {}", seconds, blows->at(1)));
        }
    for (double pause : {0.12, 0.16, 0.2, 0.24}) {
        rest();
        bool reachesLast = false;
        for (int taps = 0; taps < 6; ++taps) {
            tap(0.08);
            reachesLast |= WaitUntil([&] { return strikes(combo.back()); }, pause);
        }
        if (!reachesLast) Fail(fmt::format("taps with {} seconds between them don't reach {}", pause, combo.back()));
    }
}

Result RunSkills(double minutes) {
    auto& figures = Shared<Figures>();
    bool held = PlayInOwnProcess([&] {
        WaitForTitle();
        for (auto level : {LogLevel::Information, LogLevel::Warning}) LogStream::Enable(level, false);
        DemandUseOfClasses();
        Examination examination(minutes < 1, figures);
        for (auto& roster : {ShippedHeroes(), ShippedMonsters(), ShippedPets()})
            for (auto& fighter : roster) examination.Examine(fighter);
        for (auto& hero : ShippedHeroes())
            if (hero.subId == 1) {
                DemandOneBlowForOneTap(hero);
                examination.ExamineAncients(hero);
            }
    });
    return {held, fmt::format("{} fighters, {} skills of which {} deal damage, {} casts", figures.fighters,
                              figures.skills, figures.damaging, figures.casts)};
}

const Kind skillSoak("skills", "casts every shipped skill in four ways; under a minute, in one of them", RunSkills);

}
}
