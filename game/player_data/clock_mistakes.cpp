#include "game/player_data/clock_mistakes.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/record_walk.h"
#include "game/app/time_utils.h"
#include "game/config/shop/flash_sale_config.h"
#include "game/records/saturated.h"
#include "game/records/user_data.h"
#include <algorithm>

namespace player_data {
namespace {

using app::TimeUtils;
using SaleTimes = config::FlashSaleTimeInfo;

constexpr int day = 86400, hour = 3600;
constexpr int byHand = 600;               // by how much a clock that was put right may still be slow
constexpr int gameBegan = 1'767'225'600;  // in 2026: a clock that shows less is behind, and says nothing of the stamps

enum class Kind { Deed, Wait, Run, ToCome };
using enum Kind;

struct Stamp {
    Kind kind;
    std::string_view field;
    int SaleTimes::*hoursAhead = nullptr;  // that it may lie after now
};

constexpr Stamp stamps[] = {
    // What has happened on a date
    {Deed, "lasTimePlayed"},
    {Deed, "lastTimeCheckNewDay"},
    {Deed, "lastTimeShowAskForSave"},
    {Deed, "lastTimePlay"},              // tower, daily challenge, arena, raid
    {Deed, "lastRefreshTimeInSeconds"},  // the day's quests
    {Deed, "lastTimeClaim"},             // gifts, and what a season's days bring
    {Deed, "lastLoginTime"},
    {Deed, "lastTimeInteract"},  // the event war
    {Deed, "lastTimeReset"},     // the week's packages
    {Deed, "timeOfOrder"},
    {Deed, "lastTimeShare"},
    // Since when the player waits for something
    {Wait, "lastTimeAppearInSeconds"},  // the vendor's next goods
    {Wait, "startTime"},                // an item in the making
    // The first of some days that the player has for something. While it lies ahead, it is today.
    {Run, "boughtTime"},     // subscriptions
    {Run, "timePurchased"},  // double experience
    {Run, "timeGenerate"},   // a calendar of gifts
    {Run, "timeGenerated"},  // the first seven days
    // What will happen
    {ToCome, "endTime", &SaleTimes::timeEnd},
    {ToCome, "nexTimeAppear", &SaleTimes::maxTimeAppear},
};

using SeeStamp = FunctionRef<void(const Stamp& stamp, std::int32_t& moment)>;

void EachStamp(const Type* type, void* value, std::string_view field, SeeStamp see) {
    if (type->kind != engine::Kind::Int32)
        return EachPart(type, value, [&](const Type* partType, void* part, std::string_view name) {
            EachStamp(partType, part, name.empty() ? field : name, see);
        });
    const auto* stamp = std::ranges::find(stamps, field, &Stamp::field);
    if (stamp != std::end(stamps)) see(*stamp, *static_cast<std::int32_t*>(value));
}

void EachStamp(UserData& account, SeeStamp see) { EachStamp(TypeOf<UserData>(), &account, "", see); }

// Whatever the hour: the last moment of the day before.
int Yesterday(int now) { return now - now % day - 1; }

void GoBack(UserData& account, int now) {
    EachStamp(account, [&](const Stamp& stamp, std::int32_t& moment) {
        if (stamp.kind == Wait) moment = std::min(moment, now);  // or the player would wait for longer than ever
    });
    const int last = account.lastTimeCheckNewDay;
    auto& back = account.clockSetBack;
    // First the date, then the hour
    const bool isStillBeingSet = back.Seconds() > 0 && std::int64_t(last) - back.to < hour;
    if (isStillBeingSet) back = {Saturated(last + back.Seconds()), now, last};
    else if (last >= now + hour) back = {last, now};
    account.lastTimeCheckNewDay = now;  // a start asks twice, and this step is to be noted once
}

// Whether a jump puts a clock right that is behind, if only its date; the hour may follow, and other wrong dates may
// have come before. One that nobody has seen may be a time in which the game was closed.
bool IsPutRight(const ClockSetBack& back, int now, std::int64_t jump, bool isSeen) {
    const std::int64_t behind = back.Seconds();
    if (behind < 2 * day) return jump >= behind - byHand && (isSeen || jump <= behind + byHand);
    if (isSeen) return now >= back.from - day && jump >= day;
    return !TimeUtils::IsThroughNewDay(now, back.from) && jump >= std::min<std::int64_t>(behind - day, 2 * day);
}

void ComeForward(UserData& account, int now, int from) {
    auto& back = account.clockSetBack;
    const std::int64_t seconds = std::int64_t(std::min(now, from)) - back.to;
    const int last = account.lastTimeCheckNewDay;
    // A day that began meanwhile has made the later ones new again: the player may only have been away.
    if (!TimeUtils::IsThroughNewDay(back.to, last)) account.lastTimeCheckNewDay = std::min(from, now);
    EachStamp(account, [&](const Stamp& stamp, std::int32_t& moment) {
        if (stamp.kind == Run && back.to <= moment && moment <= last)
            moment = int(std::min<std::int64_t>(moment + seconds, now));
    });
    back.to += int(seconds);
    back.lastFrom = 0;
    if (back.Seconds() <= byHand) back = {};
}

void GoOn(UserData& account, int now, std::int64_t jump) {
    auto& back = account.clockSetBack;
    const int last = account.lastTimeCheckNewDay;
    // The player was away, or has put right a clock that was first ahead and then behind.
    const bool isDaysLater = jump >= 2 * day && !TimeUtils::IsThroughNewDay(back.to, last);
    const auto beganYesterday = [&](int bought) {
        // What he paid for meanwhile would be over before he could use it.
        if (isDaysLater && back.to <= bought && bought <= last) return true;
        // What he had paid for before can't have begun on a day that comes only now.
        return TimeUtils::DayNumber(bought) == TimeUtils::DayNumber(now);
    };
    if (TimeUtils::IsThroughNewDay(last, now))
        EachStamp(account, [&](const Stamp& stamp, std::int32_t& moment) {
            if (stamp.kind == Run && beganYesterday(moment)) moment = Yesterday(now);
        });
    if (now >= back.from) back = {};
}

}

void FollowClock(UserData& account, int now, std::optional<int> passed) {
    int& last = account.lastTimeCheckNewDay;
    if (last == 0) last = account.lasTimePlayed;
    const auto& back = account.clockSetBack;
    const std::int64_t jump = std::int64_t(now) - last - passed.value_or(0);
    const auto isBackAt = [&](int from) {
        const ClockSetBack step{from, back.to};
        return step.Seconds() > 0 && IsPutRight(step, now, jump, passed.has_value());
    };
    if (now < last) GoBack(account, now);
    else if (isBackAt(back.from)) ComeForward(account, now, back.from);
    else if (isBackAt(back.lastFrom) && jump <= std::int64_t(back.lastFrom) - back.to + day)
        ComeForward(account, now, back.lastFrom);  // the first step had put it right
    else if (back.Seconds() > 0) GoOn(account, now, jump);
}

void TakeBackFutureStamps(UserData& account, int now) {
    if (now < gameBegan) return;
    const auto sales = config::GetConfig<config::FlashSaleEventConfig>();
    const auto* times = sales ? sales->GetFlashSaleTimeInfo() : nullptr;
    int count = 0;
    EachStamp(account, [&](const Stamp& stamp, std::int32_t& moment) {
        const std::int64_t hoursAhead = times && stamp.hoursAhead ? times->*stamp.hoursAhead : 0;
        if (TimeUtils::DayNumber(moment) <= TimeUtils::DayNumber(Saturated(now + hoursAhead * hour))) return;
        moment = Yesterday(now);
        ++count;
    });
    if (count > 0) Log("{} stamps lay in the future: the clock has been wrong", count);
}

void SeeClock(UserData& account, int now, std::optional<int> passed, FunctionRef<void()> beginDay) {
    Guard(LogLevel::Error, "clock", [&] { FollowClock(account, now, passed); });
    if (TimeUtils::IsThroughNewDay(account.lastTimeCheckNewDay, now)) {
        Guard(LogLevel::Error, "stamps", [&] { TakeBackFutureStamps(account, now); });
        Guard(LogLevel::Error, "new day", beginDay);
    }
    account.lastTimeCheckNewDay = now;
}

}
