/*
 * Gives the tables of different modes one face, so that code joining a table with a layout can ask
 * for a dungeon or a stage by id without knowing the mode. The table adapters differ in what an
 * unknown id gives: none, an error, or a fallback record. The goal and losing condition adapters
 * present raw records as the layout's Configs types, with a class name worked out from the raw
 * name.
 */
#pragma once
#include "game/config/dungeon_config.h"
#include "game/dungeon/layout/dungeon_layout.h"

namespace config {
// The full types of these tables are not included here, so the adapters that call into them define
// their lookups in the .cpp file.
class BloodyTowerConfig;
class DailyChallengeConfig;
class RaidBossConfig;
class TestLevelDesignDungeonConfig;
}

// The table's side of a layout: which stages a dungeon has, and what wins and loses each.
namespace dungeon {

using RawDungeon = config::IDungeonInfo;
using RawStage = config::Stage;
using RawGoal = config::Goal;
using RawLosingCondition = config::LosingCondition;

// Each implementation decides what an unknown id gives, so code that holds this type must allow
// for none as well as for an exception.
class RawDungeonConfig : public Object {
public:
    virtual Ref<RawDungeon> GetDungeonInfo(int dungeonId) const = 0;
    virtual Ref<RawStage> Stage(int id) const = 0;

protected:
    // For tables that answer none: these raise then.
    static Ref<RawDungeon> Found(Ref<RawDungeon> dungeon, int id);
    static Ref<RawStage> Found(Ref<RawStage> stage, int id);
};

// The campaign and the tutorial. An unknown dungeon is none.
class DungeonConfigToRawDungeonConfigAdapter : public RawDungeonConfig {
public:
    explicit DungeonConfigToRawDungeonConfigAdapter(Ref<config::DungeonConfig> table) : table(std::move(table)) {}
    Ref<RawDungeon> GetDungeonInfo(int dungeonId) const override { return table->GetDungeonInfo(dungeonId); }
    // The table's answer is passed on as it is, without going through Found.
    Ref<RawStage> Stage(int id) const override { return table->GetStageInfo(id); }

private:
    Ref<config::DungeonConfig> table;
};

// One dungeon and one stage, whatever is asked for.
class ArenaConfigToRawDungeonConfigAdapter : public RawDungeonConfig {
public:
    // Both records are handed in ready, so no table is kept, and an empty one would be returned as
    // it is.
    ArenaConfigToRawDungeonConfigAdapter(Ref<RawDungeon> info, Ref<RawStage> stage)
        : info(std::move(info)), stage(std::move(stage)) {}
    Ref<RawDungeon> GetDungeonInfo(int) const override { return info; }
    Ref<RawStage> Stage(int) const override { return stage; }

private:
    Ref<RawDungeon> info;
    Ref<RawStage> stage;
};

// An unknown floor or stage raises MissingKey, so a caller needn't test the result for none.
class BloodyTowerConfigToRawDungeonConfigAdapter : public RawDungeonConfig {
public:
    explicit BloodyTowerConfigToRawDungeonConfigAdapter(Ref<config::BloodyTowerConfig> table)
        : table(std::move(table)) {}
    Ref<RawDungeon> GetDungeonInfo(int dungeonId) const override;
    Ref<RawStage> Stage(int id) const override;

private:
    Ref<config::BloodyTowerConfig> table;
};

class DailyChallengeConfigToRawDungeonConfigAdapter : public RawDungeonConfig {
public:
    explicit DailyChallengeConfigToRawDungeonConfigAdapter(Ref<config::DailyChallengeConfig> table)
        : table(std::move(table)) {}
    Ref<RawDungeon> GetDungeonInfo(int dungeonId) const override;
    Ref<RawStage> Stage(int id) const override;

private:
    Ref<config::DailyChallengeConfig> table;
};

// Dungeon ids are room ids here, and an unknown room or stage raises MissingKey.
class RaidBossConfigToRawDungeonConfigAdapter : public RawDungeonConfig {
public:
    explicit RaidBossConfigToRawDungeonConfigAdapter(Ref<config::RaidBossConfig> table) : table(std::move(table)) {}
    Ref<RawDungeon> GetDungeonInfo(int dungeonId) const override;
    Ref<RawStage> Stage(int id) const override;

private:
    Ref<config::RaidBossConfig> table;
};

// Dungeon 0 and stage 0 stand in for unknown ones.
class TestLevelDesignConfigToRawDungeonConfigAdapter : public RawDungeonConfig {
public:
    explicit TestLevelDesignConfigToRawDungeonConfigAdapter(Ref<config::TestLevelDesignDungeonConfig> table)
        : table(std::move(table)) {}
    Ref<RawDungeon> GetDungeonInfo(int dungeonId) const override;
    Ref<RawStage> Stage(int id) const override;

private:
    Ref<config::TestLevelDesignDungeonConfig> table;
};

// Holds the goal by value, so it doesn't need the stage record it was taken from to stay alive.
class GoalAdapter : public Configs::Goal {
public:
    explicit GoalAdapter(RawGoal raw) : raw(std::move(raw)) {}
    std::string ClassName() const override { return Configs::GoalClass(raw.name); }
    Cookies CookiesList() const override { return raw.cookies; }

private:
    RawGoal raw;
};

// Held by value like a goal, but it also shows the raw name beside the class name derived from it.
class LosingConditionAdapter : public Configs::LosingCondition {
public:
    explicit LosingConditionAdapter(RawLosingCondition raw) : raw(std::move(raw)) {}
    std::string Name() const override { return raw.name; }
    std::string ClassName() const override { return Configs::LosingConditionClass(raw.name); }
    Cookies CookiesList() const override { return raw.cookies; }

private:
    RawLosingCondition raw;
};

}
