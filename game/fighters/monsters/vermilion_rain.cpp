// The Vermilion Empress flings ink in arcs. Where the red drops land, they eat the floor.
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/skills/core/skill_effects.h"
#include "game/battle/skills/data/sub_configs.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/fighters/monsters/marked_hitboxes.h"
#include <map>
#include <set>

namespace battle {

namespace {

// Rains projectiles in waves and leaves a damaging pool where a blood one strikes. OnUpdate works
// through the wave configs in turn; a wave clones the held shot patterns into scheduled drops, and
// OnProjectileCreated flings them along an arc from ArcDealer and marks the computed landing
// place. A blood drop that hits an obstacle schedules the melee pattern as a hitbox with its
// effects. The callbacks share currentWaveConfig and the countdown waveProjectileCount, so OnCast
// must choose the first config before updates begin. Blood drops are known by the address of their
// cloned frame.
ENUM(DirectionMode, Random = 0, AutoFlip, PingPong, TrackTarget)
ENUM(OverrideTrajectory, None = 0, Random, SequentialRewind, SequentialPingPong)
ENUM(TrajectoryPool, All = 0, InList)
ENUM(TrajectoryOrder, Random = 0, Forward, Backward)
ENUM(RainSpawnMode, Instant = 0, OneByOne)

bool TossCoin() { return BattleUtils::RandomRangeInteger(0, 2) == 1; }

// Rise, hang, then fall. The distance is what rise and fall cover together; DistanceUntilFallen
// counts the sideways motion on while the drop floats, so a longer floatingDuration carries it
// further.
struct RainArc {
    RECORD(RainArc)
    FIELD(float, jumpHeight) = 1;
    FIELD(float, jumpDurationReachMaxHeight) = 1;
    FIELD(float, jumpDistance) = 1;
    FIELD(float, jumpDurationLandGround) = 1;
    FIELD(float, floatingDuration) = 0;
};

struct SpawnWaveConfig {
    RECORD(SpawnWaveConfig)
    FIELD(float, delayStart) = 0;           // in the time of her animation
    FIELD(int, normalProjectileIndex) = 1;  // among the skill's shots, from 1
    FIELD(int, bloodProjectileIndex) = 1;
    FIELD(DirectionMode, directionMode) = DirectionMode::Random;
    FIELD(bool, applyDirectionForWholeWave) = false;
    // With 0 the config spawns nothing and gives way to the next one once its delayStart has run
    // out.
    FIELD(int, maxWave) = 0;
    // Also waited out after the last wave, before the next config starts its own delay.
    FIELD(float, waveInterval) = 0;
    FIELD(int, normalProjectileCount) = 0;
    FIELD(int, bloodProjectileCount) = 0;
    // None leaves a shot the trajectory it was created with, and then no direction is drawn and no
    // landing is marked.
    FIELD(OverrideTrajectory, overrideTrajectory) = OverrideTrajectory::Random;
    // Sets where the sequential modes start and which way they step. It has no effect on what
    // OverrideTrajectory::Random draws.
    FIELD(TrajectoryOrder, trajectoryOrder) = TrajectoryOrder::Random;
    FIELD(TrajectoryPool, trajectoryPool) = TrajectoryPool::All;
    FIELD(bool, applyTrajectoryForWholeWave) = false;
    // Read for InList. The numbers are used directly as positions in the info's trajectory, and
    // one out of range throws when the dealer is built.
    FIELD(std::string, trajectoryList);
    FIELD(Vector2, spawnCenterPos);
    // Full width and height around the centre: a width of 4 puts drops from 2 left of it to 2
    // right of it.
    FIELD(Vector2, spawnAreaSize);
    FIELD(RainSpawnMode, spawnMode) = RainSpawnMode::Instant;
    FIELD(float, spawnInterval) = 0;
    FIELD(float, bloodPositionY) = 0;  // of the pools, in the world
    FIELD(float, distanceAmplitude) = 0;
    FIELD(int, distanceDensity) = 1;

    int ProjectileCount() const { return normalProjectileCount + bloodProjectileCount; }
    bool IsOverrideTrajectory() const { return overrideTrajectory != OverrideTrajectory::None; }

