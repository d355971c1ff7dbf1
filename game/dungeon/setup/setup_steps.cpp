/*
 * Prepares a battle: loads scenery and camera, creates the entity world and its clock, adds the
 * systems, fills the pools, applies boosts and aims the camera at the hero. Steps hand results on
 * through the blackboard, the injection binder and the config cache, so order matters: the systems
 * need the world, the battle camera needs the loaded prefab. A loading step holds the sequence by
 * counting open requests. A missing required asset ends the run; a missing effect does not.
 */
#include "game/dungeon/setup/setup_steps.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "game/app/system.h"
#include "game/battle/battle_field.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_data.h"
#include "game/config/game_constants.h"
#include "game/doors/boost_items.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/dungeon/hud/markers.h"
#include "game/dungeon/layout/dungeon_layout.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/battle_assets.h"
#include "game/dungeon/setup/preloading.h"
#include "game/fighters/templates/template_manager.h"

namespace dungeon {
using Name = DungeonBlackBoardName;
using Template = const Ref<GameObject>&;

static Ref<InjectionBinder> Binder() { return DungeonService::Binder(); }

// ---- Steps that load

void LoadingStep::Execute() {
    // Retain comes first because a load may answer after Execute has returned. The closing
    // CountDown gives back the one that stack starts with, so answers arriving while Begin is
    // still asking cannot finish the step early. With two requests stack goes 1, 2, 3, then 2 here
    // and 0 after both answers.
    Retain();
    Begin();
    CountDown();
}

void LoadingStep::Try(FunctionRef<void()> work) { OrAbandonRun(work); }

// The count goes up before the load starts, so an immediate answer finds its own place in it. A
// failure does not count down: OnLoaded stays out of reach, and only the first failure raises an
// error.
void LoadingStep::Need(const std::string& path, Callback<Ref<GameObject>> use) {
    ++stack;
    auto onLoaded = [this, use](Template prefab) {
        Try([&] {
            use(prefab);
            CountDown();
        });
    };
    auto onFailure = [this](const std::string& error) {
        if (std::exchange(failed, true)) return;
        Try([&] { Raise(ErrorKind::MissingKey, "The battle cannot begin without " + error); });
    };
    LoadTemplate(path, {this, onLoaded}, {this, onFailure});
}

void LoadingStep::Want(const std::string& path, Callback<Ref<GameObject>> use) {
    ++stack;
    auto onLoaded = [this, use](Template prefab) {
        Try([&] {
            use(prefab);
            CountDown();
        });
    };
    // Failure counts as an answer too, so the step goes on without the asset.
    auto onFailure = [this] { Try([this] { CountDown(); }); };
    LoadTemplate(path, {this, onLoaded}, {this, onFailure});
}

void LoadingStep::CountDown() {
    if (--stack == 0) OnLoaded();
}

void LoadingStep::Finish() {
    // Release lets the following steps run, and their exceptions can surface here. OrAbandonRun is
    // called directly because a subclass may soften Try to mere logging, which must not swallow
    // their failures.
    OrAbandonRun([this] { Release(); });
}

// ---- The battlefield

void InitBattleEnvironmentCmd::Begin() {
    // Answers may come in any order, since each callback fills cache fields of its own and reads
    // none of the others.
    auto paths = RunningMode()->BattleEnvironmentAssetsPath();
    auto cache = DungeonService::ConfigCache();
    Need(paths->CameraPath(), [cache](Template camera) { cache->mainCamera = Copy(camera); });
    Need(paths->TerrainPath(), [cache](Template terrain) { cache->dungeonVisual = Copy(terrain); });
    Need(paths->PrefabConfigMonsterSpawnPath(), [cache, paths](Template layout) {
        auto inspector = layout->Get<DungeonConfigInspector>();
        cache->dungeonConfig = paths->DungeonConfigAdapter(inspector);
        cache->dungeonConfigInspector = inspector;
    });
    Need(paths->TerrainColliderPath(), [cache](Template colliders) {
        cache->dungeonColliderConfig = Copy(colliders)->Get<MapColliderBoundariesConfig>();
    });
    Need(paths->StageCameraPath(), [cache](Template bounds) { cache->dungeonCameraConfig = bounds; });
    Need(paths->EnvironmentInfluenceConfigPath(), [cache](Template influence) {
        cache->movementInfluenceByEnvironmentConfig = influence->Get<MovementInfluenceByEnvironmentConfig>();
    });
}

// ---- The world

void InitEntityWorldCmd::Execute() {
    auto world = Make<EntityWorld>();
    DungeonService::SetEntry(Name::ENTITY_WORLD, world);
    auto clock = Binder()->Get<DungeonFrameTimeSubscribe>();
    clock->SubscribeUpdate(world);
    Binder()->Get<app::GameLoop>()->RegisterSimTimeObserver(clock);
}

void InitEntityTemplateCmd::Execute() {
    auto templates = Make<EntityTemplateManager>();
    templates->Init(DungeonService::World());
    DungeonService::SetEntry(Name::ENTITY_TEMPLATE, templates);
}

void InitBattleFieldSystemCmd::Execute() {
    DungeonService::SetEntry(Name::ROUTINE_RUNNER, Cast<Object>(Binder()->Get<app::RoutineRunner>()));
    AddBattleSystems(DungeonService::World(), RunningMode()->BattleMode());
    AddMarkerSystems(DungeonService::World());
    // The config exists only once InitBattleEnvironmentCmd has loaded the layout;
    // SpawnMainCharacterCmd takes the hero's starting point from this binding.
    Binder()->BindValue<Configs::DungeonConfig>(DungeonService::ConfigCache()->dungeonConfig);
}

// ---- Pools

void InitMonsterPoolCommand::Execute() {
    Log("InitMonsterPoolCommand");
    auto pool = Make<MonsterPool>(Binder()->Get<Templates>(PreloadedTemplates::MONSTERS));
    pool->Warmup();
    Binder()->BindValue<MonsterPool>(pool);
    DungeonService::SetEntry(Name::MONSTER_PREFAB_POOL, pool);
}

void InitEffectPoolCommand::Begin() {
    for (auto& path : EffectTablePaths()) Want(path);
}

void InitEffectPoolCommand::OnLoaded() {
    auto pool = BuildEffectPool(*Binder()->Get<PreloadPool>());
    Binder()->BindValue<EffectPool>(pool);
    DungeonService::SetEntry(Name::VFX_POOL, pool);
    // Overriding OnLoaded drops the base version's Finish, so without this call the set-up would
    // stay held.
    Finish();
}

// ---- The interface

void InitBattleInterfaceCmd::Execute() { RunningMode()->GetDungeonInterfaceLogic()->Instantiate(); }

// The mark in the run data is what the hero's spawn goes by later, for automatic play and for the
// bonus icons.
static bool TakeAlong(items::BoostItemType type) {
    if (!IsUsedBoostItem(type, RunningMode()->BattleMode())) return false;
    RunData()->SetUseBoostItem(type, true);
    return true;
}

void InitBoostItemCmd::Execute() {
    using enum items::BoostItemType;
    auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    auto data = RunData();
    if (TakeAlong(HpPotion)) Binder()->Get<DungeonInterfaceView>()->AddPotionButton();
    // CanGainExp is asked first, so a hero who cannot gain experience does not have the ticket
    // marked as used and gets no icon for it.
    if (CanGainExp(*RunningMode()->MainCharacterData()) && TakeAlong(BonusExpGainTicket))
        data->AddBonusExpGained(float(constants.bonusExpGainTicketValue));
    if (TakeAlong(BonusSoulGainTicket)) data->AddBonusSoulGained(float(constants.bonusSoulGainTicketvalue));
    TakeAlong(AutoTicket);
}

// ---- The camera

void InitBattleCameraCmd::Execute() {
    auto entity = DungeonService::World()->CreateEntity();
    auto component = MakeCamera();
    // Registered under the base type, so that a lookup of CameraComponent also finds a subclass
    // returned by an overriding MakeCamera.
    entity->AddComponent<CameraComponent>(component);
    component->SetCamera(DungeonService::ConfigCache()->mainCamera->Get<Camera>());
    DungeonService::SetEntry(Name::ENTITY_CAMERA, entity);
}

Ref<CameraComponent> InitBattleCameraCmd::MakeCamera() { return Make<CameraComponent>(); }

void SetMainCameraTargetCmd::Execute() {
    auto hero = DungeonService::MainCharacter()->GetComponent<CharacterMediatorComponent>();
    CameraComponent::OfBattle()->SetTarget(hero->GetGameObject(), CameraAccessLevel::Manual);
}

static void BindSetupSteps(Context& context) {
    context.commandBinder->Bind<InitBattleCameraSignal>().To<InitBattleCameraCmd>();
}
static const Bindings bindings("set-up steps", BindSetupSteps);

}
