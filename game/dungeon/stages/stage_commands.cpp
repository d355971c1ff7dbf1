/*
 * Builds the dungeon for a run and reacts to its stage and wave changes. InitDungeonSystemCmd
 * loads a gate object for each configured gate, and when the last has arrived creates environment,
 * dungeon, ticket list and systems and binds them for others to find. During the fight the spawner
 * hands out a ticket for each monster, and the death listener records the fallen under the same
 * ticket, which lets the stage's triggers match the two. The smaller commands at the end update
 * the run data before they tell others.
 */
#include "game/dungeon/stages/stage_commands.h"
#include "engine/core/log.h"
#include "engine/scene/assets.h"
#include "game/battle/battle_field.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/monster_marks.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/crowd/monster_indicator.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/config/dungeon_config.h"
#include "game/config/monster_config.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/results/death_listeners.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/spawning.h"
#include "game/dungeon/stages/dungeon_factory.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/environment.h"
#include "game/dungeon/stages/spawned_monsters.h"
#include "game/tutorial/tutorial_manager.h"

namespace dungeon {

namespace {

// Answers from components fetched once at construction, so the hero must have both by then.
class DefaultCharacter : public Character {
public:
    explicit DefaultCharacter(const Ref<Entity>& hero)
        : health(hero->GetComponent<HealthComponent>()), mediator(hero->GetComponent<CharacterMediatorComponent>()) {}
    Vector3 Position() const override { return mediator->Position(); }
    bool IsDead() const override { return !health->IsAlive(); }

private:
    Ref<HealthComponent> health;
    Ref<CharacterMediatorComponent> mediator;
};

// Turns spawn requests into SpawnMonsterSignal and reports each arrival through a callback. The
// returned reference is empty, as the monster may come later.
class DefaultGameObjectSpawner : public GameObjectSpawner {
public:
    using OnSpawnSuccess = Callback<Ref<GameObject>, int>;
    explicit DefaultGameObjectSpawner(const Ref<InjectionBinder>& injectionBinder)
        : injectionBinder(injectionBinder), spawnMonsterSignal(injectionBinder->Get<SpawnMonsterSignal>()) {}
    // The environment takes the spawner in its constructor, so the spawner can only get the
    // environment afterwards. InitDungeon sets it before the dungeon is built; WriteOff relies on
    // it.
    Ref<DefaultEnvironment> environment;

    Ref<GameObject> SpawnCharacter() override {
        Raise(ErrorKind::NotImplemented, "DefaultGameObjectSpawner: SpawnCharacter not implemented");
    }

    Ref<GameObject> SpawnMonster(const std::string&) override {
        Raise(ErrorKind::NotImplemented, "DefaultGameObjectSpawner: SpawnMonster(id) not implemented");
    }

    Ref<GameObject> SpawnMonster(const std::string& id, float spawnX, float spawnY, SpawnSource spawnSource,
                                 OnSpawnSuccess onSpawnSuccess) override {
        // A refused request takes no ticket and gets no callback. Monsters of the layout are let
        // through even when the stage is won.
        if (spawnSource != SpawnSource::Dungeon_System && IsTooLate()) return {};
        // Looked up on each call, because the list is bound only after this spawner has been made.
        auto list = injectionBinder->Get<SpawnedMonsterList>();
        config::MonsterId kind(id);
        // Taken before the signal goes out, so the monster is filed under the stage that asked for
        // it, even if it arrives after a change of stage.
        int ticket = list->ObtainTicket();
        // Captures id, ticket and callback by value, since the arrival may outlast this call and
        // its reference parameters.
        auto onArrival = [=, this](const Ref<Entity>& monster) {
            if (!monster) return WriteOff(id, ticket, spawnSource, onSpawnSuccess);
            list->MarkMonsterBeatable(ticket, monster->GetComponent<HealthComponent>()->IsBeatable());
            onSpawnSuccess(ModelOf(monster), ticket);
        };
        MobSpawnInfo info{{spawnX, spawnY, 0}, kind.GroupId, kind.SubId, kind.Level, ticket, spawnSource, {}};
        spawnMonsterSignal->Dispatch(info, {this, onArrival});
        return {};
    }

private:
    // The summoner has fallen meanwhile, and the summoned monster would stand among the victors.
    bool IsTooLate() const { return injectionBinder->Get<Dungeon>()->IsStageWon(); }

