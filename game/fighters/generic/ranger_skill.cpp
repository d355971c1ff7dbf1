/*
 * Turns a ranger frame into projectiles in timed steps and handles what they hit.
 * OnLaunchProjectiles chooses a falling position and, after the casting delay, the spread decides
 * the start and velocity of each shot; a second delay then passes before CreateProjectile builds
 * it. Both delays are entries in timerActions, which advance in OnUpdate. OnCast must come first,
 * because a skill may launch from the position and facing stored there. Interrupt and OnFinish
 * destroy the live projectiles, and shots that come due afterwards are destroyed on creation.
 */
#include "game/fighters/generic/ranger_skill.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/projectiles/impact_positions.h"
#include "game/battle/skills/projectiles/projectile_factory.h"
#include "game/battle/skills/projectiles/shots.h"
#include "game/ui_services/utils.h"

namespace battle {

using ui_services::Utils::GenerateSymmetricRaysFollowDirection;

namespace {

// Reach of the search for a random landing target in AimJump.
constexpr float jumpTargetSearchRadius = 777;

// A point on the edge of a rectangle, with the unit vector that leads from its side straight into
// the rectangle.
struct PerimeterPoint {
    Vector2 position, inward;
};

// The amplitudes are the full width and height, and the density goes to the random pick along the
// chosen side.
PerimeterPoint PickRandomPositionInRectPerimeter(const RangerDamage& damage, Vector2 center) {
    float width = damage.xAxisAmplitude;
    float height = damage.yAxisAmplitude;
    auto anyX = [&] { return SkillUtils::RandomAmplitude(center.x, width, damage.xAxisDensity); };
    auto anyY = [&] { return SkillUtils::RandomAmplitude(center.y, height, damage.yAxisDensity); };
    // The side is drawn first, whatever its length. Around (0, 0) with width 10 and height 6, case
    // 0 gives x 5 heading left, and case 1 gives y -3 heading up.
    switch (BattleUtils::RandomRangeInteger(0, 4)) {
        case 0: return {{center.x + width / 2, anyY()}, {-1, 0}};
        case 1: return {{anyX(), center.y - height / 2}, {0, 1}};
        case 2: return {{center.x - width / 2, anyY()}, {1, 0}};
        default: return {{anyX(), center.y + height / 2}, {0, -1}};
    }
}

// Drops the authored sign of x, so the offset always lies in front: both 2 and -2 become -2 when
// facing is -1.
Vector3 SpawnOffsetAhead(const RangerDamage& damage, float facing) {
    return {std::abs(damage.GetSpawnPosition().x) * facing, damage.GetSpawnPosition().y};
}

// The facing matters just for an offset from the caster; offsets from the map center or the world
// origin are used as authored.
bool UseCharacterFacingDirectionForProjectileSpawnPosition(const RangerDamage& damage) {
    return damage.GetSpawnAnchor() == CoordinateOrigin::CasterPosition &&
           damage.rangerProjectileSpawnPositionRelativeToFacingDirection;
}

// Compares the exact dynamic type, so a class derived from PenetrateRangerProjectile does not
// count as penetrating.
bool Penetrates(const Projectile& projectile) { return typeid(projectile) == typeid(PenetrateRangerProjectile); }

}

DefaultRangerSkill::DefaultRangerSkill(const Dependencies& dependencies)
    : DefaultSkill(dependencies), projectileEntityFactory(dependencies.projectileEntityFactory) {}

void DefaultRangerSkill::OnCast(const Ref<Character>& caster) {
    DefaultSkill::OnCast(caster);
    PlayAnimation();
    // Kept for skills that launch from where the cast began, even if the caster has moved by the
    // time a delayed shot is worked out.
    characterPosAtCasting = caster->Position();
    characterFacingDirectionAtCasting = SkillUtils::FacingOf(caster);
}

// Asked when a shot is worked out. If the caster cast at x 1 and now stands at x 4, CurrentMoment
// gives 4 and any other choice gives 1.
Vector3 DefaultRangerSkill::CharacterPosition() {
    bool isNow = SelectCharacterPositionAndFacingDirection() == CharacterPositionAndFacingDirection::CurrentMoment;
    return isNow ? character->Position() : characterPosAtCasting;
}

Direction DefaultRangerSkill::CharacterFacingDirection() {
    bool isNow = SelectCharacterPositionAndFacingDirection() == CharacterPositionAndFacingDirection::CurrentMoment;
    return isNow ? SkillUtils::FacingOf(character) : characterFacingDirectionAtCasting;
}

void DefaultRangerSkill::OnUpdate(float dt) {
    // A timer may append further timers while this loop runs, which a list allows without
    // invalidating it. They are reached in the same pass and receive the same dt.
    for (TimerAction& timer : timerActions) timer.Update(dt);
    // Done timers are removed after the loop, never from inside a running action.
    timerActions.remove_if([](const TimerAction& timer) { return timer.IsDone(); });
}

void DefaultRangerSkill::Interrupt() {
    DefaultSkill::Interrupt();
    // The exchange empties vfxs first, so a second Interrupt does not end the same effects again.
    // Pending timers stay; CreateProjectile deals with them.
    for (const Ref<LentEffect>& effect : std::exchange(vfxs, {})) effect->End();
    DestroyProjectiles();
}

// Effects started by PlayVfx are not ended here, unlike in Interrupt.
void DefaultRangerSkill::OnFinish(const Ref<Character>&) { DestroyProjectiles(); }

void DefaultRangerSkill::DestroyProjectiles() {
    for (const Ref<Projectile>& projectile : LiveProjectiles()) projectile->Destroy();
}

// ---- From a frame to its shots

Projectiles DefaultRangerSkill::OnLaunchProjectiles(const Ref<EventFrame>& ef) {
    const RangerDamage& damage = *ef->rangerDamage;
    // Picked for every ranger frame, falling or not, since the casting effect below is placed
    // there too. So coordinateOrigin must be one that PickFallingPosition supports.
    Vector3 fallsFrom = PickFallingPosition(damage);
    // FallingPositionOf returns the first match, so an older entry of the same frame has to go
    // before the new one is added.
    std::erase_if(launchingPositionForFallingProjectile, [&](const FallingStart& start) { return start.ef == ef; });
    launchingPositionForFallingProjectile.push_back({ef, fallsFrom});
    if (damage.vfxPrefab) environment->ObtainSceneObject(damage.vfxPrefab)->SetPosition(fallsFrom);

    // Without a casting delay the aim is taken within this call; otherwise it waits, and so sees
    // the target where it is after the delay.
    if (damage.projectileCastingDelay <= 0) LaunchProjectilesAtOnce(ef);
    else timerActions.emplace_back(damage.projectileCastingDelay, [this, ef] { LaunchProjectilesAtOnce(ef); });
    // Nothing exists yet to hand back: CreateProjectile adds each shot itself when its timer ends.
    return {};
}

void DefaultRangerSkill::LaunchProjectilesAtOnce(const Ref<EventFrame>& ef) {
    const RangerDamage& damage = *ef->rangerDamage;
    switch (damage.rangerProjectileDirectionSpread) {
        case RangerProjectileDirectionSpread::Single:
            for (int i = 0; i < damage.projectileCount; ++i) {
                // Worked out anew for each shot, so random choices can differ between them, and
                // fixed before the wait. With a casting delay of 0.5 and a wait of 0.3, the shot
                // is aimed at about 0.5 and leaves at about 0.8, without following the target in
                // between.
                Flight flight = SingleFlight(ef);
                DelayLaunchProjectile(ef, damage.waitTimeFromLockToLaunch, flight.position, flight.velocity);
            }
            return;
        case RangerProjectileDirectionSpread::Multiple: return LaunchFan(ef);
        case RangerProjectileDirectionSpread::ThreeSixty: return LaunchAllRound(ef);
    }
    // Reached by a spread value that has no case above.
    Raise(ErrorKind::NotSupported,
          "Cannot launch projectiles for spread " + ToText(damage.rangerProjectileDirectionSpread));
}

DefaultRangerSkill::Flight DefaultRangerSkill::SingleFlight(const Ref<EventFrame>& ef) {
    const RangerDamage& damage = *ef->rangerDamage;
    Vector3 anchor = GetProjectileSpawnAnchorPosition(damage);
    float facing = Sign(CharacterFacingDirection());
    // Both the skill and the frame must ask for it; otherwise the offset is added as authored,
    // whichever way the caster faces.
    bool startsAhead = UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() &&
                       UseCharacterFacingDirectionForProjectileSpawnPosition(damage);
    Vector3 position = anchor + (startsAhead ? SpawnOffsetAhead(damage, facing) : Vector3(damage.GetSpawnPosition()));
    Vector2 velocity = damage.rangerProjectileVelocity;
    // Authored for a caster facing right: (5, 1) becomes (-5, 1) when he faces left.
    if (UseCharacterFacingDirectionForCalculatingProjectileVelocity()) velocity.x *= facing;

    switch (damage.projectileType) {
        // Takes the position stored when the frame fired, so all shots of one frame fall from the
        // same place, the one where the casting effect was shown.
        case ProjectileType::Falling: return {FallingPositionOf(ef), velocity};
        case ProjectileType::RangerTowardTarget:
            // Has to precede the velocity, which is aimed from the final position.
            position = OverrideProjectilePositionForRangerProjectileTowardTarget(ef, position);
            return {position, VelocityTowardTargetWithMaxAngleRestriction(damage, position)};
        case ProjectileType::RangerTowardTarget2:
            return {position, VelocityTowardLockedTarget(damage, position, facing)};
        // Ignores the position and velocity worked out above.
        case ProjectileType::RangerCrossingMap: return FlightAcrossMap(damage);
        default: return {position, velocity};
    }
}

void DefaultRangerSkill::LaunchFan(const Ref<EventFrame>& ef) {
    const RangerDamage& damage = *ef->rangerDamage;
    float facing = character->FacingDirection();
    if (damage.projectileType == ProjectileType::RangerTowardTarget) {
        Vector3 position = GetProjectileSpawnAnchorPosition(damage) + SpawnOffsetAhead(damage, facing);
        Vector2 aimed = VelocityTowardTargetWithMaxAngleRestriction(damage, position);
        // The fan opens around the aimed velocity, spreadCount rays with angleStep between
        // neighbors.
        LaunchRays(ef, position, GenerateSymmetricRaysFollowDirection(aimed, damage.angleStep, damage.spreadCount));
        return;
    }
    // The authored count covers just the rays between the outer two. A count of 3 passes 5 to the
    // helper, and the outer two are then put in front of its result.
    const int withOuterTwo = damage.rangerProjectileRayCount + 2;
    auto rays = ui_services::Utils::MiddleRaysBetweenTwoRays(damage.rangerProjectileRay1, damage.rangerProjectileRay2,
                                                             withOuterTwo);
    rays.insert(rays.begin(), {damage.rangerProjectileRay1, damage.rangerProjectileRay2});
    // The rays are authored for a caster facing right.
    for (Vector2& ray : rays) ray.x *= facing;
    // Starts from the caster's present position; the frame's spawn anchor plays no part in this
    // kind of fan.
    LaunchRays(ef, character->Position() + SpawnOffsetAhead(damage, facing), rays);
}

void DefaultRangerSkill::LaunchAllRound(const Ref<EventFrame>& ef) {
    const RangerDamage& damage = *ef->rangerDamage;
    Vector3 position =
        GetProjectileSpawnAnchorPosition(damage) + SpawnOffsetAhead(damage, character->FacingDirection());
    // A count of 8 gives steps of 45 degrees. The lower bound of 1 keeps a count of 0 from
    // dividing by zero.
    float angleStep = 360 / float(std::max(damage.spreadCount, 1));
    // The circle is laid out from a ray pointing straight down, whose length sets the speed.
    LaunchRays(ef, position, GenerateSymmetricRaysFollowDirection({0, -damage.speed}, angleStep, damage.spreadCount));
}

void DefaultRangerSkill::LaunchRays(const Ref<EventFrame>& ef, Vector3 position, const std::vector<Vector2>& rays) {
    // Same position and same wait, so the rays leave together.
    for (Vector2 ray : rays) DelayLaunchProjectile(ef, ef->rangerDamage->waitTimeFromLockToLaunch, position, ray);
}

void DefaultRangerSkill::DelayLaunchProjectile(const Ref<EventFrame>& ef, float delay, Vector3 position,
                                               Vector2 velocity) {
    // Even a delay of 0 goes through a timer, so the projectile is created in OnUpdate and not in
    // this call. The frame and flight are held by value, while the skill is a plain pointer: the
    // timer must not outlive the skill that owns it.
    timerActions.emplace_back(delay, [this, ef, flight = Flight{position, velocity}] { CreateProjectile(ef, flight); });
}

void DefaultRangerSkill::CreateProjectile(const Ref<EventFrame>& ef, Flight flight) {
    const RangerDamage& damage = *ef->rangerDamage;
    auto entity = projectileEntityFactory->CreateProjectileEntity(character, this, ef, flight.position);
    RotateEffectAlong(ModelOf(entity), flight.velocity);
    Ref<Projectile> projectile = NewProjectile(ef, entity, flight.velocity);
    // Puts the shot on the plane z = 0, whatever depth its anchor had.
    projectile->SetPosition({flight.position.x, flight.position.y, 0});
    // Must run before the trajectory is set, because it writes the jump distance into the config
    // passed on there.
    if (damage.projectileType == ProjectileType::RangerTowardTarget) AimJump(damage);
    SetProjectileCustomTrajectory(projectile, damage.trajectoryParams, CharacterFacingDirection());

    // A timer can end after the skill is over. Such a shot is destroyed instead of joining the
    // skill's projectiles, yet it is still announced below like the others.
    if (IsInterrupted() || HasEnded()) projectile->Destroy();
    else AddProjectile(projectile);
    AnnounceProjectile(projectile);
    OnProjectileCreated(projectile, entity);
}

// ---- Where they start

Vector3 DefaultRangerSkill::PickFallingPosition(const RangerDamage& damage) {
    Vector2 origin;
    switch (damage.coordinateOrigin) {
        case CoordinateOrigin::CasterPosition: origin = character->Position(); break;
        case CoordinateOrigin::MapCenterPosition: origin = SkillUtils::GetMapCenterPosition(environment); break;
        default:
            Raise(ErrorKind::NotSupported,
                  "Cannot find position for Coordinate origin of " + ToText(damage.coordinateOrigin));
    }
    Vector2 offset = damage.GetSpawnPosition();
    if (UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition()) offset = character->Mirrored(offset);
    Vector2 middle = origin + offset;
    // Only x is scattered. An unmirrored offset of (3, 8) from a caster at (10, 0) gives an x
    // around 13 and a y of exactly 8.
    return {SkillUtils::RandomAmplitude(middle.x, damage.xAxisAmplitude, damage.xAxisDensity), middle.y};
}

Vector3 DefaultRangerSkill::FallingPositionOf(const Ref<EventFrame>& ef) const {
    for (const FallingStart& start : launchingPositionForFallingProjectile)
        if (start.ef == ef) return start.position;
    // OnLaunchProjectiles stores the position before it launches, so this is met just by a caller
    // that skips that step.
    Raise(ErrorKind::MissingKey, "A frame that has not fired has no place to fall from");
}

Vector3 DefaultRangerSkill::GetProjectileSpawnAnchorPosition(const RangerDamage& damage) {
    switch (damage.GetSpawnAnchor()) {
        // May be the position at the cast or the present one, as the skill chooses.
        case CoordinateOrigin::CasterPosition: return CharacterPosition();
        case CoordinateOrigin::MapCenterPosition: return SkillUtils::GetMapCenterPosition(environment);
        // The world origin, which turns the frame's spawn position into absolute coordinates.
        case CoordinateOrigin::WorldPosition: return {};
        default:
            Raise(ErrorKind::NotSupported,
                  "Cannot find spawn position for anchor of " + ToText(damage.GetSpawnAnchor()));
    }
}

DefaultRangerSkill::Flight DefaultRangerSkill::FlightAcrossMap(const RangerDamage& damage) const {
    float middleX = (environment->MostRightOfMap() + environment->MostLeftOfMap()) / 2;
    // The ground is measured below the middle of the map. With edges at -10 and 30, ground 0 there
    // and ceiling 12, the center is (10, 6).
    float middleY = (environment->GroundOfMap(middleX) + environment->CeilOfMap()) / 2;
    // The size of the rectangle comes from the frame's amplitudes, not from the map, and the
    // flight runs straight along one axis.
    PerimeterPoint entry = PickRandomPositionInRectPerimeter(damage, {middleX, middleY});
    return {entry.position, entry.inward * damage.speed};
}

// ---- Where they go

// Always to the caster's front, and never steeper than the frame's angle from straight down.
Vector2 DefaultRangerSkill::VelocityTowardTargetWithMaxAngleRestriction(const RangerDamage& damage, Vector3 position) {
    float facing = character->FacingDirection();
    Vector2 velocity = DirectionTowardNearestTarget(position, false) * damage.speed;
    // Judged from the caster, not from the start of the shot, which may lie ahead of him.
    bool isBehind = (TargetPosition(false) - character->Position()).Normalized().x * facing < 0;
    if (isBehind || Angle(velocity, Vector3(0, -1)) <= damage.maxAngleFromDownVector) {
        float steepest = damage.maxAngleFromDownVector * toRadians;
        // The steepest shot allowed, used for a target behind as well. An angle of 30 and speed 10
        // facing right give about (5, -8.66).
        return Vector2{facing * std::sin(steepest), -std::cos(steepest)} * damage.speed;
    }
    // The target is in front of the caster but behind the start of the shot, so x is turned to
    // keep the shot going forward.
    if (velocity.x * facing < 0) velocity.x = -velocity.x;
    return velocity;
}

Vector2 DefaultRangerSkill::VelocityTowardLockedTarget(const RangerDamage& damage, Vector3 position, float facing) {
    // With lockTargetPosition the target is looked up for the first shot alone; without it, for
    // every shot.
    if (!lastTargetPosition || !damage.lockTargetPosition) lastTargetPosition = GetLockedTargetPosition(damage, facing);
    // Scatters the aim onto the edge of the frame's rectangle. The result is stored, so under a
    // lock the next shot scatters around this point.
    lastTargetPosition = PickRandomPositionInRectPerimeter(damage, *lastTargetPosition).position;
    return (*lastTargetPosition - Vector2(position)).Normalized() * damage.speed;
}

Vector2 DefaultRangerSkill::GetLockedTargetPosition(const RangerDamage& damage, float facing) const {
    Ref<Character> target;
    Vector2 aim = TargetPosition(target, false);
    Vector2 offset = damage.lockTargetOffset;
    switch (damage.lockTargetDirection) {
        case HitboxLockTargetDirection::Global: break;
        case HitboxLockTargetDirection::CasterDirection: offset.x *= facing; break;
        // Mirrors the offset by the target's facing: an x of 2 becomes -2 when that is -1. Without
        // a target the caster's facing stands in.
        case HitboxLockTargetDirection::TargetDirection: offset.x *= target ? target->FacingDirection() : facing; break;
    }
    return aim + offset;
}

void DefaultRangerSkill::AimJump(const RangerDamage& damage) {
    if (damage.trajectoryParams.type != ProjectileTrajectoryType::Jump) return;
    auto jump = Cast<JumpTrajectoryConfig>(damage.trajectoryParams.config);
    auto target = SkillUtils::FindTarget(environment, character, jumpTargetSearchRadius, AutoFindTargetMode::Random);
    Vector2 landing{target->Position().x + jump->targetOffsetX, target->Position().y};
    // Measured from the caster in a straight line, height included: a landing point 3 across and 4
    // up gives 5. It is written into the frame's own config, so each new shot replaces the
    // previous distance.
    jump->jumpDistance = (landing - Vector2(character->Position())).Length();
}

// ---- Hits

Ref<DamageInfo> DefaultRangerSkill::ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                                        const Ref<Projectile>& projectile) {
    auto hit = NewDamageInfo(eventFrame, hitTargetId, projectile);
    // The hit reports the collider's full width: a radius of 0.5 gives a size of (1, 1).
    float diameter = 2 * projectile->GetCollider()->Radius();
    hit->collidedProjectileSize = {diameter, diameter};
    hit->playBeHitVfx = ShouldPlayBeHitVfx();
    return hit;
}

