#pragma once
#include "engine/core/ref.h"

namespace shop {
using namespace engine;

// The dungeon that was just lost, until a bundle has offered itself. A service.
class BundlePackageOneProductNotifyManager : public Object {
public:
    void LoseOnDungeon(int dungeonId) { dungeonID = dungeonId; }
    void Clear() { dungeonID = -1; }
    int dungeonID = -1;  // -1: none
};

}
