/*
 * Fires waves of projectiles built during the cast from pattern frames, and adds a variant whose
 * projectiles are chains that pull their targets along. AddEventFrame keeps the patterns, OnCast
 * chooses the first burst, and OnUpdate schedules a frame for each shot of a wave and then
 * prepares the next wave. A shot's wait and an effect's place are stored under their frames and
 * looked up again once the projectile or the effect exists. The chain skill builds on this, puts
 * in its own trajectory and records which chain holds which target.
 */
#include "game/fighters/monsters/bursts.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"

namespace battle {

static constexpr float straightUp = 90;

// ---- Bursts

void Monster2000001Skill1_1::CustomTrajectory::Update(float dt, const Ref<Projectile>& projectile,
                                                      Vector3 currentPosition) {
    if (elapsedTime == 0) startPos = currentPosition;
    elapsedTime += dt;
    // Puts the projectile back on its start until the wait is over; from then on this trajectory
    // no longer moves it.
    if (standbyTime > elapsedTime) projectile->SetPosition(startPos);
}

// Damage frames are kept as patterns and not played themselves. Their order matters, since
// projectileIndex counts them from 1.
void Monster2000001Skill1_1::AddEventFrame(const Ref<EventFrame>& frame) {
    if (frame->Type() == EventType::Damage) return damageEventFrame.push_back(frame);
    auto mark = FirstMarkOf(*frame);
    if (!mark || vfxStartupEventFrame) SkillWith::AddEventFrame(frame);
    else if (mark == VfxType::Startup) vfxStartupEventFrame = frame;
}

void Monster2000001Skill1_1::OnCast(const Ref<Character>& caster) {
    const float scaleTime = skillConfig->TimeScale();
    // Read before the base cast and before the speed is changed below, so that the caster gets
    // back the speed it came with.
    originScaleTime = caster->GetAnimationSpeed();
    SkillWith::OnCast(caster);
    // A faster animation brings the first wave sooner: a time of 1 at a scale of 2 becomes 0.5.
    intervalWave = info.starupTime / scaleTime;
    spawnerList = pool = PatternPool();
    // Drawn once for each cast, so its waves share it. It must come before GetWave, which uses
    // both this and the pool.
    randomInitialAngle = SkillUtils::RandomAmplitude(0, info.initialAngleAmplitude, info.initialAngleDensity);
    GetWave();
    caster->SetAnimationSpeed(scaleTime);
}

bool Monster2000001Skill1_1::IsChannelingFinish() const {
    bool isFinish = SkillWith::IsChannelingFinish();
    if (isFinish) RestoreAnimationSpeed();
    return isFinish;
}

void Monster2000001Skill1_1::RestoreAnimationSpeed() const {
    // The exchange empties the store, so IsChannelingFinish may be asked again and again: the
    // speed is restored once, and a later one is not overwritten.
    if (auto speed = std::exchange(originScaleTime, {})) character->SetAnimationSpeed(*speed);
}

std::vector<int> Monster2000001Skill1_1::PatternPool() const {
    if (info.spawnerPickingMode != SpawnerPickingMode::Random) return IndicesIn(info.spawnerList);
    std::vector<int> indices;
    for (int i = 0; i < std::ssize(info.spawnInfos); ++i) indices.push_back(i);
    return indices;
}

// Sequential goes round the pool: {2, 0, 1} gives 2, 0, 1, 2. RandomInList uses up its entries
// before it refills; Random removes nothing, so a pattern may come twice running.
int Monster2000001Skill1_1::PickPattern() {
    if (pool.empty()) Raise(ErrorKind::BadData, "A burst needs a pattern");
    if (info.spawnerPickingMode == SpawnerPickingMode::Sequential) return pool[currentSpawnerIndex++ % pool.size()];
    if (spawnerList.empty()) spawnerList = pool;
    auto drawn = spawnerList.begin() + BattleUtils::RandomRangeInteger(0, int(spawnerList.size()));
    int pattern = *drawn;
    if (info.spawnerPickingMode == SpawnerPickingMode::RandomInList) spawnerList.erase(drawn);
    return pattern;
}

void Monster2000001Skill1_1::GetWave() {
    currentSpawnInfo = &info.spawnInfos.at(std::size_t(PickPattern()));
    InitVelocities();
}

void Monster2000001Skill1_1::InitVelocities() {
    const auto& burst = *currentSpawnInfo;
    velocities.clear();
    // A lone shot flies straight up whatever the angles are, and does not reach the division by
    // one less than the count.
    if (burst.projectileCount == 1) return velocities.push_back({0, 1});
    const float sweep = burst.spawnAngle * float(burst.spawnMode);
    // With a sweep of 60 and the other two angles 0, three shots go out at 120, 90 and 60 degrees.
    const float first = straightUp + burst.initialAngle + randomInitialAngle + sweep / 2;
    for (int i = 0; i < burst.projectileCount; ++i)
        velocities.push_back(DirectionAt(first - sweep / float(burst.projectileCount - 1) * float(i)));
}

void Monster2000001Skill1_1::OnUpdate(float dt) {
    SkillWith::OnUpdate(dt);
    intervalWave -= dt;
    if (waveCount >= info.waveCount || intervalWave > 0) return;
    // The whole wave is scheduled in this one update; spawnInterval spreads the times of its
    // frames.
    for (int i = 0; i < currentSpawnInfo->projectileCount; ++i) SpawnProjectile(i);
    if (++waveCount >= info.waveCount) return;
    intervalWave = info.waveInterval;
    GetWave();
}

void Monster2000001Skill1_1::SpawnProjectile(int index) {
    const auto& burst = *currentSpawnInfo;
    const Vector2 direction = velocities[std::size_t(index)];
    const Vector2 position = burst.spawnCenter + direction * burst.spawnRadius;
    const float time = Elapsed() + burst.spawnInterval * float(index);

    const auto& pattern = damageEventFrame.at(std::size_t(burst.projectileIndex - 1));
    auto shot = EventFrame::CloneFromOtherDamageWithRangerProjectile(pattern);
    shot->damage->SetSpawnPosition(position);
    shot->rangerDamage->rangerProjectileVelocity = direction * burst.projectileSpeed;
    shot->SetFrame(time + info.delaySpawnProjectile);
    // Passes by this class's own AddEventFrame, which would store the shot as another pattern.
    DefaultSkill::AddEventFrame(shot);

    // Shots that leave together wait for the ones still to come: 4 of them with a spawnInterval of
    // 0.1 and a delayLaunch of 0.5 wait 0.8, 0.7, 0.6 and 0.5, which makes up for their later
    // creation.
    const int awaited = burst.launchMode == LaunchMode::Together ? burst.projectileCount - 1 - index : 0;
    mappingProjectileDelay[shot.Raw()] = burst.delayLaunch + burst.spawnInterval * float(awaited);
    if (vfxStartupEventFrame)
        ScheduleEffect(vfxStartupEventFrame, time, position + Vector2(character->Position()), direction);
}

void Monster2000001Skill1_1::ScheduleEffect(const Ref<EventFrame>& pattern, float time, Vector2 position,
                                            Vector2 direction) {
    DefaultSkill::AddEventFrame(mappingVfxPositions.Plan(pattern, time, {position, direction}));
}

void Monster2000001Skill1_1::OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) {
    auto placing = mappingVfxPositions.Take(ef);
    if (!placing) return;
    vfx->SetPosition(placing->position);
    // An effect without a turn stands for straight up, so a direction to the right, 0 degrees,
    // gives -90.
    vfx->SetEulerAngles({0, 0, AngleOf(placing->direction) - straightUp});
}

