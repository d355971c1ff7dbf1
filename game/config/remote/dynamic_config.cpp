/*
 * Runs the check at the start as a chain of callbacks: server status, remote version, download, a
 * second look at the version, then save and reload. Maintenance halts the chain at a popup, whose
 * retry begins it anew. A failed read or download leaves it through ContinueUsingLocalConfig. The
 * one thing noted between callbacks is the version seen before the download.
 */
#include "game/config/remote/dynamic_config.h"
#include "engine/core/log.h"

namespace config {

DynamicConfig::DynamicConfig(Ref<ServerStatus> serverStatus, Ref<MaintenancePopup> maintenancePopup,
                             Ref<UpdateGameClientPopup> updateGameClientPopup, Ref<Game> game,
                             Ref<RemoteConfig> remoteConfig, ConfigVersion localConfigVersion)
    : serverStatus(std::move(serverStatus)),
      maintenancePopup(std::move(maintenancePopup)),
      updateGameClientPopup(std::move(updateGameClientPopup)),
      game(std::move(game)),
      remoteConfig(std::move(remoteConfig)),
      localConfigVersion(std::move(localConfigVersion)) {}

void DynamicConfig::Read() { serverStatus->Read({this, &DynamicConfig::OnServerStatus}); }

void DynamicConfig::OnServerStatus(bool isRead, ServerStatusValue value) {
    if (!isRead) return game->ContinueUsingLocalConfig();
    if (value == ServerStatusValue::TRUE)
        return remoteConfig->ReadConfigVersion({this, &DynamicConfig::OnRemoteVersion});
    game->PauseLoading();
    maintenancePopup->Show({this, &DynamicConfig::OnMaintenanceAnswer});
}

void DynamicConfig::OnMaintenanceAnswer(MaintenancePopupAction action) {
    if (action == MaintenancePopupAction::Retry) Read();
    else game->Quit();
}

// Versions that can't be compared, or tables that can't be saved, must not keep the player waiting.
void DynamicConfig::OrGoOn(FunctionRef<void()> step) {
    // Catches only what the step throws before it returns. Callbacks that come later run outside
    // this try, so each one that compares versions wraps its own body.
    try {
        step();
    } catch (const std::exception& error) {
        LogError("the check of the tables: {}", ErrorText(error));
        game->ContinueUsingLocalConfig();
    }
}

bool DynamicConfig::ShouldUpdateGameClient(const ConfigVersion& remote) const {
    if (localConfigVersion.Length() < 4) Raise(ErrorKind::InvalidOperation, "Config version length is less than 4");
    Log("{} {}", remote.Split().at(1), localConfigVersion.Split()[1]);
    return localConfigVersion.Split()[1] < remote.Split()[1];
}

void DynamicConfig::OnRemoteVersion(bool isRead, ConfigVersion remote) {
    OrGoOn([&] {
        // A newer remote version of another length raises in the comparison, and OrGoOn then keeps
        // the local tables.
        if (!isRead || localConfigVersion.GreaterThanOrEqualTo(remote)) return game->ContinueUsingLocalConfig();
        if (ShouldUpdateGameClient(remote)) {
            game->StopLoading();
            return updateGameClientPopup->Show();
        }
        // Noted before the request, so that it is there whenever the last progress arrives.
        remoteConfigVersionBeforeDownloading = remote;
        remoteConfig->DownloadConfig({this, &DynamicConfig::OnProgress});
    });
}

void DynamicConfig::OnProgress(DownloadProgress progress) {
    if (!progress.success) return game->ContinueUsingLocalConfig();
    if (progress.percent >= 100) return remoteConfig->ReadConfigVersion({this, &DynamicConfig::OnVersionAfterDownload});
    game->ShowConfigDownloadingProgress(progress.version, progress.configName, progress.percent);
}

void DynamicConfig::OnVersionAfterDownload(bool isRead, ConfigVersion remote) {
    OrGoOn([&] {
        // If the version changed during the download, the tables may be a mix of two sets, so they
        // are not saved.
        if (!isRead || !remote.EqualTo(*remoteConfigVersionBeforeDownloading)) return game->ContinueUsingLocalConfig();
        // Raises when saving fails, which keeps the reload from being reached.
        remoteConfig->SaveAllDownloadedConfigUnderVersion(remote);
        game->ReloadLocalConfigThenContinue();
    });
}

}
