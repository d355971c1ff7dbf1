// What the orchard grows against the hero: the bramble boar's roots and the spore lamp's puffballs.
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/battle/world/entity_world.h"
#include "game/fighters/generic/animation_window.h"
#include "game/fighters/generic/skill_parts.h"
#include "game/fighters/generic/spawner_skill.h"

namespace battle {

namespace {

Ref<Modifier> ShackleOf(const Ref<Character>& fighter) { return fighter->FindModifier(ModifierType::Shackle); }

// Accepts an empty reference, which counts as not shackled.
bool IsShackled(const Ref<Character>& fighter) { return fighter && ShackleOf(fighter); }

// Stays where it came up, and draws those whom it holds onto itself.
class StandStillDragTrajectory : public StandstillTrajectory {
public:
    using StandstillTrajectory::StandstillTrajectory;
    // Starts a pull of 0.15 seconds. Pivot and offset are shared by the targets, so a new target
    // replaces the values of those before him.
    void AddTarget(const Ref<Character>& target, Vector3 pivot, Vector3 fromPivot) {
        targets.push_back(target);
        pivotPos = pivot;
        offset = fromPivot;
        dragDuration = DEFAULT_DURATION;
    }
    void RemoveTarget(const Ref<Character>& target) { std::erase(targets, target); }
    void ClearTarget() { targets.clear(); }

    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override {
        StandstillTrajectory::Update(dt, projectile, currentPosition);
        if (dragDuration <= 0) return;
        // The offset shrinks with the time left, so after 0.075 seconds the target is halfway to
        // the pivot. One whose shackle has gone is no longer moved.
        dragDuration -= dt;
        for (const Ref<Character>& target : targets)
            if (IsShackled(target)) target->SetPosition(pivotPos + offset * ShareOf(dragDuration, DEFAULT_DURATION));
    }

private:
    static constexpr float DEFAULT_DURATION = 0.15f;

    Characters targets;
    Vector3 pivotPos, offset;
    float dragDuration = 0;
};

struct RootsInfo {
    RECORD(RootsInfo)
    FIELD(float, minRange) = 0;
    // Limits how far from the caster a root is aimed, before the random spread is added.
    FIELD(float, maxRange) = 0;
    FIELD(float, activateTime) = 0;
    FIELD(float, spawnInterval) = 0;
    FIELD(float, spawnDelay) = 0;  // from a root's first sign to its grip
    FIELD(int, rootCount) = 0;
    FIELD(std::string, rootVfxPath);  // not read
    FIELD(float, slowFrom) = 0;
    FIELD(float, slowTo) = 0;
    FIELD(float, slowSpeed) = 1;
    FIELD(int, spawnIntervalMode) = 0;  // 0: the listed intervals in turn, 1: drawn ones
    FIELD(std::vector<float>, spawnIntervals);
    FIELD(float, spawnIntervalAmplitude) = 0;
    FIELD(int, spawnIntervalDensity) = 1;
    FIELD(float, rootPosAmplitude) = 0;
    FIELD(int, rootPosDensity) = 1;
    FIELD(float, padding) = 0;
};

// Root after root comes up under an enemy, until one holds him. The first Damage frame is their pattern, and so are
// the effects marked VfxNotAutoSpawn.
class Monster4005Skill2 : public SkillWith<DefaultMeleeSkill, RootsInfo> {
public:
    using SkillWith::SkillWith;

    // The first Damage frame and the marked effects are kept back as patterns. If two effects have
    // the same mark, the later one replaces the earlier.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->damage && !damageFrame) damageFrame = ef;
        else if (auto mark = TagOf<VfxNotAutoSpawn>(*ef)) PatternOf(mark->vfxType) = ef;
        else SkillWith::AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        caster->AdjustAllAnimationSpeed(AnimationWindow::originalAnimSpeed);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        SkillWith::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
        // One catch for each root, and only its first target. His present shackle is noted, so
        // that Holds can tell a new grip from one that he already had.
        if (hitTargets.empty() || !hitTargets[0] || CatchOf(projectile) != hitProjectiles.end()) return;
        hitProjectiles.push_back({projectile, hitTargets[0], ShackleOf(hitTargets[0])});
    }

