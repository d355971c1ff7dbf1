/*
 * Declares the signals by which the crafting screens, popups and commands reach each other, with
 * the structs they carry. A request such as CraftItemSignal brings its data along, while a notice
 * such as OnSelectSalvageItemSignal brings none, so its listeners read the new state themselves,
 * for example from CraftChoice().
 */
#pragma once
#include "engine/core/signal.h"
#include "game/records/items/crafting_data.h"

namespace items {

class CraftableItem;
class CraftingMaterial;

ENUM(CraftingTabType, CraftWeapon = 0, CraftArmor, CraftReforgeRune, Salvage, CraftAncient, CraftEquipment,
     CraftAccessory)

// ---- Screens

class ShowCraftingPopupSignal : public Signal<CraftingTabType> {};
class ShowCraftableItemFilterPopupSignal : public Signal<> {};
class ShowCraftingMaterialManagerPopupSignal : public Signal<Ref<CraftingMaterial>> {};
class ShowCraftingMaterialInfoPopupSignal : public Signal<Ref<CraftingMaterial>> {};
class ShowSellMaterialPopupSignal : public Signal<Ref<CraftingMaterial>> {};

struct CraftItemSuccessParams {
    Ref<ICollectData> collectData;
    Callback<> callback;  // when the player has seen it
};
class ShowCraftItemSuccessPopupSignal : public Signal<CraftItemSuccessParams> {};

// ---- Crafting. The screens see to it that the powder suffices, and decide when a craft may be received.

class ClaimCraftInitRewardsSignal : public Signal<CraftFeature> {};

struct CraftItemParameter {
    Ref<CraftableItem> item;
};
class CraftItemSignal : public Signal<CraftItemParameter> {};
class OnUpdateCraftingDataSignal : public Signal<> {};

struct ReceiveCraftItemParams {
    CraftItemProgress Progress;
    Callback<> callback;  // handed on to the popup
};
class ReceiveCraftItemSignal : public Signal<ReceiveCraftItemParams> {};
class OnCraftItemSuccessSignal : public Signal<> {};

// ---- Salvage and powder

struct SelectItemToSalvageParameter {
    Ref<IItem> item;
    // False takes the item out of the pile again, as a tap on its card does; leaving the field out
    // adds it.
    bool isAdd = true;
};
class SelectItemToSalvageSignal : public Signal<SelectItemToSalvageParameter> {};
class OnSelectSalvageItemSignal : public Signal<> {};

struct ExtractItemToMaterialParameter {
    // The payload has its own copy of the references, so it stays whole if the pile is cleared
    // while the signal is handled.
    std::vector<Ref<IItem>> Items;
};
class ExtractItemToMaterialSignal : public Signal<ExtractItemToMaterialParameter> {};
class OnSalvageItemSuccessSignal : public Signal<> {};

// The int is how many units of the stack to sell.
class SellMaterialSignal : public Signal<Ref<CraftingMaterial>, int> {};
class OnSellMaterialSuccessSignal : public Signal<> {};

}
