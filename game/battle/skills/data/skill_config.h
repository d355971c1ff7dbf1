/*
 * Declares the tree that authored skills are loaded into and the getters that play it back. A
 * SkillEventFrameConfig component holds the skills, a SkillConfig holds timed events and
 * modifiers, and those hold their settings as plain fields or packed texts. Loading fills the
 * fields first, then OnAfterDeserialize turns the texts into objects, so the objects may only be
 * read after that step and go stale when a text is changed later. Times are stored as authored,
 * and the getters apply the skill's scaleTime. Skills are shared between fighters, so code that
 * wants to alter one works on a copy.
 */
#pragma once
#include "engine/scene/assets.h"
#include "game/battle/skills/core/camera_fx.h"
#include "game/battle/skills/core/frame_records.h"
#include "game/battle/skills/data/sub_configs.h"
#include <forward_list>

// Skills as they are authored (docs/fighters.md). Each …String field is a JSON text that OnAfterDeserialize parses
// into the handle below it; the handle of an empty text is none unless said otherwise.
namespace battle {

// A declaration is enough here, because a buff is only held through Payload or named in Packs.
// Code that touches a buff's members needs the full type.
struct Buff;

// What a hit does besides damage, or what a trigger sets off.
class ModifierConfig : public Object {
    using Of = authored::ModifierType;
    // Members declared with FIELD belong to the record that CopyRecord copies. Plain members such
    // as cameraFxConfig do not, so after a copy they are filled again from their texts.
    RECORD(ModifierConfig)
    FIELD(authored::TriggerType, triggerType) = authored::TriggerType::OnHitTarget;
    // The modifier types listed inside a FIELD tell which modifierType the field is meant for. An
    // entry has room for the settings of every type, but only those of its own type matter to it.
    FIELD(authored::ModifierType, modifierType) = Of::Knockback;
    // Starts at 1 where the levels, distances and durations of these types mostly start at 0, so
    // an entry that leaves it out does not end up with a rate of 0.
    FIELD(float, successRate, Of::Knockback, Of::Knockdown, Of::Stun, Of::Shackle) = 1;

    FIELD(float, knockbackLevel, Of::Knockback) = 0;
    FIELD(float, knockbackDashDistance, Of::Knockback) = 0;
    FIELD(float, knockbackDashDuration, Of::Knockback) = 0;
    FIELD(bool, knockbackShouldInterruptTargetSkill, Of::Knockback) = true;
    FIELD(bool, knockbackTowardProjectile, Of::Knockback) = false;
    // Of the direction flags only the ones for the caster's position start as true, here and in
    // the knockdown group. An entry that wants another source should set this one on purpose as
    // well.
    FIELD(bool, useCasterPositionForKnockbackDirection, Of::Knockback) = true;
    FIELD(bool, alwaysKnockbackAccordingToCasterFacingDirection, Of::Knockback) = false;

    FIELD(float, knockdownLevel, Of::Knockdown) = 0;
    FIELD(float, knockdownJumpHeight, Of::Knockdown) = 0;
    FIELD(float, knockdownJumpDurationReachMaxHeight, Of::Knockdown) = 0;
    FIELD(float, knockdownJumpDurationLandGround, Of::Knockdown) = 0;
    FIELD(float, knockdownJumpDistance, Of::Knockdown) = 0;
    FIELD(float, knockdownDuration, Of::Knockdown) = 0;
    FIELD(bool, useCasterPositionForKnockdownDirection, Of::Knockdown) = true;
    FIELD(bool, useCasterFacingDirectionForKnockdownDirection, Of::Knockdown) = false;
    FIELD(bool, useProjectileVelocityForKnockdownDirection, Of::Knockdown) = false;
    FIELD(float, knockdownFloatingDuration, Of::Knockdown) = 0;
    FIELD(bool, shouldPerformBouncing, Of::Knockdown) = true;

