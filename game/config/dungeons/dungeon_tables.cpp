/*
 * Processes the test dungeons' stages on loading and finds their rows by id, with dungeon 0 as the
 * fallback.
 */
#include "game/config/dungeons/dungeon_tables.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<TestLevelDesignDungeonConfig> tables;
// Options cover a whole Tables object, so the table that allows downloads has its own.
static const Tables<CorpseConfig> cloudTables({.allowDownload = true});

void TestLevelDesignDungeonConfig::OnMapValue(std::string_view) { ProcessStages(stages); }
Ref<Dungeon> TestLevelDesignDungeonConfig::FindDungeonById(int id) const { return RowOf(dungeons, id); }
Ref<Dungeon> TestLevelDesignDungeonConfig::GetDungeonById(int id) const {
    auto dungeon = FindDungeonById(id);
    return dungeon ? dungeon : dungeons.At("0");
}
Ref<Stage> TestLevelDesignDungeonConfig::FindStageById(int id) const { return RowOf(stages, id); }

}
