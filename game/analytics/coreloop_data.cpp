/*
 * Adds the hero's highest node, purse, best duel rank and worn equipment to what BaseData tells,
 * and chains them into the opening values of events. The highest node is looked up anew from the
 * world map at each call and then written in the forms of NodeId and NodeValue. Common isn't
 * virtual: the static type of the object chooses between the seven values of CoreloopData and the
 * node's own set in PlayerProgressionData, while Level is virtual and follows the real type.
 */
#include "game/analytics/coreloop_data.h"
#include "engine/core/log.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/arena_data.h"
#include "game/records/character_data.h"
#include "game/records/key_data.h"

namespace services {

using items::EquipmentTools::GetEquipmentEquippedInSlot;

static int HighestNode(const player_data::MainCharacterData& hero) {
    return lobby::WorldMapUtils::GetHighestPlayableNode(*hero.worldMapData, *config::Dungeons())->nodeId;
}

std::string CoreloopData::HighestNodeId() const {
    return NodeId{HighestNode(*mainCharacterData), config::Dungeons()}.Value();
}
std::string CoreloopData::HighestNodeValue() const {
    return NodeValue{HighestNode(*mainCharacterData), config::Dungeons()}.Value();
}
int CoreloopData::CurrentGold() const { return mainCharacterData->GetSoul(); }
int CoreloopData::CurrentCrystal() const { return mainCharacterData->GetCrystal(); }

// A champion's division is his place, as far as it is among the first three.
std::string CoreloopData::HighestRankId() const {
    auto best = mainCharacterData->duelArenaData->highestRankData;
    if (!best) return "0_0";
    const bool isChampion = best->ArenaTier == online::ArenaTier::CHAMPION;
    // A tier of value 2 with division 2 gives 3_2. For a champion the second number is the rank,
    // cut at 4: rank 2 stays 2 and rank 57 becomes 4, so 4 means a place below the third.
    return fmt::format("{}_{}", int(best->ArenaTier) + 1, isChampion ? std::min(best->rank, 4) : int(best->Division));
}

CustomEventData CoreloopData::Common() const {
    return CustomEventData(CharacterName())
        .AddLevel(Level())
        .AddHighestNodeId(HighestNodeId())
        .AddNodeValue(HighestNodeValue())
        .AddCurrentGold(CurrentGold())
        .AddCurrentCrystal(CurrentCrystal())
        .AddPlayingTime(PlayingTime());
}

CustomEventData CoreloopData::Purse() const {
    return CustomEventData(CharacterName())
        .AddLevel(Level())
        .AddHighestNodeId(HighestNodeId())
        .AddCurrentGold(CurrentGold())
        .AddCurrentCrystal(CurrentCrystal())
        .AddPlayingTime(PlayingTime());
}

CustomEventData PlayerProgressionData::Common() const {
    return CommonAt(NodeId{nodeId, config::Dungeons()}.Value(), NodeValue{nodeId, config::Dungeons()}.Value());
}

// Takes the place as text, so a derived class can name one that isn't nodeId.
CustomEventData PlayerProgressionData::CommonAt(const std::string& place, const std::string& placeValue) const {
    return CustomEventData(CharacterName())
        .AddLevel(Level())
        .AddNodeId(place)
        .AddNodeValue(placeValue)
        .AddCurrentGold(CurrentGold())
        .AddCurrentCrystal(CurrentCrystal())
        .AddPlayingTime(PlayingTime())
        .AddRealMoneySpent(float(mainCharacterData->realMoneySpent));
}

// Rarity names T outright, as the literal "none" would otherwise make it a char pointer. A failed
// read is logged and answered like an empty slot, so one unreadable item doesn't cost the whole
// event.
template <class T>
static T OfWorn(const player_data::MainCharacterData& hero, items::EquipmentType type, T none, auto read) {
    try {
        if (auto item = GetEquipmentEquippedInSlot(hero, type)) return T(read(*item));
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
    }
    return none;
}

std::string PlayerProgressionData::Rarity(items::EquipmentType type) const {
    return OfWorn<std::string>(*mainCharacterData, type, "none", [](auto& item) { return ToText(item.Rarity()); });
}
int PlayerProgressionData::Tier(items::EquipmentType type) const {
    return OfWorn(*mainCharacterData, type, -1, [](auto& item) { return item.Tier(); });
}
int PlayerProgressionData::EnhanceLevel(items::EquipmentType type) const {
    return OfWorn(*mainCharacterData, type, -1, [](auto& item) { return item.enhanceLevel(); });
}
int PlayerProgressionData::CurrentVideoPoint() const {
    return player_data::UserResourcesUtils::GetCurrentVideoPoint(*mainCharacterData);
}

}
