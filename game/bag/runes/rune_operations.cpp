/*
 * Turns runes of one kind into the next rarity, into pieces of the rarity below, or into soul. An
 * operation is built for one hero, type and rarity, then reads prices and amounts from the table,
 * finds the stacks in the inventory and refuses by raising. Counts change after those checks, and
 * soul moves through signals rather than by a direct call on the hero. Callers get back the stacks
 * concerned.
 */
#include "game/bag/runes/rune_operations.h"
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/player_data/resource_commands.h"
#include "game/records/character_data.h"
#include "game/records/soul_change_sources.h"

namespace items {
using app::SignalManager;
using namespace player_data;

template <class... V>
[[noreturn]] static void Refuse(std::string_view pattern, const V&... values) {
    Raise(ErrorKind::InvalidOperation, Format(pattern, ToText(values)...));
}

RuneOperation::RuneOperation(RuneUtils::Table table, Ref<MainCharacterData> hero, RuneType type, RuneRarity rarity)
    : table(std::move(table)), hero(std::move(hero)), type(type), rarity(rarity) {}

Ref<Rune> RuneOperation::Find(RuneRarity of) const { return hero->inventoryData->FindRune(type, of); }

// Both callers use the result without testing for null, so this relies on AddRune with an amount
// of 0 leaving a stack that Find can return.
Ref<Rune> RuneOperation::FindOrAdd(RuneRarity of) const {
    hero->inventoryData->AddRune(type, of, 0);
    return Find(of);
}

RuneStacks RuneCombination::Combine(int amount) const {
    // Tested before the cost, because the highest rarity has a prohibitive price and could
    // otherwise be refused for lack of soul instead.
    if (RuneRarityMethods::IsHighest(rarity)) Refuse("Rune of rarity '{0}' is already at max rarity", rarity);
    int cost = RuneUtils::GetCombineRuneCost(type, rarity, amount, table);
    if (hero->GetSoul() < cost) Refuse("Not enough soul");
    auto lower = Find(rarity);
    if (!lower) Refuse("Not found rune of type '{0}' rarity '{1}'", type, rarity);
    RuneRarity next = RuneRarityMethods::Higher(rarity);
    // The requirement is looked up under the rarity being made, and covers the whole amount: it is
    // taken from the lower stack as it stands.
    auto needed = table->FindLowerRuneRequirementForCombination(type, next, amount);
    if (!needed) Refuse("Not found lower rune requirement for rune type '{0}' rarity '{1}'", type, next);
    if (!lower->IsDecreasableBy(*needed)) Refuse("Not enough lower rune");
    auto higher = FindOrAdd(next);
    if (!higher->IsIncreasableBy(amount))
        Refuse("Rune of type '{0}' rarity '{1}' cannot be increased by '{2}'", type, next, amount);

    // Soul and both stacks had to be checked above, as the results of these three steps are not
    // looked at.
    SignalManager::Get<ConsumeSoulSignal>()->Dispatch(cost, ToText(SoulChangeSources::RuneCombination));
    higher->IncreaseBy(amount);
    lower->DecreaseBy(*needed);
    return {lower, higher};
}

RuneStacks RuneDisassembling::Disassemble(int amount) const {
    if (RuneRarityMethods::IsLowest(rarity)) Refuse("Rune is at lowest rarity");
    auto pieces = table->FindDisassemblingResult(type, rarity, amount);
    if (!pieces) Refuse("Cannot find lower rune count for rune type '{0}' rune rariry '{1}'", type, rarity);
    auto lower = FindOrAdd(RuneRarityMethods::Lower(rarity));
    auto higher = Find(rarity);
    if (!higher) Refuse("Rune not found for type '{0}' rarity '{1}'", type, rarity);
    if (!higher->IsDecreasableBy(amount))
        Refuse("Not enough rune of type '{0}' rarity '{1}' to disassemble", type, rarity);
    if (!lower->IsIncreasableBy(*pieces))
        Refuse("Lower rune of type '{0}' rarity '{1}' cannot be increased by '{2}'", type, lower->rarity, *pieces);

    lower->IncreaseBy(*pieces);
    higher->DecreaseBy(amount);
    return {lower, higher};
}

RuneSelling::RuneSelling(RuneUtils::Table table, Ref<MainCharacterData> hero, RuneType type, RuneRarity rarity,
                         int count)
    : RuneOperation(std::move(table), std::move(hero), type, rarity), count(count) {
    // A negative count would yield a negative price; 0 is let through.
    if (count < 0) Refuse("Count must be >= 0");
}

Ref<Rune> RuneSelling::Sell() const {
    int price = RuneUtils::GetRuneSellPrice(type, rarity, count, table);
    auto stack = Find(rarity);
    if (!stack) Refuse("Cannot find rune of type '{0}' rarity '{1}'", type, rarity);
    // DecreaseBy both tests and takes, so a stack that is too small is refused before soul is paid
    // out.
    if (!stack->DecreaseBy(count))
        Refuse("Insufficient rune of type '{0}' rarity '{1}'. Current '{2}', sell '{3}'", type, rarity, stack->count(),
               count);
    SignalManager::Get<AddCharacterSoulSignal>()->Dispatch(price, ToText(SoulChangeSources::RuneSelling));
    return stack;
}

}