    // The drops of one wave in a drawn order; true for blood.
    std::vector<bool> GetProjectileList() const {
        std::vector<bool> kinds;
        for (int normal = normalProjectileCount, blood = bloodProjectileCount; normal + blood > 0;) {
            // The coin is even however many of a kind remain, so with 5 normal and 1 blood the
            // blood drop comes first half the time. Once one kind has run out the other fills the
            // rest, which keeps both counts exact.
            bool isBlood = normal > 0 && blood > 0 ? TossCoin() : blood > 0;
            --(isBlood ? blood : normal);
            kinds.push_back(isBlood);
        }
        return kinds;
    }
};

struct Monster2000001Skill2Info {
    RECORD(Monster2000001Skill2Info)
    FIELD(std::vector<RainArc>, trajectory);
    FIELD(std::vector<SpawnWaveConfig>, spawnWaveConfigs);  // one after another
    FIELD(std::string, normalMark);                         // the effects that show where the drops will land
    FIELD(std::string, bloodMark);
};

// Deals out the arcs that one config may use, in its order.
class ArcDealer {
public:
    // Keeps a reference to the config, which must outlive the dealer, but copies the arcs into its
    // own pool. What GetTrajectory returns points into that pool and dies with the dealer.
    ArcDealer(const SpawnWaveConfig& config, const std::vector<RainArc>& arcs) : config(config) {
        if (config.trajectoryPool == TrajectoryPool::All) pool = arcs;
        else
            for (int index : IndicesIn(config.trajectoryList)) pool.push_back(arcs.at(index));
    }

    // Starts the sequence on the first call. Begin fills in dealt as well, so a whole-wave config
    // has a valid arc even if that first call is not for the first drop of a wave.
    const RainArc& GetTrajectory(bool isFirstOfWave) {
        if (currentTrajectoryIndex < 0) Begin();
        if (isFirstOfWave || !config.applyTrajectoryForWholeWave) dealt = Deal();
        return pool.at(dealt);
    }

private:
    int Last() const { return int(pool.size()) - 1; }

    void Begin() {
        // The coin counts only for a Random order; Forward and Backward overrule it.
        bool forward = TossCoin();
        if (config.trajectoryOrder != TrajectoryOrder::Random)
            forward = config.trajectoryOrder == TrajectoryOrder::Forward;
        currentTrajectoryIndex = dealt = forward ? 0 : Last();
        currentTrajectoryStep = forward ? 1 : -1;
    }

    // Hands out the current index and moves on to the next. From the front of three arcs,
    // SequentialRewind deals 0 1 2 0 1 2 and SequentialPingPong deals 0 1 2 2 1 0 0 1.
    int Deal() {
        if (config.overrideTrajectory == OverrideTrajectory::Random) return currentTrajectoryIndex = DrawUnused();
        int next = currentTrajectoryIndex + currentTrajectoryStep;
        if (next >= 0 && next <= Last()) return std::exchange(currentTrajectoryIndex, next);
        if (config.overrideTrajectory == OverrideTrajectory::SequentialRewind)
            return std::exchange(currentTrajectoryIndex, next < 0 ? Last() : 0);
        // Turning round leaves the index where it is, so the arc at either end is dealt twice
        // running.
        currentTrajectoryStep = -currentTrajectoryStep;
        return currentTrajectoryIndex;
    }

    // Draws without putting back: an arc comes up again only after the others have had their turn.
    // The list refills when empty, so the last of one round may also be the first of the next.
    int DrawUnused() {
        if (trajectoryIndexList.empty())
            for (int i = 0; i <= Last(); ++i) trajectoryIndexList.push_back(i);
        int place = BattleUtils::RandomRangeInteger(0, int(trajectoryIndexList.size()));
        int drawn = trajectoryIndexList.at(place);
        trajectoryIndexList.erase(trajectoryIndexList.begin() + place);
        return drawn;
    }

