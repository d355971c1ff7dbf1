// What seeks its target at the vermilion court: the Empress's binding threads, and her Seal bearer's stamp.
#include "engine/core/lists.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/world/entity_world.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

// Two skills that aim at an enemy when they launch. The first turns each Damage frame into a
// series of chasers; on creation a projectile gets the nearest target, a launch angle that avoids
// the straight line to it, and a trajectory that steers it there and can record its path. OnUpdate
// watches for the bond that a chaser casts on its target, then finishes that chaser and, the first
// time, plays the bone effects. The hit callbacks must set currentProjectile before calling the
// base class, because the path and cookie queries answer from it. The second skill aims one shot
// during the cast.
constexpr float aimWithoutTarget = 5;  // so far ahead

// Positive degrees turn counter-clockwise: (1, 0, 0) turned by 90 becomes (0, 1, 0).
Vector3 Turned(Vector3 direction, float degrees) { return Quaternion::AngleAxis(degrees, {0, 0, 1}) * direction; }

// ---- Threads

ENUM(ChaseMode, SingleCurve = 0, Free)

// Angles are degrees, for a launch to the right.
struct ChaserInfo {
    RECORD(ChaserInfo)
    FIELD(int, launchingIntervalInFrames) = 0;
    // For each Damage frame of the skill, not for the skill as a whole.
    FIELD(int, projectileCount) = 0;
    FIELD(float, speed) = 0;
    FIELD(float, maxSteeringForce) = 0;  // in a step, before the mass
    FIELD(float, mass) = 1;
    FIELD(float, angleThreshold) = 0;  // the most that it wants to turn in a step
    FIELD(float, angularSpeed) = 0;    // not read
    FIELD(float, initAngle) = 0;       // the middle of the opening through which they leave
    FIELD(float, openAngle) = 0;       // the width of that opening
    FIELD(float, minAngle) = 0;        // the width of the band about the line to the target, which they avoid
    FIELD(ChaseMode, chaseMode) = ChaseMode::SingleCurve;
    FIELD(float, seekMinDistance) = 0;
    FIELD(bool, isRecordPath) = false;
    FIELD(float, pathInterval) = 0;
    FIELD(bool, isAutoClearBloodOnFinish) = true;
};

// Remembers where its projectile has been.
class BloodLink : public Projectile::Trajectory {
public:
    BloodLink(bool isRecordPath, float interval) : isRecordPath(isRecordPath), interval(interval) {}

    // The first position is stored at once and later ones as the interval runs out. With an
    // interval of 0.1 and steps of 0.04, nodes are stored after steps 1 and 3. The path stays
    // empty when recording is off.
    void Update(float dt, const Ref<Projectile>& projectile, Vector3) override {
        if (!isRecordPath) return;
        elapsedFromLastNode += dt;
        bool isDue = elapsedFromLastNode >= interval;
        if (isDue || path.empty()) path.push_back(projectile->Position());
        if (isDue) elapsedFromLastNode = 0;
    }

    const std::vector<Vector3>& GetPath() const { return path; }

private:
    bool isRecordPath;
    float interval, elapsedFromLastNode = 0;
    std::vector<Vector3> path;
};

struct ChaserLaunch {
    float facing = 1;
    float angle = 0;
    // Left above the line to the target, or without one. It decides which way a single curve
    // bends.
    bool isHigh = true;
};

// Angles aren't mirrored here, so callers multiply them by facing: 30 with facing 1 points up and
// right, -30 with facing -1 points up and left.
Vector3 GetProjectileDirection(float angle, float facing) { return Turned({facing, 0, 0}, angle); }

// Curves onto its target, or without one onto a point before the caster.
class BloodLinkChaser : public BloodLink {
public:
    // A high launch bends down towards the target and a low one bends up: to the right that is
    // clockwise for high, to the left counter-clockwise. The point ahead of the caster is a
    // fallback, which FollowTarget replaces at once if the target can be located.
    BloodLinkChaser(const ChaserInfo& info, ChaserLaunch launch, Ref<CachingComponent> target, Vector3 casterPosition,
                    Ref<GameObject> model)
        : BloodLink(info.isRecordPath, info.pathInterval),
          info(info),
          target(std::move(target)),
          model(std::move(model)),
          turn(launch.isHigh ? -launch.facing : launch.facing),
          lastTargetPosition(casterPosition + Vector3(aimWithoutTarget * launch.facing, 0, 0)),
          curVelocity(GetProjectileDirection(launch.angle, launch.facing) * info.speed) {
        FollowTarget();
    }

