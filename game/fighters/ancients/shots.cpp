// Festival Rocket, Carp Streamer and Paper Cranes.
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/terms/battle_mode.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

// ---- Each shot bursts where it ends, as the skill's melee frame

class Ancient7000Skill : public DefaultRangerSkill {
public:
    // The helper is built from the same dependencies and exists only to run the bursts.
    explicit Ancient7000Skill(const Dependencies& dependencies)
        : DefaultRangerSkill(dependencies), meleeSkill(Make<DefaultMeleeSkill>(dependencies)) {}

    // The melee damage frame is not queued. It is kept as the pattern that each burst is cloned
    // from, and a later one would replace it.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->damage && ef->damage->projectileType == ProjectileType::Melee) meleeEventFrame = ef;
        else DefaultSkill::AddEventFrame(ef);
    }

    // Cast, update and finish are handed on to the helper here, because nobody else would drive it
    // and its queued bursts would never run.
    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        meleeSkill->OnCast(caster);
    }

    void OnFinish(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnFinish(caster);
        meleeSkill->Finish(caster);
    }

protected:
    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        meleeSkill->Update(dt);
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override {
        DefaultRangerSkill::OnProjectileFinishEvent(projectile);
        SpawnMelee(*projectile);
    }

private:
    // Needs the melee frame to have been added already. Each burst is a clone, so shots that end
    // close together don't overwrite each other's position.
    void SpawnMelee(const Projectile& shot) {
        auto burst = EventFrame::CloneFromOtherDamageWithMeleeProjectile(meleeEventFrame);
        // Moves the burst half its width onward in the direction of flight. With a width of 4, a
        // shot flying left is shifted by -2 and one flying right by +2.
        const Vector2 ahead{std::copysign(burst->damage->meleeDimension.x / 2, shot.Velocity().x), 0};
        burst->SetFrame(0);
        burst->damage->SetWorldPosition(Vector2(shot.Position()) + ahead);
        meleeSkill->AddEventFrame(burst);
    }

    const Ref<DefaultMeleeSkill> meleeSkill;  // the caster doesn't know of it
    Ref<EventFrame> meleeEventFrame;
};

// ---- A volley whose shots weave, by turns upward and downward first

struct WeavingVolleyInfo {
    RECORD(WeavingVolleyInfo)
    FIELD(float, minAmplitude) = 0;
    FIELD(float, maxAmplitude) = 0;
    FIELD(float, minPeriod) = 0;
    FIELD(float, maxPeriod) = 0;
    FIELD(int, randomDensity) = 1;
    FIELD(float, projectileCount) = 0;
    FIELD(float, interval) = 0;
};

// Keeps the sideways course it is given and replaces the height with a sine wave around the height
// of the first update.
class CurveTrajectory : public Projectile::Trajectory {
public:
    CurveTrajectory(float amplitude, float period) : amplitude(amplitude), period(period) {}
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 place) override {
        if (!height) height = place.y;
        elapsed += dt;
        // One full wave takes one period. With amplitude 2 and period 1, the shot is 2 above its
        // starting height after 0.25 seconds and 2 below it after 0.75. A negative amplitude
        // swings downward first.
        projectile->SetPosition({place.x, *height + std::sin(elapsed * 6.2831855f / period) * amplitude, place.z});
    }

private:
    float amplitude, period, elapsed = 0;
    std::optional<float> height;
};

class Ancient7009Skill : public SkillWith<DefaultRangerSkill, WeavingVolleyInfo> {
public:
    using SkillWith::SkillWith;

    // Turns one damage frame into a volley of clones. Frame 10 with a count of 3 and an interval
    // of 4 fires at 10, 14 and 18. The original is not queued itself, so a count of zero fires
    // nothing. The count is a float, and a fraction adds a shot: 2.5 gives three.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (!ef->damage) return DefaultSkill::AddEventFrame(ef);
        for (int i = 0; float(i) < info.projectileCount; ++i) {
            auto shot = EventFrame::CloneFromOtherDamageWithRangerProjectile(ef);
            shot->SetFrame(ef->Frame() + info.interval * float(i));
            DefaultSkill::AddEventFrame(shot);
        }
    }

protected:
    // Amplitude and period are drawn anew for each shot, and the sign flips after each, so
    // neighbours in the volley start in opposite directions.
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        const float amplitude = Draw(info.minAmplitude, info.maxAmplitude);
        const float period = Draw(info.minPeriod, info.maxPeriod);
        projectile->SetTrajectory(Make<CurveTrajectory>(amplitude * directionFactor, period));
        directionFactor = -directionFactor;
    }