float DefaultRangerSkill::AdjustDamageEachTarget(float currentDamage, const Ref<Projectile>& projectile,
                                                 const Ref<Character>&) {
    if (!Penetrates(*projectile)) return currentDamage;
    auto shot = Cast<PenetrateRangerProjectile>(projectile);
    if (shot->NumberOfHit() <= 1) return currentDamage;
    // The first hit deals full damage and each later one is multiplied once more: 100 with a
    // multiplier of 0.8 gives 64 at a NumberOfHit of 3.
    return currentDamage * float(std::pow(double(shot->DamageReductionMultiplier()), shot->NumberOfHit() - 1));
}

void DefaultRangerSkill::OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    DefaultSkill::OnProjectileHitTargets(projectile, hitTargets);
    if (auto shot = Cast<DefaultRangerProjectile>(projectile); shot && ShouldPlayImpactVfx())
        for (Vector3 point : ImpactPositions(projectile, hitTargets)) shot->PlayImpactVfx(point);
    // Comes after the impact effects, which still need the projectile. A penetrating shot flies
    // on, and a skill can spare the others through its hook.
    if (!Penetrates(*projectile) && ShouldDestroyProjectileOnTargetHit()) OnProjectileFinish(projectile);
}

void DefaultRangerSkill::OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) {
    DefaultSkill::OnProjectileHitObstacles(projectile, hitObstacles);
    // The projectile's own setting comes first; the skill's hook is asked just for shots that do
    // not insist on surviving obstacles.
    if (auto shot = Cast<DefaultRangerProjectile>(projectile); shot && shot->DontDestroyOnObstacleHit()) return;
    if (ShouldDestroyProjectileOnObstacleHit()) OnProjectileFinish(projectile);
}