    void Update(float dt, const Ref<Projectile>& projectile, Vector3 position) override {
        FollowTarget();
        // Takes the chaser's own depth, so the steering stays within the plane.
        lastTargetPosition.z = position.z;
        UpdateVelocity((lastTargetPosition - position).Normalized() * info.speed);
        projectile->SetPosition(position + curVelocity * dt);
        if (model && model->Get<ParticleRotation>()) model->SetUp(curVelocity.Normalized());
        // Comes after the move, so that the path records the new position.
        BloodLink::Update(dt, projectile, position);
    }

private:
    static constexpr float ANGLE_THRESHOLD = 1;

    void FollowTarget() {
        // Once the target can no longer be located, its last known position stays and the chaser
        // flies on towards that.
        if (target && target->cache) lastTargetPosition = target->GetBodyPosition();
    }

    // Steers by a limited change of velocity. On a single curve it turns one way only: if turn is
    // -1, a target 20 degrees clockwise gives 20 and is followed, while one 20 degrees the other
    // way gives -20 and the chaser flies straight on.
    void UpdateVelocity(Vector3 wanted) {
        float angle = Angle(curVelocity, wanted);
        // The sign of the cross product: 1 when the wanted direction lies counter-clockwise of the
        // current one.
        float side = curVelocity.x * wanted.y - curVelocity.y * wanted.x >= 0 ? 1 : -1;
        bool mayTurn = info.chaseMode == ChaseMode::Free || angle * side * turn > ANGLE_THRESHOLD;
        if (!mayTurn || wanted.Length() < info.seekMinDistance) return;
        // Pulls the wanted direction back to the threshold: 50 degrees off with a threshold of 10
        // is turned back by 40 and ends 10 from the current course.
        if (angle > info.angleThreshold) wanted = Turned(wanted, side * (info.angleThreshold - angle));
        // The clamp comes before the division, so a mass of 2 halves even the strongest push.
        Vector3 change = ClampLength(wanted - curVelocity, info.maxSteeringForce) / info.mass;
        curVelocity = ClampLength(curVelocity + change, info.speed);
    }

    const ChaserInfo info;
    Ref<CachingComponent> target;
    Ref<GameObject> model;
    float turn;  // the way of its single curve: 1 counter-clockwise, -1 clockwise
    Vector3 lastTargetPosition, curVelocity;
};

// Each Damage frame sends a series of chasers, to the side on which it starts. Their hits are to bring a BloodBond;
// with the first bond come the marked effects on her bones.
class Monster2000001Skill8 : public SkillWith<DefaultRangerSkill, ChaserInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        auto prefab = eventFrame->vfxFollowBone ? eventFrame->vfxFollowBone->prefab : nullptr;
        // The pattern itself is not scheduled; its clones take its place, the first at the same
        // time.
        if (eventFrame->Type() == EventType::Damage) ScheduleChasers(eventFrame);
        else if (prefab && prefab->Get<VfxNotAutoSpawn>()) vfxBoneEventFrames.push_back(eventFrame);
        else SkillWith::AddEventFrame(eventFrame);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& targets) override {
        currentProjectile = projectile;
        SkillWith::OnProjectileHitTargetsForFirstTime(projectile, targets);
    }

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& targets) override {
        currentProjectile = projectile;
        SkillWith::OnProjectileHitTargets(projectile, targets);
        // Remembers everyone hit, once, so that OnFinish knows whose bonds to look for.
        for (const Ref<Character>& target : targets) AddOnce(triggeredCharacters, target);
    }

    void OnFinish(const Ref<Character>& caster) override {
        SkillWith::OnFinish(caster);
        if (info.isAutoClearBloodOnFinish)
            for (const Ref<Character>& target : triggeredCharacters)
                if (auto bond = BondOn(target)) target->RemoveModifier(bond);
        // Empties the list as it ends the effects, so a second call finds nothing to end.
        for (const Ref<LentEffect>& effect : std::exchange(boneEffects, {})) effect->End();
    }

