/*
 * Turns a buff's configuration into the record that is used in battle. ConvertBuffConfig first
 * converts the target mode, then picks the record by the kind that the configuration reports, and
 * lets Converter put the shared values and the kind's own fields together. The reported kind and
 * the actual class of the configuration have to agree, since the casts rely on it. A target mode
 * or a kind without a case raises NotSupported instead of giving a half-filled record.
 */
#include "game/skills/data/buff_configs.h"
#include "game/skills/modifiers/buff_factory.h"

namespace skills {

namespace {

// Checks that the configuration really has the class its reported mode promises. On a mismatch it
// raises InvalidCast with both names, so wrong data shows here and not as a null pointer later.
template <class Mode>
const Mode& ModeAs(const BuffTargetModeInfoConfig& config) {
    auto* mode = dynamic_cast<const Mode*>(&config);
    if (!mode) Raise(ErrorKind::InvalidCast, TypeName(typeid(config)) + " is no " + Mode::recordName);
    return *mode;
}

// For the modes that reach as far as a radius. The target mode comes from the class Mode, not from
// the configuration's data, and size keeps its default.
template <class Mode>
BuffTargetModeInfo Circle(const BuffTargetModeInfoConfig& config) {
    const Mode& mode = ModeAs<Mode>(config);
    return {.targetMode = Mode::kind, .relativePositionToCaster = mode.relativePositionToCaster, .radius = mode.radius};
}

// The counterpart of Circle for modes with a size: here it is the radius that keeps its default.
template <class Mode>
BuffTargetModeInfo Box(const BuffTargetModeInfoConfig& config) {
    const Mode& mode = ModeAs<Mode>(config);
    return {.targetMode = Mode::kind, .relativePositionToCaster = mode.relativePositionToCaster, .size = mode.size};
}

BuffTargetModeInfo ConvertTargetMode(const BuffTargetModeInfoConfig& config) {
    BuffTargetMode mode = config.ShowTargetMode();
    switch (mode) {
        // Takes nothing from the configuration, so there is no cast to check.
        case BuffTargetMode::Self: return SelfBuffTargetModeInfo();
        case BuffTargetMode::Aoe: return Circle<AoeBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::Ally: return Circle<AllyBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::AllyBox: return Box<AllyBoxBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::Enemy: return Circle<EnemyBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::EnemyBox: return Box<EnemyBoxBuffTargetModeInfoConfig>(config);
    }
    // Reached only by a mode that has no case above, as each case returns.
    Raise(ErrorKind::NotSupported, "Cannot convert config for buff target mode of: " + ToText(mode));
}

// Builds records from one configuration: what all kinds share, then the named fields in the record's order.
struct Converter {
    // Held by reference: a Converter must not outlive the configuration it was made for.
    // ConvertBuffConfig uses it only within its own call.
    const BuffConfig& config;
    BuffTargetModeInfo targets;

    // Config is deduced from the member pointers. Where a kind has no fields of its own, as with
    // Vanish, there is nothing to deduce from, and the caller has to name both classes.
    template <class Record, class Config, class... Value>
    Record To(Value Config::*... fields) const {
        // Without fields the name goes unused, but the cast still runs.
        [[maybe_unused]] const Config& own = config.As<Config>();
        // The inner braces fill the shared base, and the fields follow by position. An Hp
        // configuration with interval 2 and percent 10 gives {{targets, duration, successRate,
        // isLifeCycleDependOnParentSkill}, 2, 10}. Two fields of the same type that change places
        // would still compile and end up in each other's member, so the pointers must follow the
        // order in the record.
        return Record{{targets, config.duration, config.successRate, config.isLifeCycleDependOnParentSkill},
                      own.*fields...};
    }

    // Only damageScale goes through To. The damage type has to be converted to the battle enum
    // first, and the interval is then set by name, so neither depends on its position in the
    // record.
    BleedBuff ToBleed() const {
        BleedBuff bleed = To<BleedBuff>(&BleedBuffConfig::damageScale);
        auto& own = config.As<BleedBuffConfig>();
        bleed.damageType = ToEnum<battle::DamageType>(own.damageType);
        bleed.interval = own.interval;
        return bleed;
    }

