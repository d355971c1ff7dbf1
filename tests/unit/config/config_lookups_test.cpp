/*
 * Checks how configuration tables and small texts are looked up and parsed, mostly on short JSON
 * written into the test. The cases stress the edges: values between two steps, unsorted rows,
 * unknown ids, malformed text and stored settings that hide defaults. The last tests cover the
 * JSON printer and the maps through which abilities are transferred.
 */
#include "engine/core/json.h"
#include "engine/io/preferences.h"
#include "game/config/heroes/soul_link_config.h"
#include "game/config/remote/config_version.h"
#include "game/config/dungeon_config.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/account/gift_code_config.h"
#include "game/config/event_tables.h"
#include "game/config/monster_config.h"
#include "game/config/remote/remote_settings.h"
#include "game/config/dungeons/tower_config.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>
#include "game/config/reading/json_helper.h"
#include "game/config/stat_rows.h"

using namespace config;

// Registers the text for one table type and returns the parsed table, which stays alive after the
// manager is gone.
template <class T>
static Ref<T> Table(std::string text) {
    auto manager = Make<ConfigManager>();
    manager->MapConfig<T>(std::move(text));
    return manager->GetConfig<T>();
}

TEST(ConfigLookups, TowerChoosesCostsAndSheetsFromTheNearestStepBelow) {
    auto tower = Table<BloodyTowerConfig>(R"({
        "entries": {"a": {"entry": 5, "cost": 50}, "b": {"entry": 1, "cost": 0}, "c": {"entry": 3, "cost": 10}, "d": {"entry": 3, "cost": 20}},
        "floors": {"70": {"id": 70, "floor": 2, "stageId": 7, "stageIds": [1, 2], "rewardType": "Crystal", "reward2Star": 9, "difficulty": "Hell"}},
        "monsterFloor1": {"1_1_1": {"HP": 1.9, "level": 2.7, "type": 5}}, "monsterFloor10": {"1_1_1": {"HP": 10}}, "monsterFloorBoss": {"1_1_1": {"HP": 99}}})");
    // Entries 3 and 4 cost 20: two rows share step 3 and the later one counts. Beyond the last
    // step, entry 6 keeps the cost of step 5.
    int costs[] = {0, 0, 0, 20, 20, 50, 50};
    for (int entry = 0; entry < 7; ++entry) EXPECT_EQ(tower->GetEntry(entry).cost, costs[entry]) << entry;
    // Floors 0 to 9 read the sheet of floor 1, even floor 0, which lies below it, and floors from
    // 10 on read sheet 10. The boss sheet does not take part.
    for (int floor : {0, 1, 9}) EXPECT_EQ(tower->FindHeroBasicStats(1, 1, 1, floor)->HP, 1.9);
    for (int floor : {10, 30}) EXPECT_EQ(tower->FindHeroBasicStats(1, 1, 1, floor)->HP, 10);
    // A fractional level is cut off, 2.7 to 2, and a number given as type becomes text.
    EXPECT_EQ(tower->FindHeroBasicStats(1, 1, 1, 1)->level, 2);
    EXPECT_EQ(tower->FindHeroBasicStats(1, 1, 1, 1)->type, "5");

    auto floor = tower->GetBloodyTowerFloorInfo(2);
    EXPECT_EQ(tower->FindFloorById(70), floor);
    // The single stageId wins over the list in the same row.
    EXPECT_EQ(floor->stageIds, std::vector<int>{7});
    EXPECT_EQ(floor->GetReward2Star()->value, 9);
    EXPECT_EQ(floor->GetDifficulty(), ScenarioDifficulty::NORMAL);
    // 70 is the row's id, not its floor number, and the two lookups do not mix.
    EXPECT_THROW(tower->GetBloodyTowerFloorInfo(70), Error);
}

TEST(ConfigLookups, AGiftCodeHasTheRewardsOfItsRow) {
    auto table = json::To<Ref<GiftCodeRewardConfig>>(
        R"({"rewards": {"1": {"rewardId": 7}, "2": {"rewardId": 8}, "3": {"rewardId": 7}}})");
    // Rows are matched by rewardId, not by their key, so several can answer; an unknown id gives
    // an empty list, not an error.
    EXPECT_EQ(table->FindRewardsById(7).size(), 2u);
    EXPECT_TRUE(table->FindRewardsById(9).empty());
}

