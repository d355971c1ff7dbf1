#pragma once
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// ---- Numbers

template <std::integral N = int>
N ToWhole(double d) {  // toward zero, clamped; 0 for not-a-number
    if (std::isnan(d)) return 0;
    if (d >= -double(std::numeric_limits<N>::min())) return std::numeric_limits<N>::max();
    return d <= double(std::numeric_limits<N>::min()) ? std::numeric_limits<N>::min() : N(d);
}
inline int WrappedSum(int a, int b) { return int(unsigned(a) + unsigned(b)); }
double RoundToEven(double value, int digits = 0);  // halves to the even neighbour
double RoundAway(double value, int digits = 0);    // halves away from zero

// ---- Numbers as texts, the same in every language

std::string ToText(double number);  // at most 15 digits, no exponent
std::string ToText(float number);   // at most 7 digits
template <std::integral N>
std::string ToText(N number) {
    if constexpr (std::same_as<N, bool>) return number ? "True" : "False";
    else return std::to_string(number);
}

std::optional<std::int64_t> FindWhole(std::string_view text);
std::optional<double> FindReal(std::string_view text);
std::optional<bool> FindBool(std::string_view text);
[[noreturn]] void NoNumber(std::string_view text);
template <class N>
std::optional<N> FindNumber(std::string_view text) {
    if constexpr (std::same_as<N, bool>) return FindBool(text);
    else if constexpr (std::floating_point<N>) {
        auto d = FindReal(text);
        return d ? std::optional(N(*d)) : std::nullopt;
    } else {
        auto n = FindWhole(text);
        return n && *n >= std::int64_t(std::numeric_limits<N>::min()) &&
                       (*n < 0 || std::uint64_t(*n) <= std::uint64_t(std::numeric_limits<N>::max()))
                   ? std::optional(N(*n))
                   : std::nullopt;
    }
}
template <class N>
N ToNumber(std::string_view text) {  // raises
    auto n = FindNumber<N>(text);
    return n ? *n : (NoNumber(text), N());
}
template <class N>
N ToNumber(std::string_view text, N missing) {
    return FindNumber<N>(text).value_or(missing);
}

// ---- Patterns: Format("{0} of {1:#,#}", name, 2500) gives "Soul of 2,500"

class FormatValue {
public:
    template <class N>
        requires std::is_arithmetic_v<N>
    FormatValue(N n)
        : text(ToText(n)),
          number(double(n)),
          digits(std::same_as<N, float> ? 7 : 15),
          isNumber(!std::same_as<N, bool>) {}
    FormatValue(std::string text) : text(std::move(text)) {}
    FormatValue(std::string_view text) : text(text) {}
    FormatValue(const char* text) : text(text) {}
    std::string Text(std::string_view form) const;  // "", "00", "#,#", "0.##", "f1", "P0"
private:
    std::string text;
    double number = 0;
    int digits = 15;
    bool isNumber = false;
};
// A broken pattern is logged and comes back as it is.
std::string Format(std::string_view pattern, const std::vector<FormatValue>& values);
template <class... V>
std::string Format(std::string_view pattern, const V&... values) {
    return Format(pattern, std::vector<FormatValue>{FormatValue(values)...});
}

// ---- Texts

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool SameIgnoringCase(std::string_view a, std::string_view b);
std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, std::string_view separator);  // empty parts are kept
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

std::u32string ToLetters(std::string_view text);  // broken bytes become the replacement sign
std::string FromLetters(std::u32string_view letters);
void AddLetter(std::string& out, char32_t letter);
int Length(std::string_view text);  // in units of 16 bits, as players' names are measured
// Counts in the same units as Length, and never cuts a letter in two.
std::string Substring(std::string_view text, int from, int count = std::numeric_limits<int>::max());

}
