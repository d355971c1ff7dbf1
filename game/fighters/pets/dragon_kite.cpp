// Streamer, the dragon kite.
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/caching_component.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

// ---- One of several lashes: clip number n goes with the n-th Vfx frame

struct LashInfo {
    RECORD(LashInfo)
    FIELD(std::string, prefix);
    FIELD(int, fromIndex) = 0;
    // Inclusive, like fromIndex.
    FIELD(int, toIndex) = 0;
};

class Monster75009Skill1 : public SkillWith<DefaultMeleeSkill, LashInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        // Holds back the first toIndex + 1 Vfx frames, so with toIndex 3 a fifth one goes straight
        // on to the base.
        if (ef->Type() == EventType::Vfx && std::ssize(vfxEventFrames) <= info.toIndex) vfxEventFrames.push_back(ef);
        else DefaultSkill::AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        // The upper bound of the draw is exclusive, hence the + 1: from 1 to 3 gives 1, 2 or 3.
        const int number = BattleUtils::RandomRangeInteger(info.fromIndex, info.toIndex + 1);
        caster->PlayAnimation(info.prefix + std::to_string(number));
        // Clip numbers count from 1 and the vector from 0. A number without a frame, such as 0,
        // plays its clip with no effect, and the test also keeps number - 1 from going below zero.
        if (number >= 1 && number <= std::ssize(vfxEventFrames))
            DefaultSkill::AddEventFrame(vfxEventFrames[std::size_t(number - 1)]);
    }

private:
    std::vector<Ref<EventFrame>> vfxEventFrames;
};

// ---- Flames that start off beside their aim and bend onto it

struct CurvingFireInfo {
    struct ShotConfig {
        RECORD(ShotConfig)
        FIELD(float, startFrame) = 0;  // seconds
        FIELD(Vector2, startPos);
        FIELD(float, speed) = 0;  // not read
    };
    struct TrajectoryConfig {
        RECORD(TrajectoryConfig)
        FIELD(float, speed) = 4;
        // Degrees off the aim at the start. It is multiplied by the facing, so that the swerve
        // goes upward on both sides.
        FIELD(float, initAngle) = 45;
        // The most it may turn, in degrees per second.
        FIELD(float, angularSpeed) = 90;
        FIELD(Direction, direction) = Direction::Left;  // not read
    };
    struct Phase1 {
        RECORD(Phase1)
        FIELD(std::vector<ShotConfig>, shots);
        FIELD(Vector2, size);    // of the box in which the aims scatter
        FIELD(Vector2, center);  // not read
    };
    struct Phase2 {
        RECORD(Phase2)
        FIELD(std::vector<TrajectoryConfig>, trajectories);
        FIELD(float, delayFrame) = 0;  // not read
        FIELD(float, interval) = 0;    // not read

        // Hands the entries out in rotation: with 3 of them, count 4 gives entry 1. The list must
        // not be empty, which OnProjectileCreated checks before it gets here.
        const TrajectoryConfig& GetTrajectoryConfig(std::size_t count) const {
            return trajectories[count % trajectories.size()];
        }
    };

    RECORD(CurvingFireInfo)
    FIELD(Phase1, phase1);
    FIELD(Phase2, phase2);
};

class Monster75009Skill2 : public SkillWith<DefaultRangerSkill, CurvingFireInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->Type() == EventType::Damage) {
            // The first Damage frame serves only as a pattern for the shots. Later ones are
            // dropped, not passed on.
            if (!projectilePhase1Frame) projectilePhase1Frame = ef;
        } else if (ef->Type() == EventType::Vfx && !(vfxFrame && vfxBreakFrame)) {
            // Vfx frames land here until both slots are filled, and from then on they go to the
            // base.
            HoldBackEffect(ef);
        } else {
            DefaultSkill::AddEventFrame(ef);
        }
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        SpawnPhase1();
    }

