// Brann's Hundred Shadows.
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/movement/movement_component.h"
#include "game/fighters/generic/slashes.h"

namespace battle {

// Its moments are seconds, also those called frames; the orders count its Damage frames from 1.
struct HundredShadowsInfo : SlashInfo {
    RECORD(HundredShadowsInfo, SlashInfo)
    FIELD(float, whenDashHitFastForwardToFrame) = 0;
    FIELD(int, startupFrameOfUppercutAnimation) = 0;  // of the clip
    FIELD(float, playRecoveryAnimationAtFrame) = 0;
    // Both orders count every Damage frame, held back or not. An order left at 0 matches none,
    // since the count starts at 1 and a frame without Damage gets -1.
    FIELD(int, orderOfDashExtraDamageFrame) = 0;
    FIELD(int, orderOfSlashDamageFrame) = 0;
    FIELD(float, stopCameraFromTrackingAt) = 0;
    FIELD(float, resumeCameraToTrackingAt) = 0;
    FIELD(std::string, behitVfxPath);
};

// A dash that turns into an uppercut as soon as it hits; then his shadows cross the screen.
class Character1Skill8 : public SkillWith<DefaultMeleeSkill, HundredShadowsInfo> {
public:
    using SkillWith::SkillWith;

    // Sorts the frames before the base skill sees them. A held-back frame plays only when this
    // class fires it; of the rest, the first with Damage and the last with a move are remembered
    // as the dash's.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (HoldBack(ef)) return;
        if (ef->damage && !dashDamageFrame) dashDamageFrame = ef;
        if (ef->move) dashEventFrame = ef;
        if (ef->cameraFx && ef->cameraFx->type == CameraFxType::Shake && Once(camShakeAdjusted))
            ef->cameraFx->As<CameraShake>().cameraAccessLevel = CameraAccessLevel::God;
        BaseAddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        // The slashes feed their frames to BaseAddEventFrame, past HoldBack, so these aren't
        // counted or held back again. AddEventFrame must have met slashVfxFrame before the cast
        // for Plan to get it.
        slashes.schedule = {this, &Character1Skill8::BaseAddEventFrame};
        slashes.strike = {this, &Character1Skill8::Strike};
        slashes.Plan(info, caster, slashVfxFrame);
    }

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        DefaultMeleeSkill::OnProjectileHitTargets(projectile, hitTargets);
        const bool isDash = SkillUtils::GetEventFrameOfProjectile(projectile) == dashDamageFrame;
        // Only a hit by the dash's own projectile, while its move still lasts, cuts to the
        // uppercut. Once stands last so that a hit that fails the other tests doesn't use it up.
        if (isDash && Elapsed() < dashEventFrame->move->endFrame && Once(adjustUppercutDamageFrame)) BeginUppercut();
    }

protected:
    bool IgnoreMinSpeedOnAirForDashes() const override { return true; }

    void Jump(const Ref<EventFrame>& ef) override {
        ResumeMovement();
        DefaultMeleeSkill::Jump(ef);
    }

    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        slashes.Update(Elapsed(), dt, *environment);
        // The moments are tested with >= and Once, since BeginUppercut can throw Elapsed past them
        // between two updates.
        if (Elapsed() >= info.playRecoveryAnimationAtFrame && Once(isRecoveryAnimationPlayed)) {
            character->PlayAnimation("Skill8_recovery");
            character->QueueAnimation("Idle");
        }
        // HasCamera comes before Once, so isCameraStopped is set only when the camera was really
        // stopped, and ResumeCamera has nothing to undo otherwise.
        if (Elapsed() >= info.stopCameraFromTrackingAt && HasCamera(*character) && Once(isCameraStopped))
            environment->StopCameraFromTrackingOnYAxis();
        if (Elapsed() >= info.resumeCameraToTrackingAt) ResumeCamera();
    }

    void OnEnd() override {
        // The skill can end before the jump or before resumeCameraToTrackingAt. Each call does
        // nothing if its stop is already lifted or never happened.
        ResumeMovement();
        ResumeCamera();
    }

    void OnVfxPlayed(const Ref<EventFrame>& ef, int, const Ref<GameObject>&) override {
        slashes.OnVfxPlayed(ef, PlayedVfx());
    }

    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override {
        // Counts the blows that have modifiers of their own: all slashes together as one, at their
        // first launch, and the dash's extra damage not at all, for it shares the dash's place.
        const bool counts =
            IsSlash(ef) ? Once(isSlashFrameAdded) : ef->damage->shouldTriggerOnHitTarget && ef != dashExtraDamageFrame;
        if (counts) blows.Launched(ef);
        return DefaultMeleeSkill::OnLaunchProjectiles(ef);
    }

    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        hit->AddPreferredVfxInfo({std::string(BattleUtils::ENEMY_GROUP), info.behitVfxPath});
        // The slashes' index counts from 0 and leaves out the extra damage frame when that comes
        // earlier. With slashes at order 4 and the extra at 2 it is 4 - 1 - 1 = 2; with the extra
        // at 5 it is 3.
        const int ofSlashes =
            info.orderOfSlashDamageFrame - 1 - (info.orderOfSlashDamageFrame > info.orderOfDashExtraDamageFrame);
        const int index = IsSlash(ef) ? ofSlashes : blows.IndexOf(ef == dashExtraDamageFrame ? dashDamageFrame : ef);
        hit->KeepModifierAt(index, {ModifierType::Def});
    }

