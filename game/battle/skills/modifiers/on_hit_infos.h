#pragma once
#include "engine/core/math.h"

namespace battle {
using namespace engine;

class DamageInfo;
class ModifierConfig;
class ModifierStatsAdjustment;
class Projectile;
enum class DamageType : int;

// What the skill that hits adds to the authored values. The functions are asked only by the kinds that need them.
struct OnHitSource {
    const ModifierStatsAdjustment& adjustment;
    DamageType damageType;
    std::function<std::string()> shackleVfxPath;
    std::function<std::vector<Vector3>()> projectilePath;
    std::function<Ref<Projectile>()> casterProjectile;  // may answer none
};

// Puts the info that an authored on-hit effect describes on a hit. Entries with another trigger add nothing.
void AddOnHitInfo(const ModifierConfig& config, const OnHitSource& source, DamageInfo& damageInfo);

}
