/*
 * Checks pets from the roll to their use: generation from cards, stats and prices after enhancing
 * and awakening, the share a hero draws from his pet, and the lists that offer pets for sale or as
 * material. Each test starts with the shipped tables and a fresh hero, and two of them replace
 * tables with small ones whose numbers can be worked out by hand. Pets made by the fixture go into
 * the hero's inventory, so equipping or locking them by their collect id changes what the list
 * rules return.
 */
#include "engine/core/random.h"
#include "game/app/game_static_data.h"
#include "game/config/stat_builders.h"
#include "game/items/display/inventory_view.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/user_data_utils.h"
#include "tests/unit/items/equipment/shipped_gear.h"
#include <set>

using namespace items;
using namespace items::PetUtilities;
using namespace config;
using player_data::CurrentHero;
using player_data::UserDataUtils;
using Lines = std::vector<std::string>;

namespace {

struct Pets : GearTables {
    // The base fixture has already published the tables at this point, before the test hero is
    // made.
    Pets() {
        app::Service::Set<player_data::UserData>(UserDataUtils::InitDataTest(1, 1));
        app::Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
        hero = CurrentHero();
    }

    Pet Own(float attack, Rarity rarity = Rarity::RARE) {
        auto rolled = Make<PetConfigId>();
        rolled->visualId = 13;
        rolled->Rarity = rarity;
        rolled->mainStat = {{attack, StatType::BONUS_ATK}};
        return hero->inventoryData->AddNewPet(rolled);
    }

    Ref<MainCharacterData> hero;
};

}

TEST_F(Pets, EveryCardOfTheGameGivesAWholePet) {
    auto cards = GetConfig<RandomPetConfig>();
    std::set<int> kinds;
    // The rolls are random, so each card is drawn 200 times to give every look a fair chance to
    // turn up; the count of groups below depends on it. The asserts end the test at the first bad
    // pet instead of reporting thousands.
    for (auto& [key, card] : cards->pets)
        for (int i = 0; i < 200; ++i) {
            auto pet = Make<PetCollectData>(GeneratePetLogic().Generate(card.id, *cards, -1), 1);
            auto& look = GetVisual(*pet->PetConfigId);
            kinds.insert(look.groupId);
            ASSERT_EQ(look.Rarity(), pet->Rarity());
            ASSERT_FALSE(GetConfig<PetConfig>()->GetAllSkillStats(look.groupId, look.subId).empty());
            ASSERT_GT(GetEquipmentSellPrice(*pet->PetConfigId, 0, 0), 0);
            ASSERT_EQ(pet->PetConfigId->shareStats.at(0).type, ShareStatType::SHARE_ATK);
            for (auto& share : pet->PetConfigId->shareStats)
                ASSERT_GT(GetStatValue(share.type, *GeneratePetAbilities(*pet)), 0);
        }
    EXPECT_EQ(kinds.size(), 19u);
    // Has to come before the next call, because the unknown card 404 gives no pet and logs an
    // error of its own.
    EXPECT_EQ(errors, Lines());
    EXPECT_FALSE(GeneratePetLogic().Generate(404, *cards, -1));
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(Pets, ARollDrawsInItsOrder) {
    // Each list is given in the order opposite to the expected result: HP stands before attack,
    // and the share of attack before that of HP. A result that merely followed the table would
    // fail.
    tables->MapConfig<PetGenerationConfig>(R"({
        "mainStatValues": {"1": {"grade": 2, "rarity": "RARE", "statType": "BONUS_HP", "value": [100, 900]},
                           "2": {"grade": 2, "rarity": "RARE", "statType": "BONUS_ATK", "value": [10, 90]}},
        "bonusStatsQuantities": {"1": {"rarity": "RARE", "quantity": [2, 4]}},
        "bonusStatsValues": {"1": {"rarity": "RARE", "statsType": "BONUS_SOUL_GAIN", "value": [0.12345, 0.12345]}},
        "shareStatsInfos": {"1": {"shareStatType": "SHARE_HP", "alwayHas": true}},
        "shareStatsQuantities": {"1": {"rarity": "RARE", "quantity": [2]}},
        "shareStatsValues": {"1": {"rarity": "RARE", "shareStatsType": "SHARE_ATK", "value": [0, 1]},
                             "2": {"rarity": "RARE", "shareStatsType": "SHARE_HP", "value": [0, 1]}}})");
    gameRandom.Seed(7);
    auto pet = GeneratePetLogic().Generate({{Rarity::RARE}}, {{EquipmentTier::TWO}}, "pet", 23);

    // A second generator with the same seed replays the roll. Adding, dropping or moving a draw in
    // the generator shifts all later values, so such a change must be mirrored here.
    Random twin(7);
    auto skip = [&](int draws) {
        while (draws-- > 0) twin.Value();
    };
    skip(2);
    EXPECT_EQ(pet->mainStat.at(0).value, twin.Range(10, 90));
    EXPECT_EQ(pet->mainStat.at(1).value, twin.Range(100, 900));
    skip(3);
    // The table asks for two to four bonus stats but knows one kind, so the pet ends up with one.
    ASSERT_EQ(pet->bonusStats.size(), 1u);
    // Both ends of the range are 0.12345, so the draw does not matter and the rounding to three
    // decimals shows.
    EXPECT_EQ(pet->bonusStats[0].value, 0.123f);
    // The share marked as always present comes first, although it is listed second.
    EXPECT_EQ(pet->shareStats.at(0).type, ShareStatType::SHARE_HP);
    // The range is 0 to 1, so the share equals the raw draw up to its rounding to three decimals,
    // which is off by 0.0005 at most.
    EXPECT_NEAR(pet->shareStats[0].value, twin.Value(), 0.0005);
    skip(1);
    EXPECT_NEAR(pet->shareStats.at(1).value, twin.Value(), 0.0005);
    EXPECT_EQ(pet->visualId, 23);
    // Equal next values show that the roll made no draws beyond those replayed above.
    EXPECT_EQ(gameRandom.Value(), twin.Value());

    // A wish for a look is not binding: 23 was kept for a RARE pet, 24 is replaced.
    EXPECT_NE(GeneratePetLogic().GenerateVisualId(Rarity::RARE, "pet", 24), 24);
    EXPECT_EQ(GeneratePetLogic::GenerateRarity({}), Rarity::MAGIC);
    EXPECT_EQ(errors, Lines{"Tier drop config count is zero"});
}

