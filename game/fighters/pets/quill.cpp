// Quill, the swallow.
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/fighters/generic/slashes.h"

namespace battle {

// ---- Feathers that pass through all in their way

class Monster75005Skill1 : public DefaultRangerSkill {
public:
    using DefaultRangerSkill::DefaultRangerSkill;

protected:
    Vector2 DirectionTowardNearestTarget(Vector3 pivotPosition, bool ignoreTargetY) override {
        // The base aims only if there is an enemy. Otherwise the feather flies ahead and down at
        // 45 degrees, about (0.71, -0.71) when facing right.
        if (FindNearestTarget()) return DefaultRangerSkill::DirectionTowardNearestTarget(pivotPosition, ignoreTargetY);
        return Vector2(character->FacingDirection(), -1).Normalized();
    }

    bool ShouldDestroyProjectileOnTargetHit() override { return false; }

    Vector3 OverrideProjectilePositionForRangerProjectileTowardTarget(const Ref<EventFrame>& ef, Vector3) override {
        const Vector2 offset = ef->damage->GetSpawnPosition();
        // The spawn offset is mirrored with the facing: an x offset of 2 puts the feather at 8 for
        // a caster at x 10 who faces left. The position passed in is ignored.
        return character->Position() + Vector3(offset.x * character->FacingDirection(), offset.y, 0);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        // Turns the model's up axis onto the line of flight, once, at creation.
        ModelOf(entity)->SetUp(Vector2(projectile->Velocity()).Normalized());
    }
};

// ---- Silhouettes that streak across the last hit box. They are only looks: the hit boxes keep their own times.

struct StreaksInfo {
    RECORD(StreaksInfo)
    FIELD(float, slashStartAt) = 0;
    FIELD(int, numberOfSlash) = 0;
    FIELD(float, intervalBetweenSlash) = 0;
    FIELD(bool, randomlyFlipSlash) = false;
    FIELD(std::vector<Slash>, slashes);  // all equally likely, disabled or not
    // Seconds that a streak takes for its path, whatever the length.
    FIELD(float, slashDuration) = 0;
    // Turns the share of time passed into the share of the path covered.
    FIELD(Curve, slashCurve) = Curve::Linear(0, 0, 1, 1);
    FIELD(int, slashPositionRandomFactorMultiplier) = 0;  // a streak starts fewer than so many steps further out,
    FIELD(float, slashPositionRandomFactorUnit) = 0;      // each of this length
    FIELD(bool, firstSlashStartFromCasterPosition) = false;

    // Without effect.
    FIELD(float, delayOfSlashDamageFrame) = 0;
    FIELD(float, playRecoveryAnimationAtFrame) = 0;
    FIELD(int, orderOfDashExtraDamageFrame) = 0;
    FIELD(Vector2, slashPivotOffset);
    FIELD(int, orderOfSlashDamageFrame) = 0;
};

class Monster75005Skill2 : public SkillWith<DefaultMeleeSkill, StreaksInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        // Remembered for its box and, unless it carries the tag, also passed on, so the hit still
        // happens. The last Damage frame wins.
        if (eventFrame->Type() == EventType::Damage) slashDamageFrame = eventFrame;
        if (TagOf<Monster75005Skill2VfxTag>(*eventFrame)) slashVfxFrame = eventFrame;
        else BaseAddEventFrame(eventFrame);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        for (int i = 0; i < info.numberOfSlash; ++i) PlanStreak(i);
    }

protected:
    // A streak goes through three stages: when due, Begin queues its effect; when that effect
    // plays, OnVfxPlayed calls Launch; from then on Fly moves it at each update.
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        for (SlashLogic& slash : slashLogics) {
            // The time test has to come first, or Once would spend its single pass before the
            // streak is due.
            if (slash.frame <= Elapsed() && Once(slash.inited)) Begin(slash);
            if (slash.mhs) Fly(*slash.mhs, dt);
        }
    }

    void OnVfxPlayed(const Ref<EventFrame>& fromEventFrame, int, const Ref<GameObject>&) override {
        for (SlashLogic& slash : slashLogics)
            if (slash.vfxEventFrame == fromEventFrame) Launch(slash, PlayedVfx());
    }

