// Ancients whose strength, an extra stat of the item's level, goes into a buff or a hit.
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/skills/modifiers/modifier_effects.h"
#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/fighters/generic/melee_variants.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

using Stat = config::SkillExtraStatType;

// A frame's buff is given its strength before the frame is queued, so the buff already carries the
// item's numbers when it comes due. Strengthen writes into the frame's own buff, not into a copy.
// The overrides below assign values and don't add to them, so a frame that passes through twice
// ends up with the same numbers.
class AncientBuffSkill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->buff) Strengthen(*ef->buff);
        DefaultSkill::AddEventFrame(ef);
    }

protected:
    // Called for a buff of whatever type the frame holds, so an override must check the type
    // before it casts with As.
    virtual void Strengthen(Buff& buff) = 0;
};

// War Drum.
class Ancient7001Skill : public AncientBuffSkill {
public:
    using AncientBuffSkill::AncientBuffSkill;

protected:
    void Strengthen(Buff& buff) override {
        if (buff.type == ModifierType::Attack) buff.As<AttackBuff>().bonus = skillData.GetExtraStat(Stat::attackBonus);
        // The stat is stored as a positive share and negated here: 0.2 becomes a rawBonus of -0.2.
        if (buff.type == ModifierType::DamageReduction)
            buff.As<DamageReductionBuff>().rawBonus = -skillData.GetExtraStat(Stat::dmgReceiveBonus);
    }
};

// Whetstone: each plain blow strikes once more, until he falls.
class Ancient7002Skill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

protected:
    // Answers basic attacks only. The extra strike is sent as Skill damage, so it could not pass
    // this test and set off another.
    void OnHitTargetEvent(const Ref<Character>& target, DamageSource source) override {
        if (IsInterrupted() || source != DamageSource::BasicAttack) return;
        // Comes before the immunity test, so an immune target still gets this call but takes no
        // extra damage.
        target->OnBeHit(character, false);
        if (SkillUtils::IsCharacterDamageImmune(target)) return;
        auto caster = EntityOf(character);
        auto victim = EntityOf(target);
        // The stat is a share of the attack he has at this moment, buffs included: 200 attack and
        // 0.3 make 60.
        const float amount =
            caster->GetComponent<AttackComponent>()->CurAttackDamage() * skillData.GetExtraStat(Stat::additionalDmg);
        auto hit = Make<DamageInfo>(DamageSource::Skill, skillData.damageType, caster, victim, amount);
        hit->playBeHitVfx = false;
        hit->targetImmuneTypes = ShowImmuneTypes(target);
        victim->GetComponent<HealthComponent>()->ReceiveDamage(hit);
        ShowOnce(EffectPathIndex::WeaknessFx, victim);
    }
};

// Gold Wick: the next active skill that deals damage uses the buff up. Later ones leave what others have given him
// since.
class Ancient7003Skill : public AncientBuffSkill {
public:
    using AncientBuffSkill::AncientBuffSkill;

    // The tests run before RemoveBoundBuffs because that call already takes the buffs away. A
    // skill that is not Skill damage, or deals none, must leave them in place. If nothing was
    // removed, isBurnt stays false and the next fitting skill tries again.
    void OnSkillCast(const Ref<Skill>& skill) override {
        AncientBuffSkill::OnSkillCast(skill);
        if (isBurnt || IsInterrupted() || skill.Raw() == this) return;
        auto hitting = Cast<DefaultSkill>(skill);
        if (!hitting || hitting->GetDamageSource() != DamageSource::Skill || !hitting->DealsDamage()) return;
        if (!RemoveBoundBuffs()) return;
        isBurnt = true;
        // The exchange empties the member first, so no effect is told to exit twice from this
        // list.
        for (auto& [effect, showing] : std::exchange(vfxObjects, {}))
            if (effect) effect->OnExit(showing);
    }

protected:
    void Strengthen(Buff& buff) override {
        if (buff.type == ModifierType::SkillDamage)
            buff.As<SkillDamageBuff>().bonus = skillData.GetExtraStat(Stat::skillDmgBonus);
    }

