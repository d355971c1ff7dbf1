// Brann's Cross of Sparks, Wheel of Steel and Rain of Swords.
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/melee_projectile.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

// ---- Several blows, each with an effect of its own

class Character1Skill4 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

protected:
    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override {
        // Noted at the launch, so a blow that hits nobody still takes its place in the order.
        blows.Launched(ef);
        return DefaultMeleeSkill::OnLaunchProjectiles(ef);
    }
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        blows.Apply(ef, *hit);
    }

private:
    SeparateModifiers blows;
};

// ---- A skill during which the hero may run, and jump until he slows down

class Character1Skill5 : public SkillWith<DefaultMeleeSkill, RunPhasesInfo> {
public:
    using SkillWith::SkillWith;
    bool IsMoveable() const override { return true; }
    bool IsJumpable() const override { return !isJumping && !run.IsBeingInRecovery(); }
    void OnJumpBegin() override { isJumping = true; }
    void OnJumpEnd() override { isJumping = false; }

protected:
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        run.Update(info, *character, EntityOf(character), dt);
    }
    // Reached by an interruption as well as a finish, so the hero doesn't keep the run's speed
    // after the skill.
    void OnEnd() override { run.RemoveRunSpeedModifierIfAny(); }

private:
    RunPhases run;
    bool isJumping = false;
};

// ---- Each shot is a wave of swords that spreads in pairs to both sides

struct FallingSwordsInfo {
    RECORD(FallingSwordsInfo)
    FIELD(int, numberOfProjectile) = 0;  // of a wave; rounded down to an odd number
    FIELD(int, intervalInFrames) = 0;
    FIELD(float, distanceBetweenTwoProjectiles) = 0;
    FIELD(int, flyingDelayInFrames) = 0;
    FIELD(Vector2, scaleFrom);
    FIELD(Vector2, scaleTo);
    FIELD(float, scaleDuration) = 0;
};

// Hangs still for a while, falls, and stays in the ground.
class StopIfTouchGround : public Projectile::Trajectory {
public:
    StopIfTouchGround(Vector3 pos, float delay) : pos(pos), delay(delay) {}
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override {
        elapsed += dt;
        // Until the delay is over the shot is put back to its place at each step, whatever its
        // velocity has done; after that this class leaves it to fall.
        if (delay > elapsed) return projectile->SetPosition(pos);
        const Vector3 ground = BattleUtils::ClampPositionToGround(currentPosition);
        // Holds at every later step too, so the sword stays on the ground instead of sinking
        // through.
        if (ground.y >= projectile->Position().y) projectile->SetPosition(ground);
    }

private:
    Vector3 pos;
    float delay, elapsed = 0;
};

// Each ranged Damage frame is the middle sword of one wave. AddEventFrame sorts the frames, OnCast
// then adds the side swords and the effects of all waves at once, and OnProjectileCreated and
// OnUpdate let each sword hang, fall and grow.
class Character1Skill7 : public SkillWith<DefaultRangerSkill, FallingSwordsInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        // The startup and impact frames are patterns: withheld from the base class, they are
        // played through the copies that ShowAt makes.
        if (TagOf<StartupTag>(*ef)) return startupSwordVfxs.push_back(ef);
        if (TagOf<ImpactTag>(*ef)) return impactSwordVfxs.push_back(ef);
        DefaultSkill::AddEventFrame(ef);
        if (ef->damage && ef->damage->projectileType != ProjectileType::Melee) originalEventFrames.push_back(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        caster->QueueAnimation("Idle");
        // Waves count from 1 in the order in which their frames were added; the tags must number
        // them likewise.
        for (int wave = 1; auto& sword : originalEventFrames) LayOutWave(sword, wave++);
    }

protected:
    bool ShouldDestroyProjectileOnObstacleHit() override { return false; }
    bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() override { return false; }

    void OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) override {
        for (auto& [frame, place] : vfxPosByEventFrame)
            if (frame == ef) vfx->Child(0)->SetLocalPosition(place);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        if (typeid(*projectile.Raw()) == typeid(MeleeProjectile)) return;
        projectile->SetTrajectory(Make<StopIfTouchGround>(projectile->Position(), SecondsOf(info.flyingDelayInFrames)));
        ModelOf(entity)->SetLocalScale(info.scaleFrom);
        // The id tells later whether the Ref still stands for the same sword; OnUpdate leaves an
        // entity alone once its id has changed.
        sots.push_back({entity, entity->UniqueId});
    }

    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        for (auto& growth : sots) {
            // The step that runs past scaleDuration is still carried out, so the sword gets its
            // last size before its growth ends.
            if (growth.elapsed > info.scaleDuration || growth.sword->UniqueId != growth.id) continue;
            growth.elapsed += dt;
            auto body = growth.sword->GetComponent<CharacterMediatorComponent>();
            if (body && body->GetGameObject())
                body->GetGameObject()->SetLocalScale(
                    Lerp(info.scaleFrom, info.scaleTo, ShareOf(growth.elapsed, info.scaleDuration)));
        }
    }

