#pragma once
#include "game/battle/world/entity_system.h"
#include <memory>

namespace battle {

class ModifierVfxManager;

// The mark over a monster that the stage asks the player to kill. It comes once and never returns.
class MonsterIndicatorComponent : public IComponent {
public:
    explicit MonsterIndicatorComponent(std::string monsterId);
    ~MonsterIndicatorComponent() override;
    const std::string MonsterId;

    bool IsActivated() const { return isActivated; }
    void Activate(const Ref<Entity>& entity);
    void Update(float deltaTime);
    void Deactivate();

private:
    std::unique_ptr<ModifierVfxManager> vfxManager;
    bool isActivated = false;
};

// Marks the monsters that the goals of the current stage name.
class DungeonIndicatorSystem : public EntityProcessingSystemWithTime {
public:
    struct Goal {
        std::string name;
        std::vector<std::string> cookies;
    };
    using GoalsOfStage = std::function<std::vector<Goal>(int stageOrder)>;  // the first stage is 1

    explicit DungeonIndicatorSystem(GoalsOfStage goalsOfStage, bool subscribeSimTime = true);
    void OnStageCycle(int stageOrder);  // at its start, clearing and end alike
    bool IsValidTarget(const MonsterIndicatorComponent& indicator) const;

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;

private:
    GoalsOfStage goalsOfStage;
    std::vector<Goal> goals;
};

}
