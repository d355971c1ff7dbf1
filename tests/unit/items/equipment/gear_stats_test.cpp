/*
 * Checks how gear turns into stats, prices and advice. The formulas are tried on small mapped
 * tables whose results can be worked out by hand. The other fixture strips a new hero, takes his
 * bare stats, and lets tests dress him and compare the totals. On top of that come the proposals
 * for better gear, the differences shown between two pieces, and the popup that offers the change.
 * Several tests ask two of these for the same piece, since what is promised must be what the hero
 * gets.
 */
#include "engine/core/random.h"
#include "game/app/game_static_data.h"
#include "game/bag/equipment/bag_dialogs.h"
#include "game/config/heroes/mastery_config.h"
#include "game/config/items/awaken_table.h"
#include "game/config/items/equipment_config.h"
#include "game/config/items/generation_tables.h"
#include "game/config/items/rune_tables.h"
#include "game/config/items/stat_aggregation.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/user_data_utils.h"
#include "tests/unit/items/equipment/shipped_gear.h"

using namespace items;
using namespace items::EquipmentTools;
using namespace config;
using player_data::CurrentHero;
using player_data::UserDataUtils;
using enum EquipmentType;
using enum StatType;

namespace {

// Replaces the shipped tables with one weapon's constants, chosen so that each of them leaves its
// own trace in a price. The price base comes as text because it is pasted into the JSON.
struct GearFormulas : GearTables {
    void SetTables(const std::string& priceBase) {
        tables->MapConfig<EquipmentConfig>(R"({"statEnhanceConstants": {"WEAPON_10": {"maxLevel": 20}},
            "mainStatToSoulConstants": {"WEAPON": {"perStatToSoulConstant": 2}}, "sellPriceConstants": {"WEAPON": {"sellPriceConstant": 4}},
            "priceBases": {"WEAPON_10": {"priceBase": )" +
                                           priceBase + "}}}");
        tables->MapConfig<AwakenEquipmentConfig>(
            R"({"equipmentInfos": {"10": {"expRequire": 100, "materialExp": 30, "awakenPriceConstant": 3}},
            "constant": {"1": {"awakenMaxLevel": 5, "bonusMainStat": 0.5, "bonusSubStat": 0.25, "sellPriceConstant": 2}}})");
    }
};

// A new guardian who has put his starting gear away.
struct Wearing : GearTables {
    Wearing() {
        app::Service::Set<player_data::UserData>(UserDataUtils::InitDataTest(1, 1));
        app::Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
        // The order matters: the starting gear is noted before bag and worn gear are replaced with
        // empty ones, and the bare stats are taken after that, so they hold nothing of it.
        hero = CurrentHero();
        starting = GetWornEquipments(*hero);
        hero->inventoryData = Make<InventoryData>();
        hero->_characterEquippedEquipmentData = Make<CharacterEquippedEquipmentData>();
        bare = Stats();
    }
    Ref<EquipmentCollectData> Own(const Ref<EquipmentConfigId>& piece) {
        return hero->inventoryData->AddNewEquipment(piece);
    }
    Ref<EquipmentCollectData> Wear(const Ref<EquipmentConfigId>& piece, SlotType slot = SlotType::DEFAULT) {
        auto item = Own(piece);
        hero->_characterEquippedEquipmentData->EquipEquipment(piece->EquipmentType, item->collectID, slot);
        return item;
    }
    // Built anew at each call, so a change to the gear shows in the next one, while stats taken
    // earlier stay as they were.
    Ref<EntityAbilities> Stats() { return UserDataUtils::GenerateHeroDataWithEquipment(*hero, 1)->GetTotalStats(); }

    Ref<MainCharacterData> hero;
    Equipments starting;
    Ref<EntityAbilities> bare;
};

}

