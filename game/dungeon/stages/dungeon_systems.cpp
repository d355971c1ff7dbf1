/*
 * Connects a dungeon to the running battle. DungeonSystem steps the dungeon and the run's data and
 * reacts to spawned monsters, while DungeonStateMonitor listens to the dungeon's events and turns
 * them into run signals, camera changes and kills. The result is not an event but is polled in
 * each step. The monitor also tells the environment which stage has begun, and the environment's
 * check for living monsters depends on that.
 */
#include "game/dungeon/stages/dungeon_systems.h"
#include "engine/core/log.h"
#include "engine/scene/assets.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/monster_marks.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/stages/environment.h"
#include "game/dungeon/stages/spawned_monsters.h"

namespace dungeon {

DungeonSystem::DungeonSystem(Ref<Dungeon> dungeon) : dungeon(std::move(dungeon)), dungeonDataManager(RunData()) {
    // Subscribed from construction on and independent of enableUpdate, which stops only Process:
    // monsters that spawn while the dungeon is paused are still handled.
    RunSignal<FinishSpawnMonsterSignal>()->Add(this, &DungeonSystem::OnMonsterSpawned);
}

void DungeonSystem::Process(float deltaTime) {
    if (!enableUpdate) return;
    dungeon->Update(deltaTime);
    dungeonDataManager->Update(deltaTime);
}

// Among other heroes he has a brighter one from the start.
static void LightHeroAtBoss() {
    const auto& hero = ModelOf(DungeonService::MainCharacter());
    if (!hero->Find("OwnGround") && !hero->Find("GroundAtBoss"))
        Copy(Assets::Load<GameObject>("Effects/GroundAtBoss"), hero);
}

// Every enemy joins the camera's crowd, but all after the tag check is for bosses. Without a
// battle camera the light and the warning still happen.
void DungeonSystem::OnMonsterSpawned(const Ref<Entity>& monster) {
    auto camera = CameraComponent::OfBattle();
    if (camera && monster->Group() == BattleUtils::ENEMY_GROUP) camera->AddToCrowd(ModelOf(monster));
    if (monster->Tag() != BattleUtils::BOSS_TAG) return;
    if (camera) camera->foe = ModelOf(monster);
    LightHeroAtBoss();
    // DisableBossWarningEffect silences just this signal; the camera's foe and the hero's light
    // are set regardless.
    if (enableBossWarningFx) RunSignal<StartBossWarningEffectSignal>()->Dispatch(monster);
}

// The first parameter has a name other than the member's on purpose of scope: in the body, a
// parameter called dungeon would hide the member and already be moved from.
DungeonStateMonitor::DungeonStateMonitor(Ref<Dungeon> watched, Ref<CameraComponent> cameraComponent,
                                         Ref<SpawnedMonsterList> sml, Ref<DefaultEnvironment> env)
    : dungeon(std::move(watched)),
      cameraComponent(std::move(cameraComponent)),
      spawnedMonsterList(std::move(sml)),
      env(std::move(env)) {
    dungeon->ListenToStageCycle({this, &DungeonStateMonitor::OnStageCycle});
    dungeon->ListenToGateCycle({this, &DungeonStateMonitor::OnGateCycle});
    dungeon->ListenToDungeonEvent({this, &DungeonStateMonitor::OnDungeonEvent});
    dungeon->ListenToStageWaveCycle({this, &DungeonStateMonitor::StageWaveCycle});
}

void DungeonStateMonitor::Process(float) {
    // previousResult doubles as a latch. While it is Undefined the dungeon is asked again in each
    // step; the first other value is announced and then blocks further calls.
    if (previousResult != DungeonResult::Undefined) return;
    previousResult = dungeon->Result();
    if (previousResult == DungeonResult::Completed) {
        Log("DUNGEON COMPLETED");
        RunSignal<DungeonWinSignal>()->Dispatch();
    } else if (previousResult == DungeonResult::Failed) {
        Log("DUNGEON Failed");
        RunSignal<DungeonFailedSignal>()->Dispatch();
    }
}

void DungeonStateMonitor::OnStageCycle(int stageOrder, StageCycle cycle) {
    if (cycle == StageCycle::Start) {
        ChangeCameraBoundaries(stageOrder);
        RunSignal<OnEnterDungeonStageSignal>()->Dispatch(stageOrder);
        // The environment changes stage only after the signal is dispatched. Until this line it
        // still checks the monsters of the stage before.
        env->OnStageStart(stageOrder);
    } else if (cycle == StageCycle::Clear) {
        // Leftover monsters are killed before the clear signal goes out.
        KillWhatIsLeftOf(stageOrder);
        RunSignal<OnDungeonStageClearSignal>()->Dispatch(stageOrder);
    }
}

void DungeonStateMonitor::OnGateCycle(int, GateCycle cycle) {
    if (cycle == GateCycle::Opened) cameraComponent->AddControl(Make<OpenGateCameraControl>(CameraAccessLevel::God));
}

void DungeonStateMonitor::OnDungeonEvent(DungeonEvent event) {
    // Without this reset Process would keep returning early, and a restarted dungeon could
    // announce neither victory nor defeat.
    if (event == DungeonEvent::Restart) previousResult = DungeonResult::Undefined;
}

void DungeonStateMonitor::StageWaveCycle(int, int waveOrder, WaveCycle cycle) {
    if (cycle == WaveCycle::Start) RunSignal<ChangeDungeonWaveSignal>()->Dispatch(waveOrder);
}

// Stage 2 looks for an object "Stage2", whose children Left and Right must both exist and give the
// limits in x. A stage without such an object keeps the current boundaries.
void DungeonStateMonitor::ChangeCameraBoundaries(int stageNumber) {
    auto stage = DungeonService::ConfigCache()->dungeonCameraConfig->Find(fmt::format("Stage{}", stageNumber));
    if (!stage) return;
    // Starts from the current boundaries, since only the left and right points are replaced.
    auto bounds = cameraComponent->GetBoundaries();
    bounds.SetLeftPoint(true, stage->Find("Left")->Position().x);
    bounds.SetRightPoint(true, stage->Find("Right")->Position().x);
    cameraComponent->SetBoundaries(bounds, stageNumber > 1);
}

// Goes through all entities with a ticket and kills the living ones whose ticket belongs to this
// stage. If the stage issued tickets 4 and 5, and monsters 5 and 9 are alive, only 5 dies.
void DungeonStateMonitor::KillWhatIsLeftOf(int stageOrder) {
    auto tickets = spawnedMonsterList->ListAllSpawnedMonsterOfStage(stageOrder);
    for (const auto& monster :
         entityWorld->entityManager->GetEntities(battle::Aspect::All<SpawnedMonsterTicketComponent>())) {
        int ticket = monster->GetComponent<SpawnedMonsterTicketComponent>()->ticketId;
        auto health = monster->GetComponent<HealthComponent>();
        if (!health->IsAlive() ||
            std::ranges::count(tickets, ticket, &SpawnedMonsterList::SpawnedMonster::ticketId) == 0)
            continue;
        health->ChangeToDeath(DeathReason::InstantKill);
        // Death alone is not relied on to end a skill in progress, so it is interrupted here as
        // well.
        monster->GetComponent<SkillComponent>()->character->InterruptOngoingSkills();
    }
}

// OnSimTime divides its whole-number step by 1000 before Update, so a step of 50 advances the
// dungeon by 0.05.
DungeonLoop::DungeonLoop(const Ref<Dungeon>& dungeon) : dungeon(Required(dungeon, "dungeon")) {}

// Passes on StartUp and ShutDown only; stepping the dungeon is left to DungeonLoop.
DungeonSubSystem::DungeonSubSystem(const Ref<Dungeon>& dungeon) : dungeon(Required(dungeon, "dungeon")) {}

}
