/*
 * Computes how ancient equipment grows and what its skills do at each level. Experience from
 * materials is spent step by step along the sheet of the item's rarity, which gives a level with a
 * fraction. That level then places power, cooldown and extra stats between the two ends held in
 * the skill's row. The sheets are sorted when the config loads, and the formulas fetch the configs
 * on every call.
 */
#include "game/config/items/ancient_formulas.h"
#include "engine/core/text.h"
#include "game/records/saturated.h"

namespace config {
using items::Rarity;

static const Tables<AncientEnhancementConfig> tables;

// The result points into the sheet, so the sheet must outlive it and stay unchanged.
static std::vector<const AncientExpInfo*> ByLevel(const OrderedMap<AncientExpInfo>& sheet) {
    std::vector<const AncientExpInfo*> rows;
    for (auto& [key, row] : sheet) rows.push_back(&row);
    std::ranges::sort(rows, {}, &AncientExpInfo::level);
    // Sorting has put equal levels side by side. A repeated level would be charged twice in the
    // progress, and GetExpInfo would see only one of the rows.
    if (auto twice = std::ranges::adjacent_find(rows, {}, &AncientExpInfo::level); twice != rows.end())
        Raise(ErrorKind::BadData, fmt::format("the level {} of ancients stands twice", (*twice)->level));
    return rows;
}

void AncientEnhancementConfig::OnMapValue(std::string_view) {
    dict[Rarity::RARE] = ByLevel(rareExp);
    dict[Rarity::LEGENDARY] = ByLevel(legendaryExp);
    dict[Rarity::ULTIMATE] = ByLevel(ultimateExp);
}

// Rarities other than the three filled above have no steps, so their skills stay at progress 1.
std::vector<const AncientExpInfo*> AncientEnhancementConfig::GetExpInfos(Rarity rarity) const {
    if (auto* rows = dict.Find(rarity)) return *rows;
    return {};
}

const AncientExpInfo* AncientEnhancementConfig::GetExpInfo(Rarity rarity, int level) const {
    for (auto* row : GetExpInfos(rarity))
        if (row->level == level) return row;
    return nullptr;
}

const AncientMaterialInfo* AncientEnhancementConfig::GetMaterialInfo(Rarity rarity) const {
    return materials.Find(ToText(rarity));
}

}

