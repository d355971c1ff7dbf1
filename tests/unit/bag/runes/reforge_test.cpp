/*
 * Tests reforging and rune work on the hero, tables and commands that Smithy sets up. Some tests
 * call the generator and FindRefusal directly, while others dispatch
 * ReforgeEquipmentWithRuneSignal and watch the hero's data, the tooltip count and the result popup
 * signal. For a dispatch, the ore and soul must be in place and the listener added beforehand.
 * Items and heroes are compared as JSON, so a change in any written field shows up.
 */
#include "game/bag/runes/reforge.h"
#include "game/bag/runes/rune_operations.h"
#include "game/bag/runes/rune_signals.h"
#include "game/records/items/crafting_data.h"
#include "tests/unit/bag/smithy.h"

using namespace items;

namespace {

using Reforging = Smithy;
using RuneWork = Smithy;

// Each kind of reforging is paired with an undo that restores only the fields this kind may touch.
// If the JSON still differs after the undo, the reforge reached into something else.
TEST_F(Reforging, ChangesOnlyItsOwnSideOfACopy) {
    auto sword = Add(EquipmentType::WEAPON, Rarity::LEGENDARY)->configId;
    const std::string before = json::From(sword);
    using Undo = void (*)(EquipmentConfigId& copy, const EquipmentConfigId& base);
    const Undo undoStats = [](auto& copy, auto& base) { copy.Stats = base.Stats; };
    // Both skill kinds share this undo, which puts back the main skill, its level and the active
    // skills together.
    const Undo undoSkills = [](auto& copy, auto& base) {
        std::tie(copy.skillId, copy.skillLevel, copy.activeSkills) =
            std::tie(base.skillId, base.skillLevel, base.activeSkills);
    };
    const std::pair<ReforgeType, Undo> kinds[] = {
        {ReforgeType::REFORGE_SOCKET, [](auto& copy, auto& base) { copy.runeSlotCount = base.runeSlotCount; }},
        {ReforgeType::REFORGE_STAT_TYPE, undoStats},
        {ReforgeType::REFORGE_STAT_VALUE,
         [](auto& copy, auto& base) {
             // Only the values are restored, so a changed stat type or order would remain and fail
             // the comparison. The at() throws if the copy has lost a stat.
             for (std::size_t i = 0; i < base.Stats.size(); ++i) copy.Stats.at(i).value = base.Stats[i].value;
         }},
        {ReforgeType::REFORGE_TIER,
         [](auto& copy, auto& base) { std::tie(copy.Tier, copy.MainStat) = std::tie(base.Tier, base.MainStat); }},
        {ReforgeType::REFORGE_SKILL_TYPE, undoSkills},
        {ReforgeType::REFORGE_SKILL_LEVEL, undoSkills},
    };
    for (auto [kind, undo] : kinds) {
        int changed = 0;
        for (int attempt = 0; attempt < 20; ++attempt) {
            auto copy = generator->ReforgeGenerate(kind, sword);
            // Counted before the undo. A single roll may happen to repeat the old item, so only
            // one change in twenty attempts is demanded.
            changed += json::From(copy) != before;
            undo(*copy, *sword);
            EXPECT_EQ(json::From(copy), before) << ToText(kind);
        }
        EXPECT_GT(changed, 0) << ToText(kind);
    }
    // The generator must work on a copy and leave the item it was given untouched.
    EXPECT_EQ(json::From(sword), before);
}

TEST_F(Reforging, RaisesSkillsOneLevelAtATimeUntilTheForgeRefuses) {
    auto sword = Add(EquipmentType::WEAPON, Rarity::ULTIMATE);
    auto levels = [&] {
        int sum = 0;
        for (auto& skill : sword->configId->GetAllActiveSkillsInfo()) sum += skill.lv;
        return sum;
    };
    auto raise = [&] {
        sword->configId = generator->ReforgeGenerate(ReforgeType::REFORGE_SKILL_LEVEL, sword->configId);
    };
    // FindRefusal returns null while reforging is allowed. The running sum grows with each raise,
    // so a total of 3 must become 4 and then 5. The ASSERT also ends the test if a raise has no
    // effect, where the loop could otherwise go on forever.
    for (int sum = levels(); !ReforgeUtils::FindRefusal(sword, RuneType::REFORGE_SKILL_LEVEL); ++sum) {
        raise();
        ASSERT_EQ(levels(), sum + 1);
    }
    int top = levels();
    // The generator itself does not ask FindRefusal, yet a raise at the top must change nothing.
    raise();
    EXPECT_EQ(levels(), top);
    EXPECT_STREQ(ReforgeUtils::FindRefusal(sword, RuneType::REFORGE_SKILL_LEVEL), "ALREADY_MAX_SKILL");

    auto ring = Add(EquipmentType::RING, Rarity::RARE);
    EXPECT_STREQ(ReforgeUtils::FindRefusal(ring, RuneType::REFORGE_SKILL_TYPE), "RUNE_ONLY_FOR_WEAPON");
    ring->reforgeCount = 99;
    EXPECT_STREQ(ReforgeUtils::FindRefusal(ring, RuneType::REFORGE_TIER), "ALREADY_MAX_REFORGE");
}

TEST_F(Reforging, TakesNothingWhenOreOrSoulIsLacking) {
    auto sword = Add(EquipmentType::WEAPON, Rarity::RARE);
    auto ore = Make<Rune>(0, 1, RuneType::REFORGE_TIER, RuneRarity::LEGENDARY);
    int price = ReforgeUtils::GetReforgePrice(sword, ore->type);
    // Read once before the snapshots, so that anything the first read fills in does not count as a
    // change made by the reforge.
    hero->GetRandomSeedData();
    // Each round lacks exactly one thing: first the ore with the full price at hand, then one soul
    // with the ore at hand.
    for (int ores : {0, 1}) {
        SetSoul(price - ores);
        hero->inventoryData->AddRune(ore->type, ore->rarity, ores);
        const std::string before = json::From(hero);
        Dispatch<ReforgeEquipmentWithRuneSignal>(sword, ore);
        EXPECT_EQ(json::From(hero), before);
    }
    // Each refusal tells the player once, which makes two tooltips for the two rounds.
    EXPECT_EQ(tooltips, 2);
}

TEST_F(Reforging, FollowsTheSavedSeedsAndThenLeavesThem) {
    auto ring = Add(EquipmentType::RING, Rarity::LEGENDARY);
    auto ore = Make<Rune>(0, 1, RuneType::REFORGE_STAT_VALUE, RuneRarity::LEGENDARY);
    hero->inventoryData->AddRune(ore->type, ore->rarity, 2);
    SetSoul(10'000'000);
    std::string rolled;
    app::SignalManager::Get<ShowReforgeResultConfirmPopupSignal>()->Add(
        [&](const ShowReforgeResultConfirmParameter& result) {
            rolled = json::From(result.reforgedEquipment->configId);
        });
    // The seed depends on the hero's creation time and the item's id, so rings with neighbouring
    // ids start 50 apart. The attempt number is added below, which moves each further reforge on
    // by one.
    int seed = hero->GetRandomSeedData()->reforgeRandomSeedData.timeCreateCharacter + 53 + ring->collectID * 50 + 100;
    for (int attempt : {0, 1}) {
        // A copy of the shared generator taken before the dispatch. If both give the same next
        // value afterwards, the reforge drew its numbers without advancing the shared sequence.
        Random untouched = gameRandom;
        Dispatch<ReforgeEquipmentWithRuneSignal>(ring, ore);
        EXPECT_EQ(gameRandom.Value(), untouched.Value());
        gameRandom.Seed(seed + attempt);
        // The ring still has its old config here, because the result was only offered, so the same
        // roll can be repeated from the same start.
        EXPECT_EQ(rolled, json::From(generator->ReforgeGenerate(ReforgeType::REFORGE_STAT_VALUE, ring->configId)));
    }
}

TEST_F(Reforging, GivesTheNewItemAtOnceWhereTheOldOneCannotBeKept) {
    auto sword = Add(EquipmentType::WEAPON, Rarity::RARE);
    auto ore = Make<Rune>(0, 1, RuneType::REFORGE_SKILL_LEVEL, RuneRarity::LEGENDARY);
    hero->inventoryData->AddRune(ore->type, ore->rarity, 1);
    SetSoul(10'000'000);
    ShowReforgeResultConfirmParameter result;
    app::SignalManager::Get<ShowReforgeResultConfirmPopupSignal>()->Add([&](auto& shown) { result = shown; });
    Dispatch<ReforgeEquipmentWithRuneSignal>(sword, ore);
    EXPECT_FALSE(result.enableKeep);
    // With no choice to keep the old sword, the bag must already hold the new one under the same
    // id when the popup is announced.
    EXPECT_EQ(hero->inventoryData->GetEquipmentCollectData(sword->collectID), result.reforgedEquipment);
}

TEST_F(RuneWork, IsRefusedBeforeAnythingChanges) {
    using enum RuneRarity;
    auto table = RuneUtils::GetRuneConfig();
    auto& bag = *hero->inventoryData;
    const RuneType type = RuneType::TACTIC;
    bag.AddRune(type, MAGIC, 7);
    int cost = RuneUtils::GetCombineRuneCost(type, MAGIC, 1, table);

    // One soul short of a single combination.
    SetSoul(cost - 1);
    EXPECT_THROW(RuneCombination(table, hero, type, MAGIC).Combine(1), Error);
    SetSoul(2 * cost);
    // The soul is enough for two combinations now, so it is the 7 runes that fall short.
    EXPECT_THROW(RuneCombination(table, hero, type, MAGIC).Combine(2), Error);
    EXPECT_THROW(RuneDisassembling(table, hero, type, MAGIC).Disassemble(8), Error);
    EXPECT_THROW(RuneSelling(table, hero, type, MAGIC, 8).Sell(), Error);
    // A negative amount is refused by the constructor, before Sell is called.
    EXPECT_THROW(RuneSelling(table, hero, type, MAGIC, -1), Error);
    // The stack of the next rarity is full, so one more rune would overflow it. The combination
    // has to notice this before it takes runes or soul.
    bag.AddRune(type, RARE, INT32_MAX);
    EXPECT_THROW(RuneCombination(table, hero, type, MAGIC).Combine(1), Error);
    // The refusals above must have left both the runes and the soul as they were.
    EXPECT_EQ(bag.GetRuneCount(type, MAGIC), 7);
    EXPECT_EQ(hero->GetSoul(), 2 * cost);

    // Sell returns the stack that remains, 7 - 3 = 4.
    EXPECT_EQ(RuneSelling(table, hero, type, MAGIC, 3).Sell()->count(), 4);
    EXPECT_EQ(hero->GetSoul(), 2 * cost + RuneUtils::GetRuneSellPrice(type, MAGIC, 3, table));
}

}
