#include "game/battle/hits/damage_utils.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"

namespace battle {

namespace {

constexpr float leastJitter = 0.98f, mostJitter = 1.02f;
constexpr float damagePerDefence = 0.1f, mostDefenceShare = 0.75f;
constexpr float halvingResistance = 200;
constexpr int leastDamage = 2, mostScratch = 6;  // a hit of at most the first becomes one between the two

bool Roll(float chance) { return BattleUtils::RandomRange(0.0f, 1.0f) < chance; }

void TakeAttack(DamageData& data, const AttackComponent& attack) {
    data.critRate = attack.CurCritChance();
    data.critDamageMul = attack.CurCritDamageMul();
    data.skillCritRate = attack.CurSkillCritChance();
    data.skillCritDamageMul = attack.CurSkillCritDamageMul();
    data.targetMissChance = attack.CurMissChance();
    data.pvpDamageBonus = attack.CurPvpDamageBonus;
}

void TakeDefences(DamageData& data, const HealthComponent& health) {
    data.targetBaseDamageReduction = health.CurDamageReduction();
    data.targetDef = health.CurDef();
    data.targetMagicResist = health.CurMagicResist();
    data.targetDamageBlock = health.originalDamageBlockPerAttack;
    data.targetMagicDamageBarrier = health.CurMagicDamageBarrier();
    data.targetDodgeChance = health.DodgeChance();
    data.targetBlockChance = health.blockChance;
}

ImmuneType ImmunityAgainst(DamageType type) {
    if (type == DamageType::Physical) return ImmuneType::Physical;
    return type == DamageType::Magical ? ImmuneType::Magical : ImmuneType::Pure;
}

}

DamageData DamageData::Of(const DamageInfo& hit, BattleMode battleMode) {
    DamageData data{.damageSource = hit.damageSource,
                    .damageType = hit.damageType,
                    .battleMode = battleMode,
                    .rawDamage = hit.damage,
                    .immuneTypes = hit.targetImmuneTypes,
                    .isHealer = hit.IsHealer,
                    .isIgnoreDef = hit.isIgnoreDef,
                    .isCcImmune = hit.isCcImmune};
    auto health = hit.target->GetComponent<HealthComponent>();
    if (!health) return data;
    TakeDefences(data, *health);
    if (auto attack = hit.caster ? hit.caster->GetComponent<AttackComponent>() : nullptr) TakeAttack(data, *attack);
    return data;
}

DamageCalculateResult DamageUtils::GetFinalDamage(DamageData data) {
    DamageCalculateResult result{.isHealer = data.isHealer, .isCcImmune = data.isCcImmune};
    result.isCrit = GetCritFlag(data);
    bool missed = GetMissFlag(data);
    bool dodged = GetDodgeFlag(data);
    if (data.isHealer) {
        result.damage = std::trunc(-data.rawDamage);
        return result;
    }

    result.isImmune = GetImmuneFlag(data);
    result.isMiss = missed;
    result.isDodge = dodged;
    float afterArmour = GetRandomDamageAfterBlockAndReduce(data, result.isBlock);
    if (!result.IsDamageDealtSuccessfully()) return result;

    float critFactor = (GetCritDamageMul(data) - 1) * float(result.isCrit) + 1;
    float amount = critFactor * std::max(0.0f, afterArmour * (1 + GetDamageBonusMultiple(data)));
    if (amount <= leastDamage && !result.isBlock)
        amount = float(BattleUtils::RandomRange(leastDamage, mostScratch + 1));
    result.damage = std::trunc(amount);
    return result;
}

bool DamageUtils::GetCritFlag(const DamageData& data) {
    return Roll(data.damageSource == DamageSource::BasicAttack ? data.critRate : data.skillCritRate);
}

bool DamageUtils::GetImmuneFlag(const DamageData& data) {
    return std::ranges::find(data.immuneTypes, ImmunityAgainst(data.damageType)) != data.immuneTypes.end();
}

bool DamageUtils::GetMissFlag(const DamageData& data) { return Roll(data.targetMissChance); }

bool DamageUtils::GetDodgeFlag(const DamageData& data) {
    return data.damageSource == DamageSource::BasicAttack && Roll(data.targetDodgeChance);
}

float DamageUtils::GetCritDamageMul(const DamageData& data) {
    return data.damageSource == DamageSource::BasicAttack ? data.critDamageMul : data.skillCritDamageMul;
}

float DamageUtils::GetDamageBonusMultiple(const DamageData& data) {
    return data.battleMode == BattleMode::Arena ? data.pvpDamageBonus : 0;
}

float DamageUtils::GetRandomDamageAfterBlockAndReduce(DamageData& data, bool& isBlock) {
    data.rawDamage = GetRandomRawDamage(data);
    return GetDamageAfterBlockAndReduceByArmor(data, isBlock);
}

float DamageUtils::GetRandomRawDamage(const DamageData& data) {
    return data.rawDamage * BattleUtils::RandomRange(leastJitter, mostJitter);
}

float DamageUtils::GetDamageAfterBlockAndReduceByArmor(const DamageData& data, bool& isBlock) {
    float blocked = GetTargetDamageBlockByType(data, isBlock);
    float share = GetTargetDamageReductionByType(data);
    return (data.rawDamage - blocked - share * data.rawDamage) * (1 - data.targetBaseDamageReduction);
}

float DamageUtils::GetTargetDamageBlockByType(const DamageData& data, bool& isBlock) {
    isBlock = data.damageType == DamageType::Physical && Roll(data.targetBlockChance);
    if (isBlock) return data.targetDamageBlock;
    return data.damageType == DamageType::Magical ? data.targetMagicDamageBarrier : 0;
}

float DamageUtils::GetTargetDamageReductionByType(const DamageData& data) {
    if (data.damageType == DamageType::Magical)
        return std::min(data.targetMagicResist / (data.targetMagicResist + halvingResistance), 1.0f);
    if (data.damageType != DamageType::Physical || data.isIgnoreDef || data.rawDamage == 0) return 0;
    return std::min(damagePerDefence * data.targetDef / data.rawDamage, mostDefenceShare);
}

}
