/*
 * Writes and reads row keys and the numbers in table texts. SplitNumbers undoes RowKey, and both
 * number readers share one strict template, so a bad part of a key raises just as a bad cell does.
 */
#include "game/config/row_key.h"
#include "engine/error.h"
#include <charconv>

namespace config {

std::string RowKey(std::initializer_list<int> numbers) {
    std::string key;
    // Room for the longest int, -2147483648, which takes 11 characters.
    char digits[12];
    for (int number : numbers) {
        if (!key.empty()) key += '_';
        key.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }
    return key;
}

template <class N> static N Number(std::string_view text) {
    N number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "12a", " 5" and an empty text raise, as does a number out of
    // range.
    if (error != std::errc() || end != text.data() + text.size()) engine::Raise(engine::ErrorKind::BadData, "'" + std::string(text) + "' is no number");
    return number;
}
int ToInt(std::string_view text) { return Number<int>(text); }
double ToDouble(std::string_view text) { return Number<double>(text); }

std::vector<int> SplitNumbers(std::string_view key) {
    std::vector<int> numbers;
    for (std::size_t from = 0;;) {
        auto to = key.find('_', from);
        // At the last part `to` is npos, and substr cuts the excessive length down to what is
        // left.
        numbers.push_back(ToInt(key.substr(from, to - from)));
        if (to == key.npos) return numbers;
        from = to + 1;
    }
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (std::size_t from = 0;;) {
        auto to = text.find(separator, from);
        // "a,,b" gives "a", "" and "b"; an empty text gives one empty piece, not none.
        pieces.emplace_back(text.substr(from, to - from));
        if (to == text.npos) return pieces;
        from = to + 1;
    }
}

}
