/*
 * Works out a pet's stats and soul prices from its rolled values, its enhancement and its
 * awakening, with constants looked up in the pet table. Awakening experience becomes a level, the
 * level a share of the top bonus, and that share raises the enhanced main stats and the rolled sub
 * stats. The selling worth is built from the same enhanced stats and step prices, so a change to
 * the enhancing formula moves stats, costs and sale value together. No state is kept between
 * calls.
 */
#include "game/config/items/pet_formulas.h"
#include "engine/core/text.h"
#include "game/config/items/pet_tables.h"
#include "game/records/saturated.h"

namespace items::PetUtilities {
namespace {
using player_data::Saturated;
using Stats = std::vector<EquipmentStat>;

Ref<config::PetConfig> Table() { return config::GetConfig<config::PetConfig>(); }

// Turns the table's null into a raise, so the formulas below use the row without a test. The
// result refers to the row inside the table, not to a copy.
const config::AwakenEquipmentConstant& AwakenConstants() {
    if (auto* row = Table()->GetAwakenEquipmentConstant()) return *row;
    Raise(ErrorKind::MissingKey, "the pet table has no constants of awakening");
}

const config::AwakenEquipmentExpInfo& AwakenRow(Rarity rarity, EquipmentTier tier) {
    if (auto* row = Table()->GetAwakenEquipmentExpInfo(rarity, tier)) return *row;
    Raise(ErrorKind::MissingKey, "the pet table has no awakening for " + ToText(rarity) + " of tier " + ToText(tier));
}

// Both sides become float before the division, so 1 of 4 gives 0.25 and not 0. A whole of zero
// gives 0 instead of dividing by it.
float Quotient(int part, int whole) { return whole == 0 ? 0 : float(part) / float(whole); }

double PriceBase(Rarity rarity, EquipmentTier tier) {
    return Table()->GetEquipmentSellPriceBase(tier, rarity).priceBase;
}

double SoulPerPoint(StatType type) {
    return Table()->GetEquipmentEnhanceStatToSoulConstant(type).perStatToSoulConstant;
}

}

// An unknown visual id does not raise here: the table answers with an empty row.
const config::PetVisualAvailableInfo& GetVisual(const PetConfigId& pet) {
    return config::GetConfig<config::PetVisualConfig>()->GetPetVisualAvailableInfo(pet.visualId);
}

// ---- Enhancing

int GetEquipmentEnhanceMaxLevel(EquipmentTier tier, Rarity rarity) {
    return Table()->GetEquipmentEnhanceStatConstant(tier, rarity).maxLevel;
}

// Each rolled value grows in a straight line with the level: 80 at level 3 of 8 gives 80 * 1.375 =
// 110, at level 8 it gives 160. Levels above the highest count as the highest. A level below zero
// gives 0, which the step price needs as the state before level 0.
Stats GetEquipmentMainStatWithEnhance(const PetConfigId& pet, int enhanceLevel) {
    const int maxLevel = GetEquipmentEnhanceMaxLevel(pet.Tier, pet.Rarity);
    const int level = std::min(enhanceLevel, maxLevel);
    Stats stats;
    for (auto& rolled : pet.mainStat)
        stats.push_back({level < 0 ? 0 : float(ToWhole(rolled.value * (Quotient(level, maxLevel) + 1))), rolled.type});
    return stats;
}

// Each main stat pays the base times the level, plus soul for the points that this step adds. With
// a base of 10, 2 soul a point and one stat going from 110 to 120 at level 4, the step costs 40 +
// 20 = 60. A pet with two main stats pays the base part twice.
int GetEnhanceEquipmentPrice(const PetConfigId& pet, int targetLevel) {
    const int level = std::min(targetLevel, GetEquipmentEnhanceMaxLevel(pet.Tier, pet.Rarity));
    const double base = PriceBase(pet.Rarity, pet.Tier);
    const Stats before = GetEquipmentMainStatWithEnhance(pet, level - 1);
    const Stats after = GetEquipmentMainStatWithEnhance(pet, level);
    std::int64_t price = 0;
    for (std::size_t i = 0; i < after.size(); ++i)
        price += ToWhole(base * level + SoulPerPoint(after[i].type) * (after[i].value - before[i].value));
    return Saturated(price);
}

// Adds up the steps 1 to targetLevel; a target of zero or less costs nothing. The sum runs in 64
// bits and is narrowed only at the end.
int GetEnhanceEquipmentPriceFromLv1ToLevel(const PetConfigId& pet, int targetLevel) {
    std::int64_t sum = 0;
    for (int level = 0; level < targetLevel; ++level) sum += GetEnhanceEquipmentPrice(pet, level + 1);
    return Saturated(sum);
}

// ---- Awakening

int GetAwakenMaxLevel() { return EquipmentTools::GetAwakenMaxLevel(); }

// Every level takes the same experience, so 250 at 100 a level is a progress of 2.5. The cap keeps
// surplus experience from passing the highest level.
float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier) {
    return std::min(Quotient(exp, AwakenRow(rarity, tier).expRequire), float(GetAwakenMaxLevel()));
}

