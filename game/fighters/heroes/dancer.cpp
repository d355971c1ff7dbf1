// Sela's skills, but for her needles and her echoes.
#include "engine/core/log.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/projectiles/shots.h"
#include "game/battle/status/character_events.h"
#include "game/fighters/heroes/volley.h"

namespace battle {

// The combo's last blow has several looks, and for each a sound: the n-th of those that come last.
class Character2ComboAttack3 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

    // The place of the chosen look among the vfx prefabs becomes the place of its sound among
    // those at the latest sound time. With look 2 and three sounds sharing that time, the second
    // loop counts 2, 1, 0 and takes the third. Without a frame of several prefabs look stays 0 and
    // the first such sound is taken.
    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        std::ptrdiff_t look = 0;
        for (auto& ef : PendingEventFrames()) {
            if (ef->sfx) ghostSfxFrame = std::max(ghostSfxFrame, ef->Frame());
            if (ef->vfx && ef->vfx->vfxPrefabs.size() > 1)
                look = std::ranges::find(ef->vfx->vfxPrefabs, ef->vfx->vfxPrefab) - ef->vfx->vfxPrefabs.begin();
        }
        for (auto& ef : PendingEventFrames())
            if (ef->sfx && ef->Frame() == ghostSfxFrame && look-- == 0) ghostChosenSfxPath = ef->sfx->path;
    }

protected:
    void PlaySfx(const Ref<EventFrame>& ef) override {
        if (!ghostChosenSfxPath.empty() && ef->Frame() == ghostSfxFrame && Once(ghostSfxPlayed))
            environment->PlaySfx(EventFrame::OfSfx(ef->Frame(), {ghostChosenSfxPath, ef->sfx->speed}));
        else DefaultMeleeSkill::PlaySfx(ef);
    }
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        blows.Launched(ef);
        hit->KeepModifierAt(blows.IndexOf(ef));
    }

private:
    SeparateModifiers blows;  // in the order of their first hits
    // Stays empty when the last moment has fewer sounds than the look's number calls for; PlaySfx
    // then leaves the sounds to the base class.
    std::string ghostChosenSfxPath;
    float ghostSfxFrame = 0;
    bool ghostSfxPlayed = false;
};

// ---- Leap of the Heron: unseen, she follows a shot along its arc, and strikes where it hits

struct Character2Skill2Info {
    RECORD(Character2Skill2Info)
    FIELD(float, invisibleStartTime) = 0;
    FIELD(float, invisibleDuration) = 0;  // isn't read: she is seen again at her blow
    FIELD(Vector2, startVelocity);        // for a caster facing right
    FIELD(float, gravity) = 0;
};

class LeapTrajectory : public Projectile::Trajectory {
public:
    LeapTrajectory(Ref<Character> character, const Character2Skill2Info& info)
        : character(std::move(character)), startVelocity(info.startVelocity), gravity(info.gravity) {}

    // The place is worked out afresh from the start and the whole time, not added up, so the
    // length of the steps doesn't bend the arc. With startVelocity (10, 8), gravity -20 and a
    // caster facing right, t = 0.5 gives 5 along and 4 - 2.5 = 1.5 up.
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override {
        if (!startPos) startPos = previousPos = currentPosition;
        const float t = elapsedTime += dt;
        Vector3 place{startPos->x + character->FacingDirection() * startVelocity.x * t,
                      startPos->y + startVelocity.y * t + gravity * t * t / 2, 0};
        place.y = std::max(place.y, BattleUtils::ClampPositionToGround(place).y);
        projectile->SetPosition(place);
        // She gets the shot's step in x alone: her height waits for Reappear, and her distance
        // from the shot is kept.
        character->DisplaceBy({place.x - previousPos.x, 0, 0});
        previousPos = projectile->Position();
    }

private:
    const Ref<Character> character;
    const Vector2 startVelocity;
    const float gravity;
    std::optional<Vector3> startPos;
    Vector3 previousPos;
    float elapsedTime = 0;
};