// The rows stand out of order on purpose, since first and last go by nodeOrder. The tutorial
// dungeon can be found by its id, yet it is absent from the list of its map, from the lookup by
// place and from GetMapIdOf.
TEST(ConfigLookups, DungeonsAreFoundByIdAndByPlace) {
    auto table = Table<DungeonConfig>(R"({
        "dungeons": {"31": {"id": 31, "mapId": 3, "nodeOrder": 2, "difficulty": "HARD", "mimic": ["id=1_2_3", "rate=0.25"]}, "30": {"id": 30, "mapId": 3, "nodeOrder": 1, "difficulty": "HARD", "mimic": ["id=1"]}},
        "dungeonTutorial": {"9": {"id": 9, "mapId": 3, "nodeOrder": 5, "difficulty": "HARD"}},
        "stages": {"1": {"goals": ["KillAllEnemy", "KillEnemyOfSpecificId.1_2_3.5"], "losingConditions": ["CountdownTimer_90"]}}})");
    auto hard = ScenarioDifficulty::HARD;
    ASSERT_EQ(table->GetListDungeons(3, hard).size(), 2u);
    EXPECT_EQ(table->GetDungeonIdOfFirstDungeonOfMap(3, hard), 30);
    EXPECT_EQ(table->GetDungeonIdOfLastDungeonOfMap(3), 31);
    EXPECT_EQ(table->GetDungeonIdOfLastDungeonOfMap(4), -1);
    EXPECT_EQ(table->GetDungeonInfo(3, 2, hard)->MimicId(), "1_2_3");
    EXPECT_EQ(table->GetDungeonInfo(3, 2, hard)->MimicAppearRate(), 0.25f);
    // This row names a mimic but gives no rate, so none may appear.
    EXPECT_FALSE(table->GetDungeonInfo(30)->MayMimicAppear());
    EXPECT_EQ(table->GetDungeonInfo(9), table->GetTutorialDungeon());
    EXPECT_FALSE(table->GetDungeonInfo(3, 5, hard));
    EXPECT_THROW(table->GetMapIdOf(9), Error);
    auto& goals = table->GetStageInfo(1)->Goals();
    EXPECT_TRUE(goals[0].cookies.empty());
    // Goals are split at dots, which keeps the underscores of the monster id together, while
    // losing conditions are split at the underscore.
    EXPECT_EQ(goals[1].cookies, (std::vector<std::string>{"1_2_3", "5"}));
    EXPECT_EQ(table->GetStageInfo(1)->LosingConditions()[0].cookies, std::vector<std::string>{"90"});
}

TEST(ConfigLookups, MilestonesAreReachedInOrderOfPower) {
    auto links = Table<SoulLinkConfig>(
        R"({"milestones": {"a": {"characterId": 1, "powerThreshold": 5000}, "b": {"characterId": 1, "powerThreshold": 1000}, "c": {"characterId": 1, "powerThreshold": 20000}}})");
    struct {
        int power, reached, next;
    } cases[] = {{999, 0, 1000}, {1000, 1000, 5000}, {19999, 5000, 20000}, {25000, 20000, 0}};
    auto threshold = [](const Ref<SoulLinkMilestone>& milestone) { return milestone ? milestone->powerThreshold : 0; };
    for (auto& c : cases) {
        EXPECT_EQ(threshold(links->FindMilestone(1, c.power)), c.reached) << c.power;
        EXPECT_EQ(threshold(links->FindNextMilestone(1, c.power)), c.next) << c.power;
    }
    EXPECT_FALSE(links->GetLowestMilestone(2));
}

TEST(ConfigLookups, TestSheetsServeHarderDifficultiesToo) {
    auto table = Table<TestLevelDesignMonsterConfig>(
        R"({"note": 1, "monsters_NORMAL": {"1_1_1": {"HP": 1}}, "monsters_HELL": {"1_1_1": {"HP": 3}}})");
    // A difficulty without a sheet uses that of an easier one, so two sheets serve four
    // difficulties. The "note" entry shows that other keys are tolerated.
    double health[] = {1, 1, 3, 3};
    for (auto difficulty : EnumMembers<ScenarioDifficulty>())
        EXPECT_EQ(table->FindMonsterStats(1, 1, 1, difficulty)->HP, health[int(difficulty)]);
}

