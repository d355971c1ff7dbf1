/*
 * Gives a fighter bonuses and counterblows in answer to hits taken, hits landed, skills cast,
 * dashes and the start of a raid. Some classes override a hook such as OnBeHit, others subscribe
 * to damage or dash events when armed, and the raid one watches each step. After its own tests,
 * such as cooldown and chance, a trigger changes stats, adds a buff frame to its skill or sends
 * out a hit. The blast wave and the shockwave leave OnUpdate empty, so they set themselves up when
 * their event comes.
 */
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/core/default_skill.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/terms/battle_mode.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/config/hero_config.h"
#include "game/config/stat_builders.h"
#include "game/fighters/triggers/passive_trigger.h"

// The passives that answer what their bearer does or suffers.
namespace battle {
namespace {

using enum authored::TriggerType;
using Icon = ModifierVisualType;
using Kind = authored::ModifierType;

void Deal(const Ref<DamageInfo>& hit) { hit->target->GetComponent<HealthComponent>()->ReceiveDamage(hit); }

// Healing also arrives as a health change, and some changes have no caster; neither may set off an
// answer to a blow.
bool HasHurt(const DamageInfo& hit) { return hit.caster && !hit.IsHealer && hit.result.IsDamageDealtSuccessfully(); }

// ---- Being hit

// Hard muscle: a critical hit toughens for a while.
class BeCritDmgReductionBuffEventTrigger : public TriggerFor<OnBeHit, Kind::BeCritDmgReductionBuff> {
public:
    using TriggerFor::TriggerFor;

private:
    void OnArmed() override {
        ShowTimeOn(Icon::HardMuscle);
        ListenToDamage();
    }
    void OnDamaged(const DamageInfo& hit) override {
        if (!hit.result.isCrit || !HasHurt(hit) || IsCoolingDown()) return;
        // The cooldown and the active time run apart: a critical hit after the cooldown but within
        // the duration renews the time without adding a second reduction.
        StartCooldown();
        StayActiveFor(config->duration);
        SetReduction(config->scalePower);
        vfxManager.AddVfx(EffectPathIndex::HardMuscleFx);
    }
    void OnExpire() override { SetReduction(0); }
    // Disarm takes back only what Grant gave. This reduction goes straight to the health
    // component, so it has to be undone here.
    void OnDisarm() override { SetReduction(0); }
    void SetReduction(float bonus) {
        // Removes the old bonus while storing the new one, so the component holds at most one
        // share from this trigger. Going from 0.2 to 0.2 subtracts 0.2 and adds it again; going to
        // 0 leaves nothing behind.
        healthComponent->AddDamageReduction(-std::exchange(dmgReductionBonus, bonus));
        healthComponent->AddDamageReduction(bonus);
    }
    float dmgReductionBonus = 0;
};

// Endurance: every hit taken adds defence.
class BeHitDefBuffEventTrigger : public TriggerFor<OnBeHit, Kind::BeHitDefBuff> {
public:
    using TriggerFor::TriggerFor;
    void OnBeHit(const Ref<Character>&) override {
        // The first share is of attack and stays 0; only defence grows, up to the configured
        // number of stacks.
        if (IsArmed()) GrantStack(0, config->scalePower, EffectPathIndex::EnduranceFx);
    }

private:
    void OnArmed() override { ShowTimeOn(Icon::Endurance); }
};

// Magic barrier: a magical hit may raise one.
class BeMagicHitMagicDamageBlockBuffEventTrigger : public TriggerFor<OnBeHit, Kind::CastMagicDamageBlockBuff> {
public:
    BeMagicHitMagicDamageBlockBuffEventTrigger(const Ref<Skill>& skill, const Dependencies& dependencies)
        : TriggerFor(skill, dependencies) {
        // The first buff frame stays the pattern for each barrier, whatever buff frames are added
        // to the skill later.
        keepsFirstBuffFrame = true;
    }

private:
    void OnArmed() override { ListenToDamage(); }
    void OnDamaged(const DamageInfo& hit) override {
        // The roll stands last, so a hit that is not magical, did no harm or falls into the
        // cooldown does not use up a chance.
        if (hit.damageType != DamageType::Magical || !HasHurt(hit) || IsCoolingDown() || !Roll()) return;
        StartCooldown();
        if (!buffEventFrame) return;
        Ref<EventFrame> frame = NewBuffFrame();
        frame->buff->duration = config->duration;
        frame->buff->As<MagicDamageBlockBuff>().bonus = config->rawPower;
        skill->AddEventFrame(frame);
        vfxManager.AddVfx(EffectPathIndex::MagicBarrierFx);
    }
};

// Reflect attack: a share of the damage may go back.
class TakenDamageReflectEventTrigger : public TriggerFor<OnBeHit, Kind::CastReflectAttack> {
public:
    using TriggerFor::TriggerFor;

private:
    void OnArmed() override { ListenToDamage(); }
    void OnDamaged(const DamageInfo& hit) override {
        if (!HasHurt(hit) || IsCoolingDown() || !Roll()) return;
        // The cooldown is running before the reflected hit goes out, so damage that comes back at
        // once in answer to it meets a closed trigger.
        StartCooldown();
        auto attacker = hit.caster->GetComponent<SkillComponent>();
        // The hit that is being answered may have killed the bearer, and the attacker may be gone
        // from the field by now; neither case reflects.
        if (!IsAlive(entity) || !IsAlive(hit.caster) || !attackComponent || !attacker) return;
        if (SkillUtils::IsCharacterDamageImmune(attacker->character)) return;
        // The share is taken from the final health change, after the hit was worked out: a change
        // of 200 with a scale power of 0.3 sends back 60 of the same damage type.
        Deal(NewHitOn(attacker->character, hit.damageType, hit.GetFinalHealthChange() * config->scalePower));
        vfxManager.AddVfx(EffectPathIndex::ReflectAttackFx);
    }
    // Being active and having health left are separate conditions, and an entity without a health
    // component counts as not alive.
    static bool IsAlive(const Ref<Entity>& fighter) {
        auto health = fighter->GetComponent<HealthComponent>();
        return fighter->IsActive() && health && health->IsAlive();
    }
};

// Blastwave: a hit taken may throw all enemies around back.
class BeHitBlastWaveEventTrigger : public TriggerFor<OnBeHit, Kind::CastBlastWave> {
public:
    using TriggerFor::TriggerFor;
    // No step runs here, so Watch, CountDown and the effect updates are never reached. The
    // cooldown still works, because it compares times and counts nothing down.
    void OnUpdate(float) override {}
    void OnBeHit(const Ref<Character>&) override {
        SetUp();
        // The chance is rolled before the cooldown is looked at, so a hit during the cooldown
        // takes a roll too. Swapping the two would change how many rolls a battle makes.
        if (!IsArmed() || !Roll() || IsCoolingDown()) return;
        StartCooldown();
        auto wave = Cast<BeHitBlastWaveConfig>(config);
        Vector3 center = caster->Position() + wave->offset;
        for (const Ref<Character>& enemy : dependencies.environment->FindCharactersWithIn(
                 caster, center, wave->size, {FindingFilter::ExcludeAllies, FindingFilter::ExcludeMe})) {
            // Enemies immune to damage are still told that they were hit; only the damage and the
            // knockback pass them by.
            enemy->OnBeHit(caster, false);
            if (!SkillUtils::IsCharacterDamageImmune(enemy)) Blast(enemy, *wave, center);
        }
        PlaySound(wave->sfxPath);
        HeldEffect().Play(caster->SceneObject(), EffectPathIndex::BlastWave, center);
    }

private:
    void Blast(const Ref<Character>& enemy, const BeHitBlastWaveConfig& wave, Vector3 center) const {
        // Uses the attack of this moment, with the buffs it holds: 500 attack and a scale power of
        // 1.2 make 600.
        auto hit = NewHitOn(enemy, DamageType::Physical, wave.scalePower * attackComponent->CurAttackDamage());
        // The wave is described as a projectile of its own size that struck from the centre, which
        // gives the hit a place of origin other than the caster.
        hit->collidedProjectilePosition = center;
        hit->collidedProjectileSize = wave.size;
        hit->isCcImmune = DefaultSkill::IsCharacterCcImmune(enemy);
        hit->Add(DefaultKnockBackInfo{.dashInfo = {wave.knockbackDashDistance, wave.knockbackDashDuration},
                                      .knockbackLevel = float(wave.knockbackLevel)});
        Deal(hit);
    }
};

// ---- Hitting, casting, dashing

// Innate fighter: hits may add attack.
class HitTargetAttackBuffEventTrigger : public TriggerFor<OnHitTarget, Kind::HitTargetAttackBuff> {
public:
    using TriggerFor::TriggerFor;
    void OnHitTarget(const Ref<Character>&, DamageSource) override {
        // The mirror of the defence stacks: here the share of attack is set and that of defence is
        // 0.
        if (IsArmed() && Roll()) GrantStack(config->scalePower, 0, EffectPathIndex::InnateFighterFx);
    }

private:
    void OnArmed() override { ShowTimeOn(Icon::InnateFighter); }
};

// Weakness: a hit may bring a second one that no defence stops.
class HitTargetDealDamageEventTrigger : public TriggerFor<OnHitTarget, Kind::HitTargetDealDamage> {
public:
    using TriggerFor::TriggerFor;
    void OnHitTarget(const Ref<Character>& target, DamageSource) override {
        if (!IsArmed() || !Roll()) return;
        float scalePower = config->scalePower;
        // The target hears of the hit before the immunity test, so an immune one reacts but takes
        // no second damage and shows no effect.
        target->OnBeHit(caster, false);
        if (SkillUtils::IsCharacterDamageImmune(target)) return;
        auto hit = NewHitOn(target, DamageType::Physical, scalePower * attackComponent->CurAttackDamage());
        hit->playBeHitVfx = false;
        hit->isIgnoreDef = true;
        Deal(hit);
        ShowOnce(EffectPathIndex::WeaknessFx, hit->target);
    }
};

// Magic art: an active skill may strengthen those that follow it, also beside a relic that does.
class CastSkillDamageBuffEventTrigger : public TriggerFor<OnCastSkil, Kind::CaskSkillDamageBuff> {
public:
    using TriggerFor::TriggerFor;
    void OnSkillCast(const Ref<Skill>& cast) override {
        auto hitting = Cast<DefaultSkill>(cast);
        // Only casts whose damage source is Skill count, which leaves out combo blows and the like
        // that carry another source.
        if (!IsArmed() || !hitting || hitting->GetDamageSource() != DamageSource::Skill || !Roll()) return;
        // Grant overwrites the stored bonus and raises the stack count, so the earlier bonus must
        // go first. With 100 original attack and a scale power of 0.2, a second cast leaves 20
        // extra skill damage, not 40.
        TakeBack();
        StayActiveFor(config->duration);
        Grant(0, 0, attackComponent->originalAttackDamage * config->scalePower);
        vfxManager.AddVfx(EffectPathIndex::MagicArtFx);
        vfxManager.AddVfx(EffectPathIndex::SkillDamageUp);
    }

private:
    void OnArmed() override { ShowTimeOn(Icon::MagicArt); }
};

// Mobility: a dash leaves its runner faster.
class DashSpeedBuffEventTrigger : public TriggerFor<OnDashEnd, Kind::DashSpeedBuff> {
public:
    using TriggerFor::TriggerFor;

private:
    void OnArmed() override {
        characterEvent = entity->GetComponent<CharacterEventComponent>()->characterEvent;
        characterEvent->ListenToDashEnd({this, &DashSpeedBuffEventTrigger::Hasten});
    }
    // Has to name the same object and method as the subscription in OnArmed, and relies on the
    // event kept there.
    void OnDisarm() override { characterEvent->UnlistenToDashEnd({this, &DashSpeedBuffEventTrigger::Hasten}); }
    void Hasten() {
        if (!IsArmed() || IsCoolingDown()) return;
        StartCooldown();
        if (!buffEventFrame) return;
        Ref<EventFrame> frame = NewBuffFrame();
        frame->buff->duration = config->duration;
        frame->buff->As<MovementSpeedBuff>().bonus = config->scalePower;
        skill->AddEventFrame(frame);
    }
    Ref<CharacterEvent> characterEvent;
};

// Shockwave: a blow of the combo may send out the shot that is its skill's last frame.
class ShockwaveEventTrigger : public TriggerFor<OnComboDamageFrame, Kind::CastShockwave> {
public:
    static constexpr int skillNumber = 500;
    using TriggerFor::TriggerFor;
    // Keeps the latest frame of whatever type, in place of the base's buff frame, so the shot must
    // be the last one added.
    void OnEventFrameAdd(const Ref<EventFrame>& ef) override { eventFrame = ef; }
    void OnUpdate(float) override {}
    void OnProjectileLaunch(const Ref<Skill>& bySkill) override {
        if (!eventFrame || !eventFrame->damage || eventFrame->damage->projectileType != ProjectileType::Ranger) return;
        // Set up only once a ranged frame is known, and before IsArmed and the combo list are
        // used.
        SetUp();
        if (!IsArmed() || !IsCombo(bySkill) || !Roll()) return;
        PlaySound(Cast<ComboDamageFrameShockwaveConfig>(config)->sfxPath);
        // The shot comes from this trigger's own skill, not from the combo skill that set it off.
        Cast<DefaultSkill>(skill)->LaunchProjectiles(eventFrame);
    }

private:
    void OnArmed() override {
        combos = dependencies.heroConfig->ListCombos(dependencies.heroData->groupId, dependencies.heroData->subId);
    }
    bool IsCombo(const Ref<Skill>& launching) const {
        // A skill that the caster has no id for is not a combo.
        auto id = caster->SkillId(launching);
        return id && std::ranges::count(combos, *id);
    }
    Ref<EventFrame> eventFrame;
    std::vector<std::string> combos;
};

// Legendary hunter: stronger in the first moments of a raid.
class EnterRaidBuffEventTrigger : public TriggerFor<OnEnterRaid, Kind::EnterRaidBuff> {
public:
    using TriggerFor::TriggerFor;

private:
    void OnArmed() override { ShowTimeOn(Icon::LegendaryHunter); }
    void Watch(float) override {
        // The mode is asked in each step until it is a raid; after that the flag keeps the bonus
        // from being granted again.
        if (isTriggered || !SkillUtils::IsBattleOf(BattleMode::RaidBoss)) return;
        isTriggered = true;
        Spend();
        StayActiveFor(config->duration);
        // Two separate shares: scalePower raises attack, scalePower2 defence.
        GrantShares(config->scalePower, config->scalePower2);
    }
    bool isTriggered = false;
};

// Nothing refers to these two objects by name; their work lies in their construction, so a new
// trigger class has to be listed here to take part.
const PassiveTriggers<BeCritDmgReductionBuffEventTrigger, BeHitDefBuffEventTrigger,
                      BeMagicHitMagicDamageBlockBuffEventTrigger, TakenDamageReflectEventTrigger,
                      BeHitBlastWaveEventTrigger, HitTargetAttackBuffEventTrigger, HitTargetDealDamageEventTrigger,
                      CastSkillDamageBuffEventTrigger, DashSpeedBuffEventTrigger, EnterRaidBuffEventTrigger>
    triggers;
const EventTriggerClass<ShockwaveEventTrigger> shockwave(ShockwaveEventTrigger::skillNumber);

}
}
