#pragma once
#include "engine/core/signal.h"
#include "game/records/items/pet.h"

// The ways into the screens of pets.
namespace items {
class EquipmentCollectData;

class ShowPetListPopupSignal : public Signal<> {};
class UpdatePetListInventorySignal : public Signal<> {};

class ShowPetManagerPopupSignal : public Signal<Ref<PetCollectData>> {};
class ReShowPetManagerPopupSignal : public Signal<> {};  // with the pet that it showed last

// Sounds, counts and saves an item that a pet has been given other than by EquipEquipmentSignal.
class EquipEquipmentForPetSignal : public Signal<Ref<EquipmentCollectData>> {};

}
