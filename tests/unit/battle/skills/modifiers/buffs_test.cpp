/*
 * Checks the modifiers that buffs turn into, the factory that makes them, and how frames and hits
 * carry authored buffs. Create sends a buff through an event frame and the factory, where the
 * current adjustment may change its values and a roll may refuse it, while Give adds a modifier
 * directly. A hero's adjustment shares the loadout, so a test can raise a level after building it.
 * Expected results are worked out from the puppet's starting numbers, such as attack 100, health
 * 1000 and speed 4.
 */
#include "game/app/battle_random.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/skills/core/event_frame.h"
#include "game/battle/skills/data/buff_targets.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/modifiers/arena_runes.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/buff_factory.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/modifier_table.h"
#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/records/items/hero_skills.h"
#include "tests/unit/battle/skills/lost_fields.h"
#include "tests/unit/battle/skills/modifiers/modifier_stage.h"

using namespace battle;
using namespace battle::puppets;

namespace {

using Amounts = std::vector<float>;

struct Buffs : ModifierStage {
    // Uses the adjustment set at the time of the call, so a test can swap it in between. The
    // result is null when the buff's success roll fails.
    Ref<Modifier> Create(const Payload<Buff>& buff) {
        return Make<DefaultBuffFactory>(world, adjustment, 2.0f)->Create(EventFrame::OfBuff(0, buff), caster, victim);
    }
    Ref<ModifierStatsAdjustment> OfHeroSkill(int skillId) {
        return Make<HeroModifierStatsAdjustment>(items::SkillConfigId(1, 1, skillId),
                                                 config::GetConfig<config::HeroConfig>(), loadout,
                                                 Make<config::HeroData>(1, 1, 1, config::GetConfigManager()));
    }
    // The victim holds this same requirement, so what is done to his cooldowns can be read from
    // it.
    Ref<SkillCastingRequirement> Learn(const char* skillId) {
        auto requirement = Make<SkillCastingRequirement>(Make<TimeCooldown>(8.0f));
        victim->AddSkillCastingRequirement(skillId, requirement);
        return requirement;
    }

    // All that a buff may change, to three decimals.
    std::string Stats() const {
        const auto& attack = *victim->attack;
        const auto& health = *victim->health;
        std::string text;
        // Rounding keeps float noise from counting as a change: 0.4 becomes 400 whichever way it
        // was reached. Uncapped readings are taken so that a cap cannot hide what a buff adds.
        for (double stat : std::initializer_list<double>{
                 attack.CurAttackDamage(), attack.CurSkillDamage(), attack.UncappedCritChance(),
                 attack.CurCritDamageMul(), attack.UncappedSkillCritChance(), health.CurDef(),
                 health.UncappedMagicResist(), health.MaxHealth(), health.CurDamageReduction(),
                 health.CurMagicDamageBarrier(), health.DodgeChance(), victim->abilities->KnockbackWeight,
                 victim->abilities->KnockdownWeight, victim->movement->RunSpeed(), victim->runAnimationSpeed,
                 double(victim->visible), double(victim->IsJumpable())})
            text += fmt::format("{} ", std::lround(stat * 1000));
        return text;
    }

    Ref<ModifierStatsAdjustment> adjustment = Make<ModifierStatsAdjustmentWithOriginValue>();
    Ref<items::SkillEquippedData> loadout = Make<items::SkillEquippedData>();
};

const BuffTargetModeInfo self = SelfBuffTargetModeInfo();

}

