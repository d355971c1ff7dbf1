#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

class Entity;

// Gives a fighter the figure of another class, where his own stands.
class SwapModelLogic {
public:
    SwapModelLogic(Ref<Entity> entity, int groupId, int subId);
    Ref<GameObject> Act() const;  // his model afterwards; a missing figure is logged and leaves him as he is

private:
    Ref<Entity> entity;
    int groupId, subId;
};

}
