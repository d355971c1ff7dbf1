#pragma once
#include "engine/core/describe.h"
#include <variant>

namespace config {
using namespace engine;

class HeroConfig;

enum class TransferType { PLUS, MINUS, PLUS_PERCENT, MINUS_PERCENT, STRING, SKILL };

// What an object is in one transfer of stats; RET is the result.
enum class TransferDataParameterType { SOURCE, TARGET, RET };

struct TransferRequest {
    std::string attributeName;
    TransferType type = TransferType::PLUS;
    bool operator==(const TransferRequest&) const = default;
};

using AttributeValue = std::variant<double, std::string>;

// A row of stats that shows its values by attribute key, so that it can be added into a stat block.
// The maps hold for one transfer: MapDictionary builds them anew.
class AbsStats : public Object {
public:
    void MapDictionary(TransferDataParameterType role);
    const std::vector<TransferRequest>& GetRequestList() const { return properties2TransferType; }  // of a source
    const AttributeValue* GetObjectData(const TransferRequest& request) const;  // of a source, or none
    const AttributeValue* GetMainValue(std::string_view key) const { return mainValue.Find(key); }  // of a target
    static bool IsValid(TransferType type, const AttributeValue& value);  // it would change something

    virtual void AddTransferData(std::string_view attributeName, TransferType type, const AttributeValue& value,
                                 bool isMain = false);
    virtual void Properties2Map() = 0;  // calls AddTransferData for each attribute

private:
    TransferDataParameterType transferDataParameterType = TransferDataParameterType::SOURCE;
    OrderedMap<AttributeValue> mainValue;
    std::vector<TransferRequest> properties2TransferType;
    std::vector<AttributeValue> properties2Data;  // in the order of the requests
};

// The plain numbers of a stat block. Percent stats are fractions: 0.5 adds half of the base value.
struct EntityStats {
    double HP = 0, BonusHp = 0, BonusHpPercent = 0;
    double Def = 0, BonusDef = 0, BonusDefPercent = 0;
    double Atk = 0, BonusAttack = 0, BonusAttackPercent = 0;
    double CritChance = 0, BonusCritChance = 0, CritDamage = 0, BonusCritDamage = 0, SkillCritChance = 0,
           SkillCritDamage = 0;
    double MagicResist = 0, BonusMagicResist = 0, DamageReduction = 0, DamageAmplification = 0;
    double DamageBlockPerAttack = 0, BonusDamageBlockPerAttack = 0, MagicDamageBarrier = 0;
    double BonusSkillDamage = 0, BonusDamageAgainstBoss = 0, BonusDamagePvP = 0, BossDamageReduction = 0;
    double BlockChance = 0, DodgeChance = 0, MissChance = 0;
    double BonusHpPerHit = 0, BonusHpPercentPerKill = 0, HpRecoveryPerSecond = 0, LifeSteal = 0;
    double AtkSpd = 0, MovSpd = 0, BonusAttackSpeed = 0, BonusMovSpd = 0, BonusCooldownReduction = 0;
    double KnockbackWeight = 0, KnockdownWeight = 0;
    double BonusItemDropRate = 0, BonusExpGain = 0, BonusSoulGain = 0;
};

// The stat block of a hero, pet or monster, and the final values that combat, screens and power ratings read.
class EntityAbilities : public AbsStats, public EntityStats {
public:
    void Add(AbsStats& row);                       // each of its PLUS values to the stat with the same key
    void Add(std::string_view key, double value);  // a key that no stat has is passed over
    double* Find(std::string_view key);
    void TransferData(const EntityStats& other) { static_cast<EntityStats&>(*this) = other; }
    virtual Ref<EntityAbilities> Clone() const;

