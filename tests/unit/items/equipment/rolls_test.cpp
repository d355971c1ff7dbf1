/*
 * Checks how items are rolled from the tables and how saved ones are brought up to date. Shipped
 * rows are generated for each hero and must pass validation unchanged, while small mapped tables
 * pin down single rules: sums of rates, the order of random draws, wishes, and the ranges that
 * older stats move into. Generation draws from the shared gameRandom, so a test that predicts
 * values seeds it first. Reading of numbered sheets and weighted drawing of cards are tried by
 * themselves.
 */
#include "engine/core/json.h"
#include "engine/core/random.h"
#include "game/config/dungeon_config.h"
#include "game/config/items/equipment_formulas.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/items/pet_tables.h"
#include "game/config/reading/row_reader.h"
#include "game/items/equipment/card_attributor.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/records/bought_data.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "tests/unit/items/equipment/shipped_gear.h"
#include <set>

using namespace items;
using namespace config;
using enum EquipmentType;
using Rolls = GearTables;
using Lines = std::vector<std::string>;

// Runs the checks a loaded save goes through on a hero who owns nothing but an open reforge
// choice. The item is shared and not copied, so the caller sees the changes in his own reference.
static void LoadSaveWith(const Ref<EquipmentConfigId>& item, int group) {
    player_data::MainCharacterData hero;
    hero.groupId = group;
    hero.inventoryData = Make<InventoryData>();
    hero.inventoryData->reforgeChoice = Make<ReforgeChoice>(0, ReforgeType::REFORGE_SOCKET, item);
    EquipmentTools::ValidateEquipmentStat(hero);
}

TEST_F(Rolls, EveryRowOfTheGameGivesEveryHeroAWholeItem) {
    auto visuals = GetConfig<EquipmentVisualConfig>();
    for (int group = 1; group <= 5; ++group) {
        auto logic = EquipmentTools::GenerateEquipmentLogic(group);
        for (auto& [key, row] : GetConfig<JsonRandomEquipmentConfig>()->equipments) {
            SCOPED_TRACE(key);
            auto item = logic->Generate(row.id);
            EXPECT_TRUE(visuals->FindEquipmentVisualInfo(item->EquipmentType, item->visualId));
            EXPECT_GT(EquipmentTools::GetEquipmentSellPrice(*item, 0, 0), 0);
            // The stats themselves aren't looked at. The call is there to record an error for any
            // line without a property.
            EquipmentTools::GetStats(*item, 0, 0);
            for (auto& skill : item->GetAllActiveSkillsInfo())
                EXPECT_TRUE(EquipmentTools::GetJsonEquipmentDropConfig(group)->FindWeaponActiveSkillStats(skill));
            if (item->EquipmentType == ANCIENT) EXPECT_EQ(item->AncientSkillId(), item->visualId);

            const std::string rolled = json::From(item);
            LoadSaveWith(item, group);
            // A freshly rolled item must already lie within today's ranges. If validation changed
            // it, new items would be altered at the next start.
            EXPECT_EQ(json::From(item), rolled);
        }
    }
    for (int id : Dungeons()->DungeonIds()) EXPECT_TRUE(FindDungeonDropConfig(id));
    EXPECT_EQ(errors, Lines());
}

TEST_F(Rolls, RatesAreAddedInSinglePrecision) {
    const Lines tenTenths{"1=10", "2=10", "3=10", "4=10", "5=10", "6=10", "7=10", "8=10", "9=10", "10=10"};
    WeaponActiveSkill row;
    row.id = 7;
    row.skillCounts = {"1 = 70", "2=30"};
    row.skillIds = tenTenths;
    row.skillLevels = {"1=80", "2=20"};
    row.Parse();
    // Rates are kept as fractions of one, so 20 becomes 0.2. The spaces around the first equals
    // sign above do no harm.
    EXPECT_EQ(row.skillLevelsBySkillIdsValues.at(9).skillLevelRates.at(1).rate, 0.2);

    // Both lists make 100 on paper, but a tenth added ten times in single precision gives about
    // 1.0000001, which is not one. The first complaint doesn't end the parsing, so both are
    // recorded before the throw.
    row.skillCounts = tenTenths;
    row.skillIds = {"1001=100"};
    row.skillLevels = {"1=45", "2=35", "3=15", "4=5"};
    EXPECT_THROW(row.Parse(), Error);
    EXPECT_EQ(errors, (Lines{"Total rate of skill counts is not 100. Id: '7'",
                             "Total rate of skill level_1_1 is not 100. Id: 7 skill : 1001"}));
}

