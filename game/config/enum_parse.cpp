/*
 * Turns texts into the numbers of enumeration members and remembers each answer, failures
 * included, for each enumeration.
 */
#include "game/config/enum_parse.h"
#include "engine/log.h"
#include "game/config/row_key.h"
#include <charconv>
#include <map>

namespace config {

std::optional<int> FindMember(const EnumNames& names, std::string_view text) {
    if (auto value = names.Value(text)) return value;
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number, so "12a" and "" give none. The number is not checked
    // against the members.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

const EnumParseUtils::Ret& EnumParseUtils::Parse(const EnumNames& names, std::string_view text, int defaultValue) {
    // A std::map never moves its entries, so references handed out earlier stay valid as texts are
    // added.
    static std::map<const EnumNames*, std::map<std::string, Ret, std::less<>>> cache;
    auto& known = cache[&names];
    auto found = known.find(text);
    if (found == known.end()) {
        auto value = FindMember(names, text);
        if (!value) LogError("'{}' is no {}", text, names.name);
        found = known.emplace(std::string(text), Ret{value.has_value(), value.value_or(defaultValue)}).first;
    }
    return found->second;
}

}
