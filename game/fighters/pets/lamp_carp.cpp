// Halo, the lamp carp.
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

struct LampRingInfo {
    RECORD(LampRingInfo)
    FIELD(float, activateTime) = 0;
    FIELD(int, projectileCount) = 0;
    // Seconds between one lamp and the next.
    FIELD(float, spawnInterval) = 0;
    FIELD(float, initialAngle) = 0;
    FIELD(float, radius) = 0;
    // Degrees per second. The facing at the cast gives it its sign, so the ring turns the other
    // way when cast to the left.
    FIELD(float, circularSpeed) = 0;
    FIELD(float, refreshTime) = 0;  // 0: a lamp that has gone out stays out
    FIELD(Vector2, offset);
};

// Lamps light one by one round the caster, then circle it together. Its patterns: the last Damage frame, and the
// first Vfx frame, which marks where each of the first lamps appears.
class Monster75012Skill2 : public SkillWith<DefaultRangerSkill, LampRingInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        // No Damage frame reaches the base from here, only the clones made in SpawnProjectile. Vfx
        // frames after the first do pass through.
        if (ef->Type() == EventType::Damage) damageFrame = ef;
        else if (ef->Type() == EventType::Vfx && !vfxFrame) vfxFrame = ef;
        else DefaultSkill::AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        // Kept for the whole skill, so turning round later does not reverse the ring. All the
        // values set here must be in place before Refresh, which computes places and times from
        // them.
        startDirection = caster->FacingDirection();
        baseAngle = info.initialAngle + (startDirection > 0 ? 0.0f : 180.0f);
        // The ring stands still until the last lamp has had its interval: activateTime 0.5 with 4
        // lamps at 0.2 gives 1.3 seconds.
        delayStart = info.activateTime + GetDelayTrajectory(0);
        refreshInterval = info.refreshTime;
        Refresh();
    }

private:
    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        // From the end of the wait the base angle turns at the speed given to the lamps, so a lamp
        // relit later fits into its gap in the moving ring.
        if (IsDelayStartTrajectory()) delayStart -= dt;
        else baseAngle += info.circularSpeed * startDirection * dt;
        CountDownToRefresh(dt);
        for (const Ref<Projectile>& lamp : LiveProjectiles())
            if (auto circle = Cast<CircularTrajectory>(lamp->GetTrajectory()))
                circle->UpdateCenterPos(character->Position());
    }

    void CountDownToRefresh(float dt) {
        if (refreshInterval <= 0) return;
        refreshInterval -= dt;
        if (refreshInterval > 0) return;
        // Starts again from the full time, and any overshoot of the last step is not carried over.
        refreshInterval = info.refreshTime;
        Refresh();
    }

    // ---- The places of the ring

    bool IsDelayStartTrajectory() const { return delayStart > 0; }
    // Earlier lamps wait longer so that all set off together. With 4 lamps at 0.2, lamp 0 waits
    // 0.8 and lamp 3, lit 0.6 later, waits 0.2.
    float GetDelayTrajectory(int index) const { return info.spawnInterval * float(info.projectileCount - index); }
    Vector2 GetSpawnPos(int index) const { return info.offset + DirectionAt(GetCurrentAngle(index)) * info.radius; }

    float GetCurrentAngle(int index) const {
        // Integer division: 7 lamps stand 51 degrees apart, and the last gap is 54. The test
        // avoids dividing by zero.
        const int wholeDegrees = info.projectileCount == 0 ? 0 : 360 / info.projectileCount;
        return baseAngle + float(index * wholeDegrees) * startDirection;
    }

    CircularTrajectoryConfig GenerateTrajectoryConfig(int index) const {
        return {.startAngle = GetCurrentAngle(index),
                .radius = info.radius,
                .circularSpeed = info.circularSpeed * startDirection,
                .offset = info.offset,
                .delay = IsDelayStartTrajectory() ? GetDelayTrajectory(index) : 0};
    }

    // ---- A lamp's life

    void Refresh() {
        // Slots that burn or are already due are skipped, so repeated calls fill only the gaps.
        for (int index = 0; index < info.projectileCount; ++index)
            if (!indexes.contains(index)) SpawnProjectile(index);
    }

    void SpawnProjectile(int index) {
        const Vector2 pos = GetSpawnPos(index);
        // At the cast the times count from activateTime, and for a relit lamp from now: lamp 3
        // with an interval of 0.2, relit at 10, appears at 10.6.
        const float frame = std::max(Elapsed(), info.activateTime) + info.spawnInterval * float(index);
        auto lamp = EventFrame::CloneFromOtherDamageWithRangerProjectile(damageFrame);
        lamp->damage->SetSpawnPosition(pos);
        lamp->SetFrame(frame);
        DefaultSkill::AddEventFrame(lamp);
        // The clone's address is what later leads from a projectile back to its slot.
        projectileIndexes[lamp.Raw()] = index;
        indexes.insert(index);
        if (IsDelayStartTrajectory() && vfxFrame) SpawnStartupVfx(frame, pos);
    }

    void SpawnStartupVfx(float frame, Vector2 pos) {
        // The place is fixed at planning, so the effect does not follow a caster who moves before
        // it plays.
        DefaultSkill::AddEventFrame(vfxPositions.Plan(vfxFrame, frame, character->Position() + pos));
    }

    void OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) override {
        if (auto place = vfxPositions.Take(ef)) vfx->SetPosition(*place);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        auto slot = projectileIndexes.find(SkillUtils::GetEventFrameOfProjectile(projectile).Raw());
        if (slot == projectileIndexes.end()) return;
        // The angle is computed again here, as the ring may have turned since the lamp was
        // planned. The centre is set before the hand-over, so that the circle does not start
        // without one.
        auto circle = Make<CircularTrajectory>(GenerateTrajectoryConfig(slot->second));
        circle->UpdateCenterPos(character->Position());
        projectile->SetTrajectory(circle);
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override {
        SkillWith::OnProjectileFinishEvent(projectile);
        // Taking out the entry also yields its slot number. Freeing that number lets the next
        // Refresh light the lamp again; projectiles without an entry change nothing.
        if (auto slot = projectileIndexes.extract(SkillUtils::GetEventFrameOfProjectile(projectile).Raw()))
            indexes.erase(slot.mapped());
    }

    bool ShouldPlayBeHitVfx() override { return false; }
    bool ShouldPlayImpactVfx() override { return false; }

    Ref<EventFrame> damageFrame, vfxFrame;
    std::map<const EventFrame*, int> projectileIndexes;
    std::set<int> indexes;  // of the lamps that burn or are due
    PlannedEffects<> vfxPositions;
    float startDirection = 1, baseAngle = 0, delayStart = 1, refreshInterval = 0;
};

}

static const SkillClasses<Monster75012Skill2> classes;

}
