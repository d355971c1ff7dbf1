/*
 * Decides which day of the login calendar a hero is on, what he may claim and when one calendar
 * gives way to the next. In StackUp mode days are counted from the calendar's start, in DayByDay
 * mode from the last claimed day. ValidateDailyLoginData keeps the hero's set in order: it may
 * take back a calendar begun too early, starts a new one when needed, fills in its gifts and
 * reduces older ones to summaries.
 */
#include "game/live/login/daily_login.h"
#include "engine/core/lists.h"
#include "engine/core/text.h"
#include "game/config/quests/daily_login_config.h"
#include "game/player_data/user_data_utils.h"

namespace live {

using app::TimeUtils;
using player_data::ItemType;
using enum DailyLoginRewardClaimMode;

static int Now() { return TimeUtils::CurrentTimeInSecond(); }

// ---- Days

int DailyLoginUtils::DayFromTimeGenerateNewDailyLoginData(const DailyLoginData& calendar) {
    // The day of the start is day 1, not 0.
    return TimeUtils::DaysSince(calendar.timeGenerate, Now()) + 1;
}

bool DailyLoginUtils::IsValidTimeToClaim(const DailyLoginData& calendar) { return calendar.IsGiftDue(); }

int DailyLoginUtils::GetCurrentDay(const DailyLoginData& calendar) {
    if (calendar.ClaimMode() == StackUp) return DayFromTimeGenerateNewDailyLoginData(calendar);
    // A due gift adds 1: after claiming day 4 the current day is 5 once the next gift is due, and
    // 4 until then.
    return calendar.lastClaimDay + IsValidTimeToClaim(calendar);
}

bool DailyLoginUtils::IsClaimable(const DailyLoginData& calendar, int day) {
    // Missed days stay open in this mode. Whether the day was already claimed is not asked here.
    if (calendar.ClaimMode() == StackUp) return day <= DayFromTimeGenerateNewDailyLoginData(calendar);
    return day == calendar.lastClaimDay + 1 && IsValidTimeToClaim(calendar);
}

bool DailyLoginUtils::IsTodayReward(const DailyLoginData& calendar, int day) {
    const int today = GetCurrentDay(calendar);
    // The StackUp count runs on past the calendar's end, so the mark then stays on lastDay.
    return day == (calendar.ClaimMode() == StackUp ? std::min(today, lastDay) : today);
}

// A full calendar has nothing more until the next day brings another.
static bool IsFull(const DailyLoginData& calendar) {
    return calendar.GetListDayClaimedReward().size() == DailyLoginUtils::lastDay;
}

bool DailyLoginUtils::TodayCanClaimReward(DailyLoginData& calendar) {
    if (IsFull(calendar)) return false;
    if (calendar.ClaimMode() == DayByDay) return IsValidTimeToClaim(calendar);
    // Looks at today's gift alone; unclaimed earlier days don't count, though IsClaimable allows
    // them.
    return !calendar.IsClaimedReward(DayFromTimeGenerateNewDailyLoginData(calendar));
}

// ---- From one calendar to the next

Ref<CompactedDailyLoginData> DailyLoginUtils::CompactData(DailyLoginData& calendar) {
    constexpr ItemType counted[] = {ItemType::RandomEquipment, ItemType::RandomRune, ItemType::RandomPet};
    auto summary = Make<CompactedDailyLoginData>();
    summary->claimCount = calendar.GetTotalDayClaimed();
    summary->claimBonusCount = int(calendar.dayClaimBonusReward.size());
    for (auto& gift : calendar.rewards) {
        const bool isCounted = std::ranges::count(counted, FindEnum<ItemType>(gift.rewardType)) > 0;
        // Rolled kinds are counted in pieces, the others hold their amount in configId: two rune
        // cards add 2, a gift with configId 500 adds 500.
        summary->rewards[gift.rewardType] += isCounted ? gift.quantity : gift.configId;
    }
    return summary;
}

int DailyLoginUtils::DaysLeft(const DailyLoginData& calendar) {
    return mostDays - DayFromTimeGenerateNewDailyLoginData(calendar);
}

static bool IsOver(const DailyLoginData& calendar) {
    // On day mostDays 0 days are left and the calendar still runs; a day later it is too old. A
    // start of 0 is exempt, since its age would be counted from the epoch.
    const bool isTooOld = calendar.timeGenerate != 0 && DailyLoginUtils::DaysLeft(calendar) < 0;
    return IsFull(calendar) || isTooOld;
}

static Ref<DailyLoginData> NewCalendar(const Ref<DailyLoginData>& previous) {
    auto calendar = Make<DailyLoginData>();
    calendar->Init();
    calendar->eventId = previous ? previous->eventId + 1 : 1;
    calendar->timeGenerate = Now();
    if (previous) calendar->datesOfGifts = previous->datesOfGifts;
    // Dates from today on are carried over, so the new calendar still knows which of them have
    // brought a gift.
    std::erase_if(calendar->datesOfGifts, [](int date) { return date < TimeUtils::DayNumber(Now()); });
    return calendar;
}

// Until its second gift a calendar may turn out to be that of a clock that runs ahead.
static bool IsEstablished(const DailyLoginData& calendar) {
    // If the only gift was taken on day number 110 and today is 100, the clock ran ahead and the
    // calendar is not established.
    const int today = TimeUtils::DayNumber(Now());
    return calendar.GetListDayClaimedReward().size() > 1 ||
           std::ranges::any_of(calendar.datesOfGifts, [&](int date) { return date <= today; });
}

// Then the one before it goes on, in the place after it if it has brought a gift.
static void TakeBackNewCalendar(player_data::MainCharacterData& hero) {
    const auto current = hero.GetDailyLoginData();
    auto* found = current ? hero.dailyLoginDatas.Find(std::to_string(current->eventId - 1)) : nullptr;
    if (!found || (*found)->IsCompacted() || IsOver(**found) || IsEstablished(*current)) return;
    if (current->GetListDayClaimedReward().empty()) {
        hero.dailyLoginDatas.Remove(std::to_string(current->eventId));
        return;
    }

    // A copy of the Ref, because found points into the map and removing the entry would leave it
    // dangling.
    const auto before = *found;
    hero.dailyLoginDatas.Remove(std::to_string(before->eventId));
    // Calendars 4 and 5 become 6 and 5: the one taken back moves behind the other, which is
    // reduced to a summary. The entry is removed under its old key before the id changes.
    before->eventId = current->eventId + 1;
    for (int date : current->datesOfGifts) AddOnce(before->datesOfGifts, date);
    current->SetCompactedData(DailyLoginUtils::CompactData(*current));
    hero.AddNewDailyLoginData(before);
}

// Older saves hold some amounts as quantities.
static void MoveQuantity(DailyLoginGift& gift) {
    // A gift of configId -1 and quantity 500 becomes 500 and 1. A second pass changes nothing, as
    // configId is no longer -1.
    if (gift.configId == -1 && gift.quantity > 0) gift.configId = std::exchange(gift.quantity, 1);
}

void DailyLoginUtils::ValidateDailyLoginData(player_data::MainCharacterData& hero) {
    // The key decides the id. This comes first, because the steps below look up and compare
    // calendars by eventId.
    for (auto& [key, calendar] : hero.dailyLoginDatas) calendar->eventId = ToNumber<int>(key);
    TakeBackNewCalendar(hero);
    // Read after the step above, which may have put another calendar in the current one's place.
    auto current = hero.GetDailyLoginData();
    // Not on a date that has brought its gift: a new calendar would bring another.
    if (!current || (IsOver(*current) && IsValidTimeToClaim(*current)))
        hero.AddNewDailyLoginData(current = NewCalendar(current));

    // The hero's level at the first pass fixes the gifts; a later level doesn't change a filled
    // list.
    if (current->rewards.empty())
        current->rewards = config::GetConfig<config::DailyLoginConfig>()->GetDailyLoginGifts(
            player_data::UserDataUtils::GetCharacterLevel(hero));
    std::ranges::for_each(current->rewards, MoveQuantity);
    if (current->GetListDayClaimedReward().empty() && current->ClaimMode() == StackUp) current->Init();

    // One gift closes just the full calendars before this one. From the second on, all older ones
    // are reduced, since IsEstablished then holds and none will be taken back.
    const auto gifts = current->GetListDayClaimedReward().size();
    if (gifts == 0) return;  // until then, the last one may have a second gift to bring
    for (auto& [key, calendar] : hero.dailyLoginDatas)
        if (calendar->eventId < current->eventId && !calendar->IsCompacted() && (gifts > 1 || IsFull(*calendar)))
            calendar->SetCompactedData(CompactData(*calendar));
}

}
