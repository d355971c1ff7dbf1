/*
 * Opens the crafting screen and counts what the current hero has running, made or in stock, so
 * that a script can compare the numbers before and after a step.
 */
#include "game/app/signals.h"
#include "game/bag/crafting/craft_rules.h"
#include "game/player_data/current_hero.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace items;
using player_data::CurrentHero;

// The fixed words are tested first; whatever is left must be the name of a rarity. A piece counts
// as crafted if it bears the hero's name as its owner.
int Measure(const std::string& what) {
    auto& bag = *CurrentHero()->inventoryData;
    if (what == "running") return int(CurrentHero()->craftingData->items.size());
    if (what == "crafted")
        return int(std::ranges::count_if(bag.GetAllEquipmentCollectDatas(),
                                         [](auto& item) { return item->ownerName == CurrentHero()->displayName; }));
    if (what != "powder") return bag.GetMaterialCount(ToEnum<Rarity>(what));
    int units = 0;
    // Adds up quantities, not stacks: stacks of 3 and 5 make 8.
    for (auto& stack : bag.materials) units += stack->quantity;
    return units;
}

const ScriptCommand open("crafting [TAB]", "opens the screen of crafting", [](const Words& words) {
    auto tab = words.Has(0) ? ToEnum<CraftingTabType>(words[0]) : CraftingTabType::CraftEquipment;
    app::SignalManager::Get<ShowCraftingPopupSignal>()->Dispatch(tab);
    Frame();
});

const ScriptCommand has("crafting_has WHAT LEAST [MOST]", "running, crafted, powder, or the powder of a rarity",
                        [](const Words& words) {
                            const int count = Measure(words[0]);
                            // Without MOST the upper bound equals LEAST, so "powder 8" demands
                            // exactly 8.
                            if (count < words.Whole(1) || count > words.Whole(2, words.Whole(1)))
                                Fail("he has " + std::to_string(count));
                        });

}
}
