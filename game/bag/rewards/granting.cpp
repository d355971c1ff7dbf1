/*
 * Turns rewards into things the current hero owns, and then shows them. AddRewardFromItemInfoCmd
 * passes each item through Grant, which stores it or sends it on as a signal and answers what
 * there is to show. Only when all are granted and a save is requested does Reveal start; it moves
 * from card to card by callbacks and ends with the request's finish. Tickets for random equipment,
 * the switching of boost items and payment for sales take shorter ways of their own. Everything
 * relies on CurrentHero, so a hero must be chosen before any of it runs.
 */
#include "game/bag/rewards/granting.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/rewards/reward_popup.h"
#include "game/bag/runes/rune_utils.h"
#include "game/config/items/rune_tables.h"
#include "game/doors/boost_items.h"
#include "game/doors/card_signals.h"
#include "game/doors/event_window.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/item_lookups.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/news.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/records/items/rune_kinds.h"
#include "game/records/preference_store.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"

namespace items {
namespace {

using namespace player_data;
using app::Service;

// The signal is named by the caller and the value types are deduced, as in Send<Signal>(value).
template <class S, class... Values>
void Send(const Values&... values) {
    app::SignalManager::Get<S>()->Dispatch(values...);
}

// Asks for the hero at each call instead of keeping a reference, so a change of hero is followed.
InventoryData& Inventory() { return *CurrentHero()->inventoryData; }

}

// ---- Storing. The bag's size is never asked.

Ref<EquipmentCollectData> Store(const Ref<EquipmentConfigId>& equipment) {
    // The bag's own record is returned, not the definition that came in; the ticket command passes
    // it on to its caller.
    auto owned = Inventory().AddNewEquipment(equipment);
    DailyQuest::Report(DailyQuest::OBTAIN_ANY_EQUIPMENT, 1);
    NewItems()->Add(EquipmentTools::GetEquipmentCategory(equipment->EquipmentType));
    return owned;
}

namespace {

// The bag takes only type, rarity and count, so the Rune object itself is not kept and needs no
// copy, unlike equipment and pets.
void Store(const Ref<Rune>& rune, int count) {
    Inventory().AddRune(rune->type, rune->rarity, count);
    MarkAsNew(rune->type);
}

void Store(const Ref<PetConfigId>& pet) {
    Inventory().AddNewPet(pet);
    NewItems()->Add(EquipmentCategory::PET);
}

// Each copy of a reward is an item of its own: they must not share what reforging changes.
template <class T>
Ref<T> CopyOf(const Ref<T>& definition) {
    auto copy = Make<T>();
    CopyFields(*copy, *definition);
    return copy;
}

// The id picks the entry to roll from, and the hero's groupId picks the generator. The preferred
// looks may be null, as they are for tickets.
Ref<EquipmentConfigId> RollEquipment(int randomEquipmentId, ItemInfo::Looks* preferredLooks) {
    return EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId)->Generate(randomEquipmentId, preferredLooks);
}

// The same rolled definition is stored and shown, so the card matches what lies in the bag.
Ref<ItemInfo> GrantRandomEquipment(const ItemInfo& item) {
    auto rolled = Make<ItemInfo>(RollEquipment(item.value, item.preferredLooks.get()));
    Store(rolled->EquipmentConfigId);
    return rolled;
}

Ref<ItemInfo> GrantRandomRune(const ItemInfo& item) {
    auto rune = RuneUtils::GenerateRandomRune(item.value, config::GetConfig<config::RandomRuneConfig>());
    Store(rune, rune->count());
    return Make<ItemInfo>(rune);
}

Ref<ItemInfo> GrantRandomPet(const ItemInfo& item) {
    auto pet =
        GeneratePetLogic().Generate(item.value, *config::GetConfig<config::RandomPetConfig>(), item.petVisualIdPrefer);
    // A roll may yield no pet. The empty answer makes the command leave this item out of the
    // reveal and the lists.
    if (!pet) return {};
    Store(pet);
    return Make<ItemInfo>(pet);
}

// The answer is rewritten for display: a stack of 30 becomes value 30 with quantity 1, so that the
// amount stands in value, where currencies have it too.
Ref<ItemInfo> GrantMaterial(const ItemInfo& item) {
    auto stack = MaterialOf(ItemInfo(item.type, item.value, item.quantity));
    Inventory().AddMaterial(stack->type, stack->rarity, stack->quantity);
    NewItems()->Add(ItemType::CraftingMaterial);
    auto granted = Make<ItemInfo>(stack);
    granted->value = stack->quantity;
    granted->quantity = 1;
    return granted;
}

// The amount is taken from value alone; quantity is not read. Currencies and points go out as
// signals, while potions and tickets for boosts are added to the bag directly.
void GrantAmount(const ItemInfo& item, const AddRewardParameter& request, InjectionBinder& signals) {
    const int amount = item.value;
    switch (item.type) {
        case ItemType::Crystal: return signals.Get<AddCharacterCrystalSignal>()->Dispatch(amount, request.source);
        case ItemType::Soul: return signals.Get<AddCharacterSoulSignal>()->Dispatch(amount, request.source);
        case ItemType::Stamina: return signals.Get<AddCharacterStaminaSignal>()->Dispatch(amount);
        case ItemType::Exp: return signals.Get<AddCharacterExpSignal>()->Dispatch(amount);
        case ItemType::VideoTicket: return signals.Get<AddCharacterVideoTicketSignal>()->Dispatch(amount);
        case ItemType::ArenaKey: return signals.Get<AddCharacterArenaKeySignal>()->Dispatch(amount);
        case ItemType::RaidEntry: return signals.Get<AddCharacterRaidEntrySignal>()->Dispatch(amount);
        // Skill points and war tokens carry the reason of the reward, crystals and souls its
        // source.
        case ItemType::SkillPoint:
            return signals.Get<AddCharacterSkillPointSignal>()->Dispatch(amount, request.rewardReason);
        case ItemType::CommonHpPotion: return Inventory().AddQuantityOfBoostItem(BoostItemType::HpPotion, amount);
        case ItemType::ExpTicket: return Inventory().AddQuantityOfBoostItem(BoostItemType::BonusExpGainTicket, amount);
        case ItemType::SoulTicket:
            return Inventory().AddQuantityOfBoostItem(BoostItemType::BonusSoulGainTicket, amount);
        case ItemType::AutoTicket: return Inventory().AddQuantityOfBoostItem(BoostItemType::AutoTicket, amount);
        case ItemType::WarToken:
            return signals.Get<live::AddEventWarTokenSignal>()->Dispatch({amount, request.rewardReason});
        default: return;
    }
}

// Answers what there is to show: for a random reward, what was rolled.
Ref<ItemInfo> Grant(const Ref<ItemInfo>& item, const AddRewardParameter& request, InjectionBinder& signals) {
    // Random kinds answer with a new ItemInfo that holds the result; the fixed kinds other than
    // materials answer with the requested item itself.
    switch (item->type) {
        case ItemType::RandomEquipment: return GrantRandomEquipment(*item);
        case ItemType::RandomRune: return GrantRandomRune(*item);
        case ItemType::RandomPet: return GrantRandomPet(*item);
        case ItemType::CraftingMaterial: return GrantMaterial(*item);
        case ItemType::Equipment: Store(CopyOf(item->EquipmentConfigId)); break;
        case ItemType::Rune: Store(item->Rune, item->Rune->count()); break;
        case ItemType::Pet: Store(CopyOf(item->PetConfigId)); break;
        // Nothing goes to the hero here: the value joins a list in the user's data.
        case ItemType::Character: Service::Get<UserData>()->characterCanCreateFree.push_back(item->value); break;
        default: GrantAmount(*item, request, signals);
    }
    return item;
}

// ---- Showing

void Darken() { Send<ui_services::ShowBlackMaskPopupSignal>(ui_services::ShowBlackMaskParameter{.toAlpha = 0.9f}); }

// The popup takes a list, but a card is drawn for one item at a time, so that the caller can chain
// the next in onFinish.
void DrawCard(const Ref<ItemInfo>& item, bool disableWhenFinish, Callback<> onFinish) {
    Send<shop::ShowShopTreasureChestFxPopupSignal>(
        shop::ShowShopTreasureChestFxParameter{{item}, std::move(onFinish), disableWhenFinish});
}

// Turns over the rolled rewards card by card, then tells of the others, saves and finishes.
class Reveal : public Object {
public:
    explicit Reveal(Ref<AddRewardParameter> request) : request(std::move(request)) {}

