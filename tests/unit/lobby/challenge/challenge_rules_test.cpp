/*
 * Covers the rules of the daily challenge from its tables to the fighter: which rounds are played,
 * how a seed picks their samples, how the dungeon layout grows, how rewards are drawn and how runs
 * are ranked. Some tests examine the shipped tables as they are, others map small ones to get
 * exact numbers. The test of the shipped runs guards what the rest takes for granted, such as ids
 * that resolve and one reward pool for each round.
 */
#include "game/config/dungeons/challenge_config.h"
#include "engine/scene/assets.h"
#include "game/lobby/challenge/challenge_rewards.h"
#include "game/lobby/challenge/challenge_rounds.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/lobby/challenge/character_presets.h"
#include "game/lobby/challenge/round_layout.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/event_data.h"
#include "game/records/items/hero_skills.h"
#include "tests/unit/items/equipment/shipped_gear.h"

namespace live {
namespace {

using config::BuffType;
using dungeon::StageActivatorName;
using enum ScenarioDifficulty;

// Both tables are fetched when the fixture is built. A test that maps its own table asks
// DailyChallengeUtils again instead of using these.
struct Challenge : items::GearTables {
    Ref<DailyChallengeConfig> config = DailyChallengeUtils::GetConfig();
    Ref<DailyChallengeRewardConfig> rewards = DailyChallengeUtils::GetRewardConfig();
};

TEST(ChallengeRecord, TheFurtherTheMoreTheFaster) {
    // Sorted from worst to best: the round decides first, then the second number, and on a tie the
    // shorter time, so 250 beats 300. Each run must therefore become the record as it is added.
    const DailyChallengeRecord ordered[] = {{5, 9, 100}, {5, 10, 300}, {5, 10, 250}, {6, 0, 999}};
    DailyChallengeData data;
    for (auto& run : ordered) {
        data.AddLocalResult(HELL, run);
        EXPECT_EQ(run.CompareTo(data.GetProgress(HELL).highestRecord), 0);
    }
    // A fifth run that is worse than the record: the record stays, but the totals grow. Rounds
    // come to 5 + 5 + 5 + 6 + 5 = 26 and time to 100 + 300 + 250 + 999 + 300 = 1949.
    data.AddLocalResult(HELL, ordered[1]);
    auto& progress = data.GetProgress(HELL);
    EXPECT_EQ(progress.highestRecord.round, 6);
    EXPECT_EQ(progress.battleCount, 5);
    EXPECT_EQ(progress.roundPassed, 26);
    EXPECT_EQ(progress.totalPlayTime, 1949);
    EXPECT_EQ(data.progresses.size(), 1u);
}

TEST_F(Challenge, ShippedRunsAreWhole) {
    const auto rounds = config->GetRounds();
    ASSERT_FALSE(rounds.empty());
    // Adds up the worst case, a player who takes the costliest SACRIFICE of each round. Its second
    // power is the share of maximum health given up, so costs of 0.3, 0.25 and 0.25 make 0.8 and
    // pass, while a sum near 1 would leave the fighter almost no health.
    double healthGivenAway = 0;
    for (auto& round : rounds) {
        for (int id : round.samples) {
            auto* sample = config->FindSampleById(id);
            ASSERT_TRUE(sample) << id;
            EXPECT_TRUE(config->FindStageById(sample->stageId)) << id;
            EXPECT_TRUE(Assets::Load<GameObject>(sample->spawner)) << id;
        }
        double most = 0;
        for (int id : round.buffIds) {
            auto* buff = config->FindBuffById(id);
            ASSERT_TRUE(buff) << id;
            EXPECT_NE(buff->GetBuffType(), BuffType::SURVIVAL);
            if (buff->GetBuffType() == BuffType::SACRIFICE) most = std::max(most, buff->power.at(1));
        }
        healthGivenAway += most;
    }
    EXPECT_LT(healthGivenAway, 0.9);
    EXPECT_TRUE(config->FindStageById(config->GetConfigConstants().defaultStageId));
    for (auto difficulty : EnumMembers<ScenarioDifficulty>()) {
        EXPECT_TRUE(config->GetDungeonByDifficulty(difficulty));
        // Each difficulty needs one reward pool for each round, or some round would end without a
        // reward.
        EXPECT_EQ(rewards->GetPools(difficulty).size(), rounds.size());
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Challenge, ASeedPicksOneWayForEachRound) {
    DailyChallengeGenerator generator(config);
    const auto rounds = config->GetRounds();
    const auto picked = generator.Generate(7);
    ASSERT_EQ(picked.size(), rounds.size());
    // A count of 1 shows two things: the pick belongs to its own round, and the round doesn't list
    // it twice.
    for (std::size_t i = 0; i < rounds.size(); ++i) EXPECT_EQ(std::ranges::count(rounds[i].samples, picked[i]), 1);
    EXPECT_EQ(generator.Generate(7), picked);
    // This depends on the shipped samples: if rounds offered very few, two different seeds could
    // pick the same way.
    EXPECT_NE(generator.Generate(8), picked);
}

TEST_F(Challenge, RoundsFollowTheirOrderAndTheLastOneRepeats) {
    // Only rounds 3 and 7 can be played: 8 isn't enabled and 9 has no samples. Sorted by `order`,
    // 3 comes first and 7 second, whatever their keys or places in the text.
    tables->MapConfig<DailyChallengeConfig>(R"({"rounds": {
        "7": {"id": 7, "enabled": true, "order": 2, "samples": [1], "delayChangeRound": 2.5, "buffIds": [1]},
        "8": {"id": 8, "order": 1, "samples": [1]}, "9": {"id": 9, "enabled": true, "order": 0, "samples": []},
        "3": {"id": 3, "enabled": true, "order": 1, "samples": [1], "delayChangeRound": 4}}})");
    EXPECT_EQ(DailyChallengeUtils::GetRoundByStageOrder(1)->id, 3);
    EXPECT_EQ(DailyChallengeUtils::GetRoundByStageOrder(2)->id, 7);
    // There are only two rounds, so stage 9 repeats the last one, round 7, and takes its delay of
    // 2.5. Without any round the delay falls back to 5.
    EXPECT_EQ(DailyChallengeUtils::SecondsAfter(9), 2.5f);
    tables->MapConfig<DailyChallengeConfig>("{}");
    EXPECT_EQ(DailyChallengeUtils::SecondsAfter(1), 5);
}

TEST_F(Challenge, ALayoutGetsRoomForEachRound) {
    // The field starts with a single stage and two gates, fewer than five rounds need, so each
    // rebuild has something to add.
    auto field = GameObject::New("Field")->Add<dungeon::DungeonConfigInspector>();
    field->stages = {Make<dungeon::StageInspector>()};
    for (int id : {5, 6}) field->gates.emplace_back(Make<dungeon::GateInspector>())->gateId = id;
    auto layout = DailyChallengeConfigInspector::Of(*field);
    layout->RebuildStageList(5);
    layout->RebuildGates(5);
    layout->RebuildStageActivators(5);
    layout->AddStageGoalId(4, 12);
    // Index 5 is past the fifth stage and must be ignored without growing the list; the goal at
    // index 4 is kept.
    layout->AddStageGoalId(5, 13);
    EXPECT_EQ(layout->stageIds, (std::vector<int>{0, 0, 0, 0, 12}));
    EXPECT_EQ(layout->stages.size(), 5u);
    // Five stages have four gates between them. The two existing gates are kept, and the added
    // ones take over the id of the first.
    EXPECT_EQ(layout->GateIdList(), (std::vector<int>{5, 6, 5, 5}));
    std::vector<bool> choices;
    for (auto& next : layout->stageActivators)
        choices.push_back(next->stageActivatorName == StageActivatorName::ChallengeLevelUp);
    EXPECT_EQ(choices, (std::vector<bool>{false, true, false, true}));
}

TEST_F(Challenge, APoolIsDrawnByItsRatesAndMustBeWhole) {
    // Maps a pool in which only the second rate varies. The third reward has rate 0 and drops out,
    // so two remain. Braces are doubled because the text passes through fmt.
    auto table = [&](double rate) {
        tables->MapConfig<DailyChallengeRewardConfig>(fmt::format(
            R"({{"rewards": {{"1": {{"id": 1, "difficulty": "HARD", "roundOrder": 2, "type": "Soul", "rate": 70, "value": 5, "quantity": 1}},
                "2": {{"id": 2, "difficulty": "HARD", "roundOrder": 2, "type": "RandomEquipment", "rate": {}, "value": 102, "quantity": 3}},
                "3": {{"id": 3, "difficulty": "HARD", "roundOrder": 2, "type": "Crystal", "rate": 0, "value": 1, "quantity": 1}}}}}})",
            rate));
        return DailyChallengeUtils::GetRewardConfig();
    };
    // Held in a variable because `pool` is a plain pointer obtained from this table.
    auto half = table(30);
    auto* pool = half->FindRewardPoolByRoundOrder(HARD, 2);
    ASSERT_TRUE(pool);
    EXPECT_FALSE(half->FindRewardPoolByRoundOrder(HELL, 2));
    EXPECT_EQ(half->GetRewards(pool->rewardRates).size(), 2u);
    int souls = 0;
    for (int draw = 0; draw < 2000; ++draw) souls += DailyChallengeRewardGenerator(half, *pool).GenerateRewardId() == 1;
    // 70 percent of 2000 draws is 1400, with a standard deviation of about 20, so a margin of 90
    // rarely fails by chance.
    EXPECT_NEAR(souls, 1400, 90);

    // 70 + 29.5 is only 99.5. The rates of a pool must add up to 100, and mapping this one reports
    // an error.
    table(29.5);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(Challenge, RunesOfOneKindAreOneReward) {
    using namespace items;
    // Each call makes a separate rune, so merging has to compare types and not objects.
    auto rune = [](RuneType type) { return Make<player_data::ItemInfo>(Make<Rune>(0, 1, type, RuneRarity::RARE)); };
    // Two of the three share a type and become one reward with quantity 2, in the place of the
    // first of them.
    auto merged = ValidateRunes({rune(RuneType::OFFENSE), rune(RuneType::DEFENSE), rune(RuneType::OFFENSE)});
    ASSERT_EQ(merged.size(), 2u);
    EXPECT_EQ(merged[0]->quantity, 2);
    EXPECT_EQ(merged[1]->quantity, 1);
}

