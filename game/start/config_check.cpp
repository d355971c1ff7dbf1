/*
 * Decides at the start of the game which configuration tables to use. Execute takes the tables on
 * the disk if they are newer than those loaded, then hands DynamicConfig a set of adapters: the
 * server's status and tables, two popups, and DefaultGame for the outcome. DefaultRemoteConfig
 * reads the published version, collects the tables in memory and writes them to the disk only when
 * asked to. The command is retained while this goes on, and DefaultGame calls Finish when loading
 * may continue.
 */
#include "game/start/config_check.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/io/device.h"
#include "engine/io/web.h"
#include "game/app/signals.h"
#include "game/config/game_constants.h"
#include "game/config/remote/config_files.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace start {

using namespace config;
using namespace ui_services;

namespace {

constexpr const char* versionTable = "VersionConstant";

// The folder "a/b" and the name "Items" give "a/b/Items.txt".
std::string AddressOf(const std::string& folder, const std::string& name) {
    return fmt::format("{}/{}.txt", folder, name);
}

// The published version also tells whether the server is open.
void ReadPublishedVersion(const std::string& folder, Callback<Ref<VersionConstant>> callback) {
    // The time limit keeps a slow server from holding up the start.
    auto request = WebRequest::Get(AddressOf(folder, versionTable), CheckRemoteConfigVersionCommand::versionTimeLimit);
    request->onDone.Add([=](const Ref<WebRequest>& answer) {
        Ref<VersionConstant> published;
        if (answer->Error().empty()) Log("Remote config version is read within timeout");
        else Log("{}: {}", answer->Status() ? "no remote config version" : "time out", answer->Error());
        Guard(LogLevel::Error, "the published version", [&] {
            if (answer->Error().empty()) published = json::To<Ref<VersionConstant>>(answer->Text());
        });
        // Called after failures as well, then with null, so the one who asked is not left waiting.
        callback(published);
    });
}

struct DefaultMaintenancePopup : MaintenancePopup {
    void Show(Callback<MaintenancePopupAction> callback) override {
        SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch({LocalizationText::GetString("MAINTENANCE_MESSAGE"),
                                                                LocalizationText::BTN_RETRY, LocalizationText::BTN_QUIT,
                                                                [=] { callback(MaintenancePopupAction::Retry); },
                                                                [=] { callback(MaintenancePopupAction::Quit); }});
    }
};

// The popup stays after the click, so opening the app's page does not let the player past it.
struct DefaultUpdateGameClientPopup : UpdateGameClientPopup {
    void Show() override {
        SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
            {.content = LocalizationText::GetString("GAME_OUTDATE_MESSAGE"),
             .btnText = LocalizationText::BTN_UPDATE,
             .onClick = [] { device::Open(Utils::AppURL()); },
             .hidePopupAfterClick = false});
    }
};

// Carries out what was decided. Only the two methods that continue call Finish; after the others
// the command stays retained.
struct DefaultGame : Game {
    explicit DefaultGame(Ref<CheckRemoteConfigVersionCommand> command) : command(std::move(command)) {}
    void ContinueUsingLocalConfig() override {
        Log("DefaultGame:ContinueUsingLocalConfig");
        command->Finish();
    }
    void ReloadLocalConfigThenContinue() override {
        Log("DefaultGame:ReloadLocalConfigThenContinue");
        command->ReloadConfigManager();
        command->Finish();
    }
    void StopLoading() override { Log("DefaultGame:StopLoading"); }
    void PauseLoading() override { Log("DefaultGame:PauseLoading"); }
    void Quit() override {
        Log("DefaultGame:Quit");
        device::Quit();
    }
    void ShowConfigDownloadingProgress(const ConfigVersion& version, const std::string& name, int percent) override {
        Log("DefaultGame:ShowConfigDownloadingProgress: {}", percent);
        SignalManager::Get<ShowConfigDownloadingProgressSignal>()->Dispatch(version.RawValue(), name, percent);
    }
    Ref<CheckRemoteConfigVersionCommand> command;
};