namespace items::AncientUtils {
using player_data::Saturated;

Ref<config::AncientEquipmentConfig> Config() { return config::GetConfig<config::AncientEquipmentConfig>(); }

Ref<config::AncientEnhancementConfig> EnhancementConfig() {
    return config::GetConfig<config::AncientEnhancementConfig>();
}

Ref<SkillRow> GetActiveSkillStat(int id, int level) {
    return Config()->GetAncientActiveSkillStat(AncientSkillConfigId(id), level);
}

// For callers that can't go on without the row: a missing level raises here, where
// GetActiveSkillStat gives an empty Ref.
const SkillRow& RowOf(const AncientSkill& skill) {
    if (auto row = GetActiveSkillStat(skill.id, skill.level)) return *row;
    Raise(ErrorKind::MissingKey, fmt::format("the ancient skill {} has no level {}", skill.id, skill.level));
}

int GetMaxCharge(std::string_view skillId, int level) {
    return RowOf({SkillConfigId(skillId).skillId, level}).maxCharge;
}

// ---- Experience and levels

int ConvertToExp(Rarity rarity) {
    auto* material = EnhancementConfig()->GetMaterialInfo(rarity);
    // A rarity without a material row is worth nothing, both as a material and as the price of a
    // step.
    return material ? material->exp : 0;
}

int GetExpRequire(const config::AncientExpInfo& step) {
    // The product is taken in 64 bits, so it is exact before Saturated brings it to an int.
    return Saturated(std::int64_t(ConvertToExp(step.Rarity())) * step.materialRequire);
}

int GetTotalMaterialExp(const Equipments& materials) {
    std::int64_t exp = 0;
    for (auto& material : materials) exp += ConvertToExp(material->Rarity());
    return Saturated(exp);
}

// Starts at level 1 and pays the steps in order; the part paid of the next one becomes the
// fraction. With level 2 for 100 and level 3 for 200, 250 exp pays the first, leaves 150 and gives
// 2.75. Once every step is paid the result is the last level, and maxLevel caps it in any case.
float GetAncientSkillLevelProgress(const ChargedAncientSkill& skill, int maxLevel) {
    int exp = skill.exp;
    float progress = 1;
    for (auto* step : EnhancementConfig()->GetExpInfos(skill.rarity)) {
        const int required = GetExpRequire(*step);
        if (exp < required) {
            // A step costing 0 gets here only with negative exp, and the test keeps it from
            // dividing by zero.
            progress += required == 0 ? 0 : float(exp) / float(required);
            break;
        }
        exp -= required;
        progress = float(step->level);
    }
    return std::min(progress, float(maxLevel));
}

int GetEnhancedLevel(const ChargedAncientSkill& skill, int maxLevel) {
    return ToWhole(GetAncientSkillLevelProgress(skill, maxLevel));
}

// Only the first ancient skill counts; an item without one has level 1.
int GetSkillPowerLevel(const EquipmentCollectData& item) {
    auto skills = item.GetAncientSkillsWithCharge();
    return skills.empty() ? 1 : GetEnhancedLevel(skills[0], RowOf(skills[0]).maxEnhancedLevel);
}

int GetMaxSkillPowerLevel(const EquipmentCollectData& item) {
    auto& skills = item.configId->ancientSkills;
    return skills.empty() ? 1 : RowOf(skills[0]).maxEnhancedLevel;
}

// What the level would become if the materials were consumed. Without an ancient skill this is 0,
// while GetSkillPowerLevel gives 1.
float GetPowerLevelProgressWithMaterials(const EquipmentCollectData& main, const Equipments& materials) {
    auto skills = main.GetAncientSkillsWithCharge();
    if (skills.empty()) return 0;
    auto& skill = skills[0];
    skill.exp = Saturated(std::int64_t(skill.exp) + GetTotalMaterialExp(materials));
    return GetAncientSkillLevelProgress(skill, RowOf(skill).maxEnhancedLevel);
}

// Uses the row of the target level alone: 3 materials at 200 souls cost 600. An empty result means
// there is no such level, which differs from a cost of 0.
std::optional<int> GetEnhanceSoulCost(const EquipmentCollectData& main, int targetLevel, int count) {
    auto* step = EnhancementConfig()->GetExpInfo(main.Rarity(), targetLevel);
    if (!step) return {};
    return Saturated(std::int64_t(count) * step->soulRequire);
}

// ---- What a skill does

static double Between(double first, double last, const SkillRow& row, int level) {
    const int steps = row.maxEnhancedLevel - 1;
    // Level 3 of 5 is 2 steps out of 4, so halfway; from 1 to 3 that gives 2. Levels outside the
    // range stay at the ends, and a skill with a single level takes the last value.
    const float way = steps == 0 ? 1 : std::clamp(float(level - 1) / float(steps), 0.0f, 1.0f);
    return first + (last - first) * way;
}

double GetAncientSkillPower(const SkillRow& row, int level) {
    return Between(row.minScalePower, row.maxScalePower, row, level);
}

double GetAncientSkillPower(const ChargedAncientSkill& skill, const SkillRow& row) {
    return GetAncientSkillPower(row, GetEnhancedLevel(skill, row.maxEnhancedLevel));
}

// The min value belongs to level 1 and the max value to the top level, so the cooldown falls with
// the level when min is the larger number.
double GetCooldown(const SkillRow& row, int level) { return Between(row.minCooldown, row.maxCooldown, row, level); }

std::vector<config::SkillExtraStat> GetAncientSkillExtraStats(const SkillRow& row, int level) {
    // Both lists are paired by position, so each first value needs an end; surplus ends are
    // ignored.
    if (row.MaxExtraStats.size() < row.MinExtraStats.size())
        Raise(ErrorKind::BadData, fmt::format("the ancient skill {} lacks the end of an extra stat", row.skillId));
    std::vector<config::SkillExtraStat> stats;
    // As each turn adds one stat, stats.size() is the index of the current pair.
    for (auto& first : row.MinExtraStats)
        stats.emplace_back(first.Type, Between(first.Value, row.MaxExtraStats[stats.size()].Value, row, level));
    return stats;
}

double GetPower(const ChargedAncientSkill& skill, const SkillRow& row) {
    // Turns the factor into percent, so 1.5 becomes 150.
    return RoundAway(GetAncientSkillPower(skill, row) * 100, 2);
}

double GetSkillPower(const ChargedAncientSkill& skill) { return GetPower(skill, RowOf(skill)); }

// ---- Minds

std::string GetAIName(int skillId) {
    auto row = GetActiveSkillStat(skillId, 1);
    // A skill named Fire Ball gives ANCIENT_FireBall; without a row for level 1 the name is empty.
    return row ? "ANCIENT_" + Replace(row->name, " ", "") : "";
}

std::vector<std::string> GetAINames() {
    constexpr int firstSkill = 7000, lastSkill = 7009;
    std::vector<std::string> names{"ANCIENT_ITEM_DEFAULT"};
    // Both ends are included, and a skill without a row still adds its empty name.
    for (int skillId = firstSkill; skillId <= lastSkill; ++skillId) names.push_back(GetAIName(skillId));
    return names;
}

}
