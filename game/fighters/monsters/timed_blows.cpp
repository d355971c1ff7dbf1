// Blows of the orchard that keep their own time: the scarecrow's, the mantis's, the boar's, the beetle's, the
// Gardener's.
#include "game/app/timers.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/actions/moves.h"
#include "game/battle/world/entity_world.h"
#include "game/fighters/generic/animation_window.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

// A blow whose clip changes speed for a while. Cast and interrupt put the speed back in the given way.
template <class Info, void (Character::*Adjust)(float)>
class PacedBlow : public SkillWith<DefaultMeleeSkill, Info> {
    using Base = SkillWith<DefaultMeleeSkill, Info>;

public:
    using Base::Base;

    // Adjust picks whether the current clip or all clips are reset, and it applies to the reset
    // only. The window's own changes go through AnimationWindow.
    void OnCast(const Ref<Character>& caster) override {
        Base::OnCast(caster);
        ResetSpeed();
    }

    void Interrupt() override {
        Base::Interrupt();
        ResetSpeed();
    }

protected:
    // The place for a subclass's work in each step, since OnUpdate is final. It runs after the
    // base's update and before the window sets the speed.
    virtual void Act(float /*dt*/) {}

private:
    void OnUpdate(float dt) final {
        Base::OnUpdate(dt);
        Act(dt);
        window.Update(this->Elapsed(), *this->character);
    }

    void ResetSpeed() { (*this->character.*Adjust)(AnimationWindow::originalAnimSpeed); }

    // Built straight from info, so Info has to be an AnimationWindowInfo or derive from it. The
    // this-> is needed because info comes from a base that depends on the template's parameters.
    AnimationWindow window{this->info};
};

class Monster4002Skill1 : public PacedBlow<AnimationWindowInfo, &Character::AdjustCurrentAnimationSpeed> {
public:
    using Extras = AnimationWindowInfo;
    using PacedBlow::PacedBlow;
};

struct MantisLeapInfo {
    RECORD(MantisLeapInfo)
    FIELD(float, attackTime) = 0;
    FIELD(float, recoveryTime) = 0;
    FIELD(std::string, attackAnim);
    FIELD(std::string, recoveryAnim);
    FIELD(float, slowFrom) = 0;
    FIELD(float, slowTo) = 0;
    FIELD(float, slowSpeed) = 1;
};

// The mantis's leap is three clips in a row.
class Monster4003Skill1 : public SkillWith<DefaultMeleeSkill, MantisLeapInfo> {
public:
    using SkillWith::SkillWith;

private:
    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        // The time is tested first, so Once is not used up before the clip is due.
        if (Elapsed() >= info.attackTime && Once(hasAttacked)) character->PlayAnimation(info.attackAnim);
        // Waiting for hasAttacked keeps the clips in order even if recoveryTime is the smaller.
        // With 0.4 and 0.9, a long step that lands at 1.0 starts both, and the recovery stays.
        if (hasAttacked && Elapsed() >= info.recoveryTime && Once(hasRecovered))
            character->PlayAnimation(info.recoveryAnim);
        window.Update(Elapsed(), *character);
    }

    // The slow stretch may still be on when the skill ends, and the speed must not carry over into
    // what he does next.
    void OnEnd() override { character->AdjustCurrentAnimationSpeed(AnimationWindow::originalAnimSpeed); }

    AnimationWindow window{info.slowFrom, info.slowTo, info.slowSpeed};
    bool hasAttacked = false, hasRecovered = false;
};

// The boar's first hitbox only feels for an enemy, at whom the charge stops. Until then nothing of it hurts.
class Monster4005Skill1 : public PacedBlow<AnimationWindowInfo, &Character::AdjustAllAnimationSpeed> {
public:
    using Extras = AnimationWindowInfo;
    using PacedBlow::PacedBlow;

    // The first frame with damage is the feeler. One at 0.3 that lives for 0.5 gives a
    // checkHitDuration of 0.8. All frames, this one included, still go to the base.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (ef->damage && !hitFrame) {
            hitFrame = ef;
            checkHitDuration = ef->Frame() + ef->damage->timeToLive;
        }
        PacedBlow::AddEventFrame(ef);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        if (hasHit) return PacedBlow::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
        // Remembers who was touched by which hitbox while nothing hurt, so that the same hitbox
        // cannot hurt them later, after hasHit is set.
        for (const Ref<Character>& target : hitTargets) harmlessTouches.emplace_back(projectile, target);
    }

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        // The contact that stops the charge returns before the base is called, so it deals
        // nothing.
        if (!hasHit && Elapsed() < checkHitDuration && SkillUtils::GetEventFrameOfProjectile(projectile) == hitFrame)
            return StopCharge();
        Characters struck = hitTargets;
        // The test is on the pair, so someone the feeler touched can still be struck by a later
        // hitbox. If nobody is left, the base is not called at all.
        std::erase_if(struck, [&](const Ref<Character>& target) {
            return std::ranges::count(harmlessTouches, Touch{projectile, target}) > 0;
        });
        if (!struck.empty()) PacedBlow::OnProjectileHitTargets(projectile, struck);
    }

private:
    using Touch = std::pair<Ref<Projectile>, Ref<Character>>;

    // The dash, the pending request and the movement under way are each stopped, as ending only
    // one could leave him sliding on.
    void StopCharge() {
        hasHit = true;
        character->StopDash();
        auto movement = MovementOf(EntityOf(character));
        movement->DeleteMovingRequest();
        movement->ForceStopMove();
    }

    void Act(float) override {
        // Without a contact the feeling ends by time, and the hits after that go the ordinary way.
        if (Elapsed() >= checkHitDuration) hasHit = true;
    }

    Ref<EventFrame> hitFrame;
    float checkHitDuration = 0;
    // Means that the feeling is over, by contact or by time, not that someone was hurt.
    bool hasHit = false;
    std::vector<Touch> harmlessTouches;
};

