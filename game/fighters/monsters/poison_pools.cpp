// The plum lobber and the cider press: what they throw leaves a pool of poison where it comes down.
#include "game/battle/skills/data/sub_configs.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/fighters/generic/animation_window.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

// The hitbox and the effect of a pool, pinned to a point of the ground. Its thrower's skill runs it.
class CustomMelee : public DefaultMeleeSkill {
public:
    using HitListener = Callback<Ref<EventFrame>, Ref<DamageInfo>>;

    // The listener is told of the pool's hits, so that the thrower's skill can adjust their
    // modifiers as it does for its own.
    CustomMelee(const Dependencies& dependencies, HitListener mainSkill, bool playsAnimation)
        : DefaultMeleeSkill(dependencies), mainSkill(std::move(mainSkill)), playsAnimation(playsAnimation) {}

    void Spawn(float x, float y, std::initializer_list<Ref<EventFrame>> frames) {
        // Set before the frames are added, because the hitbox and the effect read it when they
        // appear. There is one position for the whole pool, so each pool serves one spot.
        position = {x, y, 0};
        for (const Ref<EventFrame>& frame : frames) AddEventFrame(frame);
    }

private:
    void PlayAnimation(const Ref<Character>& caster) override {
        // The press casts a pool whenever a shot lands, and passes false so that this does not
        // start the thrower's animation over again.
        if (playsAnimation) DefaultMeleeSkill::PlayAnimation(caster);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        projectile->SetTrajectory(Make<StandstillTrajectory>(position));
    }

    void OnVfxPlayed(const Ref<EventFrame>&, int, const Ref<GameObject>& vfx) override { vfx->SetPosition(position); }

    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& damageInfo) override {
        mainSkill(ef, damageInfo);
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override {
        DefaultMeleeSkill::OnProjectileFinishEvent(projectile);
        // Ties the effect to the hitbox: when the damage ends, the pool is no longer seen either.
        CleanVfxs();
    }

    const HitListener mainSkill;
    const bool playsAnimation;
    Vector3 position;
};

// One end of a range of throws. ArcFor mixes two of these by the distance wanted.
struct ThrowArc {
    RECORD(ThrowArc)
    FIELD(float, jumpHeight) = 1;
    FIELD(float, jumpDurationReachMaxHeight) = 1;
    FIELD(float, jumpDurationLandGround) = 1;
    FIELD(float, floatingDuration) = 0;
    FIELD(float, jumpDistance) = 1;
    FIELD(float, targetOffsetX) = 0;  // not read
};

// Between the arcs of the shortest and the longest throw.
Ref<JumpTrajectory> ArcFor(float wanted, const ThrowArc& min, const ThrowArc& max, Direction direction) {
    JumpTrajectoryConfig arc;
    // Written out rather than with std::clamp, which is undefined when the lower bound exceeds the
    // upper; here such a pair still gives one of its two distances.
    arc.jumpDistance = wanted < min.jumpDistance ? min.jumpDistance : std::min(wanted, max.jumpDistance);
    float range = max.jumpDistance - min.jumpDistance;
    // With throws from 2 to 10, a wanted 6 blends at 0.5, so heights of 1 and 3 give 2. A wanted
    // 14 is cut to 10 and blends at 1. Equal distances would divide by zero, so they take the
    // shortest throw's values.
    float blend = range != 0 ? std::clamp((arc.jumpDistance - min.jumpDistance) / range, 0.0f, 1.0f) : 0;
    auto between = [&](float ThrowArc::*value) { return min.*value + (max.*value - min.*value) * blend; };
    arc.jumpHeight = between(&ThrowArc::jumpHeight);
    arc.jumpDurationReachMaxHeight = between(&ThrowArc::jumpDurationReachMaxHeight);
    arc.jumpDurationLandGround = between(&ThrowArc::jumpDurationLandGround);
    arc.floatingDuration = between(&ThrowArc::floatingDuration);
    return Make<JumpTrajectory>(arc, direction);
}

// Runs the pools of one cast, and hides the particles that the thrower carries for a while after a throw.
class PoisonThrow : public DefaultRangerSkill {
public:
    explicit PoisonThrow(const Dependencies& dependencies)
        : DefaultRangerSkill(dependencies), dependencies(dependencies) {}

