/*
 * Loads the shipped tables through one shared ConfigManager and checks the data itself: keys,
 * texts, growth curves, ids and the references between tables. Tests that rely on the log add an
 * Errors listener first and compare its lines at the end, so a lookup whose result is dropped
 * still counts as a check. FindUnknownKeys walks the raw JSON beside the reflected type. The last
 * test has a manager of its own and JSON written in place, to pin down how broken tables are
 * reported.
 */
#include "engine/scene/assets.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "game/config/heroes/character_tables.h"
#include "game/config/heroes/mastery_config.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/config/game_constants.h"
#include "game/config/monster_config.h"
#include "game/config/dungeons/star_chests.h"
#include "game/config/account/key_config.h"
#include "game/config/dungeons/tower_config.h"
#include "game/dungeon/results/run_trackers.h"
#include "game/app/localization.h"
#include "game/items/display/item_icons.h"
#include <gtest/gtest.h>
#include <set>

using namespace config;

namespace {

// Collects log messages of level Error and above while a test runs. Lines marked routine are left
// out, so they don't fail a test that expects an empty list.
class Errors : public Object {
public:
    std::vector<std::string> lines;
    void Take(LogLine line) {
        if (line.level >= LogLevel::Error && !line.routine) lines.push_back(line.message);
    }
    // The stream is given the raw pointer and the caller the Ref, so hold the result for as long
    // as lines are to be collected. Call this before the first use of Manager(), or errors logged
    // during Init go unseen.
    static Ref<Errors> Listen() {
        auto errors = Make<Errors>();
        LogStream::Lines().Add(errors.Raw(), &Errors::Take);
        return errors;
    }
};

// The first letter is left off so that both "Localize" and "localize" match.
bool NamesText(std::string_view member) {
    return member.find("ocalize") != member.npos || member.ends_with("RuneDescription");
}

// Names every key that no member takes, and every text key without words: slips of the pen, which the game would pass
// over.
void FindUnknownKeys(const Type* type, const Document& value, const std::string& place,
                     std::vector<std::string>& unknown) {
    // Wrappers leave no trace in the JSON, so the same value is checked against the inner type
    // under the same place.
    if (type->kind == Kind::Optional || type->kind == Kind::Handle)
        return FindUnknownKeys(type->element(), value, place, unknown);
    if (type->kind == Kind::List)
        for (int i = 0; i < value.Count(); ++i)
            FindUnknownKeys(type->element(), value[i], place + "[" + std::to_string(i) + "]", unknown);
    // A map's keys are data, not member names, so they are not checked; they only lengthen the
    // place of the rows below them.
    if (type->kind == Kind::Map)
        for (auto& [key, row] : value.Members()) FindUnknownKeys(type->element(), row, place + "." + key, unknown);
    if (type->kind == Kind::Record) {
        for (auto& [key, member] : value.Members()) {
            // Independent of the lookup below: a key that is both unknown and without words is
            // listed twice, once with its text and once without.
            if (NamesText(key) && member.IsText() && !app::Localization::HasTerm(member.Text()))
                unknown.push_back(place + "." + key + ": " + member.Text());
            // An unknown key ends the walk there, so what lies beneath it is not listed
            // separately.
            if (auto* field = type->Find(key)) FindUnknownKeys(field->type(), member, place + "." + key, unknown);
            else unknown.push_back(place + "." + key);
        }
    }
}

class ShippedTables : public testing::Test {
protected:
    // Built on first use and then shared by the tests of this fixture, so Init runs once. Tests
    // must leave the manager and its tables unchanged.
    static Ref<ConfigManager> Manager() {
        static Ref<ConfigManager> manager = [] {
            auto made = Make<ConfigManager>();
            made->Init();
            return made;
        }();
        return manager;
    }
    template <class T>
    static Ref<T> Get() {
        return Manager()->GetConfig<T>();
    }
};

}

