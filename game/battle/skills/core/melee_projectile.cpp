/*
 * Keeps a hitbox on its caster and thins out whom it hits. In each step the base class calls
 * UpdateTrajectory, which places the collider afresh from the caster's position and facing, before
 * it looks for touched characters. For a hitbox outside any part, PickInterestedOnesFrom then cuts
 * that list through one of two filters. Both filters remember earlier hits and measure time by the
 * hitbox's own age.
 */
#include "game/battle/skills/core/melee_projectile.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/damage_records.h"

namespace battle {

// More than a question: a yes also stamps the time, so with a positive interval a second call at
// the same age answers no.
bool MeleeProjectile::MaxEnemyHitCountFilter::CheckValidHitTime(float elapsedTime) {
    if (lastRecognizedElapsedTime && elapsedTime - *lastRecognizedElapsedTime < intervalBetweenHit) return false;
    lastRecognizedElapsedTime = elapsedTime;
    return true;
}

// With 2 per hit, 3 waves and an interval of 0.5, five touched at age 0.1 yield the nearest two,
// age 0.3 yields none, age 0.7 the second wave. This relies on touched being sorted nearest first.
Characters MeleeProjectile::MaxEnemyHitCountFilter::FilterForThisHit(float elapsedTime, const Characters& touched) {
    if (!CheckValidHitTime(elapsedTime) || IsMaxNumberOfHitExceeded()) return {};
    ++waves;
    return Characters(touched.begin(), touched.begin() + std::clamp(maxEnemyHitCountPerHit, 0, int(touched.size())));
}

Characters MeleeProjectile::HitIntervalAndHitCountFilter::TakeAction(float elapsed, const Characters& touched) {
    Characters admitted;
    for (const Ref<Character>& character : touched) {
        auto known = std::ranges::find_if(hits, [&](const Hits& entry) { return entry.character == character; });
        Hits& soFar = known != hits.end() ? *known : hits.emplace_back(Hits{character});
        if (soFar.count >= numberOfHit) continue;
        // The count is tested first because time starts at 0, which would otherwise hold back a
        // first hit at an age below the interval.
        if (soFar.count > 0 && elapsed - soFar.time < intervalBetweenHit) continue;
        soFar.time = elapsed;
        ++soFar.count;
        admitted.push_back(character);
    }
    return admitted;
}

MeleeProjectile::MeleeProjectile(const HitboxSetup& setup, const MeleeDamage& damage)
    : Projectile(setup.skill, setup.collision, setup.collider, setup.filter, damage.delayHandleObstacleCollision,
                 damage.delayHandleObjectCollision),
      character(setup.caster),
      timeToLive(damage.timeToLive),
      impactVfxPrefab(damage.meleeImpactVfxPrefab),
      effectPool(setup.effectPool),
      ignoreHeroPosOnYAxis(damage.meleeIgnoreHeroPosOnYAxis),
      firstPosition(setup.firstPosition),
      firstFacing(setup.firstFacing),
      maxEnemyHitCountFilter(setup.filter.maxEnemyHitCount, setup.filter.numberOfHit, setup.filter.intervalBetweenHit),
      hitIntervalAndHitCountFilter(setup.filter.numberOfHit, setup.filter.intervalBetweenHit) {}

void MeleeProjectile::UpdateTrajectory(float dt) {
    auto facing = character->FacesLeft() ? Direction::Left : Direction::Right;
    Vector3 base = character->Position();
    if (trajectory) {
        facing = trajectory->AdjustCharacterFacingDirectionParam(facing, firstFacing);
        base = trajectory->AdjustCharacterPositionParam(base, firstPosition);
    }
    if (ignoreHeroPosOnYAxis) base = BattleUtils::ClampPositionToGround(base);

    // Offsets are authored for a caster facing left, so an x of -1.5 stays as it is for him and
    // becomes 1.5 when he faces right; the angle changes sign with it.
    float mirror = -float(int(facing));
    Vector3 relative = collider->RelativePositionToCharacter();
    collider->SetWorldPosition(base + Vector3(relative.x * mirror, relative.y, relative.z));
    collider->SetWorldRotation(collider->RelativeEulerAngle() * mirror);
    // Runs after the placement, which starts from the caster again in every step, so a shift made
    // here does not add up by itself.
    if (trajectory) trajectory->Update(dt, this, Position());
}

Characters MeleeProjectile::PickInterestedOnesFrom(const Characters& touched) {
    if (ShouldFilterMaxEnemyHitCount()) return hitIntervalAndHitCountFilter.TakeAction(AgeInSeconds(), touched);
    return maxEnemyHitCountFilter.FilterForThisHit(AgeInSeconds(), touched);
}

Ref<Projectile::Trajectory> MeleeProjectile::GetTrajectory() const {
    Raise(ErrorKind::NotImplemented, "A hitbox does not hand out its trajectory");
}

void MeleeProjectile::PlayImpactVfx(Vector3 position) {
    if (!IsImpactVfxPlayable()) return;
    Guard(LogLevel::Error, [&] { effectPool->Obtain(impactVfxPrefab)->SetPosition(position); });
}

}