    const SpawnWaveConfig& config;
    std::vector<RainArc> pool;
    std::vector<int> trajectoryIndexList;
    int currentTrajectoryIndex = -1, currentTrajectoryStep = 1, dealt = 0;
};

// Its patterns: shots for the drops, a hitbox for the pool, then the pool's marked effects with the Break one last.
// Only effects written after that one are played as they stand.
class Monster2000001Skill2 : public SkillWith<MarkedHitboxSkill, Monster2000001Skill2Info> {
public:
    using SkillWith::SkillWith;

    // Shots, the hitbox and the marked effects are held back as patterns and cloned or played
    // later; the rest goes to the base class. A later melee frame replaces an earlier one. An
    // effect without a mark is dropped if it comes before the Break one.
    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        if (eventFrame->rangerDamage) projectileEventFrame.push_back(eventFrame);
        else if (eventFrame->meleeDamage) meleeEventFrame = eventFrame;
        else if (eventFrame->Type() != EventType::Vfx || meleeVfxBreakEventFrame) SkillWith::AddEventFrame(eventFrame);
        else if (FirstMarkOf(*eventFrame) == VfxType::Break) meleeVfxBreakEventFrame = eventFrame;
        else if (FirstMarkOf(*eventFrame)) meleeVfxEventFrame.push_back(eventFrame);
    }

    void OnCast(const Ref<Character>& caster) override {
        // Read before the base class handles the cast and before the skill's own speed is set
        // below, so that what gets restored is the speed she came with.
        originScaleTime = caster->GetAnimationSpeed();
        SkillWith::OnCast(caster);
        GetNextWaveConfig();
        caster->SetAnimationSpeed(scaleTime);
    }

    // The query has a side effect: the first time it answers true it gives her animation speed
    // back, without waiting for OnEnd.
    bool IsChannelingFinish() const override {
        bool isFinished = SkillWith::IsChannelingFinish();
        if (isFinished) RestoreAnimationSpeed();
        return isFinished;
    }

    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override {
        SkillWith::OnProjectileHitObstacles(projectile, hitObstacles);
        if (!bloodProjectileFlags.contains(SkillUtils::GetEventFrameOfProjectile(projectile).Raw())) return;
        // The pool takes its x from the drop but its height from the config, so it lies on the
        // floor line whichever part of an obstacle was hit.
        Vector3 place{projectile->Position().x, currentWaveConfig->bloodPositionY, 0};
        auto pool = ScheduleHitbox(meleeEventFrame, 0, place);
        for (const Ref<EventFrame>& pattern : meleeVfxEventFrame) SpawnVfx(pattern, 0, place, pool);
    }

private:
    void OnEnd() override {
        RestoreAnimationSpeed();
        // Drops may still be in flight when the skill ends, and their marks would otherwise wait
        // for them to finish.
        for (auto& [drop, mark] : marks) mark->End();
        marks.clear();
    }

    // Only once: while the pools last, her next skill may have a speed of its own.
    void RestoreAnimationSpeed() const {
        if (auto speed = std::exchange(originScaleTime, {})) character->SetAnimationSpeed(*speed);
    }

    // The timer serves both the gaps between waves and the change of config. With delayStart 1,
    // two waves, waveInterval 3 and a time scale of 1, waves fall at about 1 and 4 and the next
    // config begins at about 7. An update spawns at most one wave, however long it was.
    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        intervalTime -= dt;
        if (intervalTime <= 0 && waveCount < currentWaveConfig->maxWave) {
            intervalTime = currentWaveConfig->waveInterval;
            SpawnProjectileWave();
        }
        if (intervalTime <= 0 && waveCount >= currentWaveConfig->maxWave) GetNextWaveConfig();
    }

    // Begins that wave, or ends the rain.
    void GetNextWaveConfig() {
        if (++currentWaveConfigIndex >= int(info.spawnWaveConfigs.size())) {
            // Parks the timer, so OnUpdate's tests fail before they read currentWaveConfig, which
            // is still null if there were no configs. Otherwise the pointer stays on the last
            // config, which drops still in the air go on using.
            intervalTime = FLT_MAX;
            return;
        }
        currentWaveConfig = &info.spawnWaveConfigs[currentWaveConfigIndex];
        waveCount = 0;
        // Turns animation time into skill time: a delay of 1 at a time scale of 2 is over after
        // 0.5.
        intervalTime = currentWaveConfig->delayStart / scaleTime;
        directionChangeCount = 0;
        currentDirection = RandomDirection();
        // A new dealer for the new config: the sequence and the undrawn arcs start afresh here,
        // but carry on from wave to wave within a config.
        arcs.emplace(*currentWaveConfig, info.trajectory);
    }

