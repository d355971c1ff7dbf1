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

// ---- Whether what a hit brings takes hold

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

// ---- The modifier, which takes as much of its source as its constructor asks for

template <class Kind, class Info>
Ref<TimedModifier> MakeOf(const Info& info, const ModifierSource& source) {
    using Fighter = Ref<Entity>;
    const auto& [caster, target, position, velocity] = source;
    if constexpr (std::is_constructible_v<Kind, Info, Fighter, Fighter, Vector3, Vector3>)
        return Make<Kind>(info, caster, target, position, velocity);
    else if constexpr (std::is_constructible_v<Kind, Info, Fighter, Fighter, Vector3>)
        return Make<Kind>(info, caster, target, position);
    else if constexpr (std::is_constructible_v<Kind, Info, Fighter, Fighter>) return Make<Kind>(info, caster, target);
    else if constexpr (std::is_constructible_v<Kind, Info, Fighter>) return Make<Kind>(info, target);
    else return Make<Kind>(info);
}

// ---- How a row is written

template <class Kind, class Info = typename Kind::Info>
struct Row : ModifierRow {
    Row() {
        modifier = Info::modifier;
        if constexpr (std::is_base_of_v<Buff, Info>) {
            buff = Info::kind;
            nameInTexts = fmt::format("{}.{}Config", dataNamespace, Info::recordName);
            record = &TypeOf<Info>;
            make = []() -> Payload<Buff> { return Info{}; };
            copy = [](const Buff& buff) -> Payload<Buff> { return buff.As<Info>(); };
            addTo = [](DamageInfo& hit, const Buff& buff) -> Buff& { return hit.Add(buff.As<Info>()); };
            whole = [](Buff& buff) -> void* { return &buff.As<Info>(); };
        }
    }

    // A hit can bring it.
    Row& OnHit(Adjustment chance = nullptr) {
        if constexpr (std::is_base_of_v<Buff, Info>) line = FindEnum<authored::ModifierType>(ToText(Info::kind), true);
        chanceOnHit = chance;
        ofHit = [](const DamageInfo& hit) -> Ref<TimedModifier> {
            const Info* info = hit.First<Info>();
            if (!info || !TakesHold(*info, *hit.target)) return {};
            return MakeOf<Kind>(
                *info, {hit.caster, hit.target, hit.collidedProjectilePosition, hit.collidedProjectileVelocity});
        };
        return *this;
    }

    // A Buff frame can give it.
    Row& InFrame(Draw way = Draw::Plain, Adjustment chance = nullptr) {
        draw = way;
        chanceInFrame = chance;
        ofFrame = [](const Buff& buff, const ModifierSource& source) { return MakeOf<Kind>(buff.As<Info>(), source); };
        return *this;
    }
    Row& With(void (*change)(Info& info, const ModifierStatsAdjustment& learned)) {
        adjust = [change](Buff& buff, const ModifierStatsAdjustment& learned) { change(buff.As<Info>(), learned); };
        return *this;
    }
    Row& With(float Info::*value, Adjustment replace) {
        adjust = [value, replace](Buff& buff, const ModifierStatsAdjustment& learned) {
            float& authored = buff.As<Info>().*value;
            authored = (learned.*replace)(authored);
        };
        return *this;
    }
};

using By = ModifierStatsAdjustment;
using enum Draw;

