/*
 * Decides whether today still has a gift to give, by comparing day numbers with those that
 * NoteGift recorded.
 */
#include "game/records/gift_a_day.h"
#include "engine/core/lists.h"
#include "game/app/time_utils.h"

namespace live {

using app::TimeUtils;

bool GiftADay::IsGiftDue() const {
    const int now = TimeUtils::CurrentTimeInSecond();
    if (datesOfGifts.empty()) return TimeUtils::IsThroughNewDay(lastTimeClaim, now);  // older saves know only the last
    return !TimeUtils::IsThroughNewDay(now, timeGenerate) && !Holds(datesOfGifts, TimeUtils::DayNumber(now));
}

void GiftADay::NoteGift() {
    lastTimeClaim = TimeUtils::CurrentTimeInSecond();
    // Zero means not begun, so only the first gift sets the starting date.
    if (timeGenerate == 0) timeGenerate = lastTimeClaim;
    datesOfGifts.push_back(TimeUtils::DayNumber(lastTimeClaim));
}

}