    // A monster of the layout that could not be made counts as come and gone, or its stage would never end.
    void WriteOff(const std::string& id, int ticket, SpawnSource spawnSource, const OnSpawnSuccess& onSpawnSuccess) {
        // A failed summon just doesn't appear; its summoner gets no callback.
        if (spawnSource != SpawnSource::Dungeon_System) return;
        // Entered among the dead before the ticket is reported, so whoever looks that ticket up
        // finds it there. If one of three monsters fails, the other two deaths then complete the
        // count.
        environment->AddDeadMonster({environment->ElapsedTime(), MonsterType::Normal, id, ticket}, false);
        onSpawnSuccess(nullptr, ticket);
    }

    Ref<InjectionBinder> injectionBinder;
    Ref<SpawnMonsterSignal> spawnMonsterSignal;
};

// Passes deaths on to the environment's record of dead monsters, from which triggers learn that
// their monsters are gone. It hears nothing until Act has been called.
class EntityDeathListener : public RegionObject {
public:
    explicit EntityDeathListener(Ref<DefaultEnvironment> environment) : environment(std::move(environment)) {}
    void Act() { DamageCalculationSystem::ListenToEntityDeath({this, &EntityDeathListener::OnEntityDeath}); }

private:
    void OnEntityDeath(const Ref<Entity>& dead) {
        Log("EntityDeathListener: OnEntityDeath");
        // The order matters: the dead is interrupted first and recorded next, so those told last
        // find the record up to date.
        InterruptTheDead(dead);
        if (dead->Group() == BattleUtils::ENEMY_GROUP) {
            // An enemy without a monster id is neither recorded nor announced. The dead of other
            // groups skip the record but are announced.
            if (!dead->HasComponent<MonsterIdEntityComponent>()) return;
            Record(*dead);
        }
        TellOthersOfDeath(dead);
    }

    // Needs the ticket and skill components as well as the monster id that the caller has checked.
    // The ticket is what links this death to the spawn request.
    void Record(const Entity& dead) {
        Monster monster{environment->ElapsedTime(), MonsterType::Normal,
                        dead.GetComponent<MonsterIdEntityComponent>()->monsterId,
                        dead.GetComponent<SpawnedMonsterTicketComponent>()->ticketId};
        environment->AddDeadMonster(monster, dead.GetComponent<SkillComponent>()->isSpawnByOther);
    }

    Ref<DefaultEnvironment> environment;
};

template <class System>
void AddSystem(const Ref<System>& system, int layer) {
    DungeonService::World()->systemManager->SetSystem(system, GameLoopType::Update, layer);
}

// Translates a stage order, which counts from 1, into a place in stageIds: of three stages, order
// 1 reads place 0 and order 3 place 2, while 0 and 4 raise. The mode must have a current dungeon
// info.
Ref<config::Stage> StageAt(const IBattleModeLogic& mode, int stageOrder) {
    auto info = mode.CurrentlyEnterDungeonInfo();
    if (stageOrder < 1 || stageOrder > std::ssize(info->stageIds))
        Raise(ErrorKind::Index, fmt::format("Dungeon {} has no stage {}", info->id, stageOrder));
    return mode.GetStageInfo(info->stageIds[std::size_t(stageOrder - 1)]);
}

}

// ---- Setting up

void InitDungeonSystemCmd::Execute() {
    // The loads finish after this method returns, so the command is held until InitDungeon
    // releases it in its last step.
    Retain();
    auto configs = dungeonConfig->GatesList();
    // Without gates no load would ever report back, so the set-up goes on directly.
    if (configs.empty()) return OrAbandonRun([&] { InitDungeon(); });

    // The answers go to the world, and so are dropped once the run has been left.
    auto world = DungeonService::World();
    auto onFailure = [self = Ref(this)](const std::string& error) {
        // Several loads may fail; only the first one abandons the run.
        if (!std::exchange(self->hasFailed, true)) AbandonRun(error);
    };
    auto& path = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::GateCollider);
    for (auto& config : configs) {
        auto onLoaded = [self = Ref(this), config, count = configs.size()](const Ref<GameObject>& prefab) {
            OrAbandonRun([&] {
                self->PlaceGate(*config, prefab);
                // The answers may come in any order. With two gates the first arrival finds 1 of 2
                // and waits, the second goes on. A failed load adds no gate, so the set-up can't
                // run with some of them lacking.
                if (self->gates.size() == count) self->InitDungeon();
            });
        };
        Assets::LoadInBackground<GameObject>(path, {world, onLoaded}, {world, onFailure});
    }
}