// A ranged skill that drives a melee one by hand. OnCast pushes the frames of the impact out of
// reach; the shot's hit on a character or an obstacle leads to SkipToDamagePhase, which brings
// them back, and the second update after that shows her at the place of the hit.
class Character2Skill2 : public SkillWith<DefaultRangerSkill, Character2Skill2Info> {
public:
    explicit Character2Skill2(const Dependencies& dependencies)
        : SkillWith(dependencies), dms(Make<Character2Skill2Melee>(dependencies, *this)) {}

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        DefaultSkill::AddEventFrame(ef);
        // Numbered as they are added and not as they hit, so a blow that misses doesn't shift the
        // modifiers of those after it.
        if (ef->damage) blows.Launched(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        dms->OnCast(caster);
        // A frame at 0.6 s goes to 9999.6 s and stays pending until the impact takes the 9999 off
        // again.
        for (auto& ef : PendingEventFrames())
            if (WaitsForImpact(*ef) || ef->move) ef->SetFrame(ef->Frame() + never);
    }

    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override {
        Log("OnProjectileHitObstacles");
        DefaultRangerSkill::OnProjectileHitObstacles(projectile, hitObstacles);
        SkipToDamagePhase(*projectile);
    }

protected:
    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override {
        if (ef->meleeDamage) return dms->LaunchProjectiles(ef);
        offsetOnY = ef->rangerDamage->GetSpawnPosition().y;
        return DefaultRangerSkill::OnLaunchProjectiles(ef);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        projectile->SetTrajectory(Make<LeapTrajectory>(character, info));
        Projectile& shot = *projectile;
        // The function tells whether the shot's life is over, so a shot launched in the air
        // doesn't end by age. The exact type is asked for, so a derived projectile keeps its own
        // rule.
        if (typeid(shot) == typeid(DefaultRangerProjectile) && !character->IsOnGround())
            Cast<DefaultRangerProjectile>(projectile)->AlterLifeCycle([] { return false; });
    }

    // No hit is ignored; the call serves as the signal that the ranged shot has struck someone.
    bool ShouldIgnoreThisHit(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile, const Characters&) override {
        Log("ShouldIgnoreThisHit");
        if (ef->rangerDamage) SkipToDamagePhase(*projectile);
        return false;
    }

    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        hit->KeepModifierAt(blows.IndexOf(ef), {ModifierType::Def});
    }

    // All sounds of one cast are in the same voice.
    void PlaySfxRandomly(const Ref<EventFrame>& ef) override {
        Guard(LogLevel::Error, [&] {
            auto& paths = ef->sfxRandomly->paths;
            // Drawn once, at the first random sound, and used for every later list too, so the
            // lists must name the voices in the same order and be equally long.
            if (!sfxIndex) sfxIndex = BattleUtils::RandomRangeInteger(0, int(paths.size()));
            Log("play random sfx: {}", paths.at(*sfxIndex));
            environment->PlaySfx(EventFrame::OfSfx(ef->Frame(), {paths[*sfxIndex], ef->sfxRandomly->speed}));
        });
    }

    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        if (Elapsed() >= info.invisibleStartTime && !IsInterrupted() && Once(hasVanished)) Hide(true);
        if (isSkippedToDamageFrame && ++counter == 2) Reappear();
        if (IsChannelingFinish()) ExposeCaster();
        dms->Update(dt);
    }

    // However the skill ends, she must be seen again. The melee part shares its owner's fate:
    // interrupted if this skill didn't finish, otherwise finished, unless it has ended by itself.
    void OnEnd() override {
        Hide(false);
        if (!IsFinish()) dms->Interrupt();
        else if (!dms->HasEnded()) dms->Finish(character);
    }

