// Plays a real battle. Its hero is called "hero"; the others get their names when they are spawned.
#include "engine/ui/controls.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/movement/character_mediator.h"
#include "game/dungeon/controls/hero_input.h"
#include "game/records/character_data.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/roster.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using battle::ActionType;
using battle::Entity;

// What champion, companion and difficulty set stays here from battle to battle. The battle command
// fills in the rest and begins from it, so those three must come before it to have an effect.
BattlePlan nextBattle;
// The world uses an entity again once its fighter has gone.
struct Named {
    // Notes the id at the moment of naming. It takes a plain entity without a cast, which lets the
    // map be filled straight from what Begin and Spawn return.
    Named(const Ref<Entity>& entity = {}) : entity(entity), uniqueId(entity ? entity->UniqueId : 0) {}
    Ref<Entity> entity;
    std::int64_t uniqueId;
};
// The battle command replaces the whole map, so names from an earlier battle are unknown in the
// next.
std::map<std::string, Named> fighters;
// Made anew by each battle command and null before the first, so the controls can be used only
// after a battle has begun.
Ref<dungeon::HeroInput> hands;  // on the hero's controls

// An unknown name is a mistake in the script and fails. A known one whose fighter has gone gives
// null, also when the world has since used its entity for somebody else, because the id no longer
// matches.
Ref<Entity> Fighter(const std::string& name) {
    auto found = fighters.find(name);
    if (found == fighters.end()) Fail("there is no fighter " + name);
    auto& [entity, uniqueId] = found->second;
    return entity && entity->UniqueId == uniqueId ? entity : nullptr;
}

// Counts from 0: "skill1" gives 0 and "skill3" gives 2. Other names end here too, so this is where
// a misspelt control fails.
int SkillOf(const std::string& control) {
    if (!control.starts_with("skill")) Fail("there is no control " + control);
    return std::stoi(control.substr(5)) - 1;
}

// Names that aren't one of the five plain controls are taken for skills, and SkillOf rejects the
// rest.
void Hold(const std::string& control) {
    if (control == "left") hands->Steer({-1, 0});
    else if (control == "right") hands->Steer({1, 0});
    else if (control == "attack") hands->Attack();
    else if (control == "dash") hands->Dash();
    else if (control == "jump") hands->Jump();
    else hands->CastSkill(SkillOf(control));
}

// Only steering and the attack have an end. Either direction ends the steering, whichever was
// held; for dash, jump and skills this does nothing.
void LetGo(const std::string& control) {
    if (control == "left" || control == "right") hands->EndSteering();
    if (control == "attack") hands->AttackRelease();
}

void Push(const std::string& control) {
    Hold(control);
    // Three pictures at 60 a second.
    Pass(0.05);
    LetGo(control);
}

void Push(const std::string& skill, const Ref<Entity>& fighter) {
    // The press actions of the skills are two apart in the enum, so skill1 adds 0, skill2 adds 2
    // and skill3 adds 4.
    const auto press = ActionType(int(ActionType::CAST_SKILL1) + 2 * SkillOf(skill));
    Battle::Current()->Press(press, fighter);
    Pass(0.05);
    Battle::Current()->Release(press, fighter);
}

// Both bounds are allowed. The condition is written as a negation so that a value that is not a
// number fails too.
void ExpectBetween(const std::string& what, float value, float least, float most) {
    if (!(value >= least && value <= most)) Fail(fmt::format("{} is {}", what, value));
}

// ---- Setting up

const ScriptCommand champion("champion GROUP LEVEL [SKILL] ...",
                             "a bare hero for the next battles, in place of the account's", [](const Words& words) {
                                 std::vector<int> skills;
                                 // The words from the third on are skills, as many as there are;
                                 // with none he gets an empty list.
                                 for (std::size_t i = 2; words.Has(i); ++i) skills.push_back(words.Whole(i));
                                 nextBattle.hero = Battle::NewHero(words.Whole(0), words.Whole(1), skills);
                             });

