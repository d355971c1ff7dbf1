#pragma once
#include "game/app/time_engines.h"
#include "game/battle/terms/battle_layer.h"
#include "game/battle/terms/battle_mode.h"
#include "game/battle/world/entity_world.h"

namespace battle {

// Gives a world the systems that every battle has. SkillCooldownManager and DungeonConfigCacheData must be on the
// blackboard. Nobody moves, acts or is hurt until they are enabled.
void AddBattleSystems(const Ref<EntityWorld>& world, BattleMode battleMode);
void EnableBattleSystems(const Ref<EntityWorld>& world, bool on);

// Updates a world with each step of the game loop.
class DungeonFrameTimeSubscribe : public Object, public app::SimTimeObserver {
public:
    void SubscribeUpdate(const Ref<EntityWorld>& world) { entityWorld = world; }
    void UnSubscribeUpdate() { entityWorld = nullptr; }
    void SetEnableSimTime(bool on) { enableSimTime = on; }
    void OnSimTime(std::uint32_t dt) override;

private:
    Ref<EntityWorld> entityWorld;
    bool enableSimTime = true;
};

}
