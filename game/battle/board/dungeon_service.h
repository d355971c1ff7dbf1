/*
 * Gives battle code one shared place to find the objects of a run without being handed them. An
 * object is filed with SetEntry under one of the names below, then fetched by that name and the
 * type expected. The shortcuts look on the board anew at each call, so an object must be filed
 * before the code that needs it runs.
 */
#pragma once
#include "game/battle/world/black_board.h"

namespace engine {
class InjectionBinder;
}

namespace battle {
using namespace engine;

// Declarations are enough to hand out a Ref; code that uses the object itself must include its
// header.
class DungeonConfigCacheData;
class DungeonObserverManager;
class DungeonSignalManager;
class Entity;
class EntityWorld;

// Setter and getter meet through the text alone. Two entries with the same text would share one
// place, so a new one must differ from those here.
struct DungeonBlackBoardName {
    static constexpr std::string_view ENTITY_WORLD = "EntityWorld";
    static constexpr std::string_view MAIN_CHARACTER = "m";
    static constexpr std::string_view ENTITY_TEMPLATE = "entityTemplate";
    static constexpr std::string_view ENTITY_CAMERA = "camera";
    static constexpr std::string_view ROUTINE_RUNNER = "routineRunner";
    static constexpr std::string_view DUNGEON_CACHE_CONFIG = "dungeonConfig";
    static constexpr std::string_view DUNGEON_SIGNAL_MANAGER = "dungeonSignalManager";
    static constexpr std::string_view HUD_CONFIG_INSCENE = "HudConfig";
    static constexpr std::string_view DUNGEON_MONITOR = "dungeonMonitor";
    static constexpr std::string_view DUNGEON_RESOURCE_COLLECTED = "dungeonResourcesCollected";
    static constexpr std::string_view SKILL_PREFAB_POOL = "skillPrefabPool";
    static constexpr std::string_view SKILL_MONSTER_SPAWNER = "skillMonsterSpawner";
    static constexpr std::string_view DUNGEON_DATA_MANAGER = "dungeonDataManager";
    static constexpr std::string_view SKILL_COOLDOWN_MANAGER = "skillCooldownManager";
    static constexpr std::string_view DUNGEON_OBSERVER_MANAGER = "dungeonObserver";
    static constexpr std::string_view GIZMOS = "gizmos";
    static constexpr std::string_view VFX_POOL = "vfxPool";
    static constexpr std::string_view MONSTER_PREFAB_POOL = "monsterPrefabPool";
    static constexpr std::string_view HUD_PREFAB_POOL = "hudPool";
    static constexpr std::string_view DUNGEON_EQUIPMENT_OBTAINED_NOTIFY_CACHE = "DungeonEquipmnetObtainedNotify";
    static constexpr std::string_view HELL_MODE_LOGIC = "hellModeLogic";
    static constexpr std::string_view INPUT_MAPPING_DATA = "inputMappingData";
    static constexpr std::string_view RAID_BATTLE_DATA = "raidBattleData";
    static constexpr std::string_view RAID_BATTLE_LOGIC = "raidBattleLogic";
    static constexpr std::string_view DUNGEON_INJECTION_BINDER = "DungeonInjectionBinder";
};

// The objects of the running battle, by name. What hasn't been set is none:
//     DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL)
class DungeonService {
public:
    static void SetEntry(std::string_view name, const Ref<Object>& value) { Board().SetEntry(name, value); }
    // The compiler can't tie T to the name, so the caller must know what kind of object is filed
    // there.
    template <class T>
    static Ref<T> GetEntry(std::string_view name) {
        return Board().GetEntry<T>(name);
    }
    // Afterwards the getters give none until entries are set again, so code that may run between
    // two battles must check.
    static void Clear() { Board().ClearEntry(); }

    // Those most often asked for.
    static Ref<EntityWorld> World();
    static Ref<Entity> MainCharacter();
    static Ref<Entity> CameraEntity();
    static Ref<DungeonObserverManager> Observer();
    static Ref<DungeonSignalManager> Signals();
    static Ref<DungeonConfigCacheData> ConfigCache();
    static Ref<InjectionBinder> Binder();  // of the run's context

private:
    static BlackBoard& Board();
};

}