TEST_F(Buffs, EachChangesAStatAndLeavesNothingBehindHoweverItEnds) {
    const std::vector<Payload<Buff>> buffs{
        MovementSpeedBuff{{self, 1}, -0.5f},
        AttackBuff{{self, 1}, 0.2f},
        DefBuff{{self, 1}, -0.2f},
        CritDamageBuff{{self, 1}, 0.5f},
        AttackOverrideBuff{{self, 1}, 0.1f},
        CritRateOverrideBuff{{self, 1}, 0.3f},
        MaxHpOverrideBuff{{self, 1}, 0.1f},
        DefOverrideBuff{{self, 1}, 0.5f},
        MagicResistOverrideBuff{{self, 1}, 0.5f},
        KnockbackWeightBuff{{self, 1}, -1},
        KnockdownWeightBuff{{self, 1}, 2},
        SkillCritRateBuff{{self, 1}, 0.6f},
        SkillDamageBuff{{self, 1}, -0.2f},
        DodgeBuff{{self, 1}, 0.5f, 0.1f},
        DamageReductionBuff{{self, 1}, 0.5f, 0.1f},
        MagicDamageBlockBuff{{self, 1}, 30},
        HolyBuff{{self, 1}, 0.1f, 0.2f},
        BlessBuff{{self, 1}, 0.1f, -0.2f},
        WarcryBuff{{self, 1}, -0.1f, -0.9f},
        WarcryFxBuff{{self, 1}, 0.1f, 0.2f, "Test/Loop", "Test/Loop"},
        WildHowlBuff{{self, 1}, -0.2f},
        PoisonBuff{{self, 1}, -0.5f, 1, 0, true},
        VanishBuff{{self, 1}},
        DisableJumpBuff{{self, 1}},
    };
    const std::string before = Stats();
    for (const Payload<Buff>& buff : buffs) {
        SCOPED_TRACE(ToText(buff->type));
        Ref<Modifier> first = Create(buff);
        EXPECT_EQ(first->Name(), buff->Is<WarcryFxBuff>() ? "Warcry" : ToText(buff->type));
        victim->AddModifier(first);
        const std::string changed = Stats();
        EXPECT_NE(changed, before);
        Pass(0.5f);
        // The second comes at 0.5, so at 1.25 the first would be over and the second still runs.
        // The stats must then be those of one buff, not of two, and at 1.5 they must be back where
        // they began.
        victim->AddModifier(Create(buff));
        Pass(0.75f);
        EXPECT_EQ(Stats(), changed);
        Pass(0.25f);
        EXPECT_EQ(Stats(), before);
        EXPECT_EQ(Playing().size(), buff->Is<HolyBuff>() ? 2u : 0u);  // the glow of a heal ends by itself
        // Ended by hand, or the two glows would be counted again for the next buff.
        for (const auto& effect : Playing()) effect->OnExit();
    }
}

TEST_F(Buffs, TakeTheirShareOfWhatTheyFind) {
    Give<AttackModifier>({{1}, 0.2f}, victim->entity);
    // An override takes its share of what it finds: 100 * 1.2 is 120, and a tenth more makes 132,
    // not 130.
    Give<AttackOverrideModifier>({{2}, 0.1f}, victim->entity);
    EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 132);
    Give<SkillDamageModifier>({{1}, 0.5f}, victim->entity);
    EXPECT_FLOAT_EQ(victim->attack->CurSkillDamage(), 50);
    Give<PrayModifier>({1, 40, 20}, victim->entity);
    EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 152);
    BlessBuff blessing{{1}, 0.1f, 0, 0.1f};
    // Multiplies the authored share, so 0.1 becomes 0.15, and 80.5 is 1.15 times 70.
    blessing.scalePower = 1.5f;
    Give<BlessModifier>(blessing, victim->entity);
    EXPECT_FLOAT_EQ(victim->health->CurDef(), 80.5f);
    Give<DodgeModifier>({{1}, 0.5f, 0.1f}, victim->entity);
    EXPECT_FLOAT_EQ(victim->health->DodgeChance(), 0.4f);
    Give<DamageReductionModifier>({{1}, 0.5f, 0.1f}, victim->entity);
    EXPECT_FLOAT_EQ(victim->health->CurDamageReduction(), 0.4f);
    Give<MovementSpeedModifier>({{1}, -0.5f}, victim->entity);
    EXPECT_FLOAT_EQ(victim->movement->RunSpeed(), 2);
}

TEST_F(Buffs, TheLastOfAKindCounts) {
    // A later one replaces the earlier whether it is stronger or weaker, which gives 150, 110, 120
    // and 80. Adding them up or keeping the best would fail in the second round.
    for (float bonus : {0.5f, 0.1f, 0.2f, -0.2f}) {
        Give<AttackModifier>({{2}, bonus}, victim->entity);
        EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 100 + 100 * bonus);
    }
}

