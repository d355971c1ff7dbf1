#include "game/battle/hits/death_systems.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/status/character_events.h"
#include "game/battle/status/character_status.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"

namespace battle {

static Registered<CharacterDeathConfigData> characterDeathConfigData;
static Registered<AttackConfigData> attackConfigData;

EntitySuicideSystem::EntitySuicideSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<HealthComponent>(), subscribeSimTime) {}

void EntitySuicideSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto health = entity->GetComponent<HealthComponent>();
    if (!health->IsAlive() || !health->IsSuicideable()) return;
    health->UpdateSuicideCountdown(deltaTime);
    if (!health->IsSuicideable()) health->ChangeToDeath(DeathReason::InstantKill);
}

EntityDeathSystem::EntityDeathSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<CharacterStatusComponent, CharacterMediatorComponent>(),
                                     subscribeSimTime) {}

void EntityDeathSystem::ProcessEntities(const MemberTable& entities) {
    EntityProcessingSystemWithTime::ProcessEntities(entities);
    if (std::exchange(isClearAllCorpse, false)) ClearCorpses();
}

void EntityDeathSystem::Process(const Ref<Entity>& entity, float) {
    auto status = entity->GetComponent<CharacterStatusComponent>();
    auto health = entity->GetComponent<HealthComponent>();
    if (health && health->deathReason != DeathReason::Undefined && !status->Is(Status::Death)) BeginDeath(entity);
    if (!status->Is(Status::Death)) return;

    auto death = Cast<DeathStatus>(status->CurStatus);
    if (isClearAllCorpse) death->Reason = DeathReason::InstantKill;
    if (death->IsExit()) EndDeath(entity, *death);
}

void EntityDeathSystem::BeginDeath(const Ref<Entity>& entity) {
    auto health = entity->GetComponent<HealthComponent>();
    if (health->IsAlive())
        entityWorld->systemManager->GetSystem<DamageCalculationSystem>()->OnEntityDeathNotBecauseOfZeroHealth(entity);
    health->SetCurHealth(0);
    entity->GetComponent<CharacterEventComponent>()->NotifyDeath();

    const auto& model = ModelOf(entity);
    auto timing = model ? model->Get<CharacterDeathConfigData>() : nullptr;
    auto duration = health->deathDuration;
    if (timing && !duration) duration = timing->deathDuration;
    // Never gone at once: his mind takes the effects of his buffs away in the step that finds him dead.
    if (duration) duration = std::max(*duration, entityWorld->SimTimeDelta);
    entity->GetComponent<CharacterStatusComponent>()->ChangeStatus(
        duration ? Make<DeathStatus>(health->deathReason, *duration) : Make<DeathStatus>(health->deathReason));

    if (auto hud = entity->GetComponent<HUDMediatorComponent>()) hud->RemoveBarAndName();
    if (auto navigator = entity->GetComponent<MonsterNavigatorComponent>()) navigator->Remove();
}

void EntityDeathSystem::EndDeath(const Ref<Entity>& entity, DeathStatus& status) {
    const auto& builtFrom = entity->GetComponent<CacheTemplateArgsComponent>()->args;
    bool leavesCorpse = builtFrom->heroData->GetHeroBasicStats()->keepCorpseWhenDie;
    if (auto hud = entity->GetComponent<HUDMediatorComponent>()) hud->Remove();

    if (entity->Tag() != BattleUtils::BOSS_TAG) {
        auto mediator = entity->GetComponent<CharacterMediatorComponent>();
        if (leavesCorpse && status.Reason == DeathReason::Normally) corpses.push_back(mediator->GetGameObject());
        else mediator->DestroyGameObject();
    }

    auto health = entity->GetComponent<HealthComponent>();
    if (health && health->IsKeepEntityAfterDie()) entity->DeletingState = true;
    else entity->Delete();
}

void EntityDeathSystem::ClearCorpses() {
    while (!corpses.empty()) {
        Ref<GameObject> corpse = corpses.back();
        corpses.pop_back();
        if (!corpse) continue;
        auto pooled = corpse->Get<MonsterModelItem>();
        auto pool = DungeonService::GetEntry<MonsterPool>(DungeonBlackBoardName::MONSTER_PREFAB_POOL);
        if (pooled && pool) pool->Return(pooled, true);
        else corpse->Destroy();
    }
}

void ClearAllCorpseCmd::Execute() {
    DungeonService::World()->systemManager->GetSystem<EntityDeathSystem>()->ClearAllCorpse();
}

}
