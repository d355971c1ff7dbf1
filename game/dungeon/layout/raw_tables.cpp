/*
 * Looks up dungeon and stage records in the tables of four modes. Three of them pass the table's
 * answer through Found, which turns an empty reference into an error, so their callers get a
 * record or an exception. The fourth tries record 0 instead and can still give none.
 */
#include "game/dungeon/layout/raw_tables.h"
#include "game/config/dungeons/challenge_config.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/config/dungeons/raid_config.h"
#include "game/config/dungeons/tower_config.h"

namespace dungeon {

// Hands the same reference back when it is set, so a lookup and its check fit in one return
// statement.
Ref<RawDungeon> RawDungeonConfig::Found(Ref<RawDungeon> dungeon, int id) {
    if (!dungeon) Raise(ErrorKind::MissingKey, "Cannot find dungeon info of id " + std::to_string(id));
    return dungeon;
}

Ref<RawStage> RawDungeonConfig::Found(Ref<RawStage> stage, int id) {
    if (!stage) Raise(ErrorKind::MissingKey, "Cannot find stage of id " + std::to_string(id));
    return stage;
}

// A floor plays the part of the dungeon: dungeonId is looked up among the floors.
Ref<RawDungeon> BloodyTowerConfigToRawDungeonConfigAdapter::GetDungeonInfo(int dungeonId) const {
    return Found(table->FindFloorById(dungeonId), dungeonId);
}

Ref<RawStage> BloodyTowerConfigToRawDungeonConfigAdapter::Stage(int id) const {
    return Found(table->FindStageById(id), id);
}

Ref<RawDungeon> DailyChallengeConfigToRawDungeonConfigAdapter::GetDungeonInfo(int dungeonId) const {
    return Found(table->FindDungeonById(dungeonId), dungeonId);
}

Ref<RawStage> DailyChallengeConfigToRawDungeonConfigAdapter::Stage(int id) const {
    return Found(table->FindStageById(id), id);
}

// Here dungeonId is the id of a room.
Ref<RawDungeon> RaidBossConfigToRawDungeonConfigAdapter::GetDungeonInfo(int dungeonId) const {
    return Found(table->FindRoomById(dungeonId), dungeonId);
}

Ref<RawStage> RaidBossConfigToRawDungeonConfigAdapter::Stage(int id) const {
    return Found(table->FindStageById(id), id);
}

// An id the table lacks, say 7, leads to a second lookup with 0. The result is none only when that
// finds nothing either.
Ref<RawDungeon> TestLevelDesignConfigToRawDungeonConfigAdapter::GetDungeonInfo(int dungeonId) const {
    auto dungeon = table->FindDungeonById(dungeonId);
    return dungeon ? dungeon : table->FindDungeonById(0);
}

Ref<RawStage> TestLevelDesignConfigToRawDungeonConfigAdapter::Stage(int id) const {
    auto stage = table->FindStageById(id);
    return stage ? stage : table->FindStageById(0);
}

}
