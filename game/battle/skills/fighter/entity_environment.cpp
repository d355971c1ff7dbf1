/*
 * Connects skills with the battle around them: it finds characters, measures the map, plays
 * sounds, lends effects, steers the camera and slows time. Both searches run through one loop over
 * the active entities with a shared filter. Sounds are remembered by path in `begun`, since their
 * numbers arrive through a callback and a fade-out may come first. Camera effects become controls
 * queued on the camera component, while tracking edits its controller's list of targets. Slow
 * motion changes the game's time scale and starts a routine that puts back the scale noted at
 * construction. A small spawner passes monster requests on to the object spawner.
 */
#include "game/battle/skills/fighter/entity_environment.h"
#include "engine/core/guard.h"
#include "engine/render/camera.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/game_object_spawner.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/event_frame.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"

namespace battle {
namespace {

using Control = Ref<AbsCameraControlData>;

// CinematicMove holds its stop for this long, whereas Zoom takes the time from its settings.
constexpr float cinematicMoveHoldSeconds = 2;

// The subject belongs to its own group, so ExcludeAllies drops it too, even without ExcludeMe.
bool IsExcluded(const Entity& entity, const Character& subject, FindingFilters filter) {
    bool isAlly = entity.Group() == subject.Group();
    if (filter.Has(isAlly ? FindingFilter::ExcludeAllies : FindingFilter::ExcludeEnemies)) return true;
    if (filter.Has(FindingFilter::ExcludeMe) && entity.Id == subject.Id()) return true;
    auto health = entity.GetComponent<HealthComponent>();
    if (filter.Has(FindingFilter::ExcludeDead) && !health->IsAlive()) return true;
    // Applies whatever the filter says: an entity that can't be beaten is never found.
    return !health->IsBeatable();
}

// The values go in by position, so their order must match the fields of ShakeCameraData.
Control Shake(const CameraShake& shake) {
    ShakeCameraData data{shake.cameraFxStrength,   shake.cameraFxDuration,    shake.cameraFxVibrato,
                         shake.cameraFxSmoothness, shake.cameraFxRandomness,  shake.cameraFxUseRandomInitialAngel,
                         shake.cameraFxRotation,   ShakeCameraConfigId::Skill};
    return Make<ShakeCameraControl>(shake.cameraAccessLevel, data);
}

// The caster's position is read once, so the stop is a fixed point and doesn't follow him if he
// moves on.
CinematicTargetData StopBeside(const Character& caster, Vector2 offset) {
    return CinematicTargetData(Vector2(caster.Position()) + offset);
}

Control RideTo(const CinematicTargetData& stop, float endDuration) {
    return Make<CinematicCameraControl>(CameraAccessLevel::Skill, std::vector{stop}, endDuration, CameraEase::EaseOut);
}

Control Zoom(const Character& caster, const CameraZoomToTarget& zoom) {
    // Raised before a control exists, so an unsupported target leaves the camera as it was.
    if (zoom.targetType != CameraZoomToTargetType::Caster)
        Raise(ErrorKind::NotSupported, "Cannot handle target type of " + ToText(zoom.targetType));
    auto stop = StopBeside(caster, zoom.followTargetFacingDirection ? caster.Mirrored(zoom.offset) : zoom.offset);
    stop.EaseInDuration = zoom.easingDuration;
    stop.HoldDuration = zoom.holdingDuration;
    stop.Zoom = zoom.zoomLevel;
    stop.EaseType = CameraEase::EaseOut;
    return RideTo(stop, zoom.endDuration);
}

Control CinematicMove(const Character& caster, const CameraCinematicMoveToRelativePosition& move) {
    // The x offset turns with the caster: at a facing of -1, an offset of 3 becomes -3. The y
    // offset is the same either way.
    auto stop = StopBeside(caster, {move.relativePos.x * caster.FacingDirection(), move.relativePos.y});
    stop.EaseInDuration = move.durationInSeconds;
    stop.HoldDuration = cinematicMoveHoldSeconds;
    stop.Zoom = 1;
    stop.EaseType = move.easeType;
    return RideTo(stop, 0);
}

void ScaleGameTime(float scale) { app::SignalManager::Get<ui_services::ScaleGameTimeSignal>()->Dispatch(scale); }

// Unless the time scale was set anew meanwhile, as it is for the last blow.
Routine RestoreTimeScale(float delay, float scale) {
    // PlaySlowMotion dispatches its own scale before it starts this routine, so that change is
    // meant to be in the count already. If the count is 7 here and 8 after the wait, someone else
    // has set the scale and it is left alone.
    const int begun = ui_services::GameTimeScale::TimesSet();
    co_yield Seconds{delay};
    if (ui_services::GameTimeScale::TimesSet() == begun) ScaleGameTime(scale);
}

// Raises on an empty list, so callers run it inside Guard. The reference points into the list and
// mustn't be kept once targets are added or cleared.
BattleCamera::Target& FirstTarget(const CameraComponent& camera) {
    auto& targets = camera.Controller()->targets;
    if (targets.empty()) Raise(ErrorKind::Index, "the camera has no target");
    return targets.front();
}

}

// The camera entity is looked up once, so it has to exist by now. The time scale is taken without
// slow motion, because a slowed one would otherwise be restored as the normal pace after every
// blow.
EntityEnvironment::EntityEnvironment(Ref<EntityWorld> entityWorld, Ref<EffectPool> effectPool,
                                     Ref<CharacterInput> userInput, bool areEffectsFaint,
                                     ui_services::SoundGroup soundGroup)
    : entityWorld(std::move(entityWorld)),
      effectPool(std::move(effectPool)),
      userInput(std::move(userInput)),
      areEffectsFaint(areEffectsFaint),
      soundGroup(soundGroup),
      camera(DungeonService::CameraEntity()),
      original(ui_services::GameTimeScale::WithoutSlowMotion()) {}

// ---- Searches

Characters EntityEnvironment::FindNearbyCharacters(const Ref<Character>& subject, Vector3 relativePosition,
                                                   float distance, FindingFilters filter) {
    // The offset is added as it stands, without regard to the subject's facing; a caller who wants
    // it in front must mirror it first.
    Vector3 center = subject->Position() + relativePosition;
    return Find(*subject, filter, [&](Vector3 at) { return Distance(center, at) <= distance; });
}

Characters EntityEnvironment::FindCharactersWithIn(const Ref<Character>& subject, Vector3 center, Vector2 size,
                                                   FindingFilters filter) {
    // The size is the full width and height, so it is halved around the center: at x 10 and width
    // 4, positions from 8 to 12 are inside, borders included. Depth is ignored, and only a
    // character's position counts, not its extent.
    return Find(*subject, filter, [&](Vector3 at) {
        return std::abs(center.x - at.x) <= size.x / 2 && std::abs(center.y - at.y) <= size.y / 2;
    });
}

// Slots may be empty, and entities without a SkillComponent are passed over. Results come in the
// order of the entity list, not by distance.
Characters EntityEnvironment::Find(const Character& subject, FindingFilters filter,
                                   FunctionRef<bool(Vector3)> isInside) const {
    Characters found;
    for (const auto& entity : entityWorld->entityManager->ActiveEntities) {
        auto skills = entity ? entity->GetComponent<SkillComponent>() : nullptr;
        if (!skills || IsExcluded(*entity, subject, filter)) continue;
        if (isInside(skills->character->Position())) found.push_back(skills->character);
    }
    return found;
}

// ---- The map

float EntityEnvironment::MostLeftOfMap() { return Camera()->GetBoundaries().left.position; }
// Both side edges are the camera's boundaries, while the ceiling comes from the terrain collider.
float EntityEnvironment::MostRightOfMap() { return Camera()->GetBoundaries().right.position; }

float EntityEnvironment::CeilOfMap() {
    return DungeonService::ConfigCache()->GetDungeonTerrainCollider()->top->Position().y;
}

// Only x matters to the caller; the point starts at height 0 and the clamped height is the answer.
float EntityEnvironment::GroundOfMap(float positionOnXAxis) {
    return BattleUtils::ClampPositionToGround({positionOnXAxis, 0, 0}).y;
}

// ---- Sounds and effects

void EntityEnvironment::PlaySfx(const Ref<EventFrame>& ef) { Play(ef->sfx->path, {.speed = ef->sfx->speed}); }
// The loop lasts until FadeoutSfx is called with the same path, or until another loop of that path
// takes its place.
void EntityEnvironment::PlayLoop(const std::string& path) { Play(path, {.loop = true}); }

void EntityEnvironment::Play(const std::string& path, ui_services::SfxManner manner) {
    const auto& sounds = app::Service::Get<ui_services::SoundManager>();
    if (!sounds) return;
    // The entry is made before the sound is requested, with 0 for no number yet, so that its
    // absence later means a fade-out came in between. Say a loop is requested and faded out at
    // once: the entry is gone, and when number 5 arrives it is stopped. An existing entry keeps
    // its number until the new one is known.
    begun.try_emplace(path, 0);
    auto note = [this, path, loops = manner.loop](int number) {
        if (number == 0) return;  // it isn't played, so an earlier one stays the last
        const auto& sounds = app::Service::Get<ui_services::SoundManager>();
        const auto sound = begun.find(path);
        if (sound == begun.end()) return sounds->StopSfx(number);  // it had ended before it was fetched
        if (loops) sounds->StopSfx(sound->second);  // or an earlier one that was fetched late would never end
        // Only the latest number of a path is kept. Earlier sounds that don't loop are left to run
        // to their end.
        sound->second = number;
    };
    sounds->PlayGameSfx(soundGroup, path, manner, {this, note});
}

void EntityEnvironment::FadeoutSfx(const std::string& path, float seconds) {
    const auto& sounds = app::Service::Get<ui_services::SoundManager>();
    const auto sound = begun.find(path);
    if (!sounds || sound == begun.end()) return;
    sounds->StopSfx(sound->second, seconds);
    // Erased even if the number is still 0, since the missing entry is what tells the callback to
    // stop a late sound.
    begun.erase(sound);
}

// Every way of obtaining an effect passes through here, so that a helper's effects are made faint
// on each loan.
Ref<GameObject> EntityEnvironment::Lent(const Ref<GameObject>& effect) const {
    if (areEffectsFaint) ShowFaint(effect);
    return effect;
}

Ref<GameObject> EntityEnvironment::ObtainSceneObject(const Ref<GameObject>& asset) {
    return Lent(effectPool->Obtain(asset));
}
Ref<GameObject> EntityEnvironment::ObtainSceneObject(const std::string& path) { return Lent(effectPool->Obtain(path)); }

Ref<GameObject> EntityEnvironment::ObtainSceneObject(const std::string& path, const Ref<GameObject>& asset) {
    return Lent(effectPool->Obtain(path, asset));
}

void EntityEnvironment::RecycleVfx(const Ref<GameObject>& vfx) {
    // The pool takes back the item component, not the object, so an effect without one is logged
    // and left where it is.
    if (auto item = vfx->Get<EffectGameObjectItem>()) effectPool->Return(item);
    else LogError("Vfx name '{}' does not have component 'EffectGameObjectItem'. Cannot be return to pool", vfx->name);
}

// ---- The camera

Ref<CameraComponent> EntityEnvironment::Camera() const { return camera->GetComponent<CameraComponent>(); }

void EntityEnvironment::PlayCameraFx(const Ref<Character>& caster, const Ref<EventFrame>& ef) {
    const CameraFx& fx = *ef->cameraFx;
    switch (fx.type) {
        case CameraFxType::Shake: return Camera()->AddControl(Shake(fx.As<CameraShake>()));
        // The one effect that adds no control to the camera: it works on the time scale of the
        // whole game.
        case CameraFxType::SlowMotion: return PlaySlowMotion(fx.As<CameraSlowMotion>());
        case CameraFxType::ZoomToTarget: return Camera()->AddControl(Zoom(*caster, fx.As<CameraZoomToTarget>()));
        case CameraFxType::CinematicMoveToRelativePosition:
            return Camera()->AddControl(CinematicMove(*caster, fx.As<CameraCinematicMoveToRelativePosition>()));
    }
    Raise(ErrorKind::NotSupported, "Cannot play camera fx of " + ToText(fx.type));
}

void EntityEnvironment::PlaySlowMotion(const CameraSlowMotion& slowMotion) const {
    if (areEffectsFaint) return;         // blows of helpers don't hold the picture
    if (Time::scale < original) return;  // a greater moment keeps its pace, and one blow's is enough for many
    ScaleGameTime(slowMotion.timeScale);
    // The duration is shortened to match the slowed pace. For 0.5 seconds at a scale of 0.2 the
    // delay is 0.1, which takes the full 0.5 on the clock when counted in slowed time.
    const float delay = slowMotion.duration * slowMotion.timeScale;
    tasks.Start(RestoreTimeScale(delay, original));  // also in a pause, whose popups need the usual time
}

ViewPortBoundary EntityEnvironment::ViewPortBoundaryInWorldPosition() {
    auto view = Camera()->camera;
    // The distance from the camera to the plane at z 0: a camera at z -10 gives 10. The corners
    // are projected onto that plane, since a perspective view shows more the deeper it looks.
    float depth = -view->gameObject->Position().z;
    Vector3 topRight = view->ViewportToWorld({1, 1, depth});
    Vector3 bottomLeft = view->ViewportToWorld({0, 0, depth});
    return {.minX = bottomLeft.x, .maxX = topRight.x, .maxY = topRight.y, .minY = bottomLeft.y};
}

// With the list empty, the two functions for the y axis have no first target to work on until
// tracking starts again.
void EntityEnvironment::StopCameraFromTrackingTargets() { Camera()->Controller()->targets.clear(); }

void EntityEnvironment::StartCameraToTrackPosition(Vector2 position) {
    // One object serves all calls, so a new position also moves a target that an earlier call
    // added.
    if (!cameraTarget) cameraTarget = GameObject::New("cameraTarget");
    cameraTarget->SetPosition(position);
    Camera()->Controller()->targets.push_back({cameraTarget});
}

void EntityEnvironment::StartCameraToTrackEntity(int entityId) {
    auto& entities = entityWorld->entityManager->ActiveEntities;
    // The id doubles as the index into the entity list, so it is checked against the capacity
    // first. An id out of range, an empty slot or an entity without a mediator adds no target.
    auto entity = entityId >= 0 && entityId < entities.Capacity() ? entities[entityId] : nullptr;
    auto mediator = entity ? entity->GetComponent<CharacterMediatorComponent>() : nullptr;
    if (mediator) Camera()->Controller()->targets.push_back({mediator->GetGameObject()});
}

void EntityEnvironment::CinematicControl(const Ref<CinematicCameraControl>& control) { Camera()->AddControl(control); }

void EntityEnvironment::StopCameraFromTrackingOnYAxis() {
    Guard(LogLevel::Error, [&] {
        float influence = std::exchange(FirstTarget(*Camera()).influence.y, 0);
        // A second stop in a row reads the 0 that the first one wrote, and saving it would lose
        // the real influence. From 1, the first stop saves 1; the second changes nothing, and
        // tracking later resumes with 1.
        if (influence != 0) targetInfluenceV = influence;
    });
}

void EntityEnvironment::StartCameraToTrackingOnYAxis() {
    Guard(LogLevel::Error, [&] {
        float& influence = FirstTarget(*Camera()).influence.y;
        // If no influence was ever saved, the present one stays.
        influence = targetInfluenceV.value_or(influence);
    });
}

bool EntityEnvironment::IsHoldingAttack() { return userInput->IsHoldingAttack(); }

DefaultMonsterSpawner::DefaultMonsterSpawner(Ref<GameObjectSpawner> spawner) : spawner(std::move(spawner)) {
    // The member is checked because the parameter of the same name has already been moved from.
    app::NotNullReference::Check(this->spawner, "spawner");
}

void DefaultMonsterSpawner::Spawn(const std::string& id, float x, float y, OnSpawnSuccess onSpawnSuccess) {
    // Marks the monster as spawned by a skill. Nothing is returned; the caller hears of a success
    // through the callback.
    spawner->SpawnMonster(id, x, y, SpawnSource::Skill, std::move(onSpawnSuccess));
}

}