TEST_F(Pets, StatsAndPricesFollowEnhancingAndAwakening) {
    tables->MapConfig<AwakenEquipmentConfig>(R"({"constant": {"1": {"awakenMaxLevel": 5}}})");
    tables->MapConfig<PetConfig>(R"({
        "statEnhanceConstants": {"10": {"maxLevel": 4}, "7": {"maxLevel": 0}}, "priceBases": {"10": {"priceBase": 10}},
        "mainStatToSoulConstants": {"BONUS_ATK": {"perStatToSoulConstant": 2}, "BONUS_HP": {"perStatToSoulConstant": 0.5}},
        "sellPriceConstants": {"1": {"sellPriceConstant": 4}},
        "awakenInfos": {"10": {"expRequire": 100, "materialExp": 30, "awakenPriceConstant": 3}, "7": {}},
        "awakenConstant": {"1": {"bonusMainStat": 0.5, "bonusSubStat": 0.25, "awakenExpConst": 0.5, "sellPriceConstant": 2}}})");
    auto pet = Own(15);
    // A reference into the owned pet, so the stats changed here are also the ones the calls on the
    // pet use.
    auto& rolled = *pet->PetConfigId;
    rolled.mainStat.push_back({100, StatType::BONUS_HP});
    rolled.bonusStats = {{0.2f, StatType::BONUS_SOUL_GAIN}};

    // With a top level of 4 each level adds a quarter of the base and fractions are cut: 15 * 1.25
    // = 18.75 gives 18. Level 9 counts as 4, and a level below 0 gives nothing.
    for (auto [level, attack] : {std::pair(-1, 0), {0, 15}, {1, 18}, {4, 30}, {9, 30}})
        EXPECT_EQ(GetEquipmentMainStatWithEnhance(rolled, level)[0].value, attack);
    // Each main stat costs 10 per level plus the soul worth of its growth: attack 10 + (18 - 15) *
    // 2 = 16, HP 10 + 25 * 0.5 = 22 with the half cut off.
    EXPECT_EQ(GetEnhanceEquipmentPrice(rolled, 1), 16 + 22);
    EXPECT_EQ(GetEnhanceEquipmentPrice(rolled, 2), 28 + 32);
    // Attack is worth 10 + 22 * 2 = 54 and HP 10 + 150 * 0.5 = 85; 98 is the sum of the two
    // enhancements above and 90 is for awakening. The whole division cuts 81.75 to 81.
    EXPECT_EQ(GetEquipmentSellPrice(rolled, 2, 2), (54 + 85 + 98 + 90) / 4);

    pet->SetEnhanceLevel(4);
    // 250 experience at 100 a step is two full awakenings of five. The main stat gains 0.5 * 2 / 5
    // of its unenhanced 15, so 30 + 3 = 33; the substat gains 0.25 * 2 / 5, so 0.2 becomes 0.22.
    pet->SetAwakenExp(250);
    EXPECT_FLOAT_EQ(GetEquipmentMainStatFinal(*pet)[0].value, 33);
    EXPECT_FLOAT_EQ(GetEquipmentSubStatsAwaken(*pet)[0].value, 0.22f);
    // A pet used as material gives its own 30 and half of the 250 it had taken in.
    EXPECT_EQ(GetEquipmentAwakenMaterialExp(250, Rarity::RARE, EquipmentTier::ONE), 155);
    EXPECT_EQ(GetAwakenLvProgress(900, Rarity::RARE, EquipmentTier::ONE), 5);

    EXPECT_EQ(GetEquipmentMainStatFinal(*Own(15, Rarity::MAGIC))[0].value, 15);  // its rows are all zero
}

