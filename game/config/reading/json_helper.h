#pragma once
#include <string>
#include <string_view>

namespace config {

struct JsonHelper {
    static constexpr std::string_view INDENT_STRING = "    ";
    static std::string JsonPretty(std::string_view text);  // one value a line, for people to read
};

}
