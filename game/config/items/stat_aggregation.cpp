/*
 * Adds the bonuses of equipment, runes, passive skills, mastery and pets to a stat block, and
 * applies attribute rows to a block by transfer type. The bonuses table links a stat type to the
 * member it raises, and both AddStat and AddRune write through it. Additions pile up with no guard
 * against repeats, so a source should be applied once per block; BonusStatsFromEquipment already
 * includes the runes, while passive skills need their own call. TransferData works differently: it
 * maps its three blocks to named values, computes on those and writes the result back.
 */
#include "game/config/items/stat_aggregation.h"
#include "engine/core/log.h"
#include "game/config/heroes/mastery_config.h"
#include "game/config/items/equipment_formulas.h"
#include "game/config/items/generation_tables.h"
#include "game/config/items/rune_tables.h"
#include "game/config/stat_builders.h"
#include <algorithm>

namespace config {
namespace {

using items::StatType;
using enum StatType;

struct Bonus {
    StatType type;
    // A pointer to member lets one table serve for reading and writing, with no switch over the
    // stat types.
    double EntityStats::*member;
    // Off by default, so a new row is closed to runes until it is marked.
    bool runesGiveIt = false;
};

constexpr bool byRunes = true;
// The flag matters to AddRune alone. BONUS_MOV_SPD, for example, can still arrive through AddStat,
// but a rune giving it is logged and skipped.
constexpr Bonus bonuses[] = {
    {BONUS_ATK, &EntityStats::BonusAttack, byRunes},
    {BONUS_DEF, &EntityStats::BonusDef, byRunes},
    {BONUS_HP, &EntityStats::BonusHp, byRunes},
    {BONUS_MAGIC_RESIST, &EntityStats::BonusMagicResist, byRunes},
    {BONUS_DAMAGE_BLOCK, &EntityStats::BonusDamageBlockPerAttack, byRunes},
    {BONUS_MAGIC_DAMAGE_BARRIER, &EntityStats::MagicDamageBarrier},
    {BONUS_MOV_SPD, &EntityStats::BonusMovSpd},
    {BONUS_ATK_PERCENT, &EntityStats::BonusAttackPercent},
    {BONUS_DEF_PERCENT, &EntityStats::BonusDefPercent},
    {BONUS_HP_PERCENT, &EntityStats::BonusHpPercent, byRunes},
    {BONUS_CRIT_CHANCE, &EntityStats::BonusCritChance},
    {BONUS_CRIT_DAMAGE, &EntityStats::BonusCritDamage, byRunes},
    {BONUS_DAMAGE_REDUCTION, &EntityStats::DamageReduction, byRunes},
    {BONUS_ITEM_DROP, &EntityStats::BonusItemDropRate, byRunes},
    {BONUS_EXP_GAIN, &EntityStats::BonusExpGain, byRunes},
    {BONUS_SOUL_GAIN, &EntityStats::BonusSoulGain, byRunes},
    {BONUS_SKILL_DAMAGE, &EntityStats::BonusSkillDamage, byRunes},
    {BONUS_HP_PER_HIT, &EntityStats::BonusHpPerHit, byRunes},
    {BONUS_DAMAGE_AGAINST_BOSS, &EntityStats::BonusDamageAgainstBoss, byRunes},
    {BONUS_ATTACK_SPEED, &EntityStats::BonusAttackSpeed, byRunes},
    {BONUS_COOLDOWN_REDUCTION, &EntityStats::BonusCooldownReduction, byRunes},
    {BONUS_DODGE_CHANCE, &EntityStats::DodgeChance},
    {BONUS_BLOCK_CHANCE, &EntityStats::BlockChance},
    {BONUS_BOSS_DAMAGE_REDUCTION, &EntityStats::BossDamageReduction},
    {BONUS_HP_PER_SECOND, &EntityStats::HpRecoveryPerSecond},
    {BONUS_LIFE_STEAL, &EntityStats::LifeSteal},
    {BONUS_HP_PERCENT_PER_KILL, &EntityStats::BonusHpPercentPerKill},
    {BONUS_DAMAGE_PVP, &EntityStats::BonusDamagePvP, byRunes},
};

// Null means that the type has no row in the table; both callers check for it.
const Bonus* BonusOf(StatType type) {
    for (auto& bonus : bonuses)
        if (bonus.type == type) return &bonus;
    return nullptr;
}

// Which of its stats a pet shares, and as what.
struct Share {
    items::ShareStatType type;
    // Points to a getter of a final value, so what is shared is the pet's computed stat and not
    // one of its raw bonuses.
    double (EntityAbilities::*ofPet)() const;
    StatType toHero;
};

using enum items::ShareStatType;
// Attack, defence and health arrive as plain amounts, not as the percent stats of the same name.
constexpr Share shares[] = {
    {SHARE_ATK, &EntityAbilities::FinalAttack, BONUS_ATK},
    {SHARE_DEF, &EntityAbilities::FinalDef, BONUS_DEF},
    {SHARE_HP, &EntityAbilities::FinalHp, BONUS_HP},
    {SHARE_EXP_BONUS, &EntityAbilities::FinalBonusExpGain, BONUS_EXP_GAIN},
    {SHARE_SOUL_BONUS, &EntityAbilities::FinalBonusSoulGain, BONUS_SOUL_GAIN},
    {SHARE_ITEM_BONUS, &EntityAbilities::FinalBonusItemDropRate, BONUS_ITEM_DROP},
    {SHARE_BOSS_DMG, &EntityAbilities::FinalDamageAgainstBoss, BONUS_DAMAGE_AGAINST_BOSS},
    {SHARE_PVP_DMG, &EntityAbilities::FinalBonusPvpDamage, BONUS_DAMAGE_PVP},
};

// Three things can fail: no row for this socket, no value for the rarity, or a stat that runes may
// not give. Each is logged and leaves the block unchanged, so one bad rune doesn't stop the
// others.
void AddRune(const items::RuneSlot& rune, items::EquipmentType wornIn, EntityAbilities& block) {
    auto* stats = GetConfig<RuneConfig>()->FindRuneStatsBySlot(rune.runeType, wornIn);
    if (!stats)
        return LogError("Not found rune stats for rune type '{}' equipment type '{}'", ToText(rune.runeType),
                        ToText(wornIn));
    auto value = stats->FindStatsValueOfRuneRarity(rune.runeRarity);
    if (!value) return LogError("Not found stats value for rune rarity '{}'", ToText(rune.runeRarity));
    auto* bonus = BonusOf(stats->statsType);
    if (!bonus || !bonus->runesGiveIt)
        return LogError("Missing logic for rune type '{}' equipment type '{}' stat type '{}'", ToText(rune.runeType),
                        ToText(wornIn), ToText(stats->statsType));
    // The arrow binds tighter than .*, so this reads as block.*(bonus->member).
    block.*bonus->member += *value;
}

// With 20 given and a target of 150, PLUS adds 20, MINUS takes 20 off, PLUS_PERCENT adds 30 and
// MINUS_PERCENT takes 30 off. Percentages are of the target and not of the running result, so they
// don't compound: 10% and 20% of 100 add 30, not 32.
void Apply(TransferType type, const AttributeValue& given, const AttributeValue& ofTarget, AttributeValue& result) {
    using P = AbsTransferDataParameter;
    auto add = [&](auto operation) {
        // std::get throws if a value holds no double, so the four numeric types need numbers on
        // all three sides.
        std::get<double>(result) += operation(std::get<double>(given), std::get<double>(ofTarget));
    };
    switch (type) {
        case TransferType::PLUS: return add(P::Plus);
        case TransferType::MINUS: return add(P::Minus);
        case TransferType::PLUS_PERCENT: return add(P::PlusPercent);
        case TransferType::MINUS_PERCENT: return add(P::MinusPercent);
        case TransferType::STRING:
            // Texts replace instead of adding up, so the last valid one wins.
            if (AbsStats::IsValid(type, given)) result = given;
            return;
        case TransferType::SKILL: return;
    }
}

}

namespace EntityStatMapTool {

void AddStat(StatType type, double value, EntityAbilities& block) {
    // Types without a row are dropped silently, unlike in AddRune, which logs them.
    if (auto* bonus = BonusOf(type)) block.*bonus->member += value;
}

void BonusStatsFromEquipment(const items::EquipmentCollectData& item, EntityAbilities& block) {
    block.Add(*items::EquipmentTools::GetStats(*item.configId, item.enhanceLevel(), item.awakenExp()));
    BonusStatsFromRunes(item, block);
}

void BonusStatsFromRunes(const items::EquipmentCollectData& item, EntityAbilities& block) {
    // The item's own type chooses the socket row, so one rune can give different stats in
    // different equipment. Empty slots are skipped first, or they would be looked up as runes.
    for (auto& slot : item.runeSlots)
        if (!slot.IsEmpty()) AddRune(slot, item.configId->EquipmentType, block);
}

// Of the passive skills only DeadlyHeal adds to the block here. Its numbers depend on the skill's
// level and on the table chosen by groupId and subId.
void BonusStatsFromPassiveSkills(EntityAbilities& block, const items::EquipmentCollectData& item, int groupId,
                                 int subId) {
    constexpr auto deadlyHeal = items::WeaponPassiveSkillName::DeadlyHeal;
    for (auto& skill : item.configId->passiveSkills) {
        if (skill.name != ToText(deadlyHeal)) continue;
        auto table = EquipmentGenerationConfig().GetEquipmentGenerationConfig(groupId, subId);
        auto* stats = table->FindWeaponPassiveSkillStats(groupId, subId, deadlyHeal, skill.level);
        // A level with no stats row adds nothing, and the remaining skills are still looked at.
        if (!stats) continue;
        for (auto& [name, value] : stats->Values())
            if (name == items::WeaponPassiveSkillValueEnum::hpPercent) block.BonusHpPercentPerKill += value;
    }
}

// Walks the table's masteries and not the trained ones, so a record whose id the table lacks has
// no effect.
void BonusStatFromMastery(EntityAbilities& block, const items::MasteryData& trained, const MasteryConfig& table) {
    for (auto& mastery : table.GetMasteryInfos()) {
        auto record =
            std::ranges::find(trained.masteryLevelDatas, mastery->id, [](auto& data) { return data->masteryId; });
        if (record == trained.masteryLevelDatas.end()) continue;
        // The step is worked out from the experience, not read from a stored level.
        auto step = table.FindReachedStep(mastery->id, (*record)->expObscuredInt);
        // Only the reached step's stat is added, with no summing of the steps before it, so a row
        // has to hold the full bonus at its level. A step of level 0 gives nothing, whatever its
        // stat.
        if (step && step->level > 0) AddStat(mastery->GetStatType(), step->stat, block);
    }
}

void BonusStatFromPet(EntityAbilities& block, PetData& pet) {
    // Taken once, before the loop, so every share is measured against the same totals.
    const auto own = pet.GetTotalStats();
    // The share's value is a factor and not a percent: a final attack of 200 at 0.1 adds 20 to
    // BONUS_ATK.
    for (auto& stat : pet.PetCollectData->PetConfigId->shareStats)
        for (auto& share : shares)
            if (share.type == stat.type) AddStat(share.toHero, ((*own).*share.ofPet)() * stat.value, block);
}

}

AbsTransferDataParameter TransferDataWithMerge(Ref<AbsStats> source, Ref<EntityAbilities> target) {
    return {std::move(source), std::move(target), true};
}

// Here ret isn't reset to the target's values, so additions go on top of what it already holds.
// The target still serves as the base for percentages.
AbsTransferDataParameter TransferDataWithoutMerge(Ref<AbsStats> source, Ref<EntityAbilities> target) {
    return {std::move(source), std::move(target), false};
}

// Changes ret in place and returns that same reference.
Ref<EntityAbilities> TransferData(const Ref<EntityAbilities>& ret, const AbsTransferDataParameter& parameter) {
    auto& [source, target, withMerge] = parameter;
    source->MapDictionary(TransferDataParameterType::SOURCE);
    target->MapDictionary(TransferDataParameterType::TARGET);
    ret->MapDictionary(TransferDataParameterType::RET);
    // Has to precede the requests, as copying the target afterwards would overwrite their results.
    if (withMerge) ret->SnapDictData(*target);
    for (auto& request : source->GetRequestList()) {
        auto* ofTarget = target->GetMainValue(request.attributeName);
        auto* result = ret->valueWithAttributeName.Find(request.attributeName);
        // A request whose attribute is absent from the target or from the result is skipped
        // without a log.
        if (ofTarget && result) Apply(request.type, *source->GetObjectData(request), *ofTarget, *result);
    }
    // Apply has changed only the named values so far; this carries them over to the block's
    // properties.
    ret->Map2Properties();
    return ret;
}

}
