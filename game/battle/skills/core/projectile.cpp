/*
 * Carries a projectile through one step: it moves, collects the characters it may hit, has them
 * filtered, and reports the result to its skill. UpdateCollidedTargets must run first, then either
 * FilterEnemies or the Update of the part it belongs to, then UpdateHit; the list filteredEnemies
 * passes from one to the next. A part does the filtering for several projectiles at once, using
 * one log of hits that they share.
 */
#include "game/battle/skills/core/projectile.h"
#include "engine/core/sort.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/skill.h"

namespace battle {

namespace {

bool Contains(const Characters& characters, const Ref<Character>& character) {
    return std::find(characters.begin(), characters.end(), character) != characters.end();
}

}

Projectile::Projectile(Ref<Skill> skill, Ref<Collision> collision, Ref<Collider> collider,
                       ProjectileTargetFilterParams targetFilterParams, float delayHandleObstacleCollision,
                       float delayHandleObjectCollision)
    : skill(std::move(skill)),
      collision(std::move(collision)),
      collider(std::move(collider)),
      targetFilterParams(targetFilterParams),
      delayHandleObstacleCollision(delayHandleObstacleCollision),
      delayHandleObjectCollision(delayHandleObjectCollision) {}

// Moves even while collision is off or still delayed; only the search for characters waits.
void Projectile::UpdateCollidedTargets(float dt) {
    if (isDestroyed) return;
    elapsed += dt;
    UpdateTrajectory(dt);
    // Asked for after the move, so a kind may create its collider in UpdateTrajectory.
    if (!collider) collider = GetCollider();
    // Cleared before the early return below, or the targets of the last step would be hit again.
    filteredEnemies.clear();
    if (elapsed < delayHandleObjectCollision || !enabledCollision) return;

    Characters collided = collision->FindCharactersCollideWith(collider);
    for (const Ref<Character>& character : collided)
        if (MayHit(*character)) filteredEnemies.push_back(character);
    // The splash needs a direct hit to set it off, so without one it is not even looked for.
    if (filteredEnemies.empty()) return;
    for (const Ref<Character>& character : FindAdditionalCollidedCharacters())
        if (!Contains(collided, character) && MayHit(*character)) filteredEnemies.push_back(character);

    SortByDistanceToCaster();
    std::erase_if(filteredEnemies,
                  [](const Ref<Character>& character) { return character->HasModifier(ModifierType::Vanish); });
}

// The caster is ruled out by id before the groups are compared, so hitAlly never lets a projectile
// hit him.
bool Projectile::MayHit(const Character& character) const {
    const Character& caster = *skill->Caster();
    if (character.Id() == caster.Id()) return false;
    return character.Group() == caster.Group() ? CanHitAlly() : CanHitEnemy();
}

// The filters cut from the end of the list, so this order decides who is hit when there are more
// than the cap allows. Each distance is measured once, before sorting.
void Projectile::SortByDistanceToCaster() {
    if (filteredEnemies.size() < 2) return;
    struct EnemyWithDistanceToCaster {
        float distance;
        Ref<Character> enemy;
    };
    Vector3 caster = skill->Caster()->Position();
    std::vector<EnemyWithDistanceToCaster> measured;
    measured.reserve(filteredEnemies.size());
    for (const Ref<Character>& enemy : filteredEnemies)
        measured.push_back({Distance(caster, enemy->Position()), enemy});
    Sort(measured, [](const auto& a, const auto& b) { return a.distance < b.distance; });
    std::ranges::transform(measured, filteredEnemies.begin(), &EnemyWithDistanceToCaster::enemy);
}

void Projectile::FilterEnemies() {
    if (!filteredEnemies.empty()) filteredEnemies = PickInterestedOnesFrom(filteredEnemies);
}

void Projectile::UpdateHit() {
    if (isDestroyed) return;
    if (filteredEnemies.empty()) return ReportObstaclesAndEnd();

    // A copy, since the skill's reaction to a hit may change filteredEnemies.
    const Characters targets = filteredEnemies;
    Characters newcomers;
    for (const Ref<Character>& target : targets)
        if (!Contains(hitEnemiesSoFar, target)) newcomers.push_back(target);
    // All newcomers are entered before the skill hears of the first, so its reactions find the
    // list complete.
    for (const Ref<Character>& target : newcomers) {
        bool full = ShouldFilterMaxEnemyHitCount() && std::ssize(hitEnemiesSoFar) >= MaxEnemyPerHit();
        if (!full && !Contains(hitEnemiesSoFar, target)) hitEnemiesSoFar.push_back(target);
    }
    // Newcomers are reported one by one, then all targets of the step together, so a newcomer
    // appears in both reports.
    for (const Ref<Character>& target : newcomers) skill->OnProjectileHitTargetsForFirstTime(this, {target});
    skill->OnProjectileHitTargets(this, targets);
}

void Projectile::ReportObstaclesAndEnd() {
    if (elapsed >= delayHandleObstacleCollision) {
        Obstacles obstacles = collision->FindObstaclesCollideWith(collider);
        if (!obstacles.empty()) skill->OnProjectileHitObstacles(this, obstacles);
    }
    if (IsFinish()) skill->OnProjectileFinish(this);
}

// May be called again; OnDestroy still runs once.
void Projectile::Destroy() {
    if (isDestroyed) return;
    isDestroyed = true;
    OnDestroy();
}

Ref<Object> Projectile::GetExtras(std::string_view key) const {
    const Ref<Object>* value = extras.Find(key);
    if (!value) Raise(ErrorKind::MissingKey, fmt::format("Key '{}' is not existed", key));
    return *value;
}

// A key stored with an empty value gives the same answer as an unknown key; GetExtras tells them
// apart.
Ref<Object> Projectile::FindExtras(std::string_view key) const {
    const Ref<Object>* value = extras.Find(key);
    return value ? *value : nullptr;
}

void ProjectilePart::Add(const Ref<Projectile>& projectile) {
    // Upper bound puts equal ids in the order in which they were added.
    auto later = std::ranges::upper_bound(projectiles, projectile->GetHitboxId(), {},
                                          [](const auto& member) { return member->GetHitboxId(); });
    projectiles.insert(later, projectile);
}

// Needs the touched characters of all members for this step. With a cap of 1 and no rehit, if
// hitboxes 1 and 2 both touch A and B, hitbox 1 takes A, B's hit is spent as well, and hitbox 2 is
// left with nobody.
void ProjectilePart::Update(float dt) {
    elapsed += dt;
    for (const Ref<Projectile>& projectile : projectiles) {
        if (projectile->GetFilteredEnemies().empty()) continue;
        Characters admitted;
        for (const Ref<Character>& character : projectile->GetFilteredEnemies()) {
            bool due = LogHit(character, projectile->GetRehitRate());  // one beyond the cap spends its hit too
            if (due && std::ssize(admitted) < projectile->MaxEnemyPerHit()) admitted.push_back(character);
        }
        projectile->SetFilteredEnemies(std::move(admitted));
    }
}

// The first touch always counts. After that a rate of zero or less means never again, and a
// positive one is a wait in authored frames, turned into seconds here. A refused touch leaves
// lastHitTime alone, so steady contact does not put off the next hit.
bool ProjectilePart::LogHit(const Ref<Character>& character, int rehitRate) {
    auto log =
        std::ranges::find_if(charactersAndHitLogs, [&](const HitLog& entry) { return entry.character == character; });
    if (log == charactersAndHitLogs.end()) {
        charactersAndHitLogs.push_back({character, 1, elapsed});
        return true;
    }
    if (rehitRate <= 0 || elapsed - log->lastHitTime < float(rehitRate) / authoredFramesPerSecond) return false;
    ++log->hitCount;
    log->lastHitTime = elapsed;
    return true;
}

void ProjectilePart::Remove(const Ref<Projectile>& projectile) { std::erase(projectiles, projectile); }

}
