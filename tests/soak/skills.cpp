// Every shipped fighter casts each of his skills by the buttons, at a foe who only stands there.
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/factory/dependencies.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/config/hero_config.h"
#include "game/dungeon/controls/hero_input.h"
#include "game/fighters/templates/model_setup.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/drills/drill.h"
#include "tests/soak/soak.h"

namespace soak {
namespace {

using namespace battle;
using namespace runner;

// FindReach stops at the first distance that hits, so this order decides where the foe stands in
// the later casts of a skill.
constexpr float distancesTried[] = {1.5f, 3, 4.5f, 6, 8, 0.5f, 10, 12, -1.5f, -3};
// Tried only for fighters who fly; the others always get a height of 0.
constexpr float heightsOfFlight[] = {1, 0.3f, 3};
constexpr int lots = 4;  // some skills draw the lanes in which they strike

struct Figures {
    int fighters = 0, skills = 0, damaging = 0, casts = 0;
};

// Takes a fighter's skills one by one. WaysToCast makes the trials of a skill, FindReach settles
// where the foe must stand for it, and the remaining trials are cast with that stand. The figures
// belong to the caller and have to outlive the examination.
class Examination {
public:
    Examination(bool isBrief, Figures& figures) : isBrief(isBrief), figures(figures) {}

    void Examine(const ShippedFighter& fighter) {
        ++figures.fighters;
        for (auto& skill : fighter.activeSkills)
            if (!fighter.IsForm() || !skill->skillStatsId.ends_with("_1"))  // no state of a form casts its combo
                ExamineActive({fighter, skill});
        for (auto& skill : fighter.passiveSkills) ExaminePassive({fighter, skill});
        // Here the trial carries no skill, only the name of the weapon's passive.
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
        // The ways lie in the order left, right, interrupted left, interrupted right. The count
        // moves on by one with each call, so that a brief run goes round the four: seed 5 and a
        // count of 2 give 7 % 4 = 3, the interrupted cast to the right.
        std::size_t turn = (unsigned(options.seed) + unsigned(figures.skills++)) % ways.size();
        return isBrief ? std::vector{ways[turn]} : ways;
    }

    // For a skill that deals damage, the first uninterrupted trial searches the reach, the other
    // uninterrupted one must hit from the same stand, and the interrupted ones are cast there
    // without having to hit. In a brief run whose one way is interrupted no reach is searched, and
    // the trial keeps the stand it came with.
    void ExamineActive(const Trial& subject) {
        const bool mustHit = subject.skill->DealsDamage();
        figures.damaging += mustHit;
        std::optional<std::pair<Vector2, int>> reach;  // where it struck, and with which lot
        for (Trial& trial : WaysToCast(subject)) {
            if (mustHit && !trial.interrupted && !reach) {
                reach = FindReach(trial);
                // The search has already cast this trial with success, so it isn't cast again.
                continue;
            }
            if (reach) std::tie(trial.stand, trial.lot) = *reach;
            // Hits comes first in the condition because the cast must take place even where
            // nothing is demanded of its outcome.
            if (!Hits(trial) && mustHit && !trial.interrupted) Fail("it misses, but hits when he faces the other way");
        }
        if (mustHit && config::GetConfig<config::HeroConfig>()->IsActiveSkill(subject.skill->skillStatsId)) {
            DemandThatItHitsWhoIsClose(subject);
            if (!StrikesUnderBlows(subject)) Fail("a blow breaks it off before it strikes");
        }
        if (subject.fighter.kind == ShippedFighter::Monster) FallForTheNext(subject);
        if (subject.fighter.IsForm())
            for (const Trial& trial : WaysToCast(subject)) LeaveFormMeanwhile(trial);
    }

    // That is where most foes are when a player presses it.
    void DemandThatItHitsWhoIsClose(Trial trial) {
        for (float distance : {0.8f, 1.6f}) {
            trial.stand = {distance, 0};
            bool hits = false;
            for (trial.lot = 0; trial.lot < lots && !hits; ++trial.lot) hits = Hits(trial);
            if (!hits) Fail(fmt::format("it passes over a foe who is {} away", distance));
        }
    }

