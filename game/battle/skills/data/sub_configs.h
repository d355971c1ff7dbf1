#pragma once
#include "game/battle/skills/core/damage_records.h"
#include "game/battle/skills/data/authored_terms.h"

// Records that frames and modifiers of a skill keep as JSON texts. Those that a running skill keeps too are in
// skills/core: buffs.h, camera_fx.h, damage_records.h, frame_records.h.
namespace battle {

// ---- Movement

// The extras of a hero's jump skill: what his second jump does otherwise.
struct DoubleJumpInfo {
    RECORD(DoubleJumpInfo)
    FIELD(float, jumpHeight) = 1;
    FIELD(float, jumpDurationReachMaxHeight) = 1;
    FIELD(float, jumpDurationLandGround) = 1;
    FIELD(float, jumpDistance) = 1;
    FIELD(std::string, animation);
};

// ---- Effects and sounds

struct PlayVfxConfig : Object {
    RECORD(PlayVfxConfig)
    FIELD(std::string, prefabPath);
    FIELD(Vector2, offset);
    FIELD(bool, playOnGround) = false;
};
struct SoundFxConfig : Object {
    RECORD(SoundFxConfig)
    FIELD(std::string, audioClipPath);
};
struct SoundFxRandomlyConfig : Object {
    RECORD(SoundFxRandomlyConfig)
    FIELD(std::vector<std::string>, audioClipPaths);
};

// On an effect's template: of several effects for one frame, a skill may take the one nearest to the length it needs.
class VfxLength : public Component {
    RECORD(VfxLength, Component)
    FIELD(float, length) = 0;
};

// The effect for one look of a weapon; lists of these stand in the extras of hero skills.
struct WeaponVfxInfo {
    RECORD(WeaponVfxInfo)
    FIELD(int, visualId) = 0;
    FIELD(std::string, vfxPrefabPath);
};
using WeaponVfxInfo2 = WeaponVfxInfo;

// ---- Hit boxes and shots

struct JumpTrajectoryConfig : ITrajectoryConfig {
    RECORD(JumpTrajectoryConfig, ITrajectoryConfig)
    static constexpr ProjectileTrajectoryType kind = ProjectileTrajectoryType::Jump;
    FIELD(float, jumpHeight) = 1;
    FIELD(float, jumpDurationReachMaxHeight) = 1;
    FIELD(float, jumpDurationLandGround) = 1;
    FIELD(float, floatingDuration) = 0;
    FIELD(float, jumpDistance) = 1;
    FIELD(float, targetOffsetX) = 0;
};
struct CannonTrajectoryConfig : ITrajectoryConfig {
    RECORD(CannonTrajectoryConfig, ITrajectoryConfig)
    static constexpr ProjectileTrajectoryType kind = ProjectileTrajectoryType::Cannon;
    FIELD(float, initialSpeed) = 0;
    FIELD(Vector2, direction);
    FIELD(float, gravity) = 0;
};
struct BallTrajectoryConfig : CannonTrajectoryConfig {
    RECORD(BallTrajectoryConfig, CannonTrajectoryConfig)
    static constexpr ProjectileTrajectoryType kind = ProjectileTrajectoryType::Ball;
    FIELD(Vector2, velocityDecayConstant);
    FIELD(float, delayGroundCollision) = 0.1f;
};
// Reads a trajectory's settings; none for a type without any.
Ref<ITrajectoryConfig> DeserializeTrajectoryConfig(ProjectileTrajectoryType type, std::string_view configString);

struct ProjectileTrajectoryConfig {
    RECORD(ProjectileTrajectoryConfig)
    FIELD(ProjectileTrajectoryType, type) = ProjectileTrajectoryType::Default;
    FIELD(std::string, configString);  // the settings of that kind of trajectory
    Ref<ITrajectoryConfig> config;     // shared by all casts: each frame takes a copy
};

struct RangerProjectileConfig : Object, ShotValues {
    RECORD(RangerProjectileConfig, ShotValues)
    FIELD(std::string, rangerProjectilePrefabPath);
    FIELD(std::string, rangerProjectileDestroyVfxPrefabPath);
    FIELD(std::string, rangerProjectileImpactVfxPrefabPath);
    FIELD(std::string, vfxPrefabPath);
    FIELD(Vector2, rangerProjectileSpawnPositionRelativeToCharacter);
    FIELD(int, waveCount) = 0;
    FIELD(float, waveInterval) = 0;
    FIELD(bool, rangerProjectileDrawGizmos) = false;  // not read
};

// ---- Summons, and what a trigger sets off

struct CastSkillConfig : Object {
    RECORD(CastSkillConfig)
    FIELD(int, skillOrder) = 0;  // among the caster's active skills
};
struct CastProjectileConfig : Object {
    RECORD(CastProjectileConfig)
    FIELD(int, projectileOrder) = 0;
    FIELD(float, delay) = 0;
    FIELD(CoordinateOrigin, anchor) = CoordinateOrigin::ProjectilePostion;
};
struct CastSpawnMonsterConfig : Object {
    RECORD(CastSpawnMonsterConfig)
    FIELD(int, spawnerOrder) = 0;
    FIELD(CoordinateOrigin, anchor) = CoordinateOrigin::ProjectilePostion;
};
struct AdjustTimeFrameConfig : Object {
    RECORD(AdjustTimeFrameConfig)
    FIELD(ModifyValueMode, mode) = ModifyValueMode::Set;
    FIELD(float, frame) = 0;
};

// ---- Passives of weapons. The equipment tables overwrite these numbers in each hero's copy.

struct WeaponPassiveSkillConfig : Object {
    RECORD(WeaponPassiveSkillConfig)
    FIELD(float, successRate) = 1;
    FIELD(float, rawPower) = 0;
    FIELD(float, hpPercent) = 0;
    FIELD(float, hpThreshold) = 0;
    FIELD(float, scalePower) = 0;
    FIELD(float, duration) = 0;
    FIELD(float, scalePower2) = 0;
    FIELD(float, duration2) = 0;
    FIELD(float, cooldown) = 0;
    FIELD(int, stack) = 1;
};
struct HpDropAttackBuffConfig : WeaponPassiveSkillConfig {
    RECORD(HpDropAttackBuffConfig, WeaponPassiveSkillConfig)
    FIELD(std::optional<std::string>, bones);  // joined by commas
    FIELD(std::string, activationSfxPath);
    FIELD(std::string, deactivationSfxPath);
    std::vector<std::string> Bones() const;  // without a text: none, and an error line
};
struct BeHitBlastWaveConfig : WeaponPassiveSkillConfig {
    RECORD(BeHitBlastWaveConfig, WeaponPassiveSkillConfig)
    FIELD(int, knockbackLevel) = 0;
    FIELD(float, knockbackDashDistance) = 0;
    FIELD(float, knockbackDashDuration) = 0;
    FIELD(Vector2, size);
    FIELD(Vector2, offset);
    FIELD(std::string, sfxPath);
    FIELD(bool, drawGizmos) = false;
};
struct HpDropUsePotionConfig : WeaponPassiveSkillConfig {
    RECORD(HpDropUsePotionConfig, WeaponPassiveSkillConfig)
};
struct ComboDamageFrameShockwaveConfig : WeaponPassiveSkillConfig {
    RECORD(ComboDamageFrameShockwaveConfig, WeaponPassiveSkillConfig)
    FIELD(std::string, sfxPath);
};

}