TEST_F(Buffs, HolyEndsDebuffsAloneAndHealsByTheAttackItThenFinds) {
    Give<StunModifier>({1, 9}, victim->entity);
    Give<AttackModifier>({{9}, -0.5f}, victim->entity);
    Give<MagicResistOverrideModifier>({{9}, -0.5f}, victim->entity);
    Give<DefOverrideModifier>({{9}, 0.5f}, victim->entity);
    victim->AddModifier(Create(HolyBuff{{self, 1}, 0, 0.25f, 0.25f}));
    // What remains is the raised defence and Holy itself; the stun and the two lowered stats are
    // gone.
    EXPECT_EQ(victim->GetListModifiers().size(), 2u);
    EXPECT_TRUE(victim->HasModifier(ModifierType::DefOverride));
    EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 150);
    // The factory's 2.0 doubles the heal's 0.25 to a half. Half of 100 is taken after the attack
    // debuff has gone and before Holy's own raise to 150. Healing counts as negative damage.
    EXPECT_EQ(Hits(), Amounts{-50});
    // The last two numbers are an extra tenth and a chance of 1 to get it: 100 * 1.5 * 1.1 = 165.
    victim->AddModifier(Create(HolyBuff{{self, 1}, 0, 0.25f, 0, 0.1f, 1}));
    EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 165) << "with luck";
}

TEST_F(Buffs, Heal) {
    // 5.05 percent of 1000 is 50.5, which heals a whole 50.
    Payload<Buff> overTime = HpBuff{{self, 2}, 1, 0.0505f};
    victim->AddModifier(Create(overTime));
    Pass(1);
    // Changed while the modifier runs, and it takes notice: the ticks at 2 and 3 heal 100, and the
    // last one comes because the duration grows from 2 to 3.
    overTime->As<HpBuff>().percent = 0.1f;
    overTime->duration = 3;
    Pass(4);
    EXPECT_EQ(Hits(), (Amounts{-50, -100, -100}));

    victim->AddModifier(Create(InstantHpBuff{{self}, 7, 0.25f}));
    EXPECT_EQ(Hits(), (Amounts{-250, -7}));
    victim->health->SetCurHealth(500);
    // The share is one of the maximum, not of the 500 left: 500 + 250 + 100 = 850.
    Give<InstantHpModifier>({0.25f, 100}, victim->entity);
    EXPECT_EQ(victim->health->CurHealth(), 850);
}

TEST_F(Buffs, RaiseTheMaximumHealth) {
    DungeonService::SetEntry(DungeonBlackBoardName::DUNGEON_SIGNAL_MANAGER, Make<DungeonSignalManager>());
    auto run = Make<dungeon::DungeonDataManager>();
    DungeonService::SetEntry(DungeonBlackBoardName::DUNGEON_DATA_MANAGER, run);
    victim->entity->SetTag("m");
    // With the flag set, the gain outlasts the modifier: after a second the component's maximum is
    // 1000 again, but the run's data keep 1250, and so does current health.
    Give<MaxHpOverrideModifier>({{1}, 0.25f, true}, victim->entity);
    Pass(1);
    EXPECT_EQ(victim->health->MaxHealth(), 1000);
    EXPECT_EQ(victim->health->CurHealth(), 1250);
    EXPECT_EQ(run->GetMaxHp(), 1250);

    Give<ArenaRuneHealthModifier>({1, 0.5f}, victim->entity);
    // Replaces the rune before it. 1000 * 1.1255 is 1125.5, of which the fraction is dropped.
    Give<ArenaRuneHealthModifier>({1, 0.1255f}, victim->entity);
    EXPECT_EQ(victim->health->CurHealth(), 1125);
    Pass(1);
    EXPECT_EQ(victim->health->MaxHealth(), 1000);
    EXPECT_EQ(victim->health->CurHealth(), 1000);
}

