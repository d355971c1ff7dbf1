/*
 * Registers the services and tables that game code looks up globally, then creates a hero for
 * tests to build on.
 */
#pragma once
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/player_data/user_data_utils.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

// An account with a new guardian under the shipped tables.
struct NewHero : testing::Test {
    NewHero() {
        auto system = engine::Make<app::DefaultSystem>();
        auto tables = engine::Make<config::ConfigSubSystem>();
        // The tables must be loaded and registered before the user data is created from them.
        tables->ReloadWithNewConfigManager(engine::Make<config::ConfigManager>());
        system->AddSubSystem(tables);
        app::Service::Set<app::DefaultSystem>(system);
        app::Service::Set<app::GameStaticData>(engine::Make<app::GameStaticData>());
        app::Service::Set<player_data::UserData>(player_data::UserDataUtils::InitDataTest(1, 1));
        hero = player_data::CurrentHero();
        hero->SetExp(0);
    }
    // Services are global, so they are reset here and don't reach the next test.
    ~NewHero() override { app::Service::ResetAll(); }

    void SetLevel(int level) { hero->SetExp(player_data::UserDataUtils::GetExpNeedToUpToLevel(1, 1, level)); }

    // As a member it exists before the constructor's body runs and until the destructor's has
    // ended.
    TemporaryFolder folder;
    engine::Ref<player_data::MainCharacterData> hero;
};
