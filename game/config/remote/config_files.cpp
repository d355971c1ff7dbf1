/*
 * Keeps config tables on the disk and fetches newer ones from the database. A full set lies in one
 * folder and counts only with its version file; single downloaded tables are cached as a data file
 * and a meta file with their version. LoadCachedCloudTables maps the cached tables that aren't
 * older than the manager's version. LoadCloudTables asks for each table's meta node, then for its
 * data, and caches what could be mapped. In both stores the version is deleted first and written
 * last, so an interrupted save leaves nothing that passes for complete.
 */
#include "game/config/remote/config_files.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/io/files.h"

namespace config {

static constexpr const char* versionTable = "VersionConstant";

// ---- The set on the disk

FileFromDisk::FileFromDisk() : pathToVersionConstant(PathTo(versionTable)) {}

std::string FileFromDisk::PathTo(const std::string& name) const {
    return fmt::format("{}/Config2/Files/{}.txt", files::Persistent(), name);
}

bool FileFromDisk::LoadTextFromFile(const std::string& path, std::string& text) {
    // A missing file is an ordinary case and isn't logged, unlike a failed read. In both cases the
    // caller gets false.
    if (!files::Exists(path)) return false;
    try {
        text = files::ReadText(path);
        return true;
    } catch (const std::exception& error) {
        LogError("reading {}: {}", path, ErrorText(error));
        return false;
    }
}

bool FileFromDisk::SaveTextToFile(const std::string& text, const std::string& path) {
    try {
        files::Write(path, text + "\n");
        return true;
    } catch (const std::exception& error) {
        LogError("writing {}: {}", path, ErrorText(error));
        return false;
    }
}

bool FileFromDisk::IsFileExisted(const std::string& path) { return files::Exists(path); }

bool FileFromDisk::SaveVersionConstant(const Ref<VersionConstant>& version) const {
    return SaveObjectToFile(version, pathToVersionConstant);
}

bool FileFromDisk::TryLoadVersionConstant(Ref<VersionConstant>& version) const {
    std::string text;
    if (!IsVersionConstantExisted() || !LoadTextFromFile(pathToVersionConstant, text)) return false;
    try {
        version = json::To<Ref<VersionConstant>>(text, pathToVersionConstant);
        // A file that holds a JSON null parses without an error but gives no object, which counts
        // as a failure.
        return bool(version);
    } catch (const std::exception& error) {
        LogError("the version on the disk: {}", ErrorText(error));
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
    // The version is passed over here and written after the loop. If the third of five files
    // fails, the first two are new and the rest old, but no version file vouches for the mixture.
    for (auto& [name, text] : textByName)
        if (name != versionTable && !SaveTextToFile(text, PathTo(name))) return false;
    // A set without a version table ends in false, even though its other files were written.
    auto version = textByName.find(versionTable);
    return version != textByName.end() && SaveTextToFile(version->second, pathToVersionConstant);
}

void ConfigManagerWithFilesFromDisk::Init() {
    FileFromDisk disk;
    std::map<std::string, std::string> texts;
    // All texts are read before the base class is initialised and the first table mapped, so a
    // missing file raises before any of that has begun.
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
    // The && keeps the order: the version is written only once the data has been saved.
    return FileFromDisk::SaveTextToFile(data, CachePath(configName, "data")) &&
           FileFromDisk::SaveTextToFile(version, CachePath(configName, "meta"));
}

static bool IsValidVersion(const std::string& configName, const ConfigVersion& local) {
    std::string version;
    try {
        // A cached table must be at least as new as the local version: with local 5, a cached 4 is
        // ignored, while 5 or 6 is used. A version that raises is logged and treated as unusable.
        return CachedFirebaseGameConfigLogic().GetConfigVersion(configName, version) &&
               ConfigVersion(version).GreaterThanOrEqualTo(local);
    } catch (const std::exception& error) {
        LogError("the cached table {}: {}", configName, ErrorText(error));
        return false;
    }
}

void LoadCachedCloudTables() {
    auto manager = GetConfigManager();
    const ConfigVersion local(manager->Version());
    for (auto& name : manager->GetSetup()->GetListDownloadFromFirebase()) {
        std::string data;
        // The data file is read only after its version has passed.
        bool isUsable = IsValidVersion(name, local) && CachedFirebaseGameConfigLogic().GetConfigData(name, data);
        if (isUsable && !data.empty()) manager->MapIfReadable(name, std::move(data));
    }
}

void FirebaseGameConfig::LoadData(const std::string& configName, const ConfigVersion& version, Loaded callback) {
    database->Read("config/" + configName + "/data", [=](const DatabaseAnswer& data) {
        // The database answers "null" for a path that holds nothing, so a successful read can
        // still mean that there is no table.
        if (data && data.json != "null") callback(true, configName, version, data.json);
        else callback(false, "No Config", version, "");
    });
}

void FirebaseGameConfig::Load(const std::string& configName, const ConfigVersion& client, Loaded callback) {
    auto take = [=, this](const DatabaseAnswer& answer) {
        // Ends quietly: without an answer or a meta node the callback isn't called.
        if (!answer || answer.json == "null") return;
        const Document meta = Document::Parse(answer.json);
        const ConfigVersion published(meta["version"].Text());
        // A table that is switched off is refused like one that isn't newer. A published version
        // equal to the client's is refused as well.
        if (!meta["status"].Bool() || client.GreaterThanOrEqualTo(published))
            return callback(false, "No newer config", published, "");
        // supportedVersion is the lowest client that may take the table: if it is 6, client 5 is
        // refused even when the table is newer.
        if (ConfigVersion(meta["supportedVersion"].Text()).GreaterThan(client))
            return callback(false, "Unsupported", published, "");
        LoadData(configName, published, callback);
    };
    database->Read("config/" + configName + "/meta", {this, take});
}

void LoadCloudTables() {
    auto manager = GetConfigManager();
    // Downloads are compared with the manager's version, not with that of a cached copy.
    const ConfigVersion local(manager->Version());
    for (auto& name : manager->GetSetup()->GetListDownloadFromFirebase()) {
        // Captures by value, since the answer may come after the loop has gone on to other names.
        auto take = [=](bool success, const std::string& message, const ConfigVersion& version,
                        const std::string& text) {
            Log("{} {} {} {}", success, message, version.RawValue(), text);
            // Only a table that could be mapped is saved, so an unreadable download doesn't
            // replace the cached copy.
            if (success && manager->MapIfReadable(name, text))
                CachedFirebaseGameConfigLogic().Save(name, version.RawValue(), text);
        };
        Make<FirebaseGameConfig>(RealtimeDatabase::At())->Load(name, local, take);
    }
}

}