    void OnFinish(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnFinish(caster);
        // Nobody else ends the pools, so they would outlast the throw if they were not passed on
        // here and in Interrupt.
        for (const Ref<CustomMelee>& pool : meleeSkills) pool->OnFinish(caster);
    }

    void Interrupt() override {
        DefaultRangerSkill::Interrupt();
        for (const Ref<CustomMelee>& pool : meleeSkills) pool->Interrupt();
    }

protected:
    bool ShouldPlayBeHitVfx() override { return false; }

    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        // By index and through a copied Ref: a pool cast during the loop can make the vector move
        // its elements, which would break an iterator or a reference into it.
        for (std::size_t i = 0; i < meleeSkills.size(); ++i) Ref(meleeSkills[i])->Update(dt);
    }

    float DistanceToSomeEnemy() const {
        constexpr float searchRadius = 777;
        auto target = SkillUtils::FindTarget(environment, character, searchRadius, AutoFindTargetMode::Random);
        // Height counts too: an enemy 3 across and 4 up is 5 away. The side he stands on is lost,
        // and the throw goes where the thrower faces. Each call draws again, so two shots may aim
        // at different enemies.
        return Vector2(target->Position() - character->Position()).Length();
    }

    // Casts the pool at once but leaves it empty; it has nothing to show until SpawnPoison gives
    // it frames. From then on OnUpdate, OnFinish and Interrupt reach it through the list.
    Ref<CustomMelee> CastPool(bool playsAnimation) {
        auto onHit = [this](Ref<EventFrame> ef, Ref<DamageInfo> hit) { PostModifierInfoAddition(ef, hit); };
        auto pool = Make<CustomMelee>(dependencies, CustomMelee::HitListener{this, onHit}, playsAnimation);
        pool->OnCast(character);
        meleeSkills.push_back(pool);
        return pool;
    }

    void SpawnPoison(CustomMelee& pool, float x, const Ref<EventFrame>& hitbox, const Ref<EventFrame>& effect) const {
        float ground = character->SpawnPosition().y;
        // Relative to the thrower and without its side: with him at 5, both 2 and 8 give -3. The
        // true x goes to Spawn, which pins the hitbox there. This writes into the frame it is
        // given, so a pattern that is needed again must be passed as a copy.
        hitbox->damage->SetSpawnPosition({-std::abs(x - character->Position().x), ground});
        pool.Spawn(x, ground, {hitbox, effect});
    }

    void HideParticles() {
        character->TurnParticles(false);
        delayTurnOnParticles = ChannelingDuration();
    }

    // Derived skills must call this from their own OnUpdate, as the shared one does not. The early
    // return makes the particles come back once, in the tick in which the delay runs out.
    void CountDownToParticles(float dt) {
        if (delayTurnOnParticles <= 0) return;
        delayTurnOnParticles -= dt;
        if (delayTurnOnParticles <= 0) character->TurnParticles(true);
    }

    Ref<EventFrame> poisonFrame, poisonFxFrame;
    float delayTurnOnParticles = 0;

private:
    // Kept as a copy, because pools are made long after the constructor has returned.
    const Dependencies dependencies;
    std::vector<Ref<CustomMelee>> meleeSkills;
};

struct PlumThrow {
    RECORD(PlumThrow)
    FIELD(ThrowArc, minTrajectory);
    FIELD(ThrowArc, maxTrajectory);
    // Added to the enemy's distance, so a positive value throws past him and a negative one falls
    // short.
    FIELD(float, offsetDistance) = 0;
};

struct PlumBounces {
    RECORD(PlumBounces)
    FIELD(std::vector<ThrowArc>, trajectories);  // not read
    FIELD(Ref<BallTrajectoryConfig>, ballTrajectory) = Make<BallTrajectoryConfig>();
    FIELD(int, maxBounce) = 0;
};

struct PlumInfo : AnimationWindowInfo {
    RECORD(PlumInfo, AnimationWindowInfo)
    FIELD(PlumThrow, phase1);
    FIELD(PlumBounces, phase2);
    FIELD(float, explodingDelay) = 0;  // 0: it rests and never bursts
};

// A plum that bounces, rests and bursts. Its first frames are patterns: burst, pool, and the pool's effect.
class Monster4001Skill1 : public SkillWith<PoisonThrow, PlumInfo> {
public:
    using SkillWith::SkillWith;

