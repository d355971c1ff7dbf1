/*
 * Passes texts to the engine's LZMA or Gzip functions, and for Zip also wraps the bytes in Base64.
 */
#include "game/ui_services/zip.h"
#include "engine/io/compression.h"

namespace ui_services {

std::string SevenZipAdapter::Compress(std::string_view text) const { return compression::Lzma(text); }
std::string SevenZipAdapter::Decompress(std::string_view bytes, std::size_t most) const {
    return compression::Unlzma(bytes, most);
}
std::string DefaultZip::Compress(std::string_view text) const { return compression::Gzip(text); }
std::string DefaultZip::Decompress(std::string_view bytes, std::size_t most) const {
    return compression::Gunzip(bytes, most);
}

std::string Zip::CompressToString(std::string_view text) { return compression::Base64(Compress(text)); }
// Undoes CompressToString in reverse order, first Base64 and then LZMA, so bytes from DefaultZip
// can't be read here.
std::string Zip::DecompressString(std::string_view base64, std::size_t most) {
    return GetZip()->Decompress(compression::FromBase64(base64), most);
}

}