const ScriptCommand companion("companion GROUP", "the champion takes that pet along", [](const Words& words) {
    const auto pets = ShippedPets();
    const auto pet = std::ranges::find(pets, words.Whole(0), &ShippedFighter::groupId);
    // The pet is given to the champion's own data, so a champion line must come first; the
    // account's hero isn't touched.
    if (pet == pets.end() || !nextBattle.hero) Fail("it needs a champion and a pet with a figure");
    GivePetToTakeAlong(*nextBattle.hero, *pet);
});

const ScriptCommand difficulty("difficulty NAME", "of the monsters in the next battles", [](const Words& words) {
    // Holds for each later battle until another difficulty line.
    nextBattle.difficulty = ToEnum(words[0], config::ScenarioDifficulty::NORMAL);
});

const ScriptCommand begin("battle MAP TERRAIN X [MONSTER] ...", "begins one with the hero at X; such monsters may come",
                          [](const Words& words) {
                              nextBattle.map = words[0];
                              nextBattle.terrain = words[1];
                              nextBattle.heroX = words.Number(2);
                              // Each battle of a run gets the same seed, so a battle plays out the
                              // same whatever came before it in the script.
                              nextBattle.seed = options.seed + 1;
                              // The plan is used again, so the monsters of the last battle must go
                              // before the new ones are added.
                              nextBattle.monsters.clear();
                              for (std::size_t i = 3; words.Has(i); ++i) nextBattle.monsters.push_back(words[i]);
                              const auto hero = Battle::Begin(nextBattle)->hero;
                              // From here on "hero" means this battle's hero and the old names are
                              // dropped.
                              fighters = {{"hero", hero}};
                              // The controls belong to one hero, so each battle gets new ones,
                              // connected and then pointed at him.
                              hands = Make<dungeon::HeroInput>();
                              hands->Connect();
                              hands->target = hero;
                          });

const ScriptCommand spawn(
    "spawn NAME MONSTER X [Y]", "MONSTER is group, sub id and level: 1001_1_3", [](const Words& words) {
        // Y is 0 unless given. A name used twice means the newer fighter from then on; the older
        // one stays in the battle without a name.
        fighters[words[0]] = Battle::Current()->Spawn(words[1], {words.Number(2), words.Number(3, 0)});
    });

// Any word but "on" switches it off.
const ScriptCommand mind("mind FIGHTER on|off", "the hero's is auto-play",
                         [](const Words& words) { Battle::SetMind(Fighter(words[0]), words[1] == "on"); });

const ScriptCommand undying("undying FIGHTER", "he has more health than a script can take",
                            [](const Words& words) { Battle::MakeUndying(Fighter(words[0])); });

const ScriptCommand wound("wound FIGHTER PERCENT", "leaves him so much of his health", [](const Words& words) {
    auto health = Fighter(words[0])->GetComponent<battle::HealthComponent>();
    // The percentage is of his maximum, not of what he has left: 25 with a maximum of 800 sets
    // 200, and it may raise his health as well.
    health->SetCurHealth(health->MaxHealth() * words.Number(1) / 100);
});

const ScriptCommand gizmos("gizmos on|off", "draws the hit boxes and ranges of a battle",
                           [](const Words& words) { battle::SceneGizmoRendererComponent::visible = words[0] == "on"; });

// ---- The controls: left, right, attack, dash, jump, skill1 and so on

const ScriptCommand hold("hold CONTROL", "of the hero, until it is let go", [](const Words& words) { Hold(words[0]); });

const ScriptCommand letGo("let_go CONTROL", "of the hero", [](const Words& words) { LetGo(words[0]); });

const ScriptCommand push("push CONTROL [FIGHTER]", "for three pictures; of others than the hero a skill",
                         [](const Words& words) {
                             // With a fighter named, even "hero", the press goes to the battle and
                             // not through the hero's controls, and only skills are accepted.
                             if (words.Has(1)) Push(words[0], Fighter(words[1]));
                             else Push(words[0]);
                         });

// ---- Pictures

std::string WhoBeginsSkill(std::map<std::string, std::string>& states) {
    // Compares each fighter with the state kept from the last call and returns the name of a foe
    // who has just gone into a skill, or an empty text. The hero's state is kept too, but he never
    // counts. If several begin in the same picture, the last by name is returned.
    std::string striker;
    for (auto& [name, named] : fighters) {
        const std::string now = Battle::StateOf(Fighter(name));
        // Stores the new state for each fighter, not only for a striker, or the next call would
        // see the same beginning again.
        const std::string before = std::exchange(states[name], now);
        if (name != "hero" && now == "Skill" && before != now) striker = name;
    }
    return striker;
}

