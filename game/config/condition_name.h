#pragma once
#include "engine/core/describe.h"

namespace config {

// What must hold for a skill to be cast.
ENUM(ConditionName, OnGround = 0)

}