std::vector<ModifierRow> Rows() {
    return {
        // What hits bring, in the order in which they draw for it.
        Row<ScreamModifier>().OnHit(),
        Row<FreezeModifier>().OnHit(),
        Row<CurseModifier>().OnHit(&By::AdjustCursedSuccessRate),
        Row<ShackleModifier>().OnHit(),
        Row<StunModifier>().OnHit(),
        Row<KnockdownModifier>().OnHit(),
        Row<KnockbackModifier>().OnHit(),
        Row<MovementSpeedModifier>().OnHit(&By::AdjustMoveSuccessRate).InFrame(),
        Row<AttackModifier>().OnHit().InFrame(Plain, &By::AdjustAttackBonusSuccessRate),
        Row<DefModifier>().OnHit(&By::AdjustDefSuccessRate).InFrame(Plain, &By::AdjustDefSuccessRate),
        Row<BurnModifier>().OnHit(&By::AdjustBurnSuccessRate).InFrame(),
        Row<ColdBurnModifier>().OnHit(&By::AdjustColdBurnSuccessRate),
        Row<ShockModifier>().OnHit(&By::AdjustShockSuccessRate),
        Row<BleedModifier>().OnHit(),
        Row<BloodBondModifier>().OnHit(),
        Row<SilentModifier>().OnHit().InFrame(InThousandths),
        Row<InstantDeathModifier>().OnHit(),
        Row<DamageReductionModifier>().OnHit().InFrame(InThousandths).With([](DamageReductionBuff& buff, const By&) {
            buff.playVfx = true;
        }),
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
        Row<ReduceDamagePercentageModifier>().InFrame().With(&ReduceDamagePercentageBuff::reduction,
                                                             &By::AdjustReduceDamagePercentageReduction),
        Row<InstantHpModifierWithText, InstantHpBuff>().InFrame(),
        Row<HolyModifier>().InFrame().With([](HolyBuff& holy, const By& learned) {
            const float luck = learned.AdjustAttackBonusSuccessRate(holy.luck);
            if (!app::BattleRandom::RandomHit(luck)) holy.luckyAttackBonus = 0;
        }),
        Row<BlessModifier>().InFrame(),
        Row<WarcryModifier>().InFrame(),
        Row<WarcryFxModifier, WarcryFxBuff>().InFrame(),
        Row<WildHowlModifier>().InFrame(),
        Row<DarkArcaneModifier>()
            .InFrame(InThousandths)
            .With(&DarkArcaneBuff::skillDurationExtensionPerKill, &By::AdjustDarkArcaneDurationExtension),
        Row<CooldownModifier>().InFrame(InThousandths),
        Row<SkillDamageModifier>().InFrame(InThousandths),
        Row<KnockbackWeightModifier>().InFrame(),
        Row<KnockdownWeightModifier>().InFrame(),
        Row<AttackOverrideModifier>().InFrame().With(&AttackOverrideBuff::bonus, &By::AdjustAttackOverrideBonus),
        Row<DefOverrideModifier>().InFrame().With(&DefOverrideBuff::percentage, &By::AdjustDefOverride),
        Row<MagicResistOverrideModifier>().InFrame().With(&MagicResistOverrideBuff::percentage,
                                                          &By::AdjustMagicResistOverride),
        Row<MaxHpOverrideModifier>().InFrame().With([](MaxHpOverrideBuff& buff, const By& learned) {
            buff.percentage = learned.AdjustMaxHpOverride(buff.percentage);
            buff.fillsHealth = learned.AutoRecoveryHpAfterAdjust();
        }),
        Row<CritDamageModifier>().InFrame().With(&CritDamageBuff::damageMultiplier,
                                                 &By::AdjustCritDamageOverrideMultiplier),
        Row<CritRateOverrideModifier>().InFrame().With(&CritRateOverrideBuff::rate, &By::AdjustCritRateOverride),
        Row<SkillCritRateModifier>().InFrame().With(&SkillCritRateBuff::rate, &By::AdjustSkillCritRate),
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
            else if (key == "__value__" && row) reader.Value(row->record(), row->whole(*(buff = row->make())));
            else reader.Fail("a buff has a type hint, then its value, and nothing else");
        });
    });
    if (!buff) reader.Fail("a buff lacks its value");
    reader.End();
    return buff;
}

std::string WriteBuff(const Buff& buff) {
    const ModifierRow& row = ModifierRow::Of(buff.type);
    const std::string values = json::Write(row.record(), row.whole(*row.copy(buff)), true);
    return fmt::format(R"({{"buffConfig":{{"__type__":"{}","__value__":{{"type":"{}",{}}}}})", row.nameInTexts,
                       ToText(buff.type), values.substr(1));
}

}
