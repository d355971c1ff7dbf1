/*
 * Builds row keys from numbers and splits them again.
 */
#include "game/records/row_key.h"
#include "engine/core/text.h"
#include <charconv>

namespace config {

std::string RowKey(std::initializer_list<int> numbers) {
    std::string key;
    // The longest int, -2147483648, takes 11 characters, and to_chars adds no terminator, so its
    // end pointer gives the length.
    char digits[12];
    for (int number : numbers) {
        if (!key.empty()) key += '_';
        key.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }
    return key;
}

std::vector<int> SplitNumbers(std::string_view key) {
    std::vector<int> numbers;
    for (auto& part : engine::Split(key, "_")) numbers.push_back(engine::ToNumber<int>(part));
    return numbers;
}

}