private:
    // It bends only the way that leads back from its first swerve, and never follows a target that it has passed.
    class CurveTrajectory : public Projectile::Trajectory {
    public:
        // The skill is copied, not moved, because the initialiser of facing and the body still
        // read the parameter. The facing is fixed here, so a caster who turns round later does not
        // affect a flame in flight.
        CurveTrajectory(Ref<Monster75009Skill2> skill, Ref<Character> target, Vector3 startPos,
                        const CurvingFireInfo::TrajectoryConfig& config, Vector3 offset)
            : skill(skill),
              target(std::move(target)),
              config(config),
              facing(skill->character->FacingDirection()),
              offset(offset) {
            constexpr float defaultDistance = 5;
            // A fixed point in the world, 5 units ahead of where the caster stands at launch, plus
            // the scatter. It must be set before the next line, as AimFrom may fall back on it.
            defaultTargetPosition = skill->character->Position() + Vector3(facing * defaultDistance, 0) + offset;
            // With 45 degrees, a level aim to the right (0) starts at 45 and one to the left (180)
            // at 135, both upward.
            curVelocity = DirectionAt(AngleOf(AimFrom(startPos)) + facing * config.initAngle);
        }

        void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override {
            // The turn comes before the move, so each step already flies along the new direction.
            UpdateVelocity(dt, AimFrom(currentPosition));
            projectile->SetPosition(currentPosition + curVelocity * config.speed * dt);
            if (flame && !projectile->IsDestroyed()) RotateEffectAlong(flame, curVelocity);
        }

        Ref<GameObject> flame;

    private:
        static constexpr float ANGLE_THRESHOLD = 1;

        // Multiplying by the facing makes "ahead" positive on both sides: facing left (-1) from x
        // 5, an aim at x 3 gives 2 and counts as ahead. Once the aim is level or behind, the fixed
        // point takes over.
        Vector2 AimFrom(Vector3 position) const {
            const Vector3 aim = target ? TargetBodypartPosition() : defaultTargetPosition;
            const bool isAhead = (aim.x - position.x) * facing > 0;
            return (isAhead ? aim : defaultTargetPosition) - position;
        }

        Vector3 TargetBodypartPosition() const {
            // The body is looked up anew at each step, so a moving target is followed. If it has
            // no presentation any more, the flame heads for the fixed point.
            const auto presentation = PresentationOf(skill->EntityOf(target));
            return presentation ? presentation->GetBodyPosition() + offset : defaultTargetPosition;
        }

        void UpdateVelocity(float dt, Vector2 direction) {
            // Angle gives the size and the cross product the sign: negative means clockwise.
            const bool liesClockwise = Cross(curVelocity, direction).z < 0;
            const float angle = Angle(curVelocity, direction) * (liesClockwise ? -1.0f : 1.0f);
            // Facing right the flame swerved anticlockwise, so only clockwise turns lead back;
            // facing left it is the reverse, and there only below 90 degrees. Deviations within
            // the threshold are left alone, so it does not twitch about its aim.
            const bool turns = facing < 0 ? angle > ANGLE_THRESHOLD && angle < 90 : angle < -ANGLE_THRESHOLD;
            if (!turns) return;
            const float most = config.angularSpeed * dt;
            // At 90 degrees per second and a step of 0.1 s it turns by 9 at most: a deviation of
            // -30 is cut to -9, while one of -5 is closed exactly. Rebuilding the vector from its
            // angle keeps its length at 1.
            curVelocity = DirectionAt(AngleOf(curVelocity) + std::min(std::max(angle, -most), most));
        }

        const Ref<Monster75009Skill2> skill;
        const Ref<Character> target;
        const CurvingFireInfo::TrajectoryConfig config;
        const float facing;
        const Vector3 offset;
        Vector3 defaultTargetPosition;
        Vector2 curVelocity;  // of length 1
    };

    // An effect without a mark is lost.
    void HoldBackEffect(const Ref<EventFrame>& ef) {
        for (const Ref<GameObject>& prefab : ef->vfx->vfxPrefabs) {
            auto mark = prefab->Get<VfxNotAutoSpawn>();
            // The first marked prefab decides the slot. While the other slot is still empty, a
            // second frame of the same kind replaces the first.
            if (!mark) continue;
            (mark->vfxType == VfxType::Break ? vfxBreakFrame : vfxFrame) = ef;
            return;
        }
    }

    void SpawnPhase1() {
        for (const CurvingFireInfo::ShotConfig& shot : info.phase1.shots) SpawnPhase1Shot(shot);
    }

    void SpawnPhase1Shot(const CurvingFireInfo::ShotConfig& shot) {
        // Each shot gets a clone, so that its time and place do not change the shared pattern.
        auto copy = EventFrame::CloneFromOtherDamageWithRangerProjectile(projectilePhase1Frame);
        copy->SetFrame(shot.startFrame);
        copy->damage->SetSpawnPosition(shot.startPos);
        DefaultSkill::AddEventFrame(copy);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        // Without trajectories the flames keep the base's flight.
        if (info.phase2.trajectories.empty()) return;
        auto trajectory = GetTrajectory(projectile);
        // Set before the trajectory is handed over, so that its first step can already turn the
        // model.
        trajectory->flame = ModelOf(entity);
        projectile->SetTrajectory(trajectory);
    }

    Ref<CurveTrajectory> GetTrajectory(const Ref<Projectile>& projectile) {
        constexpr float searchRadius = 99;
        // Measured from the flame, not from the caster, so flames of one cast may choose different
        // targets.
        Ref<Character> target = SkillUtils::FindTarget(environment, character, projectile->Position(), searchRadius,
                                                       AutoFindTargetMode::Nearest);
        // Finding the caster means that there is no enemy. A null target makes the flame head for
        // its fixed point.
        if (target == character) target = nullptr;
        // Counts flames in the order they are created and is not reset at a cast.
        const auto& config = info.phase2.GetTrajectoryConfig(curveIndex++);
        // The draw covers half the box on either side: a width of 2 gives offsets from -1 to 1.
        const float x = BattleUtils::RandomRange(-1.0f, 1.0f) * info.phase1.size.x / 2;
        const float y = BattleUtils::RandomRange(-1.0f, 1.0f) * info.phase1.size.y / 2;
        return Make<CurveTrajectory>(this, target, projectile->Position(), config, Vector3(x, y));
    }

    bool ShouldPlayBeHitVfx() override { return false; }

    Ref<EventFrame> projectilePhase1Frame;
    Ref<EventFrame> vfxFrame, vfxBreakFrame;  // never played
    std::size_t curveIndex = 0;
};

}

static const SkillClasses<Monster75009Skill1, Monster75009Skill2> classes;

}
