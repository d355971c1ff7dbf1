/*
 * Changes the speed of a caster's animation for a stretch of a skill and then sets it back to
 * normal. The owner calls Update with the skill's elapsed time, and a state that only moves
 * forward makes each change happen once.
 */
#pragma once
#include "game/battle/skills/core/character.h"

namespace battle {

struct AnimationWindowInfo {
    RECORD(AnimationWindowInfo)
    FIELD(float, adjustAnimSpdFrom) = 0;
    FIELD(float, adjustAnimSpdTo) = 0;
    FIELD(float, animSpeed) = 1;
};

// Once in a cast, between two moments of the skill's clock, the caster's current clip runs at another speed.
class AnimationWindow {
public:
    static constexpr float originalAnimSpeed = 1;

    AnimationWindow(float from, float to, float speed) : from(from), to(to), speed(speed) {}
    explicit AnimationWindow(const AnimationWindowInfo& info)
        : AnimationWindow(info.adjustAnimSpdFrom, info.adjustAnimSpdTo, info.animSpeed) {}

    void Update(float elapsed, Character& caster) {
        if (state == State::Ready && elapsed >= from) {
            state = State::Processing;
            caster.AdjustCurrentAnimationSpeed(speed);
        }
        // Not an else: if one long update passes both moments, the speed is set and restored in
        // the same call.
        if (state == State::Processing && elapsed >= to) {
            state = State::Recovery;
            caster.AdjustCurrentAnimationSpeed(originalAnimSpeed);
        }
    }

private:
    enum class State { Ready, Processing, Recovery };

    float from, to, speed;
    State state = State::Ready;
};

}
