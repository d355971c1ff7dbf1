/*
 * Declares the crafting tabs and the signals around them, two of which carry what to show: a tab
 * or a material.
 */
#pragma once
#include "engine/core/describe.h"
#include "engine/core/signal.h"

namespace items {
using namespace engine;

class CraftingMaterial;

// Values count up from 0 to 6, so a tab inserted in the middle renumbers those behind it.
ENUM(CraftingTabType, CraftWeapon = 0, CraftArmor, CraftReforgeRune, Salvage, CraftAncient, CraftEquipment,
     CraftAccessory)

// TODO(items): the commands of these two
class ShowCraftingPopupSignal : public Signal<CraftingTabType> {};
class ShowCraftingMaterialManagerPopupSignal : public Signal<Ref<CraftingMaterial>> {};

class OnSalvageItemSuccessSignal : public Signal<> {};

}
