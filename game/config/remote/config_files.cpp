#include "game/config/remote/config_files.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/io/realtime_database.h"

namespace config {

static constexpr const char* versionTable = "VersionConstant";

// ---- The set on the disk

FileFromDisk::FileFromDisk() : pathToVersionConstant(PathTo(versionTable)) {}

std::string FileFromDisk::PathTo(const std::string& name) const {
    return fmt::format("{}/Config2/Files/{}.txt", files::Persistent(), name);
}

bool FileFromDisk::LoadTextFromFile(const std::string& path, std::string& text) {
    if (!files::Exists(path)) {
        LogWarning("File '{}' not existed", path);
        return false;
    }
    try {
        text = files::ReadText(path);
        return true;
    } catch (const std::exception& error) {
        LogException(error);
        return false;
    }
}

bool FileFromDisk::SaveTextToFile(const std::string& text, const std::string& path) {
    try {
        files::Write(path, text + "\n");
        return true;
    } catch (const std::exception& error) {
        LogException(error);
        return false;
    }
}

bool FileFromDisk::TryLoadVersionConstant(Ref<VersionConstant>& version) const {
    std::string text;
    if (!files::Exists(pathToVersionConstant) || !LoadTextFromFile(pathToVersionConstant, text)) return false;
    try {
        version = json::To<Ref<VersionConstant>>(text, pathToVersionConstant);
        return bool(version);
    } catch (const std::exception& error) {
        LogException(error);
        return false;
    }
}

bool FileFromDisk::TryLoadConfigFile(const std::string& name, std::string& text) const {
    if (files::Exists(PathTo(name))) return LoadTextFromFile(PathTo(name), text);
    LogError("File '{}' not existed", PathTo(name));
    return false;
}

// Without its version file the set on the disk counts for nothing, until all of the new one is there.
bool FileFromDisk::SaveAll(const std::map<std::string, std::string>& textByName) const {
    files::Delete(pathToVersionConstant);
    for (auto& [name, text] : textByName)
        if (name != versionTable && !SaveTextToFile(text, PathTo(name))) return false;
    auto version = textByName.find(versionTable);
    return version != textByName.end() && SaveTextToFile(version->second, pathToVersionConstant);
}

void ConfigManagerWithFilesFromDisk::Init() {
    FileFromDisk disk;
    std::map<std::string, std::string> texts;
    for (auto& name : GetListConfigInitWhenRun())
        if (!disk.TryLoadConfigFile(name, texts[name]))
            Raise(ErrorKind::MissingKey, "Cannot load config of name: " + name);
    ConfigManager::Init();
    for (auto& [name, text] : texts) Map(name, std::move(text));
}

// ---- Single tables

static std::string CachePath(const std::string& configName, const char* file) {
    return fmt::format("{}/CachedConfigs/{}/{}.txt", files::Persistent(), configName, file);
}

bool CachedFirebaseGameConfigLogic::GetConfigVersion(const std::string& configName, std::string& version) const {
    return FileFromDisk::LoadTextFromFile(CachePath(configName, "meta"), version);
}
bool CachedFirebaseGameConfigLogic::GetConfigData(const std::string& configName, std::string& data) const {
    return FileFromDisk::LoadTextFromFile(CachePath(configName, "data"), data);
}
bool CachedFirebaseGameConfigLogic::Save(const std::string& configName, const std::string& version,
                                         const std::string& data) const {
    files::Delete(CachePath(configName, "meta"));  // until the new data is there, none counts
    return FileFromDisk::SaveTextToFile(data, CachePath(configName, "data")) &&
           FileFromDisk::SaveTextToFile(version, CachePath(configName, "meta"));
}

static bool IsValidVersion(const std::string& configName, const ConfigVersion& local) {
    std::string version;
    try {
        return CachedFirebaseGameConfigLogic().GetConfigVersion(configName, version) &&
               ConfigVersion(version).GreaterThanOrEqualTo(local);
    } catch (const std::exception& error) {
        LogException(error, "the cached table " + configName);
        return false;
    }
}

void LoadCachedCloudTables() {
    auto manager = GetConfigManager();
    const ConfigVersion local(manager->Version());
    for (auto& name : manager->GetSetup()->GetListDownloadFromFirebase()) {
        std::string data;
        bool isUsable = IsValidVersion(name, local) && CachedFirebaseGameConfigLogic().GetConfigData(name, data);
        if (isUsable && !data.empty()) manager->Map(name, data);
    }
}

static void TakeNewer(const Ref<ConfigManager>& manager, const std::string& name, const std::string& version) {
    RealtimeDatabase::At()->Read("config/" + name + "/data", [=](const DatabaseAnswer& data) {
        if (!data || data.json == "null") return Log("{}: No Config", name);
        manager->Map(name, data.json);
        CachedFirebaseGameConfigLogic().Save(name, version, data.json);
    });
}

void LoadCloudTables() {
    auto manager = GetConfigManager();
    const ConfigVersion local(manager->Version());
    for (auto& name : manager->GetSetup()->GetListDownloadFromFirebase()) {
        RealtimeDatabase::At()->Read("config/" + name + "/meta", [=](const DatabaseAnswer& answer) {
            if (!answer || answer.json == "null") return;
            const Document meta = Document::Parse(answer.json);
            const std::string version = meta["version"].Text();
            if (!meta["status"].Bool() || local.GreaterThanOrEqualTo(ConfigVersion(version)))
                return Log("{}: No newer config", name);
            if (ConfigVersion(meta["supportedVersion"].Text()).GreaterThan(local)) return Log("{}: Unsupported", name);
            TakeNewer(manager, name, version);
        });
    }
}

}
