// Sela's Dance of Echoes.
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

struct EchoesInfo {
    RECORD(EchoesInfo)
    FIELD(float, duration) = 0;  // of the waves that begin at each Damage frame
    FIELD(float, interval) = 0;
    // A blow that is launched before its echo has appeared finds none to strike from, see
    // OnProjectileCreated.
    FIELD(float, delayFromGhostAnimationStartToDamageDealing) = 0;  // longer than a step
    FIELD(std::string, autoFindTargetMode);
    FIELD(int, numberOfTarget) = 0;  // of a wave
    FIELD(float, radiusToFindTarget) = 0;
    FIELD(float, delayBetweenTargetAttack) = 0;
    FIELD(Vector2, ghostVfxOffset);     // from its target, for one that faces left
    FIELD(float, maxSpeed) = 0;         // not read
    FIELD(float, maxAcceleration) = 0;  // not read
    FIELD(bool, ghostWillIgnoreYAxis) = false;
};

// An echo on a drawn side of its target, which glides after him until it strikes.
class VfxFollowTarget {
public:
    VfxFollowTarget(Ref<Character> whom, Ref<LentEffect> effect, const EchoesInfo& info)
        : target(std::move(whom)),
          vfx(std::move(effect)),
          vfxOffset(info.ghostVfxOffset),
          ignoreYAxis(info.ghostWillIgnoreYAxis),
          facing(BattleUtils::RandomHit(0.5f) ? 1 : -1) {
        if (auto rotation = vfx->object->Get<ParticleRotation>()) rotation->ResetFlip();
        if (facing > 0) vfx->Flip();
        Put(target->Position() - Vector3{vfxOffset.x, vfxOffset.y, 0} * facing);
    }

    void Update(float dt) {
        if (stop) return;
        // With an offset of (2, 1) an echo that faces left makes for 2 to the right of its target
        // and 1 above, one that faces right for 2 to the left and 1 above.
        const Vector2 goal = Vector2(target->Position()) + Vector2{-facing * vfxOffset.x, vfxOffset.y};
        const Vector2 way = goal - Vector2(previousPos);
        // When the goal has passed to the other side on either axis, the echo has overshot or its
        // target has turned back, so the approach starts slowly again; until then its pull grows
        // with t.
        t = way.x * previousWay.x < 0 || way.y * previousWay.y < 0 ? 0 : t + dt;
        previousWay = way;
        const Vector2 place = Vector2(previousPos) + way * ShareOf(t, timeToClose);
        Put(ignoreYAxis ? BattleUtils::ClampPositionToGround({place.x, place.y, 0}) : Vector3{place.x, place.y, 0});
    }

    Vector3 Velocity() const { return {facing, 0, 0}; }
    Vector3 Position() const { return previousPos; }
    bool stop = false;

private:
    static constexpr float timeToClose = 0.5f;

    void Put(Vector3 place) {
        previousPos = place;
        // The place is kept even when the effect no longer shows, since the blow is still launched
        // from it.
        if (vfx->IsShowing()) vfx->object->SetPosition(place);
    }

    Ref<Character> target;
    Ref<LentEffect> vfx;
    Vector2 vfxOffset, previousWay;
    bool ignoreYAxis;
    float facing, t = 0;
    Vector3 previousPos;
};

// Dance of Echoes: wave after wave, an echo appears beside each of some enemies and strikes him.
class Character2Skill8 : public SkillWith<DefaultMeleeSkill, EchoesInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& ef) override {
        // The Damage frame itself isn't added: it is just the pattern for the blows of its waves,
        // as the tagged frame is for the echoes.
        if (ef->damage) PlanWaves(ef);
        else if (TagOf<Character2Skill8GhostVfxTag>(*ef)) originalGhostVfxFrame = ef;
        else DefaultSkill::AddEventFrame(ef);
    }

    void Update(float dt) override {
        // Waves that fall due within this step are opened before the base class updates, so that
        // their first frames, dated now, can be played in the same step.
        for (auto& wave : waves)
            if (Elapsed() + dt >= wave.time && Once(wave.hasCome)) FindTargetsPosThenCreateExtraFrames(wave.blow);
        DefaultMeleeSkill::Update(dt);
        for (auto& strike : strikes)
            if (strike.echo) strike.echo->Update(dt);
    }