TEST_F(ShippedTables, AllLoadAndHaveNoUnknownKeys) {
    auto errors = Errors::Listen();
    auto setup = Manager()->GetSetup();
    // Without a lower bound an empty setup would skip the loop and pass.
    ASSERT_GT(setup->configs.size(), 20u);
    for (auto& table : setup->configs) {
        // Tables name their class without the namespace, while the type registry is asked for the
        // full name.
        auto* type = Type::ByName("Scripts.Config." + table.dataClass);
        ASSERT_TRUE(type) << table.dataClass;
        auto record = Manager()->GetConfig(type);
        ASSERT_TRUE(record) << table.name;
        std::vector<std::string> unknown;
        // The file is parsed again as a plain Document, because the typed record can't tell which
        // keys found no member.
        FindUnknownKeys(type, Document::Parse(Assets::Load<TextAsset>("Config/" + table.name)->text), table.name,
                        unknown);
        const std::string_view sheets = record->SheetPrefix();
        // Keys containing the table's sheet prefix are accepted although no member takes them. The
        // check for an empty prefix is needed: an empty string is found in every key, so all
        // findings would be erased.
        std::erase_if(unknown, [&](auto& key) { return !sheets.empty() && key.find(sheets) != key.npos; });
        EXPECT_EQ(unknown, std::vector<std::string>());
    }
    EXPECT_EQ(errors->lines, std::vector<std::string>());
}

TEST_F(ShippedTables, HeroesAreComplete) {
    auto errors = Errors::Listen();
    auto heroes = Get<HeroConfig>();
    auto selection = Get<CharacterSelectionConfig>();
    // The curves, skills and moves are checked for the first form of the four groups; passive
    // skills are asked for both forms further down.
    for (int group = 1; group <= 4; ++group) {
        auto& curve = heroes->GetListUserExp(group, 1);
        ASSERT_EQ(curve.size(), 100u);
        for (std::size_t i = 1; i < curve.size(); ++i) {
            // The needed experience is a running total that includes the row's own step: after a
            // row with total 100, a row with expToNextLevel 50 must have 150. The loop starts at 1
            // because each row is compared with the one before it.
            ASSERT_EQ(curve[i]->expNeededToReachLevel, curve[i - 1]->expNeededToReachLevel + curve[i]->expToNextLevel);
            ASSERT_GT(curve[i]->expToNextLevel, curve[i - 1]->expToNextLevel);
            ASSERT_GT(curve[i]->Atk, curve[i - 1]->Atk);
        }
        EXPECT_EQ(heroes->GetListUserExpOld(group, 1).size(), 100u);
        EXPECT_TRUE(heroes->FindHeroAdvanceStats(group, 1));
        EXPECT_TRUE(heroes->FindStatsCap(group, 1));
        EXPECT_EQ(heroes->ListActiveSkills(group, 1).size(), 8u);  // the skill book has room for no more
        for (auto& skill : heroes->GetSkillStatsListFromAllStatsLists(group, 1))
            EXPECT_TRUE(items::Utils::GetAtlas(skill->icon, items::AtlasName::SKILL_ICON, {})) << skill->icon;
        EXPECT_EQ(heroes->ListCombos(group, 1).size(), 3u);
        EXPECT_EQ(heroes->ListJumpAttacks(group, 1).size(), 2u);
        // The results are dropped on purpose. A missing move makes the lookup throw, which fails
        // the test, and a logged error is caught by the last line.
        heroes->Dash(group, 1);
        heroes->DashAtk(group, 1);
        heroes->Jump(group, 1);
        // The second form may have no passive rows of its own; the lookup then uses those of the
        // first form but puts the asked form into the id.
        for (int subId : {1, 2}) {
            heroes->SkillIdOfAttackIncreasePassiveSkill(group, subId);
            heroes->SkillIdOfCritRatePassiveSkill(group, subId);
            heroes->SkillIdOfCritDamagePassiveSkill(group, subId);
            heroes->SkillIdOfMaxHpPassiveSkill(group, subId);
            heroes->SkillIdOfDefPassiveSkill(group, subId);
            heroes->SkillIdOfMagicResistPassiveSkill(group, subId);
        }
        // These calls turn the text in each row into an enum value, so a misspelt name has a
        // chance to show up here.
        for (auto& passive : heroes->GetAllPassiveSkillStats(group, 1)) passive->GetPassiveSkillCode();
        for (auto& move : heroes->GetAllSignatureSkillStats(group, 1)) move->GetSkillCategory();
        selection->GetCharacterSelectionElementInfo(group);
        for (auto start : {selection->GetCharacterInitData(group, 1), selection->GetCharacterInitDemoData(group, 1),
                           selection->GetCharacterInitPaidData(group, 1)})
            ASSERT_TRUE(start);
    }
    heroes->SecondJump(3, 1);
    EXPECT_EQ(heroes->Dash(3, 2), "3_2_10");  // the arcane form's moves are known by these ids
    EXPECT_EQ(heroes->ListActiveSkills(3, 2), (std::vector<std::string>{"3_2_1001", "3_2_1002"}));
    EXPECT_EQ(errors->lines, std::vector<std::string>());
}

