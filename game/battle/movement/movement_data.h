#pragma once
#include "engine/scene/tween.h"
#include "game/battle/terms/movement_terms.h"
#include <optional>

namespace battle {
using namespace engine;

struct RunData {
    float runSpeed = 0;  // units a second
};

// A jump by its shape. It rises and falls under two different gravities.
struct JumpData {
    float jumpHeight = 1;
    float jumpDurationReachMaxHeight = 1;  // from take-off to the apex
    float jumpDistance = 1;                // of the whole jump
    float jumpDurationLandGround = 1;      // from the apex to the landing

    JumpData& SetData(float height, float durationReachMaxHeight, float durationLandGround, float distance);
    float GetGravityJump() const;
    float GetGravityFallGround() const;
    float GetVelocityVerticalInitial() const;
    float GetVelocityHorizontalInitial() const;
    std::string ToString() const;
};

// Without a curve a dash starts at twice its mean speed and slows evenly to a stop.
struct DashData {
    float dashDistance = 0;
    float dashDuration = 0;
    float blendTime = 0;  // after this long gravity is back and no dash jump is left; 0 or less: never
    bool backward = false;
    std::optional<Curve> curve = {};  // share of `maxSpeed` over the dash's progress
    float maxSpeed = 0;
};

// How fast a slide of this length and duration goes when so much of it, from 0 to 1, is over.
float EaseOutSpeed(float distance, float duration, float progress);

// On a model: how it walks.
class SimpleMovementConfigData : public Component {
    RECORD(SimpleMovementConfigData, Component)
    FIELD(float, moveSpeed) = 4;
    FIELD(float, maxMoveSpeed) = -1;
    float MaxMoveSpeed() const { return maxMoveSpeed > 0 ? maxMoveSpeed : moveSpeed; }
};

// On a model that also jumps and dashes.
class MovementConfigData : public SimpleMovementConfigData {
    RECORD(MovementConfigData, SimpleMovementConfigData)
    FIELD(float, jumpHeight) = 2.5f;
    FIELD(float, jumpDurationMaxHeight) = 0.35f;
    FIELD(float, jumpDurationLandGround) = 0.28f;
    FIELD(float, jumpDistance) = 4;
    FIELD(float, jumpXSpeed) = 4;
    FIELD(float, dashJumpHeight) = 3;
    FIELD(float, dashJumpDurationMaxHeight) = 0.38f;
    FIELD(float, dashJumpDurationLandGround) = 0.31f;
    FIELD(float, dashJumpDistance) = 6;
    FIELD(float, dashDistance) = 4;
    FIELD(float, dashDuration) = 0.5f;
    FIELD(float, dashBlendTime) = 0.35f;
};

// On the ground of a dungeon, if it is slippery: the hero slides on after a run or a dash.
class MovementInfluenceByEnvironmentConfig : public Component {
    RECORD(MovementInfluenceByEnvironmentConfig, Component)
    FIELD(bool, enableInfluence) = false;
    FIELD(float, influenceDuration) = 0.3f;
    FIELD(float, influenceDistance) = 0.7f;
    float GetStartSpeed() const { return EaseOutSpeed(influenceDistance, influenceDuration, 1); }
};

}