protected:
    void OnVfxPlayed(const Ref<EventFrame>& ef, int, const Ref<GameObject>&) override {
        auto strike = std::ranges::find(strikes, ef, &Strike::ghostFrame);
        if (strike != strikes.end()) strike->echo.emplace(strike->target, PlayedVfx(), info);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        auto strike = std::ranges::find(strikes, SkillUtils::GetEventFrameOfProjectile(projectile), &Strike::blow);
        if (strike == strikes.end() || !strike->echo) return;
        VfxFollowTarget& echo = *strike->echo;
        const Vector2 spawn = strike->blow->damage->GetSpawnPosition();
        // The spawn position counts from the echo and is mirrored by its side: an echo at (5, 1)
        // facing left with spawn (2, 0.5) strikes at (3, 1.5).
        const Vector3 place{echo.Position().x + echo.Velocity().x * spawn.x, echo.Position().y + spawn.y, 0};
        projectile->SetVelocity(echo.Velocity());
        projectile->SetPosition(place);
        projectile->SetTrajectory(Make<StandstillTrajectory>(place));
        echo.stop = true;
    }

private:
    struct Wave {
        float time;
        Ref<EventFrame> blow;
        bool hasCome = false;
    };
    struct Strike {
        Ref<Character> target;
        Ref<EventFrame> ghostFrame, blow;
        std::optional<VfxFollowTarget> echo{};
    };

    void PlanWaves(const Ref<EventFrame>& blow) {
        // With duration 2, interval 0.5 and a blow at 0.3 s there are four waves, at 0.3, 0.8, 1.3
        // and 1.8 s. An interval of 0 or less gives none, which also avoids a division by zero.
        const int count = info.interval > 0 ? ToWhole(info.duration / info.interval) : 0;
        for (int wave = 0; wave < count; ++wave) waves.push_back({blow->Frame() + info.interval * float(wave), blow});
    }

    Characters FindTargetsPosition() {
        using enum FindingFilter;
        const float side = 2 * info.radiusToFindTarget;
        Characters found = environment->FindCharactersWithIn(character, character->Position(), {side, side},
                                                             {ExcludeAllies, ExcludeMe, ExcludeDead});
        SkillUtils::Order(found, ToEnum<AutoFindTargetMode>(info.autoFindTargetMode), character->Position());
        // With no enemy in reach the caster stands in as the target, so the echo appears beside
        // her.
        if (found.empty()) found = {character};
        // The upper bound keeps resize from adding empty entries when fewer are found than wanted,
        // and a negative number becomes 0.
        found.resize(std::clamp<std::ptrdiff_t>(info.numberOfTarget, 0, std::ssize(found)));
        return found;
    }

    void FindTargetsPosThenCreateExtraFrames(const Ref<EventFrame>& blow) {
        for (float number = 0; auto& target : FindTargetsPosition()) {
            // At 1 s, with 0.1 s between targets and 0.3 s before the damage, the echoes come at
            // 1, 1.1 and 1.2 s and their blows at 1.3, 1.4 and 1.5 s.
            const float time = Elapsed() + info.delayBetweenTargetAttack * number++;
            const Strike strike{target, EventFrame::CloneFromOtherVfxEventFrame(originalGhostVfxFrame),
                                EventFrame::CloneFromOtherDamageWithMeleeProjectile(blow)};
            strike.ghostFrame->SetFrame(time);
            strike.blow->SetFrame(time + info.delayFromGhostAnimationStartToDamageDealing);
            DefaultSkill::AddEventFrame(strike.ghostFrame);
            // Must go to the base class: this class's own AddEventFrame would take the cloned blow
            // for a pattern and plan waves from it.
            DefaultSkill::AddEventFrame(strike.blow);
            strikes.push_back(strike);
        }
    }

    Ref<EventFrame> originalGhostVfxFrame;
    std::vector<Wave> waves;
    std::vector<Strike> strikes;
};

static const SkillClasses<Character2Skill8> classes;

}
