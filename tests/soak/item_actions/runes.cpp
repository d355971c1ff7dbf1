/*
 * Item actions for runes and the gear that holds them: receiving, combining, selling, socketing,
 * reforging and awakening. Each works out price and outcome from the same tables and helpers the
 * game uses, tells the deed, then acts. Where souls may fall short the signal is sent all the
 * same, and only the price decides whether a change is expected.
 */
#include "game/bag/awakening/awakening.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/runes/reforge.h"
#include "game/bag/runes/rune_lists.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/items/equipment/item_logic.h"
#include "tests/soak/items.h"

namespace soak {
namespace {

using namespace items;
using Item = Ref<EquipmentCollectData>;

RuneUtils::Table Table() { return RuneUtils::GetRuneConfig(); }
// The name under which the deed counts this stack. It is built from type and rarity, so runes
// alike in both share one count.
std::string NameOf(const Ref<Rune>& rune) { return StackName(rune->type, rune->rarity); }
constexpr auto IsPlainGear = [](const Item& item) {
    return EquipmentTypeMethods::SubType(item->configId->EquipmentType) == EquipmentSubType::Basic;
};

// Draws from one tab only. The callers test the result for null, since the hero may have no rune
// of that kind.
Ref<Rune> AnyRune(ItemDeed& deed, RuneInventoryTabType tab = RuneInventoryTabType::RUNE) {
    return Cast<Rune>(deed.AnyOf(deed.hero->inventoryData->GetRuneList(GetRuneWithTypeRule(tab))));
}

const ItemAction receive("receive runes", 10, [](ItemDeed& deed) {
    // Row 1 stands in the list twice, which gives it twice the weight of each other row.
    int row = deed.AnyOf(std::vector{1, 1, 2, 3, 11});
    auto rune = RuneUtils::GenerateRandomRune(row, config::GetConfig<config::RandomRuneConfig>());
    int count = deed.random.Range(1, 6);
    deed.Expect(NameOf(rune), count);
    // Adds straight to the bag without a signal, so acted is set by hand here. The generated rune
    // only lends its type and rarity.
    deed.acted = deed.hero->inventoryData->AddRune(rune->type, rune->rarity, count);
});

const ItemAction combine("combine runes", 2, [](ItemDeed& deed) {
    auto rune = AnyRune(deed);
    // Stays null without a rune, and also when no higher rarity exists for it.
    auto* higher = rune ? RuneUtils::FindHigherRuneRarityItemConfig(rune->type, rune->rarity, Table()) : nullptr;
    if (!higher || higher->MadeFrom(rune->count()) == 0) return;
    int amount = deed.random.Range(0, higher->MadeFrom(rune->count()) + 1);
    // If one higher rune needs 3 lower ones, an amount of 2 takes 6 from the lower stack and adds
    // 2 to the higher.
    if (deed.ExpectToPay("soul", RuneUtils::GetCombineRuneCost(rune->type, rune->rarity, amount, Table()))) {
        deed.Expect(NameOf(rune), -amount * higher->lowerRuneCombinationRequirement);
        deed.Expect(StackName(rune->type, higher->runeRarity), amount);
    }
    deed.Dispatch<CombineRuneSignal>(rune->type, rune->rarity, amount);
});

const ItemAction sell("sell runes", 1, [](ItemDeed& deed) {
    auto rune = AnyRune(deed, deed.AnyOf(std::vector{RuneInventoryTabType::RUNE, RuneInventoryTabType::ORE}));
    if (!rune) return;
    // 0 can be drawn as well, and then the stack must not change.
    int amount = deed.random.Range(0, rune->count() + 1);
    deed.Expect(NameOf(rune), -amount);
    deed.Expect("soul", RuneUtils::GetRuneSellPrice(rune->type, rune->rarity, amount, Table()));
    deed.Dispatch<SellRuneSignal>(rune, amount);
});

const ItemAction socket("socket a rune", 10, [](ItemDeed& deed) {
    auto rune = AnyRune(deed);
    auto item = deed.AnyEquipment(IsPlainGear);
    if (!rune || !item) return;
    // A rune is used up only if some slot is free. With all slots full the signal is still sent,
    // and nothing is expected to change.
    if (std::ranges::any_of(item->runeSlots, &RuneSlot::IsEmpty)) deed.Expect(NameOf(rune), -1);
    deed.Dispatch<EquipRuneToSlotSignal>(item, rune);
});

const ItemAction unsocket("take a rune out", 4, [](ItemDeed& deed) {
    auto item = deed.AnyEquipment([](const Item& item) { return item->HasNotEmptyRuneSlot(); });
    if (!item) return;
    // Points into the item's own runeSlots and not to a copy, which the index below depends on.
    auto* slot = deed.AnyOf(item->FindNotEmptyRuneSlots());
    // Price and rune are read from the slot before the dispatch, which is meant to empty it.
    if (deed.ExpectToPay("soul", RuneUtils::GetUnequipRunePrice(slot->runeType, slot->runeRarity, Table())))
        deed.Expect(StackName(slot->runeType, slot->runeRarity), 1);
    // The distance from the first slot is the index: the third slot gives 2.
    deed.Dispatch<UnequipRuneSignal>(item, int(slot - item->runeSlots.data()));
});

const ItemAction reforge("reforge", 3, [](ItemDeed& deed) {
    auto ore = AnyRune(deed, RuneInventoryTabType::ORE);
    if (!ore) return;
    // Only gear that FindRefusal has no objection to, so lack of souls is the refusal left to
    // expect.
    auto item = deed.AnyEquipment(
        [&](const Item& item) { return IsPlainGear(item) && !ReforgeUtils::FindRefusal(item, ore->type); });
    if (!item) return;
    // The ore is paid when reforging, whether or not the new piece is taken afterwards.
    if (deed.ExpectToPay("soul", ReforgeUtils::GetReforgePrice(item, ore->type))) deed.Expect(NameOf(ore), -1);

    std::optional<ShowReforgeResultConfirmParameter> result;
    // Stands in for the popup and catches the result it would show. It must be added before the
    // dispatch, or the result would be missed.
    Callback<ShowReforgeResultConfirmParameter> note = [&](const auto& shown) { result = shown; };
    auto showResult = app::SignalManager::Get<ShowReforgeResultConfirmPopupSignal>();
    showResult->Add(note);
    deed.Dispatch<ReforgeEquipmentWithRuneSignal>(item, ore);
    // The listener writes to a local variable, so it must be gone before this function ends.
    showResult->Remove(note);
    // There is no result if the reforge was refused. Where keeping the old piece is allowed, half
    // the draws end here without confirming; otherwise the new one is always taken.
    if (!result || (result->enableKeep && deed.random.Hit(0.5f))) return;
    deed.Dispatch<ReforgeConfirmTakeNewEquipmentSignal>(
        ReforgeConfirmTakeNewEquipmentParameter{item, result->reforgedEquipment, result->reforgeType});
});

const ItemAction awaken("awaken", 3, [](ItemDeed& deed) {
    // Needs an enhance level of at least 20 and an awaken level still below the highest; ancients
    // are left out.
    auto main = deed.AnyEquipment([](const Item& item) {
        return item->enhanceLevel() >= 20 && !IsAncient(item) &&
               EquipmentTools::GetAwakenLv(*item) < EquipmentTools::GetAwakenMaxLevel();
    });
    if (!main) return;
    auto tab = InventoryTypeOf(main->configId->EquipmentType);
    auto rule = GetAwakenEquipmentWithTypeRule(main, tab, deed.hero->equipmentLockData);
    std::vector<Ref<IItem>> materials;
    // Takes at most three of the pieces the rule offers, each by a separate draw. None at all is
    // possible, and the signal is then sent with an empty list.
    for (auto& offered : deed.hero->inventoryData->EquipmentList(rule))
        if (materials.size() < 3 && deed.random.Hit(0.5f)) materials.push_back(Cast<IItem>(offered));
    // The price depends on the number of materials, so they are chosen first. They are expected to
    // go only if the souls suffice.
    if (deed.ExpectToPay("soul", GetAwakenPrice(main, int(materials.size()))))
        for (auto& material : materials) deed.ExpectGone(*Cast<EquipmentCollectData>(material));
    deed.Dispatch<AwakenEquipmentSignal>(Ref<IItem>(main), materials);
});

}
}