    FIELD(float, stunDuration, Of::Stun) = 0;
    FIELD(bool, stunPlayVfx, Of::Stun) = true;
    // The one stun number that does not start at 0, so leaving it out still gives a transition of
    // 0.3.
    FIELD(float, stunAnimTransitionTime, Of::Stun) = 0.3f;
    FIELD(float, shackleDuration, Of::Shackle) = 0;
    FIELD(bool, shacklePlayVfx, Of::Shackle) = true;
    FIELD(float, respite, Of::Shackle) = 0;  // seconds after it in which nothing holds him

    FIELD(std::string, configString, Packs<Buff>{});  // of the types that bear a buff's name
    // Three camera types share this one text and the handle below it, so modifierType is still
    // needed to tell which effect is meant.
    FIELD(std::string, cameraFxConfigString, Packs<CameraFx>{}, Of::CameraFxShake, Of::CameraFxSlowMotion,
          Of::CameraFxZoomToTarget);
    Ref<CameraFx> cameraFxConfig;
    FIELD(std::string, soundFxConfigString, Packs<SoundFxConfig>{}, Of::SoundFx);
    Ref<SoundFxConfig> soundFxConfig;
    FIELD(std::string, castSkillConfigString, Packs<CastSkillConfig>{}, Of::CastSkill);
    Ref<CastSkillConfig> castSkillConfig;
    FIELD(std::string, castProjectileConfigString, Packs<CastProjectileConfig>{}, Of::CastProjectile);
    Ref<CastProjectileConfig> castProjectileConfig;
    FIELD(std::string, castSpawnMonsterConfigString, Packs<CastSpawnMonsterConfig>{}, Of::CastSpawnMonster);
    Ref<CastSpawnMonsterConfig> castSpawnMonsterConfig;
    FIELD(std::string, adjustTimeFrameConfigString, Packs<AdjustTimeFrameConfig>{}, Of::AdjustTimeFrame);
    Ref<AdjustTimeFrameConfig> adjustTimeFrameConfig;
    FIELD(std::string, playVfxConfigString, Packs<PlayVfxConfig>{}, Of::PlayVfx);
    Ref<PlayVfxConfig> playVfxConfig;
    FIELD(std::string, hpDropAttackBuffConfigString, Packs<HpDropAttackBuffConfig>{}, Of::HpDropAttackBuff);
    Ref<HpDropAttackBuffConfig> hpDropAttackBuffConfig;
    FIELD(std::string, beHitBlastWaveConfigString, Packs<BeHitBlastWaveConfig>{}, Of::CastBlastWave);
    Ref<BeHitBlastWaveConfig> beHitBlastWaveConfig;
    FIELD(std::string, hpDropUsePotionConfigString, Packs<HpDropUsePotionConfig>{}, Of::HpDropUsePotion);
    Ref<HpDropUsePotionConfig> hpDropUsePotionConfig;
    FIELD(std::string, comboDamageFrameShockwaveConfigString, Packs<ComboDamageFrameShockwaveConfig>{},
          Of::CastShockwave);
    Ref<ComboDamageFrameShockwaveConfig> comboDamageFrameShockwaveConfig;
    FIELD(std::string, soundFxRandomlyConfigString, Packs<SoundFxRandomlyConfig>{}, Of::SoundFxRandomly);
    Ref<SoundFxRandomlyConfig> soundFxRandomlyConfig;
    FIELD(std::string, weaponPassiveSkillConfigString, Packs<WeaponPassiveSkillConfig>{});  // of all other types
    Ref<WeaponPassiveSkillConfig> weaponPassiveSkillConfig;