private:
    class Character2Skill2Melee : public DefaultMeleeSkill {
    public:
        Character2Skill2Melee(const Dependencies& dependencies, Character2Skill2& owner)
            : DefaultMeleeSkill(dependencies), owner(owner) {}

    private:
        void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
            owner.PostModifierInfoAddition(ef, hit);
        }
        Character2Skill2& owner;
    };

    static constexpr float never = 9999;
    static constexpr int reappearFrame = 20, activeFrame = 26;

    // Must answer alike at the cast and at the impact: a frame that changed its answer in between
    // would be shifted just one way.
    static bool WaitsForImpact(const EventFrame& ef) {
        return ef.vfx || ef.cameraFx || ef.vfxFollowBone || ef.meleeDamage;
    }

    void Hide(bool hide) {
        // exchange stores the new state and returns the old one, so visibility is switched on a
        // change alone.
        if (std::exchange(isInvisible, hide) != hide) character->TurnVisibility(!hide);
    }

    void SkipToDamagePhase(const Projectile& projectile) {
        for (bool moveHeld = false; auto& ef : PendingEventFrames()) {
            if (WaitsForImpact(*ef)) ef->ReduceFrameBy(never);
            // Shifts the timeline so that activeFrame falls on this moment: a frame at
            // SecondsOf(26) / scaleTime is due now, one 0.1 s later is due in 0.1 s, and an
            // earlier one is overdue. scaleTime divides because a faster clip reaches its 26th
            // frame sooner.
            ef->SetFrame(Elapsed() + ef->Frame() - SecondsOf(activeFrame) / skillConfig->scaleTime);
            if (ef->move && Once(moveHeld)) ef->SetFrame(never);
        }
        InterruptDashes();
        character->PlayAnimation(skillConfig->animationName);
        // Measured now, used in Reappear. With the shot at (12, 3), a spawn height of 1 and her at
        // (11, 0), she will move by (1, 2).
        displacement = projectile.Position() - Vector3{0, offsetOnY, 0} - character->Position();
        // hasVanished is set as well, so that an impact before invisibleStartTime doesn't let
        // OnUpdate hide her in the middle of her blow.
        isSkippedToDamageFrame = hasVanished = true;
    }

    void Reappear() {
        Hide(false);
        character->JumpToFrame(reappearFrame);
        character->DisplaceBy(displacement);
    }

    const Ref<DefaultMeleeSkill> dms;
    SeparateModifiers blows;  // in the order of their frames
    std::optional<int> sfxIndex;
    Vector3 displacement;
    float offsetOnY = 0;
    int counter = 0;
    bool hasVanished = false, isInvisible = false, isSkippedToDamageFrame = false;
};

// ---- Whirling Veil and Feather Knives have a clip for the air

struct AirClipInfo {
    RECORD(AirClipInfo)
    FIELD(std::string, castingAnimationOnAir);
};

static void PlayAirClip(Character& caster, const AirClipInfo& info, float speed) {
    Guard(LogLevel::Error, [&] {
        caster.PlayAnimation(info.castingAnimationOnAir);
        caster.AdjustCurrentAnimationSpeed(speed);
    });
}

// The first frame that hits throws back with the first knockback, later ones with the second.
class Character2Skill3 : public SkillWith<DefaultMeleeSkill, AirClipInfo> {
public:
    using SkillWith::SkillWith;
    bool IsInterruptibleWhileChanneling() const override { return true; }

protected:
    void PlayAnimation(const Ref<Character>& caster) override {
        if (caster->IsOnGround()) DefaultMeleeSkill::PlayAnimation(caster);
        else PlayAirClip(*caster, info, skillConfig->scaleTime);
    }
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        blows.Launched(ef);
        // Of knockbacks A and B, the first frame (count 1) drops index 1 and keeps A; from the
        // second frame on, index 0 goes and B is left.
        hit->RemoveAt(ModifierType::Knockback, blows.Count() == 1 ? 1 : 0);
    }

private:
    SeparateModifiers blows;
};

class Character2Skill4 : public SkillWith<DefaultRangerSkill, AirClipInfo> {
public:
    using SkillWith::SkillWith;
    bool IsInterruptibleWhileChanneling() const override { return true; }

protected:
    void PlayAnimation() override {
        if (character->IsOnGround()) DefaultRangerSkill::PlayAnimation();
        else PlayAirClip(*character, info, skillConfig->scaleTime);
    }
    bool IgnoreMinSpeedOnAirForDashes() const override { return true; }
    CharacterPositionAndFacingDirection SelectCharacterPositionAndFacingDirection() override {
        return CharacterPositionAndFacingDirection::CastingMoment;
    }
};

// ---- Plunging Hawk: the more of its frames have hit, the later the knockdown that they bring

class Character2Skill6 : public DefaultMeleeSkill {
public:
    explicit Character2Skill6(const Dependencies& dependencies) : DefaultMeleeSkill(dependencies) {
        // Listens from its construction on, so both ways out, OnFinish and Interrupt, have to end
        // it.
        characterEvent->ListenToFallEnd(onFallEnd);
    }
    bool IsInterruptibleWhileChanneling() const override { return true; }

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        caster->QueueAnimation("Fall_Loop");
    }

    void OnFinish(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnFinish(caster);
        characterEvent->UnlistenToFallEnd(onFallEnd);
    }

    void Interrupt() override {
        DefaultMeleeSkill::Interrupt();
        characterEvent->UnlistenToFallEnd(onFallEnd);
        if (character->IsOnGround()) return;
        character->PlayAnimation("Fall_Loop");
        // From here on the landing belongs to the other callback, which stays registered after the
        // skill's end until it finds her in Fall_Loop.
        characterEvent->ListenToFallEnd(onFallEnd2);
    }

