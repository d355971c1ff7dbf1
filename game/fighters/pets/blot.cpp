// Blot, the squid.
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

// Puts its first hit box where the nearest enemy stands at the cast. Effects marked VfxNotAutoSpawn wait for SpawnVfx.
class StrikeFromBelow : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

    // The first Damage frame and the marked effects are held back here, because their place is
    // only known at the cast. Everything else, including later Damage frames without a marked
    // effect, goes straight to DefaultSkill.
    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        if (eventFrame->Type() == EventType::Damage && !damageFrame) damageFrame = eventFrame;
        else if (IsMarked(*eventFrame)) vfxFrames.push_back(eventFrame);
        else DefaultSkill::AddEventFrame(eventFrame);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        const Vector2 place = GetTargetPosition();
        // The hit box is placed before its frame is queued. This needs a Damage frame to have been
        // held back by now.
        damageFrame->damage->SetWorldPosition(place);
        DefaultSkill::AddEventFrame(damageFrame);
        SpawnVfx(place);
    }

protected:
    virtual float SpawnY() const = 0;  // in the world
    // Must queue the held vfxFrames itself, since nothing else here passes them on.
    virtual void SpawnVfx(Vector2 centerPos) = 0;

    std::vector<Ref<EventFrame>> vfxFrames;

private:
    // One marked prefab is enough to hold back the whole frame, and empty prefab slots are
    // skipped.
    static bool IsMarked(const EventFrame& ef) {
        return ef.vfx && std::ranges::any_of(ef.vfx->vfxPrefabs, [](const Ref<GameObject>& prefab) {
                   return prefab && prefab->Get<VfxNotAutoSpawn>();
               });
    }

    // Without an enemy the search finds the caster.
    Vector2 GetTargetPosition() const {
        constexpr float sight = 30;
        auto target = SkillUtils::FindTarget(environment, character, sight, AutoFindTargetMode::Nearest);
        // Only x comes from the target, so one in the air does not lift the strike. The place is
        // read once, and a target that moves on afterwards is not followed.
        return {target->Position().x, SpawnY()};
    }

    Ref<EventFrame> damageFrame;
};

// ---- Arms that rise to the left and right in turn

struct TentaclesInfo {
    RECORD(TentaclesInfo)
    FIELD(float, spawnY) = 0;
    // Each arm plays its own copy of every held frame: 4 arms and 2 frames queue 8 effects.
    FIELD(int, tentacleCount) = 0;
    FIELD(float, vfxMinDistance) = 0;
    FIELD(float, vfxMaxDistance) = 0;
    FIELD(float, vfxMinOffsetY) = 0;
    FIELD(float, vfxMaxOffsetY) = 0;
};

class Monster75006Skill1 : public SkillWith<StrikeFromBelow, TentaclesInfo> {
public:
    using SkillWith::SkillWith;

protected:
    float SpawnY() const override { return info.spawnY; }

    void SpawnVfx(Vector2 centerPos) override {
        for (int i = 0; i < info.tentacleCount; ++i) {
            // Even numbers go left and odd ones right, so 3 arms make two on the left and one on
            // the right. With the centre at x 10 and a distance of 2, arm 0 stands at 8 and arm 1
            // at 12.
            const float side = i % 2 == 1 ? 1 : -1;
            const float distance = BattleUtils::RandomRange(info.vfxMinDistance, info.vfxMaxDistance);
            const float height = BattleUtils::RandomRange(info.vfxMinOffsetY, info.vfxMaxOffsetY);
            SpawnTentacleVfx(centerPos + Vector2(side * distance, height), side);
        }
    }

    void OnVfxPlayed(const Ref<EventFrame>& fromEventFrame, int, const Ref<GameObject>& vfx) override {
        // Frames that SpawnTentacleVfx did not plan yield nothing here and keep their own place.
        const auto tentacle = mappingVfxPositions.Take(fromEventFrame);
        if (!tentacle) return;
        vfx->SetLocalPosition(tentacle->position);
        if (auto rotation = vfx->Get<ParticleRotation>()) rotation->ResetFlip();
        if (tentacle->side < 0) PlayedVfx()->Flip();
    }

private:
    struct Tentacle {
        Vector2 position;
        float side;
    };

    void SpawnTentacleVfx(Vector2 pos, float direction) {
        // The copies keep the pattern's time, so the arms differ in place and side but not in
        // their start.
        for (const Ref<EventFrame>& pattern : vfxFrames)
            DefaultSkill::AddEventFrame(mappingVfxPositions.Plan(pattern, pattern->Frame(), {pos, direction}));
    }

    PlannedEffects<Tentacle> mappingVfxPositions;
};

// ---- A maw that opens there

struct EaterInfo {
    RECORD(EaterInfo)
    FIELD(float, spawnY) = 0;
};

class Monster75006Skill2 : public SkillWith<StrikeFromBelow, EaterInfo> {
public:
    using SkillWith::SkillWith;

protected:
    float SpawnY() const override { return info.spawnY; }

    void SpawnVfx(Vector2 centerPos) override {
        center = centerPos;
        for (const Ref<EventFrame>& ef : vfxFrames) DefaultSkill::AddEventFrame(ef);
    }

    void OnVfxPlayed(const Ref<EventFrame>& fromEventFrame, int, const Ref<GameObject>& vfx) override {
        // The erase is both test and bookkeeping: only a held frame is moved to the centre, and
        // only the first time it plays.
        if (std::erase(vfxFrames, fromEventFrame) > 0) vfx->SetLocalPosition(center);
    }

private:
    Vector2 center;
};

static const SkillClasses<Monster75006Skill1, Monster75006Skill2> classes;

}
