#include "game/config/dungeons/tower_config.h"
#include "engine/core/log.h"
#include "game/config/reward_rows.h"
#include "game/records/row_key.h"
#include "game/config/row_reader.h"
#include <charconv>

namespace config {

static const Tables<BloodyTowerConfig> tables;

Ref<player_data::ItemInfo> BloodyTowerFloorInfo::Reward(int value) const { return ParseItemInfo(rewardType, value, 1); }

void BloodyTowerConfig::OnMapValue(std::string_view content) {
    ReadSheets(content, SheetPrefix(), [&](std::string_view name, OrderedMap<Ref<HeroLevelStats>> sheet) {
        int floor = 0;
        auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), floor);
        if (error != std::errc() || end != name.data() + name.size())
            return LogError("Sheet invalid: monsterFloor{}", name);
        if (floor == 1) monsterFloors[0] = sheet;
        if (!monsterFloors.emplace(floor, std::move(sheet)).second)
            Raise(ErrorKind::BadData, "two sheets for floor " + std::string(name));
    });
    for (auto& [id, stage] : stages) {
        stage->ProcessGoals();
        stage->ProcessLosingConditions();
    }
    for (auto& [id, floor] : floors) {
        floor->stageIds = {floor->stageId};
        byFloor.emplace(floor->floor, floor);
    }
}

Ref<BloodyTowerFloorInfo> BloodyTowerConfig::GetBloodyTowerFloorInfo(int floor) const {
    auto found = byFloor.find(floor);
    if (found == byFloor.end())
        Raise(ErrorKind::MissingKey, "Cannot find floor info of floor " + std::to_string(floor));
    return found->second;
}
Ref<BloodyTowerFloorInfo> BloodyTowerConfig::FindFloorById(int id) const {
    auto* floor = floors.Find(std::to_string(id));
    return floor ? *floor : nullptr;
}
Ref<Stage> BloodyTowerConfig::FindStageById(int id) const {
    auto* stage = stages.Find(std::to_string(id));
    return stage ? *stage : nullptr;
}
Ref<HeroLevelStats> BloodyTowerConfig::FindHeroBasicStats(int groupId, int id, int level, int floor) const {
    auto sheet = monsterFloors.upper_bound(std::max(floor, 0));
    auto key = RowKey({groupId, id, level});
    if (sheet != monsterFloors.begin())
        if (auto* row = std::prev(sheet)->second.Find(key)) return *row;
    LogError("Not found stats Hero: {}", key);
    return {};
}

}
