#pragma once
#include "game/fighters/generic/skill_parts.h"

namespace battle {

struct GroundStrikesInfo {
    RECORD(GroundStrikesInfo)
    FIELD(float, activateTime) = 0;
    FIELD(float, interval) = 0;
    FIELD(int, waveCount) = 0;
    FIELD(float, spawnDelay) = 0;  // from a wave's announcement to its strike
    FIELD(bool, disableSeparateModifier) = false;
};

// Strikes the ground under one enemy after another. Its patterns: all Damage frames, and the effects that are marked
// VfxNotAutoSpawn. Strikes of the first Damage frame bring only the first on-hit effect, the others the later ones.
class Monster75011Skill2 : public SkillWith<DefaultMeleeSkill, GroundStrikesInfo> {
public:
    using SkillWith::SkillWith;
    void AddEventFrame(const Ref<EventFrame>& eventFrame) override;

protected:
    virtual void Activate() { Activate(GetTargetPos()); }
    virtual void Activate(Vector3 targetPos);

    Vector3 GetTargetPos();
    void ActivateDamage(Vector3 targetPos);
    void ActivateDamage(Vector3 targetPos, int index);
    void ActivateVfx(Vector3 targetPos);  // those marked Normal take turns
    void ActivateStartVfx(Vector3 targetPos);
    void ActivateBreakVfx(Vector3 targetPos);

    void OnUpdate(float dt) override;
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& damageInfo) override;
    void OnProjectileCreated(const Ref<Projectile>& projectile) override;
    void OnVfxPlayed(const Ref<EventFrame>& fromEventFrame, int vfxId, const Ref<GameObject>& vfx) override;
    bool ShouldPlayBeHitVfx(const Ref<EventFrame>&, const Ref<Projectile>&) override { return false; }

private:
    Ref<Character> FindTarget();
    Ref<EventFrame> GetVfx();
    void ScheduleEffect(const Ref<EventFrame>& pattern, float delay, Vector3 targetPos);

    std::vector<Ref<EventFrame>> damageEventFrames, vfxEventFrames, startupVfxEventFrames, breakVfxEventFrames;
    float interval = info.activateTime;
    int waveIndex = 0;
    std::size_t vfxIndex = 0;
    std::vector<int> checkedTargetIds;
    std::vector<Vector3> damagePos;  // oldest first
    std::map<const EventFrame*, int> mappingDamageFrameIndex;
    PlannedEffects<> mappingVfxToPos;
};

}
