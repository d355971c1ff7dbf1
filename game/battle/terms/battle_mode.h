#pragma once
#include "engine/core/describe.h"

namespace battle {

ENUM(BattleMode, Adventure = 0, BloodyTower, CostumeTest, Arena, RaidBoss, DailyChallenge, AI_Mode)

}
