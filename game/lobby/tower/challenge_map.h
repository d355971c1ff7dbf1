#pragma once
#include "game/config/remote/remote_settings.h"
#include "game/doors/feature_buttons.h"
#include "game/records/feature_unlocked.h"

namespace battle {
enum class EffectPathIndex : int;
}

namespace lobby {

// A mode's place on the challenge map. Its feature opens it; a setting says whether the lock names a level or a
// dungeon.
class ChallengeMapButton : public MainSceneButton {
    RECORD(ChallengeMapButton, MainSceneButton)
    FIELD(bool, disableFx) = false;

    using Mode = config::ChallengeMapMode;
    void Check() override;

protected:
    ChallengeMapButton(Mode mode, app::FeatureName feature) : mode(mode), feature(feature) {}
    virtual battle::EffectPathIndex EffectIndex();
    bool IsUnlock() override;
    LockType GetLockType() override;
    int LevelRequireUnlock() override;
    std::string MapRequireUnlock() override;
    std::string WhatAwaits() override;
    void OnCreate() override;

private:
    Mode mode;
    app::FeatureName feature;
    Ref<GameObject> fx;
};

// The button of a mode with seasons. While none is running it counts down to the next.
class ChallengeMapSeasonButton : public ChallengeMapButton {
    RECORD(ChallengeMapSeasonButton, ChallengeMapButton)
    FIELD(Ref<GameObject>, wgUnderProcess);
    FIELD(Ref<Label>, lb_time);
    FIELD(float, Delay) = 1;

protected:
    using ChallengeMapButton::ChallengeMapButton;
    struct SeasonClock {
        std::int64_t now, start;  // in the server's milliseconds
    };
    virtual std::optional<SeasonClock> Clock() = 0;  // none until the server has told its time
    void OnEnable() override;
    void OnFrame() override;

private:
    float time = 0;
    bool isUnlock = false;
};

}
