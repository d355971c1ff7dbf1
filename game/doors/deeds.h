#pragma once
#include "engine/core/signal.h"
#include "game/records/event_data.h"

// What a player has done. Whoever does it sends the signal, and a feature that counts it listens.
namespace live {
using namespace engine;

class OnAdventureWonSignal : public Signal<int> {};         // the dungeon, once the hero has his rewards
class OnRunEndedSignal : public Signal<QuestType, int> {};  // won or lost: what was played, and how many monsters fell

class UpdateFirstAnniversaryQuestProgressSignal : public Signal<QuestType, int> {};  // with how much

}
