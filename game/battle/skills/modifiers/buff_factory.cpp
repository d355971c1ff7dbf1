#include "game/battle/skills/modifiers/buff_factory.h"
#include "game/app/chance.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/event_frame.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/cooldown_modifiers.h"
#include "game/battle/skills/modifiers/damage_over_time.h"
#include "game/battle/skills/modifiers/debuffs.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/battle/world/entity_world.h"

namespace battle {

using enum BuffType;

namespace {

bool IsAmong(BuffType type, std::initializer_list<BuffType> types) {
    return std::ranges::find(types, type) != types.end();
}

bool CanBeMade(BuffType type) {
    return type >= Immune && type <= WarcryFx &&
           !IsAmong(type, {Cursed, Freeze, Scream, ColdBurn, Shock, Bleed, BloodBond, Frost, Bubble});
}

bool RollsInThousandths(BuffType type) {
    return IsAmong(type, {DisableJump, DarkArcane, CcImmune, DamageImmune, SkillDamage, MagicDamageBlock, Dodge,
                          DamageReduction, BuffType::Cooldown, HardCcImmune, Poison, Silent});
}

// All others go on reading their record, which a skill may change between two casts.
bool KeepsItsOwnCopy(BuffType type) {
    return IsAmong(
        type, {DisableJump, DarkArcane, CcImmune, DamageImmune, HardCcImmune, InstantHp, BuffType::Cooldown, Devour});
}

template <class Kind, class... Rest>
Ref<TimedModifier> New(const typename Kind::Info& info, const Rest&... rest) {
    return Make<Kind>(info, rest...);
}

}

DefaultBuffFactory::DefaultBuffFactory(const Ref<EntityWorld>& entityWorld,
                                       const Ref<ModifierStatsAdjustment>& modifierStatsAdjustment,
                                       float skillScalePower)
    : entityWorld(entityWorld), adjustment(modifierStatsAdjustment), skillScalePower(skillScalePower) {}

Ref<Modifier> DefaultBuffFactory::Create(const Ref<EventFrame>& ef, const Ref<Character>& caster,
                                         const Ref<Character>& target) {
    const Buff& buff = *ef->buff;
    if (!CanBeMade(buff.type)) Raise(ErrorKind::NotSupported, "Cannot create buff of type: " + ToText(buff.type));
    if (!Roll(buff) || IsWithoutEffect(buff)) return {};
    Ref<TimedModifier> modifier = Build(buff, caster, entityWorld->GetEntity(target->Id()));
    if (!KeepsItsOwnCopy(buff.type)) modifier->FollowRecord(ef->buff);
    return modifier;
}

bool DefaultBuffFactory::Roll(const Buff& buff) const {
    float rate = buff.successRate;
    if (buff.type == Devour) return true;
    if (RollsInThousandths(buff.type)) return app::BoolRandom(rate).IsHit();
    if (buff.type == Attack) rate = adjustment->AdjustAttackBonusSuccessRate(rate);
    if (buff.type == Def) rate = adjustment->AdjustDefSuccessRate(rate);
    return app::BattleRandom::RandomHit(rate);
}

// A skill without its rune adds no chance, and must not end what another skill has added.
bool DefaultBuffFactory::IsWithoutEffect(const Buff& buff) const {
    return buff.type == SkillCritRate && adjustment->AdjustSkillCritRate(buff.As<SkillCritRateBuff>().rate) == 0;
}

Ref<TimedModifier> DefaultBuffFactory::Build(const Buff& buff, const Ref<Character>& caster,
                                             const Ref<Entity>& target) const {
    Ref<Entity> casterEntity = entityWorld->GetEntity(caster->Id());
    float rate = buff.successRate;
    float duration = buff.duration;
    switch (buff.type) {
        case Burn: {
            auto& burn = buff.As<BurnBuff>();
            return New<BurnModifier>({rate, duration, burn.interval, burn.damageScale, burn.playVfx}, casterEntity,
                                     target);
        }
        case Poison: {
            auto& poison = buff.As<PoisonBuff>();
            return New<PoisonModifier>({rate, duration, poison.movementSpeedBonus, poison.damageInterval,
                                        poison.damageScale, poison.playVfx, poison.fxPath, poison.damageType},
                                       casterEntity, target);
        }
        case Silent: return New<SilentModifier>({rate, duration, buff.As<SilentBuff>().playVfx}, target);
        case Devour: {
            auto& devour = buff.As<DevourBuff>();
            return New<DevourModifier>(
                {duration, devour.runValue, devour.dashValue, devour.jumpValue, devour.directionMode}, casterEntity,
                target, caster->Position(), Vector3(caster->FacingDirection(), 0));
        }
        case BuffType::Cooldown: {
            auto& cooldown = buff.As<CooldownBuff>();
            return New<CooldownModifier>({cooldown.mode, cooldown.bonus, cooldown.rawBonus, cooldown.source}, target);
        }
        default: break;
    }
    if (auto modifier = BuildStatChange(buff, target)) return modifier;
    if (auto modifier = BuildStatOverride(buff, target)) return modifier;
    if (auto modifier = BuildBlessing(buff, target)) return modifier;
    return BuildProtection(buff, target);
}

Ref<TimedModifier> DefaultBuffFactory::BuildStatChange(const Buff& buff, const Ref<Entity>& target) const {
    float rate = buff.successRate;
    float duration = buff.duration;
    switch (buff.type) {
        case MovementSpeed: {
            auto& speed = buff.As<MovementSpeedBuff>();
            return New<MovementSpeedModifier>(
                {rate, duration, speed.bonus, speed.playVfx, buff.isLifeCycleDependOnParentSkill}, target);
        }
        case Attack:
            return New<AttackModifier>({.successRate = adjustment->AdjustAttackBonusSuccessRate(rate),
                                        .duration = duration,
                                        .bonus = adjustment->AdjustAttackBonus(buff.As<AttackBuff>().bonus),
                                        .shouldPlayVfx = true},
                                       target);
        case Def: return New<DefModifier>({rate, duration, buff.As<DefBuff>().bonus}, target);
        case SkillDamage:
            return New<SkillDamageModifier>(
                {.duration = duration, .bonus = buff.As<SkillDamageBuff>().bonus, .shouldPlayVfx = true}, target);
        case KnockbackWeight:
            return New<KnockbackWeightModifier>({duration, buff.As<KnockbackWeightBuff>().weight}, target);
        case KnockdownWeight:
            return New<KnockdownWeightModifier>({duration, buff.As<KnockdownWeightBuff>().weight}, target);
        case DamageReduction: {
            auto& reduction = buff.As<DamageReductionBuff>();
            return New<DamageReductionModifier>({.successRate = rate,
                                                 .duration = duration,
                                                 .bonus = reduction.bonus,
                                                 .rawBonus = reduction.rawBonus,
                                                 .playVfx = true},
                                                target);
        }
        default: return {};
    }
}

Ref<TimedModifier> DefaultBuffFactory::BuildStatOverride(const Buff& buff, const Ref<Entity>& target) const {
    float duration = buff.duration;
    switch (buff.type) {
        case AttackOverride:
            return New<AttackOverrideModifier>(
                {.successRate = buff.successRate,
                 .duration = duration,
                 .bonus = adjustment->AdjustAttackOverrideBonus(buff.As<AttackOverrideBuff>().bonus),
                 .shouldPlayVfx = true},
                target);
        case DefOverride:
            return New<DefOverrideModifier>(
                {duration, adjustment->AdjustDefOverride(buff.As<DefOverrideBuff>().percentage)}, target);
        case MagicResistOverride:
            return New<MagicResistOverrideModifier>(
                {duration, adjustment->AdjustMagicResistOverride(buff.As<MagicResistOverrideBuff>().percentage)},
                target);
        case MaxHpOverride:
            return New<MaxHpOverrideModifier>(
                {duration, adjustment->AdjustMaxHpOverride(buff.As<MaxHpOverrideBuff>().percentage)}, target,
                adjustment->AutoRecoveryHpAfterAdjust());
        case CritDamageOverride:
            return New<CritDamageModifier>(
                {duration, adjustment->AdjustCritDamageOverrideMultiplier(buff.As<CritDamageBuff>().damageMultiplier)},
                target);
        case CritRateOverride:
            return New<CritRateOverrideModifier>(
                {duration, adjustment->AdjustCritRateOverride(buff.As<CritRateOverrideBuff>().rate)}, target);
        case SkillCritRate:
            return New<SkillCritRateModifier>(
                {duration, adjustment->AdjustSkillCritRate(buff.As<SkillCritRateBuff>().rate)}, target);
        default: return {};
    }
}

Ref<TimedModifier> DefaultBuffFactory::BuildBlessing(const Buff& buff, const Ref<Entity>& target) const {
    float duration = buff.duration;
    switch (buff.type) {
        case Hp: {
            auto& hp = buff.As<HpBuff>();
            return New<HpModifier>({buff.successRate, duration, hp.interval, hp.percent}, target);
        }
        case InstantHp: {
            auto& hp = buff.As<InstantHpBuff>();
            return New<InstantHpModifierWithText>({hp.percent, hp.point, HeldEffect::PathOf(EffectPathIndex::HpLoop)},
                                                  target, hp.playVfx, hp.isShowDamage);
        }
        case Holy: {
            auto& holy = buff.As<HolyBuff>();
            const bool isLucky = app::BattleRandom::RandomHit(adjustment->AdjustAttackBonusSuccessRate(holy.luck));
            return New<HolyModifier>({holy.damageReduction, holy.attackBonus, holy.instantHp, duration, skillScalePower,
                                      isLucky ? holy.luckyAttackBonus : 0},
                                     target);
        }
        case Bless: {
            auto& bless = buff.As<BlessBuff>();
            return New<BlessModifier>({bless.attackBonus, bless.defBonus, bless.heal, skillScalePower, duration},
                                      target);
        }
        case Warcry: {
            auto& cry = buff.As<WarcryBuff>();
            return New<WarcryModifier>({cry.defBonus, cry.attackBonus, duration, skillScalePower}, target);
        }
        case WarcryFx: {
            auto& cry = buff.As<WarcryFxBuff>();
            WarcryFxModifier::Look look{cry.startupFxPath, cry.activeFxPath, cry.offset, cry.scale};
            return New<WarcryFxModifier>({cry.defBonus, cry.attackBonus, duration, skillScalePower}, look, target);
        }
        case WildHowl:
            return New<WildHowlModifier>({buff.As<WildHowlBuff>().atkBonus, duration, skillScalePower}, target);
        default: return {};
    }
}

Ref<TimedModifier> DefaultBuffFactory::BuildProtection(const Buff& buff, const Ref<Entity>& target) const {
    float duration = buff.duration;
    bool bound = buff.isLifeCycleDependOnParentSkill;
    switch (buff.type) {
        case Immune: return Make<ImmuneModifier>(ImmuneModifier::InfoOf(buff.As<ImmuneBuff>()), target);
        case HardCcImmune: return New<HardCcImmuneModifier>({duration, bound});
        case DamageImmune: return New<DamageImmuneModifier>({duration, bound});
        case DisableJump: return New<DisableJumpModifier>({duration, bound});
        case Vanish: return New<VanishModifier>({duration});
        case CcImmune: {
            auto& immune = buff.As<CcImmuneBuff>();
            return New<CcImmuneModifier>({duration, bound, immune.isPurification, immune.enableVfx}, target);
        }
        case DarkArcane: {
            float extension = buff.As<DarkArcaneBuff>().skillDurationExtensionPerKill;
            return New<DarkArcaneModifier>({duration, bound, adjustment->AdjustDarkArcaneDurationExtension(extension)});
        }
        case DamageBlock: {
            auto& block = buff.As<DamageBlockBuff>();
            return New<DamageBlockModifier>({duration, block.blockCount, block.percentage}, target);
        }
        case MagicDamageBlock:
            return New<MagicDamageBlockModifier>({duration, buff.As<MagicDamageBlockBuff>().bonus}, target);
        case Dodge: {
            auto& dodge = buff.As<DodgeBuff>();
            return New<DodgeModifier>(
                {.duration = duration, .bonus = dodge.bonus, .rawBonus = dodge.rawBonus, .shouldPlayVfx = true},
                target);
        }
        case ReduceDamageByDistance: {
            auto& rule = buff.As<ReduceDamageByDistanceBuff>();
            return New<ReduceDamageByDistanceModifier>({duration, rule.distance, rule.from, rule.to});
        }
        case ReduceDamagePercentage: {
            float reduction = buff.As<ReduceDamagePercentageBuff>().reduction;
            return New<ReduceDamagePercentageModifier>(
                {duration, adjustment->AdjustReduceDamagePercentageReduction(reduction)}, entityWorld);
        }
        default: return {};
    }
}

}