TEST(ConfigLookups, TextsOfTablesAreParsed) {
    // Spaces around name and value are dropped, but the case of the name matters, and a missing or
    // unreadable value is an error.
    SkillExtraStat stat(" cdReduction = -1.5");
    EXPECT_EQ(stat.Type, SkillExtraStatType::cdReduction);
    EXPECT_EQ(stat.Value, -1.5);
    for (auto* wrong : {"cdReduction", "CdReduction=1", "cdReduction=x"})
        EXPECT_THROW(SkillExtraStat{wrong}, Error) << wrong;

    EXPECT_EQ(MonsterId("12_3_40"), MonsterId(12, 3, 40));
    // Equality goes by the text as written, so a leading zero makes a different id.
    EXPECT_FALSE(MonsterId("12_03_40") == MonsterId(12, 3, 40));
    EXPECT_THROW(MonsterId("12_3"), Error);

    // These two calls depend on their order: the first fixes HELL as the answer for the unknown
    // text, and the HARD offered next is ignored.
    EXPECT_EQ(EnumParseUtils::Parse("Boss", ScenarioDifficulty::HELL), ScenarioDifficulty::HELL);
    EXPECT_EQ(EnumParseUtils::Parse("Boss", ScenarioDifficulty::HARD),
              ScenarioDifficulty::HELL);  // the first default stays
    EXPECT_EQ(EnumParseUtils::Parse("Soul", NodeBonusRewardType::None), NodeBonusRewardType::Soul);

    // Parts are compared as numbers, since as text "10" would come before "9". An extra part makes
    // a version greater, but one with fewer parts than its counterpart is refused below.
    EXPECT_TRUE(ConfigVersion("1.2.10").GreaterThan(ConfigVersion("1.2.9")));
    EXPECT_TRUE(ConfigVersion("1.2.0.1").GreaterThan(ConfigVersion("1.2.0")));
    EXPECT_THROW(ConfigVersion("1.2").GreaterThanOrEqualTo(ConfigVersion("1.2.0")), Error);
}

TEST(RemoteSettings, AreReadFromThePreferences) {
    TemporaryFolder folder;
    EXPECT_TRUE(FirebaseRemoteConfigUtils::IsGiftCodeEnabled());  // its starting value
    EXPECT_EQ(FirebaseRemoteConfigUtils::GetInt("death_penalty_mode"), 10);
    Preferences::SetBool("giftcode_enable", true);  // what is stored hides it, of whatever kind
    EXPECT_FALSE(FirebaseRemoteConfigUtils::IsGiftCodeEnabled());
    Preferences::SetInt("death_penalty_mode", 2);
    Preferences::SetString("death_penalty_enabled", "false");  // any text switches it on
    // With mode 2 the penalty covers HELL but not INSANE.
    EXPECT_TRUE(FirebaseRemoteConfigUtils::IsDeathPenaltyEnabled(ScenarioDifficulty::HELL));
    EXPECT_FALSE(FirebaseRemoteConfigUtils::IsDeathPenaltyEnabled(ScenarioDifficulty::INSANE));
    // The setting is a list with an entry per mode, and spaces after the comma do no harm.
    Preferences::SetString("challenge_map_lock_type", "0, 1");
    EXPECT_EQ(FirebaseRemoteConfigUtils::GetChallengeMapLockType(ChallengeMapMode::DailyChallenge),
              ChallengeMapLockType::Level);
    Preferences::SetString("dc_time", " 08:00 | 20:00 ");
    EXPECT_EQ(FirebaseRemoteConfigUtils::GetDailyChallengeTime(),
              std::pair(std::string("08:00"), std::string("20:00")));
}

TEST(JsonHelper, BreaksLinesOutsideOfTexts) {
    // The key holds an escaped quote followed by a comma, which must not break the line. The first
    // value is an escaped backslash, so the quote after it does close the text.
    EXPECT_EQ(config::JsonHelper::JsonPretty(R"({"a\",":["\\",2]})"), R"({
    "a\",": [
        "\\",
        2
    ]
})");
}

TEST(AttributeMap, EachRoleFillsItsOwnMaps) {
    using Role = config::TransferDataParameterType;
    constexpr auto plus = config::TransferType::PLUS;
    auto block = engine::Make<config::EntityAbilities>();
    block->HP = 10;
    block->MapDictionary(Role::SOURCE);
    block->AddTransferData("maxHP", plus, 20.0);
    // As a source the block offers its requests and has no main values; mapping it as a target
    // empties the requests and fills the main values from its properties, HP under the name
    // "maxHP".
    EXPECT_EQ(block->GetRequestList().size(), 43u);
    EXPECT_EQ(std::get<double>(*block->GetObjectData({"maxHP", plus})), 20);
    EXPECT_FALSE(block->GetMainValue("maxHP"));

    block->MapDictionary(Role::TARGET);
    EXPECT_TRUE(block->GetRequestList().empty());
    EXPECT_EQ(std::get<double>(*block->GetMainValue("maxHP")), 10);
    auto result = engine::Make<config::EntityAbilities>();
    // There is nothing to write back until SnapDictData has copied the values of another block.
    EXPECT_THROW(result->Map2Properties(), engine::Error);
    result->SnapDictData(*block);
    result->Map2Properties();
    EXPECT_EQ(result->HP, 10);
}