protected:
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        blows.Launched(ef);
        if (blows.Count() == 1) return;
        // The list closes up after a removal, hence index 0 twice. With knockdowns A, B, C and
        // four damage frames that all hit, the first keeps all three, the second and third keep B
        // and C, and the last keeps C.
        hit->RemoveAt(ModifierType::Knockdown, 0);
        if (blows.Count() == std::ssize(skillConfig->FindAllEventFrameConfigsOf(EventType::Damage)))
            hit->RemoveAt(ModifierType::Knockdown, 0);
    }

private:
    static constexpr float earliestLanding = 0.5f;

    // False if another clip has taken over: that one isn't cut off by the landing, and OnFallEnd2
    // keeps listening.
    bool Land() {
        if (!std::ranges::count(character->CurrentAnimationNames(), "Fall_Loop")) return false;
        character->PlayAnimation("Fall_Idle");
        character->QueueAnimation("Idle");
        return true;
    }
    void OnPlungeEnd() {
        if (Elapsed() >= earliestLanding) Land();
    }
    void OnFallEnd2() {
        if (Land()) characterEvent->UnlistenToFallEnd(onFallEnd2);
    }

    const Callback<> onFallEnd{this, &Character2Skill6::OnPlungeEnd}, onFallEnd2{this, &Character2Skill6::OnFallEnd2};
    SeparateModifiers blows;
};

// ---- Returning Crescent

// It stands still at half of its time, and is back at the end.
class CrescentTrajectory : public Projectile::Trajectory {
public:
    CrescentTrajectory(float ttl, Vector2 initialVelocity) : ttl(ttl), initialVelocity(initialVelocity) {}
    bool End() const { return finish; }

    void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override {
        if (elapsed == 0) previousPosition = currentPosition;
        // Tested before elapsed is capped at ttl, since the capped value alone could not show that
        // the time is over.
        finish = elapsed + dt > ttl;
        elapsed = std::min(elapsed + dt, ttl);
        if (elapsed + dt < ttl) lastEasingValue = SpeedFactor();  // at the very end it has no value
        previousPosition += initialVelocity * (lastEasingValue * dt);
        projectile->SetPosition({previousPosition.x, previousPosition.y, 0});
    }

private:
    // toTurn runs from 1 at the start through 0 at half time to -1 at the end. With ttl 2 the
    // factor is 0.75 at 0.4 s, 0 at 1 s and -0.75 at 1.6 s, so the way back mirrors the way out.
    // At both ends the root is 0; Update adds dt before it asks, which avoids the start.
    float SpeedFactor() const {
        const float half = ttl / 2, toTurn = 1 - elapsed / half;
        return half * toTurn / std::sqrt(1 - toTurn * toTurn);
    }

    const float ttl;
    const Vector2 initialVelocity;
    Vector2 previousPosition;
    float elapsed = 0, lastEasingValue = 0;
    bool finish = false;
};

class Character2Skill7 : public DefaultRangerSkill {
public:
    using DefaultRangerSkill::DefaultRangerSkill;

protected:
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        auto way = Make<CrescentTrajectory>(SkillUtils::GetEventFrameOfProjectile(projectile)->damage->timeToLive,
                                            projectile->Velocity());
        auto shot = Cast<DefaultRangerProjectile>(projectile);
        shot->SetTrajectory(way);
        // The shot lives until its way is done and not by its usual rule; the lambda holds the
        // Ref, and with it the trajectory.
        shot->AlterLifeCycle([way] { return way->End(); });
        shot->SetDestroyVfxPositioning(DefaultRangerProjectile::DestroyVfxPositioning::AtProjectileCenter);
    }
};

static const SkillClasses<Character2ComboAttack3, Character2Skill2, Character2Skill3, Character2Skill4,
                          Character2Skill5, Character2Skill6, Character2Skill7>
    classes;

}
