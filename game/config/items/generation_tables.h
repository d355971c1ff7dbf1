#pragma once
#include "game/config/config_manager.h"
#include "game/config/skill_stats.h"
#include "game/records/items/equipment.h"
#include "game/records/items/weapon_passives.h"

// What a rolled item may be made of. Look-ups take the first row that fits, in the order of the text, or give none.
namespace config {

// ---- Rows. They name members of enumerations by text; a wrong name raises when it is asked for.

struct RarityRow {
    RECORD(RarityRow)
    FIELD(int, id) = 0;
    FIELD(std::string, rarity);
    items::Rarity RarityValue() const;
    mutable std::optional<items::Rarity> parsedRarity;
};

struct MainStats : RarityRow {
    RECORD(MainStats, RarityRow)
    FIELD(int, grade) = 0;
    FIELD(double, min) = 0;
    FIELD(double, max) = 0;
};

struct BonusStatsType {
    RECORD(BonusStatsType)
    FIELD(int, id) = 0;
    FIELD(std::string, equipmentType);
    FIELD(std::string, statsType);
    FIELD(bool, availability) = false;
    items::EquipmentType EquipmentType() const { return ToEnum<items::EquipmentType>(equipmentType); }
    items::StatType StatsType() const { return ToEnum<items::StatType>(statsType); }
};

struct BonusStatsQuantity : RarityRow {
    RECORD(BonusStatsQuantity, RarityRow)
    FIELD(std::vector<int>, quantity);  // least and most
};

struct BonusStatsValue : RarityRow {
    RECORD(BonusStatsValue, RarityRow)
    FIELD(std::string, statsType);
    FIELD(std::vector<double>, value);     // least and most
    FIELD(std::vector<double>, oldValue);  // the range from which saved stats are moved into it
    items::StatType StatsType() const { return ToEnum<items::StatType>(statsType); }
};

struct RuneSlotAvailability : RarityRow {
    RECORD(RuneSlotAvailability, RarityRow)
    FIELD(std::string, equipmentType);
    FIELD(double, rateEachTryTime) = 0;  // 0 to 1
    FIELD(int, tryCount) = 0;
    items::EquipmentType EquipmentTypeValue() const { return ToEnum<items::EquipmentType>(equipmentType); }
};

struct WeaponPassiveSkillAvailability : RarityRow {
    RECORD(WeaponPassiveSkillAvailability, RarityRow)
    FIELD(double, rate) = 0;  // percent
};

// Entries of a distribution, written 2=35; their rates are fractions.
struct SkillCountRate {
    int count;
    double rate;
};
struct SkillIdRate {
    int id;
    double rate;
};
struct SkillLevelRate {
    int level;
    double rate;
};
struct SkillNameRate {
    items::WeaponPassiveSkillName name;
    double rate;
};
struct SkillLevelsBySkillId {
    int skillId;
    std::vector<SkillLevelRate> skillLevelRates;
};
struct SkillLevelsBySkillName {  // written Rage:1=80;2=20
    items::WeaponPassiveSkillName name;
    std::vector<SkillLevelRate> skillLevelRates;
};

// Which of his skills a hero's weapon raises, and how far.
struct WeaponActiveSkill : RarityRow {
    RECORD(WeaponActiveSkill, RarityRow)
    FIELD(std::string, characterId);
    FIELD(int, grade) = 0;
    FIELD(std::vector<std::string>, skillCounts);
    FIELD(std::vector<std::string>, skillIds);
    FIELD(std::vector<std::string>, skillLevels);

    void Parse();  // fills the following; raises unless each list sums to exactly 1 in single precision
    std::vector<SkillCountRate> skillCountValues;
    std::vector<SkillIdRate> skillIdValues;
    std::vector<SkillLevelsBySkillId> skillLevelsBySkillIdsValues;
};
using AncientActiveSkill = WeaponActiveSkill;

struct WeaponActiveSkillStats {
    RECORD(WeaponActiveSkillStats)
    FIELD(int, id) = 0;
    FIELD(std::string, characterId);
    FIELD(int, skillId) = 0;
    FIELD(int, skillLevel) = 0;
    FIELD(double, power) = 0;              // added to the skill's
    FIELD(double, cooldownReduction) = 0;  // seconds
    FIELD(std::string, localizeDescInSkillManager);
    FIELD(std::string, localizeDesc);
};

struct WeaponPassiveSkill : RarityRow {
    RECORD(WeaponPassiveSkill, RarityRow)
    FIELD(std::string, characterId);
    FIELD(int, grade) = 0;
    FIELD(std::vector<std::string>, skillNames);
    FIELD(std::vector<std::string>, skillLevelsBySkillNames);

