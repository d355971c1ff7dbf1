#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace service {

// The codes that a function answers with, beside 1 for success.
enum class Refusal {
    BadParameter = 101,
    Internal = 103,
    NoChampion = 104,
    NotJoined = 105,
    NoPreviousSeason = 106,
    NoSnapshot = 110,
    UnderTransition = 111,
    BadVersion = 112,
};
struct Refused {
    Refusal code;
};

// The values of an address or a form, percent-decoded: "userId=a_b_1&clientVersion=1.2". A value that is missing or
// isn't what was asked for refuses the call; what isn't UTF-8 counts as missing, since it would spoil every answer that
// repeats it.
class Query {
public:
    explicit Query(std::string_view text);
    const std::string& Text(std::string_view name) const;  // not empty
    std::int64_t Number(std::string_view name, std::int64_t least, std::int64_t most) const;
    bool Flag(std::string_view name) const;  // "True" or "False"
    std::vector<std::string> Words(std::string_view name, std::vector<std::string_view> known) const;  // of "a,b"
    std::string Optional(std::string_view name) const;

private:
    std::map<std::string, std::string, std::less<>> values;
};

std::optional<std::int64_t> WholeNumber(std::string_view text);
std::string PercentDecoded(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char at);

// Hides opponent and result of a duel from a curious eye on the wire; doing it twice gives the text back. The text is
// ASCII.
std::string Scramble(std::string text);
std::string OnlyAscii(std::string_view json);  // other letters become escapes

std::string RandomId();                                 // 32 hexadecimal digits that nobody guesses
std::string HashOf(std::string_view secret);            // 64 digits that don't tell it
std::string NameOfKey(std::string_view hashOfSecret);   // its first 16 letters, for people to compare
std::string HashOfPassword(std::string_view password);  // slow on purpose; empty when the memory doesn't suffice

// What only a server can say that knows the hash of a device's secret. It was shown another one this time.
std::string ProofOfServer(std::string_view hashOfSecret, std::string_view shown);

// Some terminals obey them, also in what an operator reads off the database.
bool HasControlLetter(std::string_view text);

// What may be a device, a hero's name or any other key of a path.
bool IsKey(std::string_view text);

// A hero's id online: "device_name_time". It is written in one way only, or the games would take one hero for another.
bool IsHeroId(std::string_view id);
std::string_view DeviceOf(std::string_view heroId);
std::string_view NameOf(std::string_view heroId);
bool IsBot(std::string_view heroId);

}
