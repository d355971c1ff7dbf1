/*
 * From level 30 on, adds pets and ancient gear to the account's belongings. The first pet, the one
 * of tier two, is also equipped, while the other pets and the gear are spares of tier one.
 */
#include "game/player_data/current_hero.h"
#include "tests/runner/pets.h"
#include "game/records/character_data.h"
#include "tests/runner/account.h"
#include "tests/runner/gear.h"

namespace runner {
namespace {

using namespace items;

constexpr int firstLevelWithPets = 30;

const AccountStep pets("pets", AccountStep::Belongings, [](const AccountPlan& plan) {
    if (plan.level < firstLevelWithPets) return;
    const Rarity best = plan.level >= AccountPlan::topLevel ? Rarity::ULTIMATE : Rarity::RARE;
    auto mudling = GivePet("mudling", best, EquipmentTier::TWO);
    player_data::CurrentHero()->petEquippedData->EquipPet(mudling->collectID);
    // At the top level this gives ULTIMATE, RARE and MAGIC; below it best is itself RARE, so two
    // of the three are alike.
    for (auto rarity : {best, Rarity::RARE, Rarity::MAGIC}) GivePet("pet", rarity, EquipmentTier::ONE);
    for (auto rarity : {best, Rarity::RARE, Rarity::RARE})
        GiveGear(RollGear(EquipmentType::ANCIENT, rarity, EquipmentTier::ONE));
});

}
}