    void Add(const Ref<ItemInfo>& item, bool wasRolled) { queue.push_back({item, wasRolled}); }

    // Takes entries off the queue until a rolled one needs a card, then returns; the card's
    // callback calls this again for the rest. With a rolled sword, 50 fixed souls and a rolled
    // rune, the first call shows the sword, the second puts the souls into the summary and shows
    // the rune, and the third finds the queue empty and sends the summary.
    void Notify() {
        while (!queue.empty()) {
            const auto [item, wasRolled] = queue.front();
            queue.pop_front();
            const bool isPet = item->type == ItemType::Pet;
            if (wasRolled && isPet) Log("show pet: {}", ToText(request->showPopup));
            if (wasRolled && request->showPopup) return ShowCard(item);
            // Fixed equipment and pets get neither a card nor a line in the summary, though they
            // are already in the bag.
            if (!wasRolled && !isPet && item->type != ItemType::Equipment) summary.push_back(item);
        }
        if (!request->showPopup) return Finish();
        // The callback holds a Ref to this object, which keeps it alive after the command has
        // ended.
        Send<ShowMultiRewardReceivePopupSignal>(summary, Callback<>([self = Ref(this)] { self->Finish(); }));
    }

private:
    void ShowCard(const Ref<ItemInfo>& item) {
        const bool isPet = item->type == ItemType::Pet;
        Darken();
        if (isPet) Log("show shop treasure");
        // The flag is false only when the next entry is rolled as well: of two rolled items in a
        // row the first card passes false and the last one true.
        DrawCard(item, queue.empty() || !queue.front().wasRolled, [self = Ref(this), isPet] {
            // The mask has to go before Notify, which may darken the screen again for the next
            // card; in the other order that new mask would be taken away.
            Send<ui_services::HideBlackMaskPopupSignal>();
            self->Notify();
            if (isPet) Log("finish pet");
        });
    }