void DefaultRangerSkill::PlayVfx(const Ref<EventFrame>& ef) {
    Guard(LogLevel::Error, [&] {
        const Vfx& vfx = *ef->vfx;
        auto effect = Make<LentEffect>(environment->ObtainSceneObject(vfx.vfxPrefab));
        // Stored before it is placed, so Interrupt can end the effect even if a later step fails.
        vfxs.push_back(effect);
        Vector2 offset = vfx.ignoreCasterDirection ? vfx.offset : character->Mirrored(vfx.offset);
        effect->object->SetPosition(OriginOfVfx(vfx, character, environment) + offset);
        // A caster facing left needs no turning. Facing right, the effect is flipped, and its
        // first child is mirrored if Flip reports failure. With ignoreCasterDirection, Flip is not
        // tried and the child is mirrored directly.
        if (!character->FacesLeft() && (vfx.ignoreCasterDirection || !effect->Flip())) effect->MirrorFirstChild();
        // Called last, so an override finds the effect already placed and turned.
        OnAfterVfxPlayed(ef, effect->object);
    });
}

void DefaultBoomerangSkill::OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    DefaultRangerSkill::OnProjectileHitTargets(projectile, hitTargets);
    // These impacts come on top of the base handling; for other kinds of projectile the cast gives
    // null and the base handling is all.
    if (auto boomerang = Cast<DefaultBoomerangProjectile>(projectile))
        for (Vector3 point : ImpactPosition2(projectile, hitTargets)) boomerang->PlayImpactVfx(point);
}

static const SkillClasses<DefaultRangerSkill, DefaultBoomerangSkill> classes;

}
