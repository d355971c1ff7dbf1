// The shard singer and Glint, the glass owl.
#include "game/battle/battle_utils.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/projectiles/shots.h"
#include "game/fighters/heroes/volley.h"

namespace battle {

// A shard is drawn with its point below.
static void PointAlong(const Ref<GameObject>& shard, Vector2 velocity) {
    // Turns the shard's upper end away from the velocity, so that its lower end leads. A shard
    // flying straight down needs no turn.
    shard->SetRotation(Quaternion::FromTo({0, 1, 0}, Vector3(-velocity.x, -velocity.y, 0)));
}

// ---- Shards that hover and watch their target, then fly. Only the first three of a cast do.

struct HoveringShardsInfo {
    RECORD(HoveringShardsInfo)
    FIELD(float, floatingDuration1) = 0;
    FIELD(float, floatingDuration2) = 0;
    FIELD(float, floatingDuration3) = 0;
};

// Each new shard gets a trajectory that holds it in place and a tracker that aims it. Every update
// writes a fresh velocity into the trajectory until the hovering time is over; the last one
// written then carries the shard in a straight line.
class Monster75001Skill1 : public SkillWith<DefaultRangerSkill, HoveringShardsInfo> {
public:
    using SkillWith::SkillWith;

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        defaultTargetPosition = PointAhead();
    }

protected:
    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        // Runs after the base's update, because a shard created in there adds to trackers, which
        // must not grow while this loop walks through it.
        for (Tracker& tracker : trackers) Track(tracker, dt);
    }

    Vector3 OverrideProjectilePositionForRangerProjectileTowardTarget(const Ref<EventFrame>& ef, Vector3) override {
        // The frame's spawn position is a plain offset from the caster: at x 10 with an offset of
        // 2 the shard appears at 12, whichever way he faces.
        return character->Position() + Vector3(ef->damage->GetSpawnPosition());
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        // Read before the tracker is added, so the first shard has order 0 and takes
        // floatingDuration1.
        const float duration = FloatingDuration(trackers.size());
        auto trajectory = Make<DelayedTrajectory>(duration, projectile->Position());
        projectile->SetTrajectory(trajectory);
        trackers.push_back({.projectile = projectile,
                            .go = ModelOf(entity),
                            .delayedTrajectory = trajectory,
                            .nearestTarget = FindNearestTarget(),
                            .projectilePos = projectile->Position(),
                            .speed = SkillUtils::GetEventFrameOfProjectile(projectile)->rangerDamage->speed,
                            .duration = duration});
    }

private:
    class DelayedTrajectory : public Projectile::Trajectory {
    public:
        DelayedTrajectory(float delayDuration, Vector3 startPosition)
            : delayDuration(delayDuration), previousPosition(startPosition) {}

        void Update(float dt, const Ref<Projectile>& projectile, Vector3) override {
            elapsed += dt;
            // Moves by the full dt in the very step that reaches the delay: with a delay of 0.5
            // and steps of 0.2, the shard first moves in the third step.
            if (elapsed >= delayDuration) previousPosition = Vector2(previousPosition) + velocity * dt;
            projectile->SetPosition(previousPosition);
        }

        Vector2 velocity;

    private:
        float delayDuration, elapsed = 0;
        Vector3 previousPosition;
    };

    struct Tracker {
        Ref<Projectile> projectile;
        Ref<GameObject> go;
        Ref<DelayedTrajectory> delayedTrajectory;
        Ref<Character> nearestTarget;
        // Where the shard was made. It hovers there for as long as it is aimed, so this stays the
        // right point to aim from.
        Vector3 projectilePos;
        float speed, duration, elapsed = 0;
    };

    float FloatingDuration(std::size_t order) const {
        const std::array durations{info.floatingDuration1, info.floatingDuration2, info.floatingDuration3};
        return order < durations.size() ? durations[order] : 0;
    }

    // The object of a shard that has burst may already serve another.
    void Track(Tracker& tracker, float dt) const {
        // The time is tested before it is advanced, so the update that crosses the duration still
        // aims once more.
        if (tracker.elapsed >= tracker.duration || tracker.projectile->IsDestroyed()) return;
        tracker.elapsed += dt;
        // The target is the one chosen when the shard was made and is not sought again. Without
        // one, the shard aims at the ground ahead of where the caster is now, not where he was at
        // the cast.
        const Vector3 aim = tracker.nearestTarget ? TargetBodypartPosition(tracker.nearestTarget)
                                                  : BattleUtils::ClampPositionToGround(Vector2(PointAhead()));
        const Vector2 velocity = Vector2(aim - tracker.projectilePos).Normalized() * tracker.speed;
        PointAlong(tracker.go, velocity);
        tracker.delayedTrajectory->velocity = velocity;
    }

    Vector3 PointAhead() const {
        constexpr float distance = 5;
        return character->Position() + Vector3(character->FacingDirection() * distance, 0, 0);
    }

    Vector3 TargetBodypartPosition(const Ref<Character>& target) const {
        auto presentation = PresentationOf(EntityOf(target));
        return presentation ? presentation->GetBodyPosition() : defaultTargetPosition;
    }

    std::vector<Tracker> trackers;
    Vector3 defaultTargetPosition;
};

// Its shards appear on the side that it faces.
class Monster2002IceShardSkill : public Monster75001Skill1 {
public:
    using Monster75001Skill1::Monster75001Skill1;

protected:
    Vector3 OverrideProjectilePositionForRangerProjectileTowardTarget(const Ref<EventFrame>&,
                                                                      Vector3 currentPosition) override {
        return currentPosition;
    }
};

// ---- A rain of shards on the nearest enemy

class Monster75001Skill2 : public Character2Skill5 {
public:
    using Character2Skill5::Character2Skill5;

protected:
    Vector2 CenterPivot() override {
        auto target = FindNearestTarget();
        // With no enemy found, the rain is centred on the caster himself.
        return (target ? target : character)->Position();
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        Character2Skill5::OnProjectileCreated(projectile, entity);
        const Projectile& shot = *projectile;
        // Compares the exact class, so projectiles of derived classes are not turned; a cast would
        // let them through.
        if (typeid(shot) == typeid(DefaultRangerProjectile)) PointAlong(ModelOf(entity), shot.Velocity());
    }
};

static const SkillClasses<Monster75001Skill1, Monster2002IceShardSkill, Monster75001Skill2> classes;

}
