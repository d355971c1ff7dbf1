/*
 * Declares small configuration tables that share one shape: a plain row struct with defaults for
 * its numbers, and an IConfig class that holds such rows. Callers mostly go through getters, some
 * of which hand out a reference or pointer and others a fresh copy, so it matters how long the
 * config object lives. The list of first names has nothing in it until OnMapValue has run.
 */
#pragma once
#include "game/config/config_manager.h"

namespace config {

// The counters that refill by themselves: stamina, video points, arena keys.
struct KeyConfigElement {
    RECORD(KeyConfigElement)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
    FIELD(int, max) = 0;
    FIELD(int, intervalInSeconds) = 0;
    FIELD(bool, enableDailyMode) = false;  // filled up at each new day
};

// Each getter looks up its own fixed one-letter key, and Get raises MissingKey when the table has
// no such row, so callers need no check for a missing counter.
class KeyConfig : public IConfig {
    RECORD(KeyConfig)
    FIELD(OrderedMap<KeyConfigElement>, keys);
    const KeyConfigElement& GetStaminaConfig() const { return Get("s"); }
    const KeyConfigElement& GetVideoPointConfig() const { return Get("v"); }
    const KeyConfigElement& GetArenaKeyConfig() const { return Get("a"); }

private:
    const KeyConfigElement& Get(std::string_view code) const;
};

struct AskForRateInfo {
    RECORD(AskForRateInfo)
    FIELD(double, sessionTimeMinutes) = 0;
    FIELD(double, cooldownMinutes) = 0;
};

class AskForRateConfig : public IConfig {
    RECORD(AskForRateConfig)
    FIELD(OrderedMap<AskForRateInfo>, info);
    // Returned by value, since an empty table has no row to refer to and yields a default one
    // instead.
    AskForRateInfo GetInfo() const;
};

// When the player is asked to link an account, and the crystals that it earns him.
struct AskForSaveInfo {
    RECORD(AskForSaveInfo)
    FIELD(double, sessionTimeMinutes) = 0;
    FIELD(double, cooldownMinutes) = 0;
    FIELD(int, reward) = 0;
};

class AskForSaveConfig : public IConfig {
    RECORD(AskForSaveConfig)
    FIELD(OrderedMap<AskForSaveInfo>, info);
    AskForSaveInfo GetInfo() const;
};

struct TipInfo {
    RECORD(TipInfo)
    FIELD(std::string, localize);
};

class LoadingTipConfig : public IConfig {
    RECORD(LoadingTipConfig)
    FIELD(OrderedMap<TipInfo>, tips);
    // Builds the list anew on each call, testing each tip's translation at that moment.
    std::vector<TipInfo> GetTipInfos() const;  // those with words in the current language
};

struct InterstitialAdsConfigStructure {
    RECORD(InterstitialAdsConfigStructure)
    FIELD(int, countdown) = 0;
    FIELD(int, cooldown) = 0;
    FIELD(std::vector<std::string>, countryBlackList);
    FIELD(std::vector<std::string>, countryWhiteList);
    FIELD(double, rate) = 0;
    FIELD(double, timeRequireToEnableWhenRetryDungeon) = 900;
    FIELD(std::vector<int>, levelRange);  // lowest and highest hero level
};

class InterstitialAdsConfig : public IConfig {
    RECORD(InterstitialAdsConfig)
    FIELD(InterstitialAdsConfigStructure, config);
};

struct RandomDisplayFirstNameValue {
    RECORD(RandomDisplayFirstNameValue)
    FIELD(std::string, firstName);
};
struct RandomDisplayLastNameValue {
    RECORD(RandomDisplayLastNameValue)
    FIELD(std::string, lastname);
};

// Names for players who give none.
class RandomDisplayNameConfig : public IConfig {
    RECORD(RandomDisplayNameConfig)
    FIELD(OrderedMap<RandomDisplayFirstNameValue>, firstNames);
    // Comes from the copy that OnMapValue makes, not from firstNames directly, so a row added to
    // the map later does not show here.
    const std::vector<RandomDisplayFirstNameValue>& GetFirstNames() const { return m_firstName; }
    const std::vector<RandomDisplayLastNameValue>& GetLastName() const { return m_lastName; }
    void OnMapValue(std::string_view content) override;

private:
    std::vector<RandomDisplayFirstNameValue> m_firstName;
    std::vector<RandomDisplayLastNameValue> m_lastName;
};

// A downloadable bundle of assets.
struct AssetsBundleData {
    RECORD(AssetsBundleData)
    FIELD(std::string, bundleName);
    FIELD(std::string, host);
    FIELD(std::string, dir);
    FIELD(std::string, version);
    FIELD(int, size) = 0;
    // Joined with single slashes and no trimming: host "h", dir "d", version "2" and bundleName
    // "ui" give h/d/2/ui, and a slash at the end of host or dir would be doubled.
    std::string GetUrl() const { return host + "/" + dir + "/" + version + "/" + bundleName; }
};

class AssetsVersionConfig : public IConfig {
    RECORD(AssetsVersionConfig)
    FIELD(OrderedMap<AssetsBundleData>, assets);
    // The argument is compared with the map's key, not with the bundleName field of the row.
    const AssetsBundleData* GetAssetsBundleData(std::string_view bundleName) const { return assets.Find(bundleName); }
    std::vector<AssetsBundleData> GetList() const;  // the largest first
};

}
