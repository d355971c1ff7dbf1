/*
 * Brings the saves of the account, on the device and in the cloud, into states that a player would
 * reach only by long play, a second device or damaged files. For the device's files, the save
 * service is first cut off from its target, and then each file is deleted or overwritten. For the
 * cloud, the account is saved under another hero's name, which is taken back at once. The
 * remaining commands prepare the question whether to save and show the notice of saving.
 */
#include "engine/io/files.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/doors/deeds.h"
#include "game/lobby/account/ask_for_save_popup.h"
#include "game/player_data/cloud/cloud_data_controller.h"
#include "game/player_data/save_controller.h"
#include "game/records/user_data.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using player_data::SaveAndLoadDataController;

// Nothing writes them again before the game ends.
void LoseSaves(engine::FunctionRef<void(const std::string&)> lose) {
    app::Service::Get<SaveAndLoadDataController>()->SetTarget(nullptr);
    // The backups have to go along with the save itself, or the next start could fall back on one
    // of them.
    for (auto& path : {SaveAndLoadDataController::FilePath2(), SaveAndLoadDataController::BackupPath(0),
                       SaveAndLoadDataController::BackupPath(1)})
        lose(path);
}

const ScriptCommand won("won_after MINUTES", "as if the hero, played for so long, had just won a dungeon of the map",
                        [](const Words& words) {
                            live::Adventures()->enableNoticeAskForSave = true;
                            // The clock counts seconds, so the minutes are multiplied: won_after 5
                            // puts the start 300 seconds back. The flag above is needed as well,
                            // since it stands for the victory.
                            app::Session()->timeStartPlayCurrentCharacter =
                                app::TimeUtils::CurrentTimeInSecond() - 60 * words.Whole(0);
                        });

const ScriptCommand saving("saving_notice", "for three seconds", [](const Words&) {
    using namespace ui_services;
    auto notice = Utils::AddChild("GUIPrefabs/Popups/AutoSaveNotifyPopup",
                                  Utils::PopupsRoot(Utils::GetCamera(PopupCamera::UI_3)));
    notice->Get<lobby::AutoSaveNotifyPopup>()->Show();
});

const ScriptCommand elsewhere("saved_elsewhere NAME",
                              "his other device, where the hero has this name, saves to the account",
                              [](const Words& words) {
                                  auto cloud = player_data::Cloud();
                                  auto account = app::Service::Get<player_data::UserData>();
                                  auto& name = account->GetCurrentCharacterData()->displayName;
                                  // The name is a reference into the account, so the exchange
                                  // changes what SaveToCloud is given. This relies on the account
                                  // being read during that call, as the old name returns right
                                  // after it.
                                  const auto here = std::exchange(name, words[0]);
                                  cloud->SaveToCloud({.id = account->fireBaseUserId}, account, {});
                                  name = here;
                              });

const ScriptCommand loseSaves("lose_saves", "the device's own; the service inside the game keeps its copies",
                              [](const Words&) { LoseSaves(&engine::files::Delete); });

const ScriptCommand spoilSaves("spoil_saves", "likewise, but the files stay and can't be read", [](const Words&) {
    // The function is used only while LoseSaves runs, so a temporary one will do.
    LoseSaves([](const std::string& path) { engine::files::Write(path, "spoilt"); });
});

}
}
