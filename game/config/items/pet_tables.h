#pragma once
#include "game/config/items/awaken_table.h"
#include "game/config/items/drop_tables.h"
#include "game/config/items/equipment_config.h"
#include "game/config/skill_stats.h"
#include "game/config/stat_rows.h"

// The kinds of pets, their looks, and what a new one may be rolled with.
namespace config {

// ---- Kinds

class PetSkillStats : public SkillStats {
    RECORD(PetSkillStats, SkillStats)
    FIELD(std::string, icon);
    FIELD(std::string, skillNameLocalize);
    FIELD(std::string, skillDescLocalize);
    FIELD(int, priority) = 0;    // a skill takes the place of a lesser one
    FIELD(int, skillGroup) = 0;  // screens show only the first skill of a group

    // A description that holds one of these is replaced by the text of that key, with the numbers of the buff.
    static constexpr std::string_view BUFF_WARCRY = "[BUFF_WARCRY_DESC_FORMAT]";
    static constexpr std::string_view BUFF_WILD_HOWL = "[BUFF_WILD_HOWL_DESC_FORMAT]";
    static constexpr std::string_view BUFF_BLESS = "[BUFF_BLESS_DESC_FORMAT]";
};

class PetConfig : public IConfig {
    RECORD(PetConfig)
    FIELD(OrderedMap<Ref<PetBasicStats>>, basic);                           // 1001_9
    FIELD(OrderedMap<Ref<PetSkillStats>>, skillStats);                      // 1001_9_1
    FIELD(OrderedMap<EquipmentEnhanceStatConstant>, statEnhanceConstants);  // by TierAndRarityKey
    FIELD(OrderedMap<EquipmentEnhanceStatToSoulConstant>, mainStatToSoulConstants);
    FIELD(OrderedMap<EquipmentSellPriceBase>, priceBases);
    FIELD(OrderedMap<EquipmentSellPriceConstant>, sellPriceConstants);
    FIELD(OrderedMap<AwakenEquipmentExpInfo>, awakenInfos);
    FIELD(OrderedMap<AwakenEquipmentConstant>, awakenConstant);

    Ref<PetBasicStats> FindHeroAdvanceStats(int groupId, int id) const;  // or none

    // Skills. Lists ascend by skill id.
    Ref<PetSkillStats> FindSkillStatsById(const std::string& id) const;           // raises for an unknown one
    Ref<PetSkillStats> GetSkillStats(int groupId, int subId, int skillId) const;  // or none
    std::vector<Ref<PetSkillStats>> GetAllSkillStats(int groupId, int subId) const;
    std::vector<std::string> ListAllSkillsBy(int groupId, int subId, bool isActiveSkill) const;
    std::vector<std::string> ListAllActiveAndPassiveSkills(int groupId, int subId) const;  // first the active ones

    // A missing row raises.
    const EquipmentEnhanceStatConstant& GetEquipmentEnhanceStatConstant(items::EquipmentTier tier,
                                                                        items::Rarity rarity) const;
    const EquipmentSellPriceBase& GetEquipmentSellPriceBase(items::EquipmentTier tier, items::Rarity rarity) const;
    const EquipmentEnhanceStatToSoulConstant& GetEquipmentEnhanceStatToSoulConstant(items::StatType statType) const;
    const EquipmentSellPriceConstant& GetEquipmentSellPriceConstant() const;

    // Both answer none for a missing row.
    const AwakenEquipmentExpInfo* GetAwakenEquipmentExpInfo(items::Rarity rarity, items::EquipmentTier tier) const;
    const AwakenEquipmentConstant* GetAwakenEquipmentConstant() const;
};

// ---- Looks

struct PetRarityRow {
    RECORD(PetRarityRow)
    FIELD(std::string, rarity);
    items::Rarity Rarity() const { return ToEnum<items::Rarity>(rarity); }
};

// One kind of pet in one rarity.
struct PetVisualAvailableInfo : PetRarityRow {
    RECORD(PetVisualAvailableInfo, PetRarityRow)
    FIELD(int, visualId) = 0;
    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(std::string, icon);
    FIELD(std::string, localizeName);
    FIELD(std::string, visualFolderParent);
    FIELD(std::string, prefabPath);  // empty: it has no figure
    FIELD(std::vector<std::string>, visualCategory);

    std::string GetPath() const { return visualFolderParent + prefabPath; }
};

class PetVisualConfig : public IConfig {
    RECORD(PetVisualConfig)
    FIELD(OrderedMap<PetVisualAvailableInfo>, pets);

    using Looks = std::vector<const PetVisualAvailableInfo*>;
    void OnMapValue(std::string_view content) override;

