/*
 * Checks the cosmetic gallery against the shipped gear tables: which rows are listed and in what
 * order, which broken rows drop out, and how trying things on changes what counts as selected.
 * Entries() runs SetupTable before it reads the list, so a test edits the raw rows first and asks
 * for the entries afterwards.
 */
#include "game/shop/gallery/gallery_data.h"
#include "game/config/items/equipment_visuals.h"
#include "tests/unit/items/equipment/shipped_gear.h"

namespace items {
namespace {

using Kind = CosmeticGalleryItemType;

struct Gallery : GearTables {
    std::vector<GalleryEntry> Entries(const ICosmeticGalleryValidator& admits = [](auto&) { return true; }) {
        auto table = tables->GetConfig<CosmeticGalleryConfig>();
        table->SetupTable(*tables);
        return table->GetItemInfos(admits, CosmeticGalleryDefaultComparer);
    }
};

TEST_F(Gallery, EveryRowIsShownRarestFirstAndEveryRarityTabHasOne) {
    const auto all = Entries();
    ASSERT_EQ(all.size(), 15u);
    for (int i = 0; i < 15; ++i) {
        // Rarity is the first sort key and item type the second. With i = 7, 7 / 5 = 1 gives one
        // step below ULTIMATE and 7 % 5 = 2 gives the third kind.
        EXPECT_EQ(all[i]->Rarity(), Rarity(int(Rarity::ULTIMATE) - i / 5));
        EXPECT_EQ(all[i]->ItemType(), Kind(i % 5));
    }
    for (auto tab : EnumMembers<CosmeticGalleryWingSubTabType>())
        EXPECT_EQ(Entries(CosmeticGalleryWingValidator(tab)).size(), 1u);
    EXPECT_TRUE(errors.empty());
}

TEST_F(Gallery, RowsThatAreOffOrLackLookOrBundleAreLeftOut) {
    auto table = tables->GetConfig<CosmeticGalleryConfig>();
    table->sets["1"]->enable = false;
    table->sets["2"]->setId = 99;
    table->sets["3"]->bundleProductId = 1;
    table->cosmeticWings["1"]->visualId = 99;
    table->cosmeticWings["2"]->bundleProductId = 1;
    // Three sets and two wings fall out of the 15 rows. The sets go without a message; the wings
    // leave one each.
    EXPECT_EQ(Entries().size(), 10u);
    EXPECT_EQ(errors, (std::vector<std::string>{"Not found item : COSMETIC_WING 99",
                                                "Not found product info with productId: 1 of item COSMETIC_WING 2"}));
}

TEST_F(Gallery, ASetTakesAllMarksAndAPieceOnlyThatOfTheSet) {
    const auto all = Entries();
    // The set comes from the top rarity and the two pieces from the next one, so their looks
    // differ.
    const auto set = all[0], weapon = all[6], helmet = all[7];
    CosmeticGalleryPopupDataManager tried;
    tried.EquipCosmetic(weapon);
    tried.EquipCosmetic(helmet);
    EXPECT_TRUE(tried.IsSelect(weapon));

    tried.EquipCosmetic(set);
    EXPECT_TRUE(tried.IsSelect(set));
    EXPECT_FALSE(tried.IsSelect(weapon));

    tried.EquipCosmetic(helmet);
    EXPECT_FALSE(tried.IsSelect(set));
    EXPECT_EQ(tried.GetEquipmentInfo(EquipmentType::COSMETIC_HELMET)->visualId, 2);
    // The weapon still has the set's look, 3, since the helmet alone was replaced. One foreign
    // piece is enough to unmark the set.
    EXPECT_EQ(tried.GetEquipmentInfo(EquipmentType::COSMETIC_WEAPON)->visualId, 3);
    EXPECT_TRUE(tried.IsSelect(Entries()[7]));  // the table is set up anew each time play begins
}

}
}
