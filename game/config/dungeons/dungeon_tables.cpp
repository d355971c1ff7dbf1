#include "game/config/dungeons/dungeon_tables.h"

namespace config {

static const Tables<TestLevelDesignDungeonConfig> tables;
static const Tables<CorpseConfig> cloudTables({.allowDownload = true});

void TestLevelDesignDungeonConfig::OnMapValue(std::string_view) {
    for (auto& [id, stage] : stages) {
        stage->ProcessGoals();
        stage->ProcessLosingConditions();
    }
}
Ref<Dungeon> TestLevelDesignDungeonConfig::FindDungeonById(int id) const {
    auto* dungeon = dungeons.Find(std::to_string(id));
    return dungeon ? *dungeon : nullptr;
}
Ref<Dungeon> TestLevelDesignDungeonConfig::GetDungeonById(int id) const {
    auto dungeon = FindDungeonById(id);
    return dungeon ? dungeon : dungeons.At("0");
}
Ref<Stage> TestLevelDesignDungeonConfig::FindStageById(int id) const {
    auto* stage = stages.Find(std::to_string(id));
    return stage ? *stage : nullptr;
}

}
