#pragma once
#include "game/battle/terms/damage_terms.h"
#include "game/battle/world/entity.h"

namespace config {
class AbsHeroData;
class EntityAbilities;
class StatsCap;
}

namespace battle {

class DamageInfo;

struct AutoRecoveryHp {
    float point = 0;  // each second
    float time = 0;   // since the last heal
};

// What a fighter can take. Effects move the current values; reading one applies its floor and cap.
// A value kept as a share of its base can't be changed while that base is 0.
class HealthComponent : public IComponent {
public:
    HealthComponent(const Ref<config::AbsHeroData>& heroData, const Ref<config::EntityAbilities>& abilities,
                    Ref<config::StatsCap> statsCap = {});
    HealthComponent(bool beatable, const Ref<config::EntityAbilities>& abilities, Ref<config::StatsCap> statsCap = {});

    const Ref<config::EntityAbilities> StatConfig;
    float originalMaxHealth, originalDef, originalMagicResist, originalDamageReduction, originalDamageBlockPerAttack,
        originalMagicDamageBarrier, originalDodgeChance;
    float blockChance, bossDamageReduction;
    AutoRecoveryHp autoRecoveryHp;

    // Health.
    bool IsAlive() const { return health > 0; }
    float CurHealth() const { return health; }
    void SetCurHealth(float value);
    float MaxHealth() const;
    void SetMaxHealth(float value);
    float MaxHpForDisplay() const;

    // Defences.
    float CurDef() const;
    void SetCurDef(float value);
    float CurMagicResist() const;
    float UncappedMagicResist() const;
    void SetCurMagicResist(float value);
    float CurDamageReduction() const;
    void AddDamageReduction(float value) { damageReductionDiff += value; }
    float CurDamageBlockPerAttack() const { return originalDamageBlockPerAttack; }
    float CurMagicDamageBarrier() const { return originalMagicDamageBarrier + magicDamageBlockDiff; }
    void SetCurMagicDamageBarrier(float value) { magicDamageBlockDiff = value - originalMagicDamageBarrier; }
    float DodgeChance() const { return originalDodgeChance + dodgeChanceDiff; }
    void SetDodgeChance(float value) { dodgeChanceDiff = value - originalDodgeChance; }

    // Hits wait here for the damage system, which takes the newest first. One who isn't beatable drops them.
    void ReceiveDamage(const Ref<DamageInfo>& hit);
    std::vector<Ref<DamageInfo>> damageList;
    bool IsBeatable() const { return beatable && !sheltered; }
    void SetBeatable(bool on) { beatable = on; }
    void SetSheltered(bool on) { sheltered = on; }  // for a while nothing touches him but heals

    // Death. The death system acts on any reason but Undefined.
    DeathReason deathReason = DeathReason::Undefined;
    void ChangeToDeath(DeathReason reason) { deathReason = reason; }
    std::optional<float> deathDuration;  // in seconds, where it isn't that of the model
    bool IsKeepEntityAfterDie() const { return keepEntityAfterDie; }
    void SetKeepEntityAfterDie(bool on) { keepEntityAfterDie = on; }
    float SuicideCountdown() const { return suicideCountdown; }
    void SetSuicideCountdown(float seconds) { suicideCountdown = seconds; }
    bool IsSuicideable() const { return suicideCountdown > 0; }
    void UpdateSuicideCountdown(float delta) { suicideCountdown -= delta; }

private:
    Ref<config::StatsCap> sc;
    float health = 0;
    float maxHealthDiffProp = 0, defenceDiffProp = 0, magicResistDiffProp = 0;
    float damageReductionDiff = 0, magicDamageBlockDiff = 0, dodgeChanceDiff = 0;
    float suicideCountdown = -1;
    bool beatable, sheltered = false, keepEntityAfterDie = false;
};

// What a fighter can deal, kept in the same way. Values without a setter are beyond the reach of effects.
class AttackComponent : public IComponent {
public:
    explicit AttackComponent(const Ref<config::EntityAbilities>& abilities, Ref<config::StatsCap> statsCap = {});

    float originalCritChance, originalAttackDamage, originalCritDamageMul, originalSkillDamage, originalHpPerHit,
        originalDamageAgainstBoss, originalAttackSpeed, originalCooldownReduction, originalLifeSteal,
        originalMissChance, originalHpPercentPerKill, originalBonusAttackSpeed, originalSkillCritChance,
        originalSkillCritDmg, originalPvpDamageBonus;
    float CurPvpDamageBonus;

    float CurAttackDamage() const;
    void SetCurAttackDamage(float value);
    float CurSkillDamage() const { return originalSkillDamage + skillDamageDiff; }
    void SetCurSkillDamage(float value) { skillDamageDiff = value - originalSkillDamage; }
    float CurHpPerHit() const { return originalHpPerHit + hpPerHitDiff; }
    void SetCurHpPerHit(float value) { hpPerHitDiff = value - originalHpPerHit; }

    float CurCritChance() const;
    float UncappedCritChance() const { return originalCritChance + critRateDiff; }
    void SetCurCritChance(float value) { critRateDiff = value - originalCritChance; }
    float CurCritDamageMul() const { return originalCritDamageMul + critDamageMulDiff; }
    void SetCurCritDamageMul(float value) { critDamageMulDiff = value - originalCritDamageMul; }
    float CurSkillCritChance() const;
    float UncappedSkillCritChance() const { return originalSkillCritChance + skillCritRateDiff; }
    void SetCurSkillCritChance(float value) { skillCritRateDiff = value - originalSkillCritChance; }
    float CurSkillCritDamageMul() const { return originalSkillCritDmg + skillCritDamageMulDiff; }
    void SetCurSkillCritDamageMul(float value) { skillCritDamageMulDiff = value - originalSkillCritDmg; }

    float CurDamageAgainstBoss() const { return originalDamageAgainstBoss; }
    float CurAttackSpeed() const;
    float BonusAttackSpeed() const { return originalBonusAttackSpeed; }
    float CurCooldownReduction() const;
    float CurLifeSteal() const;
    float CurMissChance() const;
    float CurHpPercentPerKill() const { return originalHpPercentPerKill; }

private:
    Ref<config::StatsCap> sc;
    float critRateDiff = 0, critDamageMulDiff = 0, skillCritRateDiff = 0, skillCritDamageMulDiff = 0;
    float attackDamageDiffProp = 0, skillDamageDiff = 0, hpPerHitDiff = 0;
};

}
