#pragma once
#include "engine/core/signal.h"
#include "game/app/of_hero.h"
#include "game/records/event_data.h"

// What a player has done. The feature in which he does it sends the signal, and a feature that counts it listens.
namespace live {
using namespace engine;

class OnAdventureWonSignal : public Signal<int> {};  // the dungeon, once the hero has his rewards
// A dungeon or a floor of the tower, won or lost: which of them, and how many monsters fell.
class OnRunEndedSignal : public Signal<QuestType, int> {};

// What the last adventures have left to notices and lessons.
class AdventureMarks : public Object {
public:
    bool enableNoticeAskForRate = false;  // after a victory, until asked
    bool enableNoticeAskForSave = false;
    bool hasLoseInDungeon = false;
};
inline const Ref<AdventureMarks>& Adventures() { return app::OfPlay<AdventureMarks>(); }

class UpdateFirstAnniversaryQuestProgressSignal : public Signal<QuestType, int> {};  // with how much

}
