#pragma once
#include "game/app/of_hero.h"

namespace lobby {
using namespace engine;

// Where the hero was last on each road, or -1: there the maps open.
class LastPlaces : public Object {
public:
    int lastAdventureDungeonId = -1;
    int lastBloodyDungeonId = -1;
    int lastRaidDungeonId = -1;
    int newFloorUnlock = 0;  // by the last victory in the tower, until it was shown
};
inline const Ref<LastPlaces>& Places() { return app::OfPlay<LastPlaces>(); }

}
