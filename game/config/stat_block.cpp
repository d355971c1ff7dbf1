/*
 * Ties the attribute keys of data rows to the numeric fields of a stat block, so that rows can be
 * added to it by key. MapDictionary sets a row's role and empties its lists, then Properties2Map
 * reports each value through AddTransferData. A source fills two parallel lists, requests and
 * values, which Add reads to raise the matching stats. Capped blocks keep the raw sums and apply
 * the hero's limits only when a final value is read.
 */
#include "game/config/stat_block.h"
#include "engine/core/log.h"
#include "game/config/hero_config.h"

namespace config {
namespace {

struct Stat {
    std::string_view key;
    double EntityStats::*value;
};

// The keys are those of equipment and stat rows, misspellings included.
constexpr Stat stats[] = {
    {"maxHP", &EntityStats::HP},
    {"defPw", &EntityStats::Def},
    {"atkPw", &EntityStats::Atk},
    {"critchance", &EntityStats::CritChance},
    {"skillCritChance", &EntityStats::SkillCritChance},
    {"critDamage", &EntityStats::CritDamage},
    {"skillCritDamage", &EntityStats::SkillCritDamage},
    {"magicResist", &EntityStats::MagicResist},
    {"DmgReduction", &EntityStats::DamageReduction},
    {"DmgAmplification", &EntityStats::DamageAmplification},
    {"DmgBlockPerAttack", &EntityStats::DamageBlockPerAttack},
    {"MagicDamageBarrier", &EntityStats::MagicDamageBarrier},
    {"bonusItemDropRate", &EntityStats::BonusItemDropRate},
    {"bonusExpGain", &EntityStats::BonusExpGain},
    {"bonusSoulGain", &EntityStats::BonusSoulGain},
    {"KnockBackWeight", &EntityStats::KnockbackWeight},
    {"KnockdownWeight", &EntityStats::KnockdownWeight},
    {"bonusAtk", &EntityStats::BonusAttack},
    {"bonusCritDamage", &EntityStats::BonusCritDamage},
    {"bonusCritChance", &EntityStats::BonusCritChance},
    {"bonusSkillDamage", &EntityStats::BonusSkillDamage},
    {"bonusDmgBlockPerAttack", &EntityStats::BonusDamageBlockPerAttack},
    {"bonusDef", &EntityStats::BonusDef},
    {"bonusMagicResist", &EntityStats::BonusMagicResist},
    {"bonusHpPerHit", &EntityStats::BonusHpPerHit},
    {"bonusHp", &EntityStats::BonusHp},
    {"bonusHpPercent", &EntityStats::BonusHpPercent},
    {"bonusDamagePercentAgainstBoss", &EntityStats::BonusDamageAgainstBoss},
    {"bonusDamagePvp", &EntityStats::BonusDamagePvP},
    {"bonusAttackSpeedPercent", &EntityStats::BonusAttackSpeed},
    {"bonusCooldownReductionPercent", &EntityStats::BonusCooldownReduction},
    {"bonusAttackPercent", &EntityStats::BonusAttackPercent},
    {"bonusDefPercent", &EntityStats::BonusDefPercent},
    {"BlockChance", &EntityStats::BlockChance},
    {"hpRecoveyPerSecond", &EntityStats::HpRecoveryPerSecond},
    {"lifeSteal", &EntityStats::LifeSteal},
    {"missChance", &EntityStats::MissChance},
    {"bonusMoveSpd", &EntityStats::BonusMovSpd},
    {"dodgeChance", &EntityStats::DodgeChance},
    {"BONUS_BOSS_DAMAGE_REDUCTION", &EntityStats::BossDamageReduction},
    {"atkSpd", &EntityStats::AtkSpd},
    {"movSpd", &EntityStats::MovSpd},
    {"bonusHpPercentPerKill", &EntityStats::BonusHpPercentPerKill},
};
// Holds only while EntityStats consists of doubles alone: a new field there needs its row above or
// the build stops. It compares the counts, not which field each key names.
static_assert(std::size(stats) * sizeof(double) == sizeof(EntityStats), "every stat has a key");

// A null result is kept by the block, and Capped reads it as no limit, so a hero without caps is
// logged but still gets his stats.
Ref<StatsCap> CapOf(int groupId, int subId, const HeroConfig& heroConfig) {
    auto cap = heroConfig.FindStatsCap(groupId, subId);
    if (!cap) LogError("Not found stats cap for hero of group id: '{}' subId '{}'", groupId, subId);
    return cap;
}

}

void AbsStats::MapDictionary(TransferDataParameterType role) {
    transferDataParameterType = role;
    // The old entries go before Properties2Map refills the lists, or values of the previous
    // transfer would linger.
    mainValue.clear();
    properties2TransferType.clear();
    properties2Data.clear();
    Properties2Map();
}

// What is stored depends on the role: a target keeps just its main values, a source keeps each
// request with its value, and RET stores nothing here.
void AbsStats::AddTransferData(std::string_view attributeName, TransferType type, const AttributeValue& value,
                               bool isMain) {
    if (transferDataParameterType == TransferDataParameterType::TARGET && isMain) mainValue[attributeName] = value;
    if (transferDataParameterType != TransferDataParameterType::SOURCE) return;
    TransferRequest request{std::string(attributeName), type};
    auto known = std::find(properties2TransferType.begin(), properties2TransferType.end(), request);
    if (known != properties2TransferType.end()) {
        // The same name and type again replaces the value in place, which keeps both lists
        // aligned: atkPw as PLUS 5 and then 8 leaves one entry of 8.
        properties2Data[known - properties2TransferType.begin()] = value;
        return;
    }
    properties2TransferType.push_back(std::move(request));
    properties2Data.push_back(value);
}

// The pointer goes into properties2Data, so a later MapDictionary or AddTransferData on this row
// may invalidate it.
const AttributeValue* AbsStats::GetObjectData(const TransferRequest& request) const {
    auto known = std::find(properties2TransferType.begin(), properties2TransferType.end(), request);
    return known == properties2TransferType.end() ? nullptr : &properties2Data[known - properties2TransferType.begin()];
}

// The value must hold text for STRING and a number for the other types, or std::get throws; SKILL
// passes without a look at it.
bool AbsStats::IsValid(TransferType type, const AttributeValue& value) {
    if (type == TransferType::SKILL) return true;
    if (type == TransferType::STRING) return !std::get<std::string>(value).empty();
    return std::get<double>(value) != 0;
}

void EntityAbilities::Properties2Map() {
    // Cleared first because AddTransferData keeps the first value it meets for a key; otherwise
    // stats changed since the last transfer would not show.
    valueWithAttributeName.clear();
    for (auto& stat : stats) AddTransferData(stat.key, TransferType::PLUS, this->*stat.value, true);
}

void EntityAbilities::AddTransferData(std::string_view attributeName, TransferType type, const AttributeValue& value,
                                      bool isMain) {
    AbsStats::AddTransferData(attributeName, type, value, isMain);
    if (!valueWithAttributeName.Contains(attributeName)) valueWithAttributeName[attributeName] = value;
}

// Needs the key of each stat present with a number, as Properties2Map leaves it; text under one of
// them makes std::get throw.
void EntityAbilities::Map2Properties() {
    for (auto& stat : stats) this->*stat.value = std::get<double>(valueWithAttributeName.At(stat.key));
}

double* EntityAbilities::Find(std::string_view key) {
    static const auto byKey = [] {
        std::unordered_map<std::string_view, double EntityStats::*> all;
        for (auto& s : stats) all.emplace(s.key, s.value);
        return all;
    }();
    auto found = byKey.find(key);
    return found == byKey.end() ? nullptr : &(this->*found->second);
}
void EntityAbilities::Add(std::string_view key, double value) {
    if (double* stat = Find(key)) *stat += value;
}
void EntityAbilities::Add(AbsStats& row) {
    // The row is mapped anew as a source, which discards whatever it held from an earlier
    // transfer. GetObjectData finds each request below, since they come from the row's own list.
    row.MapDictionary(TransferDataParameterType::SOURCE);
    for (auto& request : row.GetRequestList())
        if (request.type == TransferType::PLUS)
            Add(request.attributeName, std::get<double>(*row.GetObjectData(request)));
}
Ref<EntityAbilities> EntityAbilities::Clone() const {
    auto copy = Make<EntityAbilities>();
    // Copies the numbers alone; the transfer maps of the new block start empty.
    copy->TransferData(*this);
    return copy;
}

CapEntityAbilities::CapEntityAbilities(int groupId, int subId, const HeroConfig& heroConfig)
    : CapEntityAbilities(groupId, subId, CapOf(groupId, subId, heroConfig)) {}
Ref<EntityAbilities> CapEntityAbilities::Clone() const {
    // Hands on the caps already found, so cloning neither searches nor logs again.
    auto copy = Make<CapEntityAbilities>(groupId, subId, sc);
    copy->TransferData(*this);
    return copy;
}

static double Capped(double value, const Ref<StatsCap>& caps, double StatsCap::*cap) {
    return caps ? std::min(value, (*caps).*cap) : value;
}
double CapEntityAbilities::FinalCritChance() const {
    return Capped(EntityAbilities::FinalCritChance(), sc, &StatsCap::critRate);
}
double CapEntityAbilities::FinalMagicResist() const {
    return Capped(EntityAbilities::FinalMagicResist(), sc, &StatsCap::magicResistance);
}
double CapEntityAbilities::FinalDamageReduction() const {
    return Capped(EntityAbilities::FinalDamageReduction(), sc, &StatsCap::dmgReduction);
}
double CapEntityAbilities::FinalAttackSpeed() const {
    return Capped(EntityAbilities::FinalAttackSpeed(), sc, &StatsCap::atkSpeed);
}
double CapEntityAbilities::FinalBonusMovSpd() const {
    return Capped(EntityAbilities::FinalBonusMovSpd(), sc, &StatsCap::moveSpeed);
}
double CapEntityAbilities::FinalCooldownReduction() const {
    return Capped(EntityAbilities::FinalCooldownReduction(), sc, &StatsCap::cooldownReduction);
}

}
