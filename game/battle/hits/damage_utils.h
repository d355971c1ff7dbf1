#pragma once
#include "game/battle/damage/damage_info.h"
#include "game/battle/terms/battle_mode.h"

namespace battle {

// The numbers of one hit. Chances and rates are fractions.
struct DamageData {
    DamageSource damageSource = DamageSource::BasicAttack;
    DamageType damageType = DamageType::Physical;
    BattleMode battleMode = BattleMode::Adventure;
    float rawDamage = 0;
    std::vector<ImmuneType> immuneTypes = {};
    bool isHealer = false, isIgnoreDef = false, isCcImmune = false;

    float critRate = 0, critDamageMul = 0;
    float skillCritRate = 0, skillCritDamageMul = 0;
    float targetMissChance = 0;  // the caster's chance to miss
    float pvpDamageBonus = 0;

    float targetDef = 0, targetMagicResist = 0, targetBaseDamageReduction = 0;
    float targetBlockChance = 0, targetDamageBlock = 0, targetMagicDamageBarrier = 0;
    float targetDodgeChance = 0;

    static DamageData Of(const DamageInfo& hit, BattleMode battleMode);
};

// The formulas of damage. They draw from the battle's generator: crit, miss, dodge, jitter, block, least damage.
struct DamageUtils {
    static DamageCalculateResult GetFinalDamage(DamageData data);

    static bool GetCritFlag(const DamageData& data);
    static bool GetImmuneFlag(const DamageData& data);
    static bool GetMissFlag(const DamageData& data);
    static bool GetDodgeFlag(const DamageData& data);
    static float GetCritDamageMul(const DamageData& data);
    static float GetDamageBonusMultiple(const DamageData& data);

    static float GetRandomDamageAfterBlockAndReduce(DamageData& data, bool& isBlock);  // jitters rawDamage in place
    static float GetRandomRawDamage(const DamageData& data);
    static float GetDamageAfterBlockAndReduceByArmor(const DamageData& data, bool& isBlock);
    static float GetTargetDamageBlockByType(const DamageData& data, bool& isBlock);
    static float GetTargetDamageReductionByType(const DamageData& data);
    static float GetMinDamageByType(const DamageData&) { return 0; }
    static bool EnableDebug() { return false; }
};

}
