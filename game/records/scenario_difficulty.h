/*
 * Numbers the scenario difficulties from 0, NORMAL, to 3, INSANE.
 */
#pragma once
#include "engine/core/describe.h"

namespace config {
using namespace engine;

ENUM(ScenarioDifficulty, NORMAL = 0, HARD, HELL, INSANE)

}
