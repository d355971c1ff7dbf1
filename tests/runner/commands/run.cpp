// Enters a dungeon of the campaign past the world map, and looks into the run.
#include "engine/core/random.h"
#include "engine/render/camera.h"
#include "engine/render/clips.h"
#include "engine/render/particles.h"
#include "engine/scene/scenes.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/stages/dungeon.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/run.h"

namespace runner {
namespace {

using battle::BattleUtils;
using battle::DungeonService;
using namespace engine;

// The commands load a dungeon by its id, steer the run and check how it goes. Load starts the
// change of scene, and Enter also waits until it is over. The others reach the battle through
// DungeonService, for its signals, its fighters and its systems, and let game time go by with
// Pass, Frame or WaitUntil between two looks at it. Stages finds the dungeon being played, and
// fails with a plain message if there is none.
Ref<dungeon::Dungeon> Stages() {
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
    if (!stages) Fail("no dungeon is being played");
    return stages;
}

// Stages is called for its check alone, so a signal asked for outside a run fails with that
// message.
template <class S>
Ref<S> RunSignal() {
    Stages();
    return DungeonService::Signals()->Get<S>();
}

void Load(const std::string& name) {
    auto campaign = config::Dungeons();
    // A name without an underscore is read as the number of the dungeon, while one such as
    // 1_3_NORMAL is looked up in the campaign. If the campaign cannot read it, -1 goes on to
    // LoadDungeon.
    LoadDungeon(name.find('_') == name.npos ? std::stoi(name) : campaign->ParseNodeId(name).value_or(-1));
}

void Enter(const std::string& name) {
    Load(name);
    WaitUntilLoaded();
}

// A clip is frozen when its speed is 0. A player without a clip does not count, nor does an object
// whose name ends in "afterimage", although its clip may stand still.
bool IsFrozen(ClipPlayer& player) {
    auto clip = player.First();
    return clip && clip->speed == 0 && !player.gameObject->name.ends_with("afterimage");
}

const ScriptCommand luck("luck SEED", "begins the general generator anew",
                         [](const Words& words) { gameRandom.Seed(words.Whole(0)); });

const ScriptCommand luckGoesOn("luck_goes_on SEED", "nobody has seeded it since", [](const Words& words) {
    constexpr int draws = 10'000, any = 1 << 30;
    // Works on a copy of the general generator, so that the check itself takes no number away from
    // the game.
    Random now = gameRandom, sinceThen(words.Whole(0));
    const int next = now.Range(0, any);
    // Draws the seed's sequence again and looks for the number that the game would get next.
    // Finding it means that the generator is still on that sequence. Among 2^30 values, a chance
    // hit within 10,000 draws is about one in 100,000. The check suits only a game that has drawn
    // fewer numbers than that since the seeding.
    for (int i = 0; i < draws; ++i)
        if (sinceThen.Range(0, any) == next) return;
    Fail("it has begun anew");
});

const ScriptCommand enter("dungeon ID", "by its id or as 1_3_NORMAL, free of stamina; until the loading screen lifts",
                          [](const Words& words) { Enter(words[0]); });

const ScriptCommand spoil("spoil TEMPLATE", "it cannot be loaded any more",
                          [](const Words& words) { Assets::Put(words[0], ".txt", ""); });

const ScriptCommand leave("leave_dungeon", "for the main screen, whatever goes on",
                          [](const Words&) { LeaveDungeon(); });

const ScriptCommand left("dungeon_left", "the next scene stands, and nothing of the run is left",
                         [](const Words&) { WaitUntilLeft(); });

const ScriptCommand cutShort("cut_runs ID COUNT",
                             "leaves after 0, 1, 2 … pictures of its scene; objects must not pile up",
                             [](const Words& words) {
                                 std::size_t objectsAtFirst = 0;
                                 // A count of 3 makes three runs, left after 0, 1 and 2 pictures.
                                 // The first sets the measure, and no later one may leave more
                                 // components behind than it did.
                                 for (int pictures = 0; pictures < words.Whole(1); ++pictures) {
                                     Load(words[0]);
                                     WaitUntil(IsInDungeon, sceneChangeSeconds);
                                     for (int i = 0; i < pictures; ++i) Frame();
                                     LeaveDungeon();
                                     WaitUntilLeft();
                                     // Gives objects that are still on their way out a second to
                                     // go before they are counted.
                                     Pass(1);
                                     std::size_t objects = Scenes::All<Component>(true).size();
                                     if (pictures == 0) objectsAtFirst = objects;
                                     if (objects > objectsAtFirst)
                                         Fail(fmt::format("{} components have become {}", objectsAtFirst, objects));
                                 }
                             });

const ScriptCommand autoPlay("auto_play on|off", "the hero's own mind, without a ticket", [](const Words& words) {
    RunSignal<battle::SetEnableAISignal>()->Dispatch(words[0] == "on");
});

const ScriptCommand pause("pause_time on|off", "without the popup", [](const Words& words) {
    RunSignal<battle::PauseDungeonTimeSignal>()->Dispatch(words[0] == "on");
});

const ScriptCommand potion("potion PERCENT EXPECTED", "at this health he asks for one, and then has that",
                           [](const Words& words) {
                               auto health = DungeonService::MainCharacter()->GetComponent<battle::HealthComponent>();
                               // With a maximum of 800 and 25 percent he starts at 200. If the
                               // potion brings him to 440, he has 55 percent, and an expected
                               // value from 54 to 56 passes. No frame runs between the signal and
                               // the reading, so the potion has to work within the dispatch.
                               health->SetCurHealth(health->MaxHealth() * words.Number(0) / 100);
                               RunSignal<battle::UseHpPotionSignal>()->Dispatch(1);
                               float percent = 100 * health->CurHealth() / health->MaxHealth();
                               if (std::abs(percent - words.Number(1)) > 1) Fail(fmt::format("he has {} %", percent));
                           });

const ScriptCommand stage("until_stage NUMBER SECONDS", "it begins in that time", [](const Words& words) {
    auto now = [] { return dungeon::RunData()->GetCurrentStage(); };
    // The number must match exactly, so a run that is already past this stage waits out its time
    // and fails.
    if (!WaitUntil([&] { return now() == words.Whole(0); }, words.Number(1)))
        Fail(fmt::format("it is stage {}", now()));
});

const ScriptCommand boss("until_boss SECONDS", "he comes in that time", [](const Words& words) {
    auto hasCome = [] { return DungeonService::World()->tagManager->IsRegistered(BattleUtils::BOSS_TAG); };
    if (!WaitUntil(hasCome, words.Number(0))) Fail("no boss has come: " + Snapshot());
});

const ScriptCommand bossTurns("boss_turns SECONDS", "he looks away from the hero, but not after that time",
                              [](const Words& words) {
                                  auto boss = DungeonService::World()->tagManager->GetEntity(BattleUtils::BOSS_TAG);
                                  auto body = boss->GetComponent<battle::CharacterMediatorComponent>();
                                  const float hero = Battle::PlaceOf(DungeonService::MainCharacter()).x;
                                  // The side is worked out once, from the places at the start:
                                  // with the hero at 2 and the boss at 5 it is left, and the boss
                                  // is then turned to the right.
                                  const auto toHero =
                                      hero < body->Position().x ? battle::Direction::Left : battle::Direction::Right;
                                  body->UpdateDirection(battle::Opposite(toHero));
                                  Pass(words.Number(0));
                                  // Compared with the side from the start, so the hero must not
                                  // pass the boss during the wait.
                                  if (body->GetDirection() != toHero) Fail("he still looks away");
                              });

const ScriptCommand bossActs("boss_acts SECONDS", "he casts a skill in that time", [](const Words& words) {
    // The boss must already be there; until_boss is the command that waits for him.
    auto boss = DungeonService::World()->tagManager->GetEntity(BattleUtils::BOSS_TAG);
    auto character = boss->GetComponent<battle::SkillComponent>()->character;
    // The wait ends as soon as he is found channeling, so a cast that was already under way when
    // the command began counts too.
    if (!WaitUntil([&] { return character->IsChanneling(); }, words.Number(0))) Fail("he does nothing: " + Snapshot());
});

const ScriptCommand bossCasts("boss_casts SKILL", "whatever he is at: 4200_1_3", [](const Words& words) {
    auto boss = DungeonService::World()->tagManager->GetEntity(BattleUtils::BOSS_TAG);
    auto character = boss->GetComponent<battle::SkillComponent>()->character;
    // The cooldown is cleared first, so that a recent use of the same skill does not stand in the
    // way of this cast.
    character->GetSkillCastingRequirement(words[0])->GetCooldown()->Reset();
    character->CastSkill(words[0]);
});

const ScriptCommand foesFall("foes_fall", "all who are there, as if he had struck them", [](const Words&) {
    // Each foe is turned to dead directly, with the ordinary reason for a death, so its health and
    // defences play no part.
    for (auto foe : DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP))
        foe->GetComponent<battle::HealthComponent>()->ChangeToDeath(battle::DeathReason::Normally);
});

const ScriptCommand controls("controls on|off", "whether input and minds are heard", [](const Words& words) {
    // Input and monster minds are separate systems, and both must be in the given state; the
    // message names the one that is not.
    auto& systems = *DungeonService::World()->systemManager;
    bool on = words[0] == "on";
    if (systems.GetSystem<battle::UniversalInputSystem>()->enable != on) Fail("input is not " + words[0]);
    if (systems.GetSystem<battle::NewMonsterAISystem>()->enable != on) Fail("the minds are not " + words[0]);
});

const ScriptCommand result("until_result Completed|Failed SECONDS", "the dungeon ends so", [](const Words& words) {
    // Whether the wait ran out is ignored on purpose. The result is then still Undefined, which
    // matches neither word, so the comparison below covers both a wrong end and no end at all.
    WaitUntil([] { return Stages()->Result() != dungeon::DungeonResult::Undefined; }, words.Number(1));
    if (ToText(Stages()->Result()) != words[0]) Fail("its result is " + ToText(Stages()->Result()) + ": " + Snapshot());
});

const ScriptCommand still("stands_still SECONDS", "no fighter moves or is hurt, and no effect goes on",
                          [](const Words& words) {
                              Pass(0.3);  // a change from clip to clip comes to its end
                              // The snapshot is plain text, so any difference between the two
                              // counts as movement, and the message can show both.
                              std::string before = Snapshot();
                              Pass(words.Number(0));
                              if (Snapshot() != before) Fail(before + "\nbecame\n" + Snapshot());
                              // Only effects that can be seen count: the main camera draws their
                              // layer, they are playing, and they have particles left. One that
                              // plays on without particles is let through.
                              for (auto& effect : Scenes::All<ParticleSystem>())
                                  if (Camera::Main()->Draws(effect->gameObject->layer) && effect->IsPlaying() &&
                                      effect->Count() > 0)
                                      Fail(effect->gameObject->name + " goes on");
                          });

const ScriptCommand goesOn("goes_on SECONDS", "the battle takes the steps of that time, and no more",
                           [](const Words& words) {
                               int before = BattleUtils::frame;
                               Pass(words.Number(0));
                               int steps = BattleUtils::frame - before;
                               // If a step were 0.02, two seconds would make 100 steps due, and
                               // anything from 80 to 103 would pass. The lower bound leaves room
                               // for moments in which the battle is held, the upper one only for
                               // rounding at the edges.
                               const double due = words.Number(0) / Time::step;
                               if (steps > due + 3 || steps < due * 0.8)  // heavy blows hold it for some
                                   Fail(fmt::format("it took {} steps", steps));
                               // Once that time has passed, no clip may still be held, so a blow
                               // that stopped a fighter must have let him go again.
                               for (auto& player : Scenes::All<ClipPlayer>())
                                   if (IsFrozen(*player)) Fail(player->gameObject->name + " is still frozen");
                           });

}
}
