// Orin's stars, which wander round the place where he lets them go.
#include "engine/core/random.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/core/melee_projectile.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

ENUM(LaunchingDirection, Random = 0, Palm)

struct TetheredStarsInfo {
    RECORD(TetheredStarsInfo)
    FIELD(float, circleRadius) = 0;  // how far a new course may stray
    FIELD(float, turnChance) = 0;    // in each step
    // Divides the steering after the clamp, so a heavier star bends its course more slowly. It
    // must not be 0.
    FIELD(float, mass) = 1;
    FIELD(Vector2, rectSize);
    FIELD(float, maxSpeed) = 0;
    FIELD(float, maxSteeringForce) = 0;
    FIELD(int, projectileCount) = 0;  // for each frame that shoots
    FIELD(int, launchingIntervalInFrames) = 0;
    // Empty means Random; otherwise it must hold the name of a LaunchingDirection.
    FIELD(std::string, lauchingDirection);
    FIELD(float, initVelocityMagnitude) = 0;  // from the palm only
    FIELD(float, openAngleInDegree) = 0;      // from the palm only
    FIELD(Vector3, scaleFrom);
    FIELD(Vector3, scaleTo);
    FIELD(float, scaleDuration) = 0;

    LaunchingDirection ShowLaunchingDirection() const {
        return lauchingDirection.empty() ? LaunchingDirection::Random : ToEnum<LaunchingDirection>(lauchingDirection);
    }
};

// Steers one star: a wander force gives the wished heading, and each update bends the velocity a
// little towards it. Every star needs its own object, since place, velocity and force are kept
// here between updates.
class TetherWandering : public Projectile::Trajectory {
public:
    enum class InitVelocity { Random, Left, Right };

    TetherWandering(Ref<GameObject> model, InitVelocity initVelocityMode, TetheredStarsInfo info)
        : model(std::move(model)), initVelocityMode(initVelocityMode), info(std::move(info)) {}

    // The passed position counts only in the first update; later ones add the velocity to
    // previousPos. Say maxSpeed is 4, maxSteeringForce 0.5, mass 1, the velocity (4, 0) and the
    // wished heading straight up: the difference (-4, 4) is cut to about (-0.35, 0.35), so the new
    // velocity is about (3.65, 0.35).
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override {
        if (Once(hasSetOut)) SetOut(currentPosition);
        const Vector2 desired = GetWanderForce(projectile->Position()).Normalized() * info.maxSpeed;
        const Vector3 steering = ClampLength(desired - velocity, info.maxSteeringForce) / info.mass;
        velocity = ClampLength(velocity + Vector2(steering), info.maxSpeed);
        previousPos += velocity * dt;
        projectile->SetPosition(previousPos);
        if (!projectile->IsDestroyed()) model->SetEulerAngles({0, 0, AngleOf(velocity)});
    }

private:
    // The velocity must be drawn before the wander force, which is laid out around the direction
    // of flight.
    void SetOut(Vector2 from) {
        rectCenter = from;
        previousPos = from;
        velocity = DrawFirstVelocity();
        wanderForce = GetRandomWanderForce();
    }

    // Random uses neither initVelocityMagnitude nor openAngleInDegree. From the palm, Left turns
    // the drawn direction right round: an open angle of 60 gives headings from -30 to 30 on the
    // right and from 150 to 210 on the left.
    Vector2 DrawFirstVelocity() const {
        if (initVelocityMode == InitVelocity::Random) return BattleUtils::OnUnitSphere();
        const float angle = BattleUtils::RandomRange(-info.openAngleInDegree / 2, info.openAngleInDegree / 2);
        const float side = initVelocityMode == InitVelocity::Left ? -1 : 1;
        return DirectionAt(angle) * (side * info.initVelocityMagnitude);
    }