int GetAwakenLevel(const PetCollectData& pet) {
    return ToWhole(GetAwakenLvProgress(pet.awakenExp(), pet.Rarity(), pet.Tier()));
}

// The bonus is a double, so the division keeps its fraction: 0.5 at the top, at level 2 of 5,
// gives 0.2. A highest level of zero gives no bonus.
static float ShareOfLevel(double bonusAtTop, int awakenLv) {
    const int top = GetAwakenMaxLevel();
    return top == 0 ? 0 : float(bonusAtTop * awakenLv / top);
}

float GetAwakenMainStatBonus(int awakenLv) { return ShareOfLevel(AwakenConstants().bonusMainStat, awakenLv); }

float GetAwakenSubStatBonus(int awakenLv) { return ShareOfLevel(AwakenConstants().bonusSubStat, awakenLv); }

int GetEquipmentAwakenExpLevelRequire(Rarity rarity, EquipmentTier tier) { return AwakenRow(rarity, tier).expRequire; }

// A pet used as material gives its row's fixed experience plus a part of what it had gathered
// itself: 50 + 0.5 * 200 = 150.
int GetEquipmentAwakenMaterialExp(int expAwaken, Rarity rarity, EquipmentTier tier) {
    const std::int64_t handedOn = ToWhole(AwakenConstants().awakenExpConst * expAwaken);
    return Saturated(AwakenRow(rarity, tier).materialExp + handedOn);
}

int GetEquipmentAwakenSoulPricePerSlot(Rarity rarity, EquipmentTier tier) {
    return ToWhole(PriceBase(rarity, tier) * AwakenRow(rarity, tier).awakenPriceConstant);
}

// ---- Stats

Stats GetEquipmentMainStatFinal(const PetConfigId& pet, int enhanceLevel, int awakenExp) {
    const float bonus = GetAwakenMainStatBonus(ToWhole(GetAwakenLvProgress(awakenExp, pet.Rarity, pet.Tier)));
    Stats stats = GetEquipmentMainStatWithEnhance(pet, enhanceLevel);
    // The awakening bonus is taken from the rolled value, not the enhanced one: rolled 100,
    // enhanced to 200, with a bonus of 0.2 ends at 220, not 240. The shared index works because
    // the enhanced list has one entry for each rolled stat, in the same order.
    for (std::size_t i = 0; i < stats.size(); ++i) stats[i].value += bonus * pet.mainStat[i].value;
    return stats;
}

Stats GetEquipmentMainStatFinal(const PetCollectData& pet) {
    return GetEquipmentMainStatFinal(*pet.PetConfigId, pet.enhanceLevel(), pet.awakenExp());
}

