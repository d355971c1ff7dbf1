// Enters a dungeon of the campaign past the world map, and looks into the run.
#include "engine/render/clips.h"
#include "engine/render/particles.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/dungeon_service.h"
#include "game/dungeon/dungeon_signals.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/lobby/main_scene_entry.h"
#include "game/lobby/main_scene_popup.h"
#include "game/skills/fighter/skill_component.h"
#include "game/ui_services/scene_loader.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using app::SignalManager;
using battle::BattleUtils;
using dungeon::DungeonService;
using namespace engine;

constexpr double patience = 20;  // seconds for a change of scene

bool IsLoading() { return app::Service::Get<app::GameStaticData>()->IsInLoadingScene(); }

Ref<dungeon::Dungeon> Stages() {
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(dungeon::DungeonBlackBoardName::DUNGEON_MONITOR);
    if (!stages) Fail("no dungeon is being played");
    return stages;
}

template <class S>
Ref<S> RunSignal() {
    Stages();
    return DungeonService::Signals()->Get<S>();
}

void Load(const std::string& name) {
    auto campaign = config::GetConfig<config::DungeonConfig>();
    int id = name.find('_') == name.npos ? std::stoi(name) : campaign->ParseNodeId(name).value_or(-1);
    auto node = campaign->GetDungeonInfo(id);
    if (!node) Fail("there is no dungeon " + name);
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<dungeon::AdventureModeLogic>(node));
}

void Enter(const std::string& name) {
    Load(name);
    if (!WaitUntil([] { return !IsLoading(); }, patience)) Fail("the loading screen stays");
}

void Leave() {
    auto showMainScreen = [] { SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch(); };
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(false, showMainScreen, 0);
}

void WaitUntilLeft() {
    if (!WaitUntil([] { return Scenes::Active() != "Dungeon" && !IsLoading(); }, patience)) Fail("the run goes on");
    if (DungeonService::Binder() || DungeonService::Signals()) Fail("the blackboard isn't empty");
    if (app::Service::Get<app::GameStaticData>()->isPaused) Fail("the game is still paused");
}

// The battle's clock, and of each fighter his place, his health and how far his clips and particles have come.
std::string Snapshot() {
    std::string all = fmt::format("step {}", BattleUtils::frame);
    for (auto side : {BattleUtils::ALLIANCE_GROUP, BattleUtils::ENEMY_GROUP})
        for (Ref<battle::Entity> fighter : DungeonService::World()->groupManager->GetEntities(side)) {
            auto body = fighter->GetComponent<battle::CharacterMediatorComponent>();
            auto health = fighter->GetComponent<battle::HealthComponent>();
            all += fmt::format(" | {:.1f} {}", body->Position().x, health->CurHealth());
            for (auto& player : body->GetGameObject()->AllBelow<ClipPlayer>())
                if (auto clip = player->First()) all += fmt::format(" {} {}", clip->name, clip->time);
            for (auto& particles : body->GetGameObject()->AllBelow<ParticleSystem>())
                if (particles->IsPlaying()) all += fmt::format(" {}", particles->PlaybackTime());
        }
    return all;
}

const ScriptCommand enter("dungeon ID", "by its id or as 1_3_NORMAL, free of stamina; until the loading screen lifts",
                          [](const Words& words) { Enter(words[0]); });

const ScriptCommand spoil("spoil TEMPLATE", "it cannot be loaded any more",
                          [](const Words& words) { Assets::Put(words[0], ".txt", ""); });

const ScriptCommand leave("leave_dungeon", "for the main screen, whatever goes on", [](const Words&) { Leave(); });

const ScriptCommand left("dungeon_left", "the next scene stands, and nothing of the run is left",
                         [](const Words&) { WaitUntilLeft(); });

const ScriptCommand cutShort("cut_runs ID COUNT",
                             "leaves after 0, 1, 2 … pictures of its scene; objects must not pile up",
                             [](const Words& words) {
                                 std::size_t objectsAtFirst = 0;
                                 for (int pictures = 0; pictures < words.Whole(1); ++pictures) {
                                     Load(words[0]);
                                     WaitUntil([] { return Scenes::Active() == "Dungeon"; }, patience);
                                     for (int i = 0; i < pictures; ++i) Frame();
                                     ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
                                     Leave();
                                     WaitUntilLeft();
                                     Pass(1);
                                     std::size_t objects = Scenes::All<Component>(true).size();
                                     if (pictures == 0) objectsAtFirst = objects;
                                     if (objects > objectsAtFirst)
                                         Fail(fmt::format("{} components have become {}", objectsAtFirst, objects));
                                 }
                             });

