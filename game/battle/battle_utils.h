#pragma once
#include "engine/scene/scene.h"
#include "game/app/battle_random.h"
#include "game/battle/terms/battle_mode.h"
#include "game/battle/world/entity.h"

namespace battle {

// The toolbox of the battle: its draws and clock, the names of its sides, jumps and potions.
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
    static void BeginBattle();  // no time has passed, nothing was drawn
    static bool IsPaused();     // by the player

    // Entities.
    static bool IsValidEntity(const Ref<Entity>& entity) { return entity && !entity->DeletingState; }
    static bool IsHelper(const Ref<Entity>& entity);  // one who fights beside the player's hero
    template <class T>
    static bool IsValidEntity(const Ref<Entity>& entity) {
        return IsValidEntity(entity) && entity->HasComponent<T>();
    }
    static float SquareDistance(const Vector3& a, const Vector3& b);  // without depth

    // Places.
    static bool IsOnAir(float positionY) { return positionY > 2; }
    static Vector3 ClampPositionToGround(const Vector3& position);

    // Jumps.
    static Vector3 GetPositionAtTime(const Vector3& startPos, const Vector3& velocityStart, float gravity, float time);
    static float GetJumpVelocityVertical(float gravity, float durationReachMaxHeight);
    static float GetJumpGravity(float maxHeight, float durationReachMaxHeight);
    static float GetVelocityHorizontal(float distance, float time) { return distance / time; }
    static float GetJumpTotalDistance(float distanceUntilFall, float durationReachMaxHeight, float durationLandGround);
    static float CalculateJumpDistanceFromStartUntilFall(float totalDistance, float durationReachMaxHeight,
                                                         float durationLandGround);

    // Objects.
    static Ref<GameObject> Spawn(std::string_view path);
    static Ref<GameObject> Spawn(const Ref<GameObject>& asset, const Ref<GameObject>& parent = {});
    static Ref<GameObject> InstantiateBattlePetView(const Ref<GameObject>& parent);

    // Modes and potions.
    static bool IsUsePvPPreset(BattleMode mode) { return mode == BattleMode::Arena; }
    static int GetMaxHpPotionQuantity();  // for one run of this dungeon; below 1: no limit
    static int GetHpPotionQuantity();     // the hero's, up to that
};

}
