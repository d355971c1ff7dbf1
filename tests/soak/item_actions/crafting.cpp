/*
 * Item actions for crafting: salvaging gear into powder, starting a craft, receiving its product
 * and selling powder. Each picks something the hero has or could make, tells the deed what should
 * change, and then dispatches the signal. When nothing suits, it returns without dispatching.
 */
#include "game/bag/crafting/craft_rules.h"
#include "tests/runner/game.h"
#include "tests/soak/items.h"

namespace soak {
namespace {

using namespace items;
using runner::Fail;

const ItemAction salvage("salvage", 6, [](ItemDeed& deed) {
    std::vector<Ref<IItem>> chosen;
    int least = 0, most = 0;
    // A draw that is passed over still uses up a try, so fewer pieces than tries may be chosen, or
    // none.
    for (int tries = deed.random.Range(1, 5); tries > 0; --tries) {
        auto item = deed.AnySpareEquipment();
        // The null test has to come first. A piece drawn twice must be skipped, or its powder
        // would be expected twice.
        if (!item || item->Rarity() < Rarity::MAGIC || std::ranges::count(chosen, Ref<IItem>(item))) continue;
        if (EquipmentTools::IsCosmeticEquipment(item->configId->EquipmentType)) continue;
        auto* formula = CraftUtils::GetConfig()->GetExtractFormula(player_data::ItemType::Equipment, item->Rarity());
        // The bounds add up over the pieces: one that gives 1 to 3 and one that gives 2 to 5 make
        // 3 to 8 in all.
        least += formula->materialQuantity[0];
        most += formula->materialQuantity[1];
        deed.ExpectGone(*item);
        chosen.push_back(item);
    }
    if (chosen.empty()) return;
    deed.ExpectBetween("powder", least, most);
    deed.Dispatch<ExtractItemToMaterialSignal>(ExtractItemToMaterialParameter{chosen});
});

const ItemAction craft("start a craft", 5, [](ItemDeed& deed) {
    using enum CraftingTabType;
    const auto tab = deed.AnyOf(std::vector{CraftEquipment, CraftAccessory, CraftAncient, CraftReforgeRune});
    auto item = deed.AnyOf(CraftUtils::GetCraftableItems(tab, CraftingDataManager::DEFAULT_FILTER_RARITIES));
    if (!CraftUtils::IsEnoughMaterials(item)) return;
    auto logic = CraftUtils::GetCraftingLogic(item);
    // Read before the dispatch, which may itself start the craft.
    const bool wasRunning = CraftUtils::FindProgress(*item).has_value();
    // For a craft that already runs no payment is expected, yet the signal is still sent and must
    // cost nothing.
    const bool starts = !wasRunning && deed.ExpectToPay("soul", logic->GetSoulCost());
    if (starts)
        for (auto& powder : logic->GetRequiredMaterials()) deed.Expect(StackName(powder->rarity), -powder->quantity);
    deed.Dispatch<CraftItemSignal>(CraftItemParameter{item});
    // Progress must exist if the craft was paid for now or ran before, and must not if the souls
    // fell short.
    if (CraftUtils::FindProgress(*item).has_value() != (starts || wasRunning))
        Fail("the craft doesn't match what was paid");
});

const ItemAction receive("receive a craft", 2, [](ItemDeed& deed) {
    auto running = deed.hero->craftingData->GetAllCraftItemProgresses();
    if (running.empty()) return;
    // A copy, as its ids are needed after the dispatch, when the record should be gone from the
    // hero's data.
    const auto progress = deed.AnyOf(running);
    auto& recipe = *CraftUtils::GetConfig()->GetCraftRecipe(progress.recipeId);
    const bool isOre = recipe.Type() == player_data::ItemType::Rune;
    // A rune recipe adds to a stack of LEGENDARY rarity, any other adds one piece of equipment.
    deed.Expect(isOre ? StackName(recipe.RuneType(), RuneRarity::LEGENDARY) : "equipment", 1);
    deed.Dispatch<ReceiveCraftItemSignal>(ReceiveCraftItemParams{progress, {}});
    if (deed.hero->craftingData->IsCrafting(progress.recipeId, progress.visualId)) Fail("it is still running");
});

const ItemAction sell("sell powder", 1, [](ItemDeed& deed) {
    auto stack = deed.AnyOf(deed.hero->inventoryData->materials);
    if (!stack || stack->quantity == 0) return;
    // 0 can be drawn too, and then the stack is expected to stay as it is.
    const int amount = deed.random.Range(0, stack->quantity + 1);
    deed.Expect(StackName(stack->rarity), -amount);
    deed.Expect("soul", CraftUtils::GetMaterialSellPrice(stack->rarity, amount));
    deed.Dispatch<SellMaterialSignal>(stack, amount);
});

}
}
