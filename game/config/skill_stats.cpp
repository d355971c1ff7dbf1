/*
 * Works out what a skill row is worth at a given level and turns the texts of rows into enums,
 * descriptions and extra stats. Rune lookups start from Values, which picks the list for a rune,
 * and GetRuneValue then picks the entry for the level. The extra stats of an ancient skill exist
 * as typed pairs only once Parse has run.
 */
#include "game/config/skill_stats.h"
#include "engine/core/text.h"
#include "game/app/localization.h"
#include "game/records/row_key.h"

namespace config {
using items::SkillRuneType;

// Levels count from 1 and the list from 0: with values {5, 4}, level 2 gives 4, while levels 0 and
// 3 give the base.
double GetRuneValue(int level, double base, const std::vector<double>& values) {
    return level < 1 || level > int(values.size()) ? base : values[level - 1];
}

const std::vector<double>* CharacterActiveSkillStat::Values(SkillRuneType rune) const {
    switch (rune) {
        case SkillRuneType::Power: return &powerRunes;
        case SkillRuneType::Arcane: return &arcaneRunes;
        case SkillRuneType::Tactic: return &tacticRunes;
    }
    return nullptr;
}
double CharacterActiveSkillStat::GetValue(SkillRuneType rune, int runeLevel) const {
    auto* values = Values(rune);
    // For a level outside the list, Power falls back to the skill's own scale, Arcane to its
    // cooldown and Tactic to 0.
    double base = rune == SkillRuneType::Power ? scalePower : rune == SkillRuneType::Arcane ? cooldown : 0;
    return values ? GetRuneValue(runeLevel, base, *values) : 0;
}
const std::string& CharacterActiveSkillStat::GetRunDescriptionKey(SkillRuneType rune) const {
    static const std::string none;
    switch (rune) {
        case SkillRuneType::Power: return powerRuneDescription;
        case SkillRuneType::Arcane: return arcaneRuneDescription;
        case SkillRuneType::Tactic: return tacticRuneDescription;
    }
    return none;
}
std::string CharacterActiveSkillStat::GetRunDescription(SkillRuneType rune) const {
    return app::LocalizationText::GetString(GetRunDescriptionKey(rune));
}
std::vector<ConditionName> CharacterActiveSkillStat::CastingConditionNames() const {
    std::vector<ConditionName> names;
    for (auto& text : castingConditions) names.push_back(ToEnum<ConditionName>(text));
    return names;
}
int CharacterActiveSkillStat::GetRuneMaxLevel(SkillRuneType rune) const {
    auto* values = Values(rune);
    return values ? int(values->size()) : 0;
}
bool CharacterActiveSkillStat::IsMaxRuneLevel(SkillRuneType rune, int runeLevel) const {
    // A rune kind without a list is never at its maximum, while one with an empty list is there
    // from level 0.
    return Values(rune) && runeLevel >= GetRuneMaxLevel(rune);
}

items::SignatureSkillCategory CharacterSignatureSkillStat::GetSkillCategory() const {
    return ToEnum<items::SignatureSkillCategory>(category);
}
PassiveSkillCode CharacterPassiveSkillStat::GetPassiveSkillCode() const { return ToEnum<PassiveSkillCode>(name); }

static SkillExtraStat ParseExtraStat(std::string_view text) {
    std::string packed(text);
    // Spaces go before the split, so "hpThreshold = 0.3" gives the same two pieces as
    // "hpThreshold=0.3".
    std::erase(packed, ' ');
    auto pieces = Split(packed, "=");
    if (pieces.size() < 2) Raise(ErrorKind::BadData, "'" + std::string(text) + "' lacks its value");
    return {ToEnum<SkillExtraStatType>(pieces[0]), ToNumber<double>(pieces[1])};
}
SkillExtraStat::SkillExtraStat(std::string_view text) : SkillExtraStat(ParseExtraStat(text)) {}

void AncientActiveSkillStat::Parse() {
    // Emptied first, so that parsing again does not double the entries.
    MinExtraStats.clear();
    MaxExtraStats.clear();
    for (auto& text : minExtraStats) MinExtraStats.emplace_back(text);
    for (auto& text : maxExtraStats) MaxExtraStats.emplace_back(text);
}

}
