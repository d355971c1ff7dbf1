// Small monsters that throw themselves at their prey: the cliff harrier, the wisp of frost, the puffball, the cracker.
#include "game/battle/damage/health_component.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/skills/actions/moves.h"
#include "game/battle/skills/core/melee_projectile.h"
#include "game/fighters/generic/melee_variants.h"
#include "game/fighters/generic/ramming_skills.h"
#include "game/fighters/generic/skill_parts.h"
#include <numbers>

namespace battle {

namespace {

// The harrier's dive never heads backwards. Its hitboxes end with it, and the climb waits for it.
class Monster3001Skill4 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

private:
    void OnMoveTowardDirection(const Ref<EventFrame>& ef, const Ref<actions::MoveTowardDirection>& move) override {
        frame = ef->Frame();
        duration = move->ChosenDuration();
        RestrictFlyDirectionToFacingDirection(*move);
        for (const Ref<Projectile>& projectile : LiveProjectiles())
            if (auto hitbox = Cast<MeleeProjectile>(projectile)) hitbox->AdjustTimeToLive(duration);
    }

    void RestrictFlyDirectionToFacingDirection(actions::MoveTowardDirection& move) const {
        const Vector3 down{0, -1, 0};
        Vector3 heading = move.Direction();
        bool isBackwards = heading.x * character->FacingDirection() < 0;
        if (isBackwards || Angle(heading, down) == 0) move.AdjustDirection(down);
    }

    void OnFlyUpward(const Ref<EventFrame>&, const Ref<actions::FlyUpward>& flyUpward) override {
        flyUpward->AdjustDelayFly(frame + duration);
    }

    float frame = 0, duration = 0;  // of the last dive
};

struct ChaseInfo {
    RECORD(ChaseInfo)
    FIELD(float, speed) = 3;
    FIELD(float, minAmplitude) = 0;
    FIELD(float, maxAmplitude) = 0;
    FIELD(float, minPeriod) = 0;
    FIELD(float, maxPeriod) = 0;
    FIELD(int, randomDensity) = 1;  // so many evenly spaced amplitudes and periods
};

// The wisp follows one enemy in a wavy line, for as long as he lives.
class Monster3005ChaseSkill : public SkillWith<DefaultMeleeSkill, ChaseInfo> {
public:
    using SkillWith::SkillWith;

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        CacheData();
        FindTarget();
    }

private:
    void CacheData() {
        amplitude = DrawBetween(info.minAmplitude, info.maxAmplitude);
        period = DrawBetween(info.minPeriod, info.maxPeriod);
    }

    float DrawBetween(float least, float most) const {
        return SkillUtils::RandomAmplitude((least + most) / 2, most - least, info.randomDensity);
    }

    void FindTarget() {
        constexpr float searchRadius = 777;
        target = SkillUtils::FindTarget(environment, character, searchRadius, AutoFindTargetMode::Random);
        targetEntity = EntityOf(target);
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        auto health = targetEntity ? targetEntity->GetComponent<HealthComponent>() : nullptr;
        if (health && health->IsAlive()) ProcessMove(dt);
    }

    void ProcessMove(float dt) {
        Vector3 heading = (target->Position() - character->Position()).Normalized();
        if (heading.x < 0) character->SetFacingDirectionToLeft();
        else character->SetFacingDirectionToRight();
        Vector3 step = heading * info.speed * dt;
        step.y -= heading.y * amplitude * (WaveAt(Elapsed()) - WaveAt(Elapsed() - dt));
        character->DisplaceBy(step);
    }

    float WaveAt(float time) const { return period != 0 ? std::sin(2 * std::numbers::pi_v<float> * time / period) : 0; }

    Ref<Character> target;
    Ref<Entity> targetEntity;
    float amplitude = 0, period = 0;
};

// The wisp's burst is its end, even if it meets nothing.
class Monster3005SuicideSkill : public SuicideMeleeSkill {
public:
    using SuicideMeleeSkill::SuicideMeleeSkill;

    void OnFinish(const Ref<Character>& caster) override {
        SuicideMeleeSkill::OnFinish(caster);
        Suicide();
    }
};

class Monster4004Skill2 : public FatalSkill {
public:
    using FatalSkill::FatalSkill;
};

struct FuseInfo {
    RECORD(FuseInfo)
    FIELD(float, suicideTime) = 0;  // 0: it has no fuse, and can be struck to the last
};

// Once the cracker's fuse has burnt down, nothing can harm it, and it leaves no body.
class Monster4201Skill1 : public SkillWith<FatalSkill, FuseInfo> {
public:
    using SkillWith::SkillWith;

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        explodeDelay = info.suicideTime;
    }

    DamageSource GetDamageSource() const override { return DamageSource::Skill; }

private:
    void OnUpdate(float dt) override {
        constexpr float barShownAbove = 5;
        SkillWith::OnUpdate(dt);
        if (explodeDelay <= 0) return;
        explodeDelay -= dt;
        if (explodeDelay <= 0) Arm();
        else if (explodeDelay > barShownAbove) ShowHealthBar(true);
    }

    void Arm() {
        CleanVfxs();
        auto health = entity->GetComponent<HealthComponent>();
        health->SetBeatable(false);
        health->deathDuration = 0;
        ShowHealthBar(false);
    }

    void ShowHealthBar(bool on) const {
        if (auto hud = entity->GetComponent<HUDMediatorComponent>()) hud->SetDisplayHp(on);
    }

    float explodeDelay = 0;
};

}

static const SkillClasses<Monster3001Skill4, Monster3005ChaseSkill, Monster3005SuicideSkill, Monster4004Skill2,
                          Monster4201Skill1>
    classes;

}