TEST_F(Pets, TheHeroGetsHisShareOfThePetThatIsOut) {
    auto attack = [&] {
        return UserDataUtils::GenerateHeroDataWithEquipment(*hero, 1)->GetTotalStats()->FinalAttack();
    };
    auto pet = Own(200);
    pet->PetConfigId->shareStats = {{0.25f, ShareStatType::SHARE_ATK}};
    // Measured with the pet already in the bag, so the difference of 200 * 0.25 = 50 comes from
    // equipping alone.
    const double alone = attack();
    hero->petEquippedData->EquipPet(pet->collectID);
    EXPECT_NEAR(attack(), alone + 50, 0.001);
}

TEST_F(Pets, OnlySparePetsAreOfferedAndTheStrongestIsProposed) {
    // The pets enter the bag in this order, which matters for the two that tie at 30.
    auto out = Own(10), locked = Own(30), awakened = Own(30), spare = Own(20, Rarity::MAGIC);
    hero->petEquippedData->EquipPet(out->collectID);
    hero->equipmentLockData->LockPet(locked->collectID);
    auto listed = [&](const IGetCollectDataRule& rule) {
        return hero->inventoryData->GetPetList(rule, PetPowerComparer);
    };

    // The equipped pet leads the list although it is the weakest.
    EXPECT_EQ(listed(GetPetRule(PetListTabType::ALL)).front(), out);
    // The target itself, the equipped pet and the locked one are left out, which leaves the MAGIC
    // pet; the filter for RARE below then finds none.
    EXPECT_EQ(listed(GetAwakenPetWithTypeRule(InventoryType::PET_ALL, awakened->collectID)), CollectList{spare});
    EXPECT_EQ(listed(GetAwakenPetWithTypeRule(InventoryType::PET_RARE, awakened->collectID)), CollectList{});
    EXPECT_EQ(listed(GetAllPetCanSellRule({EquipmentCombinedType::PET}, {Rarity::RARE})), CollectList{awakened});
    EXPECT_EQ(listed(GetAllPetCanSellRule({EquipmentCombinedType::WEAPON}, {Rarity::RARE})), CollectList{});

    // A lock does not keep a pet from being proposed. Once the other pet with 30 is equipped, an
    // equal one is no longer stronger and there is no proposal.
    EXPECT_EQ(GetPetStrongerThanCurrentEquipped(*hero), locked);
    hero->petEquippedData->EquipPet(awakened->collectID);
    EXPECT_FALSE(GetPetStrongerThanCurrentEquipped(*hero));
}