    void OnAfterDeserialize();
    const Payload<Buff>& GetConfigObject() const;  // shared by all hits: don't change it
    // Hands out a Ref by value, so the caller holds its own handle, unlike GetConfigObject, whose
    // reference must not outlive what it refers to.
    Ref<WeaponPassiveSkillConfig> GetPassiveSkillConfig() const;

private:
    // Mutable so that the const GetConfigObject may set it. It is not a FIELD, so a copied
    // modifier does not take it over and depends on its own configString.
    mutable Payload<Buff> buffConfig;
};

// The hit box or shot of a Damage frame.
class ActionFrameConfig : public Object, public DamageValues {
    // The damage numbers come from DamageValues as a base, so they lie directly on this object and
    // not in one of the packed texts.
    RECORD(ActionFrameConfig, DamageValues)
    FIELD(std::string, rangerProjectileConfigString, Packs<RangerProjectileConfig>{});
    Ref<RangerProjectileConfig> rangerProjectileConfig;
    FIELD(std::string, hitboxConfigString, Packs<HitboxParams>{});
    // Held by value, so there is always a box to read and no none to test for, unlike the
    // projectile handle above.
    HitboxParams hitboxConfig;
    FIELD(std::string, trajectoryConfigString);
    // One text gives a whole list here, where the other texts give a single object. Loop over it
    // and allow for an empty list.
    std::vector<ProjectileTrajectoryConfig> trajectoryConfigs;
    FIELD(HitboxModifiers, hitboxModifiersConfig);

    void OnAfterDeserialize();
};

// One timed event of a skill. Frames count 30 a second.
class EventFrameConfig : public Object {
    using Of = EventType;
    RECORD(EventFrameConfig)
    FIELD(EventType, eventType) = Of::Damage;
    // The authored frame before scaling: at a scaleTime of 1, frame 15 falls half a second into
    // the skill. Use Frame(scaleTime) for the moment in play.
    FIELD(int, frame) = 0;
    // Starts as a fresh object and not as none, so a new Damage event can be filled in without
    // making one first.
    FIELD(Ref<ActionFrameConfig>, actionFrameConfig, Of::Damage) = Make<ActionFrameConfig>();

    FIELD(std::string, vfxPrefabPath, Of::Vfx);  // one or more, joined by the delimiter
    FIELD(bool, vfxFollowCasterPosition, Of::Vfx) = false;
    FIELD(bool, vfxIgnoreCasterPositionOnYAxis, Of::Vfx) = false;
    FIELD(std::string, vfxConfigString, Packs<Vfx>{}, Of::Vfx);
    // Held by value, as are moveConfig, teleportConfig and suicideConfig. These cannot be none, so
    // test eventType to learn whether they apply. The Ref and Payload members can be tested
    // themselves.
    Vfx vfxConfig;

    FIELD(std::string, sfxPath, Of::Sfx);
    FIELD(float, sfxVolume, Of::Sfx) = 0;  // not read
    FIELD(float, sfxSpeed, Of::Sfx) = 0;   // not read

    FIELD(std::string, spawnMonsterConfigString, Packs<SpawnMonster>{}, Of::SpawnMonster);
    Payload<SpawnMonster> spawnMonsterConfig;

    FIELD(float, moveDistance, Of::Move) = 0;
    // Unscaled like frame. Read both through their getters with the same scaleTime, or the start
    // and the end of the move drift apart.
    FIELD(int, moveEndFrame, Of::Move) = 0;
    FIELD(float, moveBlendTime, Of::Move) = 0;
    FIELD(bool, moveAdjustCollider, Of::Move) = false;
    FIELD(Vector2, moveColliderCenter, Of::Move);
    FIELD(Vector2, moveColliderSize, Of::Move);
    FIELD(std::string, moveExtras, Of::Move);
    FIELD(bool, moveBackward, Of::Move) = false;
    FIELD(bool, moveTowardTarget, Of::Move) = false;
    FIELD(bool, moveEndsAtFoe, Of::Move) = false;
    // The settings of a move are split: the fields above are stored directly, and this text
    // carries the rest as a Move record. Look in both places when changing how a move behaves.
    FIELD(std::string, moveConfigString, Packs<Move>{}, Of::Move);
    Move moveConfig;

    FIELD(int, jumpCount, Of::Jump) = 0;
    FIELD(float, jumpHeight, Of::Jump) = 1;
    // The jump durations have no scaled getter in this class, unlike moveBlendTime. The fields
    // give the authored numbers, whatever the skill's scaleTime is.
    FIELD(float, jumpDurationReachMaxHeight, Of::Jump) = 1;
    FIELD(float, jumpDurationLandGround, Of::Jump) = 1;
    FIELD(float, jumpDistance, Of::Jump) = 1;
    FIELD(bool, jumpDisableOnGround, Of::Jump) = false;
    FIELD(float, floatingDuration, Of::Jump) = 0;
    FIELD(bool, jumpBackward, Of::Jump) = false;