    // The empty slots fill in the order of arrival. SpawnExplode later sends the burst through
    // here again, and it reaches the schedule only because both damage slots are taken by then;
    // with the pool's still empty, the burst would land in that one.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->damage && !explodingFrame) explodingFrame = ef;
        else if (ef->damage && !poisonFrame) poisonFrame = ef;
        else if (ef->vfx && !poisonFxFrame) poisonFxFrame = ef;
        else SkillWith::AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        // The bounces keep this direction even if the thrower turns while the plum is in the air.
        startDirection = SkillUtils::FacingOf(caster);
        meleeSkill = CastPool(true);
        caster->AdjustCurrentAnimationSpeed(AnimationWindow::originalAnimSpeed);
    }

    // The base handler is left out on purpose, so the touch does not end the plum;
    // CountDownToExplosion calls it when the time has come. Only a lone obstacle named "bottom" is
    // ground, so a wall, or a wall and the ground together, brings the plum to rest. With
    // maxBounce 2, the first two touches of the ground bounce and the third rests.
    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override {
        if (isExploded || hitGroundCd > 0) return;
        bool isGround = hitObstacles.size() == 1 && hitObstacles[0]->Name() == "bottom";
        if (isGround && phase2BounceIndex < info.phase2.maxBounce) Bounce(*projectile);
        else Rest(projectile);
    }

    void Interrupt() override {
        SkillWith::Interrupt();
        character->AdjustCurrentAnimationSpeed(AnimationWindow::originalAnimSpeed);
    }

private:
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        // Before the plum rests, a new projectile is the plum itself. Afterwards only the burst is
        // moved.
        if (!isExploded) Throw(*projectile);
        else if (SkillUtils::GetEventFrameOfProjectile(projectile) == explodingFrame)
            projectile->SetPosition(restingPlace);  // the thrower may have turned his back on it
    }

    void Throw(Projectile& bomb) {
        const PlumThrow& arcs = info.phase1;
        bomb.SetTrajectory(ArcFor(DistanceToSomeEnemy() + arcs.offsetDistance, arcs.minTrajectory, arcs.maxTrajectory,
                                  SkillUtils::FacingOf(character)));
        HideParticles();
    }

    void Bounce(Projectile& bomb) {
        constexpr float deafToTheGround = 0.1f;
        // For 0.1 seconds no touch counts, or one contact that lasts several ticks would use up
        // the bounces.
        hitGroundCd = deafToTheGround;
        // Each bounce is counted, but only the first changes the trajectory; the ball trajectory
        // carries on through the later ones.
        if (phase2BounceIndex++ > 0) return;
        bomb.SetTrajectory(
            Make<BallTrajectory>(*info.phase2.ballTrajectory, startDirection, character->SpawnPosition().y));
    }

    void Rest(const Ref<Projectile>& bomb) {
        isExploded = true;
        explodedProjectile = bomb;
        // A delay of 0 leaves the countdown idle, since CountDownToExplosion takes 0 for not
        // running.
        delayExplode = info.explodingDelay;
        restingPlace = bomb->Position();
        // Lays the plum on the ground even when it met a wall in the air: with the ground at 1 and
        // a radius of 0.5, its centre rests at 1.5.
        restingPlace.y = character->SpawnPosition().y + bomb->GetCollider()->Radius();
        bomb->SetTrajectory(Make<StandstillTrajectory>(restingPlace));
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        if (hitGroundCd > 0) hitGroundCd -= dt;
        CountDownToExplosion(dt);
        window.Update(Elapsed(), *character);
        CountDownToParticles(dt);
    }

    void CountDownToExplosion(float dt) {
        if (delayExplode <= 0) return;
        delayExplode -= dt;
        if (delayExplode > 0) return;
        // Named by its base class, because the override above ignores touches once the plum rests.
        // A plum that is already gone is not ended twice, but it still bursts and leaves its pool.
        if (!explodedProjectile->IsDestroyed()) DefaultRangerSkill::OnProjectileHitObstacles(explodedProjectile, {});
        SpawnExplode();
        SpawnPoison(*meleeSkill, restingPlace.x, poisonFrame, poisonFxFrame);
    }

    void SpawnExplode() {
        Vector3 away = restingPlace - character->Position();
        explodingFrame->damage->SetSpawnPosition({-std::abs(away.x), std::abs(away.y)});
        AddEventFrame(explodingFrame);
    }

    AnimationWindow window{info};
    Ref<EventFrame> explodingFrame;
    Ref<CustomMelee> meleeSkill;
    Direction startDirection = Direction::Left;
    int phase2BounceIndex = 0;
    float hitGroundCd = 0, delayExplode = 0;
    bool isExploded = false;  // from the moment it rests
    Ref<Projectile> explodedProjectile;
    Vector3 restingPlace;
};

