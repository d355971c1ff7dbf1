#pragma once
#include "game/battle/terms/damage_terms.h"
#include "game/battle/terms/modifier_infos.h"
#include "game/battle/terms/modifier_type.h"
#include "game/battle/world/entity.h"
#include <any>

namespace battle {

// What became of a hit.
struct DamageCalculateResult {
    float damage = 0;  // health lost; below 0 for a heal
    bool isCrit = false, isImmune = false, isHealer = false, isDodge = false, isBlock = false, isMiss = false;
    bool isCcImmune = false;
    bool IsDamageDealtSuccessfully() const { return !isDodge && !isMiss && !isImmune; }
};

// The effects that a hit can carry: its list, the operation that adds to it, the record, the modifier made of it.
#define BATTLE_ON_HIT_EFFECTS(EFFECT)                                                                 \
    EFFECT(knockbackInfos, AddKnockbackInfo, DefaultKnockBackInfo, Knockback)                         \
    EFFECT(knockdownInfos, AddKnockdownInfo, DefaultKnockdownInfo, Knockdown)                         \
    EFFECT(stunInfos, AddStunInfo, DefaultStunInfo, Stun)                                             \
    EFFECT(shackleInfos, AddShackleInfo, DefaultShackleInfo, Shackle)                                 \
    EFFECT(movementSpeedInfos, AddMovementSpeedInfo, DefaultMovementSpeedInfo, MovementSpeed)         \
    EFFECT(attackInfos, AddAttackInfo, DefaultAttackInfo, Attack)                                     \
    EFFECT(defInfos, AddDefInfo, DefaultDefInfo, Def)                                                 \
    EFFECT(burnInfos, AddBurnInfo, DefaultBurnInfo, Burn)                                             \
    EFFECT(cursedInfos, AddCursedInfo, DefaultCursedInfo, Cursed)                                     \
    EFFECT(freezeInfos, AddFreezeInfo, DefaultFreezeInfo, Freeze)                                     \
    EFFECT(screamInfos, AddScreamInfo, DefaultScreamInfo, Scream)                                     \
    EFFECT(coldBurnInfos, AddColdBurnInfo, DefaultColdBurnInfo, ColdBurn)                             \
    EFFECT(shockInfos, AddShockInfo, DefaultShockInfo, Shock)                                         \
    EFFECT(bleedInfos, AddBleedInfo, DefaultBleedInfo, Bleed)                                         \
    EFFECT(bloodBondInfos, AddBloodBondInfo, DefaultBloodBondInfo, BloodBond)                         \
    EFFECT(silentInfos, AddSilentInfo, DefaulSilentInfo, Silent)                                      \
    EFFECT(deathInfos, AddDeathInfo, InstantDeathModifierInfo, InstantDeath)                          \
    EFFECT(damageReductionInfos, AddDamageReductionInfo, DefaultDamageReductionInfo, DamageReduction) \
    EFFECT(poisonInfos, AddPoisonInfo, DefaultPosionInfo, Poison)                                     \
    EFFECT(frostInfos, AddFrostInfo, DefaultFrostInfo, Frost)                                         \
    EFFECT(devourInfos, AddDevourInfo, DefaultDevourInfo, Devour)                                     \
    EFFECT(bubbleInfos, AddBubbleInfo, DefaultBubbleInfo, Bubble)                                     \
    EFFECT(hpInfos, AddHpInfo, DefaultHpInfo, Hp)

// One hit or heal. Whoever deals it fills it and hands it to the target's HealthComponent::ReceiveDamage.
class DamageInfo : public RegionObject {
public:
    DamageInfo(DamageSource damageSource, DamageType damageType, Ref<Entity> caster, Ref<Entity> target, float damage);
    static Ref<DamageInfo> Heal(const Ref<Entity>& target, float amount);
    ~DamageInfo() override;

    DamageType damageType;
    DamageSource damageSource;
    float damage;  // before any formula
    Ref<Entity> caster, target;
    bool playBeHitVfx = true;  // a spark
    bool IsHealer = false;
    Vector3 collidedProjectilePosition, collidedProjectileVelocity;
    Vector2 collidedProjectileSize;
    std::vector<ImmuneType> targetImmuneTypes;
    bool isIgnoreDef = false;
    bool isCcImmune = false;
    bool isWindbox = false;         // it carries effects, but no damage
    bool enableHud = true;          // combat text
    Callback<float> onDamageDealt;  // with the health really lost, if the target lives
    float beHitVfxOffsetOnXAxis = 0;
    Ref<DamageInfo> SetEnableHUD(bool on);

    // Effects. Of each list only the first record is rolled.
#define EFFECT(list, Add, Info, Type) \
    std::vector<Info> list;           \
    void Add(const Info& info);
    BATTLE_ON_HIT_EFFECTS(EFFECT)
#undef EFFECT
    void RemoveKnockbackInfoAt(int index);
    void RemoveKnockdownInfoAt(int index);
    void ClearKnockbackInfos() { knockbackInfos.clear(); }
    void ClearKnockdownInfos() { knockdownInfos.clear(); }
    void ClearModifiersInfo();
    void ClearModifierOtherThan(ModifierType toKeep, const std::vector<ModifierType>& whiteList = {});
    // For skills whose blows each bring their own effect: the record added at that place is the one to be rolled.
    void KeepModifierAt(int index, const std::vector<ModifierType>& whiteList = {});

    // Every record ever added, with its type. Emptying the lists above leaves these alone.
    std::vector<std::any> modifierObjects;
    std::vector<ModifierType> modifierTypes;
    void AddModifierObjectAndModifierType(std::any record, ModifierType type);

    // Another spark for targets of one group.
    struct VfxInfo {
        std::string group, path;
    };
    std::vector<VfxInfo> preferredVfxInfos;
    void AddPreferredVfxInfo(VfxInfo info) { preferredVfxInfos.push_back(std::move(info)); }

    DamageCalculateResult result;
    float GetFinalHealthChange() const { return result.damage; }
};

}