    // Three groups of speed, duration and distance follow, told apart by no suffix, 2 and 3. All
    // start at 0, so a group that is left out holds nothing but zeros.
    FIELD(float, moveTowardDirectionSpeed, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionDuration, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionDistance, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionSpeed2, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionDuration2, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionDistance2, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionSpeed3, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionDuration3, Of::MoveTowardTarget) = 0;
    FIELD(float, moveTowardDirectionDistance3, Of::MoveTowardTarget) = 0;
    FIELD(bool, moveTowardDirectionReachTargetPosition, Of::MoveTowardTarget) = false;
    FIELD(bool, moveTowardDirectionReachBySpeed, Of::MoveTowardTarget) = false;
    FIELD(bool, moveTowardDirectionReachTargetPositionIgnoreY, Of::MoveTowardTarget) = true;
    FIELD(std::string, moveTowardDirectionPlayAnimationName, Of::MoveTowardTarget);
    FIELD(std::string, moveTowardDirectionSkipAnimationName, Of::MoveTowardTarget);

    FIELD(TeleportMode, teleportMode, Of::Teleport) = {};
    // Also an authored frame, but without a getter. In this class only frame and moveEndFrame have
    // one that scales them.
    FIELD(int, teleportNotificationFrame, Of::Teleport) = 0;
    FIELD(std::string, teleportNotificationPrefabPath, Of::Teleport);
    FIELD(Vector2, teleportDestinationRelativePosition, Of::Teleport);
    FIELD(int, teleportFrameToTrackTargetPosition, Of::Teleport) = 0;
    FIELD(float, teleportDestinationPadding, Of::Teleport) = 0;
    FIELD(bool, isIgnoreTargetY, Of::Teleport) = false;
    FIELD(std::string, teleportString, Packs<Teleport>{}, Of::Teleport);
    Teleport teleportConfig;

    FIELD(int, disableColliderEndFrame, Of::DisableCollider) = 0;
    FIELD(std::string, cameraFxConfigString, Packs<CameraFx>{}, Of::CameraFx);
    Ref<CameraFx> cameraFxConfig;
    // SkillEditor works on this text and leaves buffObject alone, so the two can differ until the
    // next parse.
    FIELD(std::string, buffString, Packs<Buff>{}, Of::Buff);
    Payload<Buff> buffObject;
    FIELD(std::string, cornerJumpString, Packs<CornerJump>{}, Of::CornerJump);
    Payload<CornerJump> cornerJumpObject;
    FIELD(std::string, moveUsingSpeedString, Packs<MoveUsingSpeed>{}, Of::MoveUsingSpeed);
    Payload<MoveUsingSpeed> moveUsingSpeedObject;
    FIELD(std::string, flyUpwardString, Packs<FlyUpward>{}, Of::FlyUpward);
    Payload<FlyUpward> flyUpwardConfig;
    FIELD(std::string, dragString, Packs<Drag>{}, Of::Drag);
    Payload<Drag> dragConfig;
    FIELD(std::string, vfxFollowBoneString, Packs<VfxFollowBone>{}, Of::VfxFollowBone);
    Payload<VfxFollowBone> vfxFollowBoneConfig;
    FIELD(std::string, sfxRandomlyString, Packs<SfxRandomly>{}, Of::SfxRandomly);
    Payload<SfxRandomly> sfxRandomlyConfig;
    FIELD(std::string, forceStopMoveConfigString, Packs<ForceStopMove>{}, Of::ForceStopMove);
    Payload<ForceStopMove> forceStopMoveConfig;
    FIELD(std::string, playAnimConfigString, Packs<PlayAnimation>{}, Of::PlayAnimation);
    Payload<PlayAnimation> playAnimationConfig;
    FIELD(std::string, suicideConfigString, Packs<Suicide>{}, Of::Suicide);
    Suicide suicideConfig;

