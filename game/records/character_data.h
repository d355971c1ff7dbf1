#pragma once
#include "engine/core/callback.h"
#include "game/records/key_data.h"

// To look into one of the hero's records, include its header.
namespace app {
class FeatureUnlockedData;
}
namespace items {
class CharacterEquippedEquipmentData;
class CharacterSkillData;
class CraftingData;
class InventoryData;
class ItemLockData;
class MasteryData;
class PetEquippedData;
class RandomSeedData;
class SkillAndEquipmentPresetData;
enum class SkillPreset : int;
}
namespace live {
class CampaignData;
class DailyChallengeData;
class DailyLoginData;
class EventLoginData;
class EventWarData;
class FirstAnniversaryLoginData;
class FirstAnniversaryQuestData;
class XmasEventData;
}
namespace lobby {
class BloodyTowerProgressData;
class DungeonWatchVodData;
class WorldMapData;
}
namespace online {
class DuelArenaData;
class RaidData;
}
namespace services {
class CountryInfo;
class FacebookRewardData;
}
namespace shop {
class BundlePackageBoughtData;
class DoubleExpBoughtData;
class FirstTopUpBoughtData;
class FlashSaleEventData;
class LevelUpPackageBoughtData;
class NewLevelUpPackageBoughtData;
class NewSubscribePackageBoughtData;
class PiggyBankData;
class ShopVendorData;
class SubscribePackageBoughtData;
enum class PiggyBankType : int;
}
namespace tutorial {
class TutorialData;
}

namespace player_data {

class AchievementData;
class DailyQuestData;
class HellModeData;
class HighestValueData;

// Parts of a hero that travel to the cloud as compressed text.
class BaseCompressedData : public Object {
    RECORD(BaseCompressedData)
    FIELD(int, zLib) = 0;
    FIELD(std::vector<std::string>, values);
    FIELD(std::optional<std::string>, value);
    FIELD(int, chuckSize) = 0;
};
class CharacterCompressedData : public Object {
    RECORD(CharacterCompressedData)
    FIELD(OrderedMap<Ref<BaseCompressedData>>, compressedDatas);
};

// One hero with everything that he has and has done. Features change the records they find here, then ask for a save.
class MainCharacterData : public Object {
    RECORD(MainCharacterData)
    explicit MainCharacterData(int id = 0);

    // Currencies. They never fall below 0 nor leave the range; listeners get the amounts before and after, and the
    // source.
    int GetExp() const { return std::max(exp, 0); }
    int GetSoul() const { return std::max(soul, 0); }
    int GetCrystal() const { return std::max(crystal, 0); }
    void SetExp(int value) { exp = std::max(value, 0); }
    void AddSoul(int amount, const std::string& source);
    void AddCrystal(int amount, const std::string& source);
    void ConsumeSoul(int amount, const std::string& source);
    void ConsumeCrystal(int amount, const std::string& source);
    CallbackList<int, int, std::string> OnSoulChanged, OnCrystalChanged;
    void UpdateNewExpFormula(int newExp) {
        isUseNewExpFormula = true;
        SetExp(newExp);
    }

    void SetDeviceId(const std::string& id);  // the first one stays
    void AddTimePlayed(int seconds) { totalTimePlayed2 += std::max(seconds, 0); }

    // Records with a rule behind them; all others are read and replaced as members.
    Ref<shop::ShopVendorData> GetShopVendorData();
    Ref<shop::BundlePackageBoughtData> GetBundlePackageBoughtData();
    Ref<shop::LevelUpPackageBoughtData> GetOldLevelUpPackageBoughtData();
    Ref<services::FacebookRewardData> GetFacebookRewardData();
    Ref<tutorial::TutorialData> GetTutorialData();
    Ref<items::RandomSeedData> GetRandomSeedData();
    Ref<shop::PiggyBankData> GetPiggyBankData(shop::PiggyBankType type) const;
    // The PvP one stands in once it was set up.
    Ref<items::SkillAndEquipmentPresetData> GetPreset(items::SkillPreset preset) const;
    void SetPreset(items::SkillPreset preset, const Ref<items::SkillAndEquipmentPresetData>& data);  // keeps a copy
    // The current one; ended ones stay in the list.
    Ref<shop::SubscribePackageBoughtData> GetOldSubscriptionPackageBoughtData();
    Ref<shop::NewSubscribePackageBoughtData> GetNewSubscriptionPackageBoughtData();
    Ref<live::DailyLoginData> GetDailyLoginData() const;  // the latest calendar, or none
    void AddNewDailyLoginData(const Ref<live::DailyLoginData>& data);

    // Level-up packages, in the order bought.
    void BoughtNewLevelUpPackage(int productId);
    bool HasBoughtLevelUpPackageWithProductId(int productId) const;
    Ref<shop::NewLevelUpPackageBoughtData> GetLatestLevelUpPackageBought() const;  // none before the first

