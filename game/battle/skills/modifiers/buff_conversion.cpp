#include "game/battle/skills/data/buff_configs.h"
#include "game/battle/skills/modifiers/buff_factory.h"

namespace battle {

namespace {

template <class Mode>
const Mode& ModeAs(const BuffTargetModeInfoConfig& config) {
    auto* mode = dynamic_cast<const Mode*>(&config);
    if (!mode) Raise(ErrorKind::InvalidCast, TypeName(typeid(config)) + " is no " + Mode::recordName);
    return *mode;
}

template <class Mode>
BuffTargetModeInfo Circle(const BuffTargetModeInfoConfig& config) {
    const Mode& mode = ModeAs<Mode>(config);
    return {.targetMode = Mode::kind, .relativePositionToCaster = mode.relativePositionToCaster, .radius = mode.radius};
}

template <class Mode>
BuffTargetModeInfo Box(const BuffTargetModeInfoConfig& config) {
    const Mode& mode = ModeAs<Mode>(config);
    return {.targetMode = Mode::kind, .relativePositionToCaster = mode.relativePositionToCaster, .size = mode.size};
}

BuffTargetModeInfo ConvertTargetMode(const BuffTargetModeInfoConfig& config) {
    BuffTargetMode mode = config.ShowTargetMode();
    switch (mode) {
        case BuffTargetMode::Self: return SelfBuffTargetModeInfo();
        case BuffTargetMode::Aoe: return Circle<AoeBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::Ally: return Circle<AllyBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::AllyBox: return Box<AllyBoxBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::Enemy: return Circle<EnemyBuffTargetModeInfoConfig>(config);
        case BuffTargetMode::EnemyBox: return Box<EnemyBoxBuffTargetModeInfoConfig>(config);
    }
    Raise(ErrorKind::NotSupported, "Cannot convert config for buff target mode of: " + ToText(mode));
}

// Builds records from one configuration: what all kinds share, then the named fields in the record's order.
struct Converter {
    const BuffConfig& config;
    BuffTargetModeInfo targets;

    template <class Record, class Config, class... Value>
    Record To(Value Config::*... fields) const {
        [[maybe_unused]] const Config& own = config.As<Config>();
        return Record{{targets, config.duration, config.successRate, config.isLifeCycleDependOnParentSkill},
                      own.*fields...};
    }

    BleedBuff ToBleed() const {
        BleedBuff bleed = To<BleedBuff>(&BleedBuffConfig::damageScale);
        auto& own = config.As<BleedBuffConfig>();
        bleed.damageType = ToEnum<DamageType>(own.damageType);
        bleed.interval = own.interval;
        return bleed;
    }