// Compares node 8 of map 5 with node 1 of map 1 one difficulty up. The yields per stamina are
// multiplied crosswise, so no division rounds them: 130 exp for 6 stamina against 100 for 5 gives
// 130 * 5 = 650 >= 100 * 6 = 600, which passes. This relies on positive stamina costs and on
// EnumMembers listing the difficulties in ascending order.
TEST_F(ShippedTables, WhoGoesOnToTheNextDifficultyEarnsNoLessForHisStamina) {
    auto dungeons = Get<DungeonConfig>();
    const auto difficulties = EnumMembers<ScenarioDifficulty>();
    for (std::size_t i = 1; i < difficulties.size(); ++i) {
        auto& before = *dungeons->GetListDungeons(5, difficulties[i - 1])[7];
        auto& next = *dungeons->GetListDungeons(1, difficulties[i])[0];
        EXPECT_GE(next.maxExp * before.staminaRequire, before.maxExp * next.staminaRequire) << next.difficulty;
        EXPECT_GE(next.maxSoul * before.staminaRequire, before.maxSoul * next.staminaRequire) << next.difficulty;
    }
}

TEST_F(ShippedTables, DungeonsHaveTheirMonstersAndStages) {
    auto errors = Errors::Listen();
    auto dungeons = Get<DungeonConfig>();
    auto monsters = Get<MonsterConfig>();
    // A failed ASSERT in here leaves the lambda, not the test, so the remaining dungeons are still
    // checked.
    auto checkGoals = [&](const Dungeon& dungeon) {
        ASSERT_FALSE(dungeon.stageIds.empty());
        for (int stageId : dungeon.stageIds) {
            for (auto& goal : dungeons->GetStageInfo(stageId)->Goals()) {
                EXPECT_TRUE(FindEnum<dungeon::GoalType>(goal.name)) << goal.name;
                // This goal's cookies are not read. For the other goals the last cookie must be a
                // number above 0, and std::stoi throws if it isn't a number at all.
                if (goal.name == "KillAllEnemy2") continue;
                EXPECT_GT(std::stoi(goal.cookies.back()), 0);
                if (goal.name != "KillEnemyOfSpecificId") continue;
                // For this goal the first cookie is the id of the monster to kill, and the monster
                // must have stats at the dungeon's own difficulty.
                MonsterId hunted(goal.cookies[0]);
                auto stats =
                    monsters->FindHeroBasicStats(hunted.GroupId, hunted.SubId, hunted.Level, dungeon.GetDifficulty());
                ASSERT_TRUE(stats) << hunted.RawValue;
                // Node 10 closes a map, so a monster hunted in its last stage has to be a boss.
                if (dungeon.nodeOrder % 10 == 0 && stageId == dungeon.stageIds.back())
                    EXPECT_EQ(stats->type, "boss") << hunted.RawValue;
            }
        }
    };
    auto expectTerrain = [](const std::string& folder, const std::string& terrain) {
        const std::string path = "MapConfig/" + folder + "/Terrain/" + terrain;
        EXPECT_TRUE(Assets::Exists(path)) << path;
    };
    for (auto difficulty : EnumMembers<ScenarioDifficulty>()) {
        EXPECT_TRUE(dungeons->GetDifficultyInfo(difficulty)->enable);
        for (auto& [name, place] : dungeons->map) {
            const int map = place->id;
            auto& list = dungeons->GetListDungeons(map, difficulty);
            // Has to stop the test on failure, since the loop below indexes ten entries.
            ASSERT_EQ(list.size(), 10u);
            for (int node = 1; node <= 10; ++node) {
                auto& dungeon = *list[node - 1];
                // Each map takes a block of ten ids and each difficulty a block of a hundred:
                // difficulty value 1, map 2, node 3 gives 100 + 10 + 2 = 112. Reordering maps or
                // difficulties would therefore shift the ids.
                EXPECT_EQ(dungeon.id, int(difficulty) * 100 + (map - 1) * 10 + node - 1);  // kept in saves
                EXPECT_EQ(dungeon.nodeOrder, node);
                EXPECT_TRUE(app::Localization::HasTerm(dungeon.name)) << dungeon.name;
                expectTerrain("Map" + name, dungeon.terrainId);
                checkGoals(dungeon);
                if (dungeon.MayMimicAppear()) {
                    MonsterId mimic(dungeon.MimicId());
                    EXPECT_TRUE(monsters->FindHeroBasicStats(mimic.GroupId, mimic.SubId, mimic.Level, difficulty));
                }
            }
            EXPECT_EQ(Get<ScenarioStarChestConfig>()->GetChestRewardInfos(map, difficulty).size(), 3u);
        }
    }
    checkGoals(*dungeons->GetTutorialDungeon());
    // A set, since the rows of one monster at several levels share a name: "7_1_15" and "7_1_16"
    // both need MONSTER_7_1. Missing names are gathered and shown together.
    std::set<std::string> nameless;
    for (auto& [key, stats] : monsters->level_1_3_NORMAL) {
        MonsterId id(key);
        EXPECT_TRUE(monsters->FindHeroAdvanceStats(id.GroupId, id.SubId)) << key;
        EXPECT_FALSE(monsters->ListAllSkillsBy(id.GroupId, id.SubId, true).empty()) << key;
        const std::string name = fmt::format("MONSTER_{}_{}", id.GroupId, id.SubId);
        if (!app::Localization::HasTerm(name)) nameless.insert(name);
    }
    EXPECT_EQ(nameless, std::set<std::string>());

    auto tower = Get<BloodyTowerConfig>();
    // Floors count from 1 up to the highest playable one; of each floor, the goals of the first
    // stage are checked.
    for (int floor = 1; floor <= tower->GetConfigConstant()->highestFloorPlayable; ++floor) {
        auto info = tower->GetBloodyTowerFloorInfo(floor);
        EXPECT_GE(info->GetReward3Star()->value, 1);
        expectTerrain("Tower", info->terrainId);
        ASSERT_TRUE(tower->FindStageById(info->stageIds[0]));
        for (auto& goal : tower->FindStageById(info->stageIds[0])->Goals()) {
            if (goal.name != "KillEnemyOfSpecificId") continue;
            MonsterId boss(goal.cookies[0]);
            EXPECT_TRUE(tower->FindHeroBasicStats(boss.GroupId, boss.SubId, boss.Level, floor));
        }
    }
    // Counts the dungeons that drop a shard. A shard that no dungeon drops leaves the count too
    // low, one dropped in two makes it too high.
    int shards = 0;
    for (auto& [id, dungeon] : dungeons->dungeons)
        if (Get<MemoryShardConfig>()->GetShardDropByDungeon(dungeon->id, *dungeons)) ++shards;
    EXPECT_EQ(shards, int(Get<MemoryShardConfig>()->shards.size()));
    for (auto& mastery : Get<MasteryConfig>()->GetMasteryInfos()) {
        // Called for the conversion alone, like the passive skill codes of the heroes.
        mastery->GetStatType();
        mastery->GetRuneType();
        for (auto& step : Get<MasteryConfig>()->GetMasteryLevelUpInfos(mastery->id)) step->GetRuneRarity();
    }
    EXPECT_EQ(errors->lines, std::vector<std::string>());
}

