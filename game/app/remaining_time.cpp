/*
 * Picks one of three texts by the time left; an end equal to the current time already counts as
 * over.
 */
#include "game/app/remaining_time.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"

namespace app {

std::string RemainingTime(Date end, const std::string& keys) {
    const TimeSpan left = end - TimeUtils::CurrentTime();
    if (left <= TimeSpan()) return LocalizationText::GetString(keys + "_END");
    // Below one whole day the text takes three values, from a day on four.
    if (left.Days() < 1) return LocalizationText::Format(keys + "_SHORT", left.Hours(), left.Minutes(), left.Seconds());
    return LocalizationText::Format(keys + "_LONG", left.Days(), left.Hours(), left.Minutes(), left.Seconds());
}

}
