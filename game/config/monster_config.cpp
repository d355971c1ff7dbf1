/*
 * Finds a monster's level stats by a key of group, id and level within the sheet of a difficulty,
 * and parses such keys. Both MonsterConfig, with its fixed sheets, and MonsterSheets, filled by
 * Read, end in FindStats, which logs a miss and returns an empty reference that callers must
 * check.
 */
#include "game/config/monster_config.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/reading/difficulty_sheets.h"
#include "game/config/reading/row_reader.h"
#include "game/config/reading/rows.h"
#include "game/records/row_key.h"

namespace config {

static const Tables<MonsterConfig, TestLevelDesignMonsterConfig> tables;

MonsterId::MonsterId(int groupId, int subId, int level)
    : RawValue(RowKey({groupId, subId, level})), GroupId(groupId), SubId(subId), Level(level) {}
// Parts after the third are accepted and stay in RawValue, so 12_3_40_x has the same numbers as
// 12_3_40 but isn't equal to it.
MonsterId::MonsterId(std::string text) : RawValue(std::move(text)) {
    auto parts = Split(RawValue, "_");
    if (parts.size() < 3) Raise(ErrorKind::BadData, "'" + RawValue + "' is no monster");
    GroupId = ToNumber<int>(parts[0]);
    SubId = ToNumber<int>(parts[1]);
    Level = ToNumber<int>(parts[2]);
}

static Ref<HeroLevelStats> FindStats(const MonsterSheet& sheet, int groupId, int id, int level) {
    auto key = RowKey({groupId, id, level});
    auto row = RowOf(sheet, key);
    if (!row) LogError("Not found stats Hero: {}", key);
    return row;
}

Ref<HeroLevelStats> MonsterConfig::FindHeroBasicStats(int groupId, int id, int level,
                                                      ScenarioDifficulty difficulty) const {
    switch (difficulty) {
        case ScenarioDifficulty::HARD: return FindStats(level_1_3_HARD, groupId, id, level);
        case ScenarioDifficulty::HELL: return FindStats(level_1_3_HELL, groupId, id, level);
        case ScenarioDifficulty::INSANE: return FindStats(level_1_3_INSANE, groupId, id, level);
        // Takes NORMAL and any value not listed above.
        default: return FindStats(level_1_3_NORMAL, groupId, id, level);
    }
}

void MonsterSheets::Read(std::string_view content) {
    ReadSheets(content, prefix,
               [&](std::string_view name, MonsterSheet sheet) { NewSheet(sheets, name) = std::move(sheet); });
}

const MonsterSheet& MonsterSheets::Of(ScenarioDifficulty difficulty) const { return SheetFor(sheets, difficulty); }

Ref<HeroLevelStats> MonsterSheets::Find(int groupId, int id, int level, ScenarioDifficulty difficulty) const {
    // An easier sheet stands in only when the whole sheet is absent; a row missing from an
    // existing sheet isn't sought elsewhere.
    return FindStats(Of(difficulty), groupId, id, level);
}

}
