#pragma once

namespace ui_services {

// A fight's tune leaves its end to the fanfare or to the fall, within so many seconds (0: as usual). Who lingers over
// the result then hears a calm one.
void RestAfterFight(float fade = 0);

}
