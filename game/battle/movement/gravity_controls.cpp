/*
 * Bends a jump's vertical velocity, holding it at zero for a while once it stops rising.
 */
#include "game/battle/movement/gravity_controls.h"

namespace battle {

float JumpGravityControl::CalculateVelocityVertical(float velocity, float deltaTime) {
    if (velocity <= 0) elapsedTime += deltaTime;
    // A `floatingDuration` of 0 skips the hang.
    if (elapsedTime > 0 && elapsedTime < floatingDuration) return 0;
    return velocity + (velocity > 0 ? gravityBefore : gravityAfter) * deltaTime;
}

}
