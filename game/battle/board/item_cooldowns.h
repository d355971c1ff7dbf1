#pragma once
#include "game/battle/world/entity_system.h"
#include <map>

namespace battle {

// The cooldowns of a battle's items, such as the health potion. Ready is at most 0.
class SkillCooldownManager : public RegionObject {
public:
    static constexpr int HP_POTION = 6;

    void SetupCooldown(int id, double cooldown);  // the first for an id holds
    void ResetCooldown(int id);                   // starts it
    float GetCooldown(int id) const;
    void Update(float deltaTime);

private:
    struct CooldownData {
        double originalCooldown = 0, currentCooldown = 0;
    };
    std::map<int, CooldownData> cooldowns;
};

// Counts down the manager that is on the blackboard when it is made.
class SkillCooldownSystem : public EntitySystemWithTime {
public:
    SkillCooldownSystem();

protected:
    void Process(float deltaTime) override { skillCooldownManager->Update(deltaTime); }

private:
    Ref<SkillCooldownManager> skillCooldownManager;
};

}
