/*
 * Builds a small world in memory for tests of bodies and collisions: an entity world, a floor, and
 * on demand blocks, bodies and systems. The constructor publishes the world, the map's borders and
 * a signal manager through DungeonService, where battle code looks them up, and the destructor
 * clears them again. A test adds the systems it needs, creates bodies and then advances time with
 * Step. ErrorLines stands apart and collects what is logged as an error during its lifetime.
 */
#pragma once
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/status/character_status.h"
#include "game/battle/world/entity_world.h"
#include "tests/unit/stage.h"

namespace battle {

// A world without systems over a floor from x = -20 to 20, and bodies that do only what they are told.
struct Yard : Stage {
    using BoardName = DungeonBlackBoardName;

    // World and terrain are declared at the end of the struct but are initialised before this body
    // runs, so they can be used here.
    Yard() {
        BattleUtils::BeginBattle();
        auto cache = Make<DungeonConfigCacheData>();
        cache->dungeonColliderConfig = terrain->Add<MapColliderBoundariesConfig>();
        cache->dungeonColliderConfig->bottom = terrain;
        DungeonService::SetEntry(BoardName::DUNGEON_CACHE_CONFIG, cache);
        DungeonService::SetEntry(BoardName::ENTITY_WORLD, world);
        DungeonService::SetEntry(BoardName::DUNGEON_SIGNAL_MANAGER, Make<DungeonSignalManager>());
        // Centred half a unit below zero and one unit thick, so that the surface lies exactly at y
        // = 0.
        Block({0, -0.5f}, {40, 1})->SetParent(terrain);
    }
    // The entries are shared by the whole process; without this the next test would find the world
    // of the last one.
    ~Yard() override { DungeonService::Clear(); }

    // The block reaches 2 units to either side in depth, so bodies standing on slightly different
    // rows meet it too.
    static Ref<GameObject> Block(Vector2 center, Vector2 size, Layer layer = Layer::HardBlock) {
        auto block = GameObject::New("Block");
        block->layer = layer;
        block->SetPosition(center);
        block->Add<BoxCollider>()->SetSize({size.x, size.y, 4});
        return block;
    }

    struct Body {
        Ref<Entity> entity;
        Ref<CharacterMediatorComponent> mediator;
        Ref<MovementComponent> movement;
        Ref<CharacterInput> input;
        Ref<CharacterEvent> events;
        Ref<SkillComponent> skills;
        Vector3 At() const { return mediator->Position(); }
    };
    Body NewBody(Vector3 place = {}) {
        auto model = GameObject::New("Body");
        model->Add<ColliderConfigData>()->ownCollider = model->Add<BoxCollider>();
        // The empty braces hold the places of mediator, movement and skills, which need the entity
        // and are filled in below.
        Body body{world->CreateEntity(), {}, {}, Make<CharacterInput>(), Make<CharacterEvent>(), {}};
        auto& entity = *body.entity;
        model->Add<EntityReference>()->Attach(body.entity);
        body.mediator = entity.MakeComponent<CharacterMediatorComponent>(place, model, Layer::NormalEntity);
        // The last value, 9, is the ceiling of the run speed that the movement tests run into.
        body.movement = entity.MakeComponent<MovementComponent>(model->Add<MovementConfigData>(), 0, Direction::Right,
                                                                true, true, 9);
        entity.MakeComponent<CharacterStatusComponent>();
        entity.MakeComponent<CharacterEventComponent>(body.events);
        entity.MakeComponent<CharacterInputComponent>(body.input);
        auto character = Make<DefaultSkillCharacter>(nullptr, DefaultSkillCharacter::Body{});
        body.skills =
            entity.MakeComponent<SkillComponent>(body.entity, character, Make<EquippedSkills>(), nullptr, nullptr);
        // Comes after the last component has been added, so that it covers the full set.
        entity.Refresh();
        return body;
    }

    // The layer is handed on to the system manager together with the system. Until a test calls
    // this, Step moves nobody.
    template <class System>
    Ref<System> AddSystem(int layer) {
        auto system = Make<System>();
        world->systemManager->SetSystem(system, GameLoopType::Update, layer);
        return system;
    }
    // One step is 0.02 s, so fifty of them make a second.
    void Step(int count = 1) {
        for (int i = 0; i < count; ++i) world->Update(0.02f);
    }

    Ref<EntityWorld> world = Make<EntityWorld>();
    Ref<GameObject> terrain = GameObject::New("Terrain");
};

// The error lines written while it lives.
struct ErrorLines {
    // The listener is a member because the same object has to be passed to Remove. It also
    // captures this, so it must be gone from the log before the list of lines is destroyed.
    ErrorLines() { LogStream::Lines().Add(listener); }
    ~ErrorLines() { LogStream::Lines().Remove(listener); }
    std::vector<std::string> all;
    Callback<LogLine> listener = [this](const LogLine& line) {
        if (line.level >= LogLevel::Error && !line.routine) all.push_back(line.message);
    };
};

}
