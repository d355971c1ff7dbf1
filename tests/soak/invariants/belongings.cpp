/*
 * Checks that what each hero owns and wears fits together: keys match ids, stacks are unique, worn
 * items exist and are worn once, and stats are finite numbers. One invariant walks through all
 * heroes and hands each bag to the helpers below, which stop at runner::Fail.
 */
#include "game/app/service.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/inventory.h"
#include "tests/runner/game.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include <set>

namespace soak {
namespace {

using namespace items;
using namespace player_data;
using runner::Fail;

// The key of an entry must be its collectID written as text, so an item with the id 12 has to lie
// under "12".
template <class Map>
void CheckKeys(const char* what, const Map& owned) {
    for (auto& [key, item] : owned)
        if (key != std::to_string(item->collectID))
            Fail(fmt::format("{} {} lies under the key {}", what, item->collectID, key));
}

// The member pointer names the field that holds the count, so runes and materials share this check
// although their fields differ.
template <class Stack>
void CheckStacks(const char* what, const std::vector<Ref<Stack>>& stacks, int Stack::*count) {
    std::set<int> ids;
    std::set<std::pair<int, int>> kinds;
    for (auto& stack : stacks) {
        // Neither an id nor a pair of type and rarity may repeat. Stacks 4 and 9 with the same
        // type and rarity fail by the second test, although their ids differ.
        if (!ids.insert(stack->GetCollectID()).second || !kinds.emplace(int(stack->type), int(stack->rarity)).second)
            Fail(fmt::format("{} {} is there twice", what, stack->GetCollectID()));
        if ((*stack).*count < 0) Fail(fmt::format("{} {} is below zero", what, stack->GetCollectID()));
    }
}

void CheckWhatIsWorn(const MainCharacterData& hero) {
    auto& bag = *hero.inventoryData;
    // Shared by the hero and all his pets, so an item worn by him and by a pet counts as worn
    // twice.
    std::set<int> worn;
    auto checkSlots = [&](const OrderedMap<int>& slots) {
        for (auto& [slot, id] : slots) {
            // -1 marks an empty slot, and may therefore occur any number of times.
            if (id == -1) continue;
            auto item = bag.GetEquipmentCollectData(id);
            // Comes before the checks that read the item. Fail must not return here, as the next
            // line dereferences it.
            if (!item) Fail(fmt::format("the item {} in the slot {} is missing", id, slot));
            // Only the beginning has to match, so a slot name may add something after the text of
            // the type.
            if (!slot.starts_with(ToText(item->configId->EquipmentType)))
                Fail(fmt::format("the item {} doesn't fit the slot {}", id, slot));
            if (!worn.insert(id).second) Fail(fmt::format("the item {} is worn twice", id));
        }
    };
    checkSlots(hero._characterEquippedEquipmentData->equippedEquipmentData);
    for (auto& [key, pet] : bag.petCollectDatas) checkSlots(pet->petEquippedEquipmentData.equippedEquipmentData);
    if (int pet = hero.petEquippedData->petCollectId; pet != -1 && !bag.GetPetCollectData(pet))
        Fail("his pet is missing");
}

void CheckStats(const MainCharacterData& hero) {
    for (auto& [key, item] : hero.inventoryData->equipmentCollectDatas) {
        // One sum is enough for all the stats, because a single NaN or infinity leaves it without
        // a finite value.
        float sum = item->configId->MainStat.value;
        for (auto& stat : item->configId->Stats) sum += stat.value;
        if (!std::isfinite(sum)) Fail("a stat is no number: " + item->configId->ToString());
    }
    auto stats =
        UserDataUtils::GenerateHeroDataWithEquipment(hero, UserDataUtils::GetCharacterLevel(hero))->GetTotalStats();
    // Must come before the loop, which reads the names and values from valueWithAttributeName.
    // Each value there has to hold a double.
    stats->MapDictionary(config::TransferDataParameterType::RET);
    for (auto& [name, value] : stats->valueWithAttributeName)
        if (!std::isfinite(std::get<double>(value))) Fail("the hero's " + name + " is no number");
}

const Invariant belongings("belongings", [] {
    for (auto& hero : app::Service::Get<UserData>()->MainCharacterCollectDatas) {
        auto& bag = *hero->inventoryData;
        CheckKeys("equipment", bag.equipmentCollectDatas);
        CheckKeys("pet", bag.petCollectDatas);
        CheckStacks("rune stack", bag.runes, &Rune::mCount);
        CheckStacks("material stack", bag.materials, &CraftingMaterial::quantity);
        CheckWhatIsWorn(*hero);
        CheckStats(*hero);
    }
});

}
}
