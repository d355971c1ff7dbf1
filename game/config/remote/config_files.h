#pragma once
#include "engine/core/json.h"
#include "engine/io/realtime_database.h"
#include "game/config/remote/config_version.h"

// Tables that are newer than those shipped with the game: a whole set on the disk, and single ones from the cloud.
namespace config {

// The set on the disk, one text for each table. It counts only with its version file, which is written last.
class FileFromDisk {
public:
    FileFromDisk();
    bool TryLoadVersionConstant(Ref<VersionConstant>& version) const;  // a missing one is no news, a damaged one logged
    bool TryLoadConfigFile(const std::string& name, std::string& text) const;
    bool SaveAll(const std::map<std::string, std::string>& textByName) const;
    bool SaveVersionConstant(const Ref<VersionConstant>& version) const;
    bool IsVersionConstantExisted() const { return IsFileExisted(pathToVersionConstant); }

    // What fails is logged.
    static bool LoadTextFromFile(const std::string& path, std::string& text);
    static bool SaveTextToFile(const std::string& text, const std::string& path);
    template <class T>
    static bool SaveObjectToFile(const Ref<T>& object, const std::string& path) {
        return SaveTextToFile(json::From(object), path);
    }
    static bool IsFileExisted(const std::string& path);

private:
    std::string PathTo(const std::string& name) const;
    std::string pathToVersionConstant;
};

// Has the texts of the start from there, and fails when one is missing.
class ConfigManagerWithFilesFromDisk : public ConfigManager {
public:
    void Init() override;
};

// ---- Single tables that the operator publishes at "config/NAME/meta" and "config/NAME/data" of the database

struct CachedFirebaseGameConfigLogic {
    bool GetConfigVersion(const std::string& configName, std::string& version) const;
    bool GetConfigData(const std::string& configName, std::string& data) const;
    bool Save(const std::string& configName, const std::string& version, const std::string& data) const;
};

// For the start: brings those kept on this device that are not older than the tables in use.
void LoadCachedCloudTables();

// Fetches what is newer, puts it to use and keeps it. Nothing asks for it yet.
void LoadCloudTables();

// One table from there, if it is newer than the client's version. Without a readable meta record no answer comes.
class FirebaseGameConfig : public Object {
public:
    using Loaded = Callback<bool, std::string, ConfigVersion, std::string>;  // success, message, its version, its JSON

    explicit FirebaseGameConfig(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void Load(const std::string& configName, const ConfigVersion& version, Loaded callback);

private:
    void LoadData(const std::string& configName, const ConfigVersion& version, Loaded callback);

    Ref<RealtimeDatabase> database;
};

}