    // Notes each effect together with the number of its showing at that moment. OnExit later gets
    // that number, not whatever the effect's current one has become.
    void OnVfxFollowBonePlayed(const Ref<EventFrame>&, const std::vector<Ref<GameObject>>& vfxs) override {
        for (auto& vfx : vfxs)
            if (auto effect = vfx->Get<ParticleAutoReturnToPool>()) vfxObjects.emplace_back(effect, effect->Showing());
    }

private:
    std::vector<std::pair<Ref<ParticleAutoReturnToPool>, int>> vfxObjects;
    bool isBurnt = false;
};

// Tea Bowl: heals in pulses, until he is hurt.
class Ancient7004Skill : public DefaultAuraSkill {
public:
    using DefaultAuraSkill::DefaultAuraSkill;

    // Splits the whole recovery evenly over the pulses. With a duration of 6, an interval of 1,
    // 3000 maximum health and a stat of 0.2, each of 6 pulses heals 100. At least one tick is
    // assumed, which keeps the division from meeting zero.
    void OnCast(const Ref<Character>& caster) override {
        DefaultAuraSkill::OnCast(caster);
        const int ticks = std::max(1, ToWhole(info.duration / info.auraInterval));
        const float maxHealth = EntityOf(caster)->GetComponent<HealthComponent>()->MaxHealth();
        hpPerHeal = maxHealth * skillData.GetExtraStat(Stat::hpRecover) / float(ticks);
    }

    // Ends the healing by moving the skill's clock to its full duration. A hit that deals no
    // damage doesn't count.
    void OnCasterTakingDamage(float damage) override {
        if (damage > 0) AdjustElapsedTo(Duration());
    }

protected:
    void ActivateBuff(const Ref<EventFrame>& buffEventFrame) override {
        // Another skill may have put its buff among the heals.
        if (buffEventFrame->buff->type != ModifierType::InstantHp)
            return DefaultAuraSkill::ActivateBuff(buffEventFrame);
        // The base method is not called on this path, so the flag has to be set here.
        isInitBuffDone = true;
        // Each pulse queues a clone, so the amount and the frame number are changed there and the
        // configured frame stays as it was.
        auto heal = EventFrame::CloneFromOtherBuff(buffEventFrame);
        heal->buff->As<InstantHpBuff>().point = hpPerHeal;
        heal->SetFrame(0);
        AddEventFrame(heal);
    }

private:
    float hpPerHeal = 0;
};

// Smoke Fan.
class Ancient7007Skill : public AncientBuffSkill {
public:
    using AncientBuffSkill::AncientBuffSkill;

protected:
    // Both the size and the length of the dodge come from the item's level, replacing what the
    // buff was configured with.
    void Strengthen(Buff& buff) override {
        if (buff.type != ModifierType::Dodge) return;
        buff.As<DodgeBuff>().rawBonus = skillData.GetExtraStat(Stat::dodgeBonus);
        buff.duration = skillData.GetExtraStat(Stat::duration);
    }
};

// Sand Glass: for all skills but itself.
class Ancient7010Skill : public AncientBuffSkill {
public:
    using AncientBuffSkill::AncientBuffSkill;

protected:
    void Strengthen(Buff& buff) override {
        if (buff.type != ModifierType::Cooldown) return;
        // Negated, so that a reduction of 0.15 is stored as -0.15. The source is this skill's own
        // id, by which the buff can tell it from the others.
        buff.As<CooldownBuff>().rawBonus = -skillData.GetExtraStat(Stat::cdReduction);
        buff.As<CooldownBuff>().source = skillConfig->skillStatsId;
    }
};

// Felt Bell.
class Ancient7011Skill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

protected:
    // Changes the silences already attached to this hit. A hit without one passes unchanged.
    void PostModifierInfoAddition(const Ref<EventFrame>&, const Ref<DamageInfo>& hit) override {
        for (SilentBuff* silence : hit->All<SilentBuff>()) silence->duration = skillData.GetExtraStat(Stat::duration);
    }
};

// Built during static initialisation. AncientBuffSkill is not listed, since it is abstract and
// can't be created.
static const SkillClasses<Ancient7001Skill, Ancient7002Skill, Ancient7003Skill, Ancient7004Skill, Ancient7007Skill,
                          Ancient7010Skill, Ancient7011Skill>
    classes;

}
