#pragma once
#include "engine/core/math.h"

// The numbers from which modifiers are made. A hit carries them to the damage system, which rolls their success rate.
// Times are seconds; a bonus is a share of the stat (0.2 adds a fifth, a negative one weakens); a damage scale
// multiplies the caster's attack damage.

namespace battle {
using namespace engine;

class Projectile;
enum class DamageType : int;
enum class DevourDirectionMode : int;

struct DefaultStunInfo {
    float successRate = 1;
    float duration = 0;
    bool playVfx = false;
    float animTransitionTime = 0;  // from flinching to reeling; 0: it never reels
};

struct DefaultShackleInfo {
    float successRate = 1;
    float duration = 0;
    bool playVfx = false;
    std::string vfxPath = {};  // empty: the usual shackles
    float respite = 0;
};

struct DefaultShockInfo {
    float successRate = 1;
    float duration = 0;
    float movementSpeedBonus = 0;
    float additionalDamageAmplifier = 0;
};

struct DefaulSilentInfo {
    float successRate = 1;
    float duration = 0;
    bool playVfx = false;
};

struct DefaultScreamInfo {
    float duration = 0;
    float successRate = 1;
    float movementSpeedBonus = 0;
    float attackBonus = 0;
    float damageMultiplier = 0;
};

struct DefaultDashInfo {
    float distance = 0;
    float duration = 0;
};

struct DefaultKnockBackInfo {
    float successRate = 1;
    DefaultDashInfo dashInfo = {};
    float knockbackLevel = 0;
    bool shouldInterruptTargetSkill = false;
    bool shouldKnockbackTowardProjectile = false;
    bool shouldUseCasterPositionForKnockbackDirection = false;
    bool alwaysKnockbackAccordingToCasterFacingDirection = false;
};

struct DefaultKnockdownInfo {
    float successRate = 1;
    float level = 0;
    float height = 0;
    float durationReachMaxHeight = 0;
    float durationLandGround = 0;
    float distance = 0;
    float duration = 0;
    bool shouldUseCasterPositionForKnockdownDirection = false;
    bool shouldUseCasterFacingDirectionForKnockdownDirection = false;
    bool shouldUserProjectileVelocityForKnockdownDirection = false;
    float floatingDuration = 0;
    bool shouldPerformBouncing = false;
};

struct DefaultFreezeInfo {
    float duration = 0;
    float successRate = 1;
    bool playMaterialVfx = false;
    bool playLockVfx = false;
    float respite = 0;
};

struct DefaultFrostInfo {
    float duration = 0;
    float freezeDuration = 0;
    float successRate = 1;
    float movementSpeedBonus = 0;
    int freezeStack = 0;
};

ENUM(BubbleDirectionMode, Default = 0, UseCasterPosition, UseProjectilePostion, UseCasterDirection,
     UseProjectileVelocity)

struct DefaultBubbleInfo {
    float successRate = 1;
    float duration = 0;
    float damageInterval = 0;
    float damageScale = 0;
    bool shouldPlayVfx = false;
    std::string fxPath = {};
    DamageType damageType = {};
    Vector2 floatSpeed = {};  // x: minus the speed of the drift; y: the upward acceleration
    BubbleDirectionMode directionMode = {};
};

// Each pair is added to that kind of movement: x while it leads away from the devourer, y while toward him.
struct DefaultDevourInfo {
    float duration = 0;
    Vector2 runValue = {};
    Vector2 dashValue = {};
    Vector2 jumpValue = {};
    DevourDirectionMode directionMode = {};
};

struct DefaultBurnInfo {
    float successRate = 1;
    float duration = 0;
    float interval = 0;
    float damageScale = 0;
    bool playVfx = false;
};

struct DefaultColdBurnInfo {
    float successRate = 1;
    float duration = 0;
    float movementSpeedBonus = 0;
    float burnInterval = 0;
    float burnDamageScale = 0;
    bool shouldPlayVfx = false;
};

struct DefaultCursedInfo {
    float duration = 0;
    float successRate = 1;
    float movementSpeedBonus = 0;
    float attackBonus = 0;
    bool playVfx = false;
};

struct DefaultBleedInfo {
    float successRate = 1;
    float duration = 0;
    float interval = 0;
    float damageScale = 0;
    DamageType damageType = {};
};

struct DefaultPosionInfo {
    float successRate = 1;
    float duration = 0;
    float movementSpeedBonus = 0;
    float damageInterval = 0;
    float damageScale = 0;
    bool shouldPlayVfx = false;
    std::string fxPath = {};  // empty: the usual fumes
    DamageType damageType = {};
};

struct DefaultBloodBondInfo {
    float successRate = 1;
    float duration = 0;
    float damageScale = 0;  // of the victim's current health
    float interval = 0;
    bool isLifeCycleDependOnParentSkill = false;
    std::vector<Vector3> path = {};  // of the line; empty: it starts at the caster's body
    Ref<Projectile> casterProjectile = {};
    std::vector<std::string> jointNames = {};  // where on the victim the line may end
    DamageType damageType = {};
};

struct InstantDeathModifierInfo {
    float successRate = 1;
    float hpPercentThreshold = 0;
    bool playVfx = true;
};

struct DefaultPrayInfo {
    float duration = 0;
    float attackBonus = 0;   // flat
    float defenseBonus = 0;  // flat
};

struct DefaultAttackInfo {
    float successRate = 1;
    float duration = 0;
    float bonus = 0;
    bool shouldPlayVfx = false;
};

struct DefaultDefInfo {
    float successRate = 1;
    float duration = 0;
    float bonus = 0;
};

struct DefaultHpInfo {
    float successRate = 1;
    float duration = 0;
    float interval = 0;
    float percent = 0;  // of the maximum health, each time
};

struct DefaultMovementSpeedInfo {
    float successRate = 1;
    float duration = 0;
    float bonus = 0;
    bool shouldPlayVfx = false;
    bool isLifeCycleDependOnParentSkill = false;
};

struct DefaultDamageReductionInfo {
    float successRate = 1;
    float duration = 0;
    float bonus = 0;
    float rawBonus = 0;
    bool playVfx = false;
};

struct DefaultActiveSkillCooldownModifierInfo {
    float ratio = 1;
    float duration = 0;
};

}