    // The event war. The current event's record is made when it is first asked for; without a current event, that of
    // older saves stands in.
    static inline std::string (*currentEventWarId)() = nullptr;  // live/war sets it
    Ref<live::EventWarData> GetEventWarData();
    int EventWarToken();
    void AddEventWarToken(int token, const std::string& source);
    Ref<live::DailyChallengeData> GetDailyChallengeData();
    void AddNewEventWarData(const Ref<live::EventWarData>& data);  // unless its event was joined before
    bool IsJoinedEventWar(std::string_view eventId) const { return eventWarDatas.Contains(eventId); }
    std::vector<Ref<live::EventWarData>> GetAllEventWarDatas() const;
    Ref<live::EventWarData> GetOldEventWarData() const { return eventWarData; }
    void RemoveOldEventWarData() { eventWarData = nullptr; }

    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(int, id) = 0;
    FIELD(int, exp) = 0;
    FIELD(int, soul) = 0;
    FIELD(int, crystal) = 0;
    FIELD(Ref<items::InventoryData>, inventoryData);
    FIELD(Ref<services::FacebookRewardData>, facebookRewardData);
    FIELD(bool, isUseNewExpFormula) = false;
    FIELD(double, realMoneySpent) = 0;
    FIELD(std::string, displayName) = "Guest";
    FIELD(int, timeCreateCharacter) = 0;
    FIELD(int, totalTimePlayed2) = 0;
    FIELD(BaseKeyData, stamina);
    FIELD(BaseKeyData, videoPoint);
    FIELD(Ref<items::CharacterEquippedEquipmentData>, _characterEquippedEquipmentData);
    FIELD(Ref<items::ItemLockData>, equipmentLockData);
    FIELD(Ref<items::CharacterSkillData>, characterSkillData);
    FIELD(Ref<shop::ShopVendorData>, shopVendorData);
    FIELD(OrderedMap<Ref<live::DailyLoginData>>, dailyLoginDatas);
    FIELD(Ref<AchievementData>, achievementData);
    FIELD(Ref<HighestValueData>, highestValueData);
    FIELD(Ref<shop::LevelUpPackageBoughtData>, levelUpPackageBoughtData);
    FIELD(Ref<lobby::BloodyTowerProgressData>, bloodyTowerProgressData);
    FIELD(Ref<shop::BundlePackageBoughtData>, BundlePackageBoughtData);
    FIELD(std::vector<Ref<shop::SubscribePackageBoughtData>>, subscribePackageBoughtDatas);
    FIELD(Ref<HellModeData>, hellModeData);
    FIELD(Ref<tutorial::TutorialData>, tutorialData);
    FIELD(Ref<DailyQuestData>, dailyQuestData);
    FIELD(Ref<lobby::WorldMapData>, worldMapData);
    FIELD(Ref<services::CountryInfo>, CountryInfo);
    FIELD(int, skillPointPurchased) = 0;
    FIELD(Ref<shop::FirstTopUpBoughtData>, firstTopUpBoughtData);
    FIELD(std::vector<Ref<shop::NewLevelUpPackageBoughtData>>, levelUpPackageBoughtDatas);
    FIELD(std::vector<Ref<shop::NewSubscribePackageBoughtData>>, newSubscribePackageBoughtDatas);
    FIELD(int, freeSubscribePackageBoughtCount) = 0;
    FIELD(Ref<app::FeatureUnlockedData>, featureUnlocked);
    FIELD(Ref<lobby::DungeonWatchVodData>, dungeonWatchVodData);
    FIELD(Ref<items::MasteryData>, masteryData);
    FIELD(Ref<shop::PiggyBankData>, piggyBankData);
    FIELD(Ref<online::DuelArenaData>, duelArenaData);
    FIELD(std::optional<std::string>, deviceId);
    FIELD(Ref<items::PetEquippedData>, petEquippedData);
    FIELD(Ref<live::FirstAnniversaryQuestData>, firstAnniversaryQuestData);
    FIELD(Ref<live::FirstAnniversaryLoginData>, firstAnniversaryLoginData);
    FIELD(Ref<online::RaidData>, raidData);
    FIELD(Ref<items::CraftingData>, craftingData);
    FIELD(Ref<items::RandomSeedData>, randomSeedData);
    FIELD(Ref<live::XmasEventData>, xmasEventData);
    FIELD(Ref<shop::PiggyBankData>, crystalPiggyBankData);
    FIELD(Ref<shop::DoubleExpBoughtData>, doubleExpBoughtData);
    FIELD(Ref<shop::FlashSaleEventData>, flashSaleEventData);
    FIELD(Ref<items::SkillAndEquipmentPresetData>, pvePresetData);
    FIELD(Ref<items::SkillAndEquipmentPresetData>, pvpPresetData);
    FIELD(Ref<live::CampaignData>, sevenDayCampaignData);
    FIELD(BaseKeyData, videoTicket);
    FIELD(int, videoTicketsToCome) = 0;  // paid for: each new day fills up to the day's number of them
    FIELD(Ref<CharacterCompressedData>, compressedData);
    FIELD(Ref<live::EventWarData>, eventWarData);
    FIELD(Ref<live::EventLoginData>, eventLoginData);
    FIELD(OrderedMap<Ref<live::EventWarData>>, eventWarDatas);
    FIELD(std::string, eventWarLastestId);
    FIELD(int, level) = 0;           // in snapshots for other players only
    FIELD(std::int64_t, power) = 0;  // in snapshots for other players only
    FIELD(std::optional<std::string>, firebaseUID);

private:
    void SetCurrency(int& stored, int before, std::int64_t requested, CallbackList<int, int, std::string>& listeners,
                     const std::string& source);
};

}

extern template const engine::Type* engine::TypeOf<player_data::MainCharacterData>();