const ScriptCommand autoPlay("auto_play on|off", "the hero's own mind, without a ticket", [](const Words& words) {
    RunSignal<dungeon::SetEnableAISignal>()->Dispatch(words[0] == "on");
});

const ScriptCommand pause("pause_time on|off", "without the popup", [](const Words& words) {
    RunSignal<dungeon::PauseDungeonTimeSignal>()->Dispatch(words[0] == "on");
});

const ScriptCommand potion("potion PERCENT EXPECTED", "at this health he asks for one, and then has that",
                           [](const Words& words) {
                               auto health = DungeonService::MainCharacter()->GetComponent<battle::HealthComponent>();
                               health->SetCurHealth(health->MaxHealth() * words.Number(0) / 100);
                               RunSignal<dungeon::UseHpPotionSignal>()->Dispatch(1);
                               float percent = 100 * health->CurHealth() / health->MaxHealth();
                               if (std::abs(percent - words.Number(1)) > 1) Fail(fmt::format("he has {} %", percent));
                           });

const ScriptCommand stage("until_stage NUMBER SECONDS", "it begins in that time", [](const Words& words) {
    auto now = [] { return DungeonService::Data()->GetCurrentStage(); };
    if (!WaitUntil([&] { return now() == words.Whole(0); }, words.Number(1)))
        Fail(fmt::format("it is stage {}", now()));
});

const ScriptCommand boss("until_boss SECONDS", "he comes in that time", [](const Words& words) {
    auto hasCome = [] { return DungeonService::World()->tagManager->IsRegistered(BattleUtils::BOSS_TAG); };
    if (!WaitUntil(hasCome, words.Number(0))) Fail("no boss has come: " + Snapshot());
});

const ScriptCommand bossActs("boss_acts SECONDS", "he casts a skill in that time", [](const Words& words) {
    auto boss = DungeonService::World()->tagManager->GetEntity(BattleUtils::BOSS_TAG);
    auto character = boss->GetComponent<skills::SkillComponent>()->character;
    if (!WaitUntil([&] { return character->IsChanneling(); }, words.Number(0))) Fail("he does nothing: " + Snapshot());
});

const ScriptCommand controls("controls on|off", "whether input and minds are heard", [](const Words& words) {
    auto& systems = *DungeonService::World()->systemManager;
    bool on = words[0] == "on";
    if (systems.GetSystem<battle::UniversalInputSystem>()->enable != on) Fail("input is not " + words[0]);
    if (systems.GetSystem<battle::NewMonsterAISystem>()->enable != on) Fail("the minds are not " + words[0]);
});

const ScriptCommand result("until_result Completed|Failed SECONDS", "the dungeon ends so", [](const Words& words) {
    WaitUntil([] { return Stages()->Result() != dungeon::DungeonResult::Undefined; }, words.Number(1));
    if (ToText(Stages()->Result()) != words[0]) Fail("its result is " + ToText(Stages()->Result()) + ": " + Snapshot());
});

const ScriptCommand still("stands_still SECONDS", "no fighter moves or is hurt", [](const Words& words) {
    Pass(0.3);  // a change from clip to clip comes to its end
    std::string before = Snapshot();
    Pass(words.Number(0));
    if (Snapshot() != before) Fail(before + "\nbecame\n" + Snapshot());
});

const ScriptCommand goesOn("goes_on SECONDS", "the battle takes the steps of that time, and no more",
                           [](const Words& words) {
                               int before = BattleUtils::frame;
                               Pass(words.Number(0));
                               int steps = BattleUtils::frame - before;
                               if (std::abs(float(steps) - words.Number(0) / Time::step) > 3)
                                   Fail(fmt::format("it took {} steps", steps));
                               for (auto& player : Scenes::All<ClipPlayer>())
                                   if (auto clip = player->First(); clip && clip->speed == 0)
                                       Fail(player->gameObject->name + " is still frozen");
                           });

}
}
