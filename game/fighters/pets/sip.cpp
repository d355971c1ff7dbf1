// Sip, the tissue ghost.
#include "engine/render/particles.h"
#include "engine/render/trail.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/effects/paths.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/actions/body.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

ENUM(TargetBodypart, Head = 0, Body, Feet)

struct DrainInfo {
    RECORD(DrainInfo)
    FIELD(float, approachingMaxSpeed) = 0;
    FIELD(float, approachingAcceleration) = 0;
    FIELD(float, approachingOffsetRadius) = 0;  // so near, it has reached its victim
    FIELD(bool, approachingOnXAxisOnly) = false;
    FIELD(float, drainingRadius) = 0;  // further off, he has got away
    // The first hit falls one whole interval after the Active phase begins, not at its start.
    FIELD(float, damageInterval) = 0;
    FIELD(Vector2, vfxMiddleControlPointOffset);  // from the drain point, for a caster facing right
    FIELD(int, vfxLineCount) = 0;
    FIELD(float, startupVfxSpeedMultiplier) = 0;  // without effect
    // With 2 and a recovery clip of 1 second, the line has vanished after 0.5.
    FIELD(float, recoveryVfxSpeedMultiplier) = 0;
    FIELD(int, soulCount) = 0;  // without effect
    FIELD(float, soulSpawnInterval) = 0;
    FIELD(float, soulTravelDuration) = 0;
    FIELD(float, drainStartAt) = 0;  // from reaching the victim to the first soul
    FIELD(std::string, targetBodypart, NameOf<TargetBodypart>{}) = "Head";
    FIELD(bool, playBeHitVfx) = false;

    TargetBodypart ShowTargetBodypart() const { return ToEnum<TargetBodypart>(targetBodypart); }
};

namespace {

void FaceToward(Character& caster, float x) {
    if (x < caster.Position().x) caster.SetFacingDirectionToLeft();
    else caster.SetFacingDirectionToRight();
}

// Carries the caster toward his victim ever faster, until he has once been near enough.
class OffsetFollowTarget {
public:
    // Adds acceleration along the present way to the velocity he already has, so a victim who
    // changes sides is met by a curve and not by a sudden turn. From rest, with an acceleration of
    // 10 and steps of 0.1, each step adds 1, and a maximum of 4 is reached on the fourth.
    void Update(const DrainInfo& info, Character& caster, const Character& target, float dt) {
        if (destinationReached) return;
        const Vector2 way = Vector2(target.Position()) - Vector2(caster.Position());
        // Measured over both axes, even when only x is moved.
        destinationReached = way.Length() <= info.approachingOffsetRadius;
        if (!destinationReached) {
            velocity = velocity + way.Normalized() * (info.approachingAcceleration * dt);
            if (velocity.Length() > info.approachingMaxSpeed)
                velocity = velocity.Normalized() * info.approachingMaxSpeed;
            caster.DisplaceBy(Vector2(velocity.x, info.approachingOnXAxisOnly ? 0 : velocity.y) * dt);
        }
        FaceToward(caster, target.Position().x);
    }
    bool IsDestinationReached() const { return destinationReached; }

private:
    Vector2 velocity;
    bool destinationReached = false;
};

// One soul on its way.
class PathFollower {
public:
    PathFollower(Ref<LentEffect> effect, const std::array<Vector3, 3>& controlPoints, float travelDuration)
        : soul(std::move(effect)),
          sw({controlPoints, soul->object}, travelDuration, SplineWalkerMode::Once, soul->object) {
        for (auto& emitter : soul->object->AllBelow<ParticleSystem>()) emitter->Play();
        Update(0);
    }

    void Update(float dt) {
        if (IsFinish()) return;
        sw.Update(dt);
        if (IsFinish()) End();
    }
    bool IsFinish() const { return sw.ShowProgress() >= 1 || !soul->IsShowing(); }

    void End() {
        if (!soul->IsShowing()) return;
        for (auto& emitter : soul->object->AllBelow<ParticleSystem>()) {
            emitter->Clear();
            emitter->Stop();
        }
        soul->End();
    }

private:
    // Must stay declared before sw. Members are built in this order, and sw takes the object from
    // soul because the constructor's effect has been moved from by then.
    Ref<LentEffect> soul;
    SplineWalker sw;
};

}

