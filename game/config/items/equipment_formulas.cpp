/*
 * Works out an item's stats and its prices from its rolled values, its enhancement level and its
 * awakening. The main stat grows with both, the sub stats with awakening alone, and GetStats sums
 * them into one EquipmentStatData through the property names of the equipment table. Prices use
 * the same enhanced main stat, so a change to EnhancedValue moves stats, enhancement costs and
 * sale prices together. Price sums are held in 64 bits and pass through Saturated on their way to
 * int.
 */
#include "game/config/items/equipment_formulas.h"
#include "engine/core/text.h"
#include "game/config/items/awaken_table.h"
#include "game/config/items/equipment_config.h"
#include "game/records/saturated.h"

namespace items {
namespace {

using player_data::Saturated;

// A member by its name in the equipment table, and the key of the stat that it adds to.
struct StatMember {
    std::string_view name;
    double EquipmentStatData::*value;
    std::string_view key;
};

using Data = EquipmentStatData;
// The first text has to match the table's propertyName letter for letter; the last is the key
// under which Properties2Map passes the value on. They differ in case and wording, so neither can
// be derived from the other. A member without a line here is neither summed nor passed on.
constexpr StatMember statMembers[] = {
    {"HP", &Data::HP, "maxHP"},
    {"Def", &Data::Def, "defPw"},
    {"Atk", &Data::Atk, "atkPw"},
    {"CritChance", &Data::CritChance, "critchance"},
    {"CritDamage", &Data::CritDamage, "critDamage"},
    {"MagicResist", &Data::MagicResist, "magicResist"},
    {"DamageReduction", &Data::DamageReduction, "DmgReduction"},
    {"DamageAmplification", &Data::DamageAmplification, "DmgAmplification"},
    {"DamageBlockPerAttack", &Data::DamageBlockPerAttack, "DmgBlockPerAttack"},
    {"MagicDamageBarrier", &Data::MagicDamageBarrier, "MagicDamageBarrier"},
    {"BonusItemDropRate", &Data::BonusItemDropRate, "bonusItemDropRate"},
    {"BonusExpGain", &Data::BonusExpGain, "bonusExpGain"},
    {"BonusSoulGain", &Data::BonusSoulGain, "bonusSoulGain"},
    {"AtkPercent", &Data::AtkPercent, "bonusAttackPercent"},
    {"DefPercent", &Data::DefPercent, "bonusDefPercent"},
    {"HpPercent", &Data::HpPercent, "bonusHpPercent"},
    {"BonusDamageAgainstBoss", &Data::BonusDamageAgainstBoss, "bonusDamagePercentAgainstBoss"},
    {"DodgeChance", &Data::DodgeChance, "dodgeChance"},
    {"BonusHpPerHit", &Data::BonusHpPerHit, "bonusHpPerHit"},
    {"BlockChance", &Data::BlockChance, "BlockChance"},
    {"BossDamageReduction", &Data::BossDamageReduction, "BONUS_BOSS_DAMAGE_REDUCTION"},
    {"HpRecoveryPerSecond", &Data::HpRecoveryPerSecond, "hpRecoveyPerSecond"},
    {"LifeSteal", &Data::LifeSteal, "lifeSteal"},
    {"MissChance", &Data::MissChance, "missChance"},
    {"BonusAttackSpeed", &Data::BonusAttackSpeed, "bonusAttackSpeedPercent"},
    {"BonusMovSpd", &Data::BonusMovSpd, "bonusMoveSpd"},
    {"skillCritChance", &Data::skillCritChance, "skillCritChance"},
    {"skillCritDamage", &Data::skillCritDamage, "skillCritDamage"},
    {"bonusDamagePvp", &Data::bonusDamagePvp, "bonusDamagePvp"},
};

double Data::*MemberOf(StatType type, const std::string& name) {
    static Dictionary<StatType, double Data::*> resolved;
    // The name counts only at the first call for a stat type; later calls take the stored answer.
    // A name that matches no member is stored as null too, and so isn't searched for again.
    if (auto* known = resolved.Find(type)) return *known;
    auto& found = resolved[type];
    for (auto& member : statMembers)
        if (member.name == name) found = member.value;
    return found;
}

Ref<config::EquipmentConfig> Table() { return config::GetConfig<config::EquipmentConfig>(); }

// Turns a missing row into a raise, as AwakenRow does, so the formulas below can use the result
// without a null test.
const config::AwakenEquipmentConstant& AwakenConstants() {
    if (auto* row = config::GetConfig<config::AwakenEquipmentConfig>()->GetAwakenEquipmentConstant()) return *row;
    Raise(ErrorKind::MissingKey, "the awakening table has no constants");
}

const config::AwakenEquipmentExpInfo& AwakenRow(Rarity rarity, EquipmentTier tier) {
    if (auto* row = config::GetConfig<config::AwakenEquipmentConfig>()->GetAwakenEquipmentExpInfo(rarity, tier))
        return *row;
    Raise(ErrorKind::MissingKey, "the awakening table has no row for " + ToText(rarity) + " of tier " + ToText(tier));
}

// The share is linear: 0.5 at a highest level of 10 gives 0.2 at level 4. The level isn't capped
// here; GetAwakenLv has done that for levels that come from experience.
float AwakenShare(double atHighestLevel, int awakenLv) {
    return float(atHighestLevel * (float(awakenLv) / float(AwakenConstants().awakenMaxLevel)));
}

std::vector<EquipmentStat> AwakenedSubStats(const EquipmentConfigId& item, int awakenExp) {
    using namespace EquipmentTools;
    // The 1 keeps an item without awakening at its rolled values; a bonus of 0.2 turns 50 into 60.
    const float factor = 1 + GetAwakenSubStatBonus(GetAwakenLv(awakenExp, item.Rarity, item.Tier));
    auto stats = GetEquipmentSubStatsRaw(item);
    for (auto& stat : stats) stat.value *= factor;
    return stats;
}

// Grows evenly from the rolled value at level 0 to twice that at the highest: 200 with a highest
// level of 4 gives 250 at level 1 and 400 at level 4, also for levels beyond. A level below 0
// gives 0, which StepTo relies on when it asks for the level before 0.
float EnhancedValue(float rolled, int level, int maxLevel) {
    level = std::min(level, maxLevel);
    return level < 0 ? 0 : float(ToWhole(rolled * (float(level) / float(maxLevel) + 1)));
}

// What the table says an item is worth, looked up once for all its levels.
struct Prices {
    // Raises here if one of the three rows is missing, before a price is worked out. The numbers
    // are copied, so the table isn't needed afterwards.
    explicit Prices(const EquipmentConfigId& item) : rolled(item.MainStat.value) {
        auto table = Table();
        maxLevel = table->GetEquipmentEnhanceStatConstant(item.EquipmentType, item.Tier, item.Rarity).maxLevel;
        base = table->GetEquipmentSellPriceBase(item.EquipmentType, item.Tier, item.Rarity).priceBase;
        perStat = table->GetEquipmentEnhanceStatToSoulConstant(item.EquipmentType).perStatToSoulConstant;
    }
    float MainStat(int level) const { return EnhancedValue(rolled, level, maxLevel); }
    // One step costs the base times its level, plus the worth of the main stat that it adds. With
    // base 10, perStat 2, a rolled 200 and a highest level of 4, the step to level 2 costs 10 * 2
    // + 2 * (300 - 250) = 120.
    int StepTo(int target) const {
        const int level = std::min(target, maxLevel);
        return ToWhole(base * level + perStat * (MainStat(level) - MainStat(level - 1)));
    }
    int AllStepsTo(int target) const {
        // Levels past the highest are charged at the price of the last step, by multiplication, so
        // a huge target doesn't lengthen the loop. In the example of StepTo, target 6 costs 2 *
        // 140 + 500 = 780. The target is widened before the subtraction, which could overflow an
        // int, and a target of 0 or less costs 0.
        std::int64_t sum = std::max<std::int64_t>(std::int64_t(target) - maxLevel, 0) * StepTo(maxLevel);
        for (int level = 1; level <= std::min(target, maxLevel); ++level) sum += StepTo(level);
        return Saturated(sum);
    }

