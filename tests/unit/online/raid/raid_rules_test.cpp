/*
 * Checks the raid's arithmetic and battle rules: daily entries, rewards by kills, the boss's
 * strength, drops, the spread of bots, and who is credited with damage. Many expected values are
 * computed from the same configuration that the code reads, so the tests follow a change of the
 * tables. The entry tests alter the hero's raid data in place, and each step builds on the one
 * before. The last two tests run a small battle and tell the raid logic of a death.
 */
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_entries.h"
#include "game/online/raid/raid_rewards.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "engine/render/model.h"
#include "engine/scene/assets.h"
#include "game/app/time_utils.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/status/pet_list.h"
#include "game/battle/world/entity_world.h"
#include "tests/unit/battle/ai/minds.h"
#include "tests/unit/new_hero.h"
#include <boost/json.hpp>
#include <set>

// The raid's rules under the shipped tables.
namespace online {
namespace {

struct Raid : NewHero {
    RaidData& Data() { return *hero->raidData; }
};

TEST_F(Raid, TheDaysEntriesAreCountedAndComeBackWithTheNextDay) {
    RaidUtils::ValidateRaidEntry(*hero);
    const int all = RaidUtils::GetMaxDailyEntry(), each = RaidUtils::GetMaxEntryCount(RaidDifficulty::Hard);
    // An entry is paid for twice: from the day's total and from the count of its own difficulty.
    OnEnterRaid(Data(), RaidDifficulty::Hard);
    EXPECT_EQ(Data().DailyEntryRemaining(), all - 1);
    EXPECT_EQ(int(GetEntryData(Data(), RaidDifficulty::Hard).CurrentKeyNow()), each - 1);
    EXPECT_EQ(RaidUtils::GetCurrentEntryCount(*hero), 1);

    Data().ResetEntry();
    EXPECT_EQ(Data().DailyEntryRemaining(), all - 1) << "it is the same day";
    // Two full days back cross a change of day at whatever hour the test runs.
    Data().lastTimePlay = app::TimeUtils::CurrentTimeInSecond() - 2 * 86400;
    Data().ResetEntry();
    RaidUtils::ValidateRaidEntry(*hero);
    EXPECT_EQ(Data().DailyEntryRemaining(), all);

    // Three battles more than the day allows: going past the limit must still read as out of
    // entries.
    for (int battle = 0; battle < all + 3; ++battle) OnEnterRaid(Data(), RaidDifficulty::Normal);
    EXPECT_TRUE(RaidUtils::IsOutOfEntryToday(*hero));
}

TEST_F(Raid, AnEntryThatWasWonComesOnTopOfTheDays) {
    // The won entries are added before validation, which must not cut them back to the daily
    // maximum. With 5 a day, 7 would remain.
    AddEntry(Data(), 2);
    RaidUtils::ValidateRaidEntry(*hero);
    EXPECT_EQ(Data().DailyEntryRemaining(), RaidUtils::GetMaxDailyEntry() + 2);
}

TEST_F(Raid, RewardsGrowWithTheKillsOfAllPlayers) {
    const auto all = RaidUtils::GetConfig()->GetGlobalRewards(ScenarioDifficulty::NORMAL);
    auto crystals = [&](int kills) {
        return RaidUtils::GetSeasonalRewardsByGlobalProgress(RaidDifficulty::Normal, 1, 1, kills).back()->value;
    };
    const int most = RaidUtils::GetConfig()->GetSeasonalRewardItemInfos(ScenarioDifficulty::NORMAL, 1, 1).back()->value;
    EXPECT_EQ(crystals(all.back().killThreshold), most);
    // The table holds the amounts for the last milestone, and fewer kills divide them. With 300 at
    // most and a last scale of 1.5, no kills give 200, rounded down.
    EXPECT_EQ(crystals(0), int(most / all.back().rewardScale));
    EXPECT_EQ(crystals(-1), crystals(0)) << "before every milestone";
    // A milestone counts from its exact threshold. One kill less still belongs to the one before.
    EXPECT_EQ(RaidUtils::GetGlobalReward(RaidDifficulty::Normal, all[1].killThreshold)->rewardId, all[1].rewardId);
    EXPECT_EQ(RaidUtils::GetGlobalReward(RaidDifficulty::Normal, all[1].killThreshold - 1)->rewardId, all[0].rewardId);
}

TEST_F(Raid, TheBossStandsAsManyBlowsAsTheTableSays) {
    SetLevel(25);
    RaidMonsterStatsLogic logic(*hero);
    auto row = RaidUtils::GetConfig()->FindMonsterStats(2000001, 1, 1, ScenarioDifficulty::NORMAL);
    auto weak = logic.GenerateLevelStats(*row);
    // The counts are read after GenerateLevelStats, here and below. y is the number of blows the
    // boss withstands, x the number the hero withstands.
    const Vector2 blowsForWeak = logic.GetHitCount();
    auto stats = player_data::UserDataUtils::GenerateHeroDataWithEquipment(*hero, 25)->GetTotalStats();
    // The boss's health is the hero's attack times blows times the row's scale: 1000 attack, 20
    // blows and a scale of 2 make 40000. The tolerance of 1 leaves room for rounding.
    EXPECT_NEAR(weak->HP, stats->FinalAttack() * double(blowsForWeak.y) * row->scale, 1);

    SetLevel(60);
    RaidMonsterStatsLogic strong(*hero);
    strong.GenerateLevelStats(*row);
    // A stronger hero needs fewer blows to win and survives more of them, so the two counts move
    // in opposite directions.
    EXPECT_LT(strong.GetHitCount().y, blowsForWeak.y);
    EXPECT_GT(strong.GetHitCount().x, blowsForWeak.x);
}

TEST_F(Raid, TheBossHardlyStrikesHarderForArmourThatHerMagicIgnores) {
    SetLevel(60);
    RaidMonsterStatsLogic logic(*hero);
    auto row = RaidUtils::GetConfig()->FindMonsterStats(2000001, 1, 1, ScenarioDifficulty::INSANE);
    const double attack = logic.GenerateLevelStats(*row)->Atk;
    auto stats = player_data::UserDataUtils::GenerateHeroDataWithEquipment(*hero, 60)->GetTotalStats();
    // This is the attack that would fell the hero in x blows if health alone counted: 50000 health
    // and 10 blows give 5000. Armour may add less than five percent to it, so here under 5250.
    const double forHealth = stats->FinalHp() / double(logic.GetHitCount().x);
    EXPECT_LT(attack, 1.05 * forHealth);
}

TEST_F(Raid, ADrawTakesWhatIsCertainFirstAndNeverRunsPastThePool) {
    SetLevel(25);
    RaidDropRewardLogic drops(*hero, RaidDifficulty::Normal);
    RaidDropRewardLogic::Rewards pool(2);
    for (auto& reward : pool) {
        reward.rank = 1;
        reward.rewardType = "Soul";
        reward.quantity = 1'000'000;
    }
    // The certain reward is put second on purpose, so that its coming first in the draw can't be
    // due to the order of the pool.
    pool[1].rewardType = "Crystal";
    pool[1].guarantee = 1;
    auto first = drops.DropRewards(1, pool), third = drops.DropRewards(3, pool);
    ASSERT_EQ(first.size(), 2u) << "the table asks for more";
    EXPECT_EQ(first[0].rewardType, "Crystal");
    EXPECT_EQ(first[0].quantity, 1);
    EXPECT_EQ(first[1].configId % 100, 0) << "soul comes in hundreds";
    // Two ranks lower means 0.85 twice, or 0.7225: 10000 souls become 7225. The tolerance of 100
    // absorbs the rounding to hundreds. The amount of souls is in configId.
    EXPECT_NEAR(third[1].configId, first[1].configId * 0.85 * 0.85, 100);
}

TEST_F(Raid, WhoeverSearchesFindsABotWhoIsAboutAsStrong) {
    const auto tree = boost::json::parse(Assets::Load<TextAsset>("Service/Seed")->text).at("tree").as_object();
    // The set sorts the powers and drops duplicates, so neighbours can be compared directly. After
    // a bot of 1000 the next must stay below 1330.
    std::set<double> powers;
    for (auto& [path, value] : tree)
        if (path.starts_with("raid/config/bots/mainCharactersData/"))
            powers.insert(value.at("power").to_number<double>());
    EXPECT_LT(*powers.begin(), 1200);
    EXPECT_GT(*powers.rbegin(), 12000);
    for (auto power = powers.begin(); std::next(power) != powers.end(); ++power)
        EXPECT_LT(*std::next(power) / *power, 1.33) << "a gap after " << *power;
}

TEST_F(Raid, WhoComesTooEarlySeesTheSuggestedPowerInRed) {
    SetLevel(40);
    // A copy is used so that showing the card doesn't change the loaded asset.
    auto popup = Copy(Assets::Load<GameObject>("GUIPrefabs/Raid/RaidPopup"));
    auto card = popup->GetBelow<RaidPersonalInfoView>(true);
    auto isRed = [&](RaidDifficulty difficulty) {
        card->Show(difficulty);
        // Red is recognised by its difference from another label on the same card, so no colour
        // value is fixed here.
        return card->lb_powerRecommend->color != card->lb_bossKill->color;
    };
    EXPECT_TRUE(isRed(RaidDifficulty::Insane));
    EXPECT_FALSE(isRed(RaidDifficulty::Normal));
}

TEST_F(Raid, APetsDamageIsItsOwnersAlsoWhenAnotherHeroHasNone) {
    auto world = Make<battle::EntityWorld>();
    auto data = Make<RaidBattleData>(world);
    auto first = world->CreateEntity(), second = world->CreateEntity(), pet = world->CreateEntity();
    // The first hero gets no pet list at all, so the search for the pet's owner has to pass over
    // him and go on to the second.
    second->MakeComponent<battle::PetListComponent>()->AddPetEntity(pet);
    // This 100 is not made up for later: the first record ends at 10, not 110. The 500 from an
    // unknown id below is credited to nobody either.
    data->OnEntityDealDamage(first->Id, 100);  // before anybody is recorded
    data->CreateRecord(first, *hero, true);
    data->CreateRecord(second, *hero, false);
    data->OnEntityDealDamage(first->Id, 10);
    data->OnEntityDealDamage(pet->Id, 30);
    data->OnEntityDealDamage(pet->Id + 1, 500);
    EXPECT_EQ(data->GetContributorRecords()[0].totalDamage, 10);
    EXPECT_EQ(data->GetContributorRecords()[1].totalDamage, 30);
    // The record made with true is the main character's. His 10 is less than the other's 30, so he
    // is second.
    EXPECT_EQ(data->GetMainCharacterRank(), 2);
}

struct RaidFight : battle::Minds {};

TEST_F(RaidFight, APetOfAFallenHeroStandsStill) {
    MonsterAndFoe();
    foe->MakeComponent<battle::PetListComponent>()->AddPetEntity(fighter);
    Give({Eager(battle::ActionName::FORWARD, 1)});
    const auto input = fighter->GetComponent<battle::CharacterInputComponent>()->characterInput;
    Tick(10);
    // The pet must be seen running first. Otherwise the last check would also pass for one that
    // never moved.
    ASSERT_TRUE(input->IsInputRun());
    Make<RaidBattleLogic>()->OnEntityDie(foe);
    Tick(10);
    EXPECT_FALSE(input->IsInputRun());
}

TEST_F(RaidFight, CompanionsAreDrawnBeforeTheBossUntilItFalls) {
    const int companions = engine::Assets::Load<engine::Material>("Materials/InGame/raid_companion")->drawOrder;
    const auto boss = Dummy({.tag = battle::BattleUtils::BOSS_TAG});
    // The surface is hung under the boss before DrawBehindHelpers is called, so that the call
    // finds it there.
    const auto body = engine::GameObject::New("body", battle::ModelOf(boss))->Add<engine::Surface>();
    battle::DrawBehindHelpers(boss);
    EXPECT_LT(body->drawOrder, companions);
    // The death lifts the same surface from below the companions' draw order to above it.
    Make<RaidBattleLogic>()->OnEntityDie(boss);
    EXPECT_GT(body->drawOrder, companions);
}

}
}
