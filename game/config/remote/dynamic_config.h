#pragma once
#include "engine/core/callback.h"
#include "game/config/remote/config_version.h"

// Whether the game may start, and with which tables: asks the server, and fetches newer tables from it. What it asks
// and tells is behind these interfaces; whatever fails, the game goes on with the tables that it has.
namespace config {

ENUM(ServerStatusValue, TRUE = 0, FALSE)  // available, or under maintenance
enum class MaintenancePopupAction { Quit, Retry };

struct ServerStatus : Object {
    virtual void Read(Callback<bool, ServerStatusValue> callback) = 0;  // false: it can't be told
};

struct MaintenancePopup : Object {
    virtual void Show(Callback<MaintenancePopupAction> callback) = 0;
};

struct UpdateGameClientPopup : Object {
    virtual void Show() = 0;
};

struct Game : Object {
    virtual void ContinueUsingLocalConfig() = 0;
    virtual void ReloadLocalConfigThenContinue() = 0;
    virtual void StopLoading() = 0;
    virtual void PauseLoading() = 0;
    virtual void Quit() = 0;
    virtual void ShowConfigDownloadingProgress(const ConfigVersion& version, const std::string& configName,
                                               int percent) = 0;
};

struct DownloadProgress {
    bool success = false;
    ConfigVersion version{"0"};
    std::string configName;
    int percent = 0;  // 100: all tables are there
};

struct RemoteConfig : Object {
    virtual void ReadConfigVersion(Callback<bool, ConfigVersion> callback) = 0;
    virtual void DownloadConfig(Callback<DownloadProgress> progress) = 0;
    virtual void SaveAllDownloadedConfigUnderVersion(const ConfigVersion& version) = 0;  // raises
};

class DynamicConfig : public Object {
public:
    DynamicConfig(Ref<ServerStatus> serverStatus, Ref<MaintenancePopup> maintenancePopup,
                  Ref<UpdateGameClientPopup> updateGameClientPopup, Ref<Game> game, Ref<RemoteConfig> remoteConfig,
                  ConfigVersion localConfigVersion);
    void Read();

private:
    void OnServerStatus(bool isRead, ServerStatusValue value);
    void OnMaintenanceAnswer(MaintenancePopupAction action);
    void OnRemoteVersion(bool isRead, ConfigVersion remote);
    void OnProgress(DownloadProgress progress);
    void OnVersionAfterDownload(bool isRead, ConfigVersion remote);
    void OrGoOn(FunctionRef<void()> step);
    bool ShouldUpdateGameClient(const ConfigVersion& remote) const;

    Ref<ServerStatus> serverStatus;
    Ref<MaintenancePopup> maintenancePopup;
    Ref<UpdateGameClientPopup> updateGameClientPopup;
    Ref<Game> game;
    Ref<RemoteConfig> remoteConfig;
    ConfigVersion localConfigVersion;
    std::optional<ConfigVersion> remoteConfigVersionBeforeDownloading;
};

}