private:
    void BaseAddEventFrame(Ref<EventFrame> ef) { DefaultSkill::AddEventFrame(ef); }
    bool IsSlash(const Ref<EventFrame>& ef) const { return std::ranges::count(extraSlashFrames, ef) > 0; }

    bool HoldBack(const Ref<EventFrame>& ef) {
        const int order = ef->damage ? ++damageFrames : -1;
        if (order == info.orderOfDashExtraDamageFrame) dashExtraDamageFrame = ef;
        else if (order == info.orderOfSlashDamageFrame) slashDamageFrame = ef;
        else if (TagOf<Character1Skill8HeroShadowVfxTag>(*ef)) slashVfxFrame = ef;
        else if (TagOf<Character1Skill8DashImpactVfxTag>(*ef)) dashImpactVfxFrame = ef;
        else return false;
        return true;
    }

    void FireNext(const Ref<EventFrame>& ef) {
        // Frame 0 is already behind the elapsed time, so the frame is due at once.
        ef->SetFrame(0);
        BaseAddEventFrame(ef);
    }

    void BeginUppercut() {
        AdjustElapsedTo(info.whenDashHitFastForwardToFrame);
        character->JumpToFrame(info.startupFrameOfUppercutAnimation);
        character->StopDash();
        auto movement = MovementOf(EntityOf(character));
        movement->DeleteMovingRequest();
        movement->ForceStopMove();
        isMovementStopped = true;
        FireNext(dashExtraDamageFrame);
        FireNext(dashImpactVfxFrame);
    }

    void Strike() {
        // Each strike fires a clone, so slashDamageFrame stays a pattern for the next. The clone
        // enters extraSlashFrames before it fires, because IsSlash must know it when its
        // projectiles launch.
        FireNext(extraSlashFrames.emplace_back(EventFrame::CloneFromOtherDamageWithMeleeProjectile(slashDamageFrame)));
    }

    void ResumeMovement() {
        if (std::exchange(isMovementStopped, false)) MovementOf(EntityOf(character))->ResumeLastMove();
    }

    void ResumeCamera() {
        if (isCameraStopped && Once(isCameraResume)) environment->StartCameraToTrackingOnYAxis();
    }

    SlashSeries slashes;
    SeparateModifiers blows;
    int damageFrames = 0;
    std::vector<Ref<EventFrame>> extraSlashFrames;
    Ref<EventFrame> dashDamageFrame, dashExtraDamageFrame, slashDamageFrame, slashVfxFrame, dashImpactVfxFrame,
        dashEventFrame;
    bool adjustUppercutDamageFrame = false, isRecoveryAnimationPlayed = false, isCameraStopped = false,
         isCameraResume = false, isSlashFrameAdded = false, camShakeAdjusted = false, isMovementStopped = false;
};

static const SkillClasses<Character1Skill8> classes;

}
