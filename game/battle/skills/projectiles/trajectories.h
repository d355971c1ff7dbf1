#pragma once
#include "game/battle/skills/core/projectile.h"

// Motions that a projectile makes on top of its own. Frames can name the first three; skills make the others.
namespace battle {

class AbsGravityControl;
struct BallTrajectoryConfig;
struct CannonTrajectoryConfig;
struct JumpTrajectoryConfig;

// An arc like a fighter's jump, with a hover at its top. Without a time to rise or to fall it is flat.
class JumpTrajectory : public Projectile::Trajectory {
public:
    JumpTrajectory(const JumpTrajectoryConfig& config, Direction direction);
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

private:
    Ref<AbsGravityControl> gravityControl;
    Vector3 velocity;
};

// A throw. A positive gravity pulls down.
class CannonTrajectory : public Projectile::Trajectory {
public:
    CannonTrajectory(const CannonTrajectoryConfig& config, Direction direction);
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

    Vector2 initialVelocity;  // the current one, once it flies

private:
    float gravity;
};

// A throw that bounces, and loses more with each bounce.
class BallTrajectory : public CannonTrajectory {
public:
    BallTrajectory(const BallTrajectoryConfig& config, Direction direction, float groundY);
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

private:
    Vector2 velocityDecayConstant;
    float delayGroundCollision, groundY;
    float elapsed = 0;
    int bouncingCount = 0;
};

// Angles are degrees, speeds are for a second.
struct CircularTrajectoryConfig {
    RECORD(CircularTrajectoryConfig)
    FIELD(float, startAngle) = 0;
    FIELD(float, radius) = 0;
    FIELD(float, circularSpeed) = 0;
    FIELD(Vector2, offset);
    FIELD(float, delay) = 0;
};

struct SpiralTrajectoryConfig {
    RECORD(SpiralTrajectoryConfig)
    FIELD(float, initialAngle) = 0;
    FIELD(float, initialRadius) = 0;
    FIELD(float, circularSpeed) = 0;
    FIELD(float, radiusSpeed) = 0;
    FIELD(float, delay) = 0;  // of the turning; it widens from the start
    FIELD(Vector2, offset);
};

// Round a centre that its skill moves. The projectile's own velocity counts for nothing.
class SpiralTrajectory : public Projectile::Trajectory {
public:
    explicit SpiralTrajectory(const SpiralTrajectoryConfig& config);
    void UpdateCenterPos(Vector2 to) { centerPos = to; }
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

private:
    SpiralTrajectoryConfig config;
    Vector2 centerPos;
    float angle, radius, delay;
};

class CircularTrajectory : public SpiralTrajectory {
public:
    explicit CircularTrajectory(const CircularTrajectoryConfig& config);
};

// Pinned to a point: the one given, or where its first step finds it.
class StandstillTrajectory : public Projectile::Trajectory {
public:
    explicit StandstillTrajectory(std::optional<Vector3> position = {}) : position(position) {}
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

private:
    std::optional<Vector3> position;
};

}
