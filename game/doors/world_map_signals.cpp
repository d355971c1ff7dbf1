#include "game/doors/world_map_signals.h"
#include "game/config/dungeon_config.h"
#include "game/doors/last_places.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"

namespace lobby {
using player_data::CurrentHero;

ShowWorldmapParameter::ShowWorldmapParameter(ShowWorldMapType type, const ShowWorldmapOptions& options)
    : ShowWorldmapOptions(options), type(type) {
    nodeTarget = GenerateNodeTarget();
}

int ShowWorldmapParameter::GenerateNodeTarget() {
    if (type == ShowWorldMapType::SpecificNode) return specificNodeId;
    auto& road = *CurrentHero()->worldMapData;
    const int enteredLast = Places()->lastAdventureDungeonId;
    const bool isOpen = enteredLast != -1 && road.GetNodeProgress(enteredLast)->status != NodeStatus::LOCKED;
    if (type == ShowWorldMapType::CurrentNode && isOpen) return enteredLast;
    type = ShowWorldMapType::HighestNode;
    auto highest = WorldMapUtils::GetHighestPlayableNode(road, *config::Dungeons());
    return highest ? highest->nodeId : enteredLast;
}

}
