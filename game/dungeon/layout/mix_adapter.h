#pragma once
#include "game/dungeon/layout/raw_tables.h"

namespace dungeon {

class DungeonConfigInspector;

// Joins a mode's table and a layout into what a run is built from. It holds the layout's one dungeon, or none when
// the two differ in their number of stages.
class MixDungeonConfigAdapter : public Configs::DungeonConfig {
public:
    // For a mode whose stages aren't those of its row.
    using GetStageIds = std::function<std::vector<int>(const RawDungeon&)>;
    MixDungeonConfigAdapter(Ref<RawDungeonConfig> rawDungeonConfig, Ref<DungeonConfigInspector> dungeonConfigInspector,
                            const GetStageIds& getStageIds = {});

    Ref<Configs::Dungeon> GetDungeonById(int dungeonId) const override;  // that dungeon, whichever is asked for
    Ref<Configs::Stage> GetStageById(int stageId) const override;
    Ref<Configs::Gate> GetGateById(int gateId) const override;
    Ref<Configs::StageActivator> GetStageActivatorById(int stageActivatorId) const override;
    std::vector<Ref<Configs::Dungeon>> DungeonsList() const override;
    std::vector<Ref<Configs::Stage>> StagesList() const override;
    std::vector<Ref<Configs::Gate>> GatesList() const override;
    std::vector<Ref<Configs::StageActivator>> StageActivatorsList() const override;
    std::vector<config::MonsterId> FindMonsterIdsSpawnInDungeon(int dungeonId) const override;

private:
    std::vector<Ref<Configs::Stage>> BuildStageList(const std::vector<int>& stageIds);
    void BuildGates();
    void BuildStageActivators();

    Ref<RawDungeonConfig> rawDungeonConfig;
    Ref<DungeonConfigInspector> inspector;
    OrderedMap<Ref<Configs::Dungeon>> dungeons;
    OrderedMap<Ref<Configs::Stage>> stages;
    OrderedMap<Ref<Configs::Gate>> gates;
    OrderedMap<Ref<Configs::StageActivator>> stageActivators;
};

}