TEST_F(Buffs, ChangeCooldowns) {
    std::vector skills{Learn("1_1_1001"), Learn("1_1_1002"), Learn("0_0_7001"), Learn("1_1_20")};
    victim->CoolAllSkillDown();
    // Halves the 8 seconds left, though not for the skill named in the buff, nor for 1_1_20.
    victim->AddModifier(Create(CooldownBuff{{self}, -0.5f, 0, false, CooldownMode::Percentage, "1_1_1002"}));
    Amounts left;
    for (const auto& skill : skills) left.push_back(skill->GetRemaining());
    EXPECT_EQ(left, (Amounts{4, 8, 4, 8}));

    // A rune takes its share of the original 8 seconds, not of what the last rune left, or nothing
    // could follow the 0 in the middle.
    for (float ratio : {0.5f, 0.0f, 0.25f}) {
        Give<ArenaRuneArcaneModifier>({ratio, 1});
        EXPECT_EQ(skills[0]->GetDuration(), 8 * ratio);
    }
    Pass(1);
    EXPECT_EQ(skills[0]->GetDuration(), 8);
}

TEST_F(Buffs, SomeEndOtherwiseThanByTime) {
    // Tied to the life of its parent skill, it outlives its own half second.
    auto bound = Give<DamageImmuneModifier>({{0.5f, 1, true}});
    // Good for two blows, so the first one below leaves it in place.
    auto block = Give<DamageBlockModifier>({{9}, 2, 0.5f}, victim->entity);
    auto guard = Give<ReduceDamagePercentageModifier>({{9}, 0.5f}, victim->entity);
    block->OnBeHit();
    Pass(1);
    EXPECT_EQ(victim->GetListModifiers().size(), 3u);
    block->OnBeHit();
    // Leaving a dash is what ends the guard, long before its 9 seconds.
    victim->entity->GetComponent<CharacterEventComponent>()->NotifyExitDash();
    Pass(0.25f);
    EXPECT_EQ(victim->GetListModifiers(), std::vector<Ref<Modifier>>{bound});
}

TEST_F(Buffs, EachRollsOnceButDevourAndWhatCannotBeMade) {
    int& draws = app::BattleRandom::count;
    int before = draws;
    EXPECT_FALSE(Create(AttackBuff{{self, 1, 0}}));
    EXPECT_FALSE(Create(DodgeBuff{{self, 1, 0}}));
    // Made even at a success rate of 0 and without a draw, while the bleed below throws before
    // drawing. That leaves the draws of the attack and dodge buffs.
    EXPECT_TRUE(Create(DevourBuff{{self, 1, 0}}));
    EXPECT_THROW(Create(BleedBuff{}), Error);
    EXPECT_EQ(draws, before + 2);
}

TEST_F(Buffs, AHerosLevelsReplaceAuthoredValues) {
    adjustment = OfHeroSkill(1001);
    EXPECT_FALSE(Create(DefBuff{{self, 1, 0}}));
    EXPECT_FALSE(Create(SkillCritRateBuff{{self, 1}, 0}));  // it would end that of another skill
    // The adjustment already exists but shares this loadout. The level's success rate now stands
    // in for the authored 0, so the same buff can be made.
    loadout->activeSkillRuneData["1001"].tacticRuneLevel = 1;
    EXPECT_TRUE(Create(DefBuff{{self, 1, 0}}));
    // A value that the skill's levels do not concern stays as authored, but asking for maximum
    // health throws.
    EXPECT_EQ(adjustment->AdjustBurnSuccessRate(0.5f), 0.5f);
    EXPECT_EQ(adjustment->AdjustDefOverride(0.5f), 0.5f);
    EXPECT_THROW(adjustment->AdjustMaxHpOverride(0.5f), Error);

    loadout->passiveSkillLevelDatas["2005"].level = 1;
    loadout->signatureSkillLevelDatas["20"].level = 1;
    EXPECT_EQ(OfHeroSkill(2005)->AdjustDefOverride(0.5f), 0.25f);
    EXPECT_EQ(OfHeroSkill(20)->AdjustReduceDamagePercentageReduction(0.5f), 0.75f);
    EXPECT_EQ(OfHeroSkill(1002)->AdjustSkillCritRate(0.5f), 0.5f);
    // Takes the error out of the list while comparing it, so that none is left behind.
    EXPECT_EQ(std::exchange(errors, {}),
              Diary{"Skill 1_1_1002 is misconfigured with tactic rune stat type of 'critrate'"});
}