// One folder on a server holds each table as a text file.
class DefaultRemoteConfig : public RemoteConfig {
public:
    DefaultRemoteConfig(std::string folder, ConfigVersion local, std::vector<std::string> names)
        : folder(std::move(folder)), localConfigVersion(std::move(local)), listOfConfigs(std::move(names)) {}

    // The game ships without the address of a folder: then there is nobody to ask.
    void ReadStatus(Callback<bool, ServerStatusValue> callback) {
        // The first value tells whether a status was read. Where it is false, TRUE merely fills
        // the second place.
        if (folder.empty()) return callback(false, ServerStatusValue::TRUE);
        auto take = [=, this](const Ref<VersionConstant>& published) {
            // Kept because the same table also holds the version, which ReadConfigVersion can then
            // tell without a second request.
            justRead = published;
            // A status text that matches no enum value counts as not read, just like a missing
            // table.
            const auto status = published ? FindEnum<ServerStatusValue>(published->config.status) : std::nullopt;
            callback(status.has_value(), status.value_or(ServerStatusValue::TRUE));
        };
        ReadPublishedVersion(folder, {this, take});
    }

    void ReadConfigVersion(Callback<bool, ConfigVersion> callback) override {
        auto take = [=, this](const Ref<VersionConstant>& published) { TellVersion(published, callback); };
        // The exchange empties justRead, so the kept table serves one call and the next one asks
        // the server again.
        if (auto published = std::exchange(justRead, {})) take(published);
        else ReadPublishedVersion(folder, {this, take});
    }

    // Reads the version first, because every progress report carries it. If that fails, a single
    // report with false and no table name goes out, and no download starts.
    void DownloadConfig(Callback<DownloadProgress> progress) override {
        auto begin = [=, this](bool isRead, const ConfigVersion& version) {
            if (isRead) return Download(version, progress);
            LogError("Failed to read config version");
            progress({false, version, "", 0});
        };
        ReadConfigVersion({this, begin});
    }

    void SaveAllDownloadedConfigUnderVersion(const ConfigVersion& version) override {
        Log("DefaultRemoteConfig:SaveAllDownloadedConfigUnderVersion(): {}", version.RawValue());
        // Every table is first mapped into a manager made just for this. A single unreadable one
        // raises before anything is written, and the files on the disk stay as they are.
        auto trial = Make<ConfigManager>();
        for (auto& [name, text] : configContentByConfigName)
            if (!trial->MapIfReadable(name, text))
                Raise(ErrorKind::BadData, "the downloaded table " + name + " can't be read");
        if (!FileFromDisk().SaveAll(configContentByConfigName))
            Raise(ErrorKind::InvalidOperation, "the downloaded tables can't be kept");
    }

private:
    // A missing table or a version that can't be parsed gives false, with the local version to
    // fill the place. The callback stands outside the guard, so errors in it are not taken for a
    // bad version.
    void TellVersion(const Ref<VersionConstant>& published, const Callback<bool, ConfigVersion>& callback) const {
        std::optional<ConfigVersion> version;
        Guard(LogLevel::Error, "the published version", [&] {
            if (published) version.emplace(published->config.version);
        });
        callback(version.has_value(), version.value_or(localConfigVersion));
    }

    void Download(const ConfigVersion& version, const Callback<DownloadProgress>& progress) {
        // Completion is judged by the number of collected tables, so those of an earlier attempt
        // have to go first.
        configContentByConfigName.clear();
        errorDownloading = false;
        for (const std::string& name : listOfConfigs) {
            const std::string address = AddressOf(folder, name);
            Log("start download file {}", address);
            auto take = [=, this](const Ref<WebRequest>& answer) { Take(name, *answer, version, progress); };
            // The requests are all started at once, and their answers may come in any order.
            WebRequest::Get(address)->onDone.Add({this, take});
        }
    }