    Looks GetPetVisualAvailableInfosForRarity(items::Rarity rarity) const;
    // A miss is logged.
    Looks GetPetVisualAvailableInfosForRarity(items::Rarity rarity, const std::string& visualCategory) const;
    // An empty row stands for an unknown one.
    const PetVisualAvailableInfo& GetPetVisualAvailableInfo(int visualId) const;
    const PetVisualAvailableInfo& GetPetVisualAvailableInfoFromId(int groupId, int subId) const;

private:
    OrderedMap<Looks> dictVisualAvailableInfo;
};

// ---- Rolls

class PetGenerationConfig : public IConfig {
public:
    struct Row : PetRarityRow {
        RECORD(Row, PetRarityRow)
        FIELD(int, id) = 0;
    };
    struct MainStats : Row {
        RECORD(MainStats, Row)
        FIELD(int, grade) = 0;
        FIELD(std::vector<int>, value);  // the least, and the first that is too much
        FIELD(std::string, statType);
        items::EquipmentTier Grade() const { return items::EquipmentTier(grade); }
        items::StatType StatType() const;
    };
    struct BonusStatQuantity : Row {
        RECORD(BonusStatQuantity, Row)
        FIELD(std::vector<int>, quantity);  // one count, or least and most
    };
    using ShareStatQuantity = BonusStatQuantity;
    struct BonusStatValue : Row {
        RECORD(BonusStatValue, Row)
        FIELD(std::string, statsType);
        FIELD(std::vector<double>, value);  // least and most
        items::StatType StatType() const;
    };
    struct ShareStatValue : Row {
        RECORD(ShareStatValue, Row)
        FIELD(std::string, shareStatsType);
        FIELD(std::vector<double>, value);
        items::ShareStatType ShareStatType() const;
    };
    struct ShareStatInfo {
        RECORD(ShareStatInfo)
        FIELD(int, id) = 0;
        FIELD(std::string, shareStatType);
        FIELD(bool, alwayHas) = false;
        FIELD(std::string, descLocalize);
        FIELD(std::string, nameLocalize);
        items::ShareStatType ShareStatType() const;
    };

    RECORD(PetGenerationConfig)
    FIELD(OrderedMap<MainStats>, mainStatValues);
    FIELD(OrderedMap<BonusStatQuantity>, bonusStatsQuantities);
    FIELD(OrderedMap<BonusStatValue>, bonusStatsValues);
    FIELD(OrderedMap<ShareStatInfo>, shareStatsInfos);
    FIELD(OrderedMap<ShareStatQuantity>, shareStatsQuantities);
    FIELD(OrderedMap<ShareStatValue>, shareStatsValues);

    void OnMapValue(std::string_view content) override;

    // Lists ascend by type. A miss is logged, and gives what is empty.
    std::vector<const MainStats*> FindMainStats(items::Rarity rarity, items::EquipmentTier tier) const;
    BonusStatQuantity FindBonusStatQuantity(items::Rarity rarity) const;
    std::vector<const BonusStatValue*> FindBonusStatValues(items::Rarity rarity) const;
    ShareStatQuantity FindShareStatQuantity(items::Rarity rarity) const;
    std::vector<const ShareStatValue*> FindShareStatValues(items::Rarity rarity) const;

    const std::vector<items::ShareStatType>& GetShareStatAlwaysHas() const { return listShareStatInfosAlwaysHas; }
    const ShareStatInfo* GetShareStatInfo(items::ShareStatType type) const;  // or none

private:
    OrderedMap<std::vector<const MainStats*>> dictMainStatForRarity;
    OrderedMap<std::vector<const BonusStatValue*>> dictBonusStatForRarity;
    std::vector<items::ShareStatType> listShareStatInfosAlwaysHas;
    OrderedMap<std::vector<const ShareStatValue*>> dictShareStatForRarity;
};

using TierDropPercentage = GradeDropPercentage;

// A reward that becomes a rolled pet when it is granted.
struct RandomPet {
    RECORD(RandomPet)
    FIELD(int, id) = 0;
    FIELD(std::vector<std::string>, grades);    // 2=35
    FIELD(std::vector<std::string>, rarities);  // RARE=35
    FIELD(std::string, localizeName);
    FIELD(std::string, visualCategory);

    // Each raises for a text that it can't read.
    std::vector<RarityDropPercentage> GetRarityDropPercentages() const;
    std::vector<TierDropPercentage> GetTierDropPercentages() const;
};

class RandomPetConfig : public IConfig {
    RECORD(RandomPetConfig)
    FIELD(OrderedMap<RandomPet>, pets);

    const RandomPet* GetRandomPet(int randomPetId) const { return pets.Find(std::to_string(randomPetId)); }
};

}
