#pragma once
#include "game/app/localization.h"
#include "game/records/scenario_difficulty.h"

namespace config {
class BloodyTowerFloorInfo;
class Dungeon;
class HeroBasicStats;
class MapInfo;
}

// What places, quests and bosses are called.
namespace items::Utils {

std::string GetMapName(const config::MapInfo& map);
std::string GetNodeName(const config::Dungeon& dungeon);
std::string GetNodeDescription(const config::Dungeon& dungeon);
int GetMapID(const config::Dungeon& dungeon);
int GetNodeID(const config::Dungeon& dungeon);  // its order on the map
std::string GetDifficultyName(config::ScenarioDifficulty difficulty);
// Sets a difficulty apart from the place's name before it, or the two read as one. Colours show on dark ground only.
std::string MarkDifficulty(const std::string& place, std::string_view tag = "[F1AD4DFF]", std::string_view end = "[-]");
std::string GetBloodyTowerFloorName(const config::BloodyTowerFloorInfo& floor);
std::string GetCharacterName(const config::HeroBasicStats& stats);  // a monster's text, else the table's

// These take a row of the achievements or of the daily quests.
std::string GetAchievementName(const auto& row) { return app::LocalizationText::GetString(row.localizationName); }
std::string GetAchievementDescription(const auto& row) {
    return app::LocalizationText::GetString(row.localizationDescription);
}
std::string GetDailyQuestName(const auto& row) { return GetAchievementName(row); }
std::string GetDailyQuestDesc(const auto& row) { return GetAchievementDescription(row); }

}
