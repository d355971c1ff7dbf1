#include "game/player_data/clock_mistakes.h"
#include "engine/core/log.h"
#include "engine/core/record_walk.h"
#include "game/records/user_data.h"
#include <algorithm>

namespace player_data {
namespace {

constexpr int week = 7 * 86400;
constexpr int gameBegan = 1'767'225'600;  // in 2026: a clock that shows less is behind, and says nothing of the stamps

bool IsStamp(std::string_view field) {  // lastTimeClaim, lasTimePlayed …
    constexpr std::string_view others[] = {"startTime", "endTime", "nexTimeAppear", "timeGenerated"};
    return field.starts_with("las") || std::ranges::count(others, field) > 0;
}

class StampWalk {
public:
    explicit StampWalk(int now) : now(now) {}
    int count = 0;

    void Visit(const Type* type, void* value, std::string_view field) {
        if (type->kind == Kind::Int32) return Correct(*static_cast<std::int32_t*>(value), field);
        EachPart(type, value, [&](const Type* partType, void* part, std::string_view name) {
            Visit(partType, part, name.empty() ? field : name);
        });
    }

private:
    void Correct(std::int32_t& stamp, std::string_view field) {
        if (stamp - std::int64_t(now) <= week || !IsStamp(field)) return;
        stamp = now;
        ++count;
    }

    const int now;
};

}

void TakeBackFutureStamps(UserData& account, int now) {
    if (now < gameBegan) return;
    StampWalk walk(now);
    walk.Visit(TypeOf<UserData>(), &account, "");
    if (walk.count > 0) Log("{} stamps lay in the future: the clock has been wrong", walk.count);
}

}
