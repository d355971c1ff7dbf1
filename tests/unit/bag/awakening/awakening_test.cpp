/*
 * Tests awakening, in which a piece of gear gains experience by using up others: which materials
 * are offered, how the cell shows the gain, and what the signals do to bag, soul and piece. The
 * tests act through the same signals and selection as the game and then read the hero's data.
 * Awakening is just another name for the Smithy fixture.
 */
#include "game/bag/awakening/awaken_views.h"
#include "game/bag/awakening/awakening.h"
#include "game/items/display/inventory_view.h"
#include "game/items/display/item_cell.h"
#include "game/items/equipment/equipment_tools.h"
#include "tests/unit/bag/smithy.h"

using namespace items;

namespace {

using Awakening = Smithy;

TEST_F(Awakening, OffersOnlySpareGearOfItsOwnKind) {
    auto helmet = Add(EquipmentType::HELMET, Rarity::RARE);
    auto spare = Add(EquipmentType::PANT, Rarity::COMMON);
    Add(EquipmentType::RING, Rarity::RARE);
    hero->equipmentLockData->LockIEquipment(Add(EquipmentType::PANT, Rarity::RARE)->collectID);
    // Clears away what the hero already wears in these slots, so that the pieces added here are
    // the only ones in question.
    for (auto type : {EquipmentType::HELMET, EquipmentType::PANT, EquipmentType::CHEST_ARMOR})
        if (auto worn = EquipmentTools::GetEquipmentEquippedInSlot(*hero, type))
            hero->inventoryData->RemoveEquipment(worn);
    hero->_characterEquippedEquipmentData->EquipEquipment(EquipmentType::PANT,
                                                          Add(EquipmentType::PANT, Rarity::RARE)->collectID);
    auto offered = [&](InventoryType tab) {
        return hero->inventoryData->EquipmentList(GetAwakenEquipmentWithTypeRule(helmet, tab, hero->equipmentLockData));
    };
    // Own kind means armour as a whole, so trousers serve for a helmet. The locked pair, the worn
    // pair and the helmet itself are left out.
    EXPECT_EQ(offered(InventoryType::ARMOR), CollectDatas{spare});
    EXPECT_TRUE(offered(InventoryType::ACCESSORIES).empty());
}

TEST_F(Awakening, TheGainOfAnImprovedPieceStandsBelowItsLevel) {
    constexpr float digits = 16;
    auto piece = Add(EquipmentType::HELMET, Rarity::ULTIMATE);
    auto cell = Copy(Assets::Load<GameObject>("GUIPrefabs/Equipment/BaseInventoryItem"))->Get<ItemCell>();
    // Upwards is positive, so a smaller y stands lower. One cell is reused throughout, and the
    // last check makes sure that a plain piece moves the gain back up.
    auto heightOfGain = [&](int enhanceLevel, int awakenExp) {
        piece->SetEnhanceLevel(enhanceLevel);
        piece->SetAwakenExp(awakenExp);
        cell->ShowEquipment(piece);
        cell->ShowGain("1898", "");
        return cell->wg_statDiff->LocalPosition().y;
    };
    const float alone = heightOfGain(0, 0);
    EXPECT_LE(heightOfGain(15, 0), alone - digits);
    EXPECT_LE(heightOfGain(20, 100), alone - digits);
    EXPECT_EQ(heightOfGain(0, 0), alone);
    cell->gameObject->Destroy();
}

TEST_F(Awakening, TakesTwentyAtMostAndAllOrNothing) {
    auto main = Add(EquipmentType::RING, Rarity::ULTIMATE);
    auto selection = AwakenChoice();
    selection->SetMainEquipment(main);
    while (!selection->FindRefusal()) {
        Ref<IItem> material = Add(EquipmentType::AMULET, Rarity::COMMON);
        Dispatch<AddAwakenEquipmentMaterialSignal>(material);
        // Offered a second time, the same piece must not count again. The bag being twenty short
        // at the end proves that twenty different ones were taken.
        Dispatch<AddAwakenEquipmentMaterialSignal>(material);
    }
    ASSERT_EQ(selection->MaterialCount(), 20);
    // Read now, because a successful awakening empties the selection.
    int exp = selection->GetRawMaterialsExp();
    int owned = hero->inventoryData->TotalEquipmentCount();

    // One soul short of the price for twenty: a tooltip appears and the piece gains nothing. One
    // more soul pays exactly and leaves 0.
    SetSoul(20 * GetAwakenPrice(main, 1) - 1);
    Dispatch<AwakenEquipmentSignal>(Ref<IItem>(main), selection->listMaterial);
    EXPECT_EQ(tooltips, 1);
    EXPECT_EQ(main->awakenExp(), 0);

    SetSoul(hero->GetSoul() + 1);
    Dispatch<AwakenEquipmentSignal>(Ref<IItem>(main), selection->listMaterial);
    EXPECT_EQ(main->awakenExp(), exp);
    EXPECT_EQ(hero->GetSoul(), 0);
    EXPECT_EQ(hero->inventoryData->TotalEquipmentCount(), owned - 20);
    EXPECT_EQ(selection->MaterialCount(), 0);
}

TEST_F(Awakening, EndsAtTheTopWithTheStatsThatItPromised) {
    auto main = Add(EquipmentType::RING, Rarity::RARE);
    main->SetEnhanceLevel(20);
    int top = EquipmentTools::GetAwakenMaxLevel();
    // Reckoned before the signal, which changes the piece in place.
    auto promised = CompareAwakenLevels(main, 0, top);
    std::vector<Ref<IItem>> materials;
    for (int i = 0; i < 5; ++i) materials.push_back(Add(EquipmentType::RING, Rarity::ULTIMATE));
    SetSoul(10'000'000);
    Dispatch<AwakenEquipmentSignal>(Ref<IItem>(main), materials);

    // The experience stops at what the top level needs, however much the five rings bring beyond
    // it.
    EXPECT_EQ(main->awakenExp(), top * EquipmentTools::GetEquipmentAwakenExpLevelRequire(main->Rarity(), main->Tier()));
    // The preview reckons with the whole part of what was rolled.
    EXPECT_NEAR(promised.front().valueAfter, EquipmentTools::GetEquipmentMainStatFinal(*main).value, 0.3);
    EXPECT_FLOAT_EQ(promised.back().valueAfter, EquipmentTools::GetEquipmentSubStatsAwaken(*main).back().value);
}

}
