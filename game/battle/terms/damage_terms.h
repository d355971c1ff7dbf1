#pragma once
#include "engine/core/describe.h"

namespace battle {

ENUM(DamageType, Physical = 0, Magical, Pure)
ENUM(DamageSource, BasicAttack = 0, Skill)
ENUM(ImmuneType, Magical = 0, Physical, Pure)
ENUM(DeathReason, Undefined = 0, Normally, InstantKill)
ENUM(FlashType, Damage_Physical = 0, Damage_Magical, Damage_Pure, Spawn, Immune)

constexpr int IntValue(DamageType type) { return int(type); }

}