    // The block's values during a transfer: taken from the stats, changed there, and written back.
    OrderedMap<AttributeValue> valueWithAttributeName;
    void Properties2Map() override;
    void AddTransferData(std::string_view attributeName, TransferType type, const AttributeValue& value,
                         bool isMain = false) override;
    void SnapDictData(const EntityAbilities& other) { valueWithAttributeName = other.valueWithAttributeName; }
    void Map2Properties();
    static std::string SetStringValue(const std::string& current, const std::string& text) {
        return current.empty() ? text : current;
    }

    double FinalHp() const { return HP + BonusHp + HP * BonusHpPercent; }
    double FinalDef() const { return Def + BonusDef + Def * BonusDefPercent; }
    double FinalAttack() const { return Atk + BonusAttack + Atk * BonusAttackPercent; }
    virtual double FinalCritChance() const { return CritChance + BonusCritChance; }
    double FinalCritDamage() const { return CritDamage + BonusCritDamage; }
    double FinalSkillCritChance() const { return SkillCritChance; }
    double FinalSkillCritDamage() const { return SkillCritDamage; }
    virtual double FinalMagicResist() const { return MagicResist + BonusMagicResist; }
    virtual double FinalDamageReduction() const { return DamageReduction; }
    double FinalDamageBlockPerAttack() const { return DamageBlockPerAttack + BonusDamageBlockPerAttack; }
    double FinalMagicDamageBarrier() const { return MagicDamageBarrier; }
    double FinalSkillDamage() const { return BonusSkillDamage; }
    double FinalDamageAgainstBoss() const { return BonusDamageAgainstBoss; }
    double FinalBonusPvpDamage() const { return BonusDamagePvP; }
    double FinalBossDamageReduction() const { return BossDamageReduction; }
    double FinalBlockChance() const { return BlockChance; }
    double FinalDodgeChance() const { return DodgeChance; }
    double FinalMissChance() const { return MissChance; }
    double FinalHpPerHit() const { return BonusHpPerHit; }
    double FinalHpPercentPerKill() const { return BonusHpPercentPerKill; }
    double FinalAutoRecoveryHpPerSecond() const { return HpRecoveryPerSecond; }
    double FinalLifeSteal() const { return LifeSteal; }
    virtual double FinalAttackSpeed() const { return BonusAttackSpeed; }
    virtual double FinalBonusMovSpd() const { return BonusMovSpd; }
    virtual double FinalCooldownReduction() const { return BonusCooldownReduction; }
    double FinalBonusItemDropRate() const { return BonusItemDropRate; }
    double FinalBonusExpGain() const { return BonusExpGain; }
    double FinalBonusSoulGain() const { return BonusSoulGain; }
};

// The highest final values that a hero can reach, whatever he wears.
class StatsCap : public Object {
    RECORD(StatsCap)
    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(double, atkSpeed) = 0;
    FIELD(double, moveSpeed) = 0;
    FIELD(double, runAnimationTimeScale) = 0;
    FIELD(double, critRate) = 0;
    FIELD(double, dmgReduction) = 0;
    FIELD(double, magicResistance) = 0;
    FIELD(double, cooldownReduction) = 0;
    FIELD(double, lifeSteal) = 0;
    double MoveSpeed() const { return moveSpeed / 100; }  // the entity's greatest run speed
};

// A hero's stat block, held under his caps.
class CapEntityAbilities : public EntityAbilities {
public:
    CapEntityAbilities(int groupId, int subId, const HeroConfig& heroConfig);
    CapEntityAbilities(int groupId, int subId, Ref<StatsCap> cap)
        : groupId(groupId), subId(subId), sc(std::move(cap)) {}
    Ref<EntityAbilities> Clone() const override;
    double FinalCritChance() const override;
    double FinalMagicResist() const override;
    double FinalDamageReduction() const override;
    double FinalAttackSpeed() const override;
    double FinalBonusMovSpd() const override;
    double FinalCooldownReduction() const override;

    const int groupId, subId;
    const Ref<StatsCap> sc;  // none: nothing is capped
};

}
