/*
 * Checks how HeroConfig answers lookups and how stat blocks add up and cap their values, all on a
 * small table written in place. Heroes() maps that table afresh for each test, so changes in one
 * test can't reach another. The first test covers when a second form borrows the rows of the
 * first, the second the order of skill lists and the rune values, the third the arithmetic of the
 * stat blocks.
 */
#include "game/config/hero_config.h"
#include <gtest/gtest.h>

using namespace config;

namespace {

// The rows are uneven on purpose: levels and skills out of order, a 3_1_10 row in two level
// tables, a cap row without ids, and a groupId that contradicts its key. The returned Ref outlives
// the local manager.
Ref<HeroConfig> Heroes() {
    ConfigManager manager;
    manager.MapConfig<HeroConfig>(R"({
        "basic": {"1_1": {"groupId": 1, "id": 1, "CritChance": 0.25, "MagicResist": 5, "MovSpd": 3}},
        "statsCaps": {"1_1": {"groupId": 1, "subId": 1, "critRate": 0.3, "moveSpeed": 120}, "3_1": {"critRate": 0.5}},
        "level_1_1": {"1_1_2": {"groupId": 1, "id": 1, "level": 2, "expToNextLevel": 100}, "1_1_1": {"groupId": 1, "id": 1, "level": 1, "MagicResist": 10, "HP": 50}},
        "level_2_1": {"3_1_10": {"HP": 1}},
        "level_3_1": {"3_1_10": {"groupId": 3, "id": 1, "level": 10, "HP": 2}},
        "characterActiveSkillStats": {
            "1_1_1003": {"groupId": 1, "subId": 1, "skillId": 1003, "order": 3},
            "1_1_1001": {"groupId": 1, "subId": 1, "skillId": 1001, "order": 1, "cooldown": 8, "scalePower": 1.5, "powerRunes": [1.6, 1.8], "arcaneRunes": [7]},
            "1_1_1002": {"groupId": 1, "subId": 1, "skillId": 1002, "order": 2}},
        "signatureSkillStats": {
            "1_1_9": {"groupId": 1, "subId": 1, "skillId": 9, "name": "Attack1"},
            "1_1_10": {"groupId": 1, "subId": 1, "skillId": 10, "name": "Attack2"},
            "1_1_20": {"groupId": 1, "subId": 1, "skillId": 20, "name": "Dash", "category": "Dash"}},
        "passiveSkillStats": {"1_1_2005": {"groupId": 1, "subId": 1, "skillId": 2005, "name": "IncreaseDef", "value": [0.1]}},
        "skillStats": {"101_1_7": {"groupId": 9, "isActiveSkill": true}, "101_1_5": {"isActiveSkill": true}, "101_1_6": {}}
    })");
    return manager.GetConfig<HeroConfig>();
}

}

TEST(HeroConfig, FoldsTheSecondFormWhereItSharesRows) {
    auto heroes = Heroes();
    EXPECT_EQ(heroes->FindHeroBasicStats(3, 2, 10)->HP, 2);  // the table of group 3 answers before that of group 2
    // Group 3 borrows form 1's stats and caps, group 1 does not.
    EXPECT_FALSE(heroes->FindHeroBasicStats(1, 2, 1));
    EXPECT_EQ(heroes->FindStatsCap(3, 2)->critRate, 0.5);
    EXPECT_FALSE(heroes->FindStatsCap(1, 2));
    // The experience list is shared for group 1 too, and comes sorted by level although the JSON
    // has level 2 first.
    ASSERT_EQ(heroes->GetListUserExp(1, 2).size(), 2u);
    EXPECT_EQ(heroes->GetListUserExp(1, 2)[0]->level, 1);
    EXPECT_TRUE(heroes->GetListUserExpOld(1, 1).empty());
    // Found through the row of 1_1, but the id names the form that was asked for.
    EXPECT_EQ(heroes->SkillIdOfDefPassiveSkill(1, 2).ParseConfigId(), "1_2_2005");
    EXPECT_THROW(heroes->SkillIdOfDefPassiveSkill(3, 2), Error);
}

