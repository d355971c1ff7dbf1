#pragma once
#include "engine/core/signal.h"
#include "game/records/items/item_types.h"

namespace config {
class MasteryInfo;
}

namespace lobby {
using namespace engine;

class ShowMasteryPopupSignal : public Signal<> {};

// Choosing a mastery, and runes for it
class SelectMasteryToTrainSignal : public Signal<Ref<config::MasteryInfo>> {};
class HideTrainMasteryContainerSignal : public Signal<> {};
class AddMaterialToTrainMasterySignal : public Signal<items::RuneType, items::RuneRarity> {};
class OnAddMaterialToTrainMasterySignal : public Signal<> {};
class RemoveMaterialToTrainMasterySignal : public Signal<items::RuneType, items::RuneRarity> {};
class OnRemoveMaterialToTrainMasterySignal : public Signal<> {};

// Training with the runes that are put aside
class TrainMasterySignal : public Signal<Ref<config::MasteryInfo>> {};
class OnTrainMasterySuccessSignal : public Signal<> {};
class ShowTrainMasterySuccessPopupSignal : public Signal<Ref<config::MasteryInfo>, float> {};  // with its progress

class TrainAllMasterySignal : public Signal<Ref<config::MasteryInfo>> {};  // has no effect
class OnTrainAllMasterySuccessSignal : public Signal<> {};

}