    DevourBuff ToDevour() const {
        using C = DevourBuffConfig;
        DevourBuff devour = To<DevourBuff>(&C::runValue, &C::dashValue, &C::jumpValue, &C::directionMode);
        // Overrides what To has just copied: a devour buff never depends on the life of its parent
        // skill, whatever the configuration says.
        devour.isLifeCycleDependOnParentSkill = false;
        return devour;
    }
};

}

Payload<Buff> ConvertBuffConfig(const BuffConfig& config) {
    BuffType type = config.ShowBuffType();
    // The target mode is converted before the kind is looked at, so a bad mode raises for each
    // kind of buff. buffTargetModeInfo must be set, as it is dereferenced unchecked.
    Converter convert{config, ConvertTargetMode(*config.buffTargetModeInfo)};
    using enum BuffType;
    switch (type) {
        case Immune: {
            using C = ImmuneBuffConfig;
            return convert.To<ImmuneBuff>(&C::physical, &C::magical, &C::pure, &C::playLoopVfx, &C::playFlashVfx);
        }
        case MovementSpeed:
            return convert.To<MovementSpeedBuff>(&MovementSpeedBuffConfig::bonus, &MovementSpeedBuffConfig::playVfx);
        case Attack: return convert.To<AttackBuff>(&AttackBuffConfig::bonus);
        case Def: return convert.To<DefBuff>(&DefBuffConfig::bonus);
        case Burn: {
            using C = BurnBuffConfig;
            return convert.To<BurnBuff>(&C::interval, &C::damageScale, &C::playVfx);
        }
        case Hp: return convert.To<HpBuff>(&HpBuffConfig::interval, &HpBuffConfig::percent);
        case ReduceDamageByDistance: {
            using C = ReduceDamageByDistanceBuffConfig;
            return convert.To<ReduceDamageByDistanceBuff>(&C::distance, &C::from, &C::to);
        }
        case ReduceDamagePercentage:
            return convert.To<ReduceDamagePercentageBuff>(&ReduceDamagePercentageBuffConfig::reduction);
        // The record for this kind carries no "Override" in its name, unlike its neighbours.
        case CritDamageOverride: return convert.To<CritDamageBuff>(&CritDamageBuffConfig::damageMultiplier);
        case AttackOverride: return convert.To<AttackOverrideBuff>(&AttackOverrideBuffConfig::bonus);
        case CritRateOverride: return convert.To<CritRateOverrideBuff>(&CritRateOverrideBuffConfig::rate);
        case MaxHpOverride: return convert.To<MaxHpOverrideBuff>(&MaxHpOverrideBuffConfig::percentage);
        case DefOverride: return convert.To<DefOverrideBuff>(&DefOverrideBuffConfig::percentage);
        case MagicResistOverride:
            return convert.To<MagicResistOverrideBuff>(&MagicResistOverrideBuffConfig::percentage);
        case Cursed:
            return convert.To<CursedBuff>(&CursedBuffConfig::attackBonus, &CursedBuffConfig::movementSpeedBonus);
        // No fields beyond the shared ones, hence both classes are spelled out; the same holds for
        // the other cases without arguments.
        case Vanish: return convert.To<VanishBuff, VanishBuffConfig>();
        case DamageBlock:
            return convert.To<DamageBlockBuff>(&DamageBlockBuffConfig::blockCount, &DamageBlockBuffConfig::percentage);
        case KnockbackWeight: return convert.To<KnockbackWeightBuff>(&KnockbackWeightBuffConfig::weight);
        case KnockdownWeight: return convert.To<KnockdownWeightBuff>(&KnockdownWeightBuffConfig::weight);
        case SkillCritRate: return convert.To<SkillCritRateBuff>(&SkillCritRateBuffConfig::rate);
        case Holy: {
            using C = HolyBuffConfig;
            return convert.To<HolyBuff>(&C::damageReduction, &C::attackBonus, &C::instantHp);
        }
        case Warcry: return convert.To<WarcryBuff>(&WarcryBuffConfig::defBonus, &WarcryBuffConfig::attackBonus);
        case Bless: {
            using C = BlessBuffConfig;
            return convert.To<BlessBuff>(&C::defBonus, &C::attackBonus, &C::instantHp);
        }
        case WildHowl: return convert.To<WildHowlBuff>(&WildHowlBuffConfig::attackBonus);
        case Bleed: return convert.ToBleed();
        case DisableJump: return convert.To<DisableJumpBuff, DisableJumpBuffConfig>();
        case DarkArcane: return convert.To<DarkArcaneBuff>(&DarkArcaneBuffConfig::skillDurationExtensionPerKill);
        case CcImmune:
            return convert.To<CcImmuneBuff>(&CcImmuneBuffConfig::isPurification, &CcImmuneBuffConfig::enableVfx);
        case DamageImmune: return convert.To<DamageImmuneBuff, DamageImmuneBuffConfig>();
        case SkillDamage: return convert.To<SkillDamageBuff>(&SkillDamageBuffConfig::bonus);
        case MagicDamageBlock: return convert.To<MagicDamageBlockBuff>(&MagicDamageBlockBuffConfig::bonus);
        // The configuration class is spelled BloodBound and the record BloodBond; both belong to
        // this one kind.
        case BloodBond: return convert.To<BloodBondBuff, BloodBoundBuffConfig>();
        case InstantHp: {
            using C = InstantHpBuffConfig;
            return convert.To<InstantHpBuff>(&C::point, &C::percent, &C::isShowDamage, &C::playVfx);
        }
        case Dodge: return convert.To<DodgeBuff>(&DodgeBuffConfig::bonus, &DodgeBuffConfig::rawBonus);
        case DamageReduction:
            return convert.To<DamageReductionBuff>(&DamageReductionBuffConfig::bonus,
                                                   &DamageReductionBuffConfig::rawBonus);
        case Cooldown: {
            using C = CooldownBuffConfig;
            return convert.To<CooldownBuff>(&C::bonus, &C::rawBonus, &C::playVfx, &C::mode);
        }
        case HardCcImmune: return convert.To<HardCcImmuneBuff, HardCcImmuneBuffConfig>();
        case Poison: {
            using C = PoisonBuffConfig;
            return convert.To<PoisonBuff>(&C::movementSpeedBonus, &C::damageInterval, &C::damageScale, &C::playVfx,
                                          &C::fxPath, &C::damageType);
        }
        case Silent: return convert.To<SilentBuff>(&SilentBuffConfig::playVfx);
        case Devour: return convert.ToDevour();
        case WarcryFx: {
            using C = WarcryFxBuffConfig;
            return convert.To<WarcryFxBuff>(&C::defBonus, &C::attackBonus, &C::startupFx, &C::prefabFx, &C::offset,
                                            &C::scale);
        }
        // A new kind of buff needs its own case above, or its configurations end here.
        default: Raise(ErrorKind::NotSupported, "Cannot convert config for buff of type: " + ToText(type));
    }
}

}
