#pragma once
#include "game/config/config_manager.h"

namespace config {

// The game's global constants. Addresses of online services are empty where there is no service.
struct GameConfig {
    RECORD(GameConfig)
    // Progress
    FIELD(std::optional<std::string>, highestDungeonPlayable);  // 3_10_HARD; dungeons beyond it are locked
    FIELD(std::string, highestDungeonUnlockWhenInit) = "1_1";   // where a new hero starts
    FIELD(int, hellModeMaxTombstone) = 0;
    FIELD(bool, enableSelectLanguageWhenInit) = true;

    // Prices and limits
    FIELD(int, resurrectionCost) = 50;
    FIELD(int, maxSkillPointCanPurchase) = 20;
    FIELD(int, crystalPerSkillPoint) = 10;
    FIELD(int, shopVendorResetTimeInSecond) = 0;

    // Boost items and potions
    FIELD(double, bonusExpGainTicketValue) = 1;
    FIELD(double, bonusSoulGainTicketvalue) = 1;
    FIELD(double, hpPotionValue) = 0.3f;
    FIELD(double, hpPotionCooldown) = 20;
    FIELD(int, initExpTicket) = 0;
    FIELD(int, initSoulTicket) = 0;
    FIELD(int, initAutoTicket) = 0;
    FIELD(int, initHpPotion) = 0;

    // Rewarded videos: so many times the run's own gain, for the n-th of a day
    FIELD(std::vector<int>, bonusExpFromWatchVodRate);
    FIELD(std::vector<int>, bonusSoulFromWatchVodRate);
    FIELD(double, videoAdRewardHitRate) = 0;

    // Saves, in seconds
    FIELD(int, loadDataCooldown) = 43200;
    FIELD(double, intervalAutoSaveToCloud) = 3600;
    FIELD(double, intervalSaveToCloud) = 600;

    // Online services
    FIELD(std::string, configFolderUrl);
    FIELD(std::string, crossPromotionUrl);
    FIELD(std::string, firebaseDatabaseUrl);
    FIELD(std::string, firebaseDatabaseUrlOfRaid);
    FIELD(std::string, firebaseStorageUrl);
    FIELD(int, firebaseStorageMaxAllowedSize) = 0;
    FIELD(std::string, arenaCurrentTimeInMillis);  // also the raid's clock
    FIELD(std::string, arenaJoinSeason);
    FIELD(std::string, arenaFindOpponent);
    FIELD(std::string, arenaUpdateDuelResult);
    FIELD(std::string, arenaGetUserMmrRank);
    FIELD(std::string, arenaGetLeaderboard);
    FIELD(std::string, arenaGetClaimReward);
    FIELD(std::string, arenaGetCurrentSeasonInfo);
    FIELD(std::string, arenaGetUserSeasonProgress);
    FIELD(std::string, arenaGetPreviousSeasonId);
    FIELD(std::string, arenaGetUserSeasonProgressesAndRewardStatus);
    FIELD(std::string, arenaGetDivisionLeaderboard);
    FIELD(std::string, raidGetLeaderboard);
    FIELD(std::string, raidGetRank);
    FIELD(std::string, raidGetUpdateBattleResult);
    FIELD(std::string, raidGetSeasonData);
    FIELD(std::string, raidFindParty);
    FIELD(std::string, raidGetUserProgress);
    FIELD(std::string, raidJoinSeason);

    static constexpr int DISPLAY_NAME_LENGTH[2] = {3, 14};  // shortest and longest

    // The bonus of the n-th watched video; later ones have the last bonus.
    int GetBonusExpFromWatchVodRate(int watchTimes) const {
        return GetValueFromArray(bonusExpFromWatchVodRate, watchTimes);
    }
    int GetBonusSoulFromWatchVodRate(int watchTimes) const {
        return GetValueFromArray(bonusSoulFromWatchVodRate, watchTimes);
    }
    static int GetValueFromArray(const std::vector<int>& values, int watchTimes);
};

class GameConfigConstant : public IConfig {
    RECORD(GameConfigConstant)
    FIELD(GameConfig, config);
};

}