void InitDungeonSystemCmd::PlaceGate(const Configs::Gate& config, const Ref<GameObject>& prefab) {
    Cookies cookies = config.CookiesList();
    Vector2 place{NumberAt<float>(cookies, 0), NumberAt<float>(cookies, 1)};
    auto gate = Copy(prefab);
    // The name comes from DefaultEnvironment, which is later handed these gates, so both follow
    // one naming rule.
    gate->name = DefaultEnvironment::GateObjectName(config.Id());
    gate->SetPosition({place.x, 0, 0});
    gates.push_back(gate);
}

// The ticket list must hear of a stage before the monitor does.
void InitDungeonSystemCmd::InitDungeon() {
    auto spawner = Make<DefaultGameObjectSpawner>(injectionBinder);
    auto environment =
        Make<DefaultEnvironment>(Make<DefaultCharacter>(DungeonService::MainCharacter()), spawner, gates);
    spawner->environment = environment;
    auto dungeon = DungeonFactory(dungeonConfig, environment).CreateDungeon(battleModeLogic->CurrentlyEnterDungeonId());
    DungeonService::SetEntry(DungeonBlackBoardName::DUNGEON_MONITOR, dungeon);
    AddSystem(Make<DungeonSystem>(dungeon), BattleLayer::stages);
    Make<EntityDeathListener>(environment)->Act();
    if (battleModeLogic->CountsForGoals()) {
        Make<live::MonsterDeathListener>(battleModeLogic);
        Make<live::HeroDeathListener>();
    }

    // Its constructor registers with the dungeon, so creating it here, ahead of the monitor below,
    // is what puts it first.
    auto spawned = Make<SpawnedMonsterList>(dungeon);
    environment->SetSpawnMonsterList(spawned);
    // The spawner asks the binder for this list at each spawn, so it must be bound before the
    // dungeon is started.
    injectionBinder->BindValue<SpawnedMonsterList>(spawned);
    injectionBinder->BindValue<GameObjectSpawner>(spawner, DungeonInjectionName::DUNGEON_GAME_OBJECT_SPAWNER);
    AddSystem(Make<DungeonStateMonitor>(dungeon, CameraComponent::OfBattle(), spawned, environment),
              BattleLayer::stages);
    AddIndicatorSystem(dungeon);

    auto skillSpawner = Make<DefaultMonsterSpawner>(spawner);
    injectionBinder->BindValue<MonsterSpawner>(skillSpawner, DungeonInjectionName::SKILL_MONSTER_SPAWNER);
    DungeonService::SetEntry(DungeonBlackBoardName::SKILL_MONSTER_SPAWNER, skillSpawner);
    // The spawner also looks this up, to refuse summons once the stage is won.
    injectionBinder->BindValue<Dungeon>(dungeon);
    Release();
}

void InitDungeonSystemCmd::AddIndicatorSystem(const Ref<Dungeon>& dungeon) {
    auto system = Make<DungeonIndicatorSystem>([mode = battleModeLogic.Get()](int stageOrder) {
        // Stays empty if the mode has no stage object for that order.
        std::vector<DungeonIndicatorSystem::Goal> goals;
        if (auto stage = StageAt(*mode, stageOrder))
            for (auto& goal : stage->Goals()) goals.push_back({goal.name, goal.cookies});
        return goals;
    });
    // StageAt reads the dungeon info, so without one the system is added but never hears of a
    // stage.
    if (battleModeLogic->CurrentlyEnterDungeonInfo())
        dungeon->ListenToStageCycle(
            {system, [system](int stageOrder, StageCycle) { system->OnStageCycle(stageOrder); }});
    AddSystem(system, BattleLayer::indicators);
}

// ---- Stages and waves

void OnEnterDungeonStageCmd::Execute() {
    // Raises on a bad order before any run data has been touched.
    auto stage = StageAt(**battleModeLogic, stageOrder);
    RunData()->GetDungeonObjectiveManager()->UpdateListGoal(stage->goals);
    RunData()->SetCurrentStage(stageOrder);
    // Sent after the run data is set, so listeners already read the new stage and its goals.
    success->Dispatch();
    TellTutorial(tutorial::TutorialKey::ENTER_STAGE);
}

void OnDungeonStageClearCmd::Execute() {
    RunSignal<ClearAllCorpseSignal>()->Dispatch();
    TellTutorial(tutorial::TutorialKey::CLEAR_STAGE);
}

void ChangeDungeonWaveCmd::Execute() {
    // Stored first, so listeners to the signal below find the new wave in the run data.
    RunData()->SetCurrentWave(wave);
    Log("change wave {}", *wave);
    changed->Dispatch(wave);
}

}
