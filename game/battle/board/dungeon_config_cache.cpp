/*
 * Finds the height of the ground under a point, from boxes that are gathered and sorted by x once
 * some are found.
 */
#include "game/battle/board/dungeon_config_cache.h"

namespace battle {

static Registered<MapColliderBoundariesConfig> mapColliderBoundariesConfig;

const std::vector<Ref<BoxCollider>>& MapColliderBoundariesConfig::GetColliders() {
    if (colliders.empty()) {
        colliders = bottom->AllBelow<BoxCollider>();
        std::ranges::stable_sort(colliders, {}, [](const auto& box) { return box->gameObject->Position().x; });
    }
    return colliders;
}

Vector3 MapColliderBoundariesConfig::ClampPositionToGround(const Vector3& position) {
    for (const auto& box : GetColliders()) {
        if (!box) continue;
        Vector3 place = box->gameObject->Position();
        // A box at x 10 with a width of 4 covers 8 to 12. On a shared border the left one wins.
        if (std::abs(place.x - position.x) <= box->Size().x / 2)
            return {position.x, place.y + box->Center().y + box->Size().y / 2, position.z};
    }
    return position;
}

}
