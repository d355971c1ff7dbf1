#pragma once
#include "engine/scene/scene.h"
#include "game/app/battle_random.h"
#include "game/battle/terms/battle_mode.h"
#include "game/battle/world/entity.h"

namespace config {
class EntityAbilities;
}

namespace battle {

enum class Direction : int;
struct CollisionSphere;

// The toolbox of the battle: its draws and clock, the names of its sides, ranges, jumps and effects.
struct BattleUtils : app::BattleRandom {
    static constexpr const char* ALLIANCE_GROUP = "a";
    static constexpr const char* ENEMY_GROUP = "e";
    static constexpr const char* PROJECTILE = "p";
    static constexpr const char* MAIN_CHARACTER_TAG = "m";
    static constexpr const char* BOSS_TAG = "b";
    static constexpr const char* MINIBOSS_TAG_1 = "mb_1";
    static constexpr const char* MINIBOSS_TAG_2 = "mb_2";
    static constexpr const char* MINIBOSS_TAG_3 = "mb_3";
    static constexpr const char* MINIBOSS_TAG_4 = "mb_4";

    // Seconds and steps since the battle began; the input system counts them.
    static inline float time = 0;
    static inline int frame = 0;
    static int GetCurrentFrame() { return frame; }
    static void BeginBattle();  // no time has passed, nothing was drawn, no effect was spawned

    // Entities, ranges and facing. Depth is ignored, ranges are squared, and who is missing is in no range.
    static bool IsValidEntity(const Ref<Entity>& entity) { return entity && !entity->DeletingState; }
    static bool IsHelper(const Ref<Entity>& entity);  // he fights beside the player's hero
    template <class T>
    static bool IsValidEntity(const Ref<Entity>& entity) {
        return IsValidEntity(entity) && entity->HasComponent<T>();
    }
    static float SquareDistance(const Vector3& a, const Vector3& b);
    static bool IsInRange(const Vector3& a, const Vector3& b, float squareRange);
    static bool IsInRange(const Ref<Entity>& entity, const Ref<Entity>& target, float squareRange);
    static bool IsInRange(int sourceId, int targetId, float squareRange);
    static bool IsInRangeX(const Ref<Entity>& entity, const Ref<Entity>& target, float squareRange);
    static bool IsInRangeX(int sourceId, int targetId, float squareRange);
    static Ref<Entity> GetTarget(const Ref<Entity>& self, const EntityBag& bag, float squareRange);  // the first
    static bool IsTargetInFrontOf(const Ref<Entity>& source, const Ref<Entity>& target);
    static bool IsTargetInRange(const Ref<Entity>& self, const Ref<Entity>& target, Vector2 posOffset,
                                Vector2 hitBoxSize, bool checkTargetInFrontOf);
    static Direction GetDirectionToTarget(const Ref<Entity>& self, const Ref<Entity>& target);
    static bool IsTheFrontOfIsMapBoundary(const Ref<Entity>& entity, const Ref<Entity>& camera);
    static bool IsAvailableInputMove(const Ref<Entity>& entity);

    // Places.
    static bool IsOnAir(float positionY) { return positionY > 2; }
    static Vector3 ClampPositionToGround(const Vector3& position);
    static Vector3 SpherePosition(const Vector3& centerPoint, const CollisionSphere& sphere, const Vector3& rotate);
    static Vector3 SpherePosition(const Ref<GameObject>& object, const CollisionSphere& sphere);

    // Jumps.
    static Vector3 GetPositionAtTime(const Vector3& startPos, const Vector3& velocityStart, float gravity, float time);
    static float GetJumpVelocityVertical(float gravity, float durationReachMaxHeight);
    static float GetJumpGravity(float maxHeight, float durationReachMaxHeight);
    static float GetVelocityHorizontal(float distance, float time) { return distance / time; }
    static float GetJumpTotalDistance(float distanceUntilFall, float durationReachMaxHeight, float durationLandGround);
    static float CalculateJumpDistanceFromStartUntilFall(float totalDistance, float durationReachMaxHeight,
                                                         float durationLandGround);

    // Objects and effects.
    static Ref<GameObject> Spawn(std::string_view path);
    static Ref<GameObject> Spawn(const Ref<GameObject>& asset, const Ref<GameObject>& parent = {});
    // Answers with an empty object at once; the effect hangs itself below it when it has loaded. An effect that arrives
    // after that object was destroyed is dropped, and one that is played too often is left out: neither calls back.
    static Ref<GameObject> SpawnEffect(const std::string& path, const Vector3& position,
                                       Callback<bool, Ref<GameObject>> callback = {});
    static void Recycle(const Ref<GameObject>& object);  // into the effect pool, if it is from there
    static Ref<GameObject> InstantiateBattlePetView(const Ref<GameObject>& parent);

    // Souls that fly from a place to a fighter; 0 asks for two to four.
    static void DropSoulToMainCharacter(const Vector3& dropPosition, int souls);
    static void DropSoul2ToMainCharacter(const Vector3& dropPosition, int souls);
    static void DropSoul(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target, int souls);
    static void DropSoul2(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target, int souls);

    // Modes and potions.
    static bool IsUsePvPPreset(BattleMode mode) { return mode == BattleMode::Arena; }
    static int GetMaxHpPotionQuantity();                             // for one run of this dungeon; below 1: no limit
    static int GetHpPotionQuantity();                                // the hero's, up to that
    static void TestModifyStat(config::EntityAbilities& abilities);  // the overrides of the tuning
};

}
