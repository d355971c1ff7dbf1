#pragma once
#include "game/records/items/skill_config_id.h"
#include <unordered_map>
#include "game/config/condition_name.h"

namespace config {
using namespace engine;

ENUM(PassiveSkillCode, IncreaseAttack = 0, IncreaseHp, IncreaseDef, IncreaseMagicResist, IncreaseDmgReduction,
     IncreaseCritRate, IncreaseCritDmg, BonusItemDropRate, BonusExpGain, BonusSoulGain, ReflectionDmg,
     TriggerOnDealDamage, TriggerOnReceivedDmg, ArcaneFlameBurn)
ENUM(SkillExtraStatType, scalePower = 0, cooldown, hpThreshold, attackBonus, defBonus, dmgReceiveBonus, skillDmgBonus,
     hpRecover, duration, dodgeBonus, cdReduction, additionalDmg)

// What the rows of all skill kinds share.
class ISkillStat : public Object {
    RECORD(ISkillStat)
    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(int, skillId) = 0;
    FIELD(std::string, name);
    FIELD(double, cooldown) = 0;    // seconds
    FIELD(double, scalePower) = 0;  // damage as a fraction: 1.5 is 150 %
    FIELD(double, skillPower) = 0;
    FIELD(int, unlockLevel) = 0;
    FIELD(std::string, icon);
    FIELD(int, damageType) = 0;  // 0 physical, 1 magical, 2 pure
    FIELD(int, order) = 0;
    FIELD(std::string, localizeName);
    FIELD(std::string, localizeDescription);

    items::SkillConfigId Id() const { return {groupId, subId, skillId}; }
    bool IsUnlock(int characterLevel) const { return characterLevel >= unlockLevel; }
};

// The values of a list are those of its levels 1, 2, ..; any other level has the base value.
double GetRuneValue(int level, double base, const std::vector<double>& values);

class CharacterActiveSkillStat : public ISkillStat {
    RECORD(CharacterActiveSkillStat, ISkillStat)
    FIELD(int, cooldownCharge) = 0;           // 2 and more: so many stored charges
    FIELD(std::vector<double>, arcaneRunes);  // cooldowns
    FIELD(std::vector<double>, powerRunes);   // damage scales
    FIELD(std::vector<double>, tacticRunes);  // values of the stat that tacticRuneStatsType names
    FIELD(std::string, arcaneRuneDescription);
    FIELD(std::string, powerRuneDescription);
    FIELD(std::string, tacticRuneDescription);
    FIELD(std::string, tacticRuneStatsType);
    FIELD(std::vector<std::string>, castingConditions);

    double GetValue(items::SkillRuneType rune, int runeLevel) const;
    std::string GetRunDescription(items::SkillRuneType rune) const;  // in the player's language
    int GetRuneMaxLevel(items::SkillRuneType rune) const;
    bool IsMaxRuneLevel(items::SkillRuneType rune, int runeLevel) const;
    std::vector<ConditionName> CastingConditionNames() const;  // raises for an unknown one

private:
    const std::string& GetRunDescriptionKey(items::SkillRuneType rune) const;
    const std::vector<double>* Values(items::SkillRuneType rune) const;
};

// A move: a blow of the combo, the dash, a jump.
class CharacterSignatureSkillStat : public ISkillStat {
    RECORD(CharacterSignatureSkillStat, ISkillStat)
    FIELD(double, multiplierOnVisual) = 0;
    FIELD(std::string, category);
    FIELD(std::vector<double>, value);

    double GetValue(int level) const { return GetRuneValue(level, scalePower, value); }
    int MaxLevel() const { return int(value.size()); }
    bool IsMaxLevel(int level) const { return level >= MaxLevel(); }
    items::SignatureSkillCategory GetSkillCategory() const;
};

class CharacterPassiveSkillStat : public ISkillStat {
    RECORD(CharacterPassiveSkillStat, ISkillStat)
    FIELD(std::vector<double>, value);
    FIELD(double, multiplierOnVisual) = 0;

    double GetValue(int level) const { return GetRuneValue(level, 0, value); }
    int MaxLevel() const { return int(value.size()); }
    bool IsMaxLevel(int level) const { return level >= MaxLevel(); }
    PassiveSkillCode GetPassiveSkillCode() const;
};

// A further value of an ancient skill, written hpThreshold=0.3.
struct SkillExtraStat {
    SkillExtraStat(SkillExtraStatType type, double value) : Type(type), Value(value) {}
    explicit SkillExtraStat(std::string_view text);
    const SkillExtraStatType Type;
    const double Value;
};

// An ancient skill at one level; the values grow from min to max with the ancient's enhancement.
class AncientActiveSkillStat : public ISkillStat {
    RECORD(AncientActiveSkillStat, ISkillStat)
    FIELD(int, level) = 0;
    FIELD(int, maxCharge) = 0;
    FIELD(double, minCooldown) = 0;
    FIELD(double, maxCooldown) = 0;
    FIELD(double, minScalePower) = 0;
    FIELD(double, maxScalePower) = 0;
    FIELD(int, maxEnhancedLevel) = 0;
    FIELD(std::vector<std::string>, minExtraStats);
    FIELD(std::vector<std::string>, maxExtraStats);

    void Parse();  // once, by the table that holds the row
    std::vector<SkillExtraStat> MinExtraStats, MaxExtraStats;
};

// How the screens write one kind of extra stat.
class SkillExtraStatConfig : public Object {
    RECORD(SkillExtraStatConfig)
    FIELD(std::string, key);
    FIELD(std::string, localizeName);
    FIELD(double, multiply) = 0;
    FIELD(int, roundDigits) = 0;
    FIELD(std::string, extra);
};

// The numbers of a skill that heroes and monsters share.
class SkillStats : public Object {
    RECORD(SkillStats)
    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(int, skillId) = 0;
    FIELD(double, scalePower) = 0;
    FIELD(double, skillPower) = 0;
    FIELD(int, damageType) = 0;
    FIELD(bool, isActiveSkill) = false;
    FIELD(double, cooldown) = 0;
};

// What a skill is created with in battle. A monster's skills share the base stats of the monster table.
class AdvancedSkillStats : public Object {
public:
    explicit AdvancedSkillStats(Ref<SkillStats> base = Make<SkillStats>()) : baseStats(std::move(base)) {}
    Ref<SkillStats> baseStats;
    std::unordered_map<SkillExtraStatType, double> extraStats;
};

// An active skill that a worn weapon grants.
struct WeaponActiveSkillData {
    items::SkillConfigId SkillConfigId;
    float Power = 0;              // added to the damage scale
    float CooldownReduction = 0;  // taken from the cooldown
};

}
