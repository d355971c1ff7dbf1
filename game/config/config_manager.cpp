/*
 * Keeps the game's tables: loads their texts at the start and turns each into its record when it
 * is first asked for. Static objects list the tables, GetSetup makes the file list from that, Init
 * loads the texts and Map stores them under their record types, and GetConfig parses on demand.
 * All of this meets in one map from type to text, record and state, so Init has to run before a
 * table is requested. ConfigSubSystem holds the manager in use and can swap it for another as a
 * whole.
 */
#include "game/config/config_manager.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/config/game_constants.h"
#include "game/config/remote/config_version.h"

namespace config {

// A static inside the function exists from the first call on, so Tables objects in other sources
// can list themselves during static initialization, whatever the order of the sources.
static std::map<std::string, ConfigRunMode>& ListedTables() {
    static std::map<std::string, ConfigRunMode> byName;
    return byName;
}

void ListTable(const char* name, ConfigRunMode runMode) { ListedTables()[name] = runMode; }

Ref<ConfigManager> GetConfigManager() {
    return app::Service::Get<app::DefaultSystem>()->GetSubSystem<ConfigSubSystem>()->GetConfigManager();
}

const ConfigFile* GameConfigPath::Find(std::string_view name) const {
    for (auto& c : configs)
        if (c.name == name) return &c;
    return nullptr;
}
std::vector<std::string> GameConfigPath::GetListConfigInitWhenRun(bool isEditor) const {
    std::vector<std::string> names;
    for (auto& c : configs)
        if (isEditor ? c.runMode.initWhenRunGameEditor : c.runMode.initWhenRunGameDevice) names.push_back(c.name);
    return names;
}
std::vector<std::string> GameConfigPath::GetListDownloadFromFirebase() const {
    std::vector<std::string> names;
    for (auto& c : configs)
        if (c.runMode.allowDownload) names.push_back(c.name);
    return names;
}
std::vector<std::string> GameConfigPath::GetAllConfigs() const {
    std::vector<std::string> names;
    for (auto& c : configs) names.push_back(c.name);
    return names;
}
std::string GameConfigPath::GetConfigNameWithIndex(int index) const {
    return index >= 0 && index < int(configs.size()) ? configs[index].name : "";
}
// An unlisted table gets the defaults: loaded at the start, with no download allowed.
ConfigRunMode GameConfigPath::GetRunMode(std::string_view name) const {
    auto* found = Find(name);
    return found ? found->runMode : ConfigRunMode();
}
std::string GameConfigPath::GetDataClass(std::string_view name) const {
    auto* found = Find(name);
    return found ? found->dataClass : "";
}
void GameConfigPath::AddFileConfig(const std::string& name) {
    if (!Find(name)) configs.push_back({.name = name});
}
void GameConfigPath::SetDataModel(std::string_view name, const std::string& dataClass) {
    if (auto* found = Find(name)) const_cast<ConfigFile*>(found)->dataClass = dataClass;
    else LogError("The table list has no \"{}\"", name);
}

// What is damaged would otherwise show in the middle of the game.
static void CheckWhole(const std::string& path, std::string_view text) {
    json::Reader reader(text, path);
    reader.Value(nullptr, nullptr);
    reader.End();
}

void ConfigManager::Init() {
    Log("ConfigManager Init");
    for (auto& name : GetListConfigInitWhenRun()) {
        const std::string path = "Config/" + name;
        Log("{}", path);
        auto asset = Assets::Load<TextAsset>(path);
        if (!asset) Raise(ErrorKind::MissingKey, "the table " + path + " is missing");
        // Checked here because Map only stores the text, and parsing waits for the first
        // GetConfig.
        CheckWhole(path, asset->text);
        Map(name, asset->text);
    }
    // Set last: GetConfig tells by it whether a table is unknown or was asked for too early.
    hasInit = true;
}

Ref<GameConfigPath> ConfigManager::GetSetup() {
    // Built once, so a table listed after the first call isn't in it. A list given to SetFileSetup
    // takes its place.
    if (setup) return setup;
    setup = Make<GameConfigPath>();
    for (auto& [name, runMode] : ListedTables()) setup->configs.push_back({name, name, runMode});
    return setup;
}

std::string ConfigManager::Version() {
    auto constant = GetConfig<VersionConstant>();
    return constant ? constant->config.version : "";
}

const Type* ConfigManager::RecordOf(const std::string& name) {
    // HeroConfig becomes Scripts.Config.HeroConfig, under the same prefix with which Tables
    // registers its records.
    auto dataClass = "Scripts.Config." + GetSetup()->GetDataClass(name);
    auto* type = Type::ByName(dataClass);
    if (!type) LogError("Map file error: {} there is no record type {}", name, dataClass);
    return type;
}

void ConfigManager::Map(const std::string& name, std::string text) {
    if (auto* type = RecordOf(name)) MapConfig(type, name, std::move(text));
}
bool ConfigManager::MapIfReadable(const std::string& name, std::string text) {
    auto* type = RecordOf(name);
    if (!type) return false;
    // Parsed apart from dic, so that a text that fails leaves the present table untouched.
    ConfigData data{.name = name, .text = std::move(text), .config = {}};
    Parse(type, data);
    // Parse clears isNew only on success, so a flag that is still set means failure.
    if (data.isNew) return false;
    dic.insert_or_assign(type, std::move(data));
    return true;
}
void ConfigManager::MapConfig(const Type* type, std::string name, std::string text) {
    auto& data = dic[type];
    data.name = std::move(name);
    data.text = std::move(text);
    // Marks the text for parsing at the next GetConfig. Clearing reported as well lets a failure
    // of this text be logged again.
    data.isNew = true;
    data.reported = false;
}

const Type* ConfigManager::Table(const std::type_info& record) {
    if (auto* type = Type::Of(record)) return type;
    Raise(ErrorKind::NotSupported, TypeName(record) + " is not registered");
}

Ref<IConfig> ConfigManager::GetConfig(const Type* type) {
    auto found = dic.find(type);
    if (found == dic.end()) {
        if (hasInit) LogError("No table was mapped for {}", type->name);
        else LogError("Need call Init !!!!! ");
        return {};
    }
    if (found->second.isNew) Parse(type, found->second);
    return found->second.config;
}

// A key that no field bears is passed over, but it is most likely misspelt.
static void ReadTable(const Type* type, IConfig& record, std::string_view text, const std::string& source) {
    struct UnknownKeys : json::Authoring {
        bool Name(const Type*, void*, const std::string&) override { return false; }
        void Unknown(const std::string& where) override {
            // The prefix is tested for emptiness first, since an empty one is found in every
            // string and would silence all reports.
            bool isSheet = !sheets.empty() && where.find(sheets) != where.npos;
            if (!isSheet) LogError("table {}", where);
        }
        std::string_view sheets;
    } unknownKeys;
    unknownKeys.sheets = record.SheetPrefix();
    json::Reader reader(text, source);
    reader.author = &unknownKeys;
    reader.Value(type, type->fromObject(&record));
    reader.End();
}

// Failures end here as a log entry instead of reaching the caller. isNew and the text then stay,
// so the next request tries again, while reported keeps the log to one entry per text.
void ConfigManager::Parse(const Type* type, ConfigData& data) {
    try {
        auto record = Cast<IConfig>(type->make());
        ReadTable(type, *record, data.text, "Config/" + data.name);
        data.config = record;
        record->OnMapValue(data.text);
        data.isNew = false;
        data.text = {};
    } catch (const std::exception& error) {
        if (!std::exchange(data.reported, true)) LogError("Config: {} {}", type->name, error.what());
    }
}

void ConfigSubSystem::StartUp() {
    if (auto tools = Assets::Settings<app::DevTools>(); tools->enableTimeOffset)
        app::TimeUtils::SetOffset(tools->offsetDays, tools->offsetHours, tools->offsetMinutes, tools->offsetSeconds);
    ReloadWithNewConfigManager(Make<ConfigManager>());
}

void ConfigSubSystem::ReloadWithNewConfigManager(Ref<ConfigManager> manager) {
    // In place before Init, so an OnMapValue that asks for another table through config::GetConfig
    // gets it from this manager.
    configManager = std::move(manager);
    configManager->Init();
    if (!configManager->GetConfig<GameConfigConstant>())  // everyone needs it at once
        Raise(ErrorKind::BadData, "the table Config/GameConfigConstant can't be read");
}

}
