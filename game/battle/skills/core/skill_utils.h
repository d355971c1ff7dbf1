#pragma once
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/environment.h"
#include "game/battle/skills/core/projectile.h"

namespace battle {

class Entity;
struct ProjectileTrajectoryParams;
class ShackleModifier;
enum class BattleMode : int;
enum class StatusEffectLayer : int;

ENUM(AutoFindTargetMode, None = -1, Nearest, Random)

// What skills, modifiers and triggers ask again and again. Every draw is one of the battle.
struct SkillUtils {
    // The living enemies within twice the radius on either axis, at most `count` if that is above 0.
    // Never empty: without an enemy it holds the caster.
    static Characters FindTargetsPosition(const Ref<Environment>& environment, const Ref<Character>& caster,
                                          float radius, AutoFindTargetMode mode, int count);
    static Characters FindTargetsPosition(const Ref<Environment>& environment, const Ref<Character>& caster,
                                          Vector3 center, float radius, AutoFindTargetMode mode, int count);
    static void Order(Characters& found, AutoFindTargetMode mode, Vector3 center);  // drawn, or nearest first
    // The first of those: one enemy, or the caster.
    static Ref<Character> FindTarget(const Ref<Environment>& environment, const Ref<Character>& caster, float radius,
                                     AutoFindTargetMode mode);
    static Ref<Character> FindTarget(const Ref<Environment>& environment, const Ref<Character>& caster, Vector3 center,
                                     float radius, AutoFindTargetMode mode);

    // One of `density` evenly spaced values, `amplitude` from the first to the last, around the base.
    static float RandomAmplitude(float base, float amplitude, int density);
    static float RandomAmplitudeScale(float base, float amplitudeScale, int density);  // within base · (1 ± scale)

    static bool IsCharacterDamageImmune(const Ref<Character>& character);
    static bool IsTargetHasCC(const Ref<Character>& character, ModifierType type);
    static Ref<Modifier> GetCharacterModifier(const Ref<Character>& character, ModifierType type);  // or none
    static Ref<ShackleModifier> GetCharacterShackle(const Ref<Character>& character);               // or none
    static bool IsCharacterChannelingActiveSkill(const Ref<Character>& character);
    static bool IsBattleOf(BattleMode mode);

    static Vector3 GetPos(const Ref<Entity>& entity, StatusEffectLayer layer);
    static Vector2 GetMapCenterPosition(const Ref<Environment>& environment);    // on the ground
    static float ClampXByMap(float x, float padding, Environment& environment);  // so far from both its ends at least
    static Direction FacingOf(const Ref<Character>& character);

    static Ref<EventFrame> GetEventFrameOfProjectile(const Ref<Projectile>& projectile);
    // The flight that a skill's settings ask for; none for the default type, and for settings of another kind.
    static Ref<Projectile::Trajectory> GetTrajectory(const Ref<Skill>& skill, const ProjectileTrajectoryParams& params,
                                                     Direction direction);
};

struct ProjectileExtrasKeys {
    static constexpr std::string_view EVENT_FRAME = "EventFrame";
    static constexpr std::string_view PROJECTILE = "Projectile";
};

// A shot that appears, grows, waits and flies. The skill that has it in its extras moves it.
struct ProjectileMovementInfo {
    RECORD(ProjectileMovementInfo)
    FIELD(int, appearFrame) = 0;
    FIELD(Vector2, appearPositionOffset);
    FIELD(int, scaleDurationInFrames) = 0;
    FIELD(Vector3, scaleFrom);
    FIELD(int, standbyDurationInFrames) = 0;
    FIELD(int, flyDurationInFrame) = 0;
    FIELD(Vector2, flyDestinationOffset);
    FIELD(Vector3, scale);

    float AppearTime() const { return float(appearFrame) / authoredFramesPerSecond; }
    float ScaleTime() const { return float(scaleDurationInFrames) / authoredFramesPerSecond; }
    float StandbyTime() const { return float(standbyDurationInFrames) / authoredFramesPerSecond; }
    float FlyTime() const { return float(flyDurationInFrame) / authoredFramesPerSecond; }
};

}