void Monster2000001Skill1_1::OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) {
    auto wait = mappingProjectileDelay.find(SkillUtils::GetEventFrameOfProjectile(projectile).Raw());
    if (wait != mappingProjectileDelay.end()) SetTrajectory(projectile, wait->second);
}

void Monster2000001Skill1_1::SetTrajectory(const Ref<Projectile>& projectile, float delay) {
    projectile->SetTrajectory(Make<CustomTrajectory>(delay));
}

// ---- Chains

void Monster2000001Skill1_2::DragTrajectory::AddTarget(const Ref<Character>& target, Vector3 fromChain) {
    targets.push_back(target);
    offsetLength = fromChain.Length();
    offset = fromChain.Normalized();
    dragDuration = DEFAULT_DURATION;
}

void Monster2000001Skill1_2::DragTrajectory::Update(float dt, const Ref<Projectile>& projectile,
                                                    Vector3 currentPosition) {
    using enum ModifierType;
    CustomTrajectory::Update(dt, projectile, currentPosition);
    if (stopPos) projectile->SetPosition(*stopPos);
    if (dragDuration > 0) dragDuration -= dt;
    // A target that is neither shackled nor stunned stays in the list but is not moved.
    for (const Ref<Character>& target : targets)
        if (target && (SkillUtils::IsTargetHasCC(target, Shackle) || SkillUtils::IsTargetHasCC(target, Stun)))
            Drag(target, projectile->Position());
}

