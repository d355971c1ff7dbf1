#pragma once

// The order in which a fight is drawn, the hindmost first: light on the ground, the fallen, loot that lies, what warns,
// a raid's foes, the player's helpers (by their material), all other fighters, effects, loot that flies. The steps are
// added to the drawOrder that art has given a part (docs/art.md).
namespace battle::draw_order {

inline constexpr int stepOfFallen = -6;
inline constexpr int stepOfLyingLoot = -10;
inline constexpr int ofRaidFoes = -2;

}