    FIELD(std::string, materialPath, Of::Material);
    FIELD(std::string, objectName, Of::Material);  // the part of the fighter that gets it
    FIELD(float, materialEndFrame, Of::Material) = 0;

    void OnAfterDeserialize();

    // An event does not know its skill, so the caller passes that skill's scaleTime. With a
    // scaleTime of 2, frame 30 becomes frame 15, which is half a second instead of one.
    int Frame(float scaleTime) const { return ScaledFrame(frame, scaleTime); }
    int MoveEndFrame(float scaleTime) const { return ScaledFrame(moveEndFrame, scaleTime); }
    float MoveBlendTime(float scaleTime) const { return ScaledSeconds(moveBlendTime, scaleTime); }

    // Splits and joins must agree on this mark, and no prefab path may contain it: "a;b" is read
    // as the two paths "a" and "b".
    static constexpr std::string_view delimiter = ";";
    static std::vector<std::string> VfxPrefabPaths(std::string_view text) { return Split(text, delimiter); }
    static std::string CreateVfxPrefabPathString(const std::vector<std::string>& paths);
    // Splits the text anew at each call and returns a list of its own, so changing that list
    // leaves vfxPrefabPath as it is.
    std::vector<std::string> VfxPrefabPaths() const { return VfxPrefabPaths(vfxPrefabPath); }
    std::string RandomVfxPrefabPath() const;  // a draw of the battle
    void ClearPrefabPaths();
};

// One skill. All copies of a fighter's template share it: to change it, take a Clone.
class SkillConfig : public Asset {
    RECORD(SkillConfig, Asset)
    FIELD(std::string, skillClassName);
    FIELD(std::string, skillStatsId);
    FIELD(std::string, animationName);
    // Above 1 the skill gets quicker, below 1 slower: a duration of 3 with a scaleTime of 1.5
    // lasts 2 seconds.
    FIELD(float, scaleTime) = 1;  // frames and durations are divided by it
    FIELD(float, duration) = 0;
    FIELD(float, channelingDuration) = 0;
    FIELD(int, runIgnoreInputWindowStartFrame) = 0;
    FIELD(int, runIgnoreInputWindowEndFrame) = 0;
    FIELD(int, animationActiveFrame) = 0;
    FIELD(int, animationRecoveryFrame) = 0;
    FIELD(int, animationLengthInFrame) = 0;
    // Has no scaled getter beside the others below, so a reader gets the authored frame.
    FIELD(int, landingFrame) = 0;  // of its first blow, where its class times that
    // Places in this list matter: SkillEditor addresses events by index and moves one past the
    // nearest event of its own type. Several events may share a type or a frame.
    FIELD(std::vector<Ref<EventFrameConfig>>, eventFrameConfigs);
    FIELD(std::vector<Ref<ModifierConfig>>, modifierConfigs);
    FIELD(std::string, extras);  // the JSON of the skill class's own settings

    void OnAfterDeserialize();
    // Fit for use at once, while DeepClone leaves the parsing to a later OnAfterDeserialize.
    Ref<SkillConfig> Clone() const;  // shares nothing, and is parsed

    // A stored 0 counts as no scaling, so the result is never 0 and can be divided by. The getters
    // below pass on the raw scaleTime instead.
    float TimeScale() const { return scaleTime == 0 ? 1 : scaleTime; }
    float Duration() const { return ScaledSeconds(duration, scaleTime); }
    float ChannelingDuration() const { return ScaledSeconds(channelingDuration, scaleTime); }
    int RunIgnoreInputWindowStartFrame() const { return ScaledFrame(runIgnoreInputWindowStartFrame, scaleTime); }
    int RunIgnoreInputWindowEndFrame() const { return ScaledFrame(runIgnoreInputWindowEndFrame, scaleTime); }
    int AnimationActiveFrame() const { return ScaledFrame(animationActiveFrame, scaleTime); }
    int AnimationRecoveryFrame() const { return ScaledFrame(animationRecoveryFrame, scaleTime); }
    int AnimationLengthInFrame() const { return ScaledFrame(animationLengthInFrame, scaleTime); }
    float SecondsToBlow(float distance) const;  // until its first blow reaches one so far ahead
    float WindUp() const;                       // seconds until it strikes or throws; 0 for a skill that never does
    bool DealsDamage() const;                   // to enemies, by its own hits