TEST_F(Rolls, TablesOfWeightsNameTheirBadRows) {
    tables->MapConfig<JsonRandomEquipmentConfig>(R"({"equipments": {
        "1": {"grades": ["1=33.5", "2=33.5", "3=33"], "rarities": ["RARE=100"], "types": ["RING=100"]},
        "2": {"grades": ["1=50.9", "2=50.1"], "rarities": ["COMMON=60", "MAGIC=30"], "types": ["RING=100"]}}})");
    tables->MapConfig<JsonDungeonDropConfig>(R"({
        "dungeon_1_3_HELL": {"4": {"maxDropCount": 9}},
        "dungeon_1_3_NORMAL": {"4": {"dungeonId": 4, "maxDropCount": 2, "grades": ["1=99.7", "2=0.2", "3=0.1"]}}})");
    // Called only to read the table, so that its errors come before those of the dungeons.
    GetConfig<JsonRandomEquipmentConfig>();
    EXPECT_EQ(GetConfig<JsonDungeonDropConfig>()->FindDungeonDrop(4)->maxDropCount, 2);
    ASSERT_EQ(errors.size(), 4u);
    EXPECT_EQ(errors[0], "Total grades droprate is not 100. RandomEquipment id: 1");
    EXPECT_EQ(errors[1], "Total rarity drop rate is not 100. RandomEquipmment id: 2");
    EXPECT_TRUE(errors[3].ends_with("Dungeon id '4' has invalid of grades: total percentage is not 100"));
}

TEST_F(Rolls, AWeaponTakesItsDrawsInOrder) {
    tables->MapConfig<JsonEquipmentDropConfig>(R"({
        "weaponMainStats": {"1": {"grade": 1, "rarity": "RARE", "min": 10, "max": 20}},
        "bonusStatsQuantities": {"1": {"rarity": "RARE", "quantity": [3, 3]}},
        "bonusStatsTypes": {"1": {"equipmentType": "WEAPON", "statsType": "BONUS_HP", "availability": true},
                            "2": {"equipmentType": "WEAPON", "statsType": "BONUS_DEF"}},
        "bonusStatsValues": {"1": {"rarity": "RARE", "statsType": "BONUS_HP", "value": [100, 200]}},
        "weaponActiveSkills": {"1": {"characterId": "1_1", "grade": 1, "rarity": "RARE", "skillCounts": ["2=100"],
                                     "skillIds": ["1003=100"], "skillLevels": ["4=100"]}},
        "weaponPassivSkillAvailability": {"1": {"rarity": "RARE", "rate": 100}},
        "weaponPassiveSkills": {"1": {"characterId": "1_1", "grade": 1, "rarity": "RARE", "skillNames": ["Rage=100", "AllIn=0"],
                                      "skillLevelsBySkillNames": ["AllIn:1=100", "Rage:2=100"]}},
        "runeSlotAvailability": {"1": {"equipmentType": "WEAPON", "rarity": "RARE", "rateEachTryTime": 1, "tryCount": 3}}})");
    gameRandom.Seed(5);
    auto item = EquipmentTools::GenerateEquipmentLogic(1)->Generate({{WEAPON}}, {{Rarity::RARE}},
                                                                    {{EquipmentTier::ONE}}, "equipment");

    // Starts from the same seed as the game's generator and is moved along by hand. A value
    // matches only if exactly as many draws came before it, so an added, dropped or moved draw
    // shows up here.
    Random twin(5);
    auto skip = [&](int draws) {
        while (draws-- > 0) twin.Value();
    };
    skip(3);  // grade, rarity, type
    EXPECT_EQ(item->MainStat.value, twin.Range(10.0f, 20.0f));
    skip(2);  // how many bonus stats, and which
    ASSERT_EQ(item->Stats.size(), 1u);
    EXPECT_EQ(item->Stats[0].value, twin.Range(100.0f, 200.0f));
    // One draw for the count, two for the first skill (which one, and its level), then fifty tries
    // of two draws each, as the only skill is taken already: 103 in all.
    skip(1 + 2 + 50 * 2);  // how many skills, the first, and the vain tries for a second
    EXPECT_EQ(item->GetAllActiveSkillsInfo().size(), 1u);
    EXPECT_EQ(item->skillId, "1_1_1003");
    skip(3 + 3);  // the passive skill, the sockets
    EXPECT_EQ(item->GetPassiveSkillInfo()->lv, 2);
    EXPECT_EQ(item->runeSlotCount, 3);
    // Both generators have to stand at the same place at the end, which proves that no draw came
    // after the last one counted.
    EXPECT_EQ(gameRandom.Value(), twin.Value());
}