    void Parse();  // fills the following; raises unless each list sums to exactly 1 in single precision
    std::vector<SkillNameRate> skillNameValues;
    std::vector<SkillLevelsBySkillName> skillLevelsBySkillNamesValues;
};

struct WeaponPassiveSkillValue {
    items::WeaponPassiveSkillValueEnum name;
    double value;
};

struct WeaponPassiveSkillStats {
    RECORD(WeaponPassiveSkillStats)
    FIELD(std::string, characterId);
    FIELD(std::string, name);
    FIELD(int, skillId) = 0;
    FIELD(int, skillLevel) = 0;
    FIELD(std::vector<std::string>, value);  // cooldown=12

    items::WeaponPassiveSkillName NameValue() const { return ToEnum<items::WeaponPassiveSkillName>(name); }
    void Parse();
    const std::vector<WeaponPassiveSkillValue>& Values() const { return v; }
    const WeaponPassiveSkillValue* Find(items::WeaponPassiveSkillValueEnum valueName) const;
    std::vector<WeaponPassiveSkillValue> v;
};

// ---- Tables

// The table of the first hero class, and the form of all others.
class JsonEquipmentDropConfig : public IConfig {
    RECORD(JsonEquipmentDropConfig)
    FIELD(OrderedMap<MainStats>, weaponMainStats);
    FIELD(OrderedMap<MainStats>, helmetArmorMainStats);
    FIELD(OrderedMap<MainStats>, chestArmorMainStats);
    FIELD(OrderedMap<MainStats>, pantArmorMainStats);
    FIELD(OrderedMap<MainStats>, accessoryMainStats);
    FIELD(OrderedMap<BonusStatsType>, bonusStatsTypes);
    FIELD(OrderedMap<BonusStatsQuantity>, bonusStatsQuantities);
    FIELD(OrderedMap<BonusStatsValue>, bonusStatsValues);
    FIELD(OrderedMap<WeaponActiveSkill>, weaponActiveSkills);
    FIELD(OrderedMap<WeaponActiveSkillStats>, weaponActiveSkillsStats);
    FIELD(OrderedMap<RuneSlotAvailability>, runeSlotAvailability);
    FIELD(OrderedMap<WeaponPassiveSkillStats>, weaponPassiveSkillsStats);
    FIELD(OrderedMap<WeaponPassiveSkill>, weaponPassiveSkills);
    FIELD(OrderedMap<WeaponPassiveSkillAvailability>, weaponPassivSkillAvailability);

    void OnMapValue(std::string_view content) override;
    static std::string CharacterKey(int groupId, int subId);

    // Stats. A grade is the number of a tier.
    static const MainStats* FindMainStats(const OrderedMap<MainStats>& rows, int grade, items::Rarity rarity);
    const MainStats* FindWeaponMainStats(int grade, items::Rarity rarity) const;
    const MainStats* FindHelmetMainStats(int grade, items::Rarity rarity) const;
    const MainStats* FindChestMainStats(int grade, items::Rarity rarity) const;
    const MainStats* FindPantMainStats(int grade, items::Rarity rarity) const;
    const MainStats* FindAccessoryMainStats(int grade, items::Rarity rarity) const;
    const BonusStatsQuantity* FindBonusStatsQuantity(items::Rarity rarity) const;
    std::vector<const BonusStatsType*> FindBonusStatsTypes(items::EquipmentType type) const;  // the available ones
    const BonusStatsValue* FindBonusStatsValue(items::Rarity rarity, items::StatType statType) const;

    // Rune slots.
    std::optional<int> FindRuneSlotCount(items::EquipmentType type, items::Rarity rarity) const;  // a draw for each try
    std::optional<int> FindMaxRuneSlotCount(items::EquipmentType type, items::Rarity rarity) const;

    // The skills that a weapon raises; a miss is logged.
    const WeaponActiveSkill* FindWeaponActiveSkill(int groupId, int subId, int grade, items::Rarity rarity) const;
    const WeaponActiveSkillStats* FindWeaponActiveSkillStats(int groupId, int subId, int skillId, int skillLevel) const;
    const WeaponActiveSkillStats* FindWeaponActiveSkillStats(const items::EquipmentSkillInfo& skill) const;
    const WeaponActiveSkillStats* FindMaxLevelWeaponActiveSkillStats(const items::EquipmentSkillInfo& skill) const;

