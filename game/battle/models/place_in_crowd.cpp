/*
 * Spreads the members of a crowd by moving their picture aside, not their position. Enabled
 * components register in one shared list of plain pointers, so each must leave it in OnDisable. On
 * enabling, a member takes a row; each frame Crush sums the pushes of its row, and OnFrame eases
 * the shift towards the result.
 */
#include "game/battle/models/place_in_crowd.h"
#include "engine/core/time.h"
#include "game/battle/hud/hud_pool.h"

namespace battle {

static Registered<PlaceInCrowd> registered;
static std::vector<PlaceInCrowd*> crowd;

static const Vector3 rows[] = {{0, 0.04f, 0.01f}, {0.25f, 0.2f, 0.02f}, {-0.25f, 0.36f, 0.03f}};

void PlaceInCrowd::OnEnable() {
    std::array<int, std::size(rows)> standing{};
    for (auto* other : crowd) ++standing[other->row];
    // Ties go to the first row in the list: counts of 2, 1 and 1 give row 1.
    row = std::size_t(std::ranges::min_element(standing) - standing.begin());
    shift = 0;
    motion = Get<SmoothMotion>();
    crowd.push_back(this);
}

void PlaceInCrowd::OnDisable() { std::erase(crowd, this); }

// How far the neighbours in his row push him: whoever came first stands to the left.
float PlaceInCrowd::Crush() const {
    constexpr float room = 1.1f;
    float push = 0;
    bool isBehind = false;
    for (auto* other : crowd) {
        if (other == this) isBehind = true;
        if (other == this || other->row != row) continue;
        const float apart = Shown() - other->Shown(), lacking = room - std::abs(apart);
        // Each of a pair yields half: 0.5 apart lacks 0.6, so each is pushed 0.3.
        if (lacking > 0) push += std::copysign(lacking / 2, apart != 0 ? apart : isBehind ? -1.0f : 1.0f);
    }
    return push;
}

void PlaceInCrowd::OnFrame() {
    constexpr float farthest = 0.5f, lag = 0.25f;  // a blow must still seem to hit him
    if (!motion || HUDUtils::IsPaused()) return;
    // Home lies a tenth nearer to the middle, so the shift fades once nobody pushes.
    const float wanted = std::clamp(shift + Crush(), -farthest, farthest), home = wanted * 0.9f;
    shift += (home - shift) * std::min(Time::Delta() / lag, 1.0f);
    motion->aside = rows[row] + Vector3{shift, 0, 0};
}

}