TEST(HeroConfig, FindsSkillsAndMoves) {
    auto heroes = Heroes();
    EXPECT_EQ(heroes->ListActiveSkills(1, 1), (std::vector<std::string>{"1_1_1001", "1_1_1002", "1_1_1003"}));
    // This list keeps the order of the JSON, where 1003 comes first, unlike the sorted one above.
    EXPECT_EQ(heroes->GetSkillStatsListFromAllStatsLists(1, 1)[0]->skillId, 1003);
    // Sorted as text, so "1_1_10" comes before "1_1_9".
    EXPECT_EQ(heroes->ListCombos(1, 1), (std::vector<std::string>{"1_1_10", "1_1_9"}));
    EXPECT_EQ(heroes->Dash(1, 1), "1_1_20");
    EXPECT_THROW(heroes->Jump(1, 1), Error);
    // Active skills come first, each part sorted by id; a row without isActiveSkill counts as
    // passive.
    EXPECT_EQ(heroes->ListAllActiveAndPassiveSkills(101, 1),
              (std::vector<std::string>{"101_1_5", "101_1_7", "101_1_6"}));
    EXPECT_EQ(heroes->FindSkillStatsById("101_1_7")->groupId, 101);  // the key's numbers win

    auto skill = heroes->GetCharacterActiveSkillStat({1, 1, 1001});
    using Rune = items::SkillRuneType;
    // Rune levels count from 1: level 2 reads powerRunes[1] = 1.8. Level 0, and level 3 beyond the
    // two entries, fall back to scalePower.
    EXPECT_EQ(skill->GetValue(Rune::Power, 0), 1.5);
    EXPECT_EQ(skill->GetValue(Rune::Power, 2), 1.8);
    EXPECT_EQ(skill->GetValue(Rune::Power, 3), 1.5);
    EXPECT_EQ(skill->GetValue(Rune::Arcane, 1), 7);
    // The skill has no Tactic runes, so level 0 is already the highest.
    EXPECT_TRUE(skill->IsMaxRuneLevel(Rune::Tactic, 0));
    EXPECT_EQ(heroes->GetCharacterPassiveSkillStat({1, 1, 2005})->GetPassiveSkillCode(), PassiveSkillCode::IncreaseDef);
}

TEST(StatBlock, AddsRowsAndCapsTheFinalValues) {
    auto heroes = Heroes();
    auto block = Make<CapEntityAbilities>(1, 1, *heroes);
    // The level row brings MagicResist 10 and the basic row 5, so the raw sum is 15 while the
    // final value is held at the cap.
    block->Add(*heroes->FindHeroBasicStats(1, 1, 1));
    block->Add(*heroes->FindHeroAdvanceStats(1, 1));
    EXPECT_EQ(block->HP, 50);
    EXPECT_EQ(block->FinalMagicResist(), 0);  // its cap is 0
    EXPECT_EQ(block->MagicResist, 15);
    // 0.25 + 0.125 = 0.375, which the cap cuts to 0.3. The unknown name on the next line is passed
    // over without throwing.
    block->Add("bonusCritChance", 0.125);
    block->Add("noSuchStat", 1);
    EXPECT_EQ(block->FinalCritChance(), 0.3);
    // The cap is written in percent: 120 reads as 1.2.
    EXPECT_EQ(block->sc->MoveSpeed(), 1.2);
    EXPECT_EQ(block->Clone()->FinalCritChance(), 0.3);

    auto plain = Make<EntityAbilities>();
    // Raw values are added, not capped ones, so a block without caps shows the full 0.375.
    plain->Add(*block);
    EXPECT_EQ(plain->FinalCritChance(), 0.375);
    plain->Atk = 100;
    plain->BonusAttack = 20;
    plain->BonusAttackPercent = 0.5;
    // The percentage applies to Atk but not to the flat bonus: 100 * 1.5 + 20 = 170, not 120 * 1.5
    // = 180.
    EXPECT_EQ(plain->FinalAttack(), 170);
}