struct PressShot {
    RECORD(PressShot)
    FIELD(ThrowArc, minConfig);
    FIELD(ThrowArc, maxConfig);
    FIELD(float, offsetDistance) = 0;
    // How far the drawn distance may stray from the aim, passed on to RandomAmplitude.
    FIELD(float, amplitude) = 0;
    FIELD(int, density) = 1;
};

struct PressInfo {
    RECORD(PressInfo)
    FIELD(std::vector<PressShot>, trajectories);
    FIELD(float, explodingDelay) = 0;  // not read
};

// A shot for each trajectory, and a pool for each that lands. Its first frames are patterns: pool, shot, pool's effect.
class Monster4101Skill1 : public SkillWith<PoisonThrow, PressInfo> {
public:
    using SkillWith::SkillWith;

    // The pool comes before the shot here, while the plum lists its burst before its pool; the
    // order in the data matters.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->damage && !poisonFrame) poisonFrame = ef;
        else if (ef->damage && !bulletFrame) bulletFrame = ef;
        else if (ef->vfx && !poisonFxFrame) poisonFxFrame = ef;
        else SkillWith::AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        // The pattern itself is not scheduled, only its copies, one for each trajectory.
        for (std::size_t i = 0; i < info.trajectories.size(); ++i)
            SkillWith::AddEventFrame(EventFrame::CloneFromOtherDamageWithRangerProjectile(bulletFrame));
    }

    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override {
        SkillWith::OnProjectileHitObstacles(projectile, hitObstacles);
        // A shot can report more than one touch before it is gone; only the first leaves a pool.
        if (std::ranges::count(explodedProjectiles, projectile)) return;
        explodedProjectiles.push_back(projectile);
        // Copies, because several shots land in one cast and SpawnPoison writes into the hitbox it
        // gets.
        auto hitbox = EventFrame::CloneFromOtherDamageWithMeleeProjectile(poisonFrame);
        auto pool = CastPool(false);
        SpawnPoison(*pool, projectile->Position().x, hitbox, EventFrame::CloneFromOtherVfx(poisonFxFrame));
    }

private:
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        if (info.trajectories.empty()) Raise(ErrorKind::InvalidOperation, "A shot of the press needs a trajectory");
        // Shots take the trajectories in turn. The check above keeps the modulo from dividing by
        // zero.
        const PressShot& shot = info.trajectories[trajectoryCount++ % info.trajectories.size()];
        float relativeLaunchPosX = bulletFrame->rangerDamage->GetSpawnPosition().x;
        // With an enemy 10 away, an offset of 1 and a launch x of 2, the aim is 9. ArcFor then
        // holds the drawn distance within the range of this shot.
        float aim = DistanceToSomeEnemy() + shot.offsetDistance - relativeLaunchPosX;
        projectile->SetTrajectory(ArcFor(SkillUtils::RandomAmplitude(aim, shot.amplitude, shot.density), shot.minConfig,
                                         shot.maxConfig, SkillUtils::FacingOf(character)));
        // Shots that leave while the particles are hidden do not start the delay again.
        if (delayTurnOnParticles <= 0) HideParticles();
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override {
        SkillWith::OnProjectileFinishEvent(projectile);
        // Dropped after the base class is done, so the list holds only shots still in play.
        std::erase(explodedProjectiles, projectile);
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        CountDownToParticles(dt);
    }

    Ref<EventFrame> bulletFrame;
    std::size_t trajectoryCount = 0;
    Projectiles explodedProjectiles;
};

}

static const SkillClasses<Monster4001Skill1, Monster4101Skill1> classes;

}