    // Reached on both ways, with and without popups, so the giver's finish is called after
    // everything has been shown.
    void Finish() {
        SaveSoon();
        request->finish();
    }

    struct Granted {
        Ref<ItemInfo> item;
        // Has to be noted separately, since a rolled item already carries its final type and no
        // longer tells that it was random.
        bool wasRolled;
    };
    Ref<AddRewardParameter> request;
    std::deque<Granted> queue;
    ItemList summary;
};

// Shop and settings open above lists of what the hero owns, which would lack what he got there.
void TellListsBelow(const ItemList& granted) {
    // True if at least one granted item is of one of these kinds, so each signal goes out once at
    // most, however many items there are.
    auto holds = [&](std::initializer_list<ItemType> kinds) {
        return std::ranges::any_of(granted, [&](auto& item) { return std::ranges::count(kinds, item->type) > 0; });
    };
    // Each signal is guarded by itself, so a list that fails to refresh stops neither the other
    // signal nor the reveal. The chest is among those that listen for this one.
    if (holds({ItemType::Equipment, ItemType::Rune, ItemType::Pet, ItemType::CraftingMaterial}))
        Guard(LogLevel::Error, [] { Send<shop::OnBuyTreasureSuccessSignal>(); });
    if (holds({ItemType::CommonHpPotion, ItemType::ExpTicket, ItemType::SoulTicket, ItemType::AutoTicket}))
        Guard(LogLevel::Error, [] { Send<shop::OnBuySpecialItemSuccessSignal>(); });
}

// To be asked of the requested type: a granted item has the type of what was rolled, for which
// this is false.
bool IsRandom(ItemType type) {
    return type == ItemType::RandomEquipment || type == ItemType::RandomRune || type == ItemType::RandomPet;
}

// Grants all before anything is shown. An item that fails is logged and passed over; the rest is granted and saved.
class AddRewardFromItemInfoCmd : public Command {
    Inject<AddRewardParameter> parameter;
    Inject<InjectionBinder> signals;