    // Goes through all heights and distances with one lot before it takes the next. That is at
    // most 40 casts for a fighter on the ground (4 lots, 10 distances) and 120 for one who flies.
    // Nothing is returned after Fail, so Fail must not come back.
    std::pair<Vector2, int> FindReach(Trial trial) {
        for (trial.lot = 0; trial.lot < lots; ++trial.lot)
            for (float height : heightsOfFlight) {
                for (float distance : distancesTried) {
                    trial.stand = {distance, trial.fighter.flies ? height : 0};
                    if (Hits(trial)) return {trial.stand, trial.lot};
                }
                // On the ground the other heights would only repeat the same stands.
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

// Gathers the class names of the active and passive skills on the prefabs in the Skills folder,
// then fails at the first registered class that none of them names.
void DemandUseOfClasses() {
    std::set<std::string> used{"LastStandSkill"};  // left to the trigger that does the same
    for (auto& path : Assets::Folder("Skills")) {
        auto holder = Assets::Load<GameObject>(path);
        for (auto& skills : {ActiveSkillsOn(holder), PassiveSkillsOn(holder)})
            for (auto& skill : skills) used.insert(skill->skillClassName);
    }
    for (auto& name : SkillClass::Names())
        if (!used.contains(name)) Fail("no shipped skill is a " + name);
}

// Taps at the attack button, in a battle of their own.
class Taps {
public:
    enum Where { AtFoe, Alone, InAir };  // at one who only stands there
    Taps(const ShippedFighter& hero, Where where) {
        const std::string foe = "1008_1_10";
        battle = Battle::Begin({.terrain = "", .hero = Battle::NewHero(hero.groupId, 10), .monsters = {foe}});
        const auto heroes = config::GetConfig<config::HeroConfig>();
        // Blow numbers count within this list, so blow 0 in the air is the first jump attack and
        // not the first of the combo.
        blows = where == InAir ? heroes->ListJumpAttacks(hero.groupId, hero.subId)
                               : heroes->ListCombos(hero.groupId, hero.subId);
        if (where == AtFoe) {
            // He stands 1.6 to the right of the hero, without a mind and undying, so that he
            // neither walks off nor falls before the last tap.
            const auto standing = battle->Spawn(foe, {Battle::PlaceOf(battle->hero).x + 1.6f, 0});
            Battle::SetMind(standing, false);
            Battle::MakeUndying(standing);
        }
        button = Make<dungeon::HeroInput>();
        button->Connect();
        button->target = battle->hero;
        Pass(1.5);
        if (where != InAir) return;
        // The jump comes last and only 0.15 seconds are let pass, so that the hero is still in the
        // air when the caller taps.
        button->Jump();
        Pass(0.15);
    }

    // True as soon as the blow strikes, the first being 0.
    bool Bring(std::size_t blow, int taps, double held, double pause) {
        const auto character = battle->hero->GetComponent<SkillComponent>()->character;
        const auto strikes = [&] { return character->IsSkillOngoing(blows.at(blow)); };
        for (int i = 0; i < taps; ++i) {
            button->Attack();
            if (WaitUntil(strikes, held)) return true;
            button->AttackRelease();
            if (WaitUntil(strikes, i + 1 < taps ? pause : 0.6)) return true;
        }
        return false;
    }

private:
    Ref<Battle> battle;
    Ref<dungeon::HeroInput> button;
    std::vector<std::string> blows;
};

// A finger that taps stays down for up to a quarter of a second.
void DemandOneBlowForOneTap(const ShippedFighter& hero) {
    SetPlace(fmt::format("hero {} attacks", hero.groupId));
    for (auto where : {Taps::Alone, Taps::InAir})
        for (double held : {0.05, 0.15, 0.25}) {
            if (!Taps(hero, where).Bring(0, 1, held, 0)) Fail("a tap brings no blow");
            // Needs a battle of its own: the call above returns as soon as blow 0 strikes and
            // can't tell whether blow 1 would follow.
            if (Taps(hero, where).Bring(1, 1, held, 0)) Fail(fmt::format("a tap of {} seconds strikes twice", held));
        }
    // Goes up by a sixtieth of a second at a time, so that a pause at which the taps are misread
    // isn't stepped over. Blow 2 is the third one, which two taps must never bring.
    for (double pause = 0.1; pause < 0.3; pause += 1.0 / 60)
        if (Taps(hero, Taps::Alone).Bring(2, 2, 0.15, pause))
            Fail(fmt::format("two taps with {:.2f} seconds between them strike three times", pause));

    struct Rhythm {
        int taps;
        double perSecond;
    };
    // Holding and pause together make one period: at 2.5 taps a second that is 0.4 seconds, 0.08
    // down and 0.32 up. At 7 a second about 0.06 are left between the taps.
    for (auto [taps, perSecond] : {Rhythm{6, 2.5}, {3, 3.5}, {3, 4.5}, {3, 5.5}, {3, 7}})
        if (!Taps(hero, Taps::AtFoe).Bring(2, taps, 0.08, 1 / perSecond - 0.08))
            Fail(fmt::format("{} taps, {} a second, don't bring the third blow", taps, perSecond));
}

Result RunSkills(double minutes) {
    auto& figures = Shared<Figures>();
    bool held = PlayInOwnProcess([&] {
        WaitForTitle();
        for (auto level : {LogLevel::Information, LogLevel::Warning}) LogStream::Enable(level, false);
        DemandUseOfClasses();
        // The minutes only choose between brief and full; they don't limit how long the run takes.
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
