/*
 * Checks how items are turned into what a player sees: the icon names of cards that promise random
 * gear or runes, the text of ranks, tiers and stats, and the quantity on a reward cell. The first
 * tests call stateless helpers with literal values. The last one needs a hero and a loaded prefab,
 * because the amount it reads is written by a view.
 */
#include "game/dungeon/popups/win_popup.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_lookups.h"
#include "game/items/display/item_texts.h"
#include "tests/unit/new_hero.h"

using namespace items;

TEST(ItemDisplay, AnEquipmentCardShowsWhatItMayBecome) {
    using enum EquipmentType;
    // The second and third rows differ only in the chance of RARE: at 5 a mixed weapon and ring
    // card gets the rare picture, at 0 it falls back to the weapon's.
    const struct {
        std::vector<Chance<EquipmentType>> types;
        Chance<Rarity> best;
        const char* icon;
    } cases[] = {
        {{{CHEST_ARMOR, 50}, {HELMET, 50}}, {Rarity::LEGENDARY, 5}, "icon_card_armor"},
        {{{WEAPON, 60}, {RING, 40}}, {Rarity::RARE, 5}, "icon_card_equipment_rare"},
        {{{WEAPON, 60}, {RING, 40}}, {Rarity::RARE, 0}, "icon_card_weapon"},
        {{{AMULET, 50}, {RING, 50}}, {Rarity::RARE, 5}, "icon_card_amulet"},
        {{{COSMETIC_WEAPON, 100}}, {Rarity::RARE, 5}, "icon_card_cosmetic_weapon"},
        {{{COSMETIC_WEAPON, 50}, {COSMETIC_WING, 50}}, {Rarity::RARE, 5}, "icon_card_cosmetic"},
        {{{WEAPON, 99}, {ANCIENT, 1}}, {Rarity::LEGENDARY, 5}, "icon_card_ancient_rare"},
    };
    for (auto& one : cases) EXPECT_EQ(Utils::GetRandomEquipmentCardIcon({one.types, {one.best}}), one.icon);
}

TEST(ItemDisplay, ARuneCardIsRareByAnyListedRankAndAnOreCardByItsKinds) {
    using enum RuneType;
    EXPECT_EQ(Utils::GetRandomRuneCardIcon({{OFFENSE}, {{RuneRarity::MAGIC, 100}}}), "icon_card_rune");
    // A rank listed with chance 0 still makes the card rare, unlike on an equipment card.
    EXPECT_EQ(Utils::GetRandomRuneCardIcon({{OFFENSE}, {{RuneRarity::RARE, 0}}}), "icon_card_rune_rare");
    EXPECT_EQ(Utils::GetRandomRuneCardIcon({{REFORGE_SOCKET, REFORGE_TIER}, {}}), "icon_card_oreRune");
    EXPECT_EQ(Utils::GetRandomRuneCardIcon({{REFORGE_SKILL_TYPE, REFORGE_TIER}, {}}), "icon_card_oreRune_rare");
}

TEST(ItemDisplay, RanksTiersAndStatsAreWrittenByTheirRules) {
    EXPECT_EQ(Utils::GetEquipmentIconSpriteName("axe", Rarity::COMMON), "axe_uncommon");
    EXPECT_EQ(Utils::GetEquipmentTierTitle(EquipmentTier::TWO, true), "[FFED00FF]II");
    EXPECT_EQ(Utils::GetEquipmentTierTitle(EquipmentTier(4), false), "");
    // 0.125 and 15.5 are exact in binary, so both are true ties; the expected 0.12 and 16 are what
    // rounding to the even digit gives, where rounding half up would print 0.13.
    EXPECT_EQ(Utils::SubstatValueFormat(StatType::BONUS_CRIT_CHANCE, 0.125), "0.12");
    EXPECT_EQ(Utils::SubstatValueFormat(StatType::BONUS_ATK, 15.5), "16");
    EXPECT_EQ(Utils::SubstatValueFormat(StatType::BONUS_DAMAGE_PVP, 1.256), "1.26");
    // The two directions treat a value without a counterpart differently: this one falls back to
    // COMMON, the next throws.
    EXPECT_EQ(Utils::ConvertRarity(RuneRarity(25)), Rarity::COMMON);
    EXPECT_THROW(Utils::ConvertToRuneRarity(Rarity::ULTIMATE), Error);
}

struct RewardCell : NewHero {};

TEST_F(RewardCell, TellsHowManyOfAMaterialThereAreAlsoOnceItIsGranted) {
    using player_data::ItemInfo;
    auto cell = Copy(Assets::Load<GameObject>("GUIPrefabs/Dungeon/DungeonRewardView"));
    const auto amountOf = [&](const Ref<ItemInfo>& item) {
        cell->Get<dungeon::DungeonRewardView>()->Show(item);
        return cell->Get<ItemCell>()->lb_quantity->text;
    };
    auto promised = Make<ItemInfo>(player_data::ItemType::CraftingMaterial, 3, 1200);
    EXPECT_EQ(amountOf(promised), "1,200");
    auto granted = Make<ItemInfo>(MaterialOf(*promised));
    // The quantity is made to differ from the material's own amount, so 1,200 can appear only if
    // the cell does not take its text from quantity.
    granted->quantity = 1;
    EXPECT_EQ(amountOf(granted), "1,200");
    cell->Destroy();
}
