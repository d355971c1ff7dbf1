/*
 * Turns a hero's records into the short texts and numbers that events carry, and node ids into map
 * and order. BaseData reads the records behind its Ref at each call, so a value is as fresh as the
 * call. Common and Identity go through the virtual getters, so a derived class that overrides
 * Level changes what they write.
 */
#include "game/analytics/base_data.h"
#include "engine/io/device.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/user_data.h"
#include <fmt/format.h>

namespace services {

using player_data::CurrentHero;
using player_data::UserDataUtils;

std::string NodeId::Value() const {
    auto node = dungeonConfig->GetDungeonInfo(nodeId);
    auto text = fmt::format("{}_{}", node->mapId, node->nodeOrder);
    return node->GetDifficulty() == config::ScenarioDifficulty::NORMAL ? text : text + "_" + node->difficulty;
}

std::string NodeValue::Value() const {
    auto node = dungeonConfig->GetDungeonInfo(nodeId);
    return fmt::format("{}_{}_{}", int(node->GetDifficulty()), node->mapId, node->nodeOrder);
}

CustomEventData GeneralData::Common() const {
    return CustomEventData(CharacterName()).AddLevel(Level()).AddPlayingTime(PlayingTime());
}

BaseData::BaseData() : BaseData(CurrentHero()) {}

std::string BaseData::Version() const { return services::Version{device::Version()}.Value(); }

config::CharacterName BaseData::CharacterName() const { return config::CharacterName(mainCharacterData->groupId); }

std::string BaseData::Level() const {
    return services::Level{UserDataUtils::GetCharacterLevel(*mainCharacterData)}.Value();
}

float BaseData::PlayingTime() const { return float(mainCharacterData->totalTimePlayed2); }

std::string BaseData::CharacterId() const {
    return services::CharacterId(mainCharacterData->groupId, mainCharacterData->subId, mainCharacterData->id).Value();
}

CustomEventData BaseData::Identity() const {
    // Here characterId repeats the hero's name; the id with group and sub id comes from
    // CharacterId().
    return CustomEventData(CharacterName()).AddLevel(Level()).AddCharacterId(ToText(CharacterName()));
}

}