    // The cast need not wait for the remaining roots once an enemy is held.
    bool IsChannelingFinish() const override { return SkillWith::IsChannelingFinish() || isRooted; }

    void Interrupt() override {
        SkillWith::Interrupt();
        character->AdjustAllAnimationSpeed(AnimationWindow::originalAnimSpeed);
    }

private:
    struct Catch {
        Ref<Projectile> root;
        Ref<Character> target;
        Ref<Modifier> older;  // what has held him already

        // Compares the modifiers themselves: a target who bears only the shackle he had when the
        // root hit him is not held by this root.
        bool Holds() const { return IsShackled(target) && ShackleOf(target) != older; }
    };
    static constexpr std::string_view dragKey = "Drag";

    // Returns a reference, so that AddEventFrame can fill the slot through it. Any type other than
    // Normal and Break goes to the startup slot.
    Ref<EventFrame>& PatternOf(VfxType type) {
        if (type == VfxType::Normal) return vfxFrame;
        return type == VfxType::Break ? breakVfxFrame : startupVfxFrame;
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        // Stops the calling of new roots only; those already scheduled still come up.
        if (!isRooted) CountDownToRoot(dt);
        window.Update(Elapsed(), *character);
        // Asked in each tick, because the shackle may come later than the hit that is recorded
        // with it.
        HoldFirstShackled();
    }

    // ---- Coming up

    void CountDownToRoot(float dt) {
        interval -= dt;
        if (interval > 0 || waveIndex >= info.rootCount) return;
        // Drawn before the index rises, so the first root is followed by the first listed
        // interval. With 1 and 0.5 listed, the gaps are 1, 0.5, 1 and so on, after a first wait of
        // activateTime.
        interval = GetSpawnInterval();
        ++waveIndex;
        SpawnRoot();
    }

    float GetSpawnInterval() const {
        constexpr int drawn = 1;
        // An empty list falls back to drawn intervals whatever the mode, which also keeps the
        // modulo below from dividing by zero.
        if (info.spawnIntervals.empty() || info.spawnIntervalMode == drawn)
            return SkillUtils::RandomAmplitude(info.spawnInterval, info.spawnIntervalAmplitude,
                                               info.spawnIntervalDensity);
        return info.spawnIntervals[std::size_t(waveIndex) % info.spawnIntervals.size()];
    }

    void SpawnRoot() {
        Vector3 here = character->Position();
        float behind = SkillUtils::RandomAmplitude(GetTargetRelativePos(), info.rootPosAmplitude, info.rootPosDensity);
        // The distance counts as positive behind the caster. At 10, facing right with an enemy at
        // 14, it is -4 and x becomes 14; facing left it is 4 and x is 14 again.
        float x = SkillUtils::ClampXByMap(here.x - behind * character->FacingDirection(), info.padding, *environment);

        auto root = EventFrame::CloneFromOtherDamageWithMeleeProjectile(damageFrame);
        // The grip comes spawnDelay after the root's pattern time, while the startup effect below
        // goes without that delay and so gives the warning.
        root->SetFrame(damageFrame->Frame() + info.spawnDelay + Elapsed());
        // The place travels in the frame itself, and OnProjectileCreated reads it from there, so
        // roots may come up in any order.
        root->damage->SetWorldPosition({x, here.y});
        SkillWith::AddEventFrame(root);
        SkillWith::AddEventFrame(effects.Plan(startupVfxFrame, startupVfxFrame->Frame() + Elapsed(), {x, 0, here.z}));
    }

    float GetTargetRelativePos() const {
        constexpr float searchRadius = 777;
        auto target = SkillUtils::FindTarget(environment, character, searchRadius, AutoFindTargetMode::Random);
        float away = target->Position().x - character->Position().x;
        // With a range from 2 to 6, an enemy 1 away gives 2 and one 9 away gives 6. One at exactly
        // the caster's x counts as being on the right.
        float distance = std::abs(away) < info.minRange ? info.minRange : std::min(std::abs(away), info.maxRange);
        return (away < 0 ? distance : -distance) * character->FacingDirection();
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        Vector2 place = SkillUtils::GetEventFrameOfProjectile(projectile)->damage->GetSpawnPosition();
        auto drag = Make<StandStillDragTrajectory>(place);
        projectile->SetTrajectory(drag);
        // Stored on the projectile so that DragOf can find the trajectory again when the root
        // catches someone or ends.
        projectile->PutExtras(dragKey, drag);
    }

