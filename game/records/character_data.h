#pragma once
#include "game/records/feature_unlocked.h"
#include "game/records/items/crafting_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/event_data.h"
#include "game/records/quest_data.h"
#include "game/records/progress_data.h"
#include "game/records/arena_data.h"
#include "game/records/raid_data.h"
#include "game/records/social_data.h"
#include "game/records/bought_data.h"
#include "game/records/tutorial_data.h"

namespace player_data {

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
    void AddSoul(int amount, const std::string& source, RewardReason reason);
    void AddCrystal(int amount, const std::string& source, RewardReason reason);
    void ConsumeSoul(int amount, const std::string& source, Reason reason);
    void ConsumeCrystal(int amount, const std::string& source, Reason reason);
    CallbackList<int, int, std::string> OnSoulChanged, OnCrystalChanged;
    void UpdateNewExpFormala(int newExp) {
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
    Ref<shop::PiggyBankData> GetPiggyBankData(shop::PiggyBankType type) const {
        return type == shop::PiggyBankType::SOUL ? piggyBankData : crystalPiggyBankData;
    }
    Ref<items::SkillAndEquipmentPresetData> GetPreset(
        items::SkillPreset preset) const;  // the PvP one stands in once it was set up
    void SetPreset(items::SkillPreset preset, const Ref<items::SkillAndEquipmentPresetData>& data);  // keeps a copy
    Ref<shop::SubscribePackageBoughtData>
    GetOldSubscriptionPackageBoughtData();  // the current one; ended ones stay in the list
    Ref<shop::NewSubscribePackageBoughtData> GetNewSubscriptionPackageBoughtData();
    bool HasBoughtLevelUpPackageWithProductId(int productId) const;
    Ref<live::DailyLoginData> GetDailyLoginData() const;  // the latest calendar, or none
    void AddNewDailyLoginData(const Ref<live::DailyLoginData>& data);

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
    FIELD(Ref<items::ItemLockData>, equipmentLockData) = Make<items::ItemLockData>();
    FIELD(Ref<items::CharacterSkillData>, characterSkillData);
    FIELD(Ref<shop::ShopVendorData>, shopVendorData);
    FIELD(OrderedMap<Ref<live::DailyLoginData>>, dailyLoginDatas);
    FIELD(Ref<AchievementData>, achievementData) = Make<AchievementData>();
    FIELD(Ref<HighestValueData>, highestValueData) = Make<HighestValueData>();
    FIELD(Ref<shop::LevelUpPackageBoughtData>, levelUpPackageBoughtData) = Make<shop::LevelUpPackageBoughtData>();
    FIELD(Ref<lobby::BloodyTowerProgressData>, bloodyTowerProgressData) = Make<lobby::BloodyTowerProgressData>();
    FIELD(Ref<shop::BundlePackageBoughtData>, BundlePackageBoughtData);
    FIELD(std::vector<Ref<shop::SubscribePackageBoughtData>>, subscribePackageBoughtDatas);
    FIELD(Ref<HellModeData>, hellModeData) = Make<HellModeData>();
    FIELD(Ref<tutorial::TutorialData>, tutorialData) = Make<tutorial::TutorialData>();
    FIELD(Ref<DailyQuestData>, dailyQuestData) = Make<DailyQuestData>();
    FIELD(Ref<lobby::WorldMapData>, worldMapData);
    FIELD(Ref<services::CountryInfo>, CountryInfo) = Make<services::CountryInfo>();
    FIELD(int, skillPointPurchased) = 0;
    FIELD(Ref<shop::FirstTopUpBoughtData>, firstTopUpBoughtData) = Make<shop::FirstTopUpBoughtData>();
    FIELD(std::vector<Ref<shop::NewLevelUpPackageBoughtData>>, levelUpPackageBoughtDatas);
    FIELD(std::vector<Ref<shop::NewSubscribePackageBoughtData>>, newSubscribePackageBoughtDatas);
    FIELD(int, freeSubscribePackageBoughtCount) = 0;
    FIELD(Ref<app::FeatureUnlockedData>, featureUnlocked) = Make<app::FeatureUnlockedData>();
    FIELD(Ref<lobby::DungeonWatchVodData>, dungeonWatchVodData) = Make<lobby::DungeonWatchVodData>();
    FIELD(Ref<items::MasteryData>, masteryData) = Make<items::MasteryData>();
    FIELD(Ref<shop::PiggyBankData>, piggyBankData) = Make<shop::PiggyBankData>();
    FIELD(Ref<online::DuelArenaData>, duelArenaData) = Make<online::DuelArenaData>();
    FIELD(std::optional<std::string>, deviceId);
    FIELD(Ref<items::PetEquippedData>, petEquippedData) = Make<items::PetEquippedData>();
    FIELD(Ref<live::FirstAnniversaryQuestData>, firstAnniversaryQuestData) = Make<live::FirstAnniversaryQuestData>();
    FIELD(Ref<live::FirstAnniversaryLoginData>, firstAnniversaryLoginData) = Make<live::FirstAnniversaryLoginData>();
    FIELD(Ref<online::RaidData>, raidData) = Make<online::RaidData>();
    FIELD(Ref<items::CraftingData>, craftingData) = Make<items::CraftingData>();
    FIELD(Ref<items::RandomSeedData>, randomSeedData) = Make<items::RandomSeedData>();
    FIELD(Ref<live::XmasEventData>, xmasEventData) = Make<live::XmasEventData>();
    FIELD(Ref<shop::PiggyBankData>, crystalPiggyBankData) = Make<shop::PiggyBankData>();
    FIELD(Ref<shop::DoubleExpBoughtData>, doubleExpBoughtData) = Make<shop::DoubleExpBoughtData>();
    FIELD(Ref<shop::FlashSaleEventData>, flashSaleEventData) = Make<shop::FlashSaleEventData>();
    FIELD(Ref<items::SkillAndEquipmentPresetData>, pvePresetData) = Make<items::SkillAndEquipmentPresetData>();
    FIELD(Ref<items::SkillAndEquipmentPresetData>, pvpPresetData) = Make<items::SkillAndEquipmentPresetData>();
    FIELD(Ref<live::CampaignData>, sevenDayCampaignData) = Make<live::CampaignData>();
    FIELD(BaseKeyData, videoTicket);
    FIELD(Ref<CharacterCompressedData>, compressedData) = Make<CharacterCompressedData>();
    FIELD(Ref<live::EventWarData>, eventWarData) = Make<live::EventWarData>();
    FIELD(Ref<live::EventLoginData>, eventLoginData) = Make<live::EventLoginData>();
    FIELD(OrderedMap<Ref<live::EventWarData>>, eventWarDatas);
    FIELD(std::string, eventWarLastestId);
    FIELD(int, level) = 0;  // this and power: in snapshots for other players only
    FIELD(std::int64_t, power) = 0;
    FIELD(std::optional<std::string>, firebaseUID);

private:
    void SetCurrency(int& stored, int before, std::int64_t requested, CallbackList<int, int, std::string>& listeners,
                     const std::string& source);
};

}
