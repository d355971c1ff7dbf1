#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Each call works on its own, on any thread. Damaged data raises an error, as does data that would grow beyond the
// limit.
namespace engine::compression {

inline constexpr std::size_t sizeLimit = std::size_t(256) << 20;

std::string Gzip(std::string_view data);
std::string Gunzip(std::string_view data, std::size_t limit = sizeLimit);

// The stand-alone LZMA layout: 13 bytes with the known length, then the stream, which carries no end marker.
std::string Lzma(std::string_view data);
std::string Unlzma(std::string_view data, std::size_t limit = sizeLimit);  // takes streams with an end marker too

// Bytes as text, in one line with its padding.
std::string Base64(std::string_view data);
std::string FromBase64(std::string_view text);

}
