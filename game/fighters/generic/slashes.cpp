/*
 * Flies shadows across the screen and calls for one strike per shadow. Plan draws the variants and
 * clones an effect frame for each; Update hands a due frame to `schedule` and notes the view of
 * that moment. When the effect appears, OnVfxPlayed finds its slash by that frame and Launch lays
 * out the line and fills `mhs`; from then on Update moves the shadow and times its strike. Plan
 * has to come first, since it sets the caster and the settings that the others read.
 */
#include "game/fighters/generic/slashes.h"
#include "engine/core/guard.h"
#include "engine/render/clips.h"
#include "game/app/chance.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/gizmos.h"

namespace battle {
namespace {

constexpr const char* trailName = "1.skill08_trail_2";

// Keeps the centre and the given share of each side: a view 20 wide with 0.8 kept loses 2 at the
// left and 2 at the right.
ViewPortBoundary Shrunk(const ViewPortBoundary& view, float kept) {
    const float across = std::abs(view.maxX - view.minX) * 0.5f * (1 - kept);
    const float up = std::abs(view.maxY - view.minY) * 0.5f * (1 - kept);
    return {view.minX + across, view.maxX - across, view.maxY - up, view.minY + up};
}

Vector2 WalkUntil(Vector2 from, Vector2 direction, FunctionRef<bool(Vector2)> isFarEnough) {
    constexpr int lastStep = 99;
    for (int step = 0;; ++step) {
        const Vector2 point = from + direction * (float(step) * 0.5f);
        // The start itself is tested too. Step 99 ends the walk whatever the test says, 49.5 units
        // away for a direction of length 1, so a test that never passes can't loop for ever.
        if (step == lastStep || isFarEnough(point)) return point;
    }
}

void PlayClip(const GameObject& effect, const std::string& name) {
    Guard(LogLevel::Error, [&] {
        auto clips = effect.Child(0)->Get<ClipPlayer>();
        clips->Stop();
        clips->Play(name);
    });
}

}

SlashDirection Slash::SlashDirectionEnum() const { return ToEnum<SlashDirection>(direction); }

std::pair<int, int> Slash::ShowAnglesInDegree() const {
    using enum SlashDirection;
    static const std::map<SlashDirection, int> middles{{Left, 180}, {Right, 0},    {Up, 90},
                                                       {Down, -90}, {UpRight, 45}, {DownRight, -45}};
    // An empty direction counts as 0, to the right. "Up" with an amplitude of 20 gives 70 and 110.
    const int middle = direction.empty() ? 0 : middles.at(SlashDirectionEnum());
    return {middle - amplitudeInAngles, middle + amplitudeInAngles};
}

bool SlashFlipController::DrawFlip(const Slash& config, bool randomlyFlipSlash) {
    using enum SlashDirection;
    if (!randomlyFlipSlash) {
        const SlashDirection direction = config.SlashDirectionEnum();
        // Only these slashes use up a turn: FlipValue gives 0, 1, 0, 1, so the second and fourth
        // of them are mirrored. The others fall through to chance.
        if (direction == UpRight || direction == Right || direction == DownRight) return FlipValue() == 1;
    }
    return app::BoolRandom(0.5f).IsHit();
}

Vector2 SlashLine::Start(const ViewPortBoundary& box) const {
    return WalkUntil(center, direction * -1, [&](Vector2 point) { return IsOutside(box, point); });
}

Vector2 SlashLine::End(Vector2 start, const ViewPortBoundary& box, const ViewPortBoundary& endBox) const {
    // Keeps a slash from ending too soon when the end box is small: in a view 20 wide it runs at
    // least 10 from its start, unless the walk reaches its last step.
    const float leastWay = 0.5f * std::abs(box.maxX - box.minX);
    return WalkUntil(center, direction,
                     [&](Vector2 point) { return Distance(point, start) >= leastWay && IsOutside(endBox, point); });
}

bool IsOutside(const ViewPortBoundary& box, Vector2 point) {
    return point.x < box.minX || point.x > box.maxX || point.y > box.maxY || point.y < box.minY;
}

void DrawSlashGizmos(Vector2 center, const ViewPortBoundary& box) {
    const Color red{1, 0, 0, 1};
    const Vector2 size{box.maxX - box.minX, box.maxY - box.minY};
    ShowGizmo(Make<SphereShape>(center, 0.5f, red), 1);
    ShowGizmo(Make<CubeShape>(Vector2(box.minX, box.minY) + size / 2, size, red), 1);
}

void SlashSeries::Plan(const SlashInfo& settings, const Ref<Character>& of, const Ref<EventFrame>& vfxFrame) {
    info = settings;
    caster = of;
    centerOffset = {info.slashPivotOffset.x * caster->FacingDirection(), info.slashPivotOffset.y};
    std::vector<int> weights;
    // A disabled slash gets weight 0 instead of being left out, so that the drawn index still fits
    // info.slashes.
    for (auto& slash : info.slashes) weights.push_back(slash.disable ? 0 : slash.valueForRandom);
    const app::ValueBasedRandom variants(weights);
    for (int i = 0; i < info.numberOfSlash; ++i) {
        const Slash& drawn = info.slashes.at(std::size_t(variants.ObtainIndexValue()));
        // A start of 0.5 and an interval of 0.2 give 0.5, 0.7 and 0.9. Each slash needs a clone of
        // its own, because OnVfxPlayed tells them apart by the frame's identity.
        slashLogics.push_back({info.slashStartAt + info.intervalBetweenSlash * float(i), drawn,
                               EventFrame::CloneFromOtherVfxEventFrame(vfxFrame)});
    }
}

void SlashSeries::Update(float elapsed, float dt, Environment& environment) {
    for (auto& slash : slashLogics) {
        // The time is tested first because Once sets its flag when asked; the other way round the
        // first tick would use the slash up.
        if (slash.frame <= elapsed && Once(slash.inited)) {
            slash.vfxEventFrame->SetFrame(elapsed);
            schedule(slash.vfxEventFrame);
            // Launch reads this view, so the effect has to appear after this line and not within
            // the call to schedule.
            slash.view = environment.ViewPortBoundaryInWorldPosition();
        }
        if (!slash.mhs) continue;
        Fly(*slash.mhs, dt);
        // The delay counts from the effect's appearance, not from slash.frame. Fly keeps counting
        // after the shadow has ended, so a delay longer than slashDuration still strikes.
        if (info.delayOfSlashDamageFrame <= slash.mhs->elapsed && Once(slash.isDamageFrameDeal)) strike();
    }
}

void SlashSeries::OnVfxPlayed(const Ref<EventFrame>& ef, const Ref<LentEffect>& effect) {
    for (auto& slash : slashLogics)
        if (slash.vfxEventFrame == ef) Launch(slash, effect);
}

void SlashSeries::Launch(SlashLogic& slash, const Ref<LentEffect>& effect) {
    GameObject& object = *effect->object;
    PlayClip(object, slash.config.animationName);
    const ViewPortBoundary endBox = Shrunk(slash.view, info.viewPortResize);
    const Vector2 center = Center();
    DrawSlashGizmos(center, endBox);

    const auto [least, most] = slash.config.ShowAnglesInDegree();
    const auto angle = float(BattleUtils::RandomRangeInteger(least, most));
    Vector2 direction = DirectionAt(angle);
    // Mirrors left and right but keeps the height: 30 degrees becomes 150. `angle` itself keeps
    // the drawn value.
    if (flips.DrawFlip(slash.config, info.randomlyFlipSlash)) direction.x = -direction.x;
    if (direction.x < 0) object.FindDeep("HeroShadow")->Rotate({0, 1, 0}, 180);

    const SlashLine line{center, direction};
    const Vector2 start = line.Start(slash.view);
    const Vector2 end = line.End(start, slash.view, endBox);
    // The object turns by the drawn angle, 30 giving 330 if mirrored, while the trail below takes
    // the true heading, 150.
    if (slash.config.rorateTowardVelocity) object.SetEulerAngles({0, 0, direction.x < 0 ? 360 - angle : angle});
    object.FindDeep(trailName)->SetEulerAngles({0, 0, AngleOf(direction)});
    object.SetPosition({start.x, start.y, caster->Position().z});
    slash.mhs = MoveHeroShadow{effect, object.Position(), end - start};
}

// His body as if he stood on the ground.
Vector2 SlashSeries::Center() const {
    const Vector3 feet = caster->Position();
    // The torso's height above the feet is added to the feet's place on the ground, so a jump
    // doesn't lift the line.
    return Vector2(BattleUtils::ClampPositionToGround(feet) + (caster->TorsoPosition() - feet)) + centerOffset;
}

void SlashSeries::Fly(MoveHeroShadow& shadow, float dt) const {
    shadow.elapsed += dt;
    if (shadow.elapsed > info.slashDuration) return shadow.heroShadow->End();
    if (!shadow.heroShadow->IsShowing()) return;
    GameObject& object = *shadow.heroShadow->object;
    object.SetPosition(Vector2(shadow.start) + shadow.way * info.slashCurve.At(shadow.elapsed / info.slashDuration));
    // The trail hangs below the moving object and would travel with it; set after the object's own
    // move, it stays at the start.
    object.FindDeep(trailName)->SetPosition(shadow.start);
}

}
