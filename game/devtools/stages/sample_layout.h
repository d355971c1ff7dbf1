/*
 * Declares a dungeon configuration whose answers come from two stored objects, the stage and the
 * dungeon that contains it. The lists and the lookups by id return these same objects, while gates
 * and stage activators are empty.
 */
#pragma once
#include "game/dungeon/layout/raw_tables.h"

namespace devtools {
using namespace engine;
namespace Configs = dungeon::Configs;

// A small dungeon that needs neither table nor layout: one stage, in which ten and then thirty monsters come.
class TestDungeonConfig : public Configs::DungeonConfig {
public:
    TestDungeonConfig();
    std::vector<Ref<Configs::Dungeon>> DungeonsList() const override { return {dungeon}; }
    std::vector<Ref<Configs::Stage>> StagesList() const override { return {stage}; }
    std::vector<Ref<Configs::Gate>> GatesList() const override { return {}; }
    std::vector<Ref<Configs::StageActivator>> StageActivatorsList() const override { return {}; }
    Ref<Configs::Dungeon> GetDungeonById(int id) const override;
    Ref<Configs::Stage> GetStageById(int id) const override;
    // There is no return after CannotFind, so it must leave by an exception.
    Ref<Configs::Gate> GetGateById(int id) const override { Configs::CannotFind("gate", id); }
    Ref<Configs::StageActivator> GetStageActivatorById(int id) const override {
        Configs::CannotFind("stage activator", id);
    }
    std::vector<config::MonsterId> FindMonsterIdsSpawnInDungeon(int) const override;

private:
    // Must stay declared before `dungeon`: members are initialised in this order, and the dungeon
    // is built from the stage.
    Ref<Configs::Stage> stage;
    Ref<Configs::Dungeon> dungeon;
};

}
