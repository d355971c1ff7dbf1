#pragma once
#include "engine/core/json.h"

// Texts as compressed bytes, or as Base64 of these, and back. What is damaged, or would become longer than `most`,
// raises an error.
namespace ui_services {
using namespace engine;

ENUM(ZipLibrary, SevenZip = 0, GZip)

class IZip : public Object {
public:
    virtual std::string Compress(std::string_view text) const = 0;
    virtual std::string Decompress(std::string_view bytes, std::size_t most = json::mostSize) const = 0;
    virtual ZipLibrary GetZipLibrary() const = 0;
};

class SevenZipAdapter : public IZip {  // LZMA
public:
    std::string Compress(std::string_view text) const override;
    std::string Decompress(std::string_view bytes, std::size_t most = json::mostSize) const override;
    ZipLibrary GetZipLibrary() const override { return ZipLibrary::SevenZip; }
};

class DefaultZip : public IZip {
public:
    std::string Compress(std::string_view text) const override;
    std::string Decompress(std::string_view bytes, std::size_t most = json::mostSize) const override;
    ZipLibrary GetZipLibrary() const override { return ZipLibrary::GZip; }
};

// What stored data is written with.
struct Zip {
    static Ref<IZip> GetZip() { return Make<SevenZipAdapter>(); }
    static std::string Compress(std::string_view text) { return GetZip()->Compress(text); }
    static std::string Decompress(std::string_view bytes) { return GetZip()->Decompress(bytes); }
    static std::string CompressToString(std::string_view text);
    static std::string DecompressString(std::string_view base64, std::size_t most = json::mostSize);
    static ZipLibrary GetZipLibrary() { return GetZip()->GetZipLibrary(); }
};

}
