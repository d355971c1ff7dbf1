/*
 * Checks a record by walking its type description: numbers, enumerations and texts are judged on
 * the spot, and every other kind is taken apart, each part going through Check again. Nested data
 * thus meets the same limits, and the first breach raises BadData with the field's name. The
 * record isn't changed.
 */
#include "game/online/backend/plausibility.h"
#include "engine/core/record_walk.h"
#include <fmt/format.h>

namespace online {

using namespace engine;

static constexpr double largestNumber = 1e7;
static constexpr std::size_t longestText = 1000, longestList = 5000;

static void Check(const Type* type, void* value, std::string_view field) {
    auto refuse = [&](const char* why) { Raise(ErrorKind::BadData, fmt::format("{} {}", field, why)); };
    auto checkNumber = [&](double number) {
        const bool isPlausible = std::abs(number) <= largestNumber;  // never of what is no number
        if (!isPlausible) refuse("is out of range");
    };
    auto checkParts = [&] {
        std::size_t count = 0;
        EachPart(type, value, [&](const Type* partType, void* part, std::string_view name) {
            // Counts one level at a time: 5000 parts pass, the next raises before it is looked
            // into.
            if (++count > longestList) refuse("has too many entries");
            // A part without a name is reported under the field that holds it.
            Check(partType, part, name.empty() ? field : name);
        });
    };
    switch (type->kind) {
        case Kind::Int32: return checkNumber(*static_cast<const std::int32_t*>(value));
        case Kind::Int64: return checkNumber(double(*static_cast<const std::int64_t*>(value)));
        case Kind::Float: return checkNumber(*static_cast<const float*>(value));
        case Kind::Double: return checkNumber(*static_cast<const double*>(value));
        case Kind::Enum: {
            const int member = *static_cast<const int*>(value);
            // Zero passes even where the enumeration has no name for it.
            if (member != 0 && !type->names->Name(member)) refuse("has an unknown kind");
            return;
        }
        case Kind::Text:
            if (static_cast<const std::string*>(value)->size() > longestText) refuse("is too long");
            return;
        default: return checkParts();
    }
}

void CheckIsPlausible(const Type* type, const void* record) { Check(type, const_cast<void*>(record), type->name); }

}
