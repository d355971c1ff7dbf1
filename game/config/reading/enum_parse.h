#pragma once
#include "engine/core/describe.h"

namespace config {
using namespace engine;

// The parser for texts that tables repeat: each text is parsed, and a wrong one logged, once for its enumeration.
// A wrong text keeps the default of its first request.
class EnumParseUtils {
public:
    template <class E>
    static bool Parse(std::string_view text, E defaultValue, E& value) {
        auto& found = Parse(NamesOf(E{}), text, int(defaultValue));
        value = E(found.value);
        return found.success;
    }
    template <class E>
    static E Parse(std::string_view text, E defaultValue) {
        return E(Parse(NamesOf(E{}), text, int(defaultValue)).value);
    }

private:
    struct Ret {
        bool success;
        int value;
    };
    static const Ret& Parse(const EnumNames& names, std::string_view text, int defaultValue);
};

}
