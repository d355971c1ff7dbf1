#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/status/character_events.h"
#include "game/battle/world/entity_world.h"

namespace dungeon {

using Name = DungeonBlackBoardName;

battle::BlackBoard& DungeonService::Board() {
    static battle::BlackBoard blackBoard;
    return blackBoard;
}

Ref<battle::EntityWorld> DungeonService::World() { return GetEntry<battle::EntityWorld>(Name::ENTITY_WORLD); }

Ref<battle::Entity> DungeonService::MainCharacter() { return GetEntry<battle::Entity>(Name::MAIN_CHARACTER); }

Ref<battle::Entity> DungeonService::CameraEntity() { return GetEntry<battle::Entity>(Name::ENTITY_CAMERA); }

Ref<battle::DungeonObserverManager> DungeonService::Observer() {
    return GetEntry<battle::DungeonObserverManager>(Name::DUNGEON_OBSERVER_MANAGER);
}

Ref<DungeonSignalManager> DungeonService::Signals() {
    return GetEntry<DungeonSignalManager>(Name::DUNGEON_SIGNAL_MANAGER);
}

Ref<DungeonConfigCacheData> DungeonService::ConfigCache() {
    return GetEntry<DungeonConfigCacheData>(Name::DUNGEON_CACHE_CONFIG);
}

Ref<InjectionBinder> DungeonService::Binder() { return GetEntry<InjectionBinder>(Name::DUNGEON_INJECTION_BINDER); }

}