    void Execute() override {
        auto reveal = Make<Reveal>(parameter.Get());
        ItemList allGranted;
        for (auto& item : parameter->ItemInfos) {
            // Type and value go into the guard's label, so that the log tells which reward failed.
            Guard(LogLevel::Error, fmt::format("reward {} {}", ToText(item->type), item->value), [&] {
                auto granted = Grant(item, *parameter.Get(), *signals.Get());
                // Leaves only the guarded step; the loop goes on with the next item.
                if (!granted) return;
                allGranted.push_back(granted);
                reveal->Add(granted, IsRandom(item->type));
                // Comes last, so that a failure in the listener still leaves the item granted and
                // queued for showing.
                ObtainItemListener().OnObtain(*granted);
            });
        }
        // The save is requested before the first card, so it does not depend on the player tapping
        // through to the end.
        SaveSoon();
        TellListsBelow(allGranted);
        Guard(LogLevel::Error, [&] { reveal->Notify(); });  // the feature that gives still has to note it
    }
};

class OpenRandomEquipmentTicketCmd : public Command {
    Inject<OpenRandomEquipmentTicketParameter> ticket;

    void Execute() override {
        auto rolled = RollEquipment(ticket->ItemInfo->value, nullptr);
        // The result is handed over before any effect starts, so the caller has the item in hand
        // by the time finishFx runs.
        ticket->result(Store(rolled));
        // Without a popup finishFx runs at once, otherwise after the card.
        if (!ticket->showPopup) return ticket->finishFx();
        Darken();
        // Input stays blocked while the card turns; the callback lifts block and mask before it
        // calls finish, which then finds the screen free.
        Send<ui_services::ShowBlockInputPopupSignal>();
        DrawCard(Make<ItemInfo>(rolled), ticket->disableWhenFinish, [finish = ticket->finishFx] {
            Send<ui_services::HideBlockInputPopupSignal>();
            Send<ui_services::HideBlackMaskPopupSignal>();
            finish();
        });
    }
};

// ---- Potions and tickets

void SetUseBoostItem(BoostItemType type, bool isUsed) {
    // Kinds without a preference key cannot be switched at all.
    if (dungeon::GetKeyPrefOfBoostItem(type).empty()) return;
    // Switching on needs at least one in the bag, switching off does not: with none left a potion
    // can still be turned off, but not on again.
    if (!isUsed || Inventory().GetQuantityOfBoostItem(type) > 0) dungeon::SetUseBoostItem(type, isUsed);
}

class UseBoostItemCmd : public Command {
    Inject<BoostItemType> type;
    void Execute() override { SetUseBoostItem(type, true); }
};

class UnUseBoostItemCmd : public Command {
    Inject<BoostItemType> type;
    void Execute() override { SetUseBoostItem(type, false); }
};

void BindGranting(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<AddRewardFromItemInfoSignal>().To<AddRewardFromItemInfoCmd>();
    commands.Bind<OpenRandomEquipmentTicketSignal>().To<OpenRandomEquipmentTicketCmd>();
    commands.Bind<UseBoostItemSignal>().To<UseBoostItemCmd>();
    commands.Bind<UnUseBoostItemSignal>().To<UnUseBoostItemCmd>();
}
const app::Feature feature("rewards", BindGranting);

}

void PayForSale(int price, RewardReason reason, Signal<>& onSold) {
    // The price goes into value with a quantity of 1, the form that GrantAmount reads.
    const ItemList souls{Make<ItemInfo>(ItemType::Soul, price, 1)};
    GiveRewardsUnseen(souls, reason);
    // The souls are handed over before the sale is announced, and the popup comes last, after the
    // listeners have brought their screens up to date.
    onSold.Dispatch();
    Send<ShowMultiRewardReceivePopupSignal>(souls, Callback<>());
}

}
