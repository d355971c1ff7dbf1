/*
 * Puts an effect on living monsters whose id a goal of the stage names, and ends it when they die.
 * OnStageCycle replaces the goals, and Process compares unmarked monsters with them in each step,
 * so latecomers are marked too.
 */
#include "game/battle/crowd/monster_indicator.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/modifiers/modifier_effects.h"
#include "game/battle/terms/effect_path_index.h"

namespace battle {

MonsterIndicatorComponent::MonsterIndicatorComponent(std::string monsterId) : MonsterId(std::move(monsterId)) {}

// Defined here because the header only declares ModifierVfxManager, and unique_ptr needs the full
// type to delete it.
MonsterIndicatorComponent::~MonsterIndicatorComponent() = default;

void MonsterIndicatorComponent::Activate(const Ref<Entity>& entity) {
    if (std::exchange(isActivated, true)) return;
    vfxManager = std::make_unique<ModifierVfxManager>(entity);
    vfxManager->AddVfx(EffectPathIndex::KillIndicator);
}

void MonsterIndicatorComponent::Update(float deltaTime) {
    if (vfxManager) vfxManager->Update(deltaTime);
}

// Is called in each step for a dead monster; after the first call there is no manager left and
// nothing happens. isActivated stays as it is.
void MonsterIndicatorComponent::Deactivate() {
    if (vfxManager) vfxManager->End();
    vfxManager.reset();
}

DungeonIndicatorSystem::DungeonIndicatorSystem(GoalsOfStage goalsOfStage, bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<MonsterIndicatorComponent>(), subscribeSimTime),
      goalsOfStage(std::move(goalsOfStage)) {}

void DungeonIndicatorSystem::OnStageCycle(int stageOrder) { goals = goalsOfStage(stageOrder); }

bool DungeonIndicatorSystem::IsValidTarget(const MonsterIndicatorComponent& indicator) const {
    return std::ranges::any_of(goals, [&](const Goal& goal) {
        // Only the first cookie is compared, and a goal without cookies matches no monster.
        return goal.name == "KillEnemyOfSpecificId" && !goal.cookies.empty() && goal.cookies[0] == indicator.MonsterId;
    });
}

void DungeonIndicatorSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto indicator = entity->GetComponent<MonsterIndicatorComponent>();
    if (!entity->GetComponent<HealthComponent>()->IsAlive()) return indicator->Deactivate();
    if (!indicator->IsActivated() && IsValidTarget(*indicator)) indicator->Activate(entity);
    indicator->Update(deltaTime);
}

}
