/*
 * Holds the single blackboard behind the battle's shared objects and looks up those asked for most
 * often, each under its fixed name and type.
 */
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/status/character_events.h"
#include "game/battle/world/entity_world.h"

namespace battle {

using Name = DungeonBlackBoardName;

BlackBoard& DungeonService::Board() {
    // Built at the first call, so it is ready even for code that runs during static
    // initialisation. The board itself outlives each battle, which is why its entries have to be
    // emptied through Clear.
    static BlackBoard blackBoard;
    return blackBoard;
}

Ref<EntityWorld> DungeonService::World() { return GetEntry<EntityWorld>(Name::ENTITY_WORLD); }

Ref<Entity> DungeonService::MainCharacter() { return GetEntry<Entity>(Name::MAIN_CHARACTER); }

Ref<Entity> DungeonService::CameraEntity() { return GetEntry<Entity>(Name::ENTITY_CAMERA); }

Ref<DungeonObserverManager> DungeonService::Observer() {
    return GetEntry<DungeonObserverManager>(Name::DUNGEON_OBSERVER_MANAGER);
}

Ref<DungeonSignalManager> DungeonService::Signals() {
    return GetEntry<DungeonSignalManager>(Name::DUNGEON_SIGNAL_MANAGER);
}

Ref<DungeonConfigCacheData> DungeonService::ConfigCache() {
    return GetEntry<DungeonConfigCacheData>(Name::DUNGEON_CACHE_CONFIG);
}

Ref<InjectionBinder> DungeonService::Binder() { return GetEntry<InjectionBinder>(Name::DUNGEON_INJECTION_BINDER); }

}
