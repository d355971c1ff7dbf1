/*
 * Derives a jump's gravities and starting velocities from its height, distance and durations, with
 * the formulas left to `BattleUtils`. Rise and fall have durations of their own, and so gravities
 * of their own.
 */
#include "game/battle/movement/movement_data.h"
#include "engine/core/text.h"
#include "game/battle/battle_utils.h"

namespace battle {

static Registered<SimpleMovementConfigData, MovementConfigData, MovementInfluenceByEnvironmentConfig> registered;

JumpData& JumpData::SetData(float height, float durationReachMaxHeight, float durationLandGround, float distance) {
    // The fields take the distance before the landing duration, the other way round from the
    // parameters.
    return *this = {height, durationReachMaxHeight, distance, durationLandGround};
}

float JumpData::GetGravityJump() const { return BattleUtils::GetJumpGravity(jumpHeight, jumpDurationReachMaxHeight); }

float JumpData::GetGravityFallGround() const { return BattleUtils::GetJumpGravity(jumpHeight, jumpDurationLandGround); }

float JumpData::GetVelocityVerticalInitial() const {
    return BattleUtils::GetJumpVelocityVertical(GetGravityJump(), jumpDurationReachMaxHeight);
}

float JumpData::GetVelocityHorizontalInitial() const {
    float untilApex = BattleUtils::CalculateJumpDistanceFromStartUntilFall(jumpDistance, jumpDurationReachMaxHeight,
                                                                           jumpDurationLandGround);
    // Only the part of the distance covered up to the apex counts here, over the time of the rise.
    return BattleUtils::GetVelocityHorizontal(untilApex, jumpDurationReachMaxHeight);
}

std::string JumpData::ToString() const {
    return Format("height {0} duration reach max {1} distance {2} duration land ground {3}", jumpHeight,
                  jumpDurationReachMaxHeight, jumpDistance, jumpDurationLandGround);
}

// Falls evenly to 0 and averages distance / duration, so the whole distance is covered: 6 in 2
// seconds starts at 6, is 3 halfway and ends at 0. The duration must not be 0.
float EaseOutSpeed(float distance, float duration, float progress) { return 2 * distance * (1 - progress) / duration; }

}