    void Take(const std::string& name, const WebRequest& answer, const ConfigVersion& version,
              const Callback<DownloadProgress>& progress) {
        // After the first failure the remaining answers are dropped, so the failure is reported
        // only once.
        if (errorDownloading) return;
        // Counted before this table is added: with four tables the reports say 0, 25, 50 and 75,
        // and Complete sends the 100. The division is sound because Take runs only for a name from
        // the list.
        const int percent = int(configContentByConfigName.size() * 100 / listOfConfigs.size());
        try {
            if (!answer.Error().empty()) Raise(ErrorKind::InvalidOperation, answer.Error());
            configContentByConfigName[name] = answer.Text();
            progress({true, version, name, percent});
            // The last table to arrive completes the download, whichever it is.
            if (configContentByConfigName.size() == listOfConfigs.size()) Complete(version, progress);
        } catch (const std::exception& error) {
            LogError("the download of {}: {}", name, ErrorText(error));
            errorDownloading = true;
            progress({false, version, name, percent});
        }
    }

    void Complete(const ConfigVersion& version, const Callback<DownloadProgress>& progress) const {
        Log("Download completed.");
        for (auto& [name, text] : configContentByConfigName) Log("Downloaded config: {}", name);
        // The empty name sets this final report apart from those for single tables.
        progress({true, version, "", 100});
    }

    std::string folder;
    ConfigVersion localConfigVersion;
    std::vector<std::string> listOfConfigs;
    std::map<std::string, std::string> configContentByConfigName;
    Ref<VersionConstant> justRead;  // with the server's status
    bool errorDownloading = false;
};

struct DefaultServerStatus : ServerStatus {
    explicit DefaultServerStatus(Ref<DefaultRemoteConfig> server) : server(std::move(server)) {}
    void Read(Callback<bool, ServerStatusValue> callback) override { server->ReadStatus(std::move(callback)); }
    Ref<DefaultRemoteConfig> server;
};

}

// A version on the disk that can't be read counts as none.
ConfigVersion CheckRemoteConfigVersionCommand::TakeNewerFromDisk(ConfigVersion local) {
    try {
        Ref<VersionConstant> onDisk;
        if (!FileFromDisk().TryLoadVersionConstant(onDisk)) return local;
        ConfigVersion disk(onDisk->config.version);
        // With equal versions the tables already loaded stay, which saves a reload.
        if (!disk.GreaterThan(local)) return local;
        ReloadConfigManager();
        return disk;
    } catch (const std::exception& error) {
        LogError("the tables on the disk: {}", ErrorText(error));
        return local;
    }
}

void CheckRemoteConfigVersionCommand::Execute() {
    auto manager = GetConfigManager();
    Log("Config version before checking: {}", manager->Version());
    const std::string folder = manager->GetConfig<GameConfigConstant>()->config.configFolderUrl;
    // The folder and the list of tables still come from the manager fetched above, even if this
    // call puts another in its place. The version returned is the one the server's will be
    // compared with.
    const ConfigVersion local = TakeNewerFromDisk(ConfigVersion(manager->Version()));
    // The answers arrive after Execute has returned; Release in Finish is the counterpart.
    Retain();
    auto server = Make<DefaultRemoteConfig>(folder, local, manager->GetListConfigInitWhenRun());
    Make<DynamicConfig>(Make<DefaultServerStatus>(server), Make<DefaultMaintenancePopup>(),
                        Make<DefaultUpdateGameClientPopup>(), Make<DefaultGame>(Ref(this)), server, local)
        ->Read();
}

void CheckRemoteConfigVersionCommand::ReloadConfigManager() {
    auto subSystem = Service::Get<DefaultSystem>()->GetSubSystem<ConfigSubSystem>();
    // Kept so that it can be put back if the files on the disk can't be loaded.
    const Ref<ConfigManager> before = subSystem->GetConfigManager();
    try {
        subSystem->ReloadWithNewConfigManager(Make<ConfigManagerWithFilesFromDisk>());
        // The binding changes only after the subsystem has accepted the new manager. If the reload
        // above throws, the binder still has the old one, which matches what the catch block
        // restores.
        binder->Unbind<ConfigManager>();
        binder->BindValue<ConfigManager>(subSystem->GetConfigManager()).CrossContext();
        Log("Config version after checking: {}", GetConfigManager()->Version());
    } catch (const std::exception& error) {
        LogError("the tables on the disk: {}", ErrorText(error));
        subSystem->ReloadWithNewConfigManager(before);
    }
}

void CheckRemoteConfigVersionCommand::Finish() {
    Release();
    finish->Dispatch();
}

}
