#pragma once

namespace ui_services {

// Lets the fight's tune make way for the fanfare of a victory or the sound of a fall, within so many seconds (0: as
// usual). A player who lingers over the result then hears a calm tune.
void RestAfterFight(float fade = 0);

// For so many seconds a late blow doesn't end what tells the result.
constexpr float readingTime = 1.5f;

// Whether the touch may be one: within that time, by a key or in the lower corners, where the fight's buttons were.
bool MayBeLateBlow(float secondsShown);

}
