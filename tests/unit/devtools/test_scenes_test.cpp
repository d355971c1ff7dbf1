/*
 * Checks that InitTest brings up a session, the dungeon tables and the sound manager, and that
 * TestDungeonTools keeps the levels entered for a skill.
 */
#include "game/devtools/test_scenes.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/devtools/test_dungeon/test_dungeon_tools.h"
#include "game/ui_services/sound_manager.h"
#include <gtest/gtest.h>

using namespace devtools;

TEST(TestScenes, TheLeastIsSetUpOnce) {
    InitTest();
    auto session = app::Session();
    EXPECT_TRUE(config::Dungeons());
    EXPECT_TRUE(app::Service::Get<ui_services::SoundManager>());
    InitTest();
    // A second call must leave the running session in place, since others may already hold it.
    EXPECT_EQ(app::Session(), session);
    // Services are global and would otherwise be found by the tests that follow.
    app::Service::ResetAll();
}

TEST(TestScenes, WhatWasTypedForASkillIsKept) {
    TestDungeonTools tools;
    const items::SkillConfigId skill(1, 1, 1003);
    EXPECT_EQ(tools.GetActiveSkillRuneLevel(skill, SkillRuneType::Arcane), 0);
    tools.SetActiveSkillRuneLevel(skill, SkillRuneType::Arcane, 3);
    // The 7 stored for type 9 must show up neither under Arcane nor under Power.
    tools.SetActiveSkillRuneLevel(skill, SkillRuneType(9), 7);
    tools.SetPassiveSkillLevel(skill, 2);
    EXPECT_EQ(tools.GetActiveSkillRuneLevel(skill, SkillRuneType::Arcane), 3);
    EXPECT_EQ(tools.GetActiveSkillRuneLevel(skill, SkillRuneType::Power), 0);
    EXPECT_EQ(tools.GetPassiveSkillLevel(skill), 2);
    EXPECT_EQ(tools.GetSignatureSkillLevel(skill), 0);
    // All these calls for one skill end in a single entry, and a level that was never set reads as
    // 0.
    EXPECT_EQ(tools.ActiveSkillDatas.size(), 1u);
}