    void OnVfxPlayed(const Ref<EventFrame>& ef, int, const Ref<GameObject>& vfx) override {
        if (auto place = effects.Take(ef)) vfx->SetLocalPosition(*place);
    }

    // ---- Holding and crumbling

    void HoldFirstShackled() {
        // Any shackle on a caught target ends the calling of roots, even an older one. The search
        // below is stricter and asks for a grip that is new since the hit.
        isRooted |= std::ranges::any_of(hitProjectiles, IsShackled, &Catch::target);
        auto held = std::ranges::find_if(hitProjectiles, &Catch::Holds);
        if (held == hitProjectiles.end()) return;
        // Copied out, because the erase below makes the iterator invalid. One catch is handled per
        // tick; others wait for the next.
        const auto root = held->root;
        const auto target = held->target;
        ShowAt(*root, vfxFrame);
        hitProjectiles.erase(held);
        rootedProjectiles.push_back(root);
        // He is drawn to the root's x and to his own spawn height and depth. With the root at 14
        // and him at 14.6, the x offset starts at 0.6 and shrinks to nothing.
        Vector3 pivot{root->Position().x, target->SpawnPosition().y, target->SpawnPosition().z};
        if (auto drag = DragOf(*root)) drag->AddTarget(target, pivot, target->Position() - pivot);
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& root) override {
        SkillWith::OnProjectileFinishEvent(root);
        bool hasHeld = std::ranges::count(rootedProjectiles, root) > 0;
        // A root can finish before HoldFirstShackled has seen its grip, so the catch is judged
        // once more here; otherwise a root that did hold would show the crumbling effect.
        if (auto caught = CatchOf(root); caught != hitProjectiles.end()) {
            hasHeld = caught->Holds();
            isRooted |= hasHeld;
            hitProjectiles.erase(caught);
        }
        if (!hasHeld) ShowAt(*root, breakVfxFrame);
        // Ends a pull that is still under way, so the target is not moved by a root that has
        // finished.
        if (auto drag = DragOf(*root)) drag->ClearTarget();
    }

    void ShowAt(const Projectile& root, const Ref<EventFrame>& pattern) {
        SkillWith::AddEventFrame(effects.Plan(pattern, 0, {root.Position().x, 0, root.Position().z}));
    }

    std::vector<Catch>::iterator CatchOf(const Ref<Projectile>& root) {
        return std::ranges::find_if(hitProjectiles, [&](const Catch& caught) { return caught.root == root; });
    }

    static Ref<StandStillDragTrajectory> DragOf(const Projectile& root) {
        return Cast<StandStillDragTrajectory>(root.FindExtras(dragKey));
    }

    Ref<EventFrame> damageFrame, vfxFrame, breakVfxFrame, startupVfxFrame;
    AnimationWindow window{info.slowFrom, info.slowTo, info.slowSpeed};
    PlannedEffects<> effects;
    float interval = info.activateTime;
    int waveIndex = 0;
    std::vector<Catch> hitProjectiles;
    Projectiles rootedProjectiles;
    bool isRooted = false;
};

struct SporesInfo {
    RECORD(SporesInfo)
    FIELD(int, maxMonster) = 0;
    FIELD(float, minInterval) = 0;
    FIELD(float, maxInterval) = 0;
    FIELD(std::vector<float>, spawnIntervals);  // by the number alive; none: drawn between minInterval and maxInterval
};

// Keeps so many minions alive, calling them one at a time. Its first two effects are those of call and arrival.
class Monster4007Skill1 : public DefaultSpawnerSkill {
public:
    using Extras = SporesInfo;