    float rolled;
    int maxLevel;
    double base, perStat;
};

}

void EquipmentStatData::Properties2Map() {
    // Values of 0 are handed on as well, each as an addition.
    for (auto& member : statMembers) AddTransferData(member.key, config::TransferType::PLUS, this->*member.value, true);
}

namespace EquipmentTools {

// ---- Enhancing

int GetEquipmentEnhanceMaxLevel(EquipmentType type, EquipmentTier tier, Rarity rarity) {
    return Table()->GetEquipmentEnhanceStatConstant(type, tier, rarity).maxLevel;
}

bool IsMaxEnhanceLevel(int currentLevel, EquipmentType type, EquipmentTier tier, Rarity rarity) {
    // A level above the highest counts as the highest too.
    return currentLevel >= GetEquipmentEnhanceMaxLevel(type, tier, rarity);
}

EquipmentStat GetEquipmentMainStatWithEnhance(const EquipmentConfigId& item, int enhanceLevel) {
    const int maxLevel = GetEquipmentEnhanceMaxLevel(item.EquipmentType, item.Tier, item.Rarity);
    return {EnhancedValue(item.MainStat.value, enhanceLevel, maxLevel), item.MainStat.type};
}

int GetEnhanceEquipmentPrice(const EquipmentConfigId& item, int targetLevel) {
    return Prices(item).StepTo(targetLevel);
}

int GetEnhanceEquipmentPriceFromLv1ToLevel(const EquipmentConfigId& item, int targetLevel) {
    // The step to level 1 itself is part of the sum.
    return Prices(item).AllStepsTo(targetLevel);
}

double GetEquipmentEnhanceStatConstantB(const EquipmentConfigId& item) {
    auto& row = Table()->GetEquipmentEnhanceStatConstant(item.EquipmentType, item.Tier, item.Rarity);
    // Solves 100 * A + 10 * B = (scale - 1) * main stat for B. A scale of 2, a main stat of 200
    // and an A of 0.5 give (200 - 50) / 10 = 15.
    return ((row.enhancedScale - 1) * RoundAway(item.MainStat.value) - 100 * row.constantA) / 10;
}

// ---- Awakening

int GetAwakenMaxLevel() { return AwakenConstants().awakenMaxLevel; }

float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier) {
    // Every level takes the same experience, so 225 at 100 for each level is a progress of 2.25,
    // which GetAwakenLv makes level 2. The cap keeps surplus experience from raising the bonuses
    // further.
    return std::min(float(exp) / float(AwakenRow(rarity, tier).expRequire), float(GetAwakenMaxLevel()));
}

int GetAwakenLv(int exp, Rarity rarity, EquipmentTier tier) { return ToWhole(GetAwakenLvProgress(exp, rarity, tier)); }
int GetAwakenLv(const IItem& item) { return GetAwakenLv(item.awakenExp(), item.Rarity(), item.Tier()); }

// A fraction of the rolled value and not a stat amount: GetEquipmentMainStatFinal multiplies it by
// the rolled main stat, and AwakenedSubStats adds 1 to its counterpart.
float GetAwakenMainStatBonus(int awakenLv) { return AwakenShare(AwakenConstants().bonusMainStat, awakenLv); }
float GetAwakenSubStatBonus(int awakenLv) { return AwakenShare(AwakenConstants().bonusSubStat, awakenLv); }

int GetEquipmentAwakenExpLevelRequire(Rarity rarity, EquipmentTier tier) { return AwakenRow(rarity, tier).expRequire; }

int GetEquipmentAwakenMaterialExp(int expAwaken, Rarity rarity, EquipmentTier tier) {
    // A material gives its fixed amount and a part of what it has gathered itself: 50 fixed, a
    // part of 0.5 and 200 gathered make 150. The 64-bit type keeps the sum from overflowing before
    // Saturated takes it.
    const std::int64_t handedOn = ToWhole(AwakenConstants().awakenExpConst * expAwaken);
    return Saturated(AwakenRow(rarity, tier).materialExp + handedOn);
}

int GetEquipmentAwakenSoulPricePerSlot(EquipmentType type, Rarity rarity, EquipmentTier tier) {
    return ToWhole(Table()->GetEquipmentSellPriceBase(type, tier, rarity).priceBase *
                   AwakenRow(rarity, tier).awakenPriceConstant);
}

// ---- Stats

EquipmentStat GetEquipmentMainStatFinal(const EquipmentConfigId& item, int enhanceLevel, int awakenExp) {
    auto stat = GetEquipmentMainStatWithEnhance(item, enhanceLevel);
    // The bonus is taken from the rolled value and not from the enhanced one, so the two gains add
    // up instead of multiplying: 200 enhanced to 400 with a bonus of 0.2 gives 440, not 480.
    stat.value += GetAwakenMainStatBonus(GetAwakenLv(awakenExp, item.Rarity, item.Tier)) * item.MainStat.value;
    return stat;
}

EquipmentStat GetEquipmentMainStatFinal(const EquipmentCollectData& item) {
    return GetEquipmentMainStatFinal(*item.configId, item.enhanceLevel(), item.awakenExp());
}

EquipmentStat GetEquipmentMainStatFullyEnhanced(const EquipmentCollectData& item) {
    auto& rolled = *item.configId;
    const int highest = GetEquipmentEnhanceMaxLevel(rolled.EquipmentType, rolled.Tier, rolled.Rarity);
    // Only the enhancement is raised to its highest level; awakening stays as the item has it.
    return GetEquipmentMainStatFinal(rolled, highest, item.awakenExp());
}

std::vector<EquipmentStat> GetEquipmentSubStatsRaw(const EquipmentConfigId& item) {
    // A new list, so AwakenedSubStats can scale it in place and leave the item's rolled stats
    // alone.
    std::vector<EquipmentStat> copies;
    for (auto& stat : item.Stats) copies.push_back({stat.value, stat.type});
    return copies;
}

std::vector<EquipmentStat> GetEquipmentSubStatsAwaken(const EquipmentCollectData& item) {
    return AwakenedSubStats(*item.configId, item.awakenExp());
}

Ref<EquipmentStatData> GetStats(const EquipmentConfigId& item, int enhanceLevel, int awakenExp) {
    // Takes awakening as experience, while the selling functions below take it as a level.
    auto stats = AwakenedSubStats(item, awakenExp);
    stats.insert(stats.begin(), GetEquipmentMainStatFinal(item, enhanceLevel, awakenExp));
    return GenerateEquipmentStatData(stats);
}

Ref<EquipmentStatData> GenerateEquipmentStatData(const std::vector<EquipmentStat>& stats) {
    auto table = Table();
    auto sum = Make<EquipmentStatData>();
    for (auto& stat : stats) {
        auto* row = table->GetEquipmentStatPropertyName(stat.type);
        if (!row) continue;
        // Stats of the same type add up. One whose property name has no entry in statMembers is
        // left out without a log line, unlike one without a row. Properties2Map isn't called here,
        // so the sums are in the members alone.
        if (auto member = MemberOf(stat.type, row->propertyName)) (*sum).*member += stat.value;
    }
    return sum;
}

// ---- Selling

int GetEquipmentSellPrice(const EquipmentConfigId& item, int enhanceLevel, int awakenLevel) {
    const int worth = GetEquipmentSellPriceBeforeDivide(item, enhanceLevel, awakenLevel);
    // The constant is a double, so the quotient keeps its fraction until ToWhole.
    return ToWhole(worth / Table()->GetEquipmentSellPriceConstant(item.EquipmentType).sellPriceConstant);
}

int GetEquipmentSellPriceBeforeDivide(const EquipmentConfigId& item, int enhanceLevel, int awakenLevel) {
    const Prices prices(item);
    // The worth is the base, the value of the enhanced main stat and the enhancement steps paid so
    // far. In the example of StepTo, level 2 makes 10 + 2 * 300 + 230 = 840, before awakening is
    // added.
    const std::int64_t enhanced =
        ToWhole(prices.base + prices.perStat * prices.MainStat(enhanceLevel) + prices.AllStepsTo(enhanceLevel));
    return Saturated(enhanced + GetEquipmentAwakenSellPrice(item, awakenLevel));
}

int GetEquipmentAwakenSellPrice(const EquipmentConfigId& item, int awakenLevel) {
    auto& row = AwakenRow(item.Rarity, item.Tier);
    // Rebuilt from the level, so experience towards the next level adds nothing to the price.
    const int exp = Saturated(std::int64_t(awakenLevel) * row.expRequire);
    // Counts whole materials, rounded down: level 3 at 100 experience each, with 40 from a
    // material, gives 300 / 40 = 7. A row whose materials give no experience counts none, which
    // avoids a division by zero.
    const std::int64_t materials = row.materialExp == 0 ? 0 : exp / row.materialExp;
    const int paid =
        Saturated(materials * GetEquipmentAwakenSoulPricePerSlot(item.EquipmentType, item.Rarity, item.Tier));
    // This divisor comes from the awakening table. GetEquipmentSellPrice later divides the total,
    // this part included, by the constant of the item's type.
    return ToWhole(paid / AwakenConstants().sellPriceConstant);
}

}
}
