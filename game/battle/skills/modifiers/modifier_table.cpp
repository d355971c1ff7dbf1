/*
 * Holds the one list that ties each modifier to what can bring it, and uses the same list to turn
 * buffs into JSON and back. Rows builds it by chaining calls on Row, and ModifierRow::All keeps
 * the result. Writing finds its row by the buff's type, reading by the type hint in the text; from
 * there the row's own functions make, read or write the concrete record. A buff without a row can
 * therefore be neither read nor written.
 */
#include "game/battle/skills/modifiers/modifier_table.h"
#include "game/battle/skills/data/buff_targets.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/cooldown_modifiers.h"
#include "game/battle/skills/modifiers/damage_over_time.h"
#include "game/battle/skills/modifiers/debuffs.h"
#include "game/battle/skills/modifiers/modifier_row.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"

namespace battle {

namespace {

using enum Draw;

// A row names a modifier, then what brings it: a hit, a Buff frame, or both. Either may have the function that gives
// the chance that a hero has learned for it; `Adjust` does the same for another value of a Buff frame.
std::vector<ModifierRow> Rows() {
    // Each Row is cut down to a plain ModifierRow when it enters the vector. Nothing is lost,
    // because Row adds no fields of its own: what Adjust captures lives inside the stored
    // functions. Chances for hits and for frames are separate, so AttackModifier has a learned
    // chance only in a frame and BurnModifier only on a hit. A row given a Draw has no learned
    // chance for frames.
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
            // The luck is drawn here, while the record is being adjusted, with the chance the hero
            // has learned. A failed draw only zeroes luckyAttackBonus; the rest of the record
            // stays as it is.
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
            // Two fields change together, which the form of Adjust with a single member pointer
            // can't express.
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
    // Built at the first call and kept to the end of the program, so references to its rows, such
    // as Of and RowNamedBy return, stay valid.
    static const std::vector<ModifierRow> all = Rows();
    return all;
}

const ModifierRow& ModifierRow::Of(ModifierType buff) {
    auto row = std::ranges::find(All(), buff, &ModifierRow::buff);
    // A new type of buff needs its row in the list above before it can be looked up here;
    // otherwise this raises NotSupported.
    if (row == All().end()) Raise(ErrorKind::NotSupported, "The table of modifiers lacks " + ToText(buff));
    return *row;
}

// ---- Texts

static const ModifierRow& RowNamedBy(json::Reader& reader) {
    const std::string name(reader.Text());
    auto row = std::ranges::find(ModifierRow::All(), name, &ModifierRow::nameInTexts);
    // Only rows whose record is a Buff are given a name, so an empty hint is refused by itself
    // instead of being matched with a nameless row. The return below relies on Fail not coming
    // back.
    if (name.empty() || row == ModifierRow::All().end())
        reader.Fail("the type hint \"" + name + "\" names no buff", ErrorKind::InvalidCast);
    return *row;
}

Payload<Buff> ReadBuff(std::string_view text) {
    json::Reader reader(text, Buff::recordName);
    const ModifierRow* row = nullptr;
    Payload<Buff> buff;
    // The key of the outer object is not looked at. In the inner one __type__ has to come before
    // __value__, because the hint picks the row whose make and read build the record; a value that
    // comes first fails as an unexpected key.
    reader.Members([&](std::string_view) {
        reader.Members([&](std::string_view key) {
            if (key == "__type__") row = &RowNamedBy(reader);
            else if (key == "__value__" && row) row->read(*(buff = row->make()), reader);
            else reader.Fail("a buff has a type hint, then its value, and nothing else");
        });
    });
    // Reached with nothing made when an object is empty or holds only the type hint.
    if (!buff) reader.Fail("a buff lacks its value");
    reader.End();
    return buff;
}

std::string WriteBuff(const Buff& buff) {
    // The row is chosen by the type field, and its write casts to that row's record, so the field
    // has to agree with the record's real class.
    const ModifierRow& row = ModifierRow::Of(buff.type);
    // The values come as a whole JSON object, whose opening brace is cut off to let the type go in
    // front: {"rate":2} becomes "type":"...","rate":2}. Its own closing brace then closes
    // __value__, which is why the format opens three braces and closes only two.
    const std::string values = row.write(buff);
    return fmt::format(R"({{"buffConfig":{{"__type__":"{}","__value__":{{"type":"{}",{}}}}})", row.nameInTexts,
                       ToText(buff.type), values.substr(1));
}

}