    explicit Monster4007Skill1(const Dependencies& given)
        : DefaultSpawnerSkill(given), info(given.skillData.skillConfig->Extras<SporesInfo>()) {
        // Done in the body because GetInterval reads spawnedCount, which is declared after
        // spawnTime and would not have its value yet in an initializer.
        spawnTime = GetInterval();
    }

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->vfx && !vfxFrame) vfxFrame = ef;
        else if (ef->vfx && !onMobVfxFrame) onMobVfxFrame = ef;
        else Skill::AddEventFrame(ef);
    }

private:
    void OnUpdate(float dt) override {
        DefaultSpawnerSkill::OnUpdate(dt);
        // Comes after the spawning, so a place freed in this tick is filled in a later one at the
        // earliest.
        CountFirstLoss();
    }

    void UpdateSpawn(float) override {
        for (Brood& brood : broods) {
            // Two limits apply: each brood has a total that deaths do not give back, while
            // maxMonster bounds those counted at the same time.
            if (brood.spawnCount >= brood.ef->spawnMonster->spawnMonsterCount) continue;
            // The wait is measured from the brood's own time. A call raises spawnTime at once, so
            // the next brood in the loop is checked against the new value.
            if (spawnTime <= Elapsed() - brood.spawnTime && spawnedCount < info.maxMonster) Summon(brood);
        }
    }

    void Summon(Brood& brood) {
        // Counted before the minion appears, so that calls still under way fill their places, and
        // before GetInterval, which chooses by this number. With intervals 1, 2, 4 the first call
        // is due at 1 and the second at 3.
        ++spawnedCount;
        PlaySpawnEffect();
        Caster()->PlayAnimation("Skill1");
        Caster()->QueueAnimation("Idle");
        Spawn(brood.ef);
        ++brood.spawnCount;
        spawnTime += GetInterval();
    }

    void PlaySpawnEffect() {
        if (!vfxFrame) return;
        auto call = EventFrame::CloneFromOtherVfx(vfxFrame);
        call->SetFrame(0);
        // Bypasses the override above, which would keep this copy as the arrival effect if none
        // had been given.
        Skill::AddEventFrame(call);
    }

    void OnSpawn(const Ref<EventFrame>&, const Ref<GameObject>& minion) override {
        if (!minion) return;
        spawnedMonster.push_back(minion);
        if (onMobVfxFrame) Skill::AddEventFrame(effects.Plan(onMobVfxFrame, 0, minion->Position()));
    }

    void OnVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& effect) override {
        if (auto place = effects.Take(ef)) effect->SetPosition(*place);
    }

    // Handles one loss per tick, so three that fall together are taken off over three ticks, and
    // each starts the wait again.
    void CountFirstLoss() {
        auto lost = std::ranges::find_if(spawnedMonster, IsLost);
        if (lost == spawnedMonster.end()) return;
        spawnedMonster.erase(lost);
        --spawnedCount;
        // The wait starts from now, with the lowered count: with intervals 1, 2, 4, a loss at 10
        // that leaves one minion sets 12.
        spawnTime = Elapsed() + GetInterval();
    }

    // A minion that is switched off, or has no entity or health, counts as lost just like a dead
    // one.
    static bool IsLost(const Ref<GameObject>& minion) {
        if (!minion || !minion->Active()) return true;
        Ref<Entity> entity = minion->Get<EntityReference>()->entity;
        auto health = entity ? entity->GetComponent<HealthComponent>() : nullptr;
        return !health || !health->IsAlive();
    }

    float GetInterval() const {
        if (info.spawnIntervals.empty()) return BattleUtils::RandomRange(info.minInterval, info.maxInterval);
        // Counts past the end of the list use its last interval: with three listed, five minions
        // still take the third.
        return info.spawnIntervals[std::min(std::size_t(spawnedCount), info.spawnIntervals.size() - 1)];
    }

    const SporesInfo info;
    Ref<EventFrame> vfxFrame, onMobVfxFrame;
    PlannedEffects<> effects;
    // Only those that have arrived, so it can be shorter than spawnedCount.
    std::vector<Ref<GameObject>> spawnedMonster;
    float spawnTime = 0;
    int spawnedCount = 0;  // also those that were called and have not come
};

}

static const SkillClasses<Monster4005Skill2, Monster4007Skill1> classes;

}
