#pragma once
#include "game/app/time_engines.h"
#include "game/battle/terms/battle_mode.h"
#include "game/battle/world/entity_world.h"

namespace battle {

// The layers in which the systems of a battle run.
struct BattleLayer {
    static constexpr int movement = 1, minds = 2, actions = 4, damage = 5, status = 6, stages = 9, deaths = 10,
                         inputRequests = 11, characterInput = 12, challengeLevelUp = 17, stageEffects = 18,
                         navigation = 19, camera = 20, indicators = 21, gizmos = 100;
};

// Gives a world the systems that every battle has. The cooldown manager and the configuration cache must be on the
// blackboard. Nobody moves, acts or is hurt until they are enabled.
void AddBattleSystems(const Ref<EntityWorld>& world, BattleMode battleMode);
void EnableBattleSystems(const Ref<EntityWorld>& world, bool on);

// Updates a world with each step of the game loop.
class DungeonFrameTimeSubcribe : public Object, public app::SimTimeObserver {
public:
    void SubcribeUpdate(const Ref<EntityWorld>& world) { entityWorld = world; }
    void UnSubcribeUpdate() { entityWorld = nullptr; }
    void SetEnableSimTime(bool on) { enableSimTime = on; }
    void OnSimTime(std::uint32_t dt) override;

private:
    Ref<EntityWorld> entityWorld;
    bool enableSimTime = true;
};

}