    // The passive skills that it brings.
    bool IsPassiveSkillAvailableForWeaponOf(items::Rarity rarity) const;  // a draw
    const WeaponPassiveSkill* FindWeaponPassiveSkill(int groupId, int subId, int grade, items::Rarity rarity) const;
    const WeaponPassiveSkillStats* FindWeaponPassiveSkillStats(int groupId, int subId,
                                                               items::WeaponPassiveSkillName name, int level) const;
    std::vector<items::WeaponPassiveSkillName> listAllSkillNamesOfWeaponPassiveSkill(int groupId, int subId) const;

private:
    void CacheWeaponActiveSkillStats();
    const RuneSlotAvailability* FindRuneSlots(items::EquipmentType type, items::Rarity rarity) const;
    OrderedMap<const WeaponActiveSkillStats*> statsBySkillAndLevel, highestStatsBySkill;
};

class EquipmentGenerationConfigChar2 : public JsonEquipmentDropConfig {
    RECORD(EquipmentGenerationConfigChar2, JsonEquipmentDropConfig)
};
class EquipmentGenerationConfigChar3 : public JsonEquipmentDropConfig {
    RECORD(EquipmentGenerationConfigChar3, JsonEquipmentDropConfig)
};
class EquipmentGenerationConfigChar4 : public JsonEquipmentDropConfig {
    RECORD(EquipmentGenerationConfigChar4, JsonEquipmentDropConfig)
};
class EquipmentGenerationConfigChar5 : public JsonEquipmentDropConfig {
    RECORD(EquipmentGenerationConfigChar5, JsonEquipmentDropConfig)
};

// The cosmetics of every hero.
class JsonCosmeticEquipmentDropConfig : public JsonEquipmentDropConfig {
    RECORD(JsonCosmeticEquipmentDropConfig, JsonEquipmentDropConfig)
    FIELD(OrderedMap<MainStats>, wingsMainStats);
    const MainStats* FindWingsMainStats(int grade, items::Rarity rarity) const;
};

// Ancients and their skills. Of the inherited sheets they use those of bonus stats.
class AncientEquipmentConfig : public JsonEquipmentDropConfig {
    RECORD(AncientEquipmentConfig, JsonEquipmentDropConfig)
    FIELD(OrderedMap<MainStats>, ancientMainStats);
    FIELD(OrderedMap<AncientActiveSkill>, activeSkills);
    FIELD(OrderedMap<Ref<AncientActiveSkillStat>>, activeSkillStats);  // 0_0_7000_1
    FIELD(OrderedMap<Ref<SkillExtraStatConfig>>, statConfig);

    void OnMapValue(std::string_view content) override;
    const MainStats* FindAncientMainStats(int grade, items::Rarity rarity) const;
    const AncientActiveSkill* FindAncientActiveSkill(items::Rarity rarity, int grade) const;  // a miss is logged
    Ref<AncientActiveSkillStat> GetAncientActiveSkillStat(const items::SkillConfigId& id, int level) const;
    bool IsActiveSkill(std::string_view fullSkillId) const { return activeSkillStats.Contains(fullSkillId); }
    Ref<SkillExtraStatConfig> GetExtraStatConfig(SkillExtraStatType type) const;  // an empty one when there is none
};

// Picks the table of a hero class.
class EquipmentGenerationConfig : public Object {
public:
    explicit EquipmentGenerationConfig(Ref<ConfigManager> configManager = GetConfigManager())
        : configManager(std::move(configManager)) {}
    static bool HasTable(int groupId) { return groupId >= 1 && groupId <= 5; }
    Ref<JsonEquipmentDropConfig> GetEquipmentGenerationConfig(int groupId, int subId) const;  // raises without one
    Ref<JsonCosmeticEquipmentDropConfig> GetCosmeticEquipmentGenerationConfig(int groupId, int subId) const;
    Ref<AncientEquipmentConfig> GetAncientEquipmentConfig() const;

private:
    Ref<ConfigManager> configManager;
};

}

namespace items::EquipmentTools {
Ref<config::JsonEquipmentDropConfig> GetJsonEquipmentDropConfig(int groupId);  // raises for an unknown class
}