TEST_F(GearFormulas, FollowEnhancingAndAwakening) {
    SetTables("10");
    auto sword = Piece(WEAPON, 105, {{8, BONUS_HP}});
    // The stat grows by a twentieth of 105 per level and loses its fraction: level 10 gives 157.5,
    // shown as 157. It doubles at level 20 and stays there, and a level below zero gives 0.
    for (auto [level, value] : {std::pair{-1, 0}, {0, 105}, {10, 157}, {20, 210}, {25, 210}})
        EXPECT_EQ(GetEquipmentMainStatWithEnhance(*sword, level).value, value) << level;
    // 100 exp make one awakening level, so 250 are 2.5 levels, and 900 are held at the maximum of
    // 5.
    EXPECT_EQ(GetAwakenLvProgress(250, Rarity::RARE, EquipmentTier::ONE), 2.5f);
    EXPECT_EQ(GetAwakenLv(900, Rarity::RARE, EquipmentTier::ONE), 5);
    // Five awakening levels add half of 105, that is 10.5 each. 250 exp count as two whole levels
    // here, which makes 21 and not 26.
    EXPECT_FLOAT_EQ(GetEquipmentMainStatFinal(*sword, 10, 250).value, 157 + 21);

    // The base of 10 times the level, plus 2 souls for each point the stat gains: it goes from 110
    // to 115.
    EXPECT_EQ(GetEnhanceEquipmentPrice(*sword, 2), 20 + 2 * 5);
    EXPECT_EQ(GetEnhanceEquipmentPriceFromLv1ToLevel(*sword, 0), 0);
    // The bases of levels 1 to 20 add up to 10 * 210 = 2100, and the stat gains 105 points on the
    // way. Each level past the twentieth costs as much as the twentieth.
    EXPECT_EQ(GetEnhanceEquipmentPriceFromLv1ToLevel(*sword, 22),
              2100 + 2 * 105 + 2 * GetEnhanceEquipmentPrice(*sword, 20));
    // Two levels are 200 exp, which is six whole materials of 30 exp. Each costs 3 times the base
    // of 10, and half of the sum comes back: 30 * 6 / 2 = 90.
    EXPECT_EQ(GetEquipmentAwakenSellPrice(*sword, 2), 30 * (200 / 30) / 2);
    // The base of 10, two souls per point of the enhanced stat of 115, the 50 paid for two levels
    // (20 for growth, 30 for the bases) and the 90 from awakening, all divided by 4.
    EXPECT_EQ(GetEquipmentSellPrice(*sword, 2, 2), (10 + 2 * 115 + 20 + 30 + 90) / 4);

    // The mapped tables name no property for BONUS_HP, so the line adds nothing and is reported
    // instead of stopping the sum.
    EXPECT_EQ(GetStats(*sword, 0, 0)->HP, 0);
    EXPECT_EQ(errors.back(), "Not found equipment property Name with stat type: BONUS_HP");
}

TEST_F(GearFormulas, NeverWrapAround) {
    // Twenty levels at this base would cost about 21 billion, ten times what an int holds. The sum
    // has to stop at INT32_MAX instead of turning negative.
    SetTables("99999999");
    auto sword = Piece(WEAPON, 105);
    EXPECT_EQ(GetEnhanceEquipmentPriceFromLv1ToLevel(*sword, 20), INT32_MAX);
    // The limit is applied before the halving, so the result is half of INT32_MAX and not the
    // whole.
    EXPECT_EQ(GetEquipmentAwakenSellPrice(*sword, 5), INT32_MAX / 2);
    EXPECT_EQ(GetEquipmentSellPriceBeforeDivide(*sword, 20, 5), INT32_MAX);
}

TEST_F(Wearing, ANewHeroIsAsStrongAsMonstersReckonWithWhatTheFirstDungeonsHold) {
    const EquipmentDropLogic roll(GenerateEquipmentLogic(1)->GetEquipmentDropConfig());
    auto drops = GetConfig<JsonDungeonDropConfig>();
    // A fixed seed gives the same drops in each run. Without it the ratios below would waver and
    // could leave their bounds by chance.
    gameRandom.Seed(1);
    // The constructor emptied the bag, so the starting pieces are added again from their configs
    // before they are worn.
    for (auto& worn : starting) Wear(worn->configId);
    for (int dungeon : {0, 1, 2, 3}) {
        const auto type = drops->FindDungeonDrop(dungeon)->TypeDropPercentages().at(0).value;
        Wear(roll.Drop({1, 1}, {{EquipmentTier::ONE}}, {{Rarity::COMMON}}, {{type}}, "equipment"));
    }
    EXPECT_EQ(GetWornEquipments(*hero).size(), 6u);
    const auto dressed = Stats();
    // Gear may raise each figure by 20 to 50 percent over the bare hero. A change to the drop
    // tables that leaves these bounds puts hero and monsters out of step.
    EXPECT_NEAR(dressed->FinalAttack() / bare->FinalAttack(), 1.35, 0.15);
    EXPECT_NEAR(dressed->FinalHp() / bare->FinalHp(), 1.35, 0.15);
    EXPECT_NEAR(dressed->FinalDef() / bare->FinalDef(), 1.35, 0.15);
}