    // The circle stands across the flight, so only its height shows in the flat world.
    Vector2 GetRandomWanderForce() const {
        const Vector2 point = BattleUtils::InsideUnitCircle() * info.circleRadius;
        const Vector2 ahead = velocity.Normalized();
        // Flight straight up or down takes the point's x as its sideways shift; a star at rest has
        // no heading and takes the whole point.
        if (ahead.x == 0) return ahead + Vector2{point.x, ahead.y == 0 ? point.y : 0};
        // A perpendicular to the flight, flipped so that it points upwards: for ahead (-0.6, 0.8)
        // the turned vector (-0.8, -0.6) becomes (0.8, 0.6).
        const Vector2 up = Vector2{-ahead.y, ahead.x} * std::copysign(1.0f, ahead.x);
        return ahead + up * point.y;
    }

    // Outside the rectangle the force is set anew in each update, partly along the flight and
    // partly back to an anchor, so the star curves home. After its return the last force stays in
    // use until a random turn replaces it.
    Vector2 GetWanderForce(Vector2 position) {
        if (IsOutsideRect(previousPos)) wanderForce = velocity.Normalized() + (DrawAnchor() - position).Normalized();
        else if (gameRandom.Value() < info.turnChance) wanderForce = GetRandomWanderForce();
        return wanderForce;
    }

    // A rectangle 9 wide puts the anchors at -3, 0 and 3 from its centre. Its edges are at 4.5, so
    // each pull leads inside.
    Vector2 DrawAnchor() const {
        constexpr float sides[] = {0, 1, -1};
        return rectCenter + Vector2{sides[BattleUtils::RandomRangeInteger(0, 3)] * info.rectSize.x / 3, 0};
    }

    bool IsOutsideRect(Vector2 position) const {
        const Vector2 away = position - rectCenter;
        return std::abs(away.x) > info.rectSize.x / 2 || std::abs(away.y) > info.rectSize.y / 2;
    }

    Ref<GameObject> model;
    InitVelocity initVelocityMode;
    TetheredStarsInfo info;
    bool hasSetOut = false;
    Vector2 rectCenter, previousPos, velocity, wanderForce;
};

// Each frame that shoots becomes a series of stars, and the n-th series brings the skill's n-th effect. Hitboxes belong
// to an inner skill, bring the third effect, and come twice: both skills fire their frames.
class Character3Skill7 : public DefaultRangerSkill {
public:
    using Extras = TetheredStarsInfo;

    explicit Character3Skill7(const Dependencies& dependencies)
        : DefaultRangerSkill(dependencies), info(skillConfig->Extras<Extras>()), dms(Make<MeleeSkill>(dependencies)) {}

    // Triggers are told apart by their order alone: all are counted, and the one at meleeIndex
    // goes to the inner skill.
    void AddEventTrigger(const Ref<EventTrigger>& trigger) override {
        if (eventTriggerCount++ == meleeIndex) dms->AddEventTrigger(trigger);
        else DefaultRangerSkill::AddEventTrigger(trigger);
    }

    // A ranged damage frame is just a pattern: its copies are added in its place. Melee frames go
    // to both skills, the rest to the outer one.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->damage && !IsMelee(*ef)) return AddSeriesOf(ef);
        DefaultRangerSkill::AddEventFrame(ef);
        if (IsMelee(*ef)) dms->AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        caster->QueueAnimation("Idle");
        dms->OnCast(caster);
    }

    void Update(float dt) override {
        Skill::Update(dt);
        dms->Update(dt);
        for (ScaleOverTime& growth : sots) Grow(growth, dt);
    }

    Projectiles LaunchProjectiles(const Ref<EventFrame>& ef) override {
        return IsMelee(*ef) ? dms->LaunchProjectiles(ef) : DefaultRangerSkill::LaunchProjectiles(ef);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        if (Cast<MeleeProjectile>(projectile)) dms->OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
        else DefaultRangerSkill::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
    }

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        if (Cast<MeleeProjectile>(projectile)) dms->OnProjectileHitTargets(projectile, hitTargets);
        else DefaultRangerSkill::OnProjectileHitTargets(projectile, hitTargets);
    }

    void Interrupt() override {
        DefaultRangerSkill::Interrupt();
        dms->Interrupt();
    }

    void OnFinish(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnFinish(caster);
        dms->Finish(caster);
    }