// The beetle's first contact ends its run: clock and clip skip to what follows.
class Monster4006Skill1 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        // With several damage frames the last one added sets the end of the run.
        if (ef->damage) checkHitDuration = ef->Frame() + ef->damage->timeToLive;
        DefaultMeleeSkill::AddEventFrame(ef);
    }

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        // The base comes first, so unlike the boar's feeler this contact counts as a hit before
        // the skip.
        DefaultMeleeSkill::OnProjectileHitTargets(projectile, hitTargets);
        if (!hasHit && Elapsed() < checkHitDuration) ForceFrame();
    }

private:
    void OnProjectileCreated(const Ref<Projectile>&) override {
        auto view = EntityOf(character)->GetComponent<CharacterMediatorComponent>();
        float facing = Sign(view->GetDirection());
        // Turns him only if the target is behind. Facing left at 3 with the target at 5, the
        // product is -2, so he turns right; at the same x he stays as he is.
        if ((TargetPosition(false).x - character->Position().x) * facing >= 0) return;
        view->UpdateDirection(facing < 0 ? Direction::Right : Direction::Left);
    }

    void OnMoveTowardDirection(const Ref<EventFrame>& ef, const Ref<actions::MoveTowardDirection>& move) override {
        // The run ends with whichever is over first, hitbox or movement: a hitbox until 1.1 and a
        // move at 0.2 lasting 0.7 give 0.9.
        checkHitDuration = std::min(checkHitDuration, ef->Frame() + move->ChosenDuration());
    }

    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        // No contact in time leads to the same skip, which also takes back the little that the
        // step ran over.
        if (!hasHit && Elapsed() > checkHitDuration) ForceFrame();
    }

    void ForceFrame() {
        // Set before anything else, so that neither caller can skip a second time, even from
        // within the calls below.
        hasHit = true;
        AdjustElapsedTo(checkHitDuration);
        const app::FrameAndSecondsConverter converter{int(authoredFramesPerSecond)};
        character->JumpToFrame(converter.SecondsToFrames(checkHitDuration));
        // Walks a copy, as finishing a projectile may change the list of live ones.
        for (const Ref<Projectile>& projectile : Projectiles(LiveProjectiles())) OnProjectileFinish(projectile);
    }

    float checkHitDuration = 0;
    bool hasHit = false;
};

// Derives from AnimationWindowInfo because PacedBlow builds its window from this record.
struct StiltLeapInfo : AnimationWindowInfo {
    RECORD(StiltLeapInfo, AnimationWindowInfo)
    FIELD(float, minRange) = 0;
    FIELD(float, maxRange) = 0;
    FIELD(float, jumpTime) = 0;
    FIELD(float, jumpDistanceOffset) = 0;
    FIELD(std::string, mark);  // the effect that shows meanwhile where he comes down
    FIELD(float, markAhead) = 0;
};

// The Gardener takes aim as he leaves the ground. Whom he lands on is cut loose.
class Monster4100Skill3 : public PacedBlow<StiltLeapInfo, &Character::AdjustAllAnimationSpeed> {
public:
    using Extras = StiltLeapInfo;
    using PacedBlow::PacedBlow;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (!ef->jump || jumpFrame) return PacedBlow::AddEventFrame(ef);
        jumpFrame = ef;
        // The authored time is replaced, so that the frame falls due just when the countdown in
        // Act ends.
        jumpFrame->SetFrame(info.jumpTime);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        PacedBlow::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
        if (hitTargets.empty() || !hitTargets[0]) return;
        // Only the first of those hit is looked at, and only one shackle is taken off.
        if (auto shackle = hitTargets[0]->FindModifier(ModifierType::Shackle)) hitTargets[0]->RemoveModifier(shackle);
    }

private:
    void Act(float dt) override {
        // Once run out, the countdown stays at 0 or below, so the aim is taken a single time. A
        // jumpTime of 0 would never get to Activate, so it has to be positive.
        if (interval <= 0) return;
        interval -= dt;
        if (interval <= 0) Activate();
    }

    void Activate() {
        // Asked once and kept, because the target is drawn at random and a second call could put
        // mark and landing in different places.
        const float distance = GetDistance();
        // The mark needs a signed offset, the jump a plain length. Facing left, a distance of 5
        // and a markAhead of 1 give -6.
        const float marked = (distance + info.markAhead) * character->FacingDirection();
        LentEffect::Of(*environment, info.mark, character->Position() + Vector3{marked, 0, 0});
        jumpFrame->jump->distance = distance;
        PacedBlow::AddEventFrame(jumpFrame);
    }

    float GetDistance() const {
        constexpr float searchRadius = 777;
        auto target = SkillUtils::FindTarget(environment, character, searchRadius, AutoFindTargetMode::Random);
        float ahead = (target->Position().x - character->Position().x) * character->FacingDirection();
        float wanted = ahead + info.jumpDistanceOffset;
        // With a range of 2 to 4, a target 6 ahead and an offset of -1 give 5, cut to 4. A target
        // behind him gives a negative value and so the shortest leap.
        return wanted < info.minRange ? info.minRange : std::min(wanted, info.maxRange);
    }

    Ref<EventFrame> jumpFrame;
    float interval = info.jumpTime;
};

}

static const SkillClasses<Monster4002Skill1, Monster4003Skill1, Monster4005Skill1, Monster4006Skill1, Monster4100Skill3>
    classes;

}