void Monster2000001Skill1_2::DragTrajectory::Drag(const Ref<Character>& target, Vector3 head) const {
    auto entity = entityWorld->GetEntity(target->Id());
    if (!entity) return;
    const Vector3 feet = target->Position();
    const Vector3 body = entity->GetComponent<CachingComponent>()->GetBodyPosition();
    // Brings the body, not the feet, to the chain's head, while the first offset shrinks with the
    // time left: a length of 2 is down to 1 at half the duration.
    Vector3 place = head + (feet - body) + offset * offsetLength * (dragDuration / DEFAULT_DURATION);
    if (target->IsOnGround()) place.y = feet.y;
    target->SetPosition(place);
}

void Monster2000001Skill1_2::AddEventFrame(const Ref<EventFrame>& frame) {
    auto mark = FirstMarkOf(*frame);
    if (!mark) Monster2000001Skill1_1::AddEventFrame(frame);
    else if (mark == VfxType::Break) vfxBreakEventFrames.push_back(frame);
}

void Monster2000001Skill1_2::SetTrajectory(const Ref<Projectile>& projectile, float delay) {
    auto chain = Make<DragTrajectory>(delay, entityWorld);
    projectile->SetTrajectory(chain);
    trajectories[projectile.Raw()] = chain;
}

void Monster2000001Skill1_2::OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile,
                                                                const Characters& hitTargets) {
    Monster2000001Skill1_1::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
    auto chain = trajectories.find(projectile.Raw());
    if (chain == trajectories.end()) return;
    for (const Ref<Character>& target : hitTargets) {
        // The former chain lets go first, so that two chains do not pull one target; if it is the
        // same chain, the removal keeps the target from being listed twice.
        if (auto former = std::exchange(shackledTargets[target.Raw()], chain->second)) former->RemoveTarget(target);
        chain->second->AddTarget(target, target->Position() - projectile->Position());
    }
}

void Monster2000001Skill1_2::PostModifierInfoAddition(const Ref<EventFrame>&, const Ref<DamageInfo>& damageInfo) {
    // A target in the air keeps the first modifier, one on the ground the second.
    damageInfo->KeepModifierAt(damageInfo->target->GetComponent<SkillComponent>()->character->IsOnGround() ? 1 : 0);
}

void Monster2000001Skill1_2::OnProjectileHitObstacles(const Ref<Projectile>& projectile,
                                                      const Obstacles& hitObstacles) {
    Monster2000001Skill1_1::OnProjectileHitObstacles(projectile, hitObstacles);
    projectile->SetEnabledCollision(false);
    auto chain = trajectories.find(projectile.Raw());
    // A chain that has stopped already returns here, so its break effects are scheduled once.
    if (chain == trajectories.end() || chain->second->IsStopped()) return;
    chain->second->Stop(projectile->Position());
    for (const Ref<EventFrame>& pattern : vfxBreakEventFrames)
        ScheduleEffect(pattern, 0, projectile->Position(), projectile->Velocity());
}

static const SkillClasses<Monster2000001Skill1_1, Monster2000001Skill1_2> classes;

}
