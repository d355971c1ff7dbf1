#pragma once

namespace ui_services {

// A fight's tune leaves its end to the fanfare or to the fall, within so many seconds (0: as usual). Who lingers over
// the result then hears a calm one.
void RestAfterFight(float fade = 0);

// In seconds. So long a tap beside the buttons doesn't end what tells the result, for it may be a late blow.
constexpr float readingTime = 1.5f;

}
