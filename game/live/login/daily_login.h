#pragma once
#include "game/doors/popup_notify.h"
#include "game/player_data/last_shown.h"

namespace player_data {
class MainCharacterData;
}

namespace live {
class CompactedDailyLoginData;
class DailyLoginData;

using namespace engine;

class ShowDailyLoginPopupSignal : public Signal<items::ShowPopupNotifyParameter> {};
class ClaimDailyLoginRewardSignal : public Signal<int> {};  // the day; ask IsClaimable first
// A second gift of that day, for a video point. The calendar may have given way to the next one while the player was
// asked.
class ClaimDailyLoginBonusRewardSignal : public Signal<Ref<DailyLoginData>, int> {};
class OnClaimDailyLoginRewardSuccessSignal : public Signal<> {};
class OnClaimDailyLoginBonusRewardSuccessSignal : public Signal<> {};

// The rules of the login calendar: one gift a date, from a list of 28 days.
struct DailyLoginUtils {
    static constexpr int lastDay = 28;
    static constexpr int mostDays = 61;  // that a calendar lasts

    static int DayFromTimeGenerateNewDailyLoginData(const DailyLoginData& calendar);  // from 1, without an end
    static bool IsValidTimeToClaim(const DailyLoginData& calendar);                   // today has brought no gift
    static int GetCurrentDay(const DailyLoginData& calendar);            // today's, which may be claimed already
    static int DaysLeft(const DailyLoginData& calendar);                 // after today; below 0 it is over
    static bool IsClaimable(const DailyLoginData& calendar, int day);    // says nothing of whether it was claimed
    static bool IsTodayReward(const DailyLoginData& calendar, int day);  // claimed or not
    static bool TodayCanClaimReward(DailyLoginData& calendar);

    static Ref<CompactedDailyLoginData> CompactData(DailyLoginData& calendar);
    // At the start of play and of a day: a new calendar once the last one is full or two months old, and sums for the
    // old ones.
    static void ValidateDailyLoginData(player_data::MainCharacterData& hero);

    static constexpr LastShown popupShown{PreferenceStore::LAST_TIME_SHOW_DAILYLOGIN, LastShown::EachHero};
};

}
