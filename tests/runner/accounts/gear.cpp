/*
 * Dresses the hero in gear that fits the plan's level. The step picks one row of the table, and
 * Dress rolls, enhances and puts on a piece for each slot, with spares beside it.
 */
#include "tests/runner/gear.h"
#include "tests/runner/account.h"

namespace runner {
namespace {

using namespace items;
using enum EquipmentType;

// What a player has got hold of by a level; the last row that he has reached holds.
struct Outfit {
    int level;
    Rarity rarity;
    EquipmentTier tier;
    int enhanceLevel;
    bool cosmetics;
};
// Has to stay sorted by level, because the last row reached wins. Level 30 gets the row of 28:
// RARE, tier THREE, enhanced to 15.
constexpr Outfit outfits[] = {{2, Rarity::COMMON, EquipmentTier::THREE, 4, false},
                              {15, Rarity::MAGIC, EquipmentTier::TWO, 10, false},
                              {22, Rarity::RARE, EquipmentTier::ONE, 15, false},
                              {28, Rarity::RARE, EquipmentTier::THREE, 15, false},
                              {45, Rarity::LEGENDARY, EquipmentTier::TWO, 13, false},
                              {60, Rarity::ULTIMATE, EquipmentTier::ONE, 9, false},
                              {75, Rarity::ULTIMATE, EquipmentTier::THREE, 12, false},
                              {AccountPlan::topLevel, Rarity::ULTIMATE, EquipmentTier::THREE, 20, true}};

void Dress(const Outfit& outfit) {
    for (auto type : {WEAPON, CHEST_ARMOR, HELMET, PANT, RING, AMULET}) {
        auto piece = GiveGear(RollGear(type, outfit.rarity, outfit.tier));
        piece->SetEnhanceLevel(outfit.enhanceLevel);
        Wear(piece);
        // Two spares for each slot are given but not worn: one of the same rarity, one a step
        // lower.
        GiveGear(RollGear(type, outfit.rarity, EquipmentTier::ONE));
        GiveGear(RollGear(type, Rarity(int(outfit.rarity) - 1), EquipmentTier::TWO));
    }
    if (!outfit.cosmetics) return;
    for (auto type : {COSMETIC_WEAPON, COSMETIC_CHEST_ARMOR, COSMETIC_HELMET, COSMETIC_WING})
        GiveGear(RollGear(type, outfit.rarity, outfit.tier));
}

const AccountStep gear("gear", AccountStep::Belongings, [](const AccountPlan& plan) {
    // Stays null for a level below the first row, so a new account gets no gear.
    const Outfit* reached = nullptr;
    for (auto& outfit : outfits)
        if (plan.level >= outfit.level) reached = &outfit;
    if (reached) Dress(*reached);
});

}
}