private:
    struct MoveHeroShadow {
        Ref<LentEffect> heroShadow;
        Vector2 startPos, endPos;
        float elapsed = 0;
    };
    struct SlashLogic {
        // Seconds after the cast at which it is due.
        float frame;
        Slash config;
        Ref<EventFrame> vfxEventFrame;
        // From the caster to the middle of the hit box, mirrored by the facing at the cast.
        Vector2 centerOffset;
        bool useCasterPositionAsStartPosition;
        bool inited = false;
        // In world coordinates, filled by Begin.
        ViewPortBoundary boundary{};
        // Empty until the effect plays, and Fly is not called before then.
        std::optional<MoveHeroShadow> mhs{};
    };

    // Goes round this class's own AddEventFrame, which would keep a tagged frame as the new
    // pattern instead of playing it.
    void BaseAddEventFrame(const Ref<EventFrame>& eventFrame) { DefaultSkill::AddEventFrame(eventFrame); }

    void PlanStreak(int order) {
        // The upper bound is exclusive, so 3 entries give 0, 1 or 2. The list needs at least one
        // entry, or at() throws.
        const int drawn = BattleUtils::RandomRangeInteger(0, int(info.slashes.size()));
        // With a start at 0.5 and an interval of 0.1, the third streak (order 2) is due at 0.7.
        slashLogics.push_back(
            {.frame = info.slashStartAt + info.intervalBetweenSlash * float(order),
             .config = info.slashes.at(std::size_t(drawn)),
             .vfxEventFrame = EventFrame::CloneFromOtherVfxEventFrame(slashVfxFrame),
             .centerOffset = character->Mirrored(slashDamageFrame->damage->GetSpawnPosition()),
             .useCasterPositionAsStartPosition = order == 0 && info.firstSlashStartFromCasterPosition});
    }

    // Worked out anew at each call, so the centre moves with the caster.
    Vector2 CenterOf(const SlashLogic& slash) const { return Vector2(character->Position()) + slash.centerOffset; }

    void Begin(SlashLogic& slash) {
        // Setting the time to now makes the effect due at once.
        slash.vfxEventFrame->SetFrame(Elapsed());
        BaseAddEventFrame(slash.vfxEventFrame);
        const Vector2 center = CenterOf(slash);
        const Vector2 half = slashDamageFrame->meleeDamage->meleeDimension / 2;
        // In the order left, right, top, bottom: a box of 6 by 4 round (10, 2) gives 7, 13, 4, 0.
        slash.boundary = {center.x - half.x, center.x + half.x, center.y + half.y, center.y - half.y};
    }

    void Launch(SlashLogic& slash, const Ref<LentEffect>& effect) {
        DrawSlashGizmos(CenterOf(slash), slash.boundary);
        const SlashLine line{CenterOf(slash), DrawDirection(slash)};
        const Vector2 start = DrawStart(slash, line);
        // Only the length is taken from the line's end; the end point is then laid out from the
        // start along the direction. A start moved further out thus makes a longer, faster streak.
        const float distance = Distance(start, line.End(start, slash.boundary, slash.boundary));
        if (slash.config.rorateTowardVelocity) effect->object->SetUp(line.direction);
        effect->object->SetPosition({start.x, start.y, character->Position().z});
        slash.mhs = MoveHeroShadow{effect, start, start + line.direction * distance};
    }

    // Angle and flip are drawn even where they are not used.
    Vector2 DrawDirection(const SlashLogic& slash) {
        const auto [least, most] = slash.config.ShowAnglesInDegree();
        Vector2 direction = DirectionAt(float(BattleUtils::RandomRangeInteger(least, most)));
        // Mirrors the direction left to right, so 30 degrees becomes 150.
        if (flips.DrawFlip(slash.config, info.randomlyFlipSlash)) direction.x = -direction.x;
        // A streak from the caster ignores the drawn angle and heads for the middle of the box.
        return slash.useCasterPositionAsStartPosition ? slash.centerOffset.Normalized() : direction;
    }

    Vector2 DrawStart(const SlashLogic& slash, const SlashLine& line) const {
        Vector2 start = line.Start(slash.boundary);
        if (IsOutside(slash.boundary, start)) {
            // The multiplier itself is excluded: 3 with a unit of 0.5 moves the start back by 0,
            // 0.5 or 1. Starts that are not outside the box stay where they are.
            const int steps = BattleUtils::RandomRangeInteger(0, info.slashPositionRandomFactorMultiplier);
            start = start - line.direction * (info.slashPositionRandomFactorUnit * float(steps));
        }
        return slash.useCasterPositionAsStartPosition ? Vector2(character->Position()) : start;
    }

    void Fly(MoveHeroShadow& shadow, float dt) const {
        shadow.elapsed += dt;
        // The clock also runs while the effect is not showing, so a hidden streak still ends on
        // time.
        if (shadow.elapsed > info.slashDuration) return shadow.heroShadow->End();
        if (!shadow.heroShadow->IsShowing()) return;
        // With a duration of 0.4 and the straight default curve, 0.1 seconds puts it a quarter of
        // the way along.
        const float progress = info.slashCurve.At(shadow.elapsed / info.slashDuration);
        shadow.heroShadow->object->SetPosition(shadow.startPos + (shadow.endPos - shadow.startPos) * progress);
    }

    Ref<EventFrame> slashDamageFrame, slashVfxFrame;
    std::vector<SlashLogic> slashLogics;
    SlashFlipController flips;
};

static const SkillClasses<Monster75005Skill1, Monster75005Skill2> classes;

}