// Flies up to the nearest enemy and drains him until he dies or the two are parted; its duration plays no part.
// The marked effects are the line and a soul, and of the damage frame only the multiplier counts.
class Monster75002Skill1 : public SkillWith<DefaultMeleeSkill, DrainInfo> {
public:
    static constexpr const char* Skill1Startup = "Skill1_startup";
    static constexpr const char* Skill1Active = "Skill1_active";
    static constexpr const char* Skill1Recovery = "Skill1_recovery";
    static constexpr const char* Run = "Run";

    using SkillWith::SkillWith;

    // Sorts the frames instead of passing them all on. The line's frame is withheld until
    // StartDrainingTarget, the soul's only lends its prefab, and the damage frame serves
    // NewDrainHit. If a kind comes twice, the later frame replaces the earlier.
    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        const auto& onBone = eventFrame->vfxFollowBone;
        if (onBone && IsLine(onBone->prefab)) vfxEventFrame = eventFrame;
        else if (TagOf<Monster75002Skill1VfxSoulTag>(*eventFrame)) soulVfxEventFrame = eventFrame;
        else if (eventFrame->Type() == EventType::Damage) damageFrame = eventFrame;
        else DefaultSkill::AddEventFrame(eventFrame);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        target = FindNearestTarget();
        if (!target) return;
        // Kept for two uses: it takes the hits, and TargetBodypartPosition knows the victim by it.
        targetHealthComponent = EntityOf(target)->GetComponent<HealthComponent>();
        startupAnimationDuration = caster->AnimationDuration(Skill1Startup);
        activeAnimationDuration = caster->AnimationDuration(Skill1Active);
        recoveryAnimationDuration = caster->AnimationDuration(Skill1Recovery);
        runAnimationDuration = caster->AnimationDuration(Run);
    }

    bool IsFinish() const override { return !target || isFinish; }
    bool IsChannelingFinish() const override { return IsFinish(); }

protected:
    // Takes hold of the line when its frame is played, so that DrawLine can fill it and EndLine
    // can give it back. Other effects are passed over.
    void OnVfxFollowBonePlayed(const Ref<EventFrame>&, const std::vector<Ref<GameObject>>& played) override {
        if (played.empty() || !IsLine(played.front())) return;
        soulDrainVfx = Make<LentEffect>(played.front());
        lr = played.front()->GetBelow<Polyline>();
    }

    // The phase tests run in order and not as alternatives, so a phase that ends hands over within
    // the same update: the step that brings him to his victim also begins the line, with the same
    // dt. The souls move first because Recover asks whether they have arrived.
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        if (!target) return;
        for (PathFollower& soul : pathFollowers) soul.Update(dt);
        const Vector3 bodyPoint = TargetBodypartPosition();
        // Has to come after TargetBodypartPosition, which sets isFinish when the victim is lost;
        // bodyPoint means nothing then.
        if (isFinish) return;

        if (phase == Phase::Approach) Approach(dt);
        if (phase != Phase::Approach) SendSouls(bodyPoint, dt);
        if (phase == Phase::Startup) GrowLine(bodyPoint, dt);
        if (phase == Phase::Active) Drain(bodyPoint, dt);
        if (phase == Phase::Recovery) Recover(dt);
    }

    // Souls may still be under way and the line still drawn when the victim is lost. For what has
    // already ended, both calls do nothing.
    void OnEnd() override {
        EndLine();
        for (PathFollower& soul : pathFollowers) soul.End();
    }

