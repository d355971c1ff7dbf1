#include "game/battle/skills/modifiers/modifier_table.h"
#include "game/app/battle_random.h"
#include "game/battle/skills/data/buff_targets.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/cooldown_modifiers.h"
#include "game/battle/skills/modifiers/damage_over_time.h"
#include "game/battle/skills/modifiers/debuffs.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/battle/templates/template_args.h"
#include "game/config/stat_block.h"

namespace battle {

namespace {

// ---- Whether a modifier that a hit brings takes hold

const config::EntityAbilities& StatsOf(const Entity& fighter) {
    return *fighter.GetComponent<CacheTemplateArgsComponent>()->args->abilities;
}

template <class Info>
bool TakesHold(const Info& info, const Entity&) {
    return app::BattleRandom::RandomHit(info.successRate);
}

bool TakesHold(const DevourBuff&, const Entity&) { return true; }

bool TakesHold(const DefaultKnockdownInfo& info, const Entity& target) {
    return app::BattleRandom::RandomHit(info.successRate) &&
           Rule::CheckKnockdownApplicable(info.level, float(StatsOf(target).KnockdownWeight));
}

bool TakesHold(const DefaultKnockBackInfo& info, const Entity& target) {
    return app::BattleRandom::RandomHit(info.successRate) &&
           Rule::CheckKnockbackApplicable(info.knockbackLevel, float(StatsOf(target).KnockbackWeight));
}

// ---- Making a modifier: its constructor takes the record, then as much of the source as it needs

template <class Modifier, class Info>
Ref<TimedModifier> MakeFrom(const Info& info, const ModifierSource& source) {
    const Ref<Entity>& caster = source.caster;
    const Ref<Entity>& target = source.target;
    if constexpr (requires { Modifier(info, caster, target, source.contact); })
        return Make<Modifier>(info, caster, target, source.contact);
    else if constexpr (requires { Modifier(info, caster, target); }) return Make<Modifier>(info, caster, target);
    else if constexpr (requires { Modifier(info, target); }) return Make<Modifier>(info, target);
    else return Make<Modifier>(info);
}

// ---- How a row is written

using Learned = ModifierStatsAdjustment;

template <class Modifier, class Info = typename Modifier::Info>
struct Row : ModifierRow {
    static constexpr bool isBuff = std::derived_from<Info, Buff>;

    Row() {
        if constexpr (isBuff) {
            buff = Info::kind;
            nameInTexts = fmt::format("{}.{}Config", dataNamespace, Info::recordName);
            make = []() -> Payload<Buff> { return Info{}; };
            copy = [](const Buff& buff) -> Payload<Buff> { return buff.As<Info>(); };
            read = [](Buff& buff, json::Reader& values) { values.Value(TypeOf<Info>(), &buff.As<Info>()); };
            write = [](const Buff& buff) { return json::From(buff.As<Info>()); };
        }
    }

    // A hit can bring it.
    Row& OnHit(Adjustment chance = nullptr) {
        if constexpr (isBuff) {
            onHit = FindEnum<authored::ModifierType>(ToText(Info::kind), true);
            addToHit = [](DamageInfo& hit, const Buff& authored) -> Buff& { return hit.Add(authored.As<Info>()); };
        }
        chanceOnHit = chance;
        roll = [](DamageInfo& hit) -> Ref<TimedModifier> {
            const Info* info = hit.First<Info>();
            if (!info || !TakesHold(*info, *hit.target)) return {};
            const ProjectileContact contact{hit.collidedProjectilePosition, hit.collidedProjectileVelocity};
            return MakeFrom<Modifier>(*info, {hit.caster, hit.target, contact});
        };
        return *this;
    }

    // A Buff frame can give it.
    Row& InFrame(Adjustment chance = nullptr) {
        chanceInFrame = chance;
        give = [](const Buff& buff, const ModifierSource& source) {
            return MakeFrom<Modifier>(buff.As<Info>(), source);
        };
        return *this;
    }
    Row& InFrame(Draw way) {
        draw = way;
        return InFrame();
    }

