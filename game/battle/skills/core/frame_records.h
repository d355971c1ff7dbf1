#pragma once
#include "engine/scene/scene.h"
#include "engine/scene/tween.h"
#include "game/battle/skills/core/skill_terms.h"

namespace engine {
class Material;
}

// The values of the event frames that neither damage nor buff. Times are seconds; offsets are for a caster facing left.
namespace battle {

// ---- Movement

struct Move {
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
    std::optional<Curve> curve{};
    float maxSpeed = 0;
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
    std::string animationName{};
    bool changeFacingDirection = false;
    float acceleration = 0;
    float startSpeed = 0;
    float maxSpeed = 0;
    float distance = 0;
    float delayMove = 0;
};

struct FlyUpward {
    float duration = 0;
};

struct CornerJumpElement {
    float distanceThreshold = 0;
    float height = 0;
    float durationReachMaxHeight = 0;
    float durationLandGround = 0;
};

struct CornerJump {
    std::vector<CornerJumpElement> jumpByDistance{};  // nearest band first
    std::string skillNumber{};                        // the order of the skill that follows the landing
};

struct Drag {
    float duration = 0;
    float radius = 0;
    Vector2 dragPositionOffset{};
};

struct ForceStopMove {
    float durationInSeconds = 0;
};

struct Teleport {
    TeleportMode mode = TeleportMode::RelativePosition;
    TeleportSide side = TeleportSide::Random;
    float notificationFrame = 0;  // since the cast
    Ref<GameObject> notificationPrefab{};
    Vector2 relativePosition{};            // x: ahead
    float frameToTrackTargetPosition = 0;  // since the cast
    float padding = 0;
    bool isIgnoreTargetY = false;
    float minDistanceToTarget = 0;
    float maxDistanceToTarget = 0;
    float offsetY = 0;
    bool lookAtTarget = false;
};

// ---- Looks and sounds

struct Vfx {
    std::vector<Ref<GameObject>> vfxPrefabs{};
    bool followCasterPosition = false;
    bool ignoreCasterPositionOnYAxis = false;
    bool ignoreCasterDirection = false;
    CoordinateOrigin coordinateOrigin = CoordinateOrigin::CasterPosition;
    Vector2 offset{};
    Ref<GameObject> vfxPrefab{};  // the one that is played, chosen as the frame is made

    Ref<GameObject> RandomPrefab() const;  // none of an empty list
};

struct VfxFollowBone {
    Ref<GameObject> prefab{};
    float timeToLiveInSeconds = 0;
    std::vector<std::string> boneNames{};
};

struct Sfx {
    std::string path{};
    float speed = 1;
};

struct SfxRandomly {
    std::vector<std::string> paths{};
    float speed = 1;
    std::string extras{};

    Sfx RandomSfx() const;
};

struct PlayAnimation {
    std::string animationName{};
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
    std::string monsterId{};
    int monsterCount = 1;
    float interval = 0;
    float xAxisAmplitude = 0;
    int xAxisDensity = 1;
    float yAxisAmplitude = 0;
    int yAxisDensity = 1;
    Vector2 offsetPosition{};
    CoordinateOrigin coordinateOrigin = CoordinateOrigin::CasterPosition;
    float padding = 0;
    OnSpawnMovementType onSpawnMovementType = OnSpawnMovementType::Idle;
    float onSpawnJumpDurationReachMaxHeight = 0;
    float onSpawnJumpDurationLandGround = 0;
    float onSpawnJumpHeight = 0;
    Ref<GameObject> minionVfxPrefab{};
    float spawnDelay = 0;
    float suicideAfterSeconds = 0;
};

struct Suicide {
    float deathDuration = 0;
};

}
