#pragma once
#include "engine/core/signal.h"
#include "game/records/items/inventory.h"
#include "game/records/items/rune_kinds.h"

namespace items {

// ---- Screens

class ShowRuneManagerPopupSignal : public Signal<Ref<Rune>> {};
class ShowChangeRunePopupSignal : public Signal<Ref<EquipmentCollectData>> {};  // the runes' screen, with its sockets
class ShowSellRunePopupSignal : public Signal<Ref<Rune>> {};
class ShowCombineRunePopupSignal : public Signal<Ref<Rune>> {};
class ShowDisassembleRunePopupSignal : public Signal<Ref<Rune>> {};
class ShowViewRuneInfoPopupSignal : public Signal<Ref<Rune>> {};
class ShowViewRuneInfoPopupInShopSignal : public Signal<Ref<Rune>> {};
class SelectRuneToEquipSignal : public Signal<Ref<Rune>> {};

// ---- What can be done with runes, each with the signal that tells of its success

class SellRuneSignal : public Signal<Ref<Rune>, int> {};
class OnSellRuneSuccessSignal : public Signal<> {};

class CombineRuneSignal : public Signal<RuneType, RuneRarity, int> {};  // how many to make from this kind
class OnCombineRuneSuccessSignal : public Signal<> {};

class DisassembleRuneSignal : public Signal<RuneType, RuneRarity, int> {};  // how many to break
class OnDisassembleRuneSuccessSignal : public Signal<> {};

class EquipRuneToSlotSignal : public Signal<Ref<EquipmentCollectData>, Ref<Rune>> {};
class OnEquipRuneSuccessSignal : public Signal<> {};

class UnequipRuneSignal : public Signal<Ref<EquipmentCollectData>, int> {};
class OnUnEquipRuneSuccessSignal : public Signal<> {};

// ---- Reforging: a copy is rolled, both are shown, and the player takes it or keeps what he has

class ReforgeEquipmentWithRuneSignal : public Signal<Ref<EquipmentCollectData>, Ref<Rune>> {};
class OnReforgeEquipmentWithRuneSuccessSignal : public Signal<> {};

struct ShowReforgeResultConfirmParameter {
    Ref<EquipmentCollectData> originalEquipment;
    Ref<EquipmentCollectData> reforgedEquipment;  // not yet in the bag
    ReforgeType reforgeType = ReforgeType::Undefined;
    bool enableKeep = false;
    Callback<> onChosen;
};
class ShowReforgeResultConfirmPopupSignal : public Signal<ShowReforgeResultConfirmParameter> {};

struct ReforgeConfirmTakeNewEquipmentParameter {
    Ref<EquipmentCollectData> originalEquipment;
    Ref<EquipmentCollectData> reforgedEquipment;
    ReforgeType reforgeType = ReforgeType::Undefined;
};
class ReforgeConfirmTakeNewEquipmentSignal : public Signal<ReforgeConfirmTakeNewEquipmentParameter> {};
class OnReforgeResultConfirmedSignal : public Signal<> {};

}
