#pragma once
#include "game/dungeon/setup/setup_steps.h"

// The steps that a daily challenge adds to the set-up of its run, in their order.
namespace live {
using namespace engine;

// Makes a stage of each round's drawn sample, in place of those of the field's own layout. A round whose sample is
// missing is played as that layout's first stage.
class InitDailyChallengeBattleEnvironmentCmd : public dungeon::LoadingStep {
    void Begin() override;
    void OnLoaded() override;
};

// After the battle's systems: those that run between two rounds.
class InitDailyChallengeBattleSystemCmd : public Command {
    void Execute() override;
};

// Gates that open don't draw its eye.
class InitDailyChallengeBattleCameraCmd : public dungeon::InitBattleCameraCmd {
    Ref<battle::CameraComponent> MakeCamera() override;
};

// After the stages: what a round pays, and its report.
class InitDailyChallengeRewardSystemCmd : public Command {
    void Execute() override;
};
class InitDailyChallengeMetricCmd : public Command {
    void Execute() override;
};

}