TEST_F(Challenge, TheFighterIsAPresetInThePlayersClothes) {
    using enum items::EquipmentType;
    using player_data::UserDataUtils;
    // Repeated for four groups, since each is expected to yield a complete fighter of its own.
    for (int group = 1; group <= 4; ++group) {
        player_data::MainCharacterData player;
        player.groupId = group;
        player.displayName = "Ada";
        player.inventoryData = Make<items::InventoryData>();
        player._characterEquippedEquipmentData = Make<items::CharacterEquippedEquipmentData>();
        player.characterSkillData = Make<items::CharacterSkillData>();
        for (auto type : {WEAPON, COSMETIC_WING}) {
            auto piece = Piece(type, 1);
            piece->SetVisualId(2);
            // The piece goes into the inventory first, because that is where it gets the
            // `collectID` by which it is equipped.
            player._characterEquippedEquipmentData->EquipEquipment(
                type, player.inventoryData->AddNewEquipment(piece)->collectID);
        }
        player.pvePresetData->GetSkillEquippedData()->listActiveSkillEquipped = {1003, 1001};

        auto fighter = DailyChallengeUtils::GenerateCharacter(player);
        EXPECT_EQ(fighter->groupId, group);
        EXPECT_EQ(fighter->displayName, "Ada");
        // The player was given no level here, so the 60 comes from the preset.
        EXPECT_EQ(UserDataUtils::GetCharacterLevel(*fighter), 60);
        EXPECT_EQ(fighter->pvePresetData->GetSkillEquippedData()->listActiveSkillEquipped,
                  (std::vector<int>{1003, 1001}));
        auto weapon = items::EquipmentTools::GetEquipmentEquippedInSlot(*fighter, WEAPON)->configId;
        // Look and strength are separate: the visual comes from the player's weapon, rarity and
        // main stat from the preset. The wing is worn for its look alone and adds no main stat.
        EXPECT_EQ(weapon->visualId, 2);
        EXPECT_EQ(weapon->Rarity, items::Rarity::RARE);
        EXPECT_GT(weapon->MainStat.value, 100);
        auto wing = items::EquipmentTools::GetEquipmentEquippedInSlot(*fighter, COSMETIC_WING)->configId;
        EXPECT_EQ(wing->MainStat.value, 0);
        // The player wore only two pieces; the preset fills the other slots.
        EXPECT_EQ(items::EquipmentTools::GetWornEquipments(*fighter).size(), 7u);
    }
}

}
}
