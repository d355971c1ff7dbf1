#pragma once
#include "game/battle/skills/core/projectile.h"

// Where the sparks of a hit appear: one point for each target. One without a body is logged and left out.
namespace battle {

std::vector<Vector3> ImpactPositions(const Ref<Projectile>& projectile, const Characters& hitTargets);  // half way
std::vector<Vector3> ImpactPosition2(const Ref<Projectile>& projectile, const Characters& hitTargets);  // on its edge

}