TEST_F(Wearing, TheTopHeroIsAsStrongAsMonstersReckon) {
    auto statsAtTop = [&] { return UserDataUtils::GenerateHeroDataWithEquipment(*hero, 100)->GetTotalStats(); };
    // Taken before any gear or mastery is added, as the ratios at the end compare with it.
    const auto naked = statsAtTop();
    gameRandom.Seed(1);
    const RuneType kinds[] = {RuneType::OFFENSE, RuneType::DEFENSE, RuneType::SURVIVAL, RuneType::TACTIC};
    int sockets = 0;
    const EquipmentDropLogic roll(GenerateEquipmentLogic(1)->GetEquipmentDropConfig());
    for (auto type : {WEAPON, HELMET, CHEST_ARMOR, PANT, AMULET, RING}) {
        auto item = Wear(roll.Drop({1, 1}, {{EquipmentTier::THREE}}, {{Rarity::ULTIMATE}}, {{type}}, "equipment"));
        item->SetEnhanceLevel(20);
        item->SetAwakenExp(INT32_MAX);
        // The counter runs on from piece to piece, so the four kinds are spread evenly over all
        // sockets. Starting again at each piece would favour the first kinds.
        for (auto& slot : item->runeSlots) slot.Equip(kinds[sockets++ % 4], RuneRarity::LEGENDARY);
    }
    for (int id = 1; id <= 8; ++id) {
        auto& trained = hero->masteryData->masteryLevelDatas.emplace_back(Make<MasteryLevelData>());
        trained->masteryId = id;
        // More exp than any level asks for, which puts the mastery at its top whatever the table
        // says.
        trained->expObscuredInt = INT32_MAX;
    }
    const auto top = statsAtTop();
    EXPECT_NEAR(top->FinalAttack() / naked->FinalAttack(), 3, 0.2);
    EXPECT_NEAR(top->FinalHp() / naked->FinalHp(), 3, 0.2);
    EXPECT_NEAR(top->FinalDef() / naked->FinalDef(), 4.5, 0.2);  // a point of it is worth less
}

