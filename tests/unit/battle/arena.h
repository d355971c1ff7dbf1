#pragma once
#include "game/battle/battle_field.h"
#include "game/battle/battle_utils.h"
#include "game/battle/templates/template_args.h"
#include "game/config/stat_builders.h"
#include "tests/unit/stage.h"

namespace battle {

// A seeded entity world with the battle's managers on the blackboard, and level ground at height 0.
// It has no systems until a test adds some, or all with StartBattle.
struct Arena : Stage {
    Arena();
    ~Arena() override;

    void StartBattle(BattleMode mode = BattleMode::Adventure);
    template <class System, class... A>
    Ref<System> AddSystem(int layer, A&&... arguments) {
        return world->systemManager->SetSystem(Make<System>(std::forward<A>(arguments)...), GameLoopType::Update,
                                               layer);
    }
    void Step(int steps = 1);  // of the world alone; Frame and Run turn the scene

    // A fighter who can be hit, bear modifiers and die, but has neither movement nor animation nor skills.
    struct DummyPlan {
        const char* group = BattleUtils::ENEMY_GROUP;
        const char* tag = "";
        Vector3 position = {};
        config::EntityStats stats = {.HP = 1000, .Atk = 100};
        bool keepCorpse = false;
    };
    Ref<Entity> Dummy(const DummyPlan& plan);
    Ref<Entity> Dummy();

    Ref<EntityWorld> world;
};

}