// Uses a manager of its own, so the broken texts never reach the shared one. Three errors are
// expected, in this order: use before setup, the broken table, the unknown class.
TEST(ConfigManager, ReportsABrokenTableOnceWithItsPlaceAndKeepsTheLastGoodOne) {
    auto errors = Errors::Listen();
    auto manager = Make<ConfigManager>();
    // Before a setup is given, the lookup returns null and logs the first error.
    EXPECT_FALSE(manager->GetConfig<KeyConfig>());
    auto setup = Make<GameConfigPath>();
    setup->configs = {{"Keys", "KeyConfig", {}}, {"Lost", "NoSuchConfig", {}}};
    manager->SetFileSetup(setup);
    manager->Map("Keys", R"({"keys": {"s": {"max": 60}}})");
    EXPECT_EQ(manager->GetConfig<KeyConfig>()->GetStaminaConfig().max, 60);
    manager->Map("Keys", "{\"keys\": {\n\"s\": {\"max\": \"many\"}}}");
    // Three reads must add no further error, and the value 60 from the last good text stays in
    // force.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(manager->GetConfig<KeyConfig>()->GetStaminaConfig().max, 60);
    // A good text replaces the kept table, so one failure doesn't block later updates.
    manager->Map("Keys", R"({"keys": {"s": {"max": 70}}})");
    EXPECT_EQ(manager->GetConfig<KeyConfig>()->GetStaminaConfig().max, 70);
    manager->Map("Lost", "{}");
    ASSERT_EQ(errors->lines.size(), 3u);
    EXPECT_EQ(errors->lines[0], "Need call Init !!!!! ");
    for (auto* part : {"Config/Keys", "line 2", "keys.s.max"})
        EXPECT_NE(errors->lines[1].find(part), std::string::npos) << errors->lines[1];
    EXPECT_TRUE(errors->lines[2].starts_with("Map file error: Lost "));
}
