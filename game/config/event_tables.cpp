/*
 * Reads the windows of live events and finds their rows, by key, by a column or simply the first.
 * Missing rows come back as null or a default, so callers must check pointers.
 */
#include "game/config/event_tables.h"
#include "engine/core/log.h"
#include <set>

namespace config {

static const Tables<EventWarConfig, EventLoginConfig, DoublePackageValueEventConfig> tables;

// ---- Windows

static Date ReadTime(const std::string& text, Date unreadable) {
    if (auto time = Date::Find(text)) return *time;
    static std::set<std::string> told;  // badges ask ten times a second
    if (told.insert(text).second) LogError("an event stays closed: \"{}\" is no date", text);
    return unreadable;
}
// An unreadable start falls in the far future, so the check against now in IsOpen fails.
Date AbsEventInfo::GetStartTime() const { return ReadTime(startTime, Date(9999, 12, 31)); }
Date AbsEventInfo::GetEndTime() const { return ReadTime(endTime, Date()); }

// ---- Rows

template <class Row>
static const Row* FindById(const OrderedMap<Row>& rows, int id) {
    // Keys carry a leading underscore: id 7 is the row "_7".
    return rows.Find("_" + std::to_string(id));
}
template <class Row>
static const Row* First(const OrderedMap<Row>& rows) {
    return rows.empty() ? nullptr : &rows.begin()->second;
}

const EventWarReward* EventWarConfig::GetWarReward(int id) const { return FindById(rewards, id); }
const EventLoginReward* EventLoginConfig::GetLoginReward(int day) const {
    // The key holds the id and not the day, so the day is sought through the rows.
    return FindWhere(rewards, [&](auto& reward) { return reward.day == day; });
}
const EventLoginReward* EventLoginConfig::GetRewardById(int id) const { return FindById(rewards, id); }

DoublePackageValueEventConfig::Mode DoublePackageValueEventConfig::GetMode() const {
    auto* row = First(config);
    // An empty table means the dated window.
    return row ? ToEnum<Mode>(row->mode) : Mode::Time;
}
const DoublePackageValueEventInfo* DoublePackageValueEventConfig::GetInfo(Mode mode) const {
    return First(mode == Mode::Weekly ? weekly : info);
}

EventInfo EventConfig::GetEventInfo(EventCode code) const {
    // Codes are compared as text, so a row with an unknown code is passed over and raises nothing.
    auto* row = FindWhere(events, [&](auto& event) { return event.eventCode == ToText(code); });
    return row ? *row : EventInfo{ToText(code)};
}

}
