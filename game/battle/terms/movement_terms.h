#pragma once
#include "engine/core/describe.h"

namespace battle {

// A facing is also the sign of horizontal velocities.
ENUM(Direction, Left = -1, Right = 1)
constexpr Direction Opposite(Direction direction) { return Direction(-int(direction)); }
constexpr int IntValue(Direction direction) { return int(direction); }
constexpr float Sign(Direction direction) { return float(int(direction)); }

// The right of a movement request to replace the current one.
ENUM(AccessLevel, InvalidAccess = 0, AIAccess, UserAccess, HighAccess, AdvanceAccess, GodAccess)

ENUM(MoveState, OnGround = 0, JumpFall, Dash)
ENUM(VelocityModifierType, None = -1, All, Run, Dash, Jump)

// How a model is made to face left, and whether it ever turns.
ENUM(FacingMode, Rotation = 0, Flip)
ENUM(FacingControl, Auto = 0, Force)

enum class CollisionFlags { None = 0, Sides = 1, Above = 2, Below = 4 };

}
