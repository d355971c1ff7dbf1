/*
 * Puts both fighters into the ring and prepares how the duel is decided. The two spawn commands
 * fill in the steps of AbsSpawnCharacterCmd from the running duel, the left data for the player's
 * hero and the right data for the opponent, and announce each finished entity by a signal. The
 * other commands load the opponent's skills, listen for deaths and put an overlay on a replay.
 * They share the running duel and the dungeon's entries, so the hero must be entered there before
 * others look for him.
 */
#include "game/online/duel/duel_setup.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/crowd/place_in_crowd.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/results/win_effect.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/environment.h"
#include "game/fighters/templates/template_manager.h"
#include "game/online/duel/duel_interface.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_signals.h"
#include "game/ui_services/utils.h"

namespace online {

using app::SignalManager;
using battle::BattleUtils;
using battle::DungeonService;
using battle::Entity;
using battle::RunSignal;
using Args = const Ref<battle::MainCharacterTemplateArgs>&;
using Name = battle::DungeonBlackBoardName;

static Ref<battle::EntityTemplateManager> Templates() {
    return DungeonService::GetEntry<battle::EntityTemplateManager>(Name::ENTITY_TEMPLATE);
}

// ---- The player's hero

void SpawnArenaMainCharacterCmd::BeforeSpawn() { RunSignal<battle::DisableInputAndAISignal>()->Dispatch(true); }
Ref<MainCharacterData> SpawnArenaMainCharacterCmd::MainCharacterData() { return RunningDuel()->leftData; }
Vector3 SpawnArenaMainCharacterCmd::PositionSpawn() { return ArenaEnvironmentAssetsPath::HeroSpawnPosition(); }

Ref<Entity> SpawnArenaMainCharacterCmd::CreateEntityFromTemplate(Args args) {
    return Templates()->CreateArenaCharacter(args);
}

void SpawnArenaMainCharacterCmd::CreateEntityFinish(const Ref<Entity>& entity) {
    // The hero is entered and tied to the input mapping before the signals go out, so that their
    // listeners find both in place.
    DungeonService::SetEntry(Name::MAIN_CHARACTER, entity);
    DungeonService::GetEntry<battle::InputMappingDataManager>(Name::INPUT_MAPPING_DATA)->SetMain(entity);
    RunSignal<battle::OnSpawnMainCharacterSignal>()->Dispatch(entity);
    // The run's own signal has gone out just before; this one goes through the application's
    // SignalManager, for listeners outside the run.
    SignalManager::Get<OnSpawnLeftArenaCharacterSignal>()->Dispatch(MainCharacterData(), entity);
}

// ---- The opponent

Ref<MainCharacterData> SpawnArenaEnemyCmd::MainCharacterData() { return RunningDuel()->rightData; }
Vector3 SpawnArenaEnemyCmd::PositionSpawn() { return ArenaEnvironmentAssetsPath::EnemySpawnPosition(); }
Ref<Entity> SpawnArenaEnemyCmd::CreateEntityFromTemplate(Args args) { return Templates()->CreateArenaEnemy(args); }

void SpawnArenaEnemyCmd::CreateEntityFinish(const Ref<Entity>& entity) {
    // The mediator and the movement component are each given the direction. The opponent stands on
    // the right, so both must say left for him to face the hero.
    entity->GetComponent<battle::CharacterMediatorComponent>()->UpdateDirection(battle::Direction::Left);
    entity->GetComponent<battle::MovementComponent>()->UpdateDirection(battle::Direction::Left);
    battle::ModelOf(entity)->GetOrAdd<battle::PlaceInCrowd>();  // he too never stays hidden behind the hero
    SignalManager::Get<OnSpawnRightArenaCharacterSignal>()->Dispatch(MainCharacterData(), entity);
}

void ArenaPreloadSkillPrefabCommand::Execute() {
    // Holds the command open while the loading runs. It comes before the worker starts, so that
    // OnComplete finds something to release even if it is called at once.
    Retain();
    // Kept in a member, so that the worker lives until its callback has come.
    worker = Make<dungeon::PreloadSkillPrefab>(RunningDuel()->rightData, injectionBinder.Get(),
                                               Callback<>(this, &ArenaPreloadSkillPrefabCommand::OnComplete));
    worker->Execute();
}

void ArenaPreloadSkillPrefabCommand::OnComplete() {
    // The effects are pooled before Release, so that they are ready when the command counts as
    // done.
    dungeon::PoolPreloadedEffects();
    Release();
}

void ArenaEnemyDeathListenerCmd::Execute() {
    auto environment =
        DungeonService::World()->systemManager->GetSystem<dungeon::DungeonStateMonitor>()->GetDefaultEnvironment();
    // The usual check for dead monsters is switched off, and the listener below reports the
    // victory in its place.
    environment->DisableDefaultLogicCheckMonsterDeath();
    auto onDeath = [environment](const Ref<Entity>& dead) {
        if (dead->Group() == BattleUtils::ENEMY_GROUP) environment->ManualSetAllMonstersDead();
        // Compared at the moment of death, so the listener may be set up before the hero is
        // entered. This test is independent of the one above; each death is judged by itself.
        if (dead == DungeonService::MainCharacter()) dungeon::ThrowHeroClear();
    };
    battle::DamageCalculationSystem::ListenToEntityDeath({environment, onDeath});
}

// ---- The replay's overlay

void InitArenaReplayUICmd::Execute() {
    // A duel that is really fought keeps its controls and gets no overlay.
    if (!RunningDuel()->IsReplay()) return;
    auto view = ArenaInterfaceView::OfRun();
    auto controls = view->gameObject->GetBelow<dungeon::UserButtonInputLayout>();
    controls->gameObject->SetActive(false);
    controls->JoyStick->gameObject->SetActive(false);
    // Added below the interface's own object, so the overlay goes away together with it.
    ui_services::Utils::AddChild("GUIPrefabs/Dungeon/ReplayContainer", view->gameObject);
}

}
