/*
 * Stores the end time when UpdateTime asks for it, then rewrites the remaining time from that
 * stored value on each frame.
 */
#include "game/live/timed_popup.h"
#include "engine/ui/touch.h"
#include "game/app/localization.h"
#include "game/app/remaining_time.h"
#include "game/app/time_utils.h"

namespace live {

static constexpr int farAway = 1000;  // days

void TimedPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &TimedPopup::Hide);
}

void TimedPopup::UpdateTime() {
    endTime = EndTime();
    ShowTime();
}

void TimedPopup::ShowTime() {
    // An end 1000 days away already counts as endless; 999 days still count down.
    const bool isEndless = (endTime - app::TimeUtils::CurrentTime()).Days() >= farAway;
    lb_time->text =
        isEndless ? app::LocalizationText::GetString("EVENT_ENDLESS") : app::RemainingTime(endTime, TimeTexts());
}

}
