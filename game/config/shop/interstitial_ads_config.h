/*
 * Describes the settings for interstitial ads as one record inside the table, with limits by
 * country and hero level.
 */
#pragma once
#include "game/config/config_manager.h"

namespace config {

struct InterstitialAdsConfigStructure {
    RECORD(InterstitialAdsConfigStructure)
    FIELD(int, countdown) = 0;
    FIELD(int, cooldown) = 0;
    FIELD(std::vector<std::string>, countryBlackList);
    FIELD(std::vector<std::string>, countryWhiteList);
    FIELD(double, rate) = 0;
    // Starts at 900, while the other numbers here start at 0.
    FIELD(double, timeRequireToEnableWhenRetryDungeon) = 900;
    FIELD(std::vector<int>, levelRange);  // lowest and highest hero level
};

class InterstitialAdsConfig : public IConfig {
    RECORD(InterstitialAdsConfig)
    FIELD(InterstitialAdsConfigStructure, config);
};

}
