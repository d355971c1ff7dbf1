/*
 * Looks up a text among an enumeration's names and remembers the answer, failures included, so
 * that a repeated wrong text isn't logged again. The cache is keyed by the address of `names`, and
 * its map nodes stay put, so the returned reference remains valid.
 */
#include "game/config/reading/enum_parse.h"
#include "engine/core/log.h"
#include <map>

namespace config {

const EnumParseUtils::Ret& EnumParseUtils::Parse(const EnumNames& names, std::string_view text, int defaultValue) {
    static std::map<const EnumNames*, std::map<std::string, Ret, std::less<>>> cache;
    auto& known = cache[&names];
    auto found = known.find(text);
    if (found == known.end()) {
        auto value = names.Value(text);
        if (!value) LogError("'{}' is no {}", text, names.TypeName());
        found = known.emplace(std::string(text), Ret{value.has_value(), value.value_or(defaultValue)}).first;
    }
    return found->second;
}

}