    DevourBuff ToDevour() const {
        using C = DevourBuffConfig;
        DevourBuff devour = To<DevourBuff>(&C::runValue, &C::dashValue, &C::jumpValue, &C::directionMode);
        devour.isLifeCycleDependOnParentSkill = false;
        return devour;
    }
};

using Conversion = std::function<Payload<Buff>(const Converter&)>;

// The fields of the configuration, in the order in which the record takes them.
template <class Record, class Config, class... Value>
Conversion Of(Value Config::*... fields) {
    return [=](const Converter& convert) -> Payload<Buff> { return convert.To<Record, Config>(fields...); };
}

const std::unordered_map<BuffType, Conversion> conversions = {
    {BuffType::Immune, Of<ImmuneBuff>(&ImmuneBuffConfig::physical, &ImmuneBuffConfig::magical, &ImmuneBuffConfig::pure,
                                      &ImmuneBuffConfig::playLoopVfx, &ImmuneBuffConfig::playFlashVfx)},
    {BuffType::MovementSpeed,
     Of<MovementSpeedBuff>(&MovementSpeedBuffConfig::bonus, &MovementSpeedBuffConfig::playVfx)},
    {BuffType::Attack, Of<AttackBuff>(&AttackBuffConfig::bonus)},
    {BuffType::Def, Of<DefBuff>(&DefBuffConfig::bonus)},
    {BuffType::Burn, Of<BurnBuff>(&BurnBuffConfig::interval, &BurnBuffConfig::damageScale, &BurnBuffConfig::playVfx)},
    {BuffType::Hp, Of<HpBuff>(&HpBuffConfig::interval, &HpBuffConfig::percent)},
    {BuffType::ReduceDamageByDistance,
     Of<ReduceDamageByDistanceBuff>(&ReduceDamageByDistanceBuffConfig::distance,
                                    &ReduceDamageByDistanceBuffConfig::from, &ReduceDamageByDistanceBuffConfig::to)},
    {BuffType::ReduceDamagePercentage, Of<ReduceDamagePercentageBuff>(&ReduceDamagePercentageBuffConfig::reduction)},
    {BuffType::CritDamageOverride, Of<CritDamageBuff>(&CritDamageBuffConfig::damageMultiplier)},
    {BuffType::AttackOverride, Of<AttackOverrideBuff>(&AttackOverrideBuffConfig::bonus)},
    {BuffType::CritRateOverride, Of<CritRateOverrideBuff>(&CritRateOverrideBuffConfig::rate)},
    {BuffType::MaxHpOverride, Of<MaxHpOverrideBuff>(&MaxHpOverrideBuffConfig::percentage)},
    {BuffType::DefOverride, Of<DefOverrideBuff>(&DefOverrideBuffConfig::percentage)},
    {BuffType::MagicResistOverride, Of<MagicResistOverrideBuff>(&MagicResistOverrideBuffConfig::percentage)},
    {BuffType::Cursed, Of<CursedBuff>(&CursedBuffConfig::attackBonus, &CursedBuffConfig::movementSpeedBonus)},
    {BuffType::Vanish, Of<VanishBuff, VanishBuffConfig>()},
    {BuffType::DamageBlock,
     Of<DamageBlockBuff>(&DamageBlockBuffConfig::blockCount, &DamageBlockBuffConfig::percentage)},
    {BuffType::KnockbackWeight, Of<KnockbackWeightBuff>(&KnockbackWeightBuffConfig::weight)},
    {BuffType::KnockdownWeight, Of<KnockdownWeightBuff>(&KnockdownWeightBuffConfig::weight)},
    {BuffType::SkillCritRate, Of<SkillCritRateBuff>(&SkillCritRateBuffConfig::rate)},
    {BuffType::Holy,
     Of<HolyBuff>(&HolyBuffConfig::damageReduction, &HolyBuffConfig::attackBonus, &HolyBuffConfig::instantHp,
                  &HolyBuffConfig::luckyAttackBonus, &HolyBuffConfig::luck)},
    {BuffType::Warcry, Of<WarcryBuff>(&WarcryBuffConfig::defBonus, &WarcryBuffConfig::attackBonus)},
    {BuffType::Bless,
     Of<BlessBuff>(&BlessBuffConfig::defBonus, &BlessBuffConfig::attackBonus, &BlessBuffConfig::instantHp)},
    {BuffType::WildHowl, Of<WildHowlBuff>(&WildHowlBuffConfig::attackBonus)},
    {BuffType::Bleed, [](const Converter& convert) -> Payload<Buff> { return convert.ToBleed(); }},
    {BuffType::DisableJump, Of<DisableJumpBuff, DisableJumpBuffConfig>()},
    {BuffType::DarkArcane, Of<DarkArcaneBuff>(&DarkArcaneBuffConfig::skillDurationExtensionPerKill)},
    {BuffType::CcImmune, Of<CcImmuneBuff>(&CcImmuneBuffConfig::isPurification, &CcImmuneBuffConfig::enableVfx)},
    {BuffType::DamageImmune, Of<DamageImmuneBuff, DamageImmuneBuffConfig>()},
    {BuffType::SkillDamage, Of<SkillDamageBuff>(&SkillDamageBuffConfig::bonus)},
    {BuffType::MagicDamageBlock, Of<MagicDamageBlockBuff>(&MagicDamageBlockBuffConfig::bonus)},
    {BuffType::BloodBond, Of<BloodBondBuff, BloodBoundBuffConfig>()},
    {BuffType::InstantHp, Of<InstantHpBuff>(&InstantHpBuffConfig::point, &InstantHpBuffConfig::percent,
                                            &InstantHpBuffConfig::isShowDamage, &InstantHpBuffConfig::playVfx)},
    {BuffType::Dodge, Of<DodgeBuff>(&DodgeBuffConfig::bonus, &DodgeBuffConfig::rawBonus)},
    {BuffType::DamageReduction,
     Of<DamageReductionBuff>(&DamageReductionBuffConfig::bonus, &DamageReductionBuffConfig::rawBonus)},
    {BuffType::Cooldown, Of<CooldownBuff>(&CooldownBuffConfig::bonus, &CooldownBuffConfig::rawBonus,
                                          &CooldownBuffConfig::playVfx, &CooldownBuffConfig::mode)},
    {BuffType::HardCcImmune, Of<HardCcImmuneBuff, HardCcImmuneBuffConfig>()},
    {BuffType::Poison, Of<PoisonBuff>(&PoisonBuffConfig::movementSpeedBonus, &PoisonBuffConfig::damageInterval,
                                      &PoisonBuffConfig::damageScale, &PoisonBuffConfig::playVfx,
                                      &PoisonBuffConfig::fxPath, &PoisonBuffConfig::damageType)},
    {BuffType::Silent, Of<SilentBuff>(&SilentBuffConfig::playVfx)},
    {BuffType::Devour, [](const Converter& convert) -> Payload<Buff> { return convert.ToDevour(); }},
    {BuffType::WarcryFx,
     Of<WarcryFxBuff>(&WarcryFxBuffConfig::defBonus, &WarcryFxBuffConfig::attackBonus, &WarcryFxBuffConfig::startupFx,
                      &WarcryFxBuffConfig::prefabFx, &WarcryFxBuffConfig::offset, &WarcryFxBuffConfig::scale)},
};

}

Payload<Buff> ConvertBuffConfig(const BuffConfig& config) {
    auto found = conversions.find(config.ShowBuffType());
    if (found == conversions.end())
        Raise(ErrorKind::NotSupported, "Cannot convert config for buff of type: " + ToText(config.ShowBuffType()));
    return found->second({config, ConvertTargetMode(*config.buffTargetModeInfo)});
}

}
