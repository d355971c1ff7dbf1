#pragma once
#include "game/config/items/generation_tables.h"

// An ancient carries one charged skill, which grows by taking in other ancients. These are its numbers.
namespace config {

struct AncientMaterialInfo {
    RECORD(AncientMaterialInfo)
    FIELD(std::string, rarity);
    FIELD(int, exp) = 0;
    items::Rarity Rarity() const { return ToEnum<items::Rarity>(rarity); }
};

// The step to one level.
struct AncientExpInfo {
    RECORD(AncientExpInfo)
    FIELD(int, level) = 0;
    FIELD(int, soulRequire) = 0;         // for each material, when the ancient ends at this level
    FIELD(int, materialRequire) = 0;     // the step takes so many ..
    FIELD(std::string, materialRarity);  // .. of these
    items::Rarity Rarity() const { return ToEnum<items::Rarity>(materialRarity); }
};

class AncientEnhancementConfig : public IConfig {
    RECORD(AncientEnhancementConfig)
    FIELD(OrderedMap<AncientMaterialInfo>, materials);  // by rarity
    FIELD(OrderedMap<AncientExpInfo>, rareExp);
    FIELD(OrderedMap<AncientExpInfo>, legendaryExp);
    FIELD(OrderedMap<AncientExpInfo>, ultimateExp);

    void OnMapValue(std::string_view content) override;

    std::vector<const AncientExpInfo*> GetExpInfos(items::Rarity rarity) const;  // ascending by level
    const AncientExpInfo* GetExpInfo(items::Rarity rarity, int level) const;     // or none
    const AncientMaterialInfo* GetMaterialInfo(items::Rarity rarity) const;      // or none

private:
    Dictionary<items::Rarity, std::vector<const AncientExpInfo*>> dict;
};

}

namespace items::AncientUtils {
using SkillRow = config::AncientActiveSkillStat;

Ref<config::AncientEquipmentConfig> Config();
Ref<config::AncientEnhancementConfig> EnhancementConfig();
inline bool IsFeatureEnabled() { return true; }

inline bool IsAncientSkill(const SkillConfigId& id) { return id.IsAncient(); }
inline bool IsAncientSkill(std::string_view id) { return SkillConfigId(id).IsAncient(); }
Ref<SkillRow> GetActiveSkillStat(int id, int level);    // or none
const SkillRow& RowOf(const AncientSkill& skill);       // raises without one
int GetMaxCharge(std::string_view skillId, int level);  // of 0_0_7000

// ---- Experience and levels. A progress of 3.25 is level 3, and a quarter of the way on.

int ConvertToExp(Rarity rarity);  // what one material gives
int GetExpRequire(const config::AncientExpInfo& step);
int GetTotalMaterialExp(const Equipments& materials);
float GetAncientSkillLevelProgress(const ChargedAncientSkill& skill, int maxLevel);
int GetEnhancedLevel(const ChargedAncientSkill& skill, int maxLevel);
int GetSkillPowerLevel(const EquipmentCollectData& item);     // 1 for an item without a skill
int GetMaxSkillPowerLevel(const EquipmentCollectData& item);  // 1 for an item without a skill
float GetPowerLevelProgressWithMaterials(const EquipmentCollectData& main, const Equipments& materials);
// What so many materials cost, or none where the table has no price.
std::optional<int> GetEnhanceSoulCost(const EquipmentCollectData& main, int targetLevel, int count);

// ---- What a skill does at a level: evenly from its row's `min` values to its `max` ones.

double GetAncientSkillPower(const SkillRow& row, int level);
double GetAncientSkillPower(const ChargedAncientSkill& skill, const SkillRow& row);
double GetCooldown(const SkillRow& row, int level);
std::vector<config::SkillExtraStat> GetAncientSkillExtraStats(const SkillRow& row, int level);
double GetPower(const ChargedAncientSkill& skill, const SkillRow& row);  // in percent, with two decimals
double GetSkillPower(const ChargedAncientSkill& skill);

// ---- The minds that cast them in a hero's place

std::string GetAIName(int skillId);  // empty for an unknown skill
std::vector<std::string> GetAINames();

}