TEST_F(Buffs, AFrameHasACopyOfWhatIsAuthored) {
    BlessBuff bless{{9, 0.5f, true}, 0, 0, 0.25f};
    auto box = MakeTargetModeConfig<AllyBoxBuffTargetModeInfoConfig>();
    box->size = {4, 2};
    bless.buffTargetModeInfo = box;
    // Goes through text and back before it becomes the frame's form, so a value dropped in either
    // direction would show below.
    Payload<Buff> buff = BuffForFrame(*ReadBuff(WriteBuff(bless)));
    EXPECT_EQ(buff->As<BlessBuff>().instantHp, 0.25f);
    EXPECT_EQ(buff->successRate, 0.5f);
    EXPECT_TRUE(buff->isLifeCycleDependOnParentSkill);
    EXPECT_EQ(buff->targets.targetMode, BuffTargetMode::AllyBox);
    EXPECT_EQ(buff->targets.size, box->size);

    // bless holds this same box and changes with it, while buff was made earlier and is not asked
    // again.
    box->targetMode = "Aoe";
    EXPECT_THROW(BuffForFrame(bless), Error);
    EXPECT_THROW(BuffForFrame(BleedBuff{}), Error);  // only hits bring it
}

TEST_F(Buffs, HitsCarryWhatIsAuthoredForThem) {
    loadout->activeSkillRuneData["1001"].tacticRuneLevel = 1;
    adjustment = OfHeroSkill(1001);
    OnHitSource source{
        *adjustment, DamageType::Pure, {}, [] { return std::vector<Vector3>(); }, [] { return Ref<Projectile>(); }};
    auto hit = Make<DamageInfo>(DamageSource::Skill, DamageType::Pure, caster->entity, victim->entity, 0.0f);
    // Writes the buff to text, as a config line holds it, and has it read back according to the
    // modifier type.
    auto add = [&](authored::ModifierType type, const Buff& buff, authored::TriggerType trigger = {}) {
        auto config = Make<ModifierConfig>();
        config->modifierType = type;
        config->triggerType = trigger;
        config->configString = WriteBuff(buff);
        AddOnHitInfo(*config, source, *hit);
    };
    add(authored::ModifierType::BloodBond, BloodBoundBuff{});
    // The rune level of 1001 replaces this 0.25 with 1. The attack buff after it has the same rate
    // and keeps it.
    add(authored::ModifierType::Def, DefBuff{{1, 0.25f}});
    add(authored::ModifierType::Attack, AttackBuff{{1, 0.25f}});
    // This line waits for a trigger of its own, so the hit must not carry it.
    add(authored::ModifierType::Burn, BurnBuff{}, authored::TriggerType::OnFallEnd);

    EXPECT_EQ(hit->First<BloodBoundBuff>()->damageType, DamageType::Pure);
    EXPECT_EQ(hit->First<DefBuff>()->successRate, 1);
    EXPECT_EQ(hit->First<AttackBuff>()->successRate, 0.25f);
    EXPECT_FALSE(hit->First<BurnBuff>());
    // The text has to fit the modifier type it stands under.
    EXPECT_THROW(add(authored::ModifierType::Burn, BloodBoundBuff{}), Error);
}

TEST_F(Buffs, HitsCarryEachValueOfTheirLines) {
    const OnHitSource source{*adjustment, DamageType::Pure, [] { return std::string(); }, {}, {}};
    // Builds a config line with a single field and tells the values of what lands on the hit.
    // LostFields asks for two different values of a field, and equal answers mean that the value
    // got lost on the way.
    auto make = [&](authored::ModifierType type, const std::string& field) {
        auto line = json::To<Ref<ModifierConfig>>(fmt::format(R"({{"modifierType": {}, {}}})", int(type), field));
        auto hit = Make<DamageInfo>(DamageSource::Skill, DamageType::Pure, caster->entity, victim->entity, 0.0f);
        AddOnHitInfo(*line, source, *hit);
        // A kind the hit does not carry adds nothing to the text, so a line that yields none of
        // these four counts as lost too.
        auto told = [](auto*... infos) { return ((infos ? ValuesOf(*infos) : "") + ...); };
        return told(hit->First<DefaultKnockBackInfo>(), hit->First<DefaultKnockdownInfo>(),
                    hit->First<DefaultStunInfo>(), hit->First<DefaultShackleInfo>());
    };
    EXPECT_EQ(LostFields<authored::ModifierType>(TypeOf<ModifierConfig>(), make), Diary());
}