TEST_F(Rolls, PreferredLooksAreUsedUpAndAvoidedAncientsNeverCome) {
    constexpr int rareWeapon = 10003, rareAncient = 15003;
    auto logic = EquipmentTools::GenerateEquipmentLogic(1);
    std::vector<VisualId> wishes{{WEAPON, {1, 4}}, {ANCIENT, {7009}}};
    // The last wish is taken first, and it is struck off the caller's list, which is why the list
    // is passed as a pointer. Only 1 is left.
    EXPECT_EQ(logic->Generate(rareWeapon, &wishes)->visualId, 4);
    EXPECT_EQ(wishes[0].visualIds, std::vector{1});
    EXPECT_EQ(logic->Generate(rareAncient, &wishes)->AncientSkillId(), 7009);

    std::vector<int> avoided;
    for (auto& [id, look] : config::GetConfig<config::EquipmentVisualConfig>()->ancientAvailables)
        avoided.push_back(look->visualId);
    // All ancients but one are avoided, so that one has to come. Ten rolls make a lucky hit
    // unlikely.
    const int left = avoided.back();
    avoided.pop_back();
    for (int i = 0; i < 10; ++i) EXPECT_EQ(logic->Generate(rareAncient, nullptr, avoided)->visualId, left);
    EXPECT_EQ(logic->CraftingRegenerate(7777773, {{ANCIENT}}, {{Rarity::RARE}}, 7004, "ancient_7004")->AncientSkillId(),
              7004);
}

TEST_F(Rolls, SavedStatsMoveIntoTheirNewRange) {
    tables->MapConfig<JsonEquipmentDropConfig>(R"({"bonusStatsValues": {
        "1": {"rarity": "RARE", "statsType": "BONUS_ATK", "value": [20, 40], "oldValue": [10, 30]},
        "2": {"rarity": "RARE", "statsType": "BONUS_DEF", "value": [20, 40], "oldValue": [5, 5]}}})");
    struct Case {
        EquipmentStat saved;
        float least, most;
    };
    // 12 lay a tenth of the way up the old range and becomes 22. 25 fits the new range and stays.
    // 45 fits neither, and 5 has no place to keep, so both land at the middle, 30, or up to about
    // a point above it.
    for (auto [saved, least, most] : {Case{{12, StatType::BONUS_ATK}, 22, 22},
                                      {{25, StatType::BONUS_ATK}, 25, 25},
                                      {{45, StatType::BONUS_ATK}, 30, 31.01f},
                                      {{5, StatType::BONUS_DEF}, 30, 31.01f}}) {
        auto item = Piece(RING, 1, {saved});
        LoadSaveWith(item, 1);
        auto& now = item->Stats[0];
        EXPECT_TRUE(now.value >= least && now.value <= most) << saved.value << " became " << now.value;
        // The old value is remembered only when it was changed. Otherwise the field stays 0.
        EXPECT_EQ(now.cacheValueBeforeRebalance144, now.value == saved.value ? 0 : saved.value);
    }
}

TEST_F(Rolls, LifeStolenByOlderRingsKeepsItsPlaceBetweenWorstAndBest) {
    // 0.024 lies halfway between 0.018 and 0.03, and 0.0048 halfway between 0.0036 and 0.006, so
    // worst, middle and best rings keep their ranks.
    for (auto [saved, now] : {std::pair{0.018f, 0.0036f}, {0.024f, 0.0048f}, {0.03f, 0.006f}}) {
        auto ring = Piece(RING, 1, {{saved, StatType::BONUS_LIFE_STEAL}});
        ring->Rarity = Rarity::ULTIMATE;
        player_data::MainCharacterData hero;
        hero.groupId = 1;
        hero.inventoryData = Make<InventoryData>();
        auto worn = hero.inventoryData->AddNewEquipment(ring);
        auto reforged = DeepCopy(ring);  // between the two he hasn't chosen yet
        auto offer = Make<shop::ShopVendorItemData>();
        // Each place gets its own copy. With a shared one, a place that validation forgets would
        // look converted thanks to another.
        offer->ItemInfo = Make<player_data::ItemInfo>(DeepCopy(ring));
        // The second offer is given no item, and validation has to get past it.
        hero.GetShopVendorData()->ItemDatas = {offer, Make<shop::ShopVendorItemData>()};
        hero.inventoryData->reforgeChoice = Make<ReforgeChoice>(worn->collectID, ReforgeType::REFORGE_SOCKET, reforged);
        EquipmentTools::ValidateEquipmentStat(hero);
        for (auto& item : {worn->configId, reforged, offer->ItemInfo->EquipmentConfigId})
            EXPECT_NEAR(item->Stats[0].value, now, 1e-5);
    }
}

