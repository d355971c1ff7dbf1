#pragma once
#include "game/config/config_manager.h"
#include "game/records/feature_unlocked.h"

namespace player_data {
class UserData;
}

namespace lobby {
using namespace engine;
using app::FeatureName;

class FeatureUnlockInfo : public Object {
    RECORD(FeatureUnlockInfo)
    FIELD(std::string, featureName);
    FIELD(bool, enable) = false;
    FIELD(int, levelRequire) = 0;         // of the selected hero
    FIELD(int, highestLevelRequire) = 0;  // of any hero
    FIELD(std::string, dungeonRequire);   // 2_7_NORMAL must be cleared; "NULL" for none
    FIELD(bool, enableNotify) = false;    // it is announced once, with this icon and name
    FIELD(std::string, icon);
    FIELD(std::string, localizeFeatureName);

    FeatureName GetFeatureName() const { return ToEnum<FeatureName>(featureName); }
};

// When each feature opens. One without a row stays closed.
class FeatureUnlockConfig : public config::IConfig {
    RECORD(FeatureUnlockConfig)
    FIELD(OrderedMap<Ref<FeatureUnlockInfo>>, features);

    Ref<FeatureUnlockInfo> GetFeatureUnlockInfo(FeatureName feature) const;  // or none
};

// A preference such as "8|2_7_NORMAL", which takes the place of a row's level and dungeon.
struct FeatureUnlockRemoteConfig {
    FeatureUnlockRemoteConfig(int levelRequire, std::string dungeonRequire);
    explicit FeatureUnlockRemoteConfig(std::string text);

    int levelRequire = -1;       // counts when above 0
    std::string dungeonRequire;  // counts when not empty
};

struct FeatureUnlockMapInfo {
    int dungeonId = -1;
    bool unlocked = false;  // no dungeon is asked for; says nothing of what was cleared
};

// What is open for the selected hero, and what he still needs.
struct FeatureUtils {
    static constexpr int neverLevel = 999;

    static bool IsUnlockFeature(FeatureName feature);
    static bool IsUnlockFeature(FeatureName feature, const player_data::UserData& account,
                                config::ConfigManager& tables);
    static bool IsQuestUnlocked(const player_data::UserData& account, config::ConfigManager& tables);

    static int GetLevelUnlock(FeatureName feature);  // for the text UNLOCK_AT_LEVEL
    static bool IsEnoughLevel(FeatureName feature);  // the selected hero's, whatever else it takes
    static FeatureUnlockMapInfo GetMapUnlock(FeatureName feature);
    static std::string GetMapUnlockPlace(FeatureName feature);  // "2-7"; empty when there is none
    static std::string GetMapUnlockName(FeatureName feature);  // "2-7 Bridge of bones Normal"; empty when there is none

    static std::optional<FeatureUnlockRemoteConfig> GetUnlockRemoteConfig(FeatureName feature);
    static std::string GetRemoteConfigKey(FeatureName feature);
    static Ref<FeatureUnlockConfig> GetConfig();
};

}
