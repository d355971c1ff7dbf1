#include "game/battle/skills/data/sub_configs.h"
#include "game/battle/skills/data/buff_configs.h"

namespace battle {

static Registered<BuffTargetModeInfoConfig, SelfBuffTargetModeInfoConfig, AoeBuffTargetModeInfoConfig,
                  AllyBuffTargetModeInfoConfig, AllyBoxBuffTargetModeInfoConfig, EnemyBuffTargetModeInfoConfig,
                  EnemyBoxBuffTargetModeInfoConfig>
    targetModes(dataNamespace);
static Registered<
    BuffConfig, ImmuneBuffConfig, MovementSpeedBuffConfig, AttackBuffConfig, DefBuffConfig, BurnBuffConfig,
    HpBuffConfig, ReduceDamageByDistanceBuffConfig, ReduceDamagePercentageBuffConfig, CritDamageBuffConfig,
    AttackOverrideBuffConfig, CritRateOverrideBuffConfig, MaxHpOverrideBuffConfig, DefOverrideBuffConfig,
    MagicResistOverrideBuffConfig, CursedBuffConfig, FreezeBuffConfig, ScreamBuffConfig, VanishBuffConfig,
    DamageBlockBuffConfig, KnockbackWeightBuffConfig, KnockdownWeightBuffConfig, ColdBurnBuffConfig, ShockBuffConfig,
    SkillCritRateBuffConfig, HolyBuffConfig, WarcryBuffConfig, BlessBuffConfig, WildHowlBuffConfig, BleedBuffConfig,
    DisableJumpBuffConfig, DarkArcaneBuffConfig, CcImmuneBuffConfig, DamageImmuneBuffConfig, SkillDamageBuffConfig,
    MagicDamageBlockBuffConfig, BloodBoundBuffConfig, InstantHpBuffConfig, DodgeBuffConfig, DamageReductionBuffConfig,
    CooldownBuffConfig, HardCcImmuneBuffConfig, PoisonBuffConfig, SilentBuffConfig, FrostBuffConfig, DevourBuffConfig,
    BubbleBuffConfig, WarcryFxBuffConfig>
    buffs(dataNamespace);
static Registered<CameraFxConfig, CameraShakeConfig, CameraSlowMotionConfig, CameraZoomToTargetConfig,
                  CameraCinematicMoveToRelativePositionConfig>
    cameraEffects(dataNamespace);
static Registered<WeaponPassiveSkillConfig, HpDropAttackBuffConfig, BeHitBlastWaveConfig, HpDropUsePotionConfig,
                  ComboDamageFrameShockwaveConfig>
    weaponPassives(dataNamespace);
static Registered<JumpTrajectoryConfig, CannonTrajectoryConfig, BallTrajectoryConfig> trajectories(dataNamespace);
static Registered<VfxLength> vfxLength;

CoordinateOrigin ToCoordinateOrigin(std::string_view name) {
    return name.empty() ? CoordinateOrigin::CasterPosition : ToEnum<CoordinateOrigin>(name);
}

Ref<ITrajectoryConfig> DeserializeTrajectoryConfig(ProjectileTrajectoryType type, std::string_view configString) {
    switch (type) {
        case ProjectileTrajectoryType::Jump: return json::To<Ref<JumpTrajectoryConfig>>(configString);
        case ProjectileTrajectoryType::Cannon: return json::To<Ref<CannonTrajectoryConfig>>(configString);
        case ProjectileTrajectoryType::Ball: return json::To<Ref<BallTrajectoryConfig>>(configString);
        default: return {};
    }
}

RangerProjectileDirectionSpread RangerProjectileConfig::RangerProjectileDirectionSpreadValue() const {
    if (rangerProjectileDirectionSpread.empty()) return RangerProjectileDirectionSpread::Single;
    return ToEnum<RangerProjectileDirectionSpread>(rangerProjectileDirectionSpread);
}

std::vector<std::string> HpDropAttackBuffConfig::Bones() const {
    if (bones) return Split(*bones, ",");
    LogError("HpDropAttackBuff: there is no bones=, which says where its bearer glows");
    return {};
}

}
