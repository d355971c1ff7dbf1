#pragma once
#include "engine/core/signal.h"

namespace dungeon {
using namespace engine;

// The last step of every set-up: lifts the loading screen, starts the stages and has the opening effect played, after
// which OnDungeonStartSignal tells that play begins.
class BaseFinishSetupDungeonCmd : public Command {
public:
    void Execute() final;

protected:
    virtual bool DestroyLoadingScreen() { return true; }
    virtual bool EnableDungeonUpdate() { return true; }
    virtual void PlayBgm() = 0;
    virtual void PlayAmbience() {}
    virtual void OnExecute() {}
};

class AdventureModeFinishSetupDungeonCmd : public BaseFinishSetupDungeonCmd {
protected:
    void PlayBgm() override;
    void PlayAmbience() override;
    void OnExecute() override;
};

}
