/*
 * Carries out selling, combining, disassembling, equipping and unequipping of runes, one command
 * for each signal. A command checks its injected request against the current hero's inventory and
 * soul, changes them, plays a sound and sees that success is announced, which open screens can
 * listen for. Combining and disassembling also block input and start a coroutine that plays an
 * effect, unblocks input and shows the resulting rune. Requests that can't be met end silently or
 * with a refusal message.
 */
#include "engine/render/particles.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/rewards/granting.h"
#include "game/bag/runes/rune_operations.h"
#include "game/bag/runes/rune_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"

namespace items {
namespace {

using namespace player_data;
using namespace ui_services;
using app::SignalManager;
using battle::EffectPathIndex;

// The wait before the result is shown. The effect itself stays for twice as long, so it is still
// there for a second after the result appears.
constexpr float effectSeconds = 1;
constexpr float effectScale = 2.2f;

void Play(UISfx sfx) { app::Service::Get<SoundManager>()->PlaySfx(sfx); }

Routine RemoveWhenPlayed(Ref<GameObject> effect) {
    co_yield Seconds{2 * effectSeconds};
    // The object may have gone during the wait, so it is tested again.
    if (effect) effect->Destroy();
}

void PlayEffect(EffectPathIndex index, float depth) {
    auto& path = battle::HackToolsForEffector::Get()->GetEffectPath(index);
    auto camera = Utils::GetCamera(PopupCamera::UI_3);
    auto effect = path.empty() ? nullptr : Utils::AddChild(path, Utils::PopupsRoot(camera));
    // An effect that can't be made is skipped; Reveal still waits, returns the input and shows the
    // result.
    if (!effect) return;
    effect->SetLocalPosition({0, 0, depth});
    effect->SetLocalScale({effectScale, effectScale, 1});
    // Put on the camera's layer so that this camera draws it.
    effect->SetLayer(camera->layer);
    if (auto particles = effect->GetBelow<ParticleSystem>()) particles->Play();
    app::VORNCoroutiner::StartCoroutine(RemoveWhenPlayed(effect));
}

// Input has been blocked; it is given back when the effect has played.
Routine Reveal(Ref<Rune> result, EffectPathIndex effect, float depth) {
    PlayEffect(effect, depth);
    co_yield Seconds{effectSeconds};
    SignalManager::Get<HideBlockInputPopupSignal>()->Dispatch();
    SignalManager::Get<ShowViewRuneInfoPopupSignal>()->Dispatch(result);
}

// Members are initialised in the order they are declared, and the inventory is read from the hero,
// so hero has to stay above it.
class RuneCommand : public Command {
protected:
    Ref<MainCharacterData> hero = CurrentHero();
    Ref<InventoryData> inventory = hero->inventoryData;
    RuneUtils::Table table = RuneUtils::GetRuneConfig();
};

class CombineRuneCmd : public RuneCommand {
    Inject<RuneType> type;
    Inject<RuneRarity> rarity;
    Inject<int> amount;
    Inject<OnCombineRuneSuccessSignal> onSuccess;

    void Execute() override {
        auto* higher = RuneUtils::FindHigherRuneRarityItemConfig(type, rarity, table);
        // Without a higher rarity to combine into, nothing happens.
        if (!higher) return;
        // Asking for 5 when the stack is enough for 3 makes 3.
        int made = std::min<int>(amount, higher->MadeFrom(inventory->GetRuneCount(type, rarity)));
        if (made < 1) return;
        if (hero->GetSoul() < RuneUtils::GetCombineRuneCost(type, rarity, amount, table))
            return Refuse("NOT_ENOUGH_SOUL");

        auto stack = RuneCombination(table, hero, type, rarity).Combine(made).higherRune;
        Play(UISfx::COMBINE_RUNE);
        // A separate rune that carries only the number just made, so the popup shows the gain and
        // not the whole stack.
        auto result = Make<Rune>(0, made, stack->type, stack->rarity);
        // Each block here needs the release in Reveal; a return between the two would leave the
        // game without input.
        SignalManager::Get<ShowBlockInputPopupSignal>()->Dispatch();
        onSuccess->Dispatch();
        app::VORNCoroutiner::StartCoroutine(Reveal(result, EffectPathIndex::CombineRune, 1));
    }
};

class DisassembleRuneCommand : public RuneCommand {
    Inject<RuneType> type;
    Inject<RuneRarity> rarity;
    Inject<int> amount;
    Inject<OnDisassembleRuneSuccessSignal> onSuccess;

