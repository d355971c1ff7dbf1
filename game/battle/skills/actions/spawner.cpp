#include "game/battle/skills/actions/spawner.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/environment.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/fighter/skill_component.h"

namespace battle::actions {

static void JumpToDestination(const Ref<Entity>& minion, const SpawnMonster& record, const Arrival& arrival) {
    auto direction = arrival.destinationX < arrival.spawnX ? Direction::Left : Direction::Right;
    Face(minion, direction);
    JumpData jump;
    jump.SetData(record.onSpawnJumpHeight, record.onSpawnJumpDurationReachMaxHeight,
                 record.onSpawnJumpDurationLandGround, std::abs(arrival.spawnX - arrival.destinationX));
    minion->GetComponent<MovementComponent>()->AddMovingRequest(Make<JumpRequest>(AccessLevel::HighAccess, jump));
}

void Welcome(const Ref<GameObject>& spawned, const SpawnMonster& record, const Arrival& arrival) {
    spawned->SetPosition({spawned->Position().x, arrival.height, spawned->Position().z});
    Ref<Entity> minion = spawned->Get<EntityReference>()->entity;
    if (record.onSpawnMovementType == OnSpawnMovementType::Jump) JumpToDestination(minion, record, arrival);
    minion->GetComponent<SkillComponent>()->isSpawnByOther = true;
    minion->GetComponent<HealthComponent>()->SetSuicideCountdown(record.suicideAfterSeconds);
}

Spawner::Spawner(Ref<Character> caster, Ref<Environment> environment, Ref<MonsterSpawner> monsterSpawner,
                 const Ref<EventFrame>& eventFrame)
    : caster(std::move(caster)),
      environment(std::move(environment)),
      monsterSpawner(std::move(monsterSpawner)),
      minions(eventFrame->spawnMonster) {
    for (int i = 0; i < minions->spawnMonsterCount; ++i)
        pendingFrames.push_back(minions->spawnDelay + minions->interval * float(i));
}

void Spawner::Update(float dt) {
    elapsed += dt;
    for (std::size_t i = pendingFrames.size(); i-- > 0 && !pendingFrames.empty();) {
        if (pendingFrames[i] > elapsed) continue;
        pendingFrames.erase(pendingFrames.begin() + std::ptrdiff_t(i));
        Spawn();
    }
}

void Spawner::Spawn() {
    Vector2 base = BasePosition();
    float scatteredX = SkillUtils::RandomAmplitude(base.x, minions->spawnXAxisAmplitude, minions->spawnXAxisDensity);
    float height = SkillUtils::RandomAmplitude(base.y, minions->spawnYAxisAmplitude, minions->spawnYAxisDensity);
    auto withinMap = [&](float x) { return SkillUtils::ClampXByMap(x, minions->padding, *environment); };

    bool jumps = minions->onSpawnMovementType == OnSpawnMovementType::Jump;
    Arrival arrival{withinMap(jumps ? base.x : scatteredX), withinMap(scatteredX), height};
    monsterSpawner->Spawn(
        minions->spawnMonsterId, arrival.spawnX, height,
        [record = minions, arrival](const Ref<GameObject>& spawned, int) { Welcome(spawned, *record, arrival); });
}

Vector2 Spawner::BasePosition() const {
    switch (minions->coordinateOrigin) {
        case CoordinateOrigin::WorldPosition: return minions->offsetPosition;
        case CoordinateOrigin::CasterPosition:
            return Vector2(caster->Position()) + caster->Mirrored(minions->offsetPosition);
        case CoordinateOrigin::MapCenterPosition:
            return SkillUtils::GetMapCenterPosition(environment) + caster->Mirrored(minions->offsetPosition);
        default: return {};
    }
}

}
