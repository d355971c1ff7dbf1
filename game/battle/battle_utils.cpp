/*
 * Shared helpers for battle code: resetting the battle's counters, telling entities apart, the
 * arithmetic of jumps, copying templates into objects and counting potions. The jump functions fit
 * together: gravity follows from the height and the time to the top, the starting speed from that
 * gravity, and the position at a given moment from both. The terrain and potion helpers read the
 * current dungeon through its services, so they need a dungeon that is set up.
 */
#include "game/battle/battle_utils.h"
#include "game/app/game_static_data.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"

namespace battle {

void BattleUtils::BeginBattle() {
    time = 0;
    // The per-step seed is computed from this counter, so a replay has to start from zero as well.
    frame = 0;
    count = 0;
}

bool BattleUtils::IsPaused() {
    auto& session = app::Session();
    // Without a session nothing counts as paused.
    return session && session->isPaused;
}

bool BattleUtils::IsHelper(const Ref<Entity>& entity) {
    return entity && entity->Group() == ALLIANCE_GROUP && entity->Tag() != MAIN_CHARACTER_TAG;
}

float BattleUtils::SquareDistance(const Vector3& a, const Vector3& b) {
    float dx = a.x - b.x;
    float dy = a.y - b.y;
    // Left squared to spare the root, so compare it with a squared range: offsets of 3 and 4 give
    // 25.
    return dx * dx + dy * dy;
}

Vector3 BattleUtils::ClampPositionToGround(const Vector3& position) {
    return DungeonService::ConfigCache()->GetDungeonTerrainCollider()->ClampPositionToGround(position);
}

Vector3 BattleUtils::GetPositionAtTime(const Vector3& startPos, const Vector3& velocityStart, float gravity,
                                       float time) {
    // Gravity is negative here, as GetJumpGravity returns it. The depth of startPos is not carried
    // over.
    return {startPos.x + velocityStart.x * time, startPos.y + velocityStart.y * time + 0.5f * gravity * time * time};
}

float BattleUtils::GetJumpVelocityVertical(float gravity, float durationReachMaxHeight) {
    // The speed that gravity uses up exactly at the top: -32 over 0.5 seconds needs 16.
    return -gravity * durationReachMaxHeight;
}

float BattleUtils::GetJumpGravity(float maxHeight, float durationReachMaxHeight) {
    // Solved from the height reached when the speed is zero. A height of 4 in 0.5 seconds gives -8
    // / 0.25 = -32. The duration must not be zero.
    return -2 * maxHeight / (durationReachMaxHeight * durationReachMaxHeight);
}

float BattleUtils::GetJumpTotalDistance(float distanceUntilFall, float durationReachMaxHeight,
                                        float durationLandGround) {
    if (durationReachMaxHeight == 0 && durationLandGround == 0) return 1e9f;
    // Horizontal speed is constant, so the distance grows with time: 3 covered in 0.3 seconds of
    // rising, plus 0.2 of falling, makes 5.
    return distanceUntilFall / durationReachMaxHeight * (durationReachMaxHeight + durationLandGround);
}

float BattleUtils::CalculateJumpDistanceFromStartUntilFall(float totalDistance, float durationReachMaxHeight,
                                                           float durationLandGround) {
    // The inverse of GetJumpTotalDistance: of 5 in all, 0.3 seconds up and 0.2 down leave 3 for
    // the rise.
    return totalDistance * durationReachMaxHeight / (durationReachMaxHeight + durationLandGround);
}

static Ref<GameObject> LoadTemplate(std::string_view path) {
    auto asset = Assets::Load<GameObject>(path);
    // Raising here names the path that failed, and callers of Spawn by path need no check for
    // null.
    if (!asset) Raise(ErrorKind::NullArgument, fmt::format("There is no template '{}'", path));
    return asset;
}

Ref<GameObject> BattleUtils::Spawn(std::string_view path) { return Spawn(LoadTemplate(path)); }

Ref<GameObject> BattleUtils::Spawn(const Ref<GameObject>& asset, const Ref<GameObject>& parent) {
    return Copy(asset, parent);
}

Ref<GameObject> BattleUtils::InstantiateBattlePetView(const Ref<GameObject>& parent) {
    auto view = Spawn("GUIPrefabs/Dungeon/BattlePetView");
    parent->AddChild(view);
    return view;
}

int BattleUtils::GetMaxHpPotionQuantity() { return RunningMode()->CurrentlyEnterDungeonInfo()->maxPotion; }

int BattleUtils::GetHpPotionQuantity() {
    int owned =
        RunningMode()->MainCharacterData()->inventoryData->GetQuantityOfBoostItem(items::BoostItemType::HpPotion);
    int maxPotion = GetMaxHpPotionQuantity();
    // A limit below 1 means none: owning 7 gives 5 under a limit of 5, but 7 under a limit of 0.
    return maxPotion >= 1 ? std::min(owned, maxPotion) : owned;
}

}
