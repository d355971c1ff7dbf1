/*
 * Indexes the tower's monster sheets by their floor number and its floor rows by floor, then
 * answers lookups from both. A sheet holds from its own floor up to the next sheet's.
 */
#include "game/config/dungeons/tower_config.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/reading/difficulty_sheets.h"
#include "game/config/reading/row_reader.h"
#include "game/config/reading/rows.h"
#include "game/config/reward_rows.h"
#include "game/records/row_key.h"

namespace config {

static const Tables<BloodyTowerConfig> tables;

Ref<player_data::ItemInfo> BloodyTowerFloorInfo::Reward(int value) const { return ParseItemInfo(rewardType, value, 1); }

void BloodyTowerConfig::OnMapValue(std::string_view content) {
    ReadSheets(content, SheetPrefix(), [&](std::string_view name, OrderedMap<Ref<HeroLevelStats>> sheet) {
        const auto floor = FindNumber<int>(name);
        if (!floor) return LogError("Sheet invalid: monsterFloor{}", name);
        // The copy under 0 serves floors below the first sheet. It must be made before the move
        // below takes the rows away.
        if (floor == 1) monsterFloors[0] = sheet;
        if (!monsterFloors.emplace(*floor, std::move(sheet)).second)
            Raise(ErrorKind::BadData, "two sheets for floor " + std::string(name));
    });
    ProcessStages(stages);
    for (auto& [id, floor] : floors) {
        floor->stageIds = {floor->stageId};
        DifficultyOf(floor->difficulty);  // tells of an unknown one
        // emplace keeps the first row of a floor; a later row with the same floor stays reachable
        // by its id only.
        byFloor.emplace(floor->floor, floor);
    }
}

Ref<BloodyTowerFloorInfo> BloodyTowerConfig::GetBloodyTowerFloorInfo(int floor) const {
    auto found = byFloor.find(floor);
    if (found == byFloor.end())
        Raise(ErrorKind::MissingKey, "Cannot find floor info of floor " + std::to_string(floor));
    return found->second;
}
Ref<BloodyTowerFloorInfo> BloodyTowerConfig::FindFloorById(int id) const { return RowOf(floors, id); }
Ref<Stage> BloodyTowerConfig::FindStageById(int id) const { return RowOf(stages, id); }
Ref<HeroLevelStats> BloodyTowerConfig::FindHeroBasicStats(int groupId, int id, int level, int floor) const {
    // upper_bound finds the first sheet beyond the floor, and the one before it applies: with
    // sheets 1, 10 and 20, floor 15 reads sheet 10. A row that this sheet lacks is not sought in
    // lower ones.
    auto sheet = monsterFloors.upper_bound(std::max(floor, 0));
    auto key = RowKey({groupId, id, level});
    if (sheet != monsterFloors.begin())
        if (auto* row = std::prev(sheet)->second.Find(key)) return *row;
    LogError("Not found stats Hero: {}", key);
    return {};
}

}
