#pragma once
#include "game/config/remote/dynamic_config.h"
#include "engine/core/signal.h"
#include "game/start/title_scene.h"

namespace start {

// Chooses the tables: those on the disk where they are newer than the shipped ones, and then whatever the folder at
// "configFolderUrl" publishes: each table as NAME.txt, with VersionConstant.txt as the first that is read. The game
// ships without that address, so the title goes on at once.
class CheckRemoteConfigVersionCommand : public Command {
public:
    static inline float versionTimeLimit = 5;  // seconds that the published version may take

    void Execute() override;

    // For its collaborators
    void ReloadConfigManager();  // from the disk, or from the shipped tables again
    void Finish();

private:
    config::ConfigVersion TakeNewerFromDisk(config::ConfigVersion local);
    Inject<FinishCheckConfigSignal> finish;
    Inject<InjectionBinder> binder;
};

}
