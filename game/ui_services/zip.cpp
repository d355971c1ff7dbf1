#include "game/ui_services/zip.h"
#include "engine/core/json.h"
#include "engine/io/compression.h"

namespace ui_services {

static constexpr std::size_t mostText = json::mostSize;

std::string SevenZipAdapter::Compress(std::string_view text) const { return compression::Lzma(text); }
std::string SevenZipAdapter::Decompress(std::string_view bytes) const { return compression::Unlzma(bytes, mostText); }
std::string DefaultZip::Compress(std::string_view text) const { return compression::Gzip(text); }
std::string DefaultZip::Decompress(std::string_view bytes) const { return compression::Gunzip(bytes, mostText); }

std::string Zip::CompressToString(std::string_view text) { return compression::Base64(Compress(text)); }
std::string Zip::DecompressString(std::string_view base64) { return Decompress(compression::FromBase64(base64)); }

}
