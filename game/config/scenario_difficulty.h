/*
 * Numbers the scenario difficulties from 0 for NORMAL to 3 for INSANE.
 */
#pragma once
#include "engine/describe.h"

namespace config {
using namespace engine;

ENUM(ScenarioDifficulty, NORMAL = 0, HARD, HELL, INSANE)

}