Stats GetEquipmentSubStatsRaw(const PetConfigId& pet) {
    Stats stats;
    for (auto& rolled : pet.bonusStats) stats.push_back({rolled.value, rolled.type});
    return stats;
}

// Enhancement does not touch sub stats; only the awakening level scales them.
Stats GetEquipmentSubStatsAwaken(const PetCollectData& pet) {
    const float factor = 1 + GetAwakenSubStatBonus(GetAwakenLevel(pet));
    Stats stats = GetEquipmentSubStatsRaw(*pet.PetConfigId);
    for (auto& stat : stats) stat.value *= factor;
    return stats;
}

Ref<config::EntityAbilities> GeneratePetAbilities(const PetCollectData& pet) {
    Stats stats = GetEquipmentMainStatFinal(pet);
    for (auto& stat : GetEquipmentSubStatsAwaken(pet)) stats.push_back(stat);
    auto block = Make<config::EntityAbilities>();
    block->Add(*EquipmentTools::GenerateEquipmentStatData(stats));
    return block;
}

double GetStatValue(ShareStatType type, const config::EntityAbilities& abilities) {
    switch (type) {
        case ShareStatType::SHARE_ATK: return abilities.FinalAttack();
        case ShareStatType::SHARE_DEF: return abilities.FinalDef();
        case ShareStatType::SHARE_HP: return abilities.FinalHp();
        case ShareStatType::SHARE_EXP_BONUS: return abilities.FinalBonusExpGain();
        case ShareStatType::SHARE_SOUL_BONUS: return abilities.FinalBonusSoulGain();
        case ShareStatType::SHARE_ITEM_BONUS: return abilities.FinalBonusItemDropRate();
        case ShareStatType::SHARE_BOSS_DMG: return abilities.FinalDamageAgainstBoss();
        case ShareStatType::SHARE_PVP_DMG: return abilities.FinalBonusPvpDamage();
    }
    // Reached only by a value that no case names, which then shares nothing.
    return 0;
}

// ---- Selling

int GetEquipmentSellPrice(const PetConfigId& pet, int enhanceLevel, int awakenLevel) {
    const int worth = GetEquipmentSellPriceBeforeDivide(pet, enhanceLevel, awakenLevel);
    return ToWhole(worth / Table()->GetEquipmentSellPriceConstant().sellPriceConstant);
}

// Adds the price of all enhancing steps, the value of each main stat as it now stands, and the
// awakening. A pet at level 0 with one main stat of 80, a base of 10 and 2 soul a point is worth 0
// + 10 + 160 = 170 before awakening.
int GetEquipmentSellPriceBeforeDivide(const PetConfigId& pet, int enhanceLevel, int awakenLevel) {
    std::int64_t worth = GetEnhanceEquipmentPriceFromLv1ToLevel(pet, enhanceLevel);
    for (auto& stat : GetEquipmentMainStatWithEnhance(pet, enhanceLevel))
        worth += ToWhole(PriceBase(pet.Rarity, pet.Tier) + SoulPerPoint(stat.type) * stat.value);
    return Saturated(worth + GetEquipmentAwakenSellPrice(pet, awakenLevel));
}

int GetEquipmentAwakenSellPrice(const PetConfigId& pet, int awakenLevel) {
    auto& row = AwakenRow(pet.Rarity, pet.Tier);
    // Counts the materials of plain experience that the levels would take, in whole numbers: 3
    // levels of 100 with 40 a material give 300 / 40 = 7. The level is widened first so that the
    // product can't overflow an int.
    const std::int64_t materials =
        row.materialExp == 0 ? 0 : std::int64_t(awakenLevel) * row.expRequire / row.materialExp;
    const double paid = double(materials) * GetEquipmentAwakenSoulPricePerSlot(pet.Rarity, pet.Tier);
    // This divisor belongs to awakening alone. GetEquipmentSellPrice later divides the whole worth
    // by another, so the awakening part passes through both.
    return ToWhole(paid / AwakenConstants().sellPriceConstant);
}

}