protected:
    bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() override { return false; }

    void OnProjectileCreated(const Ref<Projectile>& star, const Ref<Entity>& entity) override {
        const Ref<GameObject>& model = ModelOf(entity);
        star->SetTrajectory(Make<TetherWandering>(model, FirstWayOf(star), info));
        if (auto core = model->Find("plasma (1)")) {
            core->SetLocalScale(info.scaleFrom);
            sots.push_back({star, core});
        }
    }

    // The search works because AddSeriesOf stores the very copies it schedules. A star from the
    // second pattern keeps modifier 1; a frame found in no series is logged and its hit left as it
    // is.
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        for (int series = int(extraFrames.size()) - 1; series >= 0; --series)
            if (std::ranges::count(extraFrames[std::size_t(series)], ef)) return hit->KeepModifierAt(series);
        Log("index not found");
    }

private:
    static constexpr int meleeIndex = 2;

    class MeleeSkill : public DefaultMeleeSkill {
    public:
        using DefaultMeleeSkill::DefaultMeleeSkill;

    protected:
        void PostModifierInfoAddition(const Ref<EventFrame>&, const Ref<DamageInfo>& hit) override {
            hit->KeepModifierAt(meleeIndex);
        }
    };

    struct ScaleOverTime {
        Ref<Projectile> star;
        Ref<GameObject> core;
        float elapsed = 0;
    };

    static bool IsMelee(const EventFrame& ef) {
        return ef.damage && ef.damage->projectileType == ProjectileType::Melee;
    }

    // With projectileCount 3 and launchingIntervalInFrames 4 the copies start 0, 4 and 8 frames
    // after the pattern. The series is added even if the count is 0, so later series keep their
    // numbers.
    void AddSeriesOf(const Ref<EventFrame>& pattern) {
        auto& series = extraFrames.emplace_back();
        for (int i = 0; i < info.projectileCount; ++i) {
            Ref<EventFrame> copy = EventFrame::CloneFromOtherDamageWithRangerProjectile(pattern);
            copy->SetFrame(pattern->Frame() + SecondsOf(i * info.launchingIntervalInFrames));
            // Called on the base class by name: this class's own override would take the copy for
            // another pattern and multiply it without end.
            DefaultRangerSkill::AddEventFrame(copy);
            series.push_back(copy);
        }
    }

    TetherWandering::InitVelocity FirstWayOf(const Ref<Projectile>& star) const {
        using Way = TetherWandering::InitVelocity;
        if (info.ShowLaunchingDirection() != LaunchingDirection::Palm) return Way::Random;
        return SkillUtils::GetEventFrameOfProjectile(star)->damage->GetSpawnPosition().x < 0 ? Way::Left : Way::Right;
    }

    // The test comes before the addition, so the step that crosses the duration still sets a
    // scale: with 0.5 and steps of 0.2 it runs at 0.2, 0.4 and 0.6, then stops.
    void Grow(ScaleOverTime& growth, float dt) const {
        if (growth.elapsed > info.scaleDuration || growth.star->IsDestroyed()) return;
        growth.elapsed += dt;
        growth.core->SetLocalScale(Lerp(info.scaleFrom, info.scaleTo, ShareOf(growth.elapsed, info.scaleDuration)));
    }

    const TetheredStarsInfo info;
    const Ref<MeleeSkill> dms;
    int eventTriggerCount = 0;
    std::vector<std::vector<Ref<EventFrame>>> extraFrames;
    std::vector<ScaleOverTime> sots;
};

static const SkillClasses<Character3Skill7> classes;

}
