/*
 * Implements the layout's interfaces on top of plain rows. Gates, activators and triggers answer
 * from a PartRow of their own, while stages and dungeons keep little more than an id, and
 * questions beyond that mostly raise through NotInTables. DungeonConfigAdapter, the root, has
 * empty lists and its lookups by id end in CannotFind, so parts are made and asked one by one, not
 * reached through it.
 */
#pragma once
#include "engine/core/routine.h"
#include "game/dungeon/layout/raw_tables.h"

// The beginnings of a layout made of table rows alone. No battle uses them, only the developers' test of the factory.
namespace dungeon {

// Shared by gates, activators and triggers. A trigger has no Id method, so its id goes unread.
struct PartRow {
    int id = 0;
    std::string name;
    Cookies cookies;
};

struct ChallengeRow {
    int id = 0, startTriggerId = 0, mainTriggerId = 0;
};

// Any name is accepted here and handed to GateClass, without the check that a stage activator
// makes first.
class GateAdapter : public Configs::Gate {
public:
    explicit GateAdapter(PartRow row) : row(std::move(row)) {}
    int Id() const override { return row.id; }
    std::string ClassName() const override { return Configs::GateClass(row.name); }
    Cookies CookiesList() const override { return row.cookies; }

private:
    PartRow row;
};

// Making one with any name succeeds. The check comes when ClassName is called, which raises
// BadData for a name it doesn't know.
class StageActivatorAdapter : public Configs::StageActivator {
public:
    explicit StageActivatorAdapter(PartRow row) : row(std::move(row)) {}
    int Id() const override { return row.id; }
    std::string ClassName() const override;  // knows "HeroPosition" alone
    Cookies CookiesList() const override { return row.cookies; }

private:
    PartRow row;
};

class TriggerAdapter : public Configs::Trigger {
public:
    explicit TriggerAdapter(PartRow row) : row(std::move(row)) {}
    std::string ClassName() const override { return Configs::TriggerClass(row.name); }
    Cookies CookiesList() const override { return row.cookies; }

private:
    PartRow row;
};

// Marked noreturn so that an override can consist of this call alone, with no value to make up. It
// has to go on raising for that to hold.
[[noreturn]] void NotInTables(std::string_view what);

// A challenge can be made from a row, but each of its three answers raises.
class ChallengeAdapter : public Configs::Challenge {
public:
    explicit ChallengeAdapter(const ChallengeRow&) {}
    int WaveOrder() const override { NotInTables("waves"); }
    Ref<Configs::Trigger> StartTrigger() const override { NotInTables("triggers"); }
    Ref<Configs::Trigger> MainTrigger() const override { NotInTables("triggers"); }
};

class StageAdapter : public Configs::Stage {
public:
    // Reads the id at once and keeps no reference to the record, so raw must not be none.
    explicit StageAdapter(const Ref<RawStage>& raw) : id(raw->id) {}
    int Id() const override { return id; }
    std::vector<Ref<Configs::Goal>> GoalList() const override { NotInTables("goals"); }
    std::vector<Ref<Configs::LosingCondition>> LosingConditionList() const override {
        NotInTables("losing conditions");
    }
    std::vector<Ref<Configs::Challenge>> ChallengeList() const override { NotInTables("challenges"); }
    int WaveCount() const override { NotInTables("waves"); }

private:
    int id;
};

class DungeonAdapter : public Configs::Dungeon {
public:
    // Only the id is taken from the record, which must not be none. The spawn location isn't read
    // from it and comes from the caller.
    DungeonAdapter(const Ref<RawDungeon>& raw, const Vector3& heroSpawnLocation)
        : id(raw->id), heroSpawnLocation(heroSpawnLocation) {}
    int Id() const override { return id; }
    Vector3 HeroSpawnLocation() const override { return heroSpawnLocation; }
    // Asking for stages raises, while the two id lists below answer with nothing. Code that walks
    // gates and activators runs on, and code that walks stages stops here.
    std::vector<Ref<Configs::Stage>> StageList() const override { NotInTables("stages"); }
    std::vector<int> GateIdList() const override { return {}; }
    std::vector<int> StageActivatorList() const override { return {}; }

private:
    int id;
    Vector3 heroSpawnLocation;
};

// Holds nothing, whatever it is made of.
class DungeonConfigAdapter : public Configs::DungeonConfig {
public:
    explicit DungeonConfigAdapter(const Ref<RawDungeonConfig>&, const Callback<>& = {}) {}
    Routine WaitForLoadDungeon(Callback<> never);

    std::vector<Ref<Configs::Dungeon>> DungeonsList() const override { return {}; }
    std::vector<Ref<Configs::Stage>> StagesList() const override { return {}; }
    std::vector<Ref<Configs::Gate>> GatesList() const override { return {}; }
    std::vector<Ref<Configs::StageActivator>> StageActivatorsList() const override { return {}; }
    // CannotFind doesn't return, which is why these four lookups have no value to give back.
    Ref<Configs::Dungeon> GetDungeonById(int id) const override { Configs::CannotFind("dungeon", id); }
    Ref<Configs::Stage> GetStageById(int id) const override { Configs::CannotFind("stage", id); }
    Ref<Configs::Gate> GetGateById(int id) const override { Configs::CannotFind("gate", id); }
    Ref<Configs::StageActivator> GetStageActivatorById(int id) const override {
        Configs::CannotFind("stage activator", id);
    }
    // Raises NotImplemented instead of giving an empty list, unlike the lists above.
    std::vector<config::MonsterId> FindMonsterIdsSpawnInDungeon(int) const override;
};

}