TEST_F(Rolls, ArmourAndPetsOfEarlierTablesAreRaisedOnce) {
    tables->MapConfig<JsonEquipmentDropConfig>(R"({"helmetArmorMainStats": {
        "1": {"grade": 1, "rarity": "RARE", "min": 90, "max": 110}}})");
    tables->MapConfig<PetGenerationConfig>(R"({"mainStatValues": {
        "1": {"grade": 1, "rarity": "RARE", "statType": "BONUS_ATK", "value": [10, 20]},
        "2": {"grade": 1, "rarity": "RARE", "statType": "BONUS_DEF", "value": [50, 100]}}})");
    player_data::MainCharacterData hero;
    hero.groupId = 1;
    hero.inventoryData = Make<InventoryData>();
    // 19 is far below today's 90 to 110 and becomes 95, five times as much. 91 is within the range
    // and must not be touched.
    auto old = hero.inventoryData->AddNewEquipment(Piece(HELMET, 19))->configId;
    auto fresh = hero.inventoryData->AddNewEquipment(Piece(HELMET, 91))->configId;
    auto pet = Make<PetConfigId>();
    pet->Rarity = Rarity::RARE;
    // The same 12 fits the range for attack but not that for defence, where it becomes 60. The
    // range is therefore looked up by stat.
    pet->mainStat = {{12, StatType::BONUS_ATK}, {12, StatType::BONUS_DEF}};
    hero.inventoryData->AddNewPet(pet);
    // The second round stands for the next start of the game. The raised values now lie within
    // their ranges, so nothing may be multiplied again.
    for (int start = 0; start < 2; ++start) {
        EquipmentTools::ValidateEquipmentStat(hero);
        EXPECT_EQ(old->MainStat.value, 95);
        EXPECT_EQ(fresh->MainStat.value, 91);
        EXPECT_EQ(pet->mainStat[0].value, 12);
        EXPECT_EQ(pet->mainStat[1].value, 60);
    }
}

TEST_F(Rolls, NumberedSheetsAreReadRowByRow) {
    std::vector<std::pair<int, std::vector<WeaponActiveSkillStats>>> sheets;
    auto keep = [&](int number, auto rows) { sheets.emplace_back(number, rows); };
    ReadNumberedSheets<WeaponActiveSkillStats>(
        R"({"lv": {}, "other": {}, "lv3": {"b": {"characterId": 12, "id": -2.9, "x": 1}, "a": {}}})", "lv", keep);
    ASSERT_EQ(sheets.size(), 1u);
    // Values are turned into the type of the field: the number 12 into text, and -2.9 into -2 by
    // cutting off the fraction. The unknown field "x" is ignored, but text where a number belongs
    // throws.
    EXPECT_EQ(sheets[0].first, 3);
    EXPECT_EQ(sheets[0].second.at(0).characterId, "12");
    EXPECT_EQ(sheets[0].second.at(0).id, -2);
    EXPECT_EQ(errors, Lines{"Sheet invalid: lv"});
    EXPECT_THROW(ReadNumberedSheets<WeaponActiveSkillStats>(R"({"lv1": {"a": {"id": "many"}}})", "lv", keep), Error);
}

TEST(Cards, AreDrawnByWeightAndOnlyOnce) {
    int heavyFirst = 0;
    for (int i = 0; i < 2000; ++i) {
        auto drawn = CardAttributor::PickMultipleCards({{1, 0}, {2, 1}, {3, 0}, {4, 0}, {5, 3}}, 4);
        // Four cards are wanted, but only two have any weight. A card isn't drawn twice, so the
        // result is shorter than asked for.
        ASSERT_EQ(drawn.size(), 2u);
        ASSERT_EQ((std::set{drawn[0].Id, drawn[1].Id}), (std::set{2, 5}));
        heavyFirst += drawn[0].Id == 5;
    }
    // The card with weight 3 of 4 should come first in 1500 of 2000 draws. Chance moves that by
    // about 19, so a margin of 120 hardly ever fails by accident.
    EXPECT_NEAR(heavyFirst, 1500, 120);
    EXPECT_TRUE(CardAttributor::PickMultipleCards({}, 1).empty());
}
