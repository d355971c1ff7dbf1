#pragma once
#include "engine/core/describe.h"
#include "game/app/system.h"
#include <unordered_map>

namespace config {
using namespace engine;

// The record of one table. Its fields are the keys of the table's text.
class IConfig : public Object {
public:
    // Is given the whole text once the fields are filled, and builds what look-ups need.
    virtual void OnMapValue(std::string_view) {}
    // What the keys hold that OnMapValue reads by itself. Any other key without a field is logged as an error.
    virtual std::string_view SheetPrefix() const { return {}; }
};

struct ConfigRunMode {
    RECORD(ConfigRunMode)
    FIELD(bool, initWhenRunGameEditor) = true;
    FIELD(bool, initWhenRunGameDevice) = true;
    FIELD(bool, allowDownload) = false;  // a cached cloud copy may replace the table
};

struct ConfigFile {
    RECORD(ConfigFile)
    FIELD(std::string, name);  // its text is the resource "Config/" and this name
    FIELD(std::string, dataClass);
    FIELD(ConfigRunMode, runMode);
};

// The list of all tables.
class GameConfigPath : public Object {
    RECORD(GameConfigPath)
    FIELD(std::vector<ConfigFile>, configs);

    std::vector<std::string> GetListConfigInitWhenRun(bool isEditor) const;
    std::vector<std::string> GetListDownloadFromFirebase() const;
    std::vector<std::string> GetAllConfigs() const;
    std::string GetConfigNameWithIndex(int index) const;
    ConfigRunMode GetRunMode(std::string_view name) const;
    std::string GetDataClass(std::string_view name) const;  // empty when the table isn't listed
    void AddFileConfig(const std::string& name);
    void SetDataModel(std::string_view name, const std::string& dataClass);

private:
    const ConfigFile* Find(std::string_view name) const;
};

// The one door to all tables: GetConfig<HeroConfig>(). A text is parsed at its first request.
class ConfigManager : public Object {
public:
    virtual void Init();  // loads the texts of all tables that the list names for the start; raises when one is missing
    // A table, or none when it was never mapped or can't be read, which is logged once.
    template <class T>
    Ref<T> GetConfig() {
        auto record = GetConfig(Table(typeid(T)));
        return record ? Ref<T>(static_cast<T*>(record.Raw()), record.GetLife()) : Ref<T>();
    }
    Ref<IConfig> GetConfig(const Type* type);

    // Replaces the table's text. Records already handed out stay as they are.
    void Map(const std::string& name, std::string text);
    // Maps a text that came from elsewhere. False, and nothing changes, when it can't be read, which is logged.
    bool MapIfReadable(const std::string& name, std::string text);
    template <class T>
    void MapConfig(std::string text) {
        MapConfig(Table(typeid(T)), T::recordName, std::move(text));
    }

    std::string Version();  // of the tables
    Ref<GameConfigPath> GetSetup();
    void SetFileSetup(Ref<GameConfigPath> list) { setup = std::move(list); }
    std::vector<std::string> GetListConfigInitWhenRun() { return GetSetup()->GetListConfigInitWhenRun(false); }

private:
    struct ConfigData {
        std::string name, text;
        Ref<IConfig> config;
        bool isNew = true, reported = false;
    };
    const Type* RecordOf(const std::string& name);  // none, which is logged, for a table without one
    void MapConfig(const Type* type, std::string name, std::string text);
    static void Parse(const Type* type, ConfigData& data);   // new it stays when the text can't be read
    static const Type* Table(const std::type_info& record);  // the description stays out of the sources that ask

    std::unordered_map<const Type*, ConfigData> dic;
    Ref<GameConfigPath> setup;
    bool hasInit = false;
};

// Makes tables known, beside their code. The text of each is the resource "Config/" and the name of its class.
//     static const config::Tables<RuneConfig, AwakenConfig> tables;
//     static const config::Tables<LoadingTipConfig> cloudTables({.allowDownload = true});
void ListTable(const char* name, ConfigRunMode runMode);
template <class... T>
struct Tables : Registered<T...> {
    explicit Tables(ConfigRunMode runMode = {}) : Registered<T...>("Scripts.Config") {
        (ListTable(T::recordName, runMode), ...);
    }
};

// The tables in use: config::GetConfig<HeroConfig>()
Ref<ConfigManager> GetConfigManager();
template <class T>
Ref<T> GetConfig() {
    return GetConfigManager()->GetConfig<T>();
}

// Holds the manager in use. Code that was handed an older one goes on with that.
class ConfigSubSystem : public app::SubSystem {
public:
    void StartUp() override;
    Ref<ConfigManager> GetConfigManager() const { return configManager; }
    void ReloadWithNewConfigManager(Ref<ConfigManager> manager);

private:
    Ref<ConfigManager> configManager;
};

}
