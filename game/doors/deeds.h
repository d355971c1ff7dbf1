#pragma once
#include "engine/core/signal.h"
#include "game/records/event_data.h"

// What a player has done. The feature in which he does it sends the signal, and a feature that counts it listens.
namespace live {
using namespace engine;

class OnAdventureWonSignal : public Signal<int> {};  // the dungeon, once the hero has his rewards
// A dungeon or a floor of the tower, won or lost: which of them, and how many monsters fell.
class OnRunEndedSignal : public Signal<QuestType, int> {};

class UpdateFirstAnniversaryQuestProgressSignal : public Signal<QuestType, int> {};  // with how much

}
