#pragma once

// The timing of a move, in seconds since it began.
namespace battle {

// Its three phases: winding up, striking, recovering.
struct AnimationFrame {
    float startupDuration = 0, activeDuration = 0, recoveryDuration = 0;

    float ActiveFrameStart() const { return startupDuration; }
    float RecoveryFrameStart() const { return startupDuration + activeDuration; }
    float Duration() const { return RecoveryFrameStart() + recoveryDuration; }
    bool IsInStartup(float time) const { return time <= ActiveFrameStart(); }
    bool IsInActive(float time) const { return time > ActiveFrameStart() && time <= RecoveryFrameStart(); }
    bool IsInRecovery(float time) const { return time > RecoveryFrameStart() && time <= Duration(); }
};

// While it can't be broken off.
struct IgnoreInputWindow {
    float start = 0, end = 0;
    bool IsIgnore(float time) const { return start <= time && time <= end; }
};

// While the next blow can be asked for.
struct AcceptInputWindow {
    float start = 0, end = 0;
    bool IsAccept(float time) const { return start <= time && time < end; }
};

}
