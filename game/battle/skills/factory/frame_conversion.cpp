#include "game/battle/skills/factory/frame_conversion.h"
#include "engine/core/guard.h"
#include "engine/core/random.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/preload_pool.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/modifiers/buff_factory.h"
#include "game/battle/status/character_status.h"
#include "game/config/hero_config.h"

namespace battle {
namespace {

using authored::ActionType;
using Pool = Ref<PreloadPool>;

float ToSeconds(int frames) { return float(frames) / authoredFramesPerSecond; }

// ---- Effects by path

Ref<GameObject> PrefabUnlessEmpty(const Pool& pool, const std::string& path) {
    return path.empty() ? nullptr : pool->GetPrefabByPath(path);
}

Ref<GameObject> PrefabOrNone(const Pool& pool, const std::string& path, bool logFailure = false) {
    if (path.empty()) return {};
    auto prefab = pool->FindPrefabByPath(path);
    if (!prefab && logFailure) LogError("The effect '{}' was not loaded", path);
    return prefab;
}

// ---- Damage

bool ComesInWaves(ActionType type) {
    return type == ActionType::CastFallingProjectile || type == ActionType::CastRangerProjectileCrossingMap ||
           type == ActionType::CastRangerProjectileTowardTarget2;
}

bool IsMelee(ActionType type) {
    return type == ActionType::CastMeleeProjectile || type == ActionType::CastMeleeSphereProjectile;
}

Damage SharedDamageOf(const ActionFrameConfig& action) {
    Damage damage{action};
    damage.projectileType = ProjectileType(action.actionType);
    damage.hitboxParams = action.hitboxConfig;
    damage.hitboxModifiers = action.hitboxModifiersConfig;
    damage.trajectoryParams = CreateProjectileTrajectoryParams(action.trajectoryConfigs);
    return damage;
}

MeleeDamage MeleeDamageOf(const ActionFrameConfig& action, const Pool& pool) {
    MeleeDamage melee{SharedDamageOf(action)};
    melee.SetSpawnPosition(action.meleeRelativePositionToCharacter);
    melee.meleeNotificationVfxPrefab = PrefabUnlessEmpty(pool, action.meleeNotificationVfxPrefabPath);
    melee.meleeImpactVfxPrefab = PrefabOrNone(pool, action.meleeImpactVfxPrefabPath, true);
    return melee;
}

RangerDamage RangerDamageOf(const ActionFrameConfig& action, const Pool& pool) {
    const RangerProjectileConfig& shot = *action.rangerProjectileConfig;
    RangerDamage ranger{SharedDamageOf(action), shot};
    ranger.SetSpawnPosition(shot.rangerProjectileSpawnPositionRelativeToCharacter);
    ranger.rangerProjectilePrefab = pool->GetPrefabByPath(shot.rangerProjectilePrefabPath);
    ranger.rangerProjectileDestroyVfxPrefab = PrefabOrNone(pool, shot.rangerProjectileDestroyVfxPrefabPath);
    ranger.rangerProjectileImpactVfxPrefab = PrefabOrNone(pool, shot.rangerProjectileImpactVfxPrefabPath);
    if (action.actionType != ActionType::CastBoomerangProjectile)
        ranger.vfxPrefab = PrefabOrNone(pool, shot.vfxPrefabPath);
    return ranger;
}

// ---- Other entries

MoveTowardDirection MoveTowardTargetOf(const EventFrameConfig& efc) {
    return {
        .speed = {efc.moveTowardDirectionSpeed, efc.moveTowardDirectionSpeed2, efc.moveTowardDirectionSpeed3},
        .duration = {efc.moveTowardDirectionDuration, efc.moveTowardDirectionDuration2,
                     efc.moveTowardDirectionDuration3},
        .distance = {efc.moveTowardDirectionDistance, efc.moveTowardDirectionDistance2,
                     efc.moveTowardDirectionDistance3},
        .moveUntilReachTarget = efc.moveTowardDirectionReachTargetPosition,
        .moveUntilReachBySpeed = efc.moveTowardDirectionReachBySpeed,
        .ignoreTargetY = efc.moveTowardDirectionReachTargetPositionIgnoreY,
        .animationName = efc.moveTowardDirectionPlayAnimationName,
        .skipAnimationName = efc.moveTowardDirectionSkipAnimationName,
    };
}

SkillMaterial MaterialOf(const EventFrameConfig& efc) {
    return {Assets::Load<engine::Material>(efc.materialPath), efc.objectName, efc.materialEndFrame};
}

Ref<CameraFx> CameraEffectOf(const EventFrameConfig& efc) {
    auto fx = DeepCopy(efc.cameraFxConfig);
    if (fx->type == CameraFxType::SlowMotion) {
        auto& slow = fx->As<CameraSlowMotion>();
        slow.duration = ToSeconds(slow.endFrame);
    }
    return fx;
}

}

bool IsMainCharacterAlive() {
    auto hero = DungeonService::MainCharacter();
    return BattleUtils::IsValidEntity<HealthComponent>(hero) && hero->GetComponent<HealthComponent>()->IsAlive() &&
           !hero->GetComponent<CharacterStatusComponent>()->Is(Status::Death);
}

ProjectileTrajectoryParams CreateProjectileTrajectoryParams(const std::vector<ProjectileTrajectoryConfig>& configs) {
    if (configs.empty()) return {};
    auto& chosen = configs[std::size_t(gameRandom.Range(0, int(configs.size())))];
    return {chosen.type, DeepCopy(chosen.config)};
}

Ref<EventFrame> DefaultSkillFactory::CreateDamageFrame(const EventFrameConfig& efc, float scaleTime, int waveOrder,
                                                       float waveInterval) {
    const ActionFrameConfig& action = *efc.actionFrameConfig;
    if (unsigned(action.actionType) > unsigned(ActionType::CastMeleeSphereProjectile))
        Raise(ErrorKind::NotSupported,
              "Cannot create DAMAGE frame for action of type " + ToText(ProjectileType(action.actionType)));
    float time = ToSeconds(efc.Frame(scaleTime));
    if (IsMelee(action.actionType))
        return EventFrame::OfDamageWithMeleeProjectile(time, MeleeDamageOf(action, setup.preloadPool));
    if (ComesInWaves(action.actionType) && waveOrder >= 2) time += float(waveOrder - 1) * waveInterval;
    return EventFrame::OfDamageWithRangerProjectile(time, RangerDamageOf(action, setup.preloadPool));
}

Ref<EventFrame> DefaultSkillFactory::CreateSpawnMonsterFrame(const EventFrameConfig& efc, float frame) {
    SpawnMonster spawn = *efc.spawnMonsterConfig;
    spawn.minionVfxPrefab = PrefabUnlessEmpty(setup.preloadPool, spawn.minionVfxPrefabPath);
    return EventFrame::OfSpawnMonster(frame, std::move(spawn));
}

FrameConverter::FrameConverter(const SkillFactorySetup& setup, SkillFactory& factory, const std::string& skillId,
                               const items::SkillConfigId& ownId, const SkillConfig& skillConfig, float timeScale)
    : setup(setup),
      factory(factory),
      skillId(skillId),
      ownId(ownId),
      skillConfig(skillConfig),
      timeScale(timeScale == 0 ? 1 : timeScale) {}

void FrameConverter::AddFramesTo(Skill& skill) const {
    for (auto& efc : skillConfig.eventFrameConfigs) {
        int authoredFrame = setup.frameAdjustment ? setup.frameAdjustment->Adjust(*efc) : efc->frame;
        float time = ToSeconds(ScaledFrame(authoredFrame, timeScale));
        if (efc->eventType == EventType::Damage) AddDamageFrames(*efc, skill);
        else if (auto frame = Convert(*efc, time)) skill.AddEventFrame(frame);
    }
}

void FrameConverter::AddDamageFrames(const EventFrameConfig& efc, Skill& skill) const {
    if (!ComesInWaves(efc.actionFrameConfig->actionType))
        return skill.AddEventFrame(factory.CreateDamageFrame(efc, timeScale, 0, 0));
    const RangerProjectileConfig& shot = *efc.actionFrameConfig->rangerProjectileConfig;
    for (int wave = 1; wave <= shot.waveCount; ++wave)
        skill.AddEventFrame(factory.CreateDamageFrame(efc, timeScale, wave, shot.waveInterval));
}

Ref<EventFrame> FrameConverter::Convert(const EventFrameConfig& efc, float time) const {
    using Frame = EventFrame;
    switch (efc.eventType) {
        case EventType::Vfx: return Frame::OfVfx(time, VfxOf(efc));
        case EventType::Sfx: return Frame::OfSfx(time, {efc.sfxPath, timeScale});
        case EventType::SpawnMonster:
            return IsMainCharacterAlive() ? factory.CreateSpawnMonsterFrame(efc, time) : nullptr;
        case EventType::Move: return WithWorld(Frame::OfMove(time, MoveOf(efc)));
        case EventType::Jump: return Frame::OfJump(time, JumpOf(efc));
        case EventType::MoveTowardTarget: return Frame::OfMoveTowardTarget(time, MoveTowardTargetOf(efc));
        case EventType::Teleport: return Frame::OfTeleport(time, TeleportOf(efc));
        case EventType::DisableCollider:
            return Frame::OfDisableCollider(time, {ToSeconds(efc.disableColliderEndFrame)});
        case EventType::CameraFx: return Frame::OfCameraFx(time, CameraEffectOf(efc));
        case EventType::Buff: return Frame::OfBuff(time, BuffForFrame(*efc.buffObject));
        case EventType::CornerJump: return WithWorld(Frame::OfCornerJump(time, InTime(*efc.cornerJumpObject)));
        case EventType::MoveUsingSpeed: return Frame::OfMoveUsingSpeed(time, *efc.moveUsingSpeedObject);
        case EventType::FlyUpward: return Frame::OfFlyUpward(time, *efc.flyUpwardConfig);
        case EventType::Drag: return WithWorld(Frame::OfDrag(time, *efc.dragConfig));
        case EventType::VfxFollowBone: return Frame::OfVfxFollowBone(time, WithEffect(*efc.vfxFollowBoneConfig));
        case EventType::SfxRandomly: return Frame::OfSfxRandomly(time, InTime(*efc.sfxRandomlyConfig));
        case EventType::ForceStopMove: return WithWorld(Frame::OfForceStopMove(time, *efc.forceStopMoveConfig));
        case EventType::PlayAnimation: return Frame::OfPlayAnimation(time, *efc.playAnimationConfig);
        case EventType::Suicide: return Frame::OfSuicide(time, efc.suicideConfig);
        case EventType::Material: return Frame::OfMaterial(time, MaterialOf(efc));
        default: LogError("Cannot add event frame of type '{}'", ToText(efc.eventType)); return {};
    }
}

Ref<EventFrame> FrameConverter::WithWorld(Ref<EventFrame> frame) const {
    frame->entityWorld = setup.entityWorld;
    return frame;
}

Vfx FrameConverter::VfxOf(const EventFrameConfig& efc) const {
    Vfx vfx = efc.vfxConfig;
    for (auto& path : efc.VfxPrefabPaths()) vfx.vfxPrefabs.push_back(setup.preloadPool->GetPrefabByPath(path));
    vfx.followCasterPosition = efc.vfxFollowCasterPosition;
    vfx.ignoreCasterPositionOnYAxis = efc.vfxIgnoreCasterPositionOnYAxis;
    return vfx;
}

VfxFollowBone FrameConverter::WithEffect(VfxFollowBone vfx) const {
    vfx.prefab = setup.preloadPool->GetPrefabByPath(vfx.prefabPath);
    return vfx;
}

SfxRandomly FrameConverter::InTime(SfxRandomly sfx) const {
    if (sfx.syncWithTimeScale) sfx.speed = timeScale;
    return sfx;
}

CornerJump FrameConverter::InTime(CornerJump jump) const {
    for (CornerJumpElement& band : jump.jumpByDistance) {
        band.durationReachMaxHeight /= timeScale;
        band.durationLandGround /= timeScale;
    }
    return jump;
}

Move FrameConverter::MoveOf(const EventFrameConfig& efc) const {
    Move move = efc.moveConfig;
    move.distance = efc.moveDistance;
    move.endFrame = ToSeconds(efc.MoveEndFrame(timeScale));
    move.blendTime = efc.MoveBlendTime(timeScale);
    move.adjustCollider = efc.moveAdjustCollider;
    move.moveColliderCenter = efc.moveColliderCenter;
    move.moveColliderSize = efc.moveColliderSize;
    move.extras = efc.moveExtras;
    move.isFromUserInput = DefaultSkillFactory::IsHeroDashSkill(skillConfig);
    move.moveBackward = efc.moveBackward;
    move.moveTowardTarget = efc.moveTowardTarget;
    move.endsAtFoe = efc.moveEndsAtFoe;
    return move;
}

Jump FrameConverter::JumpOf(const EventFrameConfig& efc) const {
    Jump jump{
        .count = efc.jumpCount,
        .height = efc.jumpHeight,
        .durationReachMaxHeight = efc.jumpDurationReachMaxHeight,
        .distance = efc.jumpDistance,
        .durationLandGround = efc.jumpDurationLandGround,
        .disableOnGround = efc.jumpDisableOnGround,
        .floatingDuration = efc.floatingDuration,
        .jumpBackward = efc.jumpBackward,
    };
    Guard(
        LogLevel::Error, [&] { return "second jump of " + skillId; }, [&] { ApplySignatureJump(jump); });
    return jump;
}

void FrameConverter::ApplySignatureJump(Jump& jump) const {
    auto* signature = setup.heroConfig->signatureSkillStats.Find(skillId);
    if (!signature || (*signature)->name != "Jump") return;
    jump.isFromSignatureSkill = true;
    if (setup.hero->JumpOrder() < 1 || skillConfig.extras.empty()) return;
    auto& second = skillConfig.Extras<DoubleJumpInfo>();
    jump.height = second.jumpHeight;
    jump.durationReachMaxHeight = second.jumpDurationReachMaxHeight;
    jump.durationLandGround = second.jumpDurationLandGround;
    jump.distance = second.jumpDistance;
}

Teleport FrameConverter::TeleportOf(const EventFrameConfig& efc) const {
    Teleport teleport = efc.teleportConfig;
    teleport.mode = efc.teleportMode;
    teleport.notificationFrame = ToSeconds(efc.teleportNotificationFrame);
    teleport.notificationPrefab = PrefabOrNone(setup.preloadPool, efc.teleportNotificationPrefabPath, true);
    teleport.relativePosition = efc.teleportDestinationRelativePosition;
    teleport.frameToTrackTargetPosition = ToSeconds(efc.teleportFrameToTrackTargetPosition);
    teleport.padding = efc.teleportDestinationPadding;
    teleport.isIgnoreTargetY = efc.isIgnoreTargetY;
    return teleport;
}

}
