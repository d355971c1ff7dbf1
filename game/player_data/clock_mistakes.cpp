#include "game/player_data/clock_mistakes.h"
#include "engine/core/log.h"
#include "game/records/user_data.h"
#include <algorithm>

namespace player_data {
namespace {

constexpr int week = 7 * 86400;
constexpr int gameBegan = 1'767'225'600;  // in 2026: a clock that shows less is behind, and says nothing of the stamps

bool IsStamp(std::string_view field) {  // lastTimeClaim, lasTimePlayed …
    constexpr std::string_view others[] = {"startTime", "endTime", "nexTimeAppear"};
    return field.starts_with("las") || std::ranges::count(others, field) > 0;
}

class StampWalk {
public:
    explicit StampWalk(int now) : now(now) {}
    int count = 0;

    void Visit(const Type* type, void* value, std::string_view field) {
        switch (type->kind) {
            case Kind::Int32: return Correct(*static_cast<std::int32_t*>(value), field);
            case Kind::Record: return VisitRecord(type, value);
            case Kind::Handle: return VisitHeld(type, value);
            case Kind::Map:
            case Kind::List:
            case Kind::Optional:
                return type->each(value, [&](std::string_view, const void* element) {
                    Visit(type->element(), const_cast<void*>(element), field);
                });
            default: return;
        }
    }

private:
    void Correct(std::int32_t& stamp, std::string_view field) {
        if (stamp - std::int64_t(now) <= week || !IsStamp(field)) return;
        stamp = now;
        ++count;
    }
    void VisitRecord(const Type* type, void* record) {
        for (const Field& field : type->fields)
            if (!field.get && !field.readOnly)
                Visit(field.type(), static_cast<char*>(record) + field.offset, field.name);
    }
    void VisitHeld(const Type* type, void* handle) {
        const Object* held = type->held(handle);
        if (!held) return;
        const Type* actual = Type::Of(*held) ? Type::Of(*held) : type->element();
        VisitRecord(actual, actual->fromObject(const_cast<Object*>(held)));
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
