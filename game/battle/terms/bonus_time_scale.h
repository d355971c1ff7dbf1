#pragma once

namespace battle {

// How much faster than its base an attack's clip plays. The base speed counts plays a second, the bonus percent.
inline float BonusTimeScale(float baseAttackSpeed, float bonusAttackSpeed, float animationDuration,
                            float baseTimeScale) {
    return (bonusAttackSpeed / 100 + baseAttackSpeed) * animationDuration - baseTimeScale;
}

}
