/*
 * Computes the extra motion of projectiles, one Update for each step. The jump, cannon and ball
 * add their movement to the position they are given, while the spiral, circle and standstill set a
 * place of their own and so override the projectile's velocity. They keep their speed, angle or
 * point between steps, so one instance can't be shared by two projectiles.
 */
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/battle/movement/gravity_controls.h"
#include "game/battle/movement/movement_data.h"
#include "game/battle/skills/data/sub_configs.h"

namespace battle {

JumpTrajectory::JumpTrajectory(const JumpTrajectoryConfig& config, Direction direction) {
    float rise = config.jumpDurationReachMaxHeight;
    float fall = config.jumpDurationLandGround;
    // Without both durations there is no gravity control and y stays 0. A distance of 6 with rise
    // 0 and fall 0.5 gives a horizontal speed of 12; with both at 0 the division is skipped and
    // the trajectory adds nothing.
    if (rise == 0 || fall == 0) {
        if (rise + fall != 0) velocity.x = config.jumpDistance / (rise + fall) * Sign(direction);
        return;
    }
    JumpData jump;
    jump.SetData(config.jumpHeight, rise, fall, config.jumpDistance);
    gravityControl =
        Make<JumpGravityControl>(jump.GetGravityJump(), jump.GetGravityFallGround(), config.floatingDuration);
    velocity = {jump.GetVelocityHorizontalInitial() * Sign(direction), jump.GetVelocityVerticalInitial()};
}

void JumpTrajectory::Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) {
    if (gravityControl) velocity.y = gravityControl->CalculateVelocityVertical(velocity.y, dt);
    projectile->SetPosition(currentPosition + velocity * dt);
}

// The direction is normalized, so its length doesn't matter: (3, 4) at speed 10 gives (6, 8).
CannonTrajectory::CannonTrajectory(const CannonTrajectoryConfig& config, Direction direction)
    : initialVelocity(config.direction.Normalized() * config.initialSpeed), gravity(-config.gravity) {
    initialVelocity.x *= Sign(direction);
}

void CannonTrajectory::Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) {
    // The move uses the speed from the start of the step, so the speed may change only afterwards.
    // With speed 5, gravity 10 and dt 0.1 the throw rises by 0.45 and goes on at 4.
    projectile->SetPosition(currentPosition +
                            Vector3(initialVelocity.x * dt, initialVelocity.y * dt + 0.5f * gravity * dt * dt));
    initialVelocity.y += gravity * dt;
}

BallTrajectory::BallTrajectory(const BallTrajectoryConfig& config, Direction direction, float groundY)
    : CannonTrajectory(config, direction),
      velocityDecayConstant(config.velocityDecayConstant),
      delayGroundCollision(config.delayGroundCollision),
      groundY(groundY) {}

void BallTrajectory::Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) {
    CannonTrajectory::Update(dt, projectile, currentPosition);
    elapsed += dt;
    float radius = projectile->GetCollider()->Radius();
    // Until the delay is over the ball passes through the ground. The position is the one just set
    // by the throw.
    if (elapsed < delayGroundCollision || projectile->Position().y - radius > groundY) return;

    ++bouncingCount;
    // The count grows and the speed is already reduced, so the losses pile up: with decay 0.1, a
    // horizontal 10 becomes about 9.05, then 7.41. The absolute value makes y point upwards.
    auto decayed = [&](float speed, float decay) { return float(std::exp(-double(decay) * bouncingCount) * speed); };
    initialVelocity = {decayed(initialVelocity.x, velocityDecayConstant.x),
                       decayed(std::abs(initialVelocity.y), velocityDecayConstant.y)};
    projectile->SetPosition({currentPosition.x, groundY + radius, currentPosition.z});
}

SpiralTrajectory::SpiralTrajectory(const SpiralTrajectoryConfig& config)
    : config(config), angle(config.initialAngle), radius(config.initialRadius), delay(config.delay) {}

void SpiralTrajectory::Update(float dt, const Ref<Projectile>& projectile, Vector3) {
    // The step that uses up the delay doesn't turn yet: with delay 0.25 and dt 0.1, turning starts
    // on the fourth step.
    if (delay > 0) delay -= dt;
    else angle += config.circularSpeed * dt;
    radius += config.radiusSpeed * dt;
    Vector2 place =
        centerPos + config.offset + Vector2{std::cos(angle * toRadians), std::sin(angle * toRadians)} * radius;
    projectile->SetPosition({place.x, place.y, projectile->Position().z});
}

// The values are matched by position, and delay comes before offset here, unlike in
// CircularTrajectoryConfig. The 0 is radiusSpeed, which keeps the radius constant.
CircularTrajectory::CircularTrajectory(const CircularTrajectoryConfig& config)
    : SpiralTrajectory({config.startAngle, config.radius, config.circularSpeed, 0, config.delay, config.offset}) {}

void StandstillTrajectory::Update(float, const Ref<Projectile>& projectile, Vector3) {
    if (!position) position = projectile->Position();
    projectile->SetPosition(*position);
}

}
