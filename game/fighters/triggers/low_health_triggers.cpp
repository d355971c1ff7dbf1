/*
 * Reacts to the bearer's health falling below a threshold, checked in each step through Watch. Two
 * triggers follow the health both ways and remember the last side they saw, and Rage counts the
 * steps of health lost. The others derive from OnceBelowThreshold, which fires a single time and
 * then spends the skill. Stats are changed through the base's Grant and TakeBack, which have to
 * stay paired, while healing and immunity are buff frames added to the skill.
 */
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/status/pet_list.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/config/stat_builders.h"
#include "game/fighters/triggers/passive_trigger.h"

// The passives that watch their bearer's health.
namespace battle {
namespace {

using Kind = authored::ModifierType;

// An alias for one trigger type; the classes below can still inherit their constructors under the
// name TriggerFor.
template <Kind kind>
using HpDropTrigger = TriggerFor<authored::TriggerType::OnHpDrop, kind>;

// ---- Those that follow it up and down

// Last stand: more attack while it is low, and a glow on some bones.
class HpDropAttackBuffEventTrigger : public HpDropTrigger<Kind::HpDropAttackBuff> {
public:
    using TriggerFor::TriggerFor;

private:
    struct Glow {
        Ref<GameObject> bone;
        HeldEffect effect = {};
    };
    void OnArmed() override {
        buff = Cast<HpDropAttackBuffConfig>(config);
        FindBones(caster->SceneObject(), buff->Bones());
    }
    void FindBones(const Ref<GameObject>& object, const std::vector<std::string>& names) {
        // Goes through the whole tree and does not stop at a match, so several objects of one name
        // each get a glow. If no name matches, there is no glow at all.
        if (std::ranges::count(names, object->name)) glows.push_back({object});
        for (const Ref<GameObject>& child : object->Children()) FindBones(child, names);
    }
    void Watch(float) override {
        // Acts only when the side of the threshold changes. Granting in each step spent below it
        // would pile up stacks.
        if (IsBelowThreshold() != justDropBelowLevel) {
            justDropBelowLevel = !justDropBelowLevel;
            if (justDropBelowLevel) Activate();
            else Deactivate();
        }
        // The glows are placed anew in each step because the bones move with the figure.
        for (Glow& glow : glows) glow.effect.MoveTo(PlaceOf(glow));
    }
    void Activate() {
        GrantShares(buff->scalePower, 0);
        PlaySound(buff->activationSfxPath);
        for (Glow& glow : glows)
            glow.effect.Play(caster->SceneObject(), EffectPathIndex::HpDropAttackUp, PlaceOf(glow));
    }
    void Deactivate() {
        TakeBack();
        PlaySound(buff->deactivationSfxPath);
        StopGlowing();
    }
    // Disarm itself takes back the bonus, but it knows nothing of the glows. No sound is played on
    // this way out.
    void OnDisarm() override { StopGlowing(); }
    void StopGlowing() {
        for (Glow& glow : glows) glow.effect.Stop();
    }
    Vector3 PlaceOf(const Glow& glow) const {
        return glow.bone ? glow.bone->Position() : SkillUtils::GetPos(entity, StatusEffectLayer::Head);
    }
    Ref<HpDropAttackBuffConfig> buff;
    std::vector<Glow> glows;
    bool justDropBelowLevel = false;
};

// Auto heal: a potion when it falls low, and one more for each second that it stays so.
class HpDropUsePotionEventTrigger : public HpDropTrigger<Kind::HpDropUsePotion> {
public:
    using TriggerFor::TriggerFor;

private:
    static constexpr float interval = 1;
    void Watch(float dt) override {
        bool isBelow = IsBelowThreshold();
        bool wasBelow = std::exchange(justDropBelowLevel, isBelow);
        if (!isBelow) return;
        // Falling below starts the second afresh, whatever was left from the last time, and drinks
        // at once.
        if (!wasBelow) {
            elapsed = 0;
            UsePotion();
        }
        elapsed += dt;
        if (elapsed < interval) return;
        // Keeps the remainder instead of starting at 0, so the pace does not drift: at 1.02
        // seconds a potion is used and 0.02 carries over. A single long step still gives one timed
        // potion at most.
        elapsed -= interval;
        UsePotion();
    }
    void UsePotion() const {
        // The signal does not say who drinks, so other bearers of this passive must not send it.
        if (entity->Tag() == BattleUtils::MAIN_CHARACTER_TAG) RunSignal<UseHpPotionSignal>()->Dispatch(1);
    }
    bool justDropBelowLevel = false;
    float elapsed = 0;
};

// Rage: one stack of attack for each step of health lost.
class HpDropMultipleAttackBuffEventTrigger : public HpDropTrigger<Kind::HpDropMultipleAttackBuff> {
public:
    using TriggerFor::TriggerFor;

private:
    void Watch(float) override {
        // The threshold is the size of a step here and the divisor below, so zero has to be turned
        // away.
        if (config->hpThreshold <= 0) return;
        // With a threshold of 0.1 and 65 percent health, 0.35 / 0.1 is 3.5, which makes 3 steps.
        int steps = ToWhole(std::floor((1 - HealthRatio()) / config->hpThreshold));
        if (std::exchange(previousStack, steps) == steps) return;
        int currentStack = std::min(steps, config->stack);
        TakeBack();
        // All steps go into one grant, so the base counts a single stack. With 100 original
        // attack, a scale power of 0.05, 7 steps and a limit of 5, the bonus is 25. The old one
        // was taken back just before.
        Grant(attackComponent->originalAttackDamage * config->scalePower * float(currentStack), 0);
        if (currentStack > 0) vfxManager.AddVfx(EffectPathIndex::RageFx);
    }
    int previousStack = 0;
};

// ---- Those that act once

template <Kind kind>
class OnceBelowThreshold : public HpDropTrigger<kind> {
public:
    using HpDropTrigger<kind>::HpDropTrigger;

protected:
    virtual bool Activate() = 0;  // false: it cannot yet
    void Watch(float) override {
        // The flag is set only after Activate succeeds, so one that returns false is asked again
        // in the next step. Health that recovers and falls again does not fire a second time.
        if (isTriggered || !this->IsBelowThreshold() || !Activate()) return;
        isTriggered = true;
        // The base depends on the template parameter, so its members are found only through this.
        this->Spend();
    }

private:
    bool isTriggered = false;
};

// All in: stronger for a while, then weaker.
class HpDropAllInEventTrigger : public OnceBelowThreshold<Kind::HpDropAllIn> {
public:
    using OnceBelowThreshold::OnceBelowThreshold;

private:
    bool Activate() override {
        Enter(config->duration, config->scalePower, EffectPathIndex::AllInUpFx);
        return true;
    }
    void OnExpire() override {
        TakeBack();
        // The first expiry marks the strong phase as spent and starts the second; the next expiry
        // finds the mark and only takes back. With durations of 10 and 5 that is 10 seconds of the
        // first share, then 5 of the second.
        if (!std::exchange(isSpent, true)) Enter(config->duration2, config->scalePower2, EffectPathIndex::AllInDownFx);
    }
    void Enter(float seconds, float share, EffectPathIndex effect) {
        StayActiveFor(seconds);
        GrantShares(share, share);
        vfxManager.AddVfx(effect);
    }
    bool isSpent = false;
};

// Best friend: borrows a share of the first pet's attack and defence.
class HpDropBuffByPetStatsEventTrigger : public OnceBelowThreshold<Kind::BuffByPetStats> {
public:
    using OnceBelowThreshold::OnceBelowThreshold;

private:
    void OnArmed() override { ShowTimeOn(ModifierVisualType::BestFriend); }
    bool Activate() override {
        StayActiveFor(config->duration);
        // Without a pet there is no bonus, yet the trigger still counts as used. With 300 pet
        // attack and a scale power of 0.2 the bearer gains 60.
        if (auto pet = StatsOfFirstPet()) {
            Grant(float(pet->FinalAttack()) * config->scalePower, float(pet->FinalDef()) * config->scalePower);
            vfxManager.AddVfx(EffectPathIndex::BestFriendFx);
        }
        return true;
    }
    // Takes back the stats alone and leaves the effect to the effect manager.
    void OnExpire() override { TakeBackBonus(); }
    Ref<config::EntityAbilities> StatsOfFirstPet() const {
        auto pets = entity->GetComponent<PetListComponent>();
        // Both lists are tested because the stats are read from the entity, through the arguments
        // it was made with.
        if (!pets || pets->PetCollectDatas.empty() || pets->GetPets().empty()) return {};
        auto pet = pets->GetPets().front()->GetComponent<CacheTemplateArgsComponent>();
        return pet ? pet->args->heroData->GetTotalStats() : nullptr;
    }
};

// Natural healing: its skill's healing buff.
class HpDropHpBuffEventTrigger : public OnceBelowThreshold<Kind::HpDropHpBuff> {
public:
    using OnceBelowThreshold::OnceBelowThreshold;

private:
    bool Activate() override {
        // Reporting failure keeps the one use: it waits until the skill has received its buff
        // frame.
        if (!buffEventFrame) return false;
        Ref<EventFrame> frame = NewBuffFrame();
        frame->buff->As<HpBuff>().percent = config->hpPercent;
        skill->AddEventFrame(frame);
        vfxManager.AddVfx(EffectPathIndex::NaturalHealingFx);
        return true;
    }
};

// Last hope: its skill's immunity.
class HpDropImmuneBuffEventTrigger : public OnceBelowThreshold<Kind::HpDropImmuneBuff> {
public:
    HpDropImmuneBuffEventTrigger(const Ref<Skill>& skill, const Dependencies& dependencies)
        : OnceBelowThreshold(skill, dependencies) {
        keepsFirstBuffFrame = true;
    }

private:
    bool Activate() override {
        if (!buffEventFrame) return false;
        // The trigger's own time and that of the buff are set to the same length, so they run side
        // by side.
        StayActiveFor(config->duration);
        Ref<EventFrame> frame = NewBuffFrame();
        frame->buff->duration = config->duration;
        skill->AddEventFrame(frame);
        vfxManager.AddVfx(EffectPathIndex::LastHopeFx);
        return true;
    }
    // Effects are updated before the countdown here, the reverse of the base's order, so they get
    // this step's update before any expiry.
    void Step(float dt) override {
        Watch(dt);
        vfxManager.Update(dt);
        CountDown(dt);
    }
};

const PassiveTriggers<HpDropAttackBuffEventTrigger, HpDropUsePotionEventTrigger, HpDropMultipleAttackBuffEventTrigger,
                      HpDropAllInEventTrigger, HpDropBuffByPetStatsEventTrigger, HpDropHpBuffEventTrigger,
                      HpDropImmuneBuffEventTrigger>
    triggers;

}
}
