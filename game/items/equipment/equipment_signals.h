#pragma once
#include "engine/core/signal.h"
#include "game/items/equipment/item_logic.h"

// What the player may ask of the current hero's equipment and pets, each with the signal that tells of its success.
namespace items {

// A refusal shows a tooltip.
class EnhanceEquipmentSignal : public Signal<Ref<IItem>> {};
class OnEnhanceEquipmentSuccessSignal : public Signal<Ref<IItem>> {};

class EquipEquipmentSignal : public Signal<Ref<AbsEquipItemLogic>> {};
class OnEquipEquipmentSuccessSignal : public Signal<Ref<IItem>> {};
class UnEquipEquipmentSignal : public Signal<Ref<AbsUnEquipItemLogic>> {};
class OnUnequipEquipmentSuccessSignal : public Signal<Ref<IItem>> {};
class AutoEquipEquipmentSignal : public Signal<Ref<IAutoEquipEquipmentParameter>> {};
class OnAutoEquipEquipmentSuccessSignal : public Signal<> {};
class UnequipAllEquipmentSignal : public Signal<Ref<IUnequipAllEquipmentParameter>> {};
class OnUnequipAllEquipmentSuccessSignal : public Signal<> {};

class LockEquipmentSignal : public Signal<Ref<IItem>> {};
class OnLockEquipmentSuccessSignal : public Signal<Ref<IItem>> {};
class UnlockEquipmentSignal : public Signal<Ref<IItem>> {};
class OnUnlockEquipmentSuccessSignal : public Signal<Ref<IItem>> {};

// The screens see to it that nothing worn or locked is offered.
class SellOneEquipmentSignal : public Signal<Ref<IItem>> {};
class OnSellOneEquipmentSuccessSignal : public Signal<> {};
class SellAllEquipmentSignal : public Signal<std::vector<Ref<IItem>>> {};
class OnSellAllEquipmentSuccessSignal : public Signal<> {};

// Makes room for more items: by so many levels, for crystals.
class ExpandInventorySignal : public Signal<int> {};
class OnExpandInventorySuccessSignal : public Signal<> {};

// Whether a type shows on the hero. Neither saves.
class EnableEquipmentVisualSignal : public Signal<EquipmentType> {};
class OnEnableEquipmentVisualSignal : public Signal<EquipmentType> {};
class DisableEquipmentVisualSignal : public Signal<EquipmentType> {};
class OnDisableEquipmentVisualSignal : public Signal<EquipmentType> {};

}
