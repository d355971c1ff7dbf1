#pragma once
#include "engine/io/preferences.h"

namespace player_data {

// The keys under which features keep their settings and marks on this device. "{0}" stands for a product or scene:
// fmt::format fills it.
struct PreferenceStore : engine::Preferences {
    // For a mark that each hero has of his own. That of an account's first hero has no number.
    static std::string OfHero(const std::string& key, int heroId) {
        return heroId > 1 ? key + "_" + std::to_string(heroId) : key;
    }

    static constexpr const char* MUTE_SOUND = "muteSound";
    static constexpr const char* MUTE_MUSIC = "muteMusic";
    static constexpr const char* FPS = "Fps";
    static constexpr const char* DISABLE_NOTI = "sendNoti";
    static constexpr const char* DISABLE_DAMAGE_TEXT = "dmgText";
    static constexpr const char* CACHE_CHANGE_LANGUAGE = "cacheChangeLanguage";
    static constexpr const char* HAS_INIT_LANGUAGE = "hasInitLanguage";
    static constexpr const char* DEATH_PENALTY_FULL_WARNING_ENABLE = "dpfwe0709";

    // Boost items used in the next dungeon; the auto ticket is off unless switched on
    static constexpr const char* USE_HP_POTION = "useHpPotion";
    static constexpr const char* USE_EXP_TICKET = "useExpTicket";
    static constexpr const char* USE_SOUL_TICKET = "useSoulTicket";
    static constexpr const char* USE_AUTO_TICKET = "useAutoTicket";

    static constexpr const char* LAST_TIME_LOAD_DATA = "lastTimeLoadData";  // from the cloud
    static constexpr const char* LAST_VERSION_PLAY = "lastVersionPlay";
    static constexpr const char* FB_TOKEN = "fbToken";

    static constexpr const char* DAILY_CHALLENGE_DIFFICULTY = "dailyChallengeDifficulty";  // last entered

    // Marks of buttons and offers already seen
    static constexpr const char* MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY = "bloodyTowerMainSceneNotyfy";
    static constexpr const char* CHALLENGE_MAP_BUTTON_BLOODYTOWER_NOTIFY = "bloodyTowerChallengeMapNotify";
    static constexpr const char* CHALLENGE_MAP_BUTTON_RAID_NOTIFY = "raidChallengeMapNotify";
    static constexpr const char* CHALLENGE_MAP_BUTTON_DAILY_NOTIFY = "dailyChallengeMapNotify";
    static constexpr const char* HAS_VIEW_SUBSCRIBE_PACKAGE = "hasShowSubscribePackage";
    static constexpr const char* LAST_PRODUCT_ID_OF_LEVELUP_PACKAGE_VIEW = "lastLevelUpPackageView";
    static constexpr const char* CLICK_RUNE_PACK = "clickRunePack";
    static constexpr const char* CLICK_PET_PACK = "clickPetPack";
    static constexpr const char* CLICK_ANCIENT_PACK = "clickAncientPack";
    static constexpr const char* SHOW_DOUBLE_EXP_PACKAGE = "showDoubleExpPacakge";
    static constexpr const char* SKIP_DUNGEON_WIN_BONUS = "dungeonWinBonus";
    static constexpr const char* LEVELUP_PACKAGE_SKIP_FOR_TODAY = "levelUpPackageSkip";
    static constexpr const char* BUNDLE_PACKAGE_ONE_PRODUCT_SKiP_FOR_TODAY = "bundlePacakgeOneProductSkip_{0}";
    static constexpr const char* BUNDLE_PACKAGE_THREE_PRODUCT_SKIP_FOR_TODAY = "bundlePackageAllProductSkip_{0}";

    // When something was last shown, in seconds of the game's clock
    static constexpr const char* LAST_TIME_SHOW_DAILYLOGIN = "lastTimeShowDailyLogin";
    static constexpr const char* LAST_TIME_SHOW_DUNGEON_WIN_BONUS = "lastTimeShowDungeonWinBonus";
    static constexpr const char* LAST_TIME_SHOW_ASK_FOR_RATE = "lastTimeShowAskForRate";
    static constexpr const char* LAST_TIME_SHOW_BUNDLE_PACKAGE_ONE_PRODUCT = "bundlePackageOneProduct_{0}";
    static constexpr const char* LAST_TIME_SHOW_BUNDLE_PACKAGE_THREE_PRODUCT = "lastTimeBundlePackageAllProduct_{0}";
    static constexpr const char* LAST_TIME_SHOW_BUNDLE_PACKAGE_IN_SCENE = "lastTimeShowBundlePackageInScene_{0}";
    static constexpr const char* LAST_TIME_SHOW_DOUBLE_PACKAGE_VALUE_EVENT_BANNER =
        "lastTimeShowDoublePackageValueEvent";
    static constexpr const char* LAST_TIME_SHOW_XMAS_EVENT_BANNER = "lastTimeShowXmasEventBanner";
    static constexpr const char* LAST_TIME_SHOW_CAMPAIGN = "lastTimeShowCampaign";
    static constexpr const char* LAST_TIME_SHOW_SUBSCRIBE_PACKAGE = "lastTimeShowSubscribePackage";
    static constexpr const char* LAST_TIME_SHOW_EVENT_WAR = "lastTimeShowEventWar";
};

}
