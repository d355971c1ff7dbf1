/*
 * Sets up a raid's battle in steps that depend on each other through the blackboard.
 * InitRaidBattleSystemCmd puts RaidBattleData there and must run before the spawns, which enter
 * each fighter in it. Companions come in a chain: PrepareNext loads one, Spawn dispatches the
 * signal bound below to SpawnRaidCompanionCmd, and then the next is loaded.
 */
#include "game/online/raid/raid_setup.h"
#include "engine/core/guard.h"
#include "engine/scene/context.h"
#include "game/app/service.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/fighters/templates/template_manager.h"
#include "game/online/raid/companion_in_sight.h"
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_mode.h"
#include "game/ui_services/sound_manager.h"

namespace online {

using battle::DamageCalculationSystem;
using battle::DungeonService;
using battle::Entity;
using Args = const Ref<battle::MainCharacterTemplateArgs>&;
using Name = battle::DungeonBlackBoardName;

// The same two objects are listeners and blackboard entries, so the damage gathered by
// OnEntityDealDamage is what readers of RAID_BATTLE_DATA find.
void InitRaidBattleSystemCmd::Execute() {
    auto data = Make<RaidBattleData>(DungeonService::World());
    auto logic = Make<RaidBattleLogic>();
    DamageCalculationSystem::ListenOnDealDamage({data, &RaidBattleData::OnEntityDealDamage});
    DamageCalculationSystem::ListenToEntityDeath({logic, &RaidBattleLogic::OnEntityDie});
    battle::RunSignal<battle::FinishSpawnMonsterSignal>()->Add({logic, &battle::DrawBehindHelpers});
    DungeonService::SetEntry(Name::RAID_BATTLE_DATA, data);
    DungeonService::SetEntry(Name::RAID_BATTLE_LOGIC, logic);
}

static Ref<battle::EntityTemplateManager> Templates() {
    return DungeonService::GetEntry<battle::EntityTemplateManager>(Name::ENTITY_TEMPLATE);
}
static Ref<RaidBattleData> BattleData() { return DungeonService::GetEntry<RaidBattleData>(Name::RAID_BATTLE_DATA); }

// ---- The player's hero

Vector3 SpawnRaidMainCharacterCmd::PositionSpawn() { return RaidBossEnvironmentAssetsPath::SpawnPosition(); }

Ref<Entity> SpawnRaidMainCharacterCmd::CreateEntityFromTemplate(Args args) {
    return Templates()->CreateRaidMainCharacter(args);
}

// The base class finishes the entity before it is entered in the battle's records. The last
// argument is true for the player's own hero and false for companions.
void SpawnRaidMainCharacterCmd::CreateEntityFinish(const Ref<Entity>& entity) {
    SpawnMainCharacterCmd::CreateEntityFinish(entity);
    BattleData()->CreateRecord(entity, *MainCharacterData(), true);
}

// ---- His companions

void InitRaidCompanionsCmd::Execute() {
    // Loading goes on after Execute has returned and calls back into this command, so it is
    // retained until PrepareNext finds no one left. An empty party releases it at once.
    Retain();
    companions = RunningRaid()->TeamData()->Companions;
    PrepareNext();
}

void InitRaidCompanionsCmd::PrepareNext() {
    if (companionCount == companions.size()) return Release();
    // The count moves on before the load starts, so whichever way this one ends, the next call
    // takes the next companion. The copy is captured by value because the callback may run after
    // this method has returned.
    auto companion = companions[companionCount++];
    worker = Make<dungeon::PreloadSkillPrefab>(companion.mainCharacterData, injectionBinder.Get(),
                                               Callback<>(this, [this, companion] { Spawn(companion); }));
    // If the load gives up, the chain skips Spawn and carries on with the next companion.
    worker->GoOnWithout({this, &InitRaidCompanionsCmd::PrepareNext});
    worker->Execute();
}

void InitRaidCompanionsCmd::Spawn(const RaidTeamData::Companion& companion) {
    dungeon::PoolPreloadedEffects();
    // A failed spawn is logged here and PrepareNext still runs; if the error escaped, the command
    // would never be released and the later companions would be missing.
    Guard(LogLevel::Error, [&] {
        battle::RunSignal<SpawnRaidCompanionSignal>()->Dispatch(
            {companion.mainCharacterData, companion.companionIndex});
    });
    PrepareNext();
}

namespace {

// The battle has been paid, so rather without him than not at all.
class SpawnRaidCompanionCmd : public dungeon::AbsSpawnCharacterCmd {
    Inject<SpawnRaidCompanionParameter> parameter;

    void Try(FunctionRef<void()> work) override { Guard(LogLevel::Error, work); }

    Ref<player_data::MainCharacterData> MainCharacterData() override { return parameter->mainCharacterData; }
    Vector3 PositionSpawn() override { return RaidBossEnvironmentAssetsPath::SpawnPosition(); }
    Ref<Entity> CreateEntityFromTemplate(Args args) override { return Templates()->CreateRaidCompanion(args); }
    void CreateEntityFinish(const Ref<Entity>& entity) override {
        BattleData()->CreateRecord(entity, *parameter->mainCharacterData, false);
        CompanionInSight::Watch(entity);
        // The camera can be absent. With several companions, the last one spawned remains its
        // ally.
        if (const auto camera = battle::CameraComponent::OfBattle()) camera->ally = entity;
    }
};

// A namespace-scope object, so the binding is registered during static initialisation, before any
// set-up runs.
const dungeon::Bindings bindings("raid companions", [](Context& context) {
    context.commandBinder->Bind<SpawnRaidCompanionSignal>().To<SpawnRaidCompanionCmd>();
});

}

// ---- The end of the set-up

void RaidBossModeFinishSetupDungeonCmd::PlayBgm() {
    app::Service::Get<ui_services::SoundManager>()->playMusic(ui_services::MusicScene::RAID, 0);
}

}