const ScriptCommand windUps("wind_ups NAME COUNT SECONDS",
                            "that many pictures, each so long after a foe has begun a skill; prints who it is",
                            [](const Words& words) {
                                std::map<std::string, std::string> states;
                                // Only fills in the states: a skill already under way now is not a
                                // beginning.
                                WhoBeginsSkill(states);
                                for (int taken = 1; taken <= words.Whole(1); ++taken) {
                                    std::string striker;
                                    while (striker.empty()) {
                                        Frame();
                                        striker = WhoBeginsSkill(states);
                                    }
                                    // Nobody is looked at during this wait. A foe who begins
                                    // meanwhile and is still at it counts as a striker right
                                    // afterwards, so the next picture may come late in his skill.
                                    Pass(words.Number(2));
                                    // The number has at least two digits, so NAME "slam" gives
                                    // slam-01, slam-02 and so on, which sort in order.
                                    const std::string picture = fmt::format("{}-{:02}", words[0], taken);
                                    SavePicture(picture);
                                    std::puts((picture + ": " + striker).c_str());
                                }
                            });

// ---- Expectations

const ScriptCommand state("state FIGHTER STATE [SECONDS]", "he is in it, or gets there in time; the last is Gone",
                          [](const Words& words) {
                              // Looks the fighter up anew each time, because he may leave the
                              // world during the wait.
                              auto now = [&] { return Battle::StateOf(Fighter(words[0])); };
                              // The state of this moment is tried first; without SECONDS there is
                              // no time to get there later.
                              if (now() != words[1] &&
                                  !WaitUntil([&] { return now() == words[1]; }, words.Number(2, 0)))
                                  Fail("his state is " + now());
                          });

const ScriptCommand health("health FIGHTER LEAST MOST", "in percent of his maximum", [](const Words& words) {
    // The battle gives a share of 1, so half his health is 50 here. Both bounds are allowed.
    ExpectBetween("his health", 100 * Battle::HealthOf(Fighter(words[0])), words.Number(1), words.Number(2));
});

const ScriptCommand hurt("hurt FIGHTER SECONDS", "he loses health within that time", [](const Words& words) {
    auto now = [&] { return Battle::HealthOf(Fighter(words[0])); };
    // The health is noted once, when the wait begins, and each later value is compared with that.
    // A loss that is healed in between shows only while he is below the starting value.
    if (!WaitUntil([&, before = now()] { return now() < before; }, words.Number(1))) Fail("he has not been hurt");
});

const ScriptCommand stands("stands FIGHTER x|y LEAST MOST", "where his feet are", [](const Words& words) {
    // Any word but "x" is read as y.
    Vector3 place = Battle::PlaceOf(Fighter(words[0]));
    ExpectBetween("his " + words[1], words[1] == "x" ? place.x : place.y, words.Number(2), words.Number(3));
});

const ScriptCommand trace("trace SECONDS INTERVAL", "prints state, place and health of all, for tuning",
                          [](const Words& words) {
                              // The end is included: "trace 1 0.25" prints at 0, 0.25, 0.5, 0.75
                              // and 1, five lines. Time also passes after the last one, so the
                              // battle has moved on by 1.25 seconds.
                              for (float time = 0; time <= words.Number(0); time += words.Number(1)) {
                                  std::string line = fmt::format("{:5.2f}", time);
                                  for (auto& [name, named] : fighters) {
                                      auto fighter = Fighter(name);
                                      std::string now = Battle::StateOf(fighter);
                                      // Those who have gone are left out before their place is
                                      // asked for, as there is no entity to ask.
                                      if (now == "Gone") continue;
                                      Vector3 at = Battle::PlaceOf(fighter);
                                      line += fmt::format(" | {} {} {:.2f},{:.2f} {:.0f}%", name, now, at.x, at.y,
                                                          100 * Battle::HealthOf(fighter));
                                  }
                                  std::puts(line.c_str());
                                  Pass(words.Number(1));
                              }
                          });

}
}