    void Execute() override {
        auto* row = table->FindRuneItemConfig(type, rarity);
        // Capped by what is owned, so asking for 10 with 4 in the stack breaks 4.
        int broken = std::min<int>(amount, inventory->GetRuneCount(type, rarity));
        if (!row || broken < 1) return;

        auto stack = RuneDisassembling(table, hero, type, rarity).Disassemble(broken).lowerRune;
        SaveSoon();
        Play(UISfx::DISASSEMBLE_RUNE);
        onSuccess->Dispatch();
        // Multiplied in 64 bits, since a large stack times its rate can exceed an int, and then
        // brought back into range. 4 runes at a rate of 2 give 8 pieces.
        int pieces = Saturated(std::int64_t(broken) * row->lowerRuneDisassemblingRate);
        auto result = Make<Rune>(0, pieces, stack->type, stack->rarity);
        SignalManager::Get<ShowBlockInputPopupSignal>()->Dispatch();
        app::VORNCoroutiner::StartCoroutine(Reveal(result, EffectPathIndex::DisassembleRune, 3));
    }
};

class SellRuneCmd : public RuneCommand {
    Inject<Rune> rune;
    Inject<int> quantity;
    Inject<OnSellRuneSuccessSignal> onSuccess;

    void Execute() override {
        if (quantity < 1 || inventory->GetRuneCount(rune->type, rune->rarity) < quantity) return;
        // The request must be covered by the inventory, and it is further limited to the count of
        // the rune that was passed in. The price is for this final number.
        int sold = std::min<int>(quantity, rune->count());
        int price = RuneUtils::GetRuneSellPrice(rune->type, rune->rarity, sold, table);
        if (!inventory->RemoveRune(rune->type, rune->rarity, sold)) return Refuse("RUNE_NOT_FOUND");

        Play(UISfx::SELL_RUNE);
        // The success signal is handed to the payment and not dispatched here.
        PayForSale(price, RewardReason::SellRune, **onSuccess);
    }
};

class EquipRuneToSlotCmd : public RuneCommand {
    Inject<EquipmentCollectData> item;
    Inject<Rune> rune;
    Inject<OnEquipRuneSuccessSignal> onSuccess;

    void Execute() override {
        auto& slots = item->runeSlots;
        // The first free slot is taken: with slots full, empty, empty the index is 1.
        auto empty = std::ranges::find_if(slots, &RuneSlot::IsEmpty);
        if (empty == slots.end()) return Refuse("EQUIPMENT_DOES_NOT_HAVE_EMPTY_SLOT");
        inventory->EquipRuneSlotOfEquipment(**item, int(empty - slots.begin()), rune->type, rune->rarity);
        SaveSoon();
        Play(UISfx::EQUIP_RUNE);
        onSuccess->Dispatch();
    }
};

class UnEquipRuneCmd : public RuneCommand {
    Inject<EquipmentCollectData> item;
    Inject<int> slot;
    Inject<OnUnEquipRuneSuccessSignal> onSuccess;

    void Execute() override {
        auto* socket = item->FindRuneSlot(slot);
        if (!socket) return;
        // Kind and price are read while the rune is still in the socket, because unequipping
        // empties it.
        RuneType type = socket->CurrentEquippedRuneType();
        int price = RuneUtils::GetUnequipRunePrice(type, socket->CurrentEquippedRuneRarity(), table);
        // Soul equal to the price is enough. The test precedes both the payment and the removal,
        // so a refusal changes nothing.
        if (hero->GetSoul() < price) return Refuse("NOT_ENOUGH_SOUL");

        SignalManager::Get<ConsumeSoulSignal>()->Dispatch(price, "");
        inventory->UnequipRuneSlotOfEquipment(**item, slot);
        Play(UISfx::UNEQUIP_RUNE);
        onSuccess->Dispatch();
    }
};

// Pairs each request signal with its command; a new rune command needs its line here to be run by
// a signal.
void BindRunes(Context& context) {
    auto& commands = context.commandBinder;
    commands->Bind<SellRuneSignal>().To<SellRuneCmd>();
    commands->Bind<CombineRuneSignal>().To<CombineRuneCmd>();
    commands->Bind<DisassembleRuneSignal>().To<DisassembleRuneCommand>();
    commands->Bind<EquipRuneToSlotSignal>().To<EquipRuneToSlotCmd>();
    commands->Bind<UnequipRuneSignal>().To<UnEquipRuneCmd>();
}
const app::Feature feature("runes", BindRunes);

}
}
