#pragma once
#include "engine/core/ref.h"

namespace shop {
using namespace engine;

// The dungeon that the hero has just lost, until a bundle has offered itself (app::OfHero).
class BundlePackageOneProductNotifyManager : public Object {
public:
    void LoseOnDungeon(int dungeonId) { dungeonID = dungeonId; }
    void Clear() { dungeonID = -1; }
    int dungeonID = -1;  // -1: none
};

}
