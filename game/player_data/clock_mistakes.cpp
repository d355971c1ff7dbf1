#include "game/player_data/clock_mistakes.h"
#include "engine/core/log.h"
#include "engine/core/record_walk.h"
#include "game/records/user_data.h"
#include <algorithm>

namespace player_data {
namespace {

constexpr int day = 86400, week = 7 * day;
constexpr int gameBegan = 1'767'225'600;  // in 2026: a clock that shows less is behind, and says nothing of the stamps

bool EndsASale(std::string_view field) { return field == "endTime" || field == "nexTimeAppear"; }  // ahead by right

bool IsStamp(std::string_view field) {  // lastTimeClaim, lasTimePlayed …
    constexpr std::string_view others[] = {"startTime", "timeGenerated", "timeGenerate"};
    return field.starts_with("las") || std::ranges::count(others, field) > 0;
}

class StampWalk {
public:
    StampWalk(int now, bool isNewDay) : now(now), isNewDay(isNewDay) {}
    int count = 0;

    void Visit(const Type* type, void* value, std::string_view field) {
        if (type->kind == Kind::Int32) return Correct(*static_cast<std::int32_t*>(value), field);
        EachPart(type, value, [&](const Type* partType, void* part, std::string_view name) {
            Visit(partType, part, name.empty() ? field : name);
        });
    }

private:
    void Correct(std::int32_t& stamp, std::string_view field) {
        if (!IsTooLate(stamp, field)) return;
        stamp = isNewDay ? now - day : now;
        ++count;
    }
    bool IsTooLate(int stamp, std::string_view field) const {
        if (stamp - std::int64_t(now) > 2 * week) return IsStamp(field) || EndsASale(field);
        return isNewDay && stamp / day > now / day && IsStamp(field);
    }

    const int now;
    const bool isNewDay;
};

void Walk(UserData& account, int now, bool isNewDay) {
    if (now < gameBegan) return;
    StampWalk walk(now, isNewDay);
    walk.Visit(TypeOf<UserData>(), &account, "");
    if (walk.count > 0) Log("{} stamps lay in the future: the clock has been wrong", walk.count);
}

}

void TakeBackFutureStamps(UserData& account, int now) { Walk(account, now, false); }
void CountFutureStampsAsYesterday(UserData& account, int now) { Walk(account, now, true); }

}
