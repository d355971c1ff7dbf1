/*
 * Reads and checks the text that calls bring, and makes the ids, hashes and escapes that answers
 * need. A Query splits its text into pairs, decodes them and keeps them in a map; its getters turn
 * a value into the wanted type or throw Refused. The checks of hero ids build on the same Split
 * and WholeNumber, and on LettersOf, which also serves OnlyAscii. Functions that return a
 * string_view point into their argument, which must outlive the result.
 */
#include "service/query.h"
#include <boost/json.hpp>
#include <sodium.h>
#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <ranges>

namespace service {

// Further pairs are ignored, not refused; those without "=" count too.
constexpr int mostValues = 20;  // twice as many as any call has

static int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

std::string PercentDecoded(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A "%" without two hexadecimal digits after it stays as it is. "%2F" gives 2 * 16 + 15 =
        // 47, a slash. What has been decoded isn't decoded again, so "%252F" becomes "%2F".
        if (text[i] == '%' && i + 2 < text.size() && HexDigit(text[i + 1]) >= 0 && HexDigit(text[i + 2]) >= 0) {
            plain += char(HexDigit(text[i + 1]) * 16 + HexDigit(text[i + 2]));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

static bool IsUtf8(const std::string& text) {
    if (std::ranges::all_of(text, [](unsigned char c) { return c < 0x80; })) return true;
    boost::system::error_code error;
    // Boost.JSON writes the bytes as they are and refuses unsound UTF-8 when it parses, so the
    // round trip is the check.
    boost::json::parse(boost::json::serialize(boost::json::string(text)), error);
    return !error;
}

std::optional<std::int64_t> WholeNumber(std::string_view text) {
    std::int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Comparing the end refuses "12a"; from_chars itself reports an empty text, a leading "+" or
    // space, and a number beyond 64 bits. Leading zeros pass.
    bool isWhole = error == std::errc() && end == text.data() + text.size();
    return isWhole ? std::optional(number) : std::nullopt;
}

// There is always one piece more than separators: "a,,b" gives "a", "" and "b", and an empty text
// one empty piece. So front() of the result exists.
std::vector<std::string_view> Split(std::string_view text, char at) {
    std::vector<std::string_view> pieces;
    while (true) {
        std::size_t end = text.find(at);
        pieces.push_back(text.substr(0, end));
        if (end == text.npos) return pieces;
        text.remove_prefix(end + 1);
    }
}

Query::Query(std::string_view text) {
    for (std::string_view pair : Split(text, '&') | std::views::take(mostValues)) {
        // Split before decoding, so an encoded "&" or "=" stays part of its value. Only the first
        // "=" divides; of pairs with the same name, the last with a sound value counts.
        std::size_t middle = pair.find('=');
        if (middle == pair.npos) continue;
        std::string value = PercentDecoded(pair.substr(middle + 1));
        if (IsUtf8(value)) values[PercentDecoded(pair.substr(0, middle))] = value;
    }
}

const std::string& Query::Text(std::string_view name) const {
    auto found = values.find(name);
    if (found == values.end() || found->second.empty()) throw Refused{Refusal::BadParameter};
    return found->second;
}

// A missing value and an empty one look the same to the caller, and neither refuses the call.
std::string Query::Optional(std::string_view name) const {
    auto found = values.find(name);
    return found == values.end() ? std::string() : found->second;
}

// Both bounds are allowed values.
std::int64_t Query::Number(std::string_view name, std::int64_t least, std::int64_t most) const {
    std::optional<std::int64_t> number = WholeNumber(Text(name));
    if (!number || *number < least || *number > most) throw Refused{Refusal::BadParameter};
    return *number;
}

bool Query::Flag(std::string_view name) const {
    const std::string& text = Text(name);
    if (text != "True" && text != "False") throw Refused{Refusal::BadParameter};
    return text == "True";
}

std::vector<std::string> Query::Words(std::string_view name, std::vector<std::string_view> known) const {
    std::vector<std::string> words;
    for (std::string_view word : Split(Text(name), ',')) {
        // An empty word, as in "a,,b", is refused like any other that isn't in `known`. The order
        // of the words is kept.
        bool isKnown = std::ranges::find(known, word) != known.end();
        bool isNew = std::ranges::find(words, word) == words.end();
        if (!isKnown || !isNew) throw Refused{Refusal::BadParameter};
        words.emplace_back(word);
    }
    return words;
}

std::string Scramble(std::string text) {
    constexpr char key = 21;
    // The key is below 0x80, so ASCII stays ASCII: "A" (65) becomes "T" (84), and 84 becomes 65
    // again.
    for (char& c : text) c ^= key;
    return text;
}

// Of sound UTF-8.
static std::u32string LettersOf(std::string_view text) {
    std::u32string letters;
    for (unsigned char c : text) {
        // The first byte of a letter gives its lowest 5, 4 or 3 bits, by the letter's length, and
        // each further byte adds 6. Bytes c3 a9 give 3, then 3 * 64 + 41 = 233, which is U+00E9.
        if (c < 0x80) letters += c;
        else if (c >= 0xc0) letters += c & (c >= 0xf0 ? 0x07 : c >= 0xe0 ? 0x0f : 0x1f);
        else if (!letters.empty()) letters.back() = letters.back() << 6 | (c & 0x3f);
    }
    return letters;
}

std::string OnlyAscii(std::string_view json) {
    std::string plain;
    auto escape = [&](unsigned unit) {
        // Room for the backslash, the "u", four digits and the closing zero.
        std::array<char, 7> text;
        std::snprintf(text.data(), text.size(), "\\u%04x", unit);
        plain += text.data();
    };
    for (char32_t letter : LettersOf(json)) {
        if (letter < 0x80) {
            plain += char(letter);
            continue;
        }
        // JSON escapes are units of 16 bits, so a letter from U+10000 on takes two. 0xd7c0 is
        // 0xd800 less 0x10000 >> 10: U+1F600 becomes d83d and de00.
        if (letter >= 0x10000) escape(0xd7c0 + (letter >> 10));
        escape(letter >= 0x10000 ? 0xdc00 + (letter & 0x3ff) : letter);
    }
    return plain;
}

template <std::size_t size>
static std::string Digits(const std::array<unsigned char, size>& bytes) {
    // sodium_bin2hex also writes a closing zero, hence the one more.
    std::array<char, size * 2 + 1> text;
    sodium_bin2hex(text.data(), text.size(), bytes.data(), bytes.size());
    return text.data();
}

std::string RandomId() {
    // May be called again and again: it returns 1 if that was done before, and only a negative
    // result is a failure.
    if (sodium_init() < 0) throw std::runtime_error("no source of randomness");
    std::array<unsigned char, 16> bytes;
    randombytes_buf(bytes.data(), bytes.size());
    return Digits(bytes);
}

std::string HashOf(std::string_view secret) {
    std::array<unsigned char, crypto_generichash_BYTES> hash;
    // Without key or salt, so the same secret gives the same digits and hashes can be compared.
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
                       nullptr, 0);
    return Digits(hash);
}

std::string NameOfKey(std::string_view hashOfSecret) {
    std::string name;
    // "0123456789abcdef" becomes "0123 4567 89ab cdef". With fewer than 12 letters substr throws.
    for (std::size_t four = 0; four < 16; four += 4) name.append(four ? " " : "").append(hashOfSecret.substr(four, 4));
    return name;
}

std::string ProofOfServer(std::string_view hashOfSecret, std::string_view shown) {
    return HashOf(std::string(hashOfSecret) + std::string(shown));
}

std::string HashOfPassword(std::string_view password) {
    std::array<char, crypto_pwhash_STRBYTES> hash;
    // Takes a new random salt each time and writes it into the result, so two hashes of one
    // password differ; check them with crypto_pwhash_str_verify, not by comparing.
    const int failed = crypto_pwhash_str(hash.data(), password.data(), password.size(),
                                         crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE);
    return failed ? "" : hash.data();
}

bool HasControlLetter(std::string_view text) {
    unsigned char before = 0;
    // Must be unsigned: as signed chars, the bytes of letters beyond ASCII would be negative and
    // count as below the space.
    for (unsigned char c : text) {
        const bool isLong = before == 0xc2 && c < 0xa0;  // U+0080 to U+009F
        if (c < ' ' || c == 127 || isLong) return true;
        before = c;
    }
    return false;
}

bool IsKey(std::string_view text) {
    // An underscore is allowed here, though IsHeroId can't have one inside a piece.
    return !text.empty() && text.find_first_of("/.#$[]") == text.npos && !HasControlLetter(text);
}

// The game lets heroes have any name of this length; a longer one has no room in its lists.
static bool IsName(std::string_view name) {
    constexpr std::int64_t shortest = 3, longest = 14;  // in units of 16 bits
    const std::u32string letters = LettersOf(name);
    const std::int64_t length =
        std::ssize(letters) + std::ranges::count_if(letters, [](char32_t letter) { return letter > 0xffff; });
    return length >= shortest && length <= longest;
}

bool IsHeroId(std::string_view id) {
    std::vector<std::string_view> pieces = Split(id, '_');
    if (pieces.size() != 3 || id.size() > 200 || !std::ranges::all_of(pieces, IsKey)) return false;
    if (!IsName(pieces[1])) return false;
    // What isn't a number becomes INT64_MAX, which the range below refuses.
    const std::int64_t time = WholeNumber(pieces[2]).value_or(INT64_MAX);
    // Writing the number anew refuses other spellings of it, such as "007" or "-0".
    return time >= INT32_MIN && time <= INT32_MAX && std::to_string(time) == pieces[2];
}

std::string_view DeviceOf(std::string_view heroId) { return Split(heroId, '_').front(); }
std::string_view NameOf(std::string_view heroId) {
    std::vector<std::string_view> pieces = Split(heroId, '_');
    return pieces.size() > 1 ? pieces[1] : std::string_view();
}
bool IsBot(std::string_view heroId) { return heroId.starts_with("Bot"); }

}