    // The vector is new, but its entries are handles. A change made through one reaches everybody
    // else who holds that event.
    std::vector<Ref<EventFrameConfig>> FindAllEventFrameConfigsOf(EventType type) const;
    std::vector<Ref<ModifierConfig>> FindAllModifierConfigOf(authored::TriggerType, authored::ModifierType) const;

    // The extras as a plain record, parsed once and kept as long as this. An empty text gives the record's defaults.
    template <class Settings>
    const Settings& Extras() const {
        // The cache is searched by type: any_cast on a pointer gives null when the entry holds
        // another record. Two record types can thus be read from the same text side by side. Once
        // a type is found the text is not looked at again, so extras must be final before the
        // first call.
        for (auto& parsed : parsedExtras)
            if (auto* settings = std::any_cast<Settings>(&parsed)) return *settings;
        // An empty text is not valid JSON, so it is kept away from the parser and gives a default
        // record.
        auto settings = extras.empty() ? Settings{} : json::To<Settings>(extras, skillStatsId);
        // The returned reference points into the list. A forward_list never moves its nodes, so
        // references given out earlier stay good when another type is added. In a vector, growth
        // would break them.
        return std::any_cast<Settings&>(parsedExtras.emplace_front(std::move(settings)));
    }

private:
    // Mutable because the const Extras fills it. Not a FIELD, so a DeepClone starts with an empty
    // cache and parses its own extras, even if they are changed right after copying.
    mutable std::forward_list<std::any> parsedExtras;
};

// The skills of a fighter or an item. A template either lists them, or names the made template that does:
//     "ActiveSkillEventFrameConfig": {"source": "@Skills/1001"}
class SkillEventFrameConfig : public Component {
    RECORD(SkillEventFrameConfig, Component)
    FIELD(std::string, name);
    FIELD(Ref<GameObject>, source);
    // Indices into this list are what SkillEditor takes as skill numbers, so they change meaning
    // when skills are swapped.
    FIELD(std::vector<Ref<SkillConfig>>, skillConfigs);  // a monster's in the order of its table, active ones first

    void OnAfterDeserialize();
    // For ids that must exist. Where an unknown id is a normal case, use SkillOrNone and test the
    // result.
    Ref<SkillConfig> FindSkillConfigBySkillStatsId(std::string_view skillStatsId) const;  // raises
    Ref<SkillConfig> SkillOrNone(std::string_view skillStatsId) const;

    std::vector<std::string> BoneNames() const;
    void VerifyBoneNames(const std::vector<std::string>& names) const;

protected:
    void OnLoaded() override;
};
// Adds no fields. Its own type is what keeps active skills apart from passive ones, both in code
// and as the key in a template.
class ActiveSkillEventFrameConfig : public SkillEventFrameConfig {
    RECORD(ActiveSkillEventFrameConfig, SkillEventFrameConfig)
};
class PassiveSkillEventFrameConfig : public SkillEventFrameConfig {
    RECORD(PassiveSkillEventFrameConfig, SkillEventFrameConfig)
};

// A copy of the fields of a skill, frame or modifier; its texts are not parsed yet.
template <class Config>
Ref<Config> DeepClone(const Config& from) {
    // Starts from a default object and overwrites only what the record describes. Members outside
    // it, such as parsed handles and caches, keep their defaults.
    auto copy = Make<Config>();
    CopyRecord(TypeOf<Config>(), copy.Raw(), &from);
    return copy;
}

}

// Tells including files not to instantiate these four themselves. One source file must instantiate
// each of them explicitly, or the program will not link.
extern template const engine::Type* engine::TypeOf<battle::ModifierConfig>();
extern template const engine::Type* engine::TypeOf<battle::EventFrameConfig>();
extern template const engine::Type* engine::TypeOf<battle::SkillConfig>();
extern template const engine::Type* engine::TypeOf<battle::SkillEventFrameConfig>();
