#include "game/online/backend/plausibility.h"
#include <fmt/format.h>

namespace online {

using namespace engine;

static constexpr double largestNumber = 1e7;
static constexpr std::size_t longestText = 1000, longestList = 5000;

static void Check(const Type* type, const void* value, const char* field) {
    auto refuse = [&](const char* why) { Raise(ErrorKind::BadData, fmt::format("{} {}", field, why)); };
    auto checkNumber = [&](double number) {
        const bool isPlausible = std::abs(number) <= largestNumber;  // never of what is no number
        if (!isPlausible) refuse("is out of range");
    };
    auto checkElements = [&] {
        std::size_t count = 0;
        type->each(value, [&](std::string_view, const void* element) {
            if (++count > longestList) refuse("has too many entries");
            Check(type->element(), element, field);
        });
    };
    switch (type->kind) {
        case Kind::Int32: return checkNumber(*static_cast<const std::int32_t*>(value));
        case Kind::Int64: return checkNumber(double(*static_cast<const std::int64_t*>(value)));
        case Kind::Float: return checkNumber(*static_cast<const float*>(value));
        case Kind::Double: return checkNumber(*static_cast<const double*>(value));
        case Kind::Enum: {
            const int member = *static_cast<const int*>(value);
            if (member != 0 && !type->names->Name(member)) refuse("has an unknown kind");
            return;
        }
        case Kind::Text:
            if (static_cast<const std::string*>(value)->size() > longestText) refuse("is too long");
            return;
        case Kind::List:
        case Kind::Map:
        case Kind::Optional: return checkElements();
        case Kind::Handle: {
            const Object* held = type->held(value);
            if (!held) return;
            const Type* actual = Type::Of(*held);
            if (!actual) actual = type->element();
            return Check(actual, actual->fromObject(const_cast<Object*>(held)), field);
        }
        case Kind::Record:
            for (const Field& member : type->fields)
                if (!member.get && !member.readOnly)
                    Check(member.type(), static_cast<const char*>(value) + member.offset, member.name);
            return;
        default: return;
    }
}

void CheckIsPlausible(const Type* type, const void* record) { Check(type, record, type->name); }

}
