/*
 * Builds the set of systems that runs a battle and drives their world from the game's clock.
 * AddBattleSystems registers each system in a layer and leaves the main ones switched off;
 * EnableBattleSystems later turns those on or off together. From then on OnSimTime passes each
 * step of the clock to the world, as long as a world is subscribed and simulated time is enabled.
 */
#include "game/battle/battle_field.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/camera/camera_system.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/hits/death_systems.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/movement_system.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_system.h"
#include "game/battle/status/character_status.h"

namespace battle {

template <class System, class... A>
static Ref<System> Add(const Ref<EntityWorld>& world, int layer, A... arguments) {
    return world->systemManager->SetSystem(Make<System>(arguments...), GameLoopType::Update, layer);
}

// Within a layer they run in this order.
void AddBattleSystems(const Ref<EntityWorld>& world, BattleMode battleMode) {
    Add<NewMonsterAISystem>(world, BattleLayer::minds);
    Add<UniversalInputSystem>(world, BattleLayer::inputRequests);
    Add<CharacterInputSystem>(world, BattleLayer::characterInput);
    // Three systems share the actions layer: cooldowns run first, then the state machines, and the
    // skills, added further down, last.
    Add<SkillCooldownSystem>(world, BattleLayer::actions);
    Add<CharacterStateMachineSystem>(world, BattleLayer::actions);
    Add<DamageCalculationSystem>(world, BattleLayer::damage, battleMode);
    Add<CharacterStatusSystem>(world, BattleLayer::status);
    auto movement = Add<MovementSystem>(world, BattleLayer::movement);
    Add<SkillSystem>(world, BattleLayer::actions);
    Add<EntityDeathSystem>(world, BattleLayer::deaths);
    Add<CameraSystem>(world, BattleLayer::camera);
    Add<EntitySuicideSystem>(world, BattleLayer::stages);

    movement->SetMovementInfluenceByEnvironmentConfig(
        DungeonService::ConfigCache()->GetMovementInfluenceByEnvironmentConfig());
    // Comes last, since the switch looks up systems that must already be registered.
    EnableBattleSystems(world, false);
}

void EnableBattleSystems(const Ref<EntityWorld>& world, bool on) {
    // Only these six are switched. Character input, cooldowns, status, deaths and the camera keep
    // the setting they have.
    const SystemManager& systems = *world->systemManager;
    systems.GetSystem<UniversalInputSystem>()->enableUpdate = on;
    systems.GetSystem<MovementSystem>()->enableUpdate = on;
    systems.GetSystem<NewMonsterAISystem>()->enableUpdate = on;
    systems.GetSystem<DamageCalculationSystem>()->enableUpdate = on;
    systems.GetSystem<SkillSystem>()->enableUpdate = on;
    systems.GetSystem<CharacterStateMachineSystem>()->enableUpdate = on;
}

void DungeonFrameTimeSubscribe::OnSimTime(std::uint32_t dt) {
    if (!enableSimTime || !entityWorld) return;
    // A few skills ask the general generator, from which screens draw too: a replay must find it as the duel did.
    gameRandom.Seed(int(unsigned(BattleUtils::randomSeed) - unsigned(BattleUtils::frame)));
    // The clock counts milliseconds and the systems seconds: a dt of 50 becomes 0.05.
    entityWorld->Update(float(dt) / 1000.0f);
}

}
