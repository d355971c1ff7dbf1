// Mara's skills.
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/damage_info.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

// Each blow brings its own effect, and any shock; it gives way to her next skill.
class Character4MeleeSkill : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
    bool IsInterruptibleWhileChanneling() const override { return true; }

protected:
    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override {
        // Launched comes before the base makes the projectiles, so the frame has its place in the
        // count when its hits ask for their index.
        blows.Launched(ef);
        return DefaultMeleeSkill::OnLaunchProjectiles(ef);
    }
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        hit->KeepModifierAt(blows.IndexOf(ef), {ModifierType::Shock});
    }

private:
    SeparateModifiers blows;
};

// Turning Light: she may run meanwhile, but not jump.
class Character4Skill2 : public SkillWith<Character4MeleeSkill, RunPhasesInfo> {
public:
    using SkillWith::SkillWith;
    bool IsMoveable() const override { return true; }
    // The melee skill it builds on gives way while channeling; this one takes that back.
    bool IsInterruptibleWhileChanneling() const override { return false; }

protected:
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        run.Update(info, *character, EntityOf(character), dt);
    }
    // The run may still be in a phase with its speed modifier on when the skill ends.
    void OnEnd() override { run.RemoveRunSpeedModifierIfAny(); }

private:
    RunPhases run;
};

// ---- Judgement: she leaves the screen, and comes down on an enemy

struct JudgementInfo {
    RECORD(JudgementInfo)
    FIELD(int, animationActiveFrame) = 0;
    FIELD(float, playActiveAnimationnAt) = 0;  // her clip jumps to that frame
    FIELD(float, stopCameraTrackingAt) = 0;
    FIELD(float, startCameraTrackingAt) = 0;  // isn't read
    FIELD(float, lockTargetAt) = 0;
    FIELD(float, cameraMovingDuration) = 0;
    FIELD(std::string, autoFindTargetMode);
    FIELD(float, autoFindTargetRange) = 0;

    // An empty setting means the nearest enemy; any other text must be the name of an
    // AutoFindTargetMode.
    AutoFindTargetMode ShowAutoFindTargetMode() const {
        return autoFindTargetMode.empty() ? AutoFindTargetMode::Nearest
                                          : ToEnum<AutoFindTargetMode>(autoFindTargetMode);
    }
};

class Character4Skill8 : public SkillWith<DefaultMeleeSkill, JudgementInfo> {
public:
    using SkillWith::SkillWith;

protected:
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        if (Elapsed() >= info.playActiveAnimationnAt && Once(activeAnimationPlayed))
            character->JumpToFrame(info.animationActiveFrame);
        // Once comes before HasCamera, so the flag also goes up without a camera; FollowHerAgain
        // asks for the camera itself.
        if (Elapsed() >= info.stopCameraTrackingAt && Once(isCameraStopTracking) && HasCamera(*character))
            environment->StopCameraFromTrackingTargets();
        // Tested before the lock below, so the glide starts one update after she was moved and
        // aims at her new position.
        if (isTargetLocked && Once(isCameraStartTracking)) GlideToLanding();
        if (Elapsed() >= info.lockTargetAt && Once(isTargetLocked)) MoveOverTarget();
        if (isCameraStartTracking && character->IsOnGround()) FollowHerAgain();
    }

    void OnEnd() override {
        // Gives the camera back if the skill ends before she has landed; after a landing the flag
        // in FollowHerAgain makes this do nothing.
        if (isCameraStopTracking) FollowHerAgain();
    }

private:
    void MoveOverTarget() {
        using enum FindingFilter;
        const Vector3 here = character->Position();
        Characters found = environment->FindNearbyCharacters(character, {}, info.autoFindTargetRange,
                                                             {ExcludeAllies, ExcludeMe, ExcludeDead});
        // The order is taken from the ground beneath her, since she may be high above the screen
        // and her height would distort the distances.
        SkillUtils::Order(found, info.ShowAutoFindTargetMode(), BattleUtils::ClampPositionToGround(here));
        // Only x changes: from x 2 to an enemy at x 7.5 she is displaced by 5.5. With nobody in
        // range she stays over her own place, and the camera glides there.
        if (!found.empty()) character->DisplaceBy({found.front()->Position().x - here.x, 0, 0});
    }

    void GlideToLanding() {
        if (!HasCamera(*character)) return;
        constexpr float towardsHammer = 0.35f;
        const ViewPortBoundary view = environment->ViewPortBoundaryInWorldPosition();
        // The height is the middle of the view and a little more: with edges at -3 and 5 it is 1 +
        // 0.35 = 1.35.
        const Vector3 landing{character->Position().x, (view.minY + view.maxY) / 2 + towardsHammer, 0};
        CinematicTargetData stop(landing);
        stop.EaseInDuration = info.cameraMovingDuration;
        stop.HoldDuration = 0;
        // If she has landed before the glide ends, the camera already follows her and must not be
        // tied to the landing point again.
        stop.onReached = {this, [this, landing] {
                              if (!isCameraStartTrackingCharacter) environment->StartCameraToTrackPosition(landing);
                          }};
        environment->CinematicControl(
            Make<CinematicCameraControl>(CameraAccessLevel::Skill, std::vector{stop}, 0.0f, CameraEase::EaseOut));
    }

    void FollowHerAgain() {
        if (!Once(isCameraStartTrackingCharacter) || !HasCamera(*character)) return;
        // The camera may still be tied to the landing point, which is dropped before she is
        // tracked.
        environment->StopCameraFromTrackingTargets();
        environment->StartCameraToTrackEntity(character->Id());
    }

    bool activeAnimationPlayed = false, isCameraStopTracking = false, isCameraStartTracking = false,
         isCameraStartTrackingCharacter = false, isTargetLocked = false;
};

// ---- Her dash has a clip for the air. A move or a random sound names in its extras the clip that it belongs to.

struct Character4DashInfo {
    RECORD(Character4DashInfo)
    FIELD(std::string, inairDashAnimationName);
};

class Character4Dash : public SkillWith<DefaultMeleeSkill, Character4DashInfo> {
public:
    using SkillWith::SkillWith;

protected:
    void PlayAnimation(const Ref<Character>& caster) override {
        if (caster->IsOnGround()) DefaultMeleeSkill::PlayAnimation(caster);
        else caster->PlayAnimation(info.inairDashAnimationName);
    }
    void Move(float dt, float elapsed, const Ref<EventFrame>& ef) override {
        // One set of frames can hold moves for both clips; only those of the clip now playing move
        // her. The clip is asked for at each call, so a move stops when its clip does.
        if (IsPlaying(ef->move->extras)) DefaultMeleeSkill::Move(dt, elapsed, ef);
    }
    void PlaySfxRandomly(const Ref<EventFrame>& ef) override {
        if (IsPlaying(ef->sfxRandomly->extras)) DefaultMeleeSkill::PlaySfxRandomly(ef);
    }

private:
    bool IsPlaying(const std::string& clip) const {
        return std::ranges::count(character->CurrentAnimationNames(), clip) > 0;
    }
};

static const SkillClasses<Character4MeleeSkill, Character4Skill2, Character4Skill8, Character4Dash> classes;

}
