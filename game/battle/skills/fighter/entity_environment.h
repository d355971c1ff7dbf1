/*
 * Declares how the skills of one fighter reach the battle around them: the characters nearby, the
 * bounds of the map, camera, sound, scene objects and the attack input. The collaborators are
 * handed in through the constructor and kept as references. Beside them the environment keeps
 * state of its own for sounds, slow motion and camera tracking, so a call may depend on the calls
 * before it. Summoning has its own small class, which holds a spawner and reports through a
 * callback.
 */
#pragma once
#include "game/battle/skills/core/environment.h"
#include "game/ui_services/sound_manager.h"

namespace battle {

// Declared without their headers because this file names them only behind references and in
// signatures; code that uses their members must include them itself.
class CameraComponent;
struct CameraSlowMotion;
class CharacterInput;
class EffectPool;
class Entity;
class EntityWorld;
class GameObjectSpawner;

// The battle as the skills of one fighter see it. Its searches leave out fighters who can't be hit.
class EntityEnvironment : public Environment {
public:
    EntityEnvironment(Ref<EntityWorld> entityWorld, Ref<EffectPool> effectPool, Ref<CharacterInput> userInput,
                      bool areEffectsFaint = false,
                      ui_services::SoundGroup soundGroup = ui_services::SoundGroup::SKILL);

    Characters FindNearbyCharacters(const Ref<Character>& subject, Vector3 relativePosition, float distance,
                                    FindingFilters filter) override;
    Characters FindCharactersWithIn(const Ref<Character>& subject, Vector3 center, Vector2 size,
                                    FindingFilters filter) override;

    float MostLeftOfMap() override;
    float MostRightOfMap() override;
    float CeilOfMap() override;
    float GroundOfMap(float positionOnXAxis) override;

    void PlayCameraFx(const Ref<Character>& caster, const Ref<EventFrame>& ef) override;
    void PlaySfx(const Ref<EventFrame>& ef) override;
    void PlayLoop(const std::string& path) override;
    void FadeoutSfx(const std::string& path, float seconds) override;

    Ref<GameObject> ObtainSceneObject(const Ref<GameObject>& asset) override;
    Ref<GameObject> ObtainSceneObject(const std::string& path) override;
    Ref<GameObject> ObtainSceneObject(const std::string& path, const Ref<GameObject>& asset) override;
    void RecycleVfx(const Ref<GameObject>& vfx) override;

    ViewPortBoundary ViewPortBoundaryInWorldPosition() override;
    void StopCameraFromTrackingTargets() override;
    void StartCameraToTrackPosition(Vector2 position) override;
    void StartCameraToTrackEntity(int entityId) override;
    void CinematicControl(const Ref<CinematicCameraControl>& control) override;
    void StopCameraFromTrackingOnYAxis() override;
    void StartCameraToTrackingOnYAxis() override;

    bool IsHoldingAttack() override;

private:
    // The area is passed as a test on a position, so a search of another shape needs only another
    // test. A FunctionRef doesn't own what it calls, so isInside must not be kept after the
    // search.
    Characters Find(const Character& subject, FindingFilters filter, FunctionRef<bool(Vector3)> isInside) const;
    Ref<CameraComponent> Camera() const;
    void PlaySlowMotion(const CameraSlowMotion& slowMotion) const;
    void Play(const std::string& path, ui_services::SfxManner manner);

    Ref<EntityWorld> entityWorld;
    Ref<EffectPool> effectPool;
    Ref<CharacterInput> userInput;
    Ref<GameObject> Lent(const Ref<GameObject>& effect) const;

    bool areEffectsFaint;
    ui_services::SoundGroup soundGroup;
    std::unordered_map<std::string, int> begun;  // the number of the last sound of each path
    // Camera() is const and so can't fill this field; it has to be set by the constructor or a
    // non-const method.
    Ref<Entity> camera;
    // Has no default, so the constructor must set it. PlaySlowMotion is const and can't change it.
    float original;  // the time scale to which a slow motion returns
    Ref<GameObject> cameraTarget;
    // Empty means that nothing was stored, which a plain float couldn't tell from a stored 0.
    std::optional<float> targetInfluenceV;  // what the camera had when it last stopped tracking
};

// Summons through the dungeon.
class DefaultMonsterSpawner : public MonsterSpawner {
public:
    explicit DefaultMonsterSpawner(Ref<GameObjectSpawner> spawner);
    // Returns nothing, so a caller who needs the outcome has to take it from the callback.
    void Spawn(const std::string& id, float x, float y, OnSpawnSuccess onSpawnSuccess) override;

private:
    Ref<GameObjectSpawner> spawner;
};

}