private:
    // Runs forward only. Enter is the one place that changes it, and Repeat enters the present
    // phase anew.
    enum class Phase { Approach, Startup, Active, Recovery };

    // ---- The phases

    void Approach(float dt) {
        oft.Update(info, *character, *target, dt);
        if (oft.IsDestinationReached()) StartDrainingTarget();
        else Repeat(Run, runAnimationDuration, dt);
    }

    void StartDrainingTarget() {
        Enter(Phase::Startup, Skill1Startup);
        // Not before now, or the line could be played while he is still on his way.
        DefaultSkill::AddEventFrame(vfxEventFrame);
    }

    // The curve starts at the victim, so the line grows from him toward the caster. Halfway
    // through the startup clip, with a vfxLineCount of 20, PointsOf gives 10 and the points lie at
    // 0.05 to 0.5 of the curve.
    void GrowLine(Vector3 bodyPoint, float dt) {
        animationElapsed += dt;
        DrawLine(bodyPoint, 0, PointsOf(ShareOf(animationElapsed, startupAnimationDuration)));
        if (animationElapsed >= startupAnimationDuration) Enter(Phase::Active, Skill1Active);
    }

    void Drain(Vector3 bodyPoint, float dt) {
        damageIntervalElapsed += dt;
        if (damageIntervalElapsed >= info.damageInterval) {
            // Set to zero and not reduced by the interval, so there is at most one hit per update
            // and the excess is dropped. With an interval of 0.5 and steps of 0.2 the hit falls on
            // the third step, at 0.6.
            damageIntervalElapsed = 0;
            targetHealthComponent->ReceiveDamage(NewDrainHit());
        }
        Repeat(Skill1Active, activeAnimationDuration, dt);

        const bool hasGotAway = Distance(Vector2(character->Position()), Vector2(bodyPoint)) > info.drainingRadius;
        // Asked after the hit, so a victim killed by it is noticed in the same update.
        if (hasGotAway || !targetHealthComponent->IsAlive()) {
            lastPositionOfTarget = bodyPoint;
            return Enter(Phase::Recovery, Skill1Recovery);
        }
        if (!HasLine()) return;
        DrawLine(bodyPoint, 0, info.vfxLineCount);
        FaceToward(*character, bodyPoint.x);
    }

    void Recover(float dt) {
        animationElapsed += dt;
        // Waits for the clip and for the last soul on its way. With no soul sent, all_of is true
        // and the clip alone decides.
        isFinish = animationElapsed >= recoveryAnimationDuration &&
                   std::ranges::all_of(pathFollowers, &PathFollower::IsFinish);
        const float progress = ShareOf(animationElapsed * info.recoveryVfxSpeedMultiplier, recoveryAnimationDuration);
        // Takes points away from the victim's end, so the rest draws back to the caster. At a
        // progress of 0.25 with 20 points, PointsOf(0.75) is 15 and the first 5 are left out.
        DrawLine(lastPositionOfTarget, info.vfxLineCount - PointsOf(1 - progress), info.vfxLineCount);
        if (progress >= 1) EndLine();
    }

    void Enter(Phase next, const char* animation) {
        phase = next;
        animationElapsed = 0;
        character->PlayAnimation(animation);
    }

    // Loops a clip by hand: animationElapsed is the clock the phases share, and Enter sets it back
    // to 0 and plays the clip again.
    void Repeat(const char* animation, float length, float dt) {
        animationElapsed += dt;
        if (animationElapsed >= length) Enter(phase, animation);
    }

    // ---- The victim

    // Ends the skill when he is gone. By then his id may be another's.
    Vector3 TargetBodypartPosition() {
        auto entity = EntityOf(target);
        // An entity found under his id counts only if it has the very health component taken at
        // the cast.
        if (!entity || entity->GetComponent<HealthComponent>() != targetHealthComponent) {
            isFinish = true;
            return {};
        }
        auto presentation = PresentationOf(entity);
        if (!presentation) {
            isFinish = true;
            return character->Position();
        }
        switch (info.ShowTargetBodypart()) {
            case TargetBodypart::Body: return presentation->GetBodyPosition();
            case TargetBodypart::Feet: return presentation->GetFootPivotPosition();
            default: return presentation->GetHeadPivotPosition();
        }
    }

    Ref<DamageInfo> NewDrainHit() const {
        auto hit = NewDamageInfo(damageFrame, target->Id());
        hit->isWindbox = false;
        hit->collidedProjectilePosition = character->Position();
        hit->collidedProjectileSize = {1, 1};
        hit->playBeHitVfx = info.playBeHitVfx;
        AddSlowingEffects(*hit);
        return hit;
    }

    // As they are authored: no rune adjusts them.
    void AddSlowingEffects(DamageInfo& hit) const {
        using enum authored::ModifierType;
        constexpr auto onHit = authored::TriggerType::OnHitTarget;
        for (auto& entry : skillConfig->FindAllModifierConfigOf(onHit, MovementSpeed))
            hit.Add(entry->GetConfigObject()->As<MovementSpeedBuff>()).playVfx = true;
        for (auto& entry : skillConfig->FindAllModifierConfigOf(onHit, ColdBurn))
            hit.Add(entry->GetConfigObject()->As<ColdBurnBuff>());
    }

    // ---- The line and the souls

    static bool IsLine(const Ref<GameObject>& effect) { return effect && effect->Get<Monster75002Skill1VfxTag>(); }
    bool HasLine() const { return soulDrainVfx && soulDrainVfx->IsShowing(); }
    int PointsOf(float share) const { return int(share * float(info.vfxLineCount)); }

    // Runs from the victim, at 0, to the drain point, at 1; GrowLine, Recover and the souls rely
    // on that direction. The middle point is mirrored with the caster: an offset of (2, 1) becomes
    // (-2, 1) when FacingDirection is -1. Without a line the caster's position serves as the drain
    // point.
    BezierSpline CurveFrom(Vector3 bodyPoint) const {
        const Vector3 drainPoint = HasLine() ? soulDrainVfx->object->Position() : character->Position();
        const Vector2 offset = info.vfxMiddleControlPointOffset;
        return {{bodyPoint, drainPoint + Vector3(offset.x * character->FacingDirection(), offset.y, 0), drainPoint}};
    }

    // Counting from i + 1 leaves out the victim's own point and puts the last one on the drain
    // point. With a vfxLineCount of 0 the loop does not run, so nothing is divided by it.
    void DrawLine(Vector3 bodyPoint, int first, int end) const {
        if (!HasLine()) return;
        const BezierSpline curve = CurveFrom(bodyPoint);
        lr->points.clear();
        for (int i = first; i < end; ++i) lr->points.push_back(curve.GetPoint(float(i + 1) / float(info.vfxLineCount)));
    }

    // Off its bone first, or the frame that put it there would return it once more.
    void EndLine() {
        if (!HasLine()) return;
        soulDrainVfx->object->Get<NativeBoneFollower>()->Disable();
        soulDrainVfx->End();
    }

    void SendSouls(Vector3 bodyPoint, float dt) {
        drainStartAtElapsed += dt;
        if (drainStartAtElapsed < info.drainStartAt || phase == Phase::Recovery) return;
        // Exactly 0 means a soul is due, at first and after each reset below. With an interval of
        // 0.25 and steps of 0.1 the reset comes on the third step and the next soul on the fourth.
        if (soulSpawnElapsed == 0) {
            auto soul = Make<LentEffect>(environment->ObtainSceneObject(soulVfxEventFrame->vfx->vfxPrefab));
            // The curve is settled here; a soul is not told when the caster or the victim moves
            // on.
            pathFollowers.emplace_back(soul, CurveFrom(bodyPoint).points, info.soulTravelDuration);
        }
        soulSpawnElapsed += dt;
        if (soulSpawnElapsed >= info.soulSpawnInterval) soulSpawnElapsed = 0;
    }

    // AddEventFrame must have filled these before the draining begins: the steps that send souls
    // and make hits use them without a test.
    Ref<EventFrame> vfxEventFrame, soulVfxEventFrame, damageFrame;
    float startupAnimationDuration = 0, activeAnimationDuration = 0, recoveryAnimationDuration = 0;
    float runAnimationDuration = 0;

    Ref<Character> target;
    Ref<HealthComponent> targetHealthComponent;
    Vector3 lastPositionOfTarget;
    OffsetFollowTarget oft;

    Phase phase = Phase::Approach;
    float animationElapsed = 0, damageIntervalElapsed = 0, drainStartAtElapsed = 0, soulSpawnElapsed = 0;
    bool isFinish = false;

    Ref<LentEffect> soulDrainVfx;
    Ref<Polyline> lr;
    std::vector<PathFollower> pathFollowers;
};

static const SkillClasses<Monster75002Skill1> classes;

}
