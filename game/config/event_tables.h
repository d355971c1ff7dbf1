#pragma once
#include "engine/core/date.h"
#include "game/config/reading/rows.h"
#include "game/config/reward_rows.h"

// The tables of the live events: when they run and what they give.
namespace config {

// When an event runs, on the game's clock. Its texts are read alike in every language, as in "2026-12-24 18:00"; one
// that is no date is logged once and keeps the event closed.
struct AbsEventInfo {
    RECORD(AbsEventInfo)
    FIELD(std::string, startTime);
    FIELD(std::string, endTime);

    Date GetStartTime() const;
    Date GetEndTime() const;
    bool IsOpen(Date now) const { return GetStartTime() <= now && now <= GetEndTime(); }
};

struct EventTimeInfo : AbsEventInfo {
    RECORD(EventTimeInfo, AbsEventInfo)
};

struct EventReward {
    RECORD(EventReward)
    FIELD(std::string, rewardType);
    FIELD(int, value) = 0;
    FIELD(int, quantity) = 0;

    Ref<player_data::ItemInfo> ParseToItemInfo() const { return ParseItemInfo(rewardType, value, quantity); }
    player_data::ItemType GetItemType() const { return ToEnum<player_data::ItemType>(rewardType); }
};

// ---- The event war. The key of a reward is "_" and its id, which saves know.

struct EventWarInfo : EventTimeInfo {
    RECORD(EventWarInfo, EventTimeInfo)
    FIELD(std::string, id);  // heroes keep their tokens and claims under it
};

struct EventWarReward : EventReward {
    RECORD(EventWarReward, EventReward)
    FIELD(int, id) = 0;
    FIELD(int, token) = 0;  // so many must have been collected
};

class EventWarConfig : public IConfig {
    RECORD(EventWarConfig)
    FIELD(OrderedMap<EventWarInfo>, time);
    FIELD(OrderedMap<EventWarReward>, rewards);

    const EventWarInfo* GetTimeInfo() const { return time.Find("war"); }
    int GetWarRewardCount() const { return int(rewards.size()); }
    const EventWarReward* GetWarReward(int id) const;
    std::vector<EventWarReward> GetListWarRewards() const { return SortedBy(&EventWarReward::token, rewards); }
};

// ---- The event login, which runs in the war's window

struct EventLoginReward : EventReward {
    RECORD(EventLoginReward, EventReward)
    FIELD(int, day) = 0;
    FIELD(bool, highlight) = false;
};

class EventLoginConfig : public IConfig {
    RECORD(EventLoginConfig)
    FIELD(OrderedMap<EventTimeInfo>, time);
    FIELD(OrderedMap<EventLoginReward>, rewards);

    const EventTimeInfo* GetTimeInfo() const { return time.Find("login"); }
    int GetLoginRewardCount() const { return int(rewards.size()); }
    std::vector<EventLoginReward> GetListRewards() const { return SortedBy(&EventLoginReward::day, rewards); }
    const EventLoginReward* GetLoginReward(int day) const;
    const EventLoginReward* GetRewardById(int id) const;
};

// ---- Days on which packages give twice as much: a dated window, or weekdays in place of the dates

struct DoublePackageValueEventInfo : AbsEventInfo {
    RECORD(DoublePackageValueEventInfo, AbsEventInfo)
    FIELD(int, id) = 0;
};

ENUM(DoublePackageValueMode, Time = 0, Weekly)

class DoublePackageValueEventConfig : public IConfig {
public:
    using Mode = DoublePackageValueMode;
    struct Config {
        RECORD(Config)
        FIELD(std::string, mode);
    };

    RECORD(DoublePackageValueEventConfig)
    FIELD(OrderedMap<Config>, config);
    FIELD(OrderedMap<DoublePackageValueEventInfo>, info);
    FIELD(OrderedMap<DoublePackageValueEventInfo>, weekly);

    Mode GetMode() const;  // of the first row; raises for a text that names none
    const DoublePackageValueEventInfo* GetInfo(Mode mode) const;
};

// ---- A switch for each event, which nothing asks for yet

ENUM(EventCode, DailyLogin = 0)

struct EventInfo {
    RECORD(EventInfo)
    FIELD(std::string, eventCode);
    FIELD(bool, isEnable) = false;
    FIELD(int, currentId) = 0;
};

class EventConfig : public IConfig {
    RECORD(EventConfig)
    FIELD(OrderedMap<EventInfo>, events);
    EventInfo GetEventInfo(EventCode code) const;  // without a row: a disabled one
    bool IsEnableEvent(EventCode code) const { return GetEventInfo(code).isEnable; }
};

}
