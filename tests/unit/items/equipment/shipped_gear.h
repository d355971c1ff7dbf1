/*
 * Stands up the real config tables behind the service locator for one test and collects logged
 * errors, so that tests can assert both on results and on what went wrong along the way.
 */
#pragma once
#include "engine/core/log.h"
#include "game/app/service.h"
#include "game/config/config_manager.h"
#include "game/records/items/equipment.h"
#include <gtest/gtest.h>

namespace items {

// The game's own tables, any of which a test may replace with `tables->MapConfig`, and the errors that were logged.
struct GearTables : testing::Test {
    GearTables() {
        auto subSystem = Make<config::ConfigSubSystem>();
        subSystem->StartUp();
        tables = subSystem->GetConfigManager();
        auto system = Make<app::DefaultSystem>();
        system->AddSubSystem(subSystem);
        app::Service::Set<app::DefaultSystem>(system);
        LogStream::Lines().Add(onLog);
    }
    ~GearTables() override {
        // The callback captures this fixture, so it must leave the shared list before the fixture
        // dies, or a later log line would write into a destroyed vector.
        LogStream::Lines().Remove(onLog);
        app::Service::ResetAll();
    }

    static Ref<EquipmentConfigId> Piece(EquipmentType type, float mainStat,
                                        const std::vector<EquipmentStat>& stats = {}) {
        // The main stat's type is derived from the piece's type, so a caller gives just its value.
        return Make<EquipmentConfigId>()->FakeData(type, EquipmentTier::ONE, Rarity::RARE,
                                                   EquipmentStat{mainStat, EquipmentTools::GetStatType(type)}, stats);
    }

    Ref<config::ConfigManager> tables;
    std::vector<std::string> errors;
    Callback<LogLine> onLog = [this](const LogLine& line) {
        if (line.level >= LogLevel::Error && !line.routine) errors.push_back(line.message);
    };
};

}
