/*
 * Indents JSON in one pass over its letters, without parsing or checking it; spaces already in the
 * text are kept.
 */
#include "game/config/reading/json_helper.h"

namespace config {

std::string JsonHelper::JsonPretty(std::string_view text) {
    std::string pretty;
    int level = 0;
    bool quoted = false;
    bool escaped = false;
    auto newLine = [&] {
        pretty += '\n';
        for (int i = 0; i < level; ++i) pretty += INDENT_STRING;
    };
    for (char letter : text) {
        if (letter == '"' && !escaped) quoted = !quoted;
        escaped = letter == '\\' && !escaped;
        if (!quoted && (letter == '}' || letter == ']')) {
            --level;
            newLine();
        }
        pretty += letter;
        if (quoted) continue;
        if (letter == '{' || letter == '[') ++level;
        if (letter == '{' || letter == '[' || letter == ',') newLine();
        if (letter == ':') pretty += ' ';
    }
    return pretty;
}

}