    void SpawnProjectileWave() {
        const SpawnWaveConfig& config = *currentWaveConfig;
        ++waveCount;
        std::vector<bool> kinds = config.GetProjectileList();
        // Set to the full count before any drop of the wave exists; OnProjectileCreated counts it
        // down and knows the first drop by it.
        waveProjectileCount = int(kinds.size());
        for (std::size_t i = 0; i < kinds.size(); ++i) {
            bool isInstant = config.spawnMode == RainSpawnMode::Instant;
            // One by one, drop i is due i intervals from now: with 0.2 the third comes 0.4 later.
            // Instant drops get time 0, which has already gone by.
            ScheduleDrop(config, kinds[i], isInstant ? 0 : Elapsed() + config.spawnInterval * float(i));
        }
    }

    void ScheduleDrop(const SpawnWaveConfig& config, bool isBlood, float time) {
        int number = isBlood ? config.bloodProjectileIndex : config.normalProjectileIndex;
        // Time and place differ from drop to drop, so the pattern is cloned and stays as it was.
        // Indices start at 1, hence the subtraction; 0 or a number past the last shot throws.
        auto drop = EventFrame::CloneFromOtherDamageWithRangerProjectile(projectileEventFrame.at(number - 1));
        float x = BattleUtils::RandomRange(-config.spawnAreaSize.x, config.spawnAreaSize.x) / 2;
        float y = BattleUtils::RandomRange(-config.spawnAreaSize.y, config.spawnAreaSize.y) / 2;
        drop->SetFrame(time);
        drop->damage->SetSpawnPosition(config.spawnCenterPos + Vector2(x, y));
        if (isBlood) bloodProjectileFlags.insert(drop.Raw());
        // Goes to the base class directly. This class's own AddEventFrame would file the clone
        // among the patterns instead of scheduling it.
        SkillWith::AddEventFrame(drop);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        // True while nothing has been counted off: for a wave of 3 the counter reads 3 at the
        // first drop, then 2 and 1.
        bool isFirstOfWave = waveProjectileCount == currentWaveConfig->ProjectileCount();
        if (currentWaveConfig->IsOverrideTrajectory()) Fling(projectile, isFirstOfWave);
        --waveProjectileCount;
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override {
        SkillWith::OnProjectileFinishEvent(projectile);
        // Drops without a mark give an empty node here, so they need no separate test.
        if (auto mark = marks.extract(projectile.Raw())) mark.mapped()->End();
    }

    void Fling(const Ref<Projectile>& drop, bool isFirstOfWave) {
        const RainArc& arc = arcs->GetTrajectory(isFirstOfWave);
        Direction direction = GetProjectileDirection(isFirstOfWave);
        JumpTrajectoryConfig jump;
        jump.jumpHeight = arc.jumpHeight;
        jump.jumpDurationReachMaxHeight = arc.jumpDurationReachMaxHeight;
        jump.jumpDurationLandGround = arc.jumpDurationLandGround;
        jump.floatingDuration = arc.floatingDuration;
        // Varied once and kept in jump, which goes both to the trajectory and to MarkLanding, so
        // the mark allows for the same distance that the drop flies.
        jump.jumpDistance = SkillUtils::RandomAmplitude(arc.jumpDistance, currentWaveConfig->distanceAmplitude,
                                                        currentWaveConfig->distanceDensity);
        drop->SetTrajectory(Make<JumpTrajectory>(jump, direction));
        if (!IsInterrupted() && !HasEnded()) MarkLanding(drop, jump, direction);
    }

    void MarkLanding(const Ref<Projectile>& drop, const JumpTrajectoryConfig& jump, Direction direction) {
        const bool isBlood = bloodProjectileFlags.contains(SkillUtils::GetEventFrameOfProjectile(drop).Raw());
        const float ground = currentWaveConfig->bloodPositionY;
        const Vector3 from = drop->Position();
        // Measured from the underside of the drop: a centre at 5 with radius 0.5 over ground at 0
        // has 4.5 to fall.
        const float depth = from.y - drop->GetCollider()->Radius() - ground;
        const Vector3 landing{from.x + DistanceUntilFallen(jump, depth) * Sign(direction), ground, 0};
        marks[drop.Raw()] = LentEffect::Of(*environment, isBlood ? info.bloodMark : info.normalMark, landing);
    }

    // Until it is so far below its start.
    static float DistanceUntilFallen(const JumpTrajectoryConfig& jump, float depth) {
        const float rise = jump.jumpDurationReachMaxHeight, fall = jump.jumpDurationLandGround;
        // Fall time grows with the square root of the height fallen. From a jump height of 2 to 6
        // below the start is 8, four times the height, so it takes twice the normal fall. The
        // clamp keeps the root from a negative number when the ground lies above the peak.
        const float longerFall = fall * std::sqrt(std::max(1 + depth / jump.jumpHeight, 0.0f));
        // Sideways speed is the distance over rise plus fall. With distance 4, rise and fall 0.5
        // each, no floating and a fall lengthened to 1, the drop lands 6 away.
        return jump.jumpDistance * (rise + jump.floatingDuration + longerFall) / (rise + fall);
    }

    Direction GetProjectileDirection(bool isFirstOfWave) {
        if (currentWaveConfig->applyDirectionForWholeWave && !isFirstOfWave) return currentDirection;
        currentDirection = NextDirection();
        // Counts directions drawn, not drops, so when a whole wave shares its direction PingPong
        // advances once a wave.
        ++directionChangeCount;
        return currentDirection;
    }

    Direction NextDirection() const {
        Direction flipped = currentDirection == Direction::Left ? Direction::Right : Direction::Left;
        switch (currentWaveConfig->directionMode) {
            case DirectionMode::AutoFlip: return flipped;
            // Flips on odd counts. From a start at Right it gives Right, Left, Left, Right, Right,
            // while AutoFlip gives Left, Right, Left.
            case DirectionMode::PingPong: return directionChangeCount % 2 == 1 ? flipped : currentDirection;
            case DirectionMode::TrackTarget: return DirectionOfAnEnemy();
            default: return RandomDirection();
        }
    }

    static Direction RandomDirection() { return TossCoin() ? Direction::Left : Direction::Right; }

    Direction DirectionOfAnEnemy() const {
        constexpr float searchRadius = 999;
        auto enemy = SkillUtils::FindTarget(environment, character, searchRadius, AutoFindTargetMode::Random);
        // Compared with the caster's place, not the drop's. An enemy at exactly her x counts as to
        // the right.
        return enemy->Position().x < character->Position().x ? Direction::Left : Direction::Right;
    }

    void OnMarkedHitboxEnded(Vector3, Vector3 markerPlace) override {
        SpawnVfx(meleeVfxBreakEventFrame, 0, markerPlace);
    }

    const float scaleTime = skillConfig->TimeScale();
    // Empty once there is nothing left to restore. Mutable because the const IsChannelingFinish
    // empties it.
    mutable std::optional<float> originScaleTime;
    std::vector<Ref<EventFrame>> projectileEventFrame, meleeVfxEventFrame;
    Ref<EventFrame> meleeEventFrame, meleeVfxBreakEventFrame;
    std::set<const EventFrame*> bloodProjectileFlags;
    std::map<const Projectile*, Ref<LentEffect>> marks;

    int currentWaveConfigIndex = -1;
    const SpawnWaveConfig* currentWaveConfig = nullptr;
    std::optional<ArcDealer> arcs;
    float intervalTime = 0;
    int waveCount = 0;
    int waveProjectileCount = 0;  // still to come
    Direction currentDirection = Direction::Right;
    int directionChangeCount = 0;
};

}

static const SkillClasses<Monster2000001Skill2> classes;

}