private:
    struct Chase {
        Ref<Projectile> chaser;
        Ref<Character> target;
    };

    static Ref<BloodBondModifier> BondOn(const Ref<Character>& target) {
        return target ? Cast<BloodBondModifier>(target->FindModifier(ModifierType::BloodBond)) : nullptr;
    }

    void ScheduleChasers(const Ref<EventFrame>& pattern) {
        for (int i = 0; i < info.projectileCount; ++i) {
            auto chaser = EventFrame::CloneFromOtherDamageWithRangerProjectile(pattern);
            chaser->SetFrame(pattern->Frame() + SecondsOf(info.launchingIntervalInFrames) * float(i));
            // Must go to the base class. This class's own AddEventFrame would take the clone for
            // another Damage pattern and schedule chasers from it without end.
            SkillWith::AddEventFrame(chaser);
        }
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        constexpr float searchRadius = 99;
        SkillWith::OnProjectileCreated(projectile, entity);
        // Nearest to the projectile, not to the caster, so chasers that start apart may seek
        // different targets.
        auto nearest = SkillUtils::FindTarget(environment, character, projectile->Position(), searchRadius,
                                              AutoFindTargetMode::Nearest);
        Ref<CachingComponent> target;
        // The caster as the answer counts as no target: the chaser then flies for the point ahead
        // and is not watched for a bond.
        if (nearest != character) {
            projectilesAndCharacters.push_back({projectile, nearest});
            target = EntityOf(nearest)->GetComponent<CachingComponent>();
        }
        // The side on which the shot starts decides which way it launches; an x of 0 counts as
        // right.
        float facing = SkillUtils::GetEventFrameOfProjectile(projectile)->damage->GetSpawnPosition().x < 0 ? -1 : 1;
        auto launch =
            target ? LaunchPast(target->GetBodyPosition() - projectile->Position(), facing) : LaunchAnywhere(facing);
        projectile->SetTrajectory(Make<BloodLinkChaser>(info, launch, target, character->Position(), ModelOf(entity)));
    }

    ChaserLaunch LaunchAnywhere(float facing) const {
        // Anywhere in the opening: 30 with an opening of 60 gives 0 to 60 degrees, mirrored to the
        // left. The launch counts as high.
        return {facing, facing * info.initAngle + BattleUtils::RandomRange(-info.openAngle / 2, info.openAngle / 2)};
    }

    // Above or below the line to the target, each as likely as the opening has room there.
    ChaserLaunch LaunchPast(Vector3 toTarget, float facing) const {
        float upperEdge = facing * (info.initAngle + info.openAngle / 2);
        float lowerEdge = facing * (info.initAngle - info.openAngle / 2);
        Vector3 edge = GetProjectileDirection(upperEdge, facing);
        float angle = Angle(edge, toTarget);
        bool isAbove = toTarget.y > edge.y;
        // Room is measured in degrees inward from an edge of the opening. With initAngle 0,
        // openAngle 90, minAngle 20 and a target straight ahead, the upper edge is 45 off, which
        // leaves 35 above and 35 below: launches fall between 10 and 45 degrees on either side,
        // with even chances.
        float roomAbove = isAbove ? -angle : std::min(angle - info.minAngle / 2, info.openAngle);
        float roomBelow = isAbove ? std::min(info.openAngle + angle - info.minAngle / 2, info.openAngle)
                                  : info.openAngle - roomAbove - info.minAngle;
        if (roomAbove > 0 && (roomBelow <= 0 || BattleUtils::RandomHit(roomAbove / (roomAbove + roomBelow))))
            return {facing, upperEdge - facing * BattleUtils::RandomRange(0.0f, roomAbove), true};
        return {facing, lowerEdge + facing * BattleUtils::RandomRange(0.0f, roomBelow), false};
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        Projectiles triggeredProjectiles;
        std::erase_if(projectilesAndCharacters, [&](const Chase& chase) {
            auto bond = BondOn(chase.target);
            // Several chasers may seek the same target, so a bond counts for the one that cast it;
            // the others stay on the list.
            bool hasBound = bond && bond->IsCastByProjectile(chase.chaser);
            if (hasBound) triggeredProjectiles.push_back(chase.chaser);
            return hasBound;
        });
        // Once is asked last, so the flag isn't spent on an update without a bond.
        if (!triggeredProjectiles.empty() && Once(isBloodLinkTriggered)) SpawnBoneEffects();
        // Finished after the list has been gone through, so that whatever finishing sets off can't
        // disturb the erasing.
        for (const Ref<Projectile>& chaser : triggeredProjectiles)
            if (!chaser->IsDestroyed()) OnProjectileFinish(chaser);
    }

    void SpawnBoneEffects() {
        for (const Ref<EventFrame>& pattern : vfxBoneEventFrames) {
            auto effect = EventFrame::CloneFromOtherVfxFollowBone(pattern);
            effect->SetFrame(0);
            // Noted before the frame is handed on, because OnVfxFollowBonePlayed keeps hold of
            // effects from these frames alone.
            spawnedBoneFrames.push_back(effect);
            // The clone bears the same mark as its pattern, so this class's own AddEventFrame
            // would add it to the very list being walked instead of scheduling it.
            SkillWith::AddEventFrame(effect);
        }
    }

    void OnVfxFollowBonePlayed(const Ref<EventFrame>& ef, const std::vector<Ref<GameObject>>& played) override {
        SkillWith::OnVfxFollowBonePlayed(ef, played);
        if (std::ranges::count(spawnedBoneFrames, ef) == 0) return;
        for (const Ref<GameObject>& vfx : played) boneEffects.push_back(Make<LentEffect>(vfx));
    }

    std::vector<Vector3> GetProjectilePath() override {
        return Cast<BloodLink>(currentProjectile->GetTrajectory())->GetPath();
    }
    std::vector<Ref<Object>> GetProjectileCookies() override { return {currentProjectile}; }
    // Start positions are used as written, which lets OnProjectileCreated read the launch side
    // from the sign of x.
    bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() override { return false; }

    std::vector<Ref<EventFrame>> vfxBoneEventFrames, spawnedBoneFrames;
    std::vector<Ref<LentEffect>> boneEffects;
    std::vector<Chase> projectilesAndCharacters;
    Ref<Projectile> currentProjectile;  // whose hit is being resolved
    Characters triggeredCharacters;
    bool isBloodLinkTriggered = false;
};