TEST_F(Wearing, GearRunesPassivesAndMasteriesAddUp) {
    auto rolled = Piece(WEAPON, 100, {{0.25f, BONUS_CRIT_DAMAGE}});
    rolled->runeSlotCount = 2;
    rolled->AddPassiveSkill("DeadlyHeal", 1);
    rolled->AddActiveSkill("1_1_1002", 2);
    auto sword = Wear(rolled);
    sword->SetEnhanceLevel(10);
    Wear(Piece(ANCIENT, 7), SlotType::SLOT_2);
    // Owned but not worn, so its 999 must not appear in the totals below.
    Own(Piece(RING, 999));
    // Level 10 of 20 adds half to the sword's 100, which makes 150, and the ancient brings its 7.
    EXPECT_EQ(Stats()->FinalAttack(), bare->FinalAttack() + 150 + 7);
    EXPECT_EQ(Stats()->FinalHp(), bare->FinalHp());
    EXPECT_EQ(Stats()->FinalCritDamage(), bare->FinalCritDamage() + 0.25);
    EXPECT_GT(Stats()->FinalHpPercentPerKill(), 0);
    EXPECT_GT(UserDataUtils::GenerateHeroDataWithEquipment(*hero, 1)->FindPowerAndCooldownOfSkill({1, 1, 1002})->Power,
              0);

    // From here on the expected stats are raised by hand, one rune per socket and one mastery
    // level, and then compared with what the hero really gets.
    auto expected = Stats();
    auto* rune = GetConfig<RuneConfig>()->FindRuneStatsBySlot(RuneType::OFFENSE, WEAPON);
    for (auto& slot : sword->runeSlots) {
        slot.Equip(RuneType::OFFENSE, RuneRarity::RARE);
        EntityStatMapTool::AddStat(rune->statsType, *rune->FindStatsValueOfRuneRarity(RuneRarity::RARE), *expected);
    }
    auto might = GetConfig<MasteryConfig>()->GetMasteryLevelUpInfos(1);
    auto& trained = hero->masteryData->masteryLevelDatas.emplace_back(Make<MasteryLevelData>());
    trained->masteryId = 1;
    // One point short of the second level. If the levels took 10 and 20 exp, this would be 29, so
    // only the stat of the first may count.
    trained->expObscuredInt = int(might[0]->GetExpRequire() + might[1]->GetExpRequire() - 1);
    expected->BonusAttackPercent += might[0]->stat;
    // The two sums are added up in a different order, which can change the last digits. Hence the
    // comparison that allows for rounding.
    EXPECT_DOUBLE_EQ(Stats()->FinalAttack(), expected->FinalAttack());
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Wearing, EveryRuneOfTheGameWorksInEverySocket) {
    for (auto& [key, row] : GetConfig<RuneConfig>()->runeStatsBySlots) {
        auto item = Own(Piece(row.equipmentType, 1));
        item->runeSlots = {{false, row.runeType, RuneRarity::DAMAGED}};
        // The sums pile up in the bare stats and nobody reads them. What counts is that no row
        // leaves an error behind.
        EntityStatMapTool::BonusStatsFromRunes(*item, *bare);
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Wearing, APetSharesWhatItWears) {
    auto pet = Make<PetCollectData>(Make<PetConfigId>(), 1);
    // An eighth of the sword's 400 is 50. An eighth is exact in binary, so the result can be
    // compared without a tolerance.
    pet->PetConfigId->shareStats = {{0.125f, ShareStatType::SHARE_ATK}};
    auto data = Make<PetData>(1001, 1, 1, pet, tables);
    data->SetEquipment({Own(Piece(WEAPON, 400))});
    EntityStatMapTool::BonusStatFromPet(*bare, *data);
    EXPECT_EQ(bare->BonusAttack, 50);
}

TEST_F(Wearing, WhatOnlyWeakensTheHeroStaysInTheBag) {
    // The worn pieces each have something a mere look at the main stat would miss: the trousers
    // their 5 defence, the sword its legendary rune. The rivals below match or beat them on the
    // main stat and still have to stay in the bag.
    const auto trousers = Wear(Piece(PANT, 20, {{5, BONUS_DEF}})), sword = Wear(Piece(WEAPON, 100));
    sword->runeSlots = {{false, RuneType::OFFENSE, RuneRarity::LEGENDARY}};
    Own(Piece(PANT, 20, {{0.02f, BONUS_CRIT_CHANCE}, {0.02f, BONUS_CRIT_DAMAGE}}));
    Own(Piece(WEAPON, 150));
    const auto ring = Own(Piece(RING, 5));
    EXPECT_TRUE(ProposeBestGear()->equipments == (Equipments{sword, trousers, ring}));
    EXPECT_FALSE(ProposeBestGear()->PassesOver().item);

    // As it is, 23 falls short of the worn 20 + 5, so it isn't proposed. Its higher rarity lets it
    // grow further, and that is why it is named as passed over.
    const auto better = Own(Piece(PANT, 23));
    better->configId->Rarity = Rarity::LEGENDARY;
    EXPECT_TRUE(ProposeBestGear()->equipments == (Equipments{sword, trousers, ring}));
    EXPECT_TRUE(ProposeBestGear()->PassesOver().item == better) << "once it is enhanced";

    trousers->configId->Stats[0].value = 50;
    // Already at its top, the piece has no growth left to promise, and the worn pair now has a
    // bonus of 50.
    better->SetEnhanceLevel(20);
    EXPECT_FALSE(ProposeBestGear()->PassesOver().item) << "it won't get any better";
}

TEST_F(Wearing, AutoEquipKeepsItsPromiseAndLeavesThePetsGear) {
    auto worn = Wear(Piece(WEAPON, 100));
    auto richer = Own(Piece(WEAPON, 100, {{3, BONUS_ATK}}));
    Own(Piece(WEAPON, 99, {{3, BONUS_ATK}, {3, BONUS_HP}}));
    // By far the strongest weapon, but the pet wears it. If the proposal looked only at the
    // numbers, it would take it away.
    auto petsSword = Own(Piece(WEAPON, 500));
    hero->inventoryData->AddNewPet(Make<PetConfigId>())
        ->petEquippedEquipmentData.EquipEquipment(WEAPON, petsSword->collectID);
    auto ring = Own(Piece(RING, 40));
    auto first = Wear(Piece(ANCIENT, 5), SlotType::SLOT_1);
    auto second = Own(Piece(ANCIENT, 6));

    auto best = GetListEquipmentStrongerThanCurrentEquippedEquipment(*hero);
    auto proposal = Make<AutoEquipEquipmentToCharacterParameter>(best, Equipments{second}, nullptr);
    // The new sword has the same 100 and 3 more attack, and the second ancient adds 6. The first
    // ancient is worn before and after, so it cancels out.
    EXPECT_EQ(proposal->EntityAbilitiesAfter()->FinalAttack(),
              proposal->EntityAbilitiesBefore()->FinalAttack() + 3 + 6);
    proposal->Equip();
    EXPECT_TRUE(GetWornEquipments(*hero) == (Equipments{richer, ring, first, second}));
    // Of seven pieces the hero now wears four and the pet one, which leaves the old sword and the
    // one with 99.
    EXPECT_EQ(GetNumOfEquipmentInInventory(), 2);

    // With the old sword locked and the pet's sword in use, only the 99 can be sold.
    hero->equipmentLockData->LockIEquipment(worn->collectID);
    EXPECT_EQ(
        hero->inventoryData->EquipmentList(GetAllEquipmentCanSellRule({EquipmentCombinedType::WEAPON}, {Rarity::RARE}))
            .size(),
        1u);
}

TEST_F(Wearing, OfTwoAlikePiecesOnlyOneIsTheStronger) {
    auto awakened = Own(Piece(RING, 13));
    awakened->SetAwakenExp(GetEquipmentAwakenExpLevelRequire(awakened->Rarity(), awakened->Tier()));
    const float strength = GetEquipmentMainStatFinal(*awakened).value;
    // The test needs a stat with a fraction. The other ring gets the same whole number and 3
    // health more, so the fraction alone must not decide, or each ring would count as the stronger
    // one.
    ASSERT_NE(strength, std::trunc(strength));
    EXPECT_EQ(GainOver(awakened, *DeepCopy(awakened)), 0);
    auto richer = Own(Piece(RING, std::trunc(strength), {{3, BONUS_HP}}));
    // The second argument is the one asked about: is it stronger than the first?
    EXPECT_TRUE(IsEquipmentStronger(awakened, richer));
    EXPECT_FALSE(IsEquipmentStronger(richer, awakened)) << "they would take turns";
    EXPECT_EQ(ComparerTwoEquipment(awakened, richer).mainRight.at(0).comparerDiff, GainOver(awakened, *richer))
        << "panel and arrow tell the same";
}

TEST_F(Wearing, OnlyTheRightItemShowsDifferences) {
    auto left = Own(Piece(RING, 50, {{4.4f, BONUS_ATK}, {7, BONUS_HP}}));
    auto right = Own(Piece(RING, 45, {{6.6f, BONUS_ATK}, {9, BONUS_DEF}}));
    auto result = GetIItemLogic(EnhanceItemType::EQUIPMENT)->CompareItem(left, right);
    EXPECT_EQ(result.mainRight.at(0).comparerDiff, -5);
    // Numbers are rounded before they are subtracted, as the player sees them: 7 - 4 is 3, while
    // 6.6 - 4.4 would give 2.
    EXPECT_EQ(result.subRight.at(0).comparerDiff, 3) << "he sees 4 and 7";
    // The left ring has no defence to compare with, so the line stays without a difference. Its
    // health isn't listed on the right either.
    EXPECT_EQ(result.subRight.at(1).comparerDiff, 0);
    EXPECT_EQ(result.subRight.size(), 2u);
    EXPECT_EQ(result.subLeft.at(0).comparerDiff, 0);
    EXPECT_TRUE(ComparerTwoEquipment(left, nullptr).subRight.empty());

    StatLines reforged{{BONUS_ATK, 4.1f}, {BONUS_DEF, 9}};
    // The first call compares lines that both sides have. The second gives a line that is new its
    // whole value as the difference, so 9 defence counts as 9 and not as 0 like above.
    MarkDifferences(result.subLeft, reforged);
    MarkNew(result.subLeft, reforged);
    EXPECT_EQ(reforged.at(0).comparerDiff, 0) << "he sees 4 and 4";
    EXPECT_EQ(reforged.at(1).comparerDiff, 9);
    EXPECT_TRUE(ComparerTwoEquipment(nullptr, right).mainLeft.empty());
}

TEST_F(Wearing, TheBestIsOfferedWithItsLossesInRed) {
    // The new weapon has 10 attack more but lacks the 90 health, so one figure rises and the other
    // falls.
    Wear(Piece(WEAPON, 50, {{90, BONUS_HP}}));
    Own(Piece(WEAPON, 60));
    const auto best = GetListEquipmentStrongerThanCurrentEquippedEquipment(*hero);
    auto popup = Copy(Assets::Load<GameObject>("GUIPrefabs/Equipment/AutoEquipEquipmentPopup"));
    auto view = popup->Get<AutoEquipEquipmentPopup>();
    view->Show(Make<AutoEquipEquipmentToCharacterParameter>(best, Equipments(), nullptr));
    // A loss is marked by a colour tag in front of the number. The attack rises, so its text must
    // not start with a tag.
    EXPECT_TRUE(view->lb_hp_after->text.starts_with("[A7000CFF]")) << view->lb_hp_after->text;
    EXPECT_FALSE(view->lb_attack_after->text.starts_with("["));
    popup->Destroy();
}

TEST_F(Wearing, ABetterMakeIsSeenBehindAnEnhancedPiece) {
    // A magic weapon is at its top at level 10, where its 60 has doubled to 120. The rare one has
    // 80 now and reaches 160, so it loses today and wins once enhanced.
    auto old = Wear(Piece(WEAPON, 60));
    old->configId->Rarity = Rarity::MAGIC;
    old->SetEnhanceLevel(10);
    auto better = Own(Piece(WEAPON, 80));
    better->configId->Rarity = Rarity::RARE;
    auto ofTheSameMake = Own(Piece(WEAPON, 66));
    ofTheSameMake->configId->Rarity = Rarity::MAGIC;

    auto best = GetListEquipmentStrongerThanCurrentEquippedEquipment(*hero);
    EXPECT_TRUE(best == Equipments{old});
    const auto passedOver = Make<AutoEquipEquipmentToCharacterParameter>(best, Equipments(), nullptr)->PassesOver();
    EXPECT_TRUE(passedOver.item == better);
    EXPECT_EQ(passedOver.gain, 160 - 120);

    const auto forward = ComparerTwoEquipment(old, better).mainRight,
               back = ComparerTwoEquipment(better, old).mainRight;
    // The first line compares the pieces as they are, the second as they would be at their top.
    // The second appears only when the rarities differ and the right piece can still grow.
    EXPECT_EQ(forward.at(0).comparerDiff, 80 - 120);
    EXPECT_EQ(forward.at(1).value, 160);
    EXPECT_EQ(forward.at(1).comparerDiff, 160 - 120);
    EXPECT_EQ(back.at(1).comparerDiff, 120 - 160);
    EXPECT_EQ(ComparerTwoEquipment(old, better).mainLeft.at(1).value, 120);
    EXPECT_EQ(ComparerTwoEquipment(old, ofTheSameMake).mainRight.size(), 1u);
    better->SetEnhanceLevel(20);
    EXPECT_EQ(ComparerTwoEquipment(old, better).mainRight.size(), 1u);
    // Same piece, new config, already at level 20: the first line tells everything, so there is no
    // second.
    auto reforged = DeepCopy(old);
    reforged->configId = DeepCopy(better->configId);
    reforged->SetEnhanceLevel(20);
    EXPECT_EQ(ComparerTwoEquipment(old, reforged).mainRight.size(), 1u);

    // At the top it would have 130 against 120. So small a lead isn't promised at all.
    auto hardlyAhead = Own(Piece(WEAPON, 65));
    hardlyAhead->configId->Rarity = Rarity::RARE;
    EXPECT_EQ(GainOnceEnhanced(old, hardlyAhead), 0);

    auto stronger = Own(Piece(WEAPON, 90));
    stronger->configId->Rarity = Rarity::RARE;
    // It would reach 190, more than the 180 of the rare weapon, but it has the rarity of the worn
    // one and so doesn't spoil the promise.
    auto luckyButOfTheOldMake = Own(Piece(WEAPON, 95));
    luckyButOfTheOldMake->configId->Rarity = Rarity::MAGIC;
    EXPECT_EQ(PromisedGain(*hero, old, stronger), 180 - 120);
    // Without levels of its own it would reach 160, while another in the bag reaches 180, so the
    // promise goes to that one alone.
    better->SetEnhanceLevel(0);
    EXPECT_EQ(PromisedGain(*hero, old, better), 0);
    better->SetEnhanceLevel(5);
    EXPECT_EQ(PromisedGain(*hero, old, better), 160 - 120) << "souls have gone into it";
}

TEST(StatTransfer, StartsFromTheTargetOnlyWithAMerge) {
    auto row = Make<EquipmentStatData>();
    row->Atk = 5;
    auto target = Make<EntityAbilities>();
    target->Atk = 100;
    // Both calls start from empty abilities. With the merge, the target's 100 is the base and 5 is
    // added; without it, only the row's 5 arrives.
    EXPECT_EQ(TransferData(Make<EntityAbilities>(), TransferDataWithMerge(row, target))->Atk, 105);
    EXPECT_EQ(TransferData(Make<EntityAbilities>(), TransferDataWithoutMerge(row, target))->Atk, 5);
}
