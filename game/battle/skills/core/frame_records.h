#pragma once
#include "engine/scene/scene.h"
#include "engine/scene/tween.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/skills/data/authored_terms.h"

namespace engine {
class Material;
}

// The values of the event frames that neither damage nor buff. A skill's text fills the FIELDs; what isn't one is set
// as the frame is made (skills/factory) or by code alone. Times are seconds; offsets are for a caster facing left.
namespace battle {

// ---- Movement

struct Move {
    RECORD(Move)
    float distance = 0;  // negative: against the facing
    float endFrame = 0;  // on the skill's clock
    float blendTime = 0;
    bool adjustCollider = false;
    Vector2 moveColliderCenter{};
    Vector2 moveColliderSize{};
    std::string extras{};
    bool isFromUserInput = false;
    bool moveBackward = false;
    bool moveTowardTarget = false;
    bool endsAtFoe = false;  // at the edge of the first body in its way; it leads out of one in which it begins
    FIELD(bool, useCurve) = false;
    FIELD(Curve, curve);
    FIELD(float, maxSpeed) = 0;
};

struct Jump {
    int count = 1;
    float height = 0;
    float durationReachMaxHeight = 0;
    float distance = 0;
    float durationLandGround = 0;
    bool isFromSignatureSkill = false;
    bool disableOnGround = false;
    float floatingDuration = 0;
    bool jumpBackward = false;
};

// The three lists run side by side: one entry for each band of distance to the target.
struct MoveTowardDirection {
    std::vector<float> speed{};
    std::vector<float> duration{};
    std::vector<float> distance{};
    bool moveUntilReachTarget = false;
    bool moveUntilReachBySpeed = false;
    bool ignoreTargetY = false;
    std::string animationName{};      // played at the end,
    std::string skipAnimationName{};  // once this one is over
};

struct MoveUsingSpeed {
    RECORD(MoveUsingSpeed)
    FIELD(std::string, animationName);
    FIELD(bool, changeFacingDirection) = false;
    FIELD(float, acceleration) = 0;
    FIELD(float, startSpeed) = 0;
    FIELD(float, maxSpeed) = 0;
    FIELD(float, distance) = 0;
    FIELD(float, delayMove) = 0;
};

struct FlyUpward {
    RECORD(FlyUpward)
    FIELD(float, duration) = 0;
};

struct CornerJumpElement {
    RECORD(CornerJumpElement)
    FIELD(float, distanceThreshold) = 0;
    FIELD(float, height) = 0;
    FIELD(float, durationReachMaxHeight) = 0;
    FIELD(float, durationLandGround) = 0;
};

struct CornerJump {
    RECORD(CornerJump)
    FIELD(std::vector<CornerJumpElement>, jumpByDistance);  // nearest band first
    FIELD(std::string, skillNumber);                        // the order of the skill that follows the landing
};

struct Drag {
    RECORD(Drag)
    FIELD(float, duration) = 0;
    FIELD(float, radius) = 0;
    FIELD(Vector2, dragPositionOffset);
};

struct ForceStopMove {
    RECORD(ForceStopMove)
    FIELD(float, durationInSeconds) = 0;
};

struct Teleport {
    RECORD(Teleport)
    TeleportMode mode = TeleportMode::RelativePosition;
    FIELD(TeleportSide, side) = TeleportSide::Random;
    float notificationFrame = 0;  // since the cast
    Ref<GameObject> notificationPrefab{};
    Vector2 relativePosition{};            // x: ahead
    float frameToTrackTargetPosition = 0;  // since the cast
    float padding = 0;
    bool isIgnoreTargetY = false;
    FIELD(float, minDistanceToTarget) = 0;
    FIELD(float, maxDistanceToTarget) = 0;
    FIELD(float, offsetY) = 0;
    FIELD(bool, lookAtTarget) = false;
};

// ---- Looks and sounds

struct Vfx {
    RECORD(Vfx)
    std::vector<Ref<GameObject>> vfxPrefabs{};
    bool followCasterPosition = false;
    bool ignoreCasterPositionOnYAxis = false;
    FIELD(bool, ignoreCasterDirection) = false;
    FIELD(CoordinateOrigin, coordinateOrigin, NameOf<CoordinateOrigin>{}) = CoordinateOrigin::CasterPosition;
    FIELD(Vector2, offset);
    Ref<GameObject> vfxPrefab{};  // the one that is played, chosen as the frame is made

    Ref<GameObject> RandomPrefab() const;  // none of an empty list
};

struct VfxFollowBone {
    RECORD(VfxFollowBone)
    FIELD(std::string, prefabPath);
    Ref<GameObject> prefab{};  // of that path
    FIELD(float, timeToLiveInSeconds) = 0;
    FIELD(std::vector<std::string>, boneNames);
};

struct Sfx {
    std::string path{};
    float speed = 1;
};

struct SfxRandomly {
    RECORD(SfxRandomly)
    FIELD(std::vector<std::string>, paths);
    FIELD(bool, syncWithTimeScale) = false;
    float speed = 1;  // the skill's time scale, if it is to follow that
    FIELD(std::string, extras);

    Sfx RandomSfx() const;
};

struct PlayAnimation {
    RECORD(PlayAnimation)
    FIELD(std::string, animationName);
};

struct SkillMaterial {
    Ref<engine::Material> material{};
    std::string objectName{};  // a path below the caster's object
    float endFrame = 0;        // authored frames after this one
};

// ---- Bodies

struct DisableCollider {
    float endFrame = 0;  // after this frame
};

struct SpawnMonster {
    RECORD(SpawnMonster)
    FIELD(std::string, spawnMonsterId);
    FIELD(int, spawnMonsterCount) = 0;
    FIELD(float, interval) = 0;
    FIELD(float, spawnXAxisAmplitude) = 0;
    FIELD(int, spawnXAxisDensity) = 1;
    FIELD(float, spawnYAxisAmplitude) = 0;
    FIELD(int, spawnYAxisDensity) = 1;
    FIELD(Vector2, offsetPosition);
    FIELD(CoordinateOrigin, coordinateOrigin, NameOf<CoordinateOrigin>{}) = CoordinateOrigin::CasterPosition;
    FIELD(float, padding) = 2;
    FIELD(bool, spawnDrawGizmos) = false;  // not read
    FIELD(OnSpawnMovementType, onSpawnMovementType) = OnSpawnMovementType::Idle;
    FIELD(float, onSpawnJumpDurationReachMaxHeight) = 0;
    FIELD(float, onSpawnJumpDurationLandGround) = 0;
    FIELD(float, onSpawnJumpHeight) = 0;
    FIELD(std::string, minionVfxPrefabPath);
    Ref<GameObject> minionVfxPrefab{};  // of that path
    FIELD(float, spawnDelay) = 0;
    FIELD(float, suicideAfterSeconds) = 9999;
};

struct Suicide {
    RECORD(Suicide)
    FIELD(float, deathDuration) = 0;
};

}