// ---- The stamp

// Its last Damage frame flies, as fast as that frame's velocity is long in x, to where the nearest enemy's body was at
// the cast.
class Monster2000003RangerSkill : public DefaultRangerSkill {
public:
    using DefaultRangerSkill::DefaultRangerSkill;

    // Holds the Damage frame back until OnCast, since its velocity depends on where the enemy is
    // then. The last one wins.
    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        if (eventFrame->Type() == EventType::Damage) damageEventFrame = eventFrame;
        else DefaultRangerSkill::AddEventFrame(eventFrame);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        RangerDamage& shot = *damageEventFrame->rangerDamage;
        // Velocity x is read as the speed before the aimed velocity overwrites it. The frame is
        // scheduled after that, through the base class, as the override here would merely store it
        // again.
        shot.rangerProjectileVelocity =
            GenerateProjectileVelocity(shot.GetSpawnPosition(), shot.rangerProjectileVelocity.x);
        DefaultRangerSkill::AddEventFrame(damageEventFrame);
    }

private:
    // For a caster facing right, as the launch expects it.
    Vector2 GenerateProjectileVelocity(Vector2 startPos, float speed) const {
        constexpr float searchRadius = 999;
        auto nearest = SkillUtils::FindTarget(environment, character, searchRadius, AutoFindTargetMode::Nearest);
        Vector2 origin = Vector2(character->Position()) + startPos;
        // An enemy at (-3, 4) from the start with speed 10 gives (-6, 8); for a caster facing left
        // the x is then flipped to 6.
        Vector2 velocity = (Vector2(GetTargetBodyPosition(nearest)) - origin).Normalized() * speed;
        return {velocity.x * character->FacingDirection(), velocity.y};
    }

    Vector3 GetTargetBodyPosition(const Ref<Character>& target) const {
        return CharacterObjectCaching::Of(ModelOf(EntityOf(target)))->GetBodyPosition();
    }

    Ref<EventFrame> damageEventFrame;
};

}

static const SkillClasses<Monster2000001Skill8, Monster2000003RangerSkill> classes;

}
