#include "engine/io/files.h"
#include "game/app/service.h"
#include "game/player_data/save_controller.h"
#include "game/records/user_data.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using player_data::SaveAndLoadDataController;

// Nothing writes them again before the game ends.
void LoseSaves(const Words&) {
    app::Service::Get<SaveAndLoadDataController>()->SetTarget(nullptr);
    for (auto& path : {SaveAndLoadDataController::FilePath2(), SaveAndLoadDataController::BackupPath(0),
                       SaveAndLoadDataController::BackupPath(1)})
        engine::files::Delete(path);
}

const ScriptCommand loseSaves("lose_saves", "the device's own; the service inside the game keeps its copies",
                              LoseSaves);

}
}