private:
    // Converts the two bounds to the centre and full width that RandomAmplitude is given: 1 and 3
    // become centre 2 and width 2.
    float Draw(float least, float most) const {
        return SkillUtils::RandomAmplitude((least + most) / 2, most - least, info.randomDensity);
    }

    float directionFactor = 1;
};

// ---- Shots that steer toward the enemy who was nearest as they appeared

struct SeekingInfo {
    RECORD(SeekingInfo)
    FIELD(float, speed) = 0;
    FIELD(float, maxSteeringForce) = 0;  // in a step
    FIELD(float, mass) = 1;
    FIELD(float, angleThreshold) = 0;  // degrees in a step
};

// Its steering adds to the shot's own flight.
class Seeker : public Projectile::Trajectory {
public:
    // The last initialiser reads this->target because the parameter has been moved from by then.
    // It relies on target being declared before lastTargetPosition.
    Seeker(Ref<Character> target, Ref<HealthComponent> targetHealth, const SeekingInfo& info,
           Ref<ParticleRotation> rotation)
        : target(std::move(target)),
          targetHealth(std::move(targetHealth)),
          info(info),
          rotation(std::move(rotation)),
          lastTargetPosition(this->target->TorsoPosition()) {}

    // While the target is there its torso is followed. Afterwards the shot keeps steering toward
    // the last place it was seen. If there is a rotation part, its up direction is laid along the
    // steering velocity.
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 place) override {
        if (IsTargetThere()) lastTargetPosition = target->TorsoPosition();
        UpdateVelocity((lastTargetPosition - Vector2(place)).Normalized() * info.speed);
        projectile->SetPosition(place + curVelocity * dt);
        if (rotation) rotation->gameObject->SetUp(curVelocity);
    }

private:
    // The model of a fallen monster goes on to serve another.
    bool IsTargetThere() const { return targetHealth && targetHealth->IsAlive() && target->SceneObject(); }

    static Vector2 NoLongerThan(Vector2 vector, float most) {
        return vector.Length() > most ? vector.Normalized() * most : vector;
    }

    void UpdateVelocity(Vector2 wanted) {
        // The remainder brings the difference into -180 to 180, so the shot turns the short way:
        // from 10 to 350 degrees is -20, not 340. A shot without velocity has no heading yet, so
        // its turn counts as 0 and the angle limit doesn't apply.
        const float turn =
            curVelocity == Vector2() ? 0 : std::remainder(AngleOf(wanted) - AngleOf(curVelocity), 360.0f);
        // Too sharp a turn is cut to the threshold and the wanted speed is kept. With a heading of
        // 0, a wanted 90 and a threshold of 10, it aims at 10 degrees.
        if (std::abs(turn) > info.angleThreshold)
            wanted = DirectionAt(AngleOf(curVelocity) + std::copysign(info.angleThreshold, turn)) * wanted.Length();
        // The force is limited before it is divided by the mass: a limit of 6 and a mass of 2
        // allow a change of at most 3 in one update. The sum is then capped at the set speed.
        const Vector2 steer = NoLongerThan(wanted - curVelocity, info.maxSteeringForce) / info.mass;
        curVelocity = NoLongerThan(curVelocity + steer, info.speed);
    }

    Ref<Character> target;
    Ref<HealthComponent> targetHealth;
    SeekingInfo info;
    Ref<ParticleRotation> rotation;
    Vector2 lastTargetPosition, curVelocity;
};

class Ancient7012Skill : public SkillWith<DefaultRangerSkill, SeekingInfo> {
public:
    using SkillWith::SkillWith;

protected:
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        constexpr float anywhere = 150;
        auto target = SkillUtils::FindTarget(environment, character, projectile->Position(), anywhere,
                                             AutoFindTargetMode::Nearest);
        // When the search yields the caster himself there is nobody to chase, and the shot keeps
        // its ordinary flight.
        if (target == character) return;
        auto health = EntityOf(target)->GetComponent<HealthComponent>();
        projectile->SetTrajectory(Make<Seeker>(target, health, info, ModelOf(entity)->GetBelow<ParticleRotation>()));
    }

    // Only in the Arena does the hit carry the instant death info, with its health threshold taken
    // from the item's level.
    void PostModifierInfoAddition(const Ref<EventFrame>&, const Ref<DamageInfo>& hit) override {
        if (SkillUtils::IsBattleOf(BattleMode::Arena))
            hit->Add(InstantDeathModifierInfo{1, skillData.GetExtraStat(config::SkillExtraStatType::hpThreshold)});
    }
};

static const SkillClasses<Ancient7000Skill, Ancient7009Skill, Ancient7012Skill> classes;

}