    // A Buff frame gives it with a value that the hero has learned, or changed in another way.
    Row& Adjust(float Info::*value, Adjustment learn) {
        adjust = [value, learn](Buff& buff, const Learned& learned) {
            float& authored = buff.As<Info>().*value;
            authored = (learned.*learn)(authored);
        };
        return *this;
    }
    Row& Adjust(void (*change)(Info& info, const Learned& learned)) {
        adjust = [change](Buff& buff, const Learned& learned) { change(buff.As<Info>(), learned); };
        return *this;
    }
};

using enum Draw;

// The modifier, then how it comes to a fighter. `OnHit` and `InFrame` may name the chance that a hero has learned for
// it, `Adjust` another value.
std::vector<ModifierRow> Rows() {
    return {
        // What hits bring, in the order in which they draw for it.
        Row<ScreamModifier>().OnHit(),
        Row<FreezeModifier>().OnHit(),
        Row<CurseModifier>().OnHit(&Learned::AdjustCursedSuccessRate),
        Row<ShackleModifier>().OnHit(),
        Row<StunModifier>().OnHit(),
        Row<KnockdownModifier>().OnHit(),
        Row<KnockbackModifier>().OnHit(),
        Row<MovementSpeedModifier>().OnHit(&Learned::AdjustMoveSuccessRate).InFrame(),
        Row<AttackModifier>().OnHit().InFrame(&Learned::AdjustAttackBonusSuccessRate),
        Row<DefModifier>().OnHit(&Learned::AdjustDefSuccessRate).InFrame(&Learned::AdjustDefSuccessRate),
        Row<BurnModifier>().OnHit(&Learned::AdjustBurnSuccessRate).InFrame(),
        Row<ColdBurnModifier>().OnHit(&Learned::AdjustColdBurnSuccessRate),
        Row<ShockModifier>().OnHit(&Learned::AdjustShockSuccessRate),
        Row<BleedModifier>().OnHit(),
        Row<BloodBondModifier>().OnHit(),
        Row<SilentModifier>().OnHit().InFrame(InThousandths),
        Row<InstantDeathModifier>().OnHit(),
        Row<DamageReductionModifier>().OnHit().InFrame(InThousandths),
        Row<PoisonModifier>().OnHit().InFrame(InThousandths),
        Row<FrostModifier>().OnHit(),
        Row<DevourModifier>().OnHit().InFrame(None),
        Row<BubbleModifier>().OnHit(),
        Row<HpModifier>().OnHit().InFrame(),

        // What Buff frames alone give.
        Row<ImmuneModifier>().InFrame(),
        Row<CcImmuneModifier>().InFrame(InThousandths),
        Row<HardCcImmuneModifier>().InFrame(InThousandths),
        Row<DamageImmuneModifier>().InFrame(InThousandths),
        Row<DisableJumpModifier>().InFrame(InThousandths),
        Row<VanishModifier>().InFrame(),
        Row<DamageBlockModifier>().InFrame(),
        Row<MagicDamageBlockModifier>().InFrame(InThousandths),
        Row<DodgeModifier>().InFrame(InThousandths),
        Row<ReduceDamageByDistanceModifier>().InFrame(),
        Row<ReduceDamagePercentageModifier>().InFrame().Adjust(&ReduceDamagePercentageBuff::reduction,
                                                               &Learned::AdjustReduceDamagePercentageReduction),
        Row<InstantHpModifierWithText, InstantHpBuff>().InFrame(),
        Row<HolyModifier>().InFrame().Adjust([](HolyBuff& holy, const Learned& learned) {
            const float luck = learned.AdjustAttackBonusSuccessRate(holy.luck);
            if (!app::BattleRandom::RandomHit(luck)) holy.luckyAttackBonus = 0;
        }),
        Row<BlessModifier>().InFrame(),
        Row<WarcryModifier>().InFrame(),
        Row<WarcryFxModifier, WarcryFxBuff>().InFrame(),
        Row<WildHowlModifier>().InFrame(),
        Row<DarkArcaneModifier>()
            .InFrame(InThousandths)
            .Adjust(&DarkArcaneBuff::skillDurationExtensionPerKill, &Learned::AdjustDarkArcaneDurationExtension),
        Row<CooldownModifier>().InFrame(InThousandths),
        Row<SkillDamageModifier>().InFrame(InThousandths),
        Row<KnockbackWeightModifier>().InFrame(),
        Row<KnockdownWeightModifier>().InFrame(),
        Row<AttackOverrideModifier>().InFrame().Adjust(&AttackOverrideBuff::bonus, &Learned::AdjustAttackOverrideBonus),
        Row<DefOverrideModifier>().InFrame().Adjust(&DefOverrideBuff::percentage, &Learned::AdjustDefOverride),
        Row<MagicResistOverrideModifier>().InFrame().Adjust(&MagicResistOverrideBuff::percentage,
                                                            &Learned::AdjustMagicResistOverride),
        Row<MaxHpOverrideModifier>().InFrame().Adjust([](MaxHpOverrideBuff& buff, const Learned& learned) {
            buff.percentage = learned.AdjustMaxHpOverride(buff.percentage);
            buff.fillsHealth = learned.AutoRecoveryHpAfterAdjust();
        }),
        Row<CritDamageModifier>().InFrame().Adjust(&CritDamageBuff::damageMultiplier,
                                                   &Learned::AdjustCritDamageOverrideMultiplier),
        Row<CritRateOverrideModifier>().InFrame().Adjust(&CritRateOverrideBuff::rate, &Learned::AdjustCritRateOverride),
        Row<SkillCritRateModifier>().InFrame().Adjust(&SkillCritRateBuff::rate, &Learned::AdjustSkillCritRate),
    };
}

}

const std::vector<ModifierRow>& ModifierRow::All() {
    static const std::vector<ModifierRow> all = Rows();
    return all;
}

const ModifierRow& ModifierRow::Of(BuffType buff) {
    auto row = std::ranges::find(All(), buff, &ModifierRow::buff);
    if (row == All().end()) Raise(ErrorKind::NotSupported, "The table of modifiers lacks " + ToText(buff));
    return *row;
}

// ---- Texts

static const ModifierRow& RowNamedBy(json::Reader& reader) {
    const std::string name(reader.Text());
    auto row = std::ranges::find(ModifierRow::All(), name, &ModifierRow::nameInTexts);
    if (name.empty() || row == ModifierRow::All().end())
        reader.Fail("the type hint \"" + name + "\" names no buff", ErrorKind::InvalidCast);
    return *row;
}

Payload<Buff> ReadBuff(std::string_view text) {
    json::Reader reader(text, Buff::recordName);
    const ModifierRow* row = nullptr;
    Payload<Buff> buff;
    reader.Members([&](std::string_view) {
        reader.Members([&](std::string_view key) {
            if (key == "__type__") row = &RowNamedBy(reader);
            else if (key == "__value__" && row) row->read(*(buff = row->make()), reader);
            else reader.Fail("a buff has a type hint, then its value, and nothing else");
        });
    });
    if (!buff) reader.Fail("a buff lacks its value");
    reader.End();
    return buff;
}

std::string WriteBuff(const Buff& buff) {
    const ModifierRow& row = ModifierRow::Of(buff.type);
    const std::string values = row.write(buff);
    return fmt::format(R"({{"buffConfig":{{"__type__":"{}","__value__":{{"type":"{}",{}}}}})", row.nameInTexts,
                       ToText(buff.type), values.substr(1));
}

}
