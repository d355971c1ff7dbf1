/*
 * Finds the words for maps, nodes, difficulties, tower floors and monsters. Most keys are built
 * from ids: node 3 of map 2 asks for NODE_2_3, and for its description NODE_DESC_2_3. Node
 * descriptions and monster names have a fallback when the more specific text is absent.
 */
#include "game/items/display/place_texts.h"
#include "game/config/dungeon_config.h"
#include "game/config/stat_rows.h"
#include "game/config/dungeons/tower_config.h"

namespace items::Utils {

using app::LocalizationText;

std::string GetMapName(const config::MapInfo& map) { return LocalizationText::GetString(map.name); }

std::string GetNodeName(const config::Dungeon& dungeon) {
    if (dungeon.GetMode() == config::DungeonMode::TUTORIAL) return LocalizationText::GetString("DUNGEON_TUTORIAL_NAME");
    return LocalizationText::GetString(fmt::format("NODE_{}_{}", dungeon.mapId, dungeon.nodeOrder));
}

// A place where somebody else waits on Hard has other words from there on, until a higher difficulty has its own.
std::string GetNodeDescription(const config::Dungeon& dungeon) {
    const std::string key = fmt::format("NODE_DESC_{}_{}", dungeon.mapId, dungeon.nodeOrder);
    // Starts at the dungeon's own difficulty and steps down, so the nearest text at or below it
    // wins. Difficulty 0 has no ending of its own and uses the plain key.
    for (int difficulty = int(dungeon.GetDifficulty()); difficulty > 0; --difficulty)
        if (auto own = key + "_" + engine::ToText(config::ScenarioDifficulty(difficulty));
            app::Localization::HasTerm(own))
            return LocalizationText::GetString(own);
    return LocalizationText::GetString(key);
}

int GetMapID(const config::Dungeon& dungeon) { return dungeon.mapId; }
int GetNodeID(const config::Dungeon& dungeon) { return dungeon.nodeOrder; }

std::string GetDifficultyName(config::ScenarioDifficulty difficulty) {
    return LocalizationText::GetString("DIFFICULTY_" + engine::ToText(difficulty));
}

std::string MarkDifficulty(const std::string& place, std::string_view tag, std::string_view end) {
    for (auto difficulty : EnumMembers<config::ScenarioDifficulty>()) {
        const std::string name = GetDifficultyName(difficulty);
        // Both spellings are tried, with the space kept inside the tags: "Cave (Hard)" becomes
        // "Cave", the tag, " (Hard)" and the end. A place that ends in no difficulty comes back
        // unchanged.
        for (const std::string& last : {" " + name, " (" + name + ")"})
            if (place.ends_with(last))
                return fmt::format("{}{}{}{}", place.substr(0, place.size() - last.size()), tag, last, end);
    }
    return place;
}

std::string GetBloodyTowerFloorName(const config::BloodyTowerFloorInfo& floor) {
    return fmt::format("{} {}", LocalizationText::GetString("FLOOR"), floor.floor);
}

std::string GetCharacterName(const config::HeroBasicStats& stats) {
    const std::string& name = app::Localization::Translation(fmt::format("MONSTER_{}_{}", stats.groupId, stats.id));
    return name.empty() ? stats.name : name;
}

}
