#pragma once
#include "game/fighters/generic/skill_parts.h"

// Shadows that cross the screen, each on a straight line through one point.
namespace battle {

ENUM(SlashDirection, Left = 0, Right, Up, Down, UpRight = 10, DownRight)

struct Slash {
    RECORD(Slash)
    FIELD(std::string, direction);  // a SlashDirection, or empty
    FIELD(int, amplitudeInAngles) = 0;
    FIELD(std::string, animationName);
    FIELD(bool, rorateTowardVelocity) = false;
    FIELD(int, valueForRandom) = 0;
    FIELD(bool, disable) = false;
    FIELD(float, duration) = 0;

    SlashDirection SlashDirectionEnum() const;
    std::pair<int, int> ShowAnglesInDegree() const;  // the least, and one more than the most
};

// Says for each slash of a cast whether it is mirrored: by chance, or in turns for those that go to the right.
class SlashFlipController {
public:
    bool DrawFlip(const Slash& config, bool randomlyFlipSlash);

private:
    int FlipValue() { return count++ % 2; }
    int count = 0;
};

// The line of a slash through `center`, walked in half units until it has left a box.
struct SlashLine {
    Vector2 center, direction;

    Vector2 Start(const ViewPortBoundary& box) const;
    Vector2 End(Vector2 start, const ViewPortBoundary& box, const ViewPortBoundary& endBox) const;
};
bool IsOutside(const ViewPortBoundary& box, Vector2 point);
void DrawSlashGizmos(Vector2 center, const ViewPortBoundary& box);

// What a skill's extras say of its slashes.
struct SlashInfo {
    RECORD(SlashInfo)
    FIELD(float, slashStartAt) = 0;
    FIELD(int, numberOfSlash) = 0;
    FIELD(float, intervalBetweenSlash) = 0;
    FIELD(bool, randomlyFlipSlash) = false;  // else those to the right take turns
    FIELD(std::vector<Slash>, slashes);
    FIELD(Vector2, slashPivotOffset);  // from the caster's body, for one who faces right
    FIELD(float, slashDuration) = 0;
    FIELD(Curve, slashCurve);
    FIELD(float, viewPortResize) = 0;  // a slash ends outside this share of the screen
    FIELD(float, delayOfSlashDamageFrame) = 0;
};

// The slashes of one cast. Their effect has a first child with clips, one called "HeroShadow" that faces right, and a
// trail called "1.skill08_trail_2".
class SlashSeries {
public:
    Callback<Ref<EventFrame>> schedule;  // an effect's frame
    Callback<> strike;

    void Plan(const SlashInfo& settings, const Ref<Character>& caster, const Ref<EventFrame>& vfxFrame);
    void Update(float elapsed, float dt, Environment& environment);
    void OnVfxPlayed(const Ref<EventFrame>& ef, const Ref<LentEffect>& effect);

private:
    struct MoveHeroShadow {
        Ref<LentEffect> heroShadow;
        Vector3 start;
        Vector2 way;
        float elapsed = 0;
    };
    struct SlashLogic {
        float frame;
        Slash config;
        Ref<EventFrame> vfxEventFrame;
        bool inited = false, isDamageFrameDeal = false;
        ViewPortBoundary view{};
        std::optional<MoveHeroShadow> mhs{};
    };

    void Launch(SlashLogic& slash, const Ref<LentEffect>& effect);
    Vector2 Center() const;
    void Fly(MoveHeroShadow& shadow, float dt) const;

    SlashInfo info;
    Ref<Character> caster;
    Vector2 centerOffset;
    std::vector<SlashLogic> slashLogics;
    SlashFlipController flips;
};

}
