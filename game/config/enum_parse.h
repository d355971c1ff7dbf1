#pragma once
#include "engine/describe.h"

namespace config {
using namespace engine;

// A member by its exact name or its decimal number.
std::optional<int> FindMember(const EnumNames& names, std::string_view text);
template <class E> E ParseMember(std::string_view text) {
    auto value = FindMember(NamesOf(E{}), text);
    if (!value) Raise(ErrorKind::BadData, "'" + std::string(text) + "' is no " + NamesOf(E{}).name);
    return E(*value);
}
template <class E> E ParseMember(std::string_view text, E otherwise) { return E(FindMember(NamesOf(E{}), text).value_or(int(otherwise))); }
template <class E> const std::string& MemberName(E value) { static const std::string none; auto* name = NamesOf(E{}).Name(int(value)); return name ? *name : none; }

// The parser for texts that tables repeat: each text is parsed, and a wrong one logged, once for its enumeration.
// A wrong text keeps the default of its first request.
class EnumParseUtils {
public:
    template <class E> static bool Parse(std::string_view text, E defaultValue, E& value) {
        auto& found = Parse(NamesOf(E{}), text, int(defaultValue));
        value = E(found.value);
        return found.success;
    }
    template <class E> static E Parse(std::string_view text, E defaultValue) { return E(Parse(NamesOf(E{}), text, int(defaultValue)).value); }
private:
    struct Ret { bool success; int value; };
    static const Ret& Parse(const EnumNames& names, std::string_view text, int defaultValue);
};

}
