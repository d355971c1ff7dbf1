// Ember the fox, Soot the cat and Pebble the turtle.
#include "engine/core/log.h"
#include "game/app/timers.h"
#include "game/battle/battle_utils.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

// A dash that ends where its first Damage frame connects.
template <class Info>
class DashStrike : public SkillWith<DefaultMeleeSkill, Info> {
public:
    using SkillWith<DefaultMeleeSkill, Info>::SkillWith;

    // Keeps the first Damage frame but still passes them all on, so the base skill plays it as
    // usual and Connects can tell its projectiles from those of later frames.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->Type() == EventType::Damage && !eventFrame) eventFrame = ef;
        DefaultSkill::AddEventFrame(ef);
    }

protected:
    // True once in a cast.
    bool Connects(const Ref<Projectile>& projectile) {
        // The order matters: Once uses up hasHit, so it may be asked only when the frame is the
        // right one.
        return SkillUtils::GetEventFrameOfProjectile(projectile) == eventFrame && Once(hasHit);
    }

    Ref<EventFrame> eventFrame;
    bool hasHit = false;
};

// ---- The fox

struct FireDashInfo {
    RECORD(FireDashInfo)
    FIELD(std::string, recoveryAnimationName);
    FIELD(float, playRecoveryAnimationAt) = 0;
    // Skill time to go on from after a hit: with 0.5 here, a dash that connects at 0.2 leaves out
    // the 0.3 between.
    FIELD(float, whenDashHitFastforwardTo) = 0;
};

class Monster75003Skill2 : public DashStrike<FireDashInfo> {
public:
    using Extras = FireDashInfo;
    using DashStrike::DashStrike;

    void OnCast(const Ref<Character>& caster) override {
        DashStrike::OnCast(caster);
        eyesTrail = ModelOf(EntityOf(caster))->Find("EyesTrail");
        Log("eye trail {}", eyesTrail ? eyesTrail->name : "");
        if (eyesTrail) eyesTrail->SetActive(false);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        DashStrike::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
        if (Connects(projectile)) SkipToDamagePhase();
    }

private:
    void SkipToDamagePhase() {
        character->StopDash();
        AdjustElapsedTo(info.whenDashHitFastforwardTo);
    }

    void OnUpdate(float dt) override {
        DashStrike::OnUpdate(dt);
        // The time is tested first, so that Once is not used up too early. A hit that moves
        // Elapsed past this point brings the recovery on sooner.
        if (Elapsed() < info.playRecoveryAnimationAt || !Once(isRecoveryAnimationPlayed)) return;
        character->PlayAnimation(info.recoveryAnimationName);
        character->QueueAnimation("Idle");
    }

    void OnEnd() override {
        // The exchange forgets the trail as it takes it, so it is shown again once; a model
        // without one is passed over.
        if (auto hidden = std::exchange(eyesTrail, nullptr)) hidden->SetActive(true);
    }

    Ref<GameObject> eyesTrail;
    bool isRecoveryAnimationPlayed = false;
};

// ---- The cat

class Monster75004Skill1 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

private:
    bool ShouldPlayBeHitVfx(const Ref<EventFrame>&, const Ref<Projectile>&) override { return false; }
};

struct PounceInfo {
    RECORD(PounceInfo)
    FIELD(std::string, dmgAnimName);
    FIELD(float, dmgDuration) = 0;  // when the raking begins
};

// Lands on one of those it meets, and rakes; after a miss it rakes the air.
class Monster75004Skill2 : public DashStrike<PounceInfo> {
public:
    using Extras = PounceInfo;
    using DashStrike::DashStrike;

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        DashStrike::OnProjectileHitTargets(projectile, hitTargets);
        if (!Connects(projectile)) return;
        Log("OnProjectileHitTargets");
        // Without targets he stays where he is. Otherwise only x is taken over, and his own y and
        // z remain.
        Vector3 pos = character->Position();
        if (!hitTargets.empty()) {
            // The size is the upper end and must itself not be drawn: with 3 targets the index is
            // 0, 1 or 2.
            const int prey = BattleUtils::RandomRangeInteger(0, int(hitTargets.size()));
            pos.x = hitTargets[std::size_t(prey)]->Position().x;
        }
        SkipToDamagePhase(pos);
    }

private:
    // The dash stops first, or it could carry him on from the new place. After a hit this leaps
    // ahead to dmgDuration; after a miss that time has already come, and he stays where he is.
    void SkipToDamagePhase(Vector3 pos) {
        character->StopDash();
        character->SetPosition(pos);
        character->PlayAnimation(info.dmgAnimName);
        AdjustElapsedTo(info.dmgDuration);
    }

    void OnUpdate(float dt) override {
        DashStrike::OnUpdate(dt);
        // The miss. hasHit is the same flag that Connects uses up, so he lands once in a cast,
        // either on prey or here. Once comes second, or the first update would already spend it.
        if (Elapsed() >= info.dmgDuration && Once(hasHit)) SkipToDamagePhase(character->Position());
    }

    // The pounce itself shows no effect on those it hits; the other frames do.
    bool ShouldPlayBeHitVfx(const Ref<EventFrame>& ef, const Ref<Projectile>&) override { return ef != eventFrame; }
};

// ---- The turtle

struct ShellSlamInfo {
    RECORD(ShellSlamInfo)
    FIELD(std::string, recoveryAnimationName);
    FIELD(float, playRecoveryAnimationAt) = 0;
};

class Monster75007Skill2 : public SkillWith<DefaultMeleeSkill, ShellSlamInfo> {
public:
    using SkillWith::SkillWith;

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        // The lambda keeps a bare this, so the events must not outlive the skill; its own vector
        // holds them.
        timelineEvents.emplace_back(info.playRecoveryAnimationAt,
                                    [this] { character->QueueAnimation(info.recoveryAnimationName); });
    }

private:
    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        for (app::TimelineEvent& event : timelineEvents) event.OnElapsed(dt);
    }

    std::vector<app::TimelineEvent> timelineEvents;
};

}

static const SkillClasses<Monster75003Skill2, Monster75004Skill1, Monster75004Skill2, Monster75007Skill2> classes;

}
