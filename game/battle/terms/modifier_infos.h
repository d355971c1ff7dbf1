#pragma once
#include "engine/core/math.h"
#include "game/battle/terms/modifier_type.h"

// The records of those modifiers that aren't made of a buff (game/battle/skills/core/buffs.h). Times are seconds.

namespace battle {
using namespace engine;

// Where the projectile that brought a modifier touched, and how it flew.
struct ProjectileContact {
    Vector3 position = {};
    Vector3 velocity = {};
};

struct DefaultStunInfo {
    static constexpr ModifierType modifier = ModifierType::Stun;
    float successRate = 1;
    float duration = 0;
    bool playVfx = false;
    float animTransitionTime = 0;  // from flinching to reeling; 0: it never reels
};

struct DefaultShackleInfo {
    static constexpr ModifierType modifier = ModifierType::Shackle;
    float successRate = 1;
    float duration = 0;
    bool playVfx = false;
    std::string vfxPath = {};  // empty: the usual shackles
    float respite = 0;
};

struct DefaultDashInfo {
    float distance = 0;
    float duration = 0;
};

struct DefaultKnockBackInfo {
    static constexpr ModifierType modifier = ModifierType::Knockback;
    float successRate = 1;
    DefaultDashInfo dashInfo = {};
    float knockbackLevel = 0;
    bool shouldInterruptTargetSkill = false;
    bool shouldKnockbackTowardProjectile = false;
    bool shouldUseCasterPositionForKnockbackDirection = false;
    bool alwaysKnockbackAccordingToCasterFacingDirection = false;
};

struct DefaultKnockdownInfo {
    static constexpr ModifierType modifier = ModifierType::Knockdown;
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

struct InstantDeathModifierInfo {
    static constexpr ModifierType modifier = ModifierType::InstantDeath;
    float successRate = 1;
    float hpPercentThreshold = 0;
    bool playVfx = true;
};

struct DefaultPrayInfo {
    float duration = 0;
    float attackBonus = 0;   // flat
    float defenseBonus = 0;  // flat
};

struct DefaultActiveSkillCooldownModifierInfo {
    float ratio = 1;
    float duration = 0;
};

}