private:
    using StartupTag = Character1Skill7StartupSwordVfxTag;
    using ImpactTag = Character1Skill7ImpactSwordVfxTag;
    struct ScaleOverTime {
        Ref<Entity> sword;
        std::int64_t id;
        float elapsed = 0;
    };

    template <class Tag>
    static Ref<EventFrame> OfWave(const std::vector<Ref<EventFrame>>& held, int wave) {
        // Every held frame carries the Tag, as AddEventFrame has sorted them, so the tag is read
        // without a test. nullptr means that this wave has no such effect, and ShowAt skips it.
        auto found = std::ranges::find_if(held, [=](auto& ef) { return TagOf<Tag>(*ef)->wave == wave; });
        return found == held.end() ? nullptr : *found;
    }

    void LayOutWave(const Ref<EventFrame>& sword, int wave) {
        const Vector2 middle = sword->damage->GetSpawnPosition();
        const float ground = BattleUtils::ClampPositionToGround(middle).y;
        const float speed = std::abs(sword->rangerDamage->rangerProjectileVelocity.y);
        // Hanging time plus the fall to height 0: 0.2 s of delay, a height of 6 and a speed of 12
        // give 0.7 s. A speed of 0 leaves just the delay.
        const float untilImpact = SecondsOf(info.flyingDelayInFrames) + (speed > 0 ? middle.y / speed : 0);
        auto startup = OfWave<StartupTag>(startupSwordVfxs, wave);
        auto impact = OfWave<ImpactTag>(impactSwordVfxs, wave);
        // 5 swords give pairs 0 to 2, which is 1 + 2 + 2; 4 give (4 - 1) / 2 = 1, so 3 swords. The
        // second test keeps the middle one even for a negative number.
        for (int pair = 0; pair <= (info.numberOfProjectile - 1) / 2 || pair == 0; ++pair) {
            const float time = sword->Frame() + SecondsOf(info.intervalInFrames * pair);
            const Vector2 offset{info.distanceBetweenTwoProjectiles * float(pair), 0};
            // Pair 2 with a distance of 1.5 around x = 4 stands at 7 and 1.
            const auto places = pair == 0 ? std::vector{middle} : std::vector{middle + offset, middle - offset};
            // Pair 0 is the original frame, which is in place already. The copies go to the base
            // class: this class's AddEventFrame would append them to originalEventFrames while
            // OnCast walks through it.
            if (pair > 0)
                for (Vector2 place : places) DefaultSkill::AddEventFrame(CreateEventFrame(time, sword, place));
            for (Vector2 place : places) ShowAt(startup, time, place);
            for (Vector2 place : places) ShowAt(impact, time + untilImpact, {place.x, ground});
        }
    }

    static Ref<EventFrame> CreateEventFrame(float time, const Ref<EventFrame>& damageFrame, Vector2 spawnPosition) {
        auto copy = EventFrame::CloneFromOtherDamageWithRangerProjectile(damageFrame);
        copy->SetFrame(time);
        copy->damage->SetSpawnPosition(spawnPosition);
        return copy;
    }

    void ShowAt(const Ref<EventFrame>& pattern, float time, Vector2 place) {
        if (!pattern) return;
        auto ef = EventFrame::OfVfx(time, *pattern->vfx);
        // The frame itself is the key by which OnAfterVfxPlayed finds the place for its effect.
        vfxPosByEventFrame.emplace_back(ef, place);
        DefaultSkill::AddEventFrame(ef);
    }

    std::vector<Ref<EventFrame>> originalEventFrames, startupSwordVfxs, impactSwordVfxs;
    std::vector<std::pair<Ref<EventFrame>, Vector2>> vfxPosByEventFrame;
    std::vector<ScaleOverTime> sots;
};

static const SkillClasses<Character1Skill4, Character1Skill5, Character1Skill7> classes;

}
